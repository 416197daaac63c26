#include "viewer/shell/dialogs/MapPrinting.h"

#include <QPainter>
#include <QScopedValueRollback>

#include "common/system/Files.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/WholePicture.h"
#include "viewer/shell/MapCommands.h"

namespace quorvel {
namespace {

// As large as fits, from the upper left corner.
void PrintMapBitmap(QPagedPaintDevice& printer, const QImage& picture) {
  QPainter painter;
  if (!painter.begin(&printer)) throw std::runtime_error("The printer could not be started.");
  const float factor = std::min(float(printer.width()) / picture.width(), float(printer.height()) / picture.height());
  painter.setRenderHint(QPainter::LosslessImageRendering);
  painter.scale(factor, factor);  // without a scale of its own, a PDF keeps that of the print before it
  painter.drawImage(picture.rect(), picture);
  if (!painter.end()) throw std::runtime_error("The map could not be printed.");
}

}  // namespace

void PrintClick(QPagedPaintDevice& printer, PrintMode mode, const PrintOptions& options) {
  const BusyStatus busy("Printing map...");
  std::string& footnote = GlobalMap->Maplayout.bodytext2.caption;
  const QScopedValueRollback restore(footnote, options.replaceFootnote ? options.footnote : footnote);
  if (mode == PrintMode::Vector)
    GlobalMap->printmap(printer, options.scale);
  else
    PrintMapBitmap(printer, PictureOfMap());
}

void PrintToPDF(const QPrinter& settings, PrintMode mode, const PrintOptions& options) {
  OutputFolder output(settings.outputFileName().toStdString());
  QPrinter printer(QPrinter::HighResolution);  // a new one, for after a full disk the old one writes no more
  printer.setOutputFormat(QPrinter::PdfFormat);
  printer.setOutputFileName(output.File().c_str());
  printer.setPageLayout(settings.pageLayout());
  printer.setColorMode(settings.colorMode());
  printer.setDocName(settings.docName());
  PrintClick(printer, mode, options);
  RequireWholePicture(output.File());
  output.Finish();
}

}  // namespace quorvel
