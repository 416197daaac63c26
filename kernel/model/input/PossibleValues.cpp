#include "kernel/model/input/PossibleValues.h"

namespace quorvel {

namespace {

using enum Remedy;

constexpr KeyCondition Always, NaturalSoil{"versiegelung", 0}, Sealed{"versiegelung", 1}, Water{"versiegelung", 2};
constexpr KeyCondition Telescoping{"useTelescoping_grid", 1}, OnSubstrate{"HasSubstrate", 1};
constexpr int Several = 0;

constexpr PossibleValue Table[] = {
    // The simulation description
    {"mainData", "simDuration", 1, 876000, "h", OwnBelow},
    {"mainData", "windSpeed", 0, MostWind, "m/s"},
    {"mainData", "windDir", -720, 720, "degrees"},
    {"mainData", "z0", 0.001, 100, "m", Own},
    {"mainData", "T_H", 180, 400, "K"},
    {"mainData", "Q_H", 0, 100, "g/kg"},
    {"mainData", "Q_2m", 0, 200, "%"},
    {"SimpleForcing", "TAir", 200, 350, "K", Own, Always, 24},
    {"SimpleForcing", "Qrel", 1, 100, "%", Own, Always, 24},
    {"FullForcing", "nudgingFactor", 0, 100, ""},
    {"FullForcing", "maxWind2500", 0, 10000, "m/s"},
    {"FullForcing", "z_0", 1e-6, 10, "m"},
    {"ModelTiming", "plantSteps", 1, 1e6, "s"},
    {"TimeSteps", "dt_step00,dt_step01,dt_step02", 0.001, 3600, "s", OwnUpToZero},
    {"OutputSettings,OutputTiming", "mainFiles", 5, 1e10, "min", Own},
    {"OutputSettings,OutputTiming", "textFiles", 1, 1e10, "min", Own},
    {"Soil", "tempUpperlayer,tempMiddlelayer,tempDeeplayer,tempBedrockLayer", 180, 400, "K"},
    {"Soil", "waterUpperlayer,waterMiddlelayer,waterDeeplayer,waterBedrockLayer", 1, 1000, "%", OwnBelow},
    {"Building", "indoorTemp", 180, 400, "K"},
    {"Clouds", "lowClouds,middleClouds,highClouds", 0, 8, "eighths", Own},
    {"SolarAdjust", "SWFactor", 0.5, 1.5, "", Own},
    {"LBC", "LBC_TQ,LBC_TKE", 1, 4, "", Own},
    {"Turbulence", "turbulenceModel", 0, 3, ""},
    {"Sources", "userPolluType", 0, 9, "", Own},
    {"Sources", "userPartDiameter", 0, 10000, "µm", OwnBelow},
    {"Sources", "userPartDensity", 0, 100, "g/cm³"},
    {"Background", "userSpec,NO,NO2,O3,PM_10,PM_2_5", 0, 1e9, "µg/m³"},
    {"PlantModel", "CO2BackgroundPPM", 100, 1e6, "ppm"},
    {"RadScheme", "RayTraceStepWidthHighRes,RayTraceStepWidthLowRes", 0.001, 100, "cells", OwnUpToZero},
    {"RadScheme", "IVSHeightAngle_HiRes,IVSHeightAngle_LoRes", -1, 180, "degrees", Own},
    {"RadScheme", "IVSAziAngle_HiRes,IVSAziAngle_LoRes", -1, 360, "degrees", Own},
    {"RadScheme", "ViewFacUpdateInterval", 1, 1e6, "days", OwnBelow},

    // The area
    {"modelGeometry", "grids-I,grids-J,grids-Z", 1, 32767, "cells", Own},
    {"modelGeometry", "dx,dy,dz-base", 0.001, 10000, "m", OwnOrRefusal},
    {"modelGeometry", "verticalStretch", 0, 30, "%", Own, Telescoping},
    {"nestingArea", "numberNestinggrids", 0, 16383, "cells", Own},
    {"locationData", "location_Latitude", -90, 90, "degrees"},
    {"locationData", "location_Longitude,locationTimeZone_Longitude", -360, 360, "degrees"},
    {"locationData", "modelRotation", -720, 720, "degrees"},
    {"locationData", "UTMZone", -60, 60, ""},
    {"locationData", "realworldLowerLeft_X,realworldLowerLeft_Y", -1e9, 1e9, "m"},

    // The databases. The default of a natural soil's water parameters is 0, for which it takes those of loam.
    {"SOIL", "ns,nfc,nwilt", 1e-6, 1, "m³/m³", OwnUpToZero, NaturalSoil},
    {"SOIL", "matpot", -1000, -1e-6, "m", Default, NaturalSoil},
    {"SOIL", "hydro_lf", 1e-12, 1e7, "µm/s", OwnUpToZero, NaturalSoil},
    {"SOIL", "b", 0.01, 50, "", OwnUpToZero, NaturalSoil},
    {"SOIL", "volumenw", 0, 1000, "MJ/(m³ K)", Refusal, NaturalSoil},
    {"SOIL", "volumenw", 0, 1000, "MJ/(m³ K)", Refusal, Water},
    {"SOIL", "volumenw", 1e-4, 1000, "MJ/(m³ K)", OwnUpToZero, Sealed},
    {"SOIL", "waerme_lf", 0, 10000, "W/(m K)"},
    {"PROFILE", "z0_Length", 1e-6, 9, "m"},
    {"PROFILE", "Albedo,Emissivität", 0, 1, ""},
    {"PROFILE", "AddValue1,AddValue2", 0, 1e6, ""},
    {"MATERIAL", "Absorption,Transmission,Reflection,Emissivity", 0, 1, "", Own},
    {"MATERIAL", "SpecificHeat", 0.01, 1e7, "J/(kg K)", OwnUpToZero},
    {"MATERIAL", "ThermalConductivity", 1e-6, 10000, "W/(m K)", OwnUpToZero},
    {"MATERIAL", "Density", 0.001, 1e6, "kg/m³", OwnUpToZero},
    {"WALL,GREENING", "ThicknessLayers", 1e-5, 100, "m", OwnUpToZero, Always, Several},
    {"WALL,SINGLEWALL", "RoughnessLength", 1e-6, 9, "m", OwnUpToZero},
    {"SINGLEWALL", "Thickness", 0.01, 100, "m", OwnBelow},
    {"PLANT,PLANT3D,Vellomar", "Albedo", 0.1, 0.9, "", Own},
    {"PLANT,PLANT3D", "Transmittance", 1e-6, 1, "", Own},
    {"PLANT,PLANT3D,Vellomar", "Height,Depth", 0, 500, "m"},
    {"PLANT,PLANT3D,Vellomar", "LAD-Profile", 0, 1000, "m²/m³", Default, Always, Several},
    {"PLANT,PLANT3D,Vellomar", "RAD-Profile", 0, 1e6, "m²/m³", Default, Always, Several},
    {"PLANT,Vellomar", "Season-Profile", 0, 1, "", Own, Always, Several},
    {"PLANT3D", "Season-Profile", 0.1, 1, "", Own, Always, Several},
    {"PLANT3D", "Width,RootDiameter", 0, 1000, "m"},
    {"PLANT3D", "cellsize", 0.001, 500, "m", Own},
    {"PLANT3D", "Root-Range-Profile", 0, 100, "", Default, Always, Several},
    {"PLANT3D", "isoprene", 0, 1e6, "µg/(g h)"},
    {"PLANT3D", "leafweigth", 0, 1e6, "g/m²"},
    {"GREENING", "LAI", 0, 100, "m²/m²"},
    {"GREENING", "SimplePlantThickness", 0.01, 100, "m", OwnBelow},
    {"GREENING", "LeafAngleDistribution", 0, 1, "", Own},
    {"GREENING", "AirGap", 0, 100, "m"},
    {"GREENING", "subEmissivity,subAlbedo,subWaterCoeff", 0, 1, "", Own, OnSubstrate},
    {"SOURCE", "DefaultHeight", 0, 10000, "m"},
    {"SOURCE", "Emissionprofile_User,Emissionprofile_NO,Emissionprofile_NO2", -1e15, 1e15, "", Default, Always,
     Several},
    {"SOURCE", "Emissionprofile_O3,Emissionprofile_PM10,Emissionprofile_PM25", -1e15, 1e15, "", Default, Always,
     Several},

    // The types of cooling devices and air filters
    {"CoolingDevice", "zTop,zBottom", 0, 1000, "m"},
    {"CoolingDevice", "SurfaceCooler", 0, 1e5, "m²"},
    {"CoolingDevice", "Ventilation", 0, 150, "m/s"},
    {"CoolingDevice", "AlbedoBox,EmmissivityBox,EmmissivityAbsorber,WateringAbsorber", 0, 1, ""},
    {"CoolingDevice", "RoughnessBox,RoughnessAbsorber", 1e-6, 9, "m"},
    {"Vellomar", "DepositionV_Active,DepositionV_Passive", 0, 150, "m/s"},
};

}  // namespace

std::span<const PossibleValue> PossibleValues() { return Table; }

}  // namespace quorvel
