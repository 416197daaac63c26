#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace quorvel {

// The lines of a keyed data file. A tag line begins with the tag's text in angle brackets; this text is the tag's name
// or, for matrices and pictures, the name with attributes such as dataI="20".

// Tags that an element can hold; a further one takes the place of the last.
inline constexpr std::size_t MaxTags = 100;

// The text in the first angle brackets of a line; nothing for a line without.
std::optional<std::string_view> GetLineTagText(std::string_view line);

// Takes the next token off a text whose tokens are separated by blanks, "," and "|"; empty when there is none.
std::string_view TakeToken(std::string_view& text);

std::string_view GetBareTagName(std::string_view tagText);
inline bool HasAttributes(std::string_view tagText) { return tagText.find(' ') != tagText.npos; }

// The value of an attribute: "-1" when it is missing, "0" when the tag has no attributes at all.
std::string_view GetAttributeText(std::string_view tagText, std::string_view attribute);
int GetAttributeInt(std::string_view tagText, std::string_view attribute);

// One tag, a part of the text it was read from.
struct KeyedTag {
  enum Kind { Scalar, Matrix, Bitmap, SparseMatrix, End };
  Kind kind = Scalar;
  std::string_view name;   // of an end line: what it ends
  std::string_view text;   // with the attributes
  std::string_view lines;  // a scalar's whole lines; otherwise the data lines
  int DimI = 0, DimJ = 0;  // size of a matrix or picture as its attributes give it, not negative
};

// Takes the next tag and all its lines off the text; false when there is none.
bool GetNextTagData(std::string_view& text, KeyedTag& tag);

// The value of a scalar tag without the blanks and quotes around it. A value may run over several lines, whose breaks
// don't count: it is then put together in `joined`.
std::string_view ExtractScalarValue(const KeyedTag& tag, std::string& joined);

}  // namespace quorvel
