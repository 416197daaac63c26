#include "common/database/PropertyRows.h"

namespace quorvel {

namespace {

using namespace rows;

constexpr tQuorPropertyDescriptor Soils[] = {
    ID("ID", "ID", NoUnits, Edited, "ID of soil type"),
    String("Description", "Description", "", NoUnits, Edited, "Description"),
    Choice("versiegelung", "Typ of material", 0, NoUnits, Listed, "Natural soil, artificial material or water",
           "Natural soil|Artificial material|Water body (deep)"),
    Float("ns", "Water content at saturation", 0, "m3(Water)/m3(Soil)", Listed,
          "Volumetric water content at saturation point"),
    Float("nfc", "Water content at field capacity", 0, "m3(Water)/m3(Soil)", Listed,
          "Volumetric water content at field capacity"),
    Float("nwilt", "Water content at wilting point", 0, "m3(Water)/m3(Soil)", Listed,
          "Volumetric water content at wilting point"),
    Float("matpot", "Matrix potential", 0, "m", Listed, "Matrix Potential at water saturation"),
    Float("hydro_lf", "Hydraulic conductivity", 0, "m/s * 10**-6", Listed,
          "Hydraulic conductivity at water saturation"),
    Float("volumenw", "Volumetric heat capacity", 0, "J/(m3K) * 10**6", Listed, "Volumetric heat capacity of dry soil"),
    Float("b", "Clapp & Hornberger Constant b", 0, "(none)", Listed, "Clapp & Hornberger Constant b"),
    Float("waerme_lf", "Heat Conductivity", 0, "W/(mK)", Listed,
          "Heat Conductivity of material. Calculated from water content for natural soils"),
    String("Group", "Group", "", NoUnits, Stored, "Soil group"),
    Integer("Color", "Color", 0, NoUnits, Edited, "Display color (only for graphics)"),
    Float("AddValue1", "Additional Value 1", 0, NoUnits, Listed, "Additional Value 1 for different purposes"),
    Float("AddValue2", "Additional Value 2", 0, NoUnits, Listed, "Additional Value 2 for different purposes"),
};

constexpr tQuorPropertyDescriptor Profiles[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Description", "Description", "", NoUnits, Edited, NoDescription),
    Float("z0_Length", "z0 Roughness Length", 0.01, "m", Listed, "Microscale roughness length of surface"),
    String("soilprofil", "Soil Type Profil", ",,,,,,,,,,,,,,", NoUnits, Edited, NoDescription),
    Float("Albedo", "Albedo", 0.8, "Frac", Listed, "Albedo (reflectivity) for shortwave radiation"),
    Float("Emissivität", "Emissivity", 0.9, "Frac", Listed, "Emissivity for longwave thermal radiation"),
    Integer("ExtraID", "ExtraID", 0, "(none)", Listed, "Different purposes"),
    Choice("Irrigated", "Surface is irrigated", 0, "Flag True/False", Listed, "Marks soil as irrigated", FalseTrue),
    Integer("Color", "Color", 0, NoUnits, Stored, NoDescription),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Float("AddValue1", "Additional Value 1", 0, NoUnits, Listed, "Additional Value 1 for different purposes"),
    Float("AddValue2", "Additional Value 2", 0, NoUnits, Listed, "Additional Value 2 for different purposes"),
};

}  // namespace

constinit const tQuorPropertyDescriptions SoilProperties{Soils, "SOIL"};
constinit const tQuorPropertyDescriptions ProfileProperties{Profiles, "PROFILE"};

}  // namespace quorvel
