#include "kernel/databases/DatabaseSetup.h"

#include <functional>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"
#include "kernel/model/Log.h"
#include "kernel/model/input/InputCheck.h"

namespace quorvel {

tSoilDB SoilDB(PostLogMessage);
tProfileDB ProfileDB(PostLogMessage);
tMaterialDB MaterialDB(PostLogMessage);
tWallDB WallDB(PostLogMessage);
tSingleWallDB SingleWallDB(PostLogMessage);
tPlantDB PlantDB(PostLogMessage);
tPlant3DDB Plant3DDB(PostLogMessage);
tSourceDB SourceDB(PostLogMessage);
tGreeningDB GreeningDB(PostLogMessage);

namespace {

struct tDatabaseFiles {
  const std::string& system;
  const std::string& user;
};

// Loads a database, derives what its items take from other databases and lists it in the log. False without a system
// file.
bool Open(tQuorvelDB& database, const std::string& name, const tDatabaseFiles& files,
          const std::function<void()>& derive = {}) {
  database.InitDBSystem(name, files.system, files.user);
  if (!database.DBAvailable) {
    PostLogLine("?? Fatal Error: Cannot open " + name + " (System) !", fStError);
    return false;
  }
  if (derive) derive();
  database.WriteDBList(name);
  return true;
}

void PostHeading(const std::string& systemDB, const std::string& userDB) {
  const std::string line(85, '-');
  PostLogLine("*");
  for (const std::string& text :
       {line, std::string("Quorvel Database System"), line, std::string("Setting up DB System....")})
    PostLogLine(text, fSt);
  PostLogLine("  + System Database: " + systemDB, fStSmall);
  PostLogLine("  + User/ Project Database: " + userDB, fStSmall);
  PostLogLine(line, fStSmall);
}

// A damaged file is read as far as it goes; without a word the rest would seem never to have been there.
void WarnOfDamage(const std::string& filename) {
  if (!FileExists(filename)) return;
  TDataXStorage file;
  if (file.GetDataXFileMetadata(filename).ContentInfo.empty())
    PostLogLine("** " + filename + " is damaged or no database file: items may be missing", fStWarning);
  else
    InputCheck(file, filename).CheckEnd();
}

}  // namespace

int GetSoilDB(const std::string& aSystemDB, const std::string& aUserDB) {
  const tDatabaseFiles files{aSystemDB, aUserDB};
  return Open(SoilDB, "Soil Database", files) && Open(ProfileDB, "Soil Profile Database", files) ? 0 : -1;
}

int InitSourceDB(const std::string& aSystemDB, const std::string& aUserDB) {
  const int result = SourceDB.InitDBSystem("Sources Database", aSystemDB, aUserDB);
  SourceDB.WriteDBList("Sources Database");
  return result;
}

int GetPlantsDB(const std::string& aSystemDB, const std::string& aUserDB) {
  const tDatabaseFiles files{aSystemDB, aUserDB};
  return Open(PlantDB, "Simple Plant Database", files, [] { PlantDB.PostProcessDB(); }) &&
                 Open(Plant3DDB, "3D Plant Database", files)
             ? 0
             : -1;
}

int GetFacadesDB(const std::string& aSystemDB, const std::string& aUserDB) {
  const tDatabaseFiles files{aSystemDB, aUserDB};
  return Open(MaterialDB, "Material Database", files) &&
                 Open(WallDB, "Wall Database", files, [] { WallDB.CalcNonPersistentItems(MaterialDB); }) &&
                 Open(SingleWallDB, "Single Wall Database", files,
                      [] { SingleWallDB.CalcNonPersistentItems(MaterialDB); })
             ? 0
             : -1;
}

int GetGreeningsDB(const std::string& aSystemDB, const std::string& aUserDB, const tPlantDB& aSimplePlantDB,
                   const tSoilDB& aSoilDB) {
  const auto link = [&] { GreeningDB.CalcNonPersistentItems(aSimplePlantDB, aSoilDB); };
  return Open(GreeningDB, "Greenings Database", {aSystemDB, aUserDB}, link) ? 0 : -1;
}

bool InitDB(const std::string& aSystemDB, const std::string& aUserDB) {
  PostHeading(aSystemDB, aUserDB);
  for (const std::string& filename : {aSystemDB, aUserDB}) WarnOfDamage(filename);
  if (GetSoilDB(aSystemDB, aUserDB) < 0) return false;
  InitSourceDB(aSystemDB, aUserDB);
  if (SourceDB.NumDBUsed == 0)
    PostLogLine("$$  Required Source database not found, Quorvel will skip all sources !    ", fStError);
  if (GetPlantsDB(aSystemDB, aUserDB) < 0) {
    PostLogLine("*** Fatal Error: Could not read system database for plants            ***", fStError);
    PostLogLine("*** Quorvel cannot run without them. Fix the error and restart !     ***", fStError);
    return false;
  }
  if (GetFacadesDB(aSystemDB, aUserDB) < 0 || GetGreeningsDB(aSystemDB, aUserDB, PlantDB, SoilDB) < 0) {
    PostLogLine("*** Fatal Error: Could not read system database for wall material and walls   ***", fStError);
    PostLogLine("*** Quorvel cannot run without them. Fix the error and restart !             ***", fStError);
    return false;
  }
  return true;
}

void ResetDatabases() {
  for (tQuorvelDB* database : std::initializer_list<tQuorvelDB*>{
           &SoilDB, &ProfileDB, &MaterialDB, &WallDB, &SingleWallDB, &PlantDB, &Plant3DDB, &SourceDB, &GreeningDB})
    database->reset();
}

}  // namespace quorvel
