#include "viewer/document/files/MapIndex.h"

#include <QString>
#include <algorithm>
#include <vector>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Lists.h"
#include "common/text/Strings.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"

namespace quorvel {
namespace {

struct Entry {
  std::string name, label;
};
using Index = std::vector<Entry>;

std::string IndexFile(const std::string& folder) { return ExistingPath(folder + "/mapindex.dat"); }

Index ReadIndex(const std::string& folder) {
  const auto lines = ReadTextLines(IndexFile(folder)).value_or(std::vector<std::string>());
  Index index;
  for (std::size_t n = 1; n < lines.size(); n += 2)
    if (!lines[n].empty()) index.push_back({lines[n], n + 1 < lines.size() ? lines[n + 1] : ""});
  return index;
}

void WriteIndex(const std::string& folder, const Index& index) {
  std::vector<std::string> lines{"Quorvel VISTREL Map index file ------------------------"};
  for (const Entry& entry : index) lines.insert(lines.end(), {entry.name, OneLine(entry.label)});
  WriteTextLines(IndexFile(folder), lines);
}

auto Names(const std::string& file) {
  return [name = QString::fromStdString(FileNameOf(file))](const Entry& entry) {
    return name.compare(QString::fromStdString(entry.name), Qt::CaseInsensitive) == 0;
  };
}

}  // namespace

std::string GetFigureNumberFromIndex(const std::string& folder, const std::string& file) {
  const Index index = ReadIndex(folder);
  const auto entry = std::ranges::find_if(index, Names(file));
  return entry == index.end() ? "" : entry->label;
}

bool FigureNumberIsFree(const std::string& folder, const std::string& label) {
  return std::ranges::count(ReadIndex(folder), label, &Entry::label) == 0;
}

void SetFigureNumberInIndex(const std::string& folder, const std::string& file, const std::string& label) {
  Index index = ReadIndex(folder);
  const auto entry = std::ranges::find_if(index, Names(file));
  if (entry == index.end())
    index.push_back({ToUpper(FileNameOf(file)), label});
  else
    entry->label = label;
  WriteIndex(folder, index);
}

void RenameMapInIndex(const std::string& folder, const std::string& oldfile, const std::string& newfile) {
  Index index = ReadIndex(folder);
  if (!Names(oldfile)({FileNameOf(newfile), ""})) std::erase_if(index, Names(newfile));  // left by a map that is gone
  const auto entry = std::ranges::find_if(index, Names(oldfile));
  if (entry == index.end()) return;
  entry->name = FileNameOf(newfile);
  WriteIndex(folder, index);
}

void ApplyFigureNumberFromIndex() {
  const bool hasFile = MapFileName != NewMapFileName;
  const std::string label = hasFile ? GetFigureNumberFromIndex(FolderOf(MapFileName), MapFileName) : "";
  GlobalMap->Maplayout.figureNumber = label.empty() ? "1" : label;
}

}  // namespace quorvel
