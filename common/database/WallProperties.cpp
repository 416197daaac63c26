#include "common/database/PropertyRows.h"

namespace quorvel {

namespace {

using namespace rows;

constexpr tQuorPropertyDescriptor Materials[] = {
    ID("ID", "ID", "", Edited, "Two-sign ID to reference the material"),
    String("Description", "Description", "", NoUnits, Edited, NoDescription, 80),
    Float("DefaultThickness", "Default Thickness ", 0.1, "m", Listed, "Default/ typical thickness of this material"),
    Float("Absorption", "Absorption", 0.6, "Frac", Listed, "Fraction of shortwave radiation absorbed by the material"),
    Float("Transmission", "Transmission", 0, "Frac", Listed,
          "Fraction of shortwave radiation transmitted through the material"),
    Float("Reflection", "Reflection", 0.4, "Frac", Listed,
          "Fraction of shortwave radiation reflected by the material (Albedo)"),
    Float("Emissivity", "Emissivity", 0.9, "Frac", Listed, "Emissivity for longwave thermal radiation"),
    Float("SpecificHeat", "Specific Heat", 650, "J/(kg*K)", Listed, "Specific Heat of the material"),
    Float("ThermalConductivity", "Thermal Conductivity", 0.5, "W/(m*K)", Listed,
          "Thermal conductivity through the material on moleculare basis "),
    Float("Density", "Density", 1500, "kg/m³", Listed, "Density of material"),
    Integer("ExtraID", "Extra ID", 0, NoUnits, Listed, NoDescription),
    Integer("Color", "Color for Display", 0, "", Stored, NoDescription),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
};

constexpr tQuorPropertyDescriptor Walls[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Description", "Description", "", NoUnits, Edited, "Short description", 40),
    String("Materials", "Material Composition", ",,", NoUnits, Edited, "Materials used in the wall"),
    Integer("MaterialsIndex", "internal:MaterialIndex", 0, NoUnits, Computed, "Index to Materials used in the wall"),
    Floats("ThicknessLayers", "Thickness of Layers", "0.5,0.5,0.5", "Meters", Listed,
           "Thickness of Layers. Enter the thickness of the different material layer used in this wall.",
           "Outer layer|Center layer|Inner layer", "Position|Width"),
    Float("ThicknessSum", "internal:ThicknessSum", 0.5, "Meters", Computed,
          "Thickness sum over all layers. (Calculated)"),
    Float("TransmissionMin", "internal:TransmissionMin", 1, "", Computed,
          "Minimum of transmission of the wall. (Calculated)"),
    Choice("TypeID", "Posible Usage", 0, NoUnits, Listed, NoDescription, "Wall or Roof|Roof only|Wall only"),
    Float("RoughnessLength", "Roughness Length:", 0.02, "m", Listed, "Aerodynamic Roughness of outer wall/roof layer"),
    Choice("CanBeGreened", "Can be greened", 1, NoUnits, Listed,
           "Facade or Roof Greening can be applied to this wall/roof type", FalseTrue),
    Integer("Color", "Color", 0, NoUnits, Stored, NoDescription),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Of(edtBITMAP, "Photo", "Picture", NoUnits, Listed, NoDescription),
    Float("AddValue1", "Additional Value 1", 0, NoUnits, Listed, "Additional Value 1 for different purposes"),
    Float("AddValue2", "Additional Value 2", 0, NoUnits, Listed, "Additional Value 2 for different purposes"),
};

constexpr tQuorPropertyDescriptor SingleWalls[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Name", "Name", "", NoUnits, Listed, "Short description or name", 80),
    With(GUIID_SingleWallMaterial,
         String("Material", "Material", "", NoUnits, Listed, "Material from the database used in the wall", 6)),
    Float("RoughnessLength", "Aerodynamic Roughness Length", 0.02, "m", Listed,
          "Aerodynamic Roughness Length of wall surface"),
    Float("Thickness", "Thickness", 0.5, "m", Listed, "Thickness of wall element"),
    Integer("Color", "Color", 0, NoUnits, Edited, "Display color (only for graphics)"),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
};

}  // namespace

constinit const tQuorPropertyDescriptions MaterialProperties{Materials, "MATERIAL"};
constinit const tQuorPropertyDescriptions WallProperties{Walls, "WALL"};
constinit const tQuorPropertyDescriptions SingleWallProperties{SingleWalls, "SINGLEWALL"};

}  // namespace quorvel
