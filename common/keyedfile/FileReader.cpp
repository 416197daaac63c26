#include <algorithm>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

bool HasLines(std::string_view text, int count) {
  for (; count > 0 && !text.empty(); --count) TakeLine(text);
  return count == 0;
}

// Older files hold the tags of the header directly behind the root line.
void RepairLegacyHeader(std::string& text) {
  if (!HasLines(text, 5)) return;
  std::string_view rest = text;
  TakeLine(rest);
  const std::size_t start = text.size() - rest.size();
  if (GetLineTagText(TakeLine(rest)) == "Header") return;
  for (int line = 2; line <= 4; ++line) TakeLine(rest);
  std::string_view fifth = rest;
  if (GetLineTagText(TakeLine(fifth)) == "encryptionlevel") rest = fifth;
  const std::size_t end = text.size() - rest.size();
  text.insert(end, text[end - 1] == '\n' ? "</Header>\n" : "\n</Header>\n");
  text.insert(start, "<Header>\n");
}

bool IsRootLine(std::string_view line) {
  return StartsWithIgnoringCase(line, "<QUORVEL_Datafile>") || StartsWithIgnoringCase(line, "<QRML QUORVEL_Datafile>");
}

bool Ends(const KeyedTag& tag, std::string_view element) { return tag.kind == KeyedTag::End && tag.name == element; }

}  // namespace

bool TDataXStorage::LoadFile(const std::string& filename) {
  auto file = ReadTextFile(filename);
  const bool loaded = file.has_value();
  _ElementMustExist = false;
  _nextLine = 0;
  _text = loaded ? std::move(file->text) : "";
  _encoding = loaded ? file->encoding : TextEncoding::Windows1252;
  RepairLegacyHeader(_text);
  BuildElementIndex();
  return loaded;
}

void TDataXStorage::BuildElementIndex() {
  _ignoredTags.clear();
  _elementIndex.clear();
  _elementsByName.clear();
  _tags.clear();
  _firstTag.assign(1, 0);
  std::string_view rest = _text;
  TakeLine(rest);  // the root line
  while (!rest.empty()) {
    const std::string_view start = rest;
    const auto tagText = GetLineTagText(TakeLine(rest));
    if (!tagText || tagText->starts_with('/')) continue;
    const std::string_view name = GetBareTagName(*tagText);
    for (KeyedTag tag; GetNextTagData(rest, tag) && !Ends(tag, name);) {
    }
    _elementsByName[name].push_back(_elementIndex.size());
    _elementIndex.push_back({name, start.substr(0, start.size() - rest.size())});
  }
}

TDataXInfo TDataXStorage::GetDataXFileMetadata(const std::string& filename) {
  CloseFile();
  if (!LoadFile(filename) || !HasLines(_text, 5) || !IsRootLine(_text)) return {};
  _state = Reader;
  const bool oneHeader = Collectelements("Header") == 1;
  _state = Closed;
  if (!oneHeader) return {};
  _headerdata.ContentInfo = GetTagValueAsString(0, "filetype", "");
  _headerdata.Version = GetTagValueAsInt(0, "version", 0);
  _headerdata.RevisionDate = GetTagValueAsString(0, "revisiondate", "23.06.1969");
  _headerdata.Remark = GetTagValueAsString(0, "remark", "");
  _headerdata.EncryptionLevel = GetTagValueAsInt(0, "encryptionlevel", 0);
  _headerdata.CheckSum = GetTagValueAsInt(0, "checksum", 0);
  return _headerdata;
}

int TDataXStorage::InitXFileReader(const std::string& filename) {
  CloseFile();
  _filename = ExistingPath(filename);
  if (!LoadFile(filename)) return -1;
  _state = Reader;
  return 1;
}

std::string TDataXStorage::ReadFromStream() {
  std::string_view rest = std::string_view(_text).substr(std::min(_nextLine, _text.size()));
  const std::string line(TakeLine(rest));
  _nextLine = _text.size() - rest.size();
  return line;
}

int TDataXStorage::Collectelements(std::string_view name) {
  if (_state != Reader) return -1;
  if (_elementIndex.empty()) return -2;
  _tags.clear();
  _firstTag.assign(1, 0);
  const auto found = _elementsByName.find(name);
  if (found == _elementsByName.end() && _ElementMustExist)
    throw std::runtime_error("Exception: Missing QRML-Element\nTrying to get mandatory element <" + std::string(name) +
                             "> from file " + _filename +
                             "\nTag not found. This file is corrupted and reading will result in unexpected results");
  if (found == _elementsByName.end()) return 0;
  for (const std::size_t element : found->second) {
    std::string_view lines = _elementIndex[element].lines;
    TakeLine(lines);
    for (KeyedTag tag; GetNextTagData(lines, tag) && !Ends(tag, name);) {
      if (tag.kind == KeyedTag::End) continue;
      if (_tags.size() - _firstTag.back() == MaxTags) _tags.pop_back();
      _tags.push_back(tag);
    }
    _firstTag.push_back(_tags.size());
  }
  return static_cast<int>(found->second.size());
}

const KeyedTag* TDataXStorage::FindTagIndex(int occurrence, std::string_view tag, bool ignoringCase) const {
  if (!IsSelected(occurrence)) return nullptr;
  for (std::size_t n = _firstTag[occurrence]; n < _firstTag[occurrence + 1]; ++n)
    if (ignoringCase ? EqualsIgnoringCase(_tags[n].name, tag) : _tags[n].name == tag)
      return _ignoredTags.contains(_tags[n].name.data()) ? nullptr : &_tags[n];
  return nullptr;
}

void TDataXStorage::IgnoreTag(int occurrence, std::string_view tag) {
  if (const KeyedTag* found = FindTagIndex(occurrence, tag, true)) _ignoredTags.insert(found->name.data());
}

std::string TDataXStorage::FirstUnclosedElement() const {
  for (const Element& element : _elementIndex) {
    const std::string endTag = "</" + std::string(element.name) + ">";
    std::string_view rest = element.lines;
    bool closed = false;
    while (!closed && !rest.empty()) closed = Trim(TakeLine(rest)).starts_with(endTag);
    if (!closed || !rest.empty()) return std::string(element.name);
  }
  return "";
}

bool TDataXStorage::IsCutOff() const {
  const std::size_t lastEnd = _text.rfind("</");
  if (lastEnd == _text.npos) return true;
  const std::string_view last = std::string_view(_text).substr(lastEnd);
  return !StartsWithIgnoringCase(last, "</QUORVEL_Datafile") && !StartsWithIgnoringCase(last, "</QRML");
}

bool TDataXStorage::HoldsSecondFile() const {
  return std::ranges::any_of(_elementIndex, [](const Element& element) { return IsRootLine(element.lines); });
}

}  // namespace quorvel
