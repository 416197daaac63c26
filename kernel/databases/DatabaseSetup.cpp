#include "kernel/databases/DatabaseSetup.h"

#include "kernel/runcontrol/state/Log.h"

namespace quorvel {

namespace {

void Post(const std::string& text, const std::string&) { PostLogLine(text); }  // PENDING: PostLogMessage

}  // namespace

tSoilDB SoilDB(Post);
tProfileDB ProfileDB(Post);
tMaterialDB MaterialDB(Post);
tWallDB WallDB(Post);
tSingleWallDB SingleWallDB(Post);
tPlantDB PlantDB(Post);
tPlant3DDB Plant3DDB(Post);
tSourceDB SourceDB(Post);
tGreeningDB GreeningDB(Post);

bool InitDB(const std::string&, const std::string&) { return true; }                                       // PENDING
int GetSoilDB(const std::string&, const std::string&) { return 0; }                                        // PENDING
int InitSourceDB(const std::string&, const std::string&) { return 0; }                                     // PENDING
int GetPlantsDB(const std::string&, const std::string&) { return 0; }                                      // PENDING
int GetFacadesDB(const std::string&, const std::string&) { return 0; }                                     // PENDING
int GetGreeningsDB(const std::string&, const std::string&, const tPlantDB&, const tSoilDB&) { return 0; }  // PENDING

void ResetDatabases() {
  for (tQuorvelDB* database : std::initializer_list<tQuorvelDB*>{
           &SoilDB, &ProfileDB, &MaterialDB, &WallDB, &SingleWallDB, &PlantDB, &Plant3DDB, &SourceDB, &GreeningDB}) {
    database->ClearDB();
    database->NumDBUsed = 0;
    database->DBAvailable = false;
  }
}

}  // namespace quorvel
