#pragma once

#include <optional>
#include <string>

#include "viewer/map2d/palette/Palette.h"

namespace quorvel {

// Where a colour lies in the colour mixer.
struct ColorPlace {
  enum Area { Sets, Collection, Mixer } area = Mixer;
  int index = 0;  // entry of the palette or of the collection
};

// Edits the first twenty colours of a palette, two sets of ten, in place. Colours come from a collection, which is a
// palette in a file of its own, or are mixed from red, green and blue.
class ColorMixer {
 public:
  static constexpr int SetSize = 10, SetColors = 2 * SetSize;

  // Opens the first collection in the folder "collections" of the base folder.
  ColorMixer(const std::string& ColorsBaseDir, TColorpalette& edited);

  // A colour from a set goes only onto an empty entry of the sets.
  bool Accepts(ColorPlace from, ColorPlace onto) const;
  // Moves a colour, or copies it. The collection, and whatever is dropped onto the mixer, stays in any case.
  void Drop(ColorPlace from, ColorPlace onto, bool keep_original);
  static void LoeschenMischtopf();

  // What can be done with the selected colour.
  void Select(ColorPlace place);
  TPalentry* Selected();
  void ClearColor();
  void ClearSet();
  void MoveToSet(int set);                 // ten colours of the collection into set 0 or 1
  std::optional<int> GradientEnd() const;  // the next colour of the sets, if empty entries lie before it
  void GenerateGradient();

  void NewPalette();
  void OpenPalette();
  void SavePalette();
  void SavePaletteAs();
  void ChooseCollection();
  void OpenCollection(const std::string& file);
  void Confirm();  // keeps the title and writes the collection

  TColorpalette& Palette;
  std::string Title;  // becomes the palette's remark when it is saved or confirmed
  TColorpalette globalColorPot;
  std::string nameGlobalColorPot;

  // These stay from one use to the next.
  static inline int SelectedColor = 0, SelectedColorBucket = -1;  // -1: none
  static TPalentry Mixtopf;

 private:
  TPalentry ColorAt(ColorPlace place) const;
  void WritePalette(const std::string& file);
  void PutIntoSets(int index, const TPalentry& color);
  bool PutIntoCollection(int index, const TPalentry& color);

  std::string myBaseDir;
};

}  // namespace quorvel
