#include "hub/update/UpdateNotes.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "common/text/Strings.h"

namespace quorvel {
namespace {

constexpr std::size_t MaxSize = 100'000;

// These stand within a line, and only their text stays. All others begin a new block.
constexpr std::string_view InlineTags[] = {"A",    "ABBR",  "B",    "BIG",    "CODE", "EM",  "FONT", "I", "IMG",
                                           "MARK", "SMALL", "SPAN", "STRONG", "SUB",  "SUP", "TT",   "U"};
constexpr std::string_view UnseenElements[] = {"SCRIPT", "STYLE", "TITLE"};

bool IsAmong(const auto& tags, std::string_view tag) { return std::ranges::find(tags, tag) != std::end(tags); }

bool IsKept(std::string_view tag) {
  return tag == "LI" || (tag.size() == 2 && tag[0] == 'H' && tag[1] >= '1' && tag[1] <= '6');
}

bool BeginsWithTag(std::string_view text) {
  const char second = text.size() > 1 ? text[1] : ' ';
  return std::isalpha(static_cast<unsigned char>(second)) || second == '/' || second == '!' || second == '?';
}

void SkipBehind(std::string_view& text, std::string_view end) {
  text.remove_prefix(std::min(text.size(), text.find(end)));
  text.remove_prefix(std::min(text.size(), end.size()));
}

// Takes a tag off the text, and all of an element that isn't seen. Returns its name in upper case, with its "/".
std::string TakeTag(std::string_view& text) {
  const std::size_t length = std::min(text.find_first_of(" \t\r\n/>", 2), text.size());
  const std::string tag = ToUpper(text.substr(1, length - 1));
  SkipBehind(text, ">");
  if (IsAmong(UnseenElements, tag))
    while (!text.empty() && !StartsWithIgnoringCase(text, "</" + tag)) text.remove_prefix(1);
  return tag;
}

// The blocks of the new page: each a text in one tag.
class Blocks {
 public:
  void Add(std::string_view text) { text_ += text.substr(0, MaxSize - std::min(MaxSize, Size())); }

  void Begin(std::string_view tag) {
    if (!Trim(text_).empty()) {
      SetList(tag_ == "LI");
      html_ += "<" + tag_ + ">" + text_ + "</" + tag_ + ">";
    }
    text_.clear();
    tag_ = tag;
  }

  std::string Finish() {
    Begin("P");
    SetList(false);
    return std::move(html_);
  }

  std::size_t Size() const { return html_.size() + text_.size(); }

 private:
  void SetList(bool open) {
    if (std::exchange(inList_, open) != open) html_ += open ? "<UL>" : "</UL>";
  }

  std::string html_, text_, tag_ = "P";
  bool inList_ = false;
};

}  // namespace

std::string SimplifiedPage(std::string_view page) {
  Blocks blocks;
  while (!page.empty() && blocks.Size() < MaxSize) {
    const std::size_t length = std::min(page.find('<'), page.size());
    blocks.Add(page.substr(0, length));
    page.remove_prefix(length);
    if (page.empty()) break;

    if (page.starts_with("<!--")) {
      SkipBehind(page, "-->");
    } else if (!BeginsWithTag(page)) {
      blocks.Add("&lt;");
      page.remove_prefix(1);
    } else if (const std::string tag = TakeTag(page); tag == "BR") {
      blocks.Add("<BR>");
    } else if (!IsAmong(InlineTags, std::string_view(tag).substr(tag.starts_with('/')))) {
      blocks.Begin(IsKept(tag) ? tag : "P");
    }
  }
  return blocks.Finish();
}

}  // namespace quorvel
