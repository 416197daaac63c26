#pragma once

#include <string>

namespace quorvel {

// The parts of a keyed data file as a person would type them.

inline std::string Tag(const std::string& name, const std::string& value) {
  return "<" + name + "> " + value + " </" + name + ">\n";
}

inline std::string Element(const std::string& name, const std::string& tags = "") {
  return "<" + name + ">\n" + tags + "</" + name + ">\n";
}

inline std::string DataFile(const std::string& type, const std::string& elements) {
  return "<QUORVEL_Datafile>\n<Header>\n<filetype>" + type + "</filetype>\n<version>2</version>\n</Header>\n" +
         elements + "</QUORVEL_Datafile>\n";
}

}  // namespace quorvel
