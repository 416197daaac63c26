#include "common/database/PropertyRows.h"

namespace quorvel {

namespace {

using namespace rows;

constexpr std::string_view Hours =
    "0:00h|1:00h|2:00h|3:00h|4:00h|5:00h|6:00h|7:00h|8:00h|9:00h|10:00h|11:00h|"
    "12:00h|13:00h|14:00h|15:00h|16:00h|17:00h|18:00h|19:00h|20:00h|21:00h|22:00h|23:00h";
constexpr std::string_view NoEmission =
    "0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,"
    "0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00,0.00";

constexpr tQuorPropertyDescriptor Sources[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Description", "Description", "", NoUnits, Listed, NoDescription, 80),
    Integer("Color", "Color", 0, NoUnits, Stored, NoDescription),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Float("DefaultHeight", "Default Height", 0.5, "m", Listed, "Default height for placing the source"),
    Choice("Sourcetype", "Source Geometry", 0, NoUnits, Listed, "Source geometry: Point, Line or Area",
           "Point|Line|Area"),
    Integer("SpecialID", "Special ID", 0, NoUnits, Listed, "Additional data flag"),
    Floats("Emissionprofile_User", "Emissionprofile (Species: User)", NoEmission, NoUnits, Listed,
           "Emission rates user defined species for 24 hours of the day. Units are µg/s (Point source), µg/(s*m) (Line "
           "Source) or µg/(m²*s) (Area Source).",
           Hours, "Time|Emission (Species: User)"),
    Floats("Emissionprofile_NO", "Emissionprofile (Species: NO)", NoEmission, NoUnits, Listed,
           "Emission rates NO for 24 hours of the day. Units are µg/s (Point source), µg/(s*m) (Line Source) or "
           "µg/(m²*s) (Area Source).",
           Hours, "Time|Emission (Species: NO)"),
    Floats("Emissionprofile_NO2", "Emissionprofile (Species: NO2)", NoEmission, NoUnits, Listed,
           "Emission rates primary NO2 for 24 hours of the day. Units are µg/s (Point source), µg/(s*m) (Line Source) "
           "or µg/(m²*s) (Area Source).",
           Hours, "Time|Emission (Species: NO2)"),
    Floats("Emissionprofile_O3", "Emissionprofile (Species: Ozone)", NoEmission, NoUnits, Listed,
           "Emission rates Ozone for 24 hours of the day. Units are µg/s (Point source), µg/(s*m) (Line Source) or "
           "µg/(m²*s) (Area Source).",
           Hours, "Time|Emission (Species: Ozone)"),
    Floats("Emissionprofile_PM10", "Emissionprofile (Species: PM10)", NoEmission, NoUnits, Listed,
           "Emission rates particulate matter (10 µm class) for 24 hours of the day. Units are µg/s (Point source), "
           "µg/(s*m) (Line Source) or µg/(m²*s) (Area Source).",
           Hours, "Time|Emission (Species :PM10)"),
    Floats("Emissionprofile_PM25", "Emissionprofile (Species: PM2.5)", NoEmission, NoUnits, Listed,
           "Emission rates particulate matter (2.5 µm class) for 24 hours of the day. Units are µg/s (Point source), "
           "µg/(s*m) (Line Source) or µg/(m²*s) (Area Source).",
           Hours, "Time|Emission (Species: PM2.5)"),
    String("Remark", "Remark", "<Remark for this Source Type>", NoUnits, Listed,
           "A general remark for this Source type"),
};

}  // namespace

constinit const tQuorPropertyDescriptions SourceProperties{Sources, "SOURCE"};

}  // namespace quorvel
