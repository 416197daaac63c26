#pragma once

#include <optional>
#include <string>
#include <vector>

#include "viewer/shell/graphs/Gnuplot.h"

namespace quorvel {

// A folder of gnuplot scripts for use with any data file. A ".esc" file holds name, category and description, a line
// each, and then the script.
class ScriptLibrary {
 public:
  struct Entry {
    std::string filename = {};
    std::string name, category, description;
  };

  explicit ScriptLibrary(std::string folder) : folder_(std::move(folder)) {}

  // Reads the folder anew. A file that can't be read raises, and the entries stay as they were.
  void Collect_Scriptfiles();

  std::vector<std::string> Categories() const;
  std::vector<std::string> Names(const std::optional<std::string>& category) const;  // without one: all
  const Entry* Find(const std::string& name) const;                                  // the last of that name

  // The script of that name; nothing, and a message, when there is none.
  std::optional<ScriptLines> Load(const std::optional<std::string>& name) const;
  // Asks before it replaces a script. False when nothing was written.
  bool Save(const Entry& entry, const ScriptLines& script);

 private:
  std::string folder_;
  std::vector<Entry> entries_;
};

}  // namespace quorvel
