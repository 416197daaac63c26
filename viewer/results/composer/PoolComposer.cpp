#include "viewer/results/composer/PoolComposer.h"

#include <algorithm>
#include <numeric>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/QDXFileSeries.h"
#include "viewer/results/files/QuorvelDatafile.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

// YYYYMMDDHHMMSS of a name that ends in HH.MM.SS_DD.MM.YYYY.QDI; empty for any other.
std::string SortKey(const std::string& name) {
  if (name.size() < StampLength) return "";
  const std::string tail = name.substr(name.size() - StampLength);
  std::string key = tail.substr(15, 4);
  for (const int first : {12, 9, 0, 3, 6}) key += tail.substr(first, 2);
  return key.find_first_not_of("0123456789") == std::string::npos ? key : "";
}

bool BeginsWith(const std::vector<float>& spacings, const std::vector<float>& start) {
  return std::ranges::mismatch(start, spacings).in1 == start.end();
}

}  // namespace

std::vector<std::string> PoolComposer::VariableTexts() const {
  std::vector<std::string> texts{"<unchanged>"};
  for (int v = 1; v <= quorheader.numberVars; ++v) texts.push_back(NameWithUnit(quorheader, v));
  return texts;
}

int PoolComposer::CutMaximum() const { return std::max(0, std::array{kk, jj, ii}[plane] - 1); }

double PoolComposer::CutMeters() const {
  const std::vector<float>& spacings = plane == XY ? dz_ : plane == XZ ? dy_ : dx_;
  return std::accumulate(spacings.begin(), spacings.begin() + std::clamp<int>(cut + 1, 0, spacings.size()), 0.0);
}

void PoolComposer::SelectPool() {
  const auto name = User().ChooseFile({.title = "Open enhanced data file...",
                                       .filter = "Enhanced Data Files (*.QDI *.qdi);;All Files (*)",
                                       .start = DataDir1});
  if (name) OpenPool(*name);
}

void PoolComposer::OpenPool(const std::string& name) {
  DataDir1 = FolderOf(name);
  if (!GetInfFileData(name)) return User().Tell(Severity::Error, "Could not open QDI/QDT file " + name + " !");
  FindFileInDir(name);
  if (!keepAssignments) assigned = {};
  if (firstPool_)
    ReadSpacing();
  else
    Comparespacing();
  UpdateDatafields();
}

void PoolComposer::externFileCall(const std::string& name) {
  DataDir1 = FolderOf(name);
  if (!GetInfFileData(name)) return User().Tell(Severity::Error, "Could not open datapool " + name + "!");
  if (firstPool_) ReadSpacing();
  if (!keepAssignments) UpdateDatafields();
}

bool PoolComposer::GetInfFileData(const std::string& name) {
  TQDXFile header;
  if (header.ImportQDIFile(name) < 0 || header.GetLayerSize() == 0) return false;
  quorheader = header;
  for (int& variable : assigned)
    if (variable > header.numberVars) variable = 0;
  return true;
}

void PoolComposer::FindFileInDir(const std::string& name) {
  const std::string opened = FileNameOf(name);
  const std::string prefix = WithoutStamp(opened);
  pools_ = FilesWithExtension(FolderOf(name), ".QDI");
  std::erase_if(pools_, [&](const std::string& path) {
    return !StartsWithIgnoringCase(FileNameOf(path), prefix) || SortKey(FileNameOf(path)).empty();
  });
  std::ranges::stable_sort(pools_, {}, SortKey);
  const auto found = std::ranges::find(pools_, opened, FileNameOf);
  position_ = found == pools_.end() ? -1 : static_cast<int>(found - pools_.begin());
}

void PoolComposer::ReadSpacing() {
  dx_ = quorheader.sizedx;
  dy_ = quorheader.sizedy;
  dz_ = quorheader.sizedz;
  GlobalMap->Maplayout.delta_x = dx_.front();
  GlobalMap->Maplayout.delta_y = dy_.front();
  firstPool_ = false;
}

void PoolComposer::Comparespacing() const {
  const TMapLayout& layout = GlobalMap->Maplayout;
  if (!BeginsWith(layout.xspacing, quorheader.sizedx) || !BeginsWith(layout.yspacing, quorheader.sizedy) ||
      !BeginsWith(dz_, quorheader.sizedz))
    User().Tell(Severity::Warning, "Grid resolutions do not match! I`m using the resolution of the first file!");
}

void PoolComposer::UpdateDatafields() {
  constexpr std::pair<Slot, const char*> defaults[] = {
      {Special, "Classed LAD"}, {VectorX, "flow u"}, {VectorY, "flow v"}, {VectorZ, "flow w"}};
  for (const auto& [slot, word] : defaults)
    if (const int v = LastVariableNamed(quorheader, {word}); v > 0 && useDefaults) assigned[slot] = v;
  if (kk <= 1) {
    plane = XY;
    cut = 0;
  }
}

void PoolComposer::Step(int by) {
  const int next = position_ + by;
  if (position_ < 0 || next < 0 || next >= std::ssize(pools_)) return;
  position_ = next;
  keepAssignments = true;
  if (!GetInfFileData(pools_[next]))
    return User().Tell(Severity::Error, "Could not open QDI/QDT file " + pools_[next] + " !");
  if (GlobalMap->is3DMode)
    Create3D();
  else
    Create2D();
}

void PoolComposer::Reset() {
  constexpr float empty = -899;
  for (Field2<float>* grid : {&GlobalMap->Datalayer.Data, &GlobalMap->Speciallayer.Data, &GlobalMap->Contourlayer.Data})
    grid->Fill(empty);
  GlobalMap->Vectorlayer.ClearLayer();
  GlobalMap->Symbollayer.ClearLayer();
  GlobalMap->Clear3DData();
  firstPool_ = true;
  MapChanged = true;
  MainWindow().Redrawmap();
}

}  // namespace quorvel
