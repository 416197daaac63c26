#include "common/database/PropertyRows.h"

namespace quorvel {

namespace {

using namespace rows;

constexpr tQuorPropertyDescriptor Greenings[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Name", "Name", "", NoUnits, Listed, "Short description or name", 80),
    Choice("HasSubstrate", "HasSubstrate", 0, "Flag True/False", Edited, "Greening has Substrate", FalseTrue),
    String("SoilID", "Substrate Composition", ",,", NoUnits, Edited, "Soils used in the substrate"),
    Floats("ThicknessLayers", "Thickness of Layers", "0.1,0.1,0.1", "Meters", Edited,
           "Thickness of Layers. Enter the thickness of the different soil layer used in this substrate.",
           "Outer layer|Center layer|Inner layer", "Position|Width"),
    Float("ThicknessSum", "internal:ThicknessSum", 0.3, "Meters", Computed,
          "Thickness sum over all layers. (Calculated)"),
    Float("subEmissivity", "Emissivity Substrate", 0.95, "dimensionless 0..1", Edited, "Emissivity of Substrate Layer"),
    Float("subAlbedo", "Albedo Substrate", 0.3, "dimensionless 0..1", Edited, "Albedo of Substrate Layer"),
    Float("subWaterCoeff", "Substrate Water Coeffcient", 0.5, "dimensionless 0..1", Edited,
          "Water Coeffcient from Substrate for Plant 0..1"),
    ID("SimplePlantID", "Plant ID", NoUnits, Edited, NoDescription),
    Float("LAI", "LAI", 1.5, "m2 / m2", Edited, "LAI of Vegetation Layer"),
    Float("SimplePlantThickness", "Plant Thickness", 0.3, "m", Stored, "Thickness of vegetation layer"),
    Float("LeafAngleDistribution", "Leaf Angle Distribution", 0.7, "", Edited, "Distribution factor of Leaf Angles"),
    Float("AirGap", "AirGap", 0.01, "m", Edited, "Distance between greening and wall/roof"),
    Integer("Color", "Color", 0, NoUnits, Edited, "Display color (only for graphics)"),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Float("AddValue1", "AddValue1", 0, "", Listed, "Addidional Value 1"),
    Float("AddValue2", "AddValue2", 0, "", Listed, "Addidional Value 2"),
};

}  // namespace

constinit const tQuorPropertyDescriptions GreeningProperties{Greenings, "GREENING"};

}  // namespace quorvel
