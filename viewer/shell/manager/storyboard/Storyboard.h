#pragma once

#include <string>
#include <vector>

namespace quorvel {

struct tStoryboardItem {
  std::string Filename;  // of a map, with its folder
};

// A collection of maps. A file in its folder marks it as one; the list of maps lasts only while the program runs.
class tStoryboard {
 public:
  std::string basefolder;
  std::vector<tStoryboardItem> items;

  void ResetData() { items.clear(); }
  void AddMap(const std::string& filename) { items.push_back({filename}); }

  static bool StoryboardExists(const std::string& folder);
  void CreateNewStoryboard(const std::string& folder);  // empty; raises when its file can't be written
  void ReadData(const std::string& folder);             // keeps the list; raises when the folder has no storyboard
};

}  // namespace quorvel
