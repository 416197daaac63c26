#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace quorvel {

// Blanks and control characters taken off at both ends.
std::string_view Trim(std::string_view text);

// Takes the first line off a text whose lines end with "\n".
std::string_view TakeLine(std::string_view& text);

// Characters, not bytes.
std::size_t CharacterCount(std::string_view text);
std::string FirstCharacters(std::string_view text, std::size_t count);

// Letter case of the letters A to Z only: what the system compares so are names, markers and identifiers.
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
bool StartsWithIgnoringCase(std::string_view text, std::string_view start);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);

std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to);

// A time such as 12:30:00 becomes 12.30.00, which a file name may hold.
std::string ColonToDot(std::string_view text);

}  // namespace quorvel
