#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "viewer/shell/scripts/language/Value.h"

namespace quorvel::script {

struct Token {
  enum Kind { Name, Symbol, Literal, End } kind;  // symbols are keywords and punctuation
  int line;
  std::string written;
  std::string key = {};  // of names and symbols: in capitals
  Value value = {};      // of a literal
};

// The tokens of a script, without its comments; the last one is End. Raises a ScriptError.
std::vector<Token> Tokenize(std::string_view source);

}  // namespace quorvel::script
