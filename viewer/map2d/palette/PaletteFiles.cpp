#include <algorithm>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"
#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "viewer/map2d/palette/Palette.h"

namespace quorvel {
namespace {

std::string Description(TDataXStorage& file, const std::string& withoutOne) {
  file.Collectelements("metadata");
  return file.GetTagValueAsString(0, "description", withoutOne);
}

// The lines of an old palette, which raise where they are missing or hold no number.
class OldPaletteText {
 public:
  OldPaletteText(std::string filename, std::vector<std::string> lines)
      : filename_(std::move(filename)), lines_(std::move(lines)) {}

  std::string Text(std::size_t line, std::size_t column = 0, std::size_t width = std::string::npos) const {
    if (line >= lines_.size()) Refuse(line);
    return column < lines_[line].size() ? lines_[line].substr(column, width) : "";
  }

  int Number(std::size_t line, std::size_t column = 0, std::size_t width = std::string::npos) const {
    const auto number = StrictInt(Trim(Text(line, column, width)));
    if (!number || *number < 0) Refuse(line);
    return *number;
  }

 private:
  [[noreturn]] void Refuse(std::size_t line) const {
    throw std::runtime_error("Line " + IntText(line + 1) + " of the palette " + filename_ + " is missing or damaged.");
  }

  std::string filename_;
  std::vector<std::string> lines_;
};

}  // namespace

void TColorpalette::WritePalettetoXFile(const std::string& filename, const std::string& remark) const {
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "COLX Quorvel Palette Definition file", .Version = 1, .Remark = remark});
  file.InitXFileWriter(filename);
  file.InitNewElement("metadata");
  file.AddTagAsString("description", Remark);
  file.FinalizeElement();
  for (int n = 0; n < nrColors; ++n) {
    const TPalentry& color = Colors.at(n);
    file.InitNewElement("colorentry");
    file.AddTagAsInt("red", color.Red);
    file.AddTagAsInt("green", color.Green);
    file.AddTagAsInt("blue", color.Blue);
    file.AddTagAsString("name", color.Colorname);
    file.FinalizeElement();
  }
  file.FinalizeXDataFile();
}

bool TColorpalette::ReadPalettefromXFile(const std::string& filename) {
  TDataXStorage file;
  if (!OpenFileOfKind(file, filename, "COLX")) return false;
  Remark = Description(file, "Loaded from " + filename);
  nrColors = std::clamp(file.Collectelements("colorentry"), 0, MaxColors);
  for (int n = 0; n < nrColors; ++n) {
    const auto part = [&](const char* tag) { return std::clamp(file.GetTagValueAsInt(n, tag, 255), 0, 255); };
    Colors[n] = {part("red"), part("green"), part("blue"), file.GetTagValueAsString(n, "name", "")};
  }
  name = filename;
  return true;
}

std::string TColorpalette::GetRemarkfromPaletteFile(const std::string& filename) {
  TDataXStorage file;
  return OpenFileOfKind(file, filename, "COLX") ? Description(file, filename) : "";
}

bool TColorpalette::OLD_LoadPalettefromFile(const std::string& filename) {
  auto lines = ReadTextLines(filename);
  if (!lines) return false;
  const OldPaletteText text(filename, std::move(*lines));
  const int count = std::min(text.Number(1), MaxColors);

  auto colors = Colors;  // a damaged file leaves the palette as it is
  const bool sixBits = count > 0 && Trim(text.Text(2)) == "RGB64";
  for (int n = 0; n < count; ++n) {
    const auto part = [&](int column) {
      const int value = text.Number(3 + n, column, 3);
      return std::min(sixBits ? value * 255 / 63 : value, 255);
    };
    colors[n] = {part(0), part(4), part(8), text.Text(3 + n, 12)};
  }
  Colors = std::move(colors);
  Remark = text.Text(0);
  nrColors = count;
  if (count > 0) name = filename;
  return count > 0;
}

void TColorpalette::CreateColorInventory(const std::string& searchfolder) {
  palettelist.clear();
  if (searchfolder.empty()) return;
  for (const std::string& file : FilesWithExtension(PathFromText(searchfolder), ".COLX"))
    palettelist.push_back({"", file});
  if (palettelistNrEntries() > MaxPalettes) palettelist.resize(MaxPalettes);
  for (PaletteListEntry& entry : palettelist) entry.info = GetRemarkfromPaletteFile(entry.filename);
}

}  // namespace quorvel
