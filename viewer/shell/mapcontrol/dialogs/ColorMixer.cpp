#include "viewer/shell/mapcontrol/dialogs/ColorMixer.h"

#include <algorithm>

#include "common/keyedfile/FileKind.h"
#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr int CollectionCapacity = 100;
constexpr const char *EmptyName = "[empty]", *Unnamed = "unnamed color";
constexpr const char* PaletteFilter = "Quorvel Palette File (*.COLX)";
constexpr const char* ReadableFilter = "Quorvel Palette File (*.COLX);;OLD VISTREL Palette File (*.COL)";

TPalentry White(const char* name) { return {255, 255, 255, name}; }
bool IsEmpty(const TPalentry& color) { return color.Colorname == EmptyName; }

// A file that is no palette leaves the palette as it is.
void ReadPalette(const std::string& file, TColorpalette& palette) {
  TColorpalette read = palette;
  const bool old = HasExtension(file, ".COL");
  if (!(old ? read.OLD_LoadPalettefromFile(file) : read.ReadPalettefromXFile(file)))
    throw std::runtime_error(file + " is not a palette file.");
  palette = read;
}

std::string AsCOLX(const std::string& file) {
  return HasExtension(file, ".COLX") ? file : WithExtension(file, ".COLX");
}

}  // namespace

TPalentry ColorMixer::Mixtopf = White(Unnamed);

ColorMixer::ColorMixer(const std::string& ColorsBaseDir, TColorpalette& edited)
    : Palette(edited), Title(edited.Remark), myBaseDir(ColorsBaseDir) {
  globalColorPot.paletteFolder = myBaseDir + "/collections";
  globalColorPot.CreateColorInventory(globalColorPot.paletteFolder);
  if (!globalColorPot.palettelist.empty()) Attempt([&] { OpenCollection(globalColorPot.palettelist[0].filename); });
  if (SelectedColorBucket >= globalColorPot.nrColors) SelectedColorBucket = -1;
}

void ColorMixer::LoeschenMischtopf() { Mixtopf = White(Unnamed); }

TPalentry ColorMixer::ColorAt(ColorPlace place) const {
  if (place.area == ColorPlace::Mixer) return Mixtopf;
  return (place.area == ColorPlace::Sets ? Palette : globalColorPot).Colors[place.index];
}

bool ColorMixer::Accepts(ColorPlace from, ColorPlace onto) const {
  if (from.area == ColorPlace::Collection && from.index >= globalColorPot.nrColors) return false;
  if (from.area != onto.area) return true;
  return onto.area == ColorPlace::Sets && onto.index != from.index && IsEmpty(ColorAt(onto));
}

void ColorMixer::Drop(ColorPlace from, ColorPlace onto, bool keep_original) {
  if (!Accepts(from, onto)) return;
  TPalentry color = ColorAt(from);
  const bool unnamed = from.area == ColorPlace::Mixer && color.Colorname == Unnamed;
  switch (onto.area) {
    case ColorPlace::Mixer:
      Mixtopf = color;
      return;
    case ColorPlace::Sets:
      if (unnamed) color.Colorname = RGB2ColorName(color.Red, color.Green, color.Blue);
      PutIntoSets(SelectedColor = onto.index, color);
      break;
    case ColorPlace::Collection:
      if (unnamed) color.Colorname = " R" + IntText(color.Red) + "G" + IntText(color.Green) + "B" + IntText(color.Blue);
      if (!PutIntoCollection(onto.index, color)) return;
  }
  if (keep_original) return;
  if (from.area == ColorPlace::Sets) Palette.Colors[from.index] = White(EmptyName);
  if (from.area == ColorPlace::Mixer) LoeschenMischtopf();
}

// Files hold only the colours that the palette counts.
void ColorMixer::PutIntoSets(int index, const TPalentry& color) {
  Palette.Colors[index] = color;
  Palette.nrColors = std::max(Palette.nrColors, index + 1);
}

bool ColorMixer::PutIntoCollection(int index, const TPalentry& color) {
  if (globalColorPot.nrColors >= CollectionCapacity) {
    User().Tell(Severity::Information, "Sorry, the color pot is full!");
    return false;
  }
  if (index >= globalColorPot.nrColors || IsEmpty(globalColorPot.Colors[index])) index = globalColorPot.nrColors++;
  globalColorPot.Colors[SelectedColorBucket = index] = color;
  return true;
}

void ColorMixer::Select(ColorPlace place) {
  SelectedColor = place.area == ColorPlace::Sets ? place.index : -1;
  SelectedColorBucket =
      place.area == ColorPlace::Collection && place.index < globalColorPot.nrColors ? place.index : -1;
}

TPalentry* ColorMixer::Selected() {
  if (SelectedColor >= 0) return &Palette.Colors[SelectedColor];
  return SelectedColorBucket >= 0 ? &globalColorPot.Colors[SelectedColorBucket] : nullptr;
}

