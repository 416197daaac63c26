#pragma once

#include <string>
#include <vector>

#include "viewer/document/ExtractConnection.h"
#include "viewer/map2d/palette/Palette.h"
#include "viewer/results/explorer/QuorvelDataSheet.h"
#include "viewer/results/filemap/Datafilemap.h"
#include "windows/charts/Chart.h"
#include "windows/tables/Sheet.h"

namespace quorvel {

struct GridElement {
  int i = 0, j = 0, k = 0;
  int kind = 0;  // of a facade: 0 x wall, 1 y wall, 2 roof
};

struct TPlotOptions {
  bool rightXAxis = false;
};

// One cell of the map through all output times of its simulation. TDlgMapExplorer shows it.
class Exploration {
 public:
  Exploration();

  TQuorvelDataSheet dataSheet;
  std::vector<TPlotOptions> plotOptions;  // of each variable
  Tdatafilemap fileMap;
  TColorpalette palette;
  bool showAll = true;  // else the table holds the variables of the chart

  // Tells the user when the map's link leads to no files.
  static bool LinkIsAlive();
  // Reads the course of what was picked: in a 2D map i and j are the column and the row as its axes count them.
  // With false, which the user has been told, or an exception, everything stays as it was.
  bool Open(GridElement picked);

  const TQDXFile& Header() const { return header_; }
  const std::string& Folder() const { return series_.rootfolder; }
  std::string ElementHeading() const;
  std::string Coordinates(const std::string& separator = ",") const;
  std::string ElementType() const;
  TColor ColourOf(int variable) const;  // the palette's colours in turn, the palest of them darker

  void FollowFileMap();  // takes its range of times, or its selected file
  Sheet FillDataGrid() const;
  ChartContent FillChart() const;  // of the range chosen last
  void Export() const;             // asks for a file

 private:
  struct Records {
    int first = 0, last = -1;
  };

  int FileType() const;
  std::string WallText() const;

  TQDXFile header_;
  TQDXFileSeries series_;
  TExtractOptions extracted_;
  GridElement element_;
  Records inTable_, inChart_;
};

}  // namespace quorvel
