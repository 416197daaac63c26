#pragma once

#include <string>

#include "kernel/databases/GreeningDatabase.h"
#include "kernel/databases/Plant3DDatabase.h"
#include "kernel/databases/PlantDatabase.h"
#include "kernel/databases/SoilDatabases.h"
#include "kernel/databases/SourceDatabase.h"
#include "kernel/databases/WallDatabases.h"

namespace quorvel {

// The databases of the run, filled by InitDB. LinkSoilDatabases replaces unknown soils in ProfileDB; air-filter
// installations write their plant into PlantDB. All others only read.
extern tSoilDB SoilDB;
extern tProfileDB ProfileDB;
extern tMaterialDB MaterialDB;
extern tWallDB WallDB;
extern tSingleWallDB SingleWallDB;
extern tPlantDB PlantDB;
extern tPlant3DDB Plant3DDB;
extern tSourceDB SourceDB;
extern tGreeningDB GreeningDB;

// Opens all databases from the system's file and from the user's or the project's. False when a run cannot do without
// what is missing; the log says why.
bool InitDB(const std::string& aSystemDB, const std::string& aUserDB);

// The steps of InitDB: each opens its databases and lists them in the log. Negative without a system file.
int GetSoilDB(const std::string& aSystemDB, const std::string& aUserDB);
int InitSourceDB(const std::string& aSystemDB, const std::string& aUserDB);
int GetPlantsDB(const std::string& aSystemDB, const std::string& aUserDB);
int GetFacadesDB(const std::string& aSystemDB, const std::string& aUserDB);
int GetGreeningsDB(const std::string& aSystemDB, const std::string& aUserDB, const tPlantDB& aSimplePlantDB,
                   const tSoilDB& aSoilDB);

// Empties all databases, as before the first InitDB.
void ResetDatabases();

}  // namespace quorvel