void ColorMixer::ClearColor() {
  if (TPalentry* color = Selected()) *color = White(EmptyName);
}

void ColorMixer::ClearSet() {
  const bool first = SelectedColor < SetSize;
  const std::string set = first ? "set#1 (0..9)" : "set#2 (10..19)";
  if (Confirmed("The colors of " + set + " are going to be deleted!", Answers::OkCancel))
    std::fill_n(&Palette.Colors[first ? 0 : SetSize], SetSize, White(EmptyName));
}

void ColorMixer::MoveToSet(int set) {
  if (SelectedColorBucket < 0) return;
  const int count = std::min(SetSize, globalColorPot.nrColors - SelectedColorBucket);
  for (int n = 0; n < count; ++n) PutIntoSets(set * SetSize + n, globalColorPot.Colors[SelectedColorBucket + n]);
}

std::optional<int> ColorMixer::GradientEnd() const {
  if (SelectedColor < 0 || IsEmpty(Palette.Colors[SelectedColor])) return {};
  int next = SelectedColor + 1;
  while (next < SetColors && IsEmpty(Palette.Colors[next])) ++next;
  if (next == SetColors || next == SelectedColor + 1) return {};
  return next;
}

void ColorMixer::GenerateGradient() {
  const auto end = GradientEnd();
  if (!end) return;
  auto& colors = Palette.Colors;
  for (int i = SelectedColor + 1; i < *end; ++i) {
    for (const auto component : {&TPalentry::Red, &TPalentry::Green, &TPalentry::Blue}) {
      const float step = float(colors[*end].*component - colors[SelectedColor].*component) / (*end - SelectedColor);
      colors[i].*component = std::clamp(int(RoundToWhole(colors[i - 1].*component + step)), 0, 255);
    }
    colors[i].Colorname = RGB2ColorName(colors[i].Red, colors[i].Green, colors[i].Blue);
  }
}

void ColorMixer::NewPalette() {
  if (!Confirmed("Do you really want to delete the colors and start a new palette ?", Answers::OkCancel)) return;
  std::fill_n(&Palette.Colors[0], 50, White(EmptyName));
  Palette.nrColors = 30;
  Palette.name = "NEW.COLX";
  Title = Palette.Remark = "NewPalette";
}

void ColorMixer::OpenPalette() {
  const auto file = User().ChooseFile({.title = "Choose palette file....",
                                       .filter = ReadableFilter,
                                       .start = myBaseDir + "/palettes/" + FileNameOf(Palette.name)});
  if (!file) return;
  ReadPalette(*file, Palette);
  Title = Palette.Remark;
}

// A map names its palette, and may name any file: only the palette of that very name is replaced unasked.
void ColorMixer::SavePalette() {
  // One from elsewhere names a folder that is not here.
  const bool hasFolder = Palette.name.starts_with('/') && FolderExists(FolderOf(Palette.name));
  const std::string file =
      AsCOLX(hasFolder ? Palette.name : myBaseDir + "/palettes/" + FileNameOf(PathFromText(Palette.name)));
  const bool isItsOwn = file == Palette.name && IsFileOfKind(file, "COLX");
  if (!isItsOwn && FileExists(file)) return SavePaletteAs();
  WritePalette(file);
}

// The palette takes the file's name only once it is written.
void ColorMixer::WritePalette(const std::string& file) {
  Palette.Remark = Title;
  Palette.WritePalettetoXFile(AsCOLX(file), "VISTERL ColorEdit V4");
  Palette.name = AsCOLX(file);
}

void ColorMixer::SavePaletteAs() {
  const auto file = User().ChooseFile({.purpose = FilePrompt::Save,
                                       .title = "Save palette",
                                       .filter = PaletteFilter,
                                       .extension = "COLX",
                                       .start = myBaseDir + "/palettes/NewPalette.colx"});
  if (!file || !MayWriteInstead(*file, AsCOLX(*file))) return;
  WritePalette(*file);
}

void ColorMixer::ChooseCollection() {
  const auto file = User().ChooseFile({.title = "Choose color collection file....",
                                       .filter = ReadableFilter,
                                       .start = myBaseDir + "/collections/" + FileNameOf(nameGlobalColorPot)});
  if (file) OpenCollection(*file);
}

void ColorMixer::OpenCollection(const std::string& file) {
  ReadPalette(file, globalColorPot);
  nameGlobalColorPot = file;
  if (SelectedColorBucket >= globalColorPot.nrColors) SelectedColorBucket = -1;
}

void ColorMixer::Confirm() {
  Palette.Remark = Title;
  const std::string collection = AsCOLX(nameGlobalColorPot);  // an old one gets a new file
  if (!nameGlobalColorPot.empty() && MayWriteInstead(nameGlobalColorPot, collection))
    globalColorPot.WritePalettetoXFile(collection, "Color Collection file ");
}

}  // namespace quorvel
