#pragma once

#include "viewer/shell/mapcontrol/MapEditor.h"

namespace quorvel {

// The pages of the map control, by topic. MapTree.cpp says which node opens which.
Items IntroPages(MapEditor& editor);    // welcome, description, and what each kind of layer is
Items LayoutPages(MapEditor& editor);   // texts, window, axes, arrows, overlay
Items LayerPages(MapEditor& editor);    // data, vectors, particles, contours and symbols of a 2D map
Items SpecialPages(MapEditor& editor);  // the definitions of the special layer, in 2D and 3D
Items ScenePages(MapEditor& editor);    // floor, light, ground image, data volume and facades
Items FlowPages(MapEditor& editor);     // 3D particles, tubes and iso-surfaces

// What the pages are made of.

QWidget* SettingsPage(const char* name, const char* heading, const Items& rollOuts);
QWidget* Disabled(Item item, const char* why);    // a control that has no action
QWidget* Scale(Item slider, const Items& marks);  // with words below it, from end to end

// Types the smallest and the largest value of the layer into two edits.
void ShowRange(TDatalayer3D& layer, QLineEdit* low, QLineEdit* high);

// A number that its control shows times a factor, and one that it shows plus an offset.
Setting<int> Scaled(float& value, double factor);
Setting<int> Shifted(int& value, int offset);
// A whole number that may be typed with decimals.
Setting<double> Rounded(int& value);
// The first of two buttons stands for true.
Setting<int> FirstOfTwo(bool& value);

// The choice between one colour and the colours of a data layer, and the button for the one colour.
std::pair<Form::Field&, Form::Field&> ColorSource(Form& form, const std::vector<Caption>& choices, bool& fromData,
                                                  const char* buttonName, TColor& color);

// The edits of a box of cells: lower and upper x, then y, then z. Filling corrects the box to the grid of a 3D map.
using BoxNames = std::array<const char*, 6>;
std::vector<Items> ViewportEdits(MapEditor& editor, const BoxNames& names, TViewport3D& box);

}  // namespace quorvel
