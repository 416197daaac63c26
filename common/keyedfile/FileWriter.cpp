#include <algorithm>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/DateTime.h"
#include "common/system/Files.h"
#include "common/system/Host.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr std::string_view RootLine = "<QUORVEL_Datafile>\n", RootEndLine = "</QUORVEL_Datafile>\n";

std::string HeaderLines(const TDataXInfo& info) {
  const auto line = [](std::string name, const std::string& value) {
    return "<" + name + ">" + value + "</" + name + ">\n";
  };
  return "<Header>\n" + line("filetype", info.ContentInfo) + line("version", std::to_string(info.Version)) +
         line("revisiondate", DateTimeText(LocalNow())) + line("remark", info.Remark) +
         line("checksum", std::to_string(info.CheckSum)) +
         line("encryptionlevel", std::to_string(info.EncryptionLevel)) + "</Header>\n";
}

// Elements are added behind the others: the last root end line and the blank lines at the end go.
void RemoveRootEnd(std::string& text) {
  for (std::size_t at = text.rfind("</"); at != text.npos; at = at > 0 ? text.rfind("</", at - 1) : text.npos) {
    const std::size_t end = text.find('>', at);
    const std::string_view tag = std::string_view(text).substr(at, end - at);
    if (!StartsWithIgnoringCase(tag, "</QUORVEL_Datafile") && !StartsWithIgnoringCase(tag, "</QRML")) continue;
    text.erase(at, end - at + 1);
    break;
  }
  text.erase(text.find_last_not_of(" \t\n") + 1);
  text += '\n';
}

}  // namespace

int TDataXStorage::InitXFileWriter(const std::string& filename) {
  CloseFile();
  if (_headerdata.ContentInfo.empty()) {
    ShowMessage("XFILE: You have not specified metadata for the file. Use SetDataXFileMetadata()");
    return -1;
  }
  _text = RootLine;
  BuildElementIndex();
  _encoding = TextEncoding::Windows1252;
  _filename = filename;
  _header = HeaderLines(_headerdata);
  _state = Writer;
  return 1;
}

int TDataXStorage::InitXFileUpdater(const std::string& filename) {
  if (InitXFileReader(filename) != 1) {
    CloseFile();
    return -1;
  }
  Collectelements("Header");
  TDataXInfo info;
  info.ContentInfo = GetTagValueAsString(0, "filetype", "");
  info.Version = GetTagValueAsInt(0, "version", 0);
  info.Remark = GetTagValueAsString(0, "remark", "");
  info.EncryptionLevel = GetTagValueAsInt(0, "encryptionlevel", 0);
  _header = HeaderLines(info);
  RemoveRootEnd(_text);
  BuildElementIndex();
  StripElements("Header");
  _state = Updater;
  return 1;
}

int TDataXStorage::StripElements(std::string_view name) {
  if (_elementsByName.empty()) return -1;
  const auto found = _elementsByName.find(name);
  if (found == _elementsByName.end()) return 0;
  const int count = static_cast<int>(found->second.size());
  for (const std::size_t element : found->second) _elementIndex[element].removed = true;
  _elementsByName.erase(found);
  return count;
}

std::string TDataXStorage::WholeText() const {
  std::string_view rest = _text;
  std::string whole(TakeLine(rest));
  whole.append("\n").append(_header);
  for (const Element& element : _elementIndex) {
    if (!element.removed) continue;
    whole.append(rest.data(), element.lines.data());
    rest.remove_prefix(element.lines.data() + element.lines.size() - rest.data());
  }
  return whole.append(rest).append(_written).append(RootEndLine);
}

void TDataXStorage::FinalizeXDataFile() {
  if (_state != Writer && _state != Updater) return;
  WriteTextFile(_filename, WholeText(), _encoding);
  CloseFile();
}

std::vector<std::string> TDataXStorage::FinalizeXDataFile2List() {
  std::vector<std::string> lines;
  if (_state != Writer && _state != Updater) return lines;
  const std::string whole = WholeText();
  for (std::string_view rest = whole; !rest.empty();) lines.emplace_back(TakeLine(rest));
  CloseFile();
  return lines;
}

void TDataXStorage::CloseFile() {
  _state = Closed;
  _filename.clear();
  _written.clear();
  InitNewElement("");
}

void TDataXStorage::Add2Stream(std::string_view line) { _written.append(line) += '\n'; }

void TDataXStorage::InitNewElement(std::string_view name) {
  _thisElementTag = name;
  _newTags.clear();
}

int TDataXStorage::FinalizeElement() {
  const int result = FinalizeElement(_thisElementTag);
  if (result == 0) _thisElementTag.clear();
  return result;
}

int TDataXStorage::FinalizeElement(std::string_view name) {
  if (name.empty()) {
    ShowMessage("XFile: No open element to write to file");
    return -1;
  }
  if (_state != Writer && _state != Updater) return -2;
  if (_newTags.empty()) {
    ShowMessage("XFILE: Element " + std::string(name) + " has no attribute tags");
    return -3;
  }
  _written.append("  <").append(name).append(">\n");
  for (const std::string& tag : _newTags) _written += tag;
  _written.append("  </").append(GetBareTagName(name)).append(">\n");
  _newTags.clear();
  return 0;
}

}  // namespace quorvel
