#include "common/database/PropertyRows.h"

namespace quorvel {

namespace {

using namespace rows;

constexpr tQuorPropertyDescriptor Plants[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Description", "Name", "", NoUnits, Edited, NoDescription, 60),
    String("AlternativeName", "Alternative Name", "(None)", NoUnits, Listed, NoDescription, 60),
    Choice("Planttype", "CO2 Fixation Type", 0, "", Listed,
           "Defines the way CO2 is assimilated in the Photosynthesis process", "C3|C4"),
    Choice("Leaftype", "Leaf Type", 0, "", Listed, "Describes the basic geometry of the leaf",
           "Gras|Deciduous|Conifer"),
    Float("Albedo", "Albedo", 0.4, "", Listed, "Leaf albedo to shortwave radiation"),
    Float("Transmittance", "Transmittance", 0.3, "", Listed, "Transmittance factor of leaf for shortwave radiation"),
    Float("rs_min", "Min Stoma Resistance (Deardorff)", 0, "m", Edited, "Minimum stoma resistance. NOT USED ANY MORE"),
    Float("Height", "Plant height", 2, "m", Listed, "Height of plant in meter"),
    Float("Depth", "Root Zone Depth", 2, "m", Listed, "Depth of plant root zone in mter"),
    Floats("LAD-Profile", "Leaf Area (LAD) Profile", "0,0,0,0,0,0,0,0,0,0", "m2(Leaf)/m3(Air)", Listed,
           "Sets the vertical LAD profile", Tenths, "z normed|Leaf Area Desity"),
    Floats("RAD-Profile", "Root Area (RAD) Profile", "0,0,0,0,0,0,0,0,0,0", NoUnits, Listed,
           "Sets the vertical RAD profile", Tenths, "z normed|Rott Area Density"),
    Floats("Season-Profile", "Season Profile", "1,1,1,1,1,1,1,1,1,1,1,1", NoUnits, Listed,
           "Dynamical growing factor of LAD.NOT IMPLEMENTED YET", Months, "Month (N/S Hemisphere)|Leaf Factor"),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Integer("Color", "Color", 56576, NoUnits, Edited, "Display color (only for graphics)"),
};

constexpr tQuorPropertyDescriptor Plant3Ds[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Description", "Name", "", NoUnits, Edited, NoDescription, 60),
    String("AlternativeName", "Alternative Name", "(none)", NoUnits, Edited, NoDescription, 60),
    Choice("Planttype", "CO2 Fixation Type", 0, "", Listed,
           "Defines the way CO2 is assimilated in the Photosynthesis process", "C3|C4"),
    Choice("Leaftype", "Leaf Type", 0, "", Listed, "Describes the basic geometry of the leaf",
           "Gras|Deciduous|Conifer"),
    // Without an albedo of its own a plant is incomplete: the kernel says so and takes the lowest one that is valid.
    Float("Albedo", "Albedo", 0, "", Listed, "Leaf albedo to shortwave radiation"),
    Float("Transmittance", "Transmittance", 0, "", Listed, "Transmittance factor of leaf for shortwave radiation"),
    Float("isoprene", "Isoprene Emission Capacity", 12, "µg / gLeaf * h", Listed,
          "Isoprene Emission Capacity at standard PAR & Ta"),
    Float("leafweigth", "Leaf Weight per m2", 100, "g / m2", Listed, "Leaf Weight of 1 sqm"),
    Float("rs_min", "Min Stoma Resistance (Deardorff)", 0, "m", Listed,
          "Minimum stoma resistance. <br>Only relevant if old Deardorff-style transpiration model is used"),
    Float("Height", "Plant height", 2, "m", Listed, "Height of plant in meter"),
    Float("Width", "Plant width", 2, "m", Listed, "Width of plant in meter"),
    Float("Depth", "Root Zone Depth", 2, "m", Listed, "Depth of plant root zone in meter"),
    Float("RootDiameter", "Root Zone Diameter", 10, "m", Listed, "Diameter of plant root zone from stem in meter"),
    Float("cellsize", "Cell Resolution", 1, "m", Listed, "Resolution of 3D plant grid model"),
    Integer("xy_cells", "XY Cells", 11, "", Stored, "Nr XY Cells"),
    Integer("z_cells", "Z Cells", 10, "", Stored, "Nr Cells"),
    With(guiid_Plant3DLAD, Of(edtFLOATMATRIX3D, "LAD-Profile", "Leaf Area (LAD) Profile", "m2(Leaf)/m3(Air)", Listed,
                              "Sets the vertical LAD profile")),
    Floats("RAD-Profile", "Root Area (RAD) Profile", "0.1,0.1,0.1,0.1,0.1,0.1,0.1,0.1,0.1,0.1", NoUnits, Listed,
           "Sets the vertical RAD profile", Tenths, "z normed|Root Area Density"),
    Floats("Root-Range-Profile", "Root Range Profile", "1,1,1,1,1,1,1,1,1,1", NoUnits, Listed,
           "Sets the horizontal root range profile", Tenths, "z normed|Root Range (frac of radius)"),
    Floats("Season-Profile", "Season Profile", "1,1,1,1,1,1,1,1,1,1,1,1", "(none)", Listed,
           "Dynamical foliage factor of LAD<br>For loactions on northern hemisphere, the list starts with January, for "
           "locations on the southern hemisphere, the first month is July<br>For tropical plants with no seasonal "
           "foliage, set all values to 1",
           Months, "Month (N/S Hemisphere)|Leaf Factor"),
    Float("DensityWood", "Density Wood", 690, "kg/m3", Listed, "Density of core wood"),
    Float("YoungsModulus", "Youngs Modulus", 8.77e+09, "Pa", Listed, "Youngs Modulus of elasticy"),
    Float("YoungRatioRtoL", "Young Ratio R to L", 0.12, "", Listed, "Ratio if longitudional to radial rigidity"),
    Float("MORBranch", "Modulus of Rupture Branch", 65, "MPa", Listed, "Modulus of Rupture for a tree segment"),
    Float("MORConnection", "Modulus of Rupture Connection", 45, "MPa", Listed,
          "Modulus of Rupture at tree branch connection"),
    Choice("PlantGroup", "Plant Category", 0, NoUnits, Listed, NoDescription,
           "Grass|Scrubs&Bushes|Deciduous Trees|Confier Trees|Others|maybe index-error at saving in treolin"),
    Integer("Color", "Color for Display", 27648, "", Stored, "Color for Tree Visualisation"),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Integer("ColorStem", "Color for Stem", 4349573, "", Stored, "Color for Tree Visualisation: Stem"),
    Integer("ColorBlossom", "Color for Blossom", 12332459, "", Stored, "Color for Tree Visualisation: Blossoms"),
    Choice("L-SystemBased", "L-System based", 0, "Flag True/False", Edited, "Tree is L-System based", FalseTrue),
    String("Axiom", "Axiom", "V", "Characters", Listed, NoDescription),
    Integer("IterationDepth", "IterationDepth", 5, "Integer", Listed, NoDescription),
    Choice("hasUserEdits", "has UserEdits", 0, "Flag True/False", Edited, "Tree Skeleton was drawn or edited",
           FalseTrue),
    Choice("LADMatrix_generated", "LAD Matrix generated", 0, "Flag True/False", Edited, "LAD Values are present",
           FalseTrue),
    Float("InitialSegmentLength", "Initial Segment Length", 1, "m", Listed, "Startlength Segments"),
    Float("SmallSegmentLength", "Small SegmentLength", 0.2, "m", Listed, "Default length of small segments"),
    Float("ChangeSegmentLength", "Change SegmentLength", 0.7, "m", Listed, "Factor for segment length change"),
    Float("SegmentResolution", "Segment Resolution", 0.2, "m", Listed, "Sub-Segment resolution"),
    Float("TurtleAngle", "Turtle Angle", 19, "m", Listed, "Default angle for turtle"),
    Float("RadiusOuterBranch", "Radius Outer Branch", 0.01, "m", Listed, "Radius smallest branch"),
    Float("PipeFactor", "Pipe Model Factor", 2.49, "m", Listed, "Factor for running pipe Mmodel"),
    Integer("LeafPosition", "Leaf Positioning", 2, "", Listed, "Allocation of leafs per node"),
    Integer("LeafsPerNode", "Leafs per Node", 2, "", Listed, "Number of leafs per node"),
    Float("LeafInternodeLength", "Internode Length Leafs", 0.2, "", Listed,
          "Distance between internodes generating leafs"),
    Integer("LeafMinSegmentOrder", "Leaf min Segmentorder", 2, "", Listed, "Min tree segment order to attach leafs"),
    Float("LeafWidth", "Leaf Width", 0.04, "m", Listed, "Width of leaf"),
    Float("LeafLength", "Leaf Length", 0.08, "m", Listed, "Length of leaf"),
    Float("LeafSurface", "Leaf Surface", 0.0032, "m**2", Listed, "Surface of leaf"),
    Float("PetioleAngle", "Petiole Angle", 45, "deg", Listed, "Angle of Petiole from supporting segment"),
    Float("PetioleLength", "Petiole Length", 0.06, "m", Listed, "Length of leaf petiole"),
    Float("LeafRotationalAngle", "Leaf Rotational Angle", 133, "deg", Listed, "Rotation angle between nodes"),
    Float("FactorHorizontal", "Factor Horizontal", 0.3, "", Listed, "Factor Horizontal adjustment tendency"),
    String("TropismVector", "Tropism Vector", "0.0,0.0,0.0", "", Listed, "Additional Tropism Vector 3D"),
    Float("TropismElstaicity", "Tropism Elasticity", 0, "", Listed, "Elasticity additional Tropism"),
    String("SegmentRemovallist", "Segment Removal List", "", "", Listed,
           "Index of Segments that are going to be removed after the creation of the skeleton"),
    Integer("NrRules", "NrRules", 0, NoUnits, Listed, NoDescription),
    String("Rules_Variable", "Rules_Variable", "V", "Characters", Listed, NoDescription),
    String("Rules_Replacement", "Rules_Replacement", "F[+V][-V]", "Characters", Listed, NoDescription),
    String("Rules_isConditional", "Rules_isConditional", "0", "Characters", Listed, NoDescription),
    String("Rules_Condition", "Rules_Condition", "", "Characters", Listed, NoDescription),
    String("Rules_Remark", "Rules_Remark", "(Remark) ", "Characters", Listed, NoDescription),
    String("TermLString", "Terminating L-String", " ", "Characters", Listed, NoDescription),
    Choice("ApplyTermLString", "Apply terminating L-String", 0, "Flag True/False", Edited,
           "Add terminatig L-Steing at last segment", FalseTrue),
};

constexpr tQuorPropertyDescriptor PlantLs[] = {
    ID("ID", "ID", NoUnits, Edited, NoDescription),
    String("Description", "Description", "", "Characters", Edited, NoDescription, 60),
    String("Group", "Group", "", NoUnits, Stored, NoDescription),
    Float("cellsize", "Cell Resolution", 1, "m", Listed, "Resolution of 3D plant grid model"),
    Integer("xy_cells", "XY Cells", 11, "", Stored, "Nr XY Cells"),
    Integer("z_cells", "Z Cells", 10, "", Stored, "Nr Cells"),
    With(guiid_Plant3DLAD, Of(edtFLOATMATRIX3D, "LAD-Profile", "Leaf Area (LAD) Profile", "m2(Leaf)/m3(Air)", Listed,
                              "Sets the vertical LAD profile")),
    String("Axiom", "Axiom", "V", "Characters", Listed, NoDescription),
    String("Rule", "Rule", "F[+V}[-V]", "Characters", Listed, NoDescription),
    Integer("Iteration", "Iteration", 3, "Integer", Listed, NoDescription),
};

}  // namespace

constinit const tQuorPropertyDescriptions PlantProperties{Plants, "PLANT"};
constinit const tQuorPropertyDescriptions Plant3DProperties{Plant3Ds, "PLANT3D"};
constinit const tQuorPropertyDescriptions PlantLProperties{PlantLs, "PLANTL"};

}  // namespace quorvel
