#pragma once

#include <string>
#include <vector>

#include "viewer/map2d/layers/BaseLayer.h"
#include "viewer/map2d/palette/Palette.h"

namespace quorvel {

struct TDataClass {
  std::string Title;
  float lowerBound = 0, upperBound = 0;  // the lower one belongs to it
  bool Show = false;
};

struct TClassification {
  std::vector<TDataClass> DataClass = {{"Class#1", 0, 1}};
  std::string TitleAllOtherValues = "All other values";
  bool ShowAllOtherValues = true;
  int NoClassID = -888;
  int nrOfClasses = 0;  // that map files hold
};

// A place in a palette: an entry, and the way from it to the next.
struct PalettePosition {
  int index = 0;
  float fraction = 0;
};

// Turns values into colours by equal steps, and shows the key.
class TDatalayerLegend : public TBaseLayerLegend {
 public:
  explicit TDatalayerLegend(TMapLayout& layout) : TBaseLayerLegend(layout) { ResetSettings(); }

  float firstvalueLegend;
  float Stepsize;  // 0 or less counts as 1
  int firstcolor;  // palette index of the first step
  bool invertLegendColors;
  int numbercolors;  // less than 1 counts as 1
  bool autoscale;
  bool Shownodatafield;
  bool ignorespecials;  // obstacles don't count for minimum and maximum
  int nrdigits;
  bool multicolor = false;  // colours run into each other
  bool SkipNodataID;
  bool ShowMinMaxData;
  bool ShowNotClassifiedData;
  int NoDataSpace, MinMaxSpace;
  TColorpalette* ColorPalette = nullptr;  // the document's
  bool classifieddata;
  TClassification Classification;

  void ResetSettings();                      // all but the palette
  void Fit();                                // with autoscale: the steps to DataMinvalue and DataMaxvalue
  void FitTo(float minimum, float maximum);  // takes these two first

  bool IsNoData(float value) const { return value != value || (SkipNodataID && value == NoDataID); }

  PalettePosition QueryColorbyValue(float value, bool Grayscale = false) const;
  PalettePosition QueryColorClassbyValue(float value) const;
  TColor GetStepColor(float value, bool grey = false) const;  // what cells get, classified or not
  TColor GetBrushColor(float value) const;                    // by its class when the legend is classified
  tNRGBcolor GetBrushColorNRGB(float value) const;

  void Plot(bool Mode3d) override;
  int GetHeight() const override;
  void DrawLegendColorBar(Canvas& canvas, TColor Background, bool ShowSelection) const;  // 130 x 130 units

 private:
  double Step() const { return Stepsize > 0 ? Stepsize : 1; }
  int Steps() const { return std::clamp(numbercolors, 1, 1000); }
  int IndexOfStep(int step) const { return firstcolor + (invertLegendColors ? Steps() - step - 1 : step); }
  TColor ColorAt(PalettePosition position, bool grey) const;
  std::string NumberText(double value) const;
  std::string StepText(int step) const { return NumberText(firstvalueLegend + step * Step()); }
  void PlotSteps(int top);
  void PlotMulticolor(int top);
  void PlotMinMax();
};

}  // namespace quorvel
