#include "viewer/shell/graphs/ScriptLibrary.h"

#include <QDir>
#include <algorithm>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/shell/graphs/GraphTable.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr std::size_t MaxScripts = 100, MaxNameCharacters = 80, HeadLines = 3;

// With the lines of the head, also where the file lacks them.
ScriptLines ScriptFile(const std::string& path) {
  ScriptLines lines = LinesOfFile(path);
  lines.resize(std::max(lines.size(), HeadLines));
  return lines;
}

}  // namespace

void ScriptLibrary::Collect_Scriptfiles() {
  std::vector<Entry> entries;
  const QDir folder(QString::fromStdString(folder_), "*.esc", QDir::Name | QDir::IgnoreCase,
                    QDir::Files | QDir::Hidden);
  for (const QFileInfo& file : folder.entryInfoList()) {
    if (entries.size() == MaxScripts) break;
    if (!file.permission(QFile::WriteOwner)) continue;
    const std::string path = file.filePath().toStdString();
    const ScriptLines lines = ScriptFile(path);
    entries.push_back({path, FirstCharacters(lines[0], MaxNameCharacters),
                       lines[1].empty() ? "<unnamed>" : FirstCharacters(lines[1], MaxNameCharacters), lines[2]});
  }
  entries_ = std::move(entries);
}

std::vector<std::string> ScriptLibrary::Categories() const {
  std::vector<std::string> categories;
  for (const Entry& entry : entries_)
    if (!std::ranges::count(categories, entry.category)) categories.push_back(entry.category);
  return categories;
}

std::vector<std::string> ScriptLibrary::Names(const std::optional<std::string>& category) const {
  std::vector<std::string> names;
  for (const Entry& entry : entries_)
    if (!category || entry.category == category) names.push_back(entry.name);
  return names;
}

const ScriptLibrary::Entry* ScriptLibrary::Find(const std::string& name) const {
  const auto found = std::ranges::find(entries_.rbegin(), entries_.rend(), name, &Entry::name);
  return found == entries_.rend() ? nullptr : &*found;
}

std::optional<ScriptLines> ScriptLibrary::Load(const std::optional<std::string>& name) const {
  const Entry* entry = name ? Find(*name) : nullptr;
  if (!entry) {
    User().Tell(Severity::Error,
                name ? "Could not resolve script name... sorry. Unexpected error." : "You must select a script first!");
    return std::nullopt;
  }
  const ScriptLines lines = ScriptFile(entry->filename);
  return ScriptLines(lines.begin() + HeadLines, lines.end());
}

bool ScriptLibrary::Save(const Entry& entry, const ScriptLines& script) {
  if (entry.name.empty()) {
    User().Tell(Severity::Error, "Please enter a name for the script!");
    return false;
  }
  const std::string path = folder_ + "/" + SafeFileName(entry.name) + ".esc";
  if (FileExists(path) && !Confirmed("A script of the same name already exists. Overwrite?")) return false;
  ScriptLines lines{entry.name, entry.category, entry.description};
  lines.insert(lines.end(), script.begin(), script.end());
  CreateFolder(folder_);
  WriteTextLines(path, lines);
  Collect_Scriptfiles();
  return true;
}

}  // namespace quorvel
