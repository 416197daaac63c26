#pragma once

#include <QPrinter>
#include <string>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

struct PrintOptions {
  int scale = 100;  // per cent of the paper; for the vector mode only
  bool replaceFootnote = false;
  std::string footnote = "%f from %D";  // in place of the right one, for the print only
};

enum class PrintMode { Vector, Bitmap };

// Prints GlobalMap. Raises when the printer fails.
void PrintClick(QPagedPaintDevice& printer, PrintMode mode, const PrintOptions& options);
// The same with such settings into their output file, which only a whole PDF replaces.
void PrintToPDF(const QPrinter& settings, PrintMode mode, const PrintOptions& options);

}  // namespace quorvel
