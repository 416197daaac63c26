#pragma once

#include <string>
#include <string_view>

namespace quorvel {

// The text of a web page with its headings, paragraphs and lists, and nothing that a viewer of it could load or be held
// up by. What is longer than any notes is cut.
std::string SimplifiedPage(std::string_view page);

}  // namespace quorvel
