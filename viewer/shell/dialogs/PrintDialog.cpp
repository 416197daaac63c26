#include "viewer/shell/dialogs/PrintDialog.h"

#include <QPrintDialog>
#include <QPrinter>

#include "common/system/Paths.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/dialogs/MapPrinting.h"
#include "windows/Form.h"
#include "windows/SavePrompt.h"

namespace quorvel {
namespace {

PrintOptions options;

// Made at its first use, for asking the system about its printers takes time.
QPrinter& Printer() {
  static std::unique_ptr<QPrinter> printer;
  if (!printer) {
    printer = std::make_unique<QPrinter>(QPrinter::HighResolution);
    printer->setPageOrientation(QPageLayout::Landscape);
    qAddPostRoutine([] { printer.reset(); });
  }
  return *printer;
}

bool PrintsIntoFile() { return Printer().outputFormat() == QPrinter::PdfFormat; }

// Qt's dialog for it says "Print", but here it only chooses.
void SetUpPrinter(QWidget& owner) {
  QPrintDialog dialog(&Printer(), &owner);
  dialog.setWindowTitle("Printer Setup");
  if (auto* buttons = dialog.findChild<QDialogButtonBox*>(QString(), Qt::FindDirectChildrenOnly))
    if (auto* ok = buttons->button(QDialogButtonBox::Ok)) ok->setText("OK");
  dialog.exec();
}

// A file is asked for each time, so that no print replaces the one before it unasked.
bool ChoosePDFFile(const std::string& mapName) {
  const std::string last = Printer().outputFileName().toStdString();
  const auto file =
      ChooseFileToSave({.purpose = FilePrompt::Save,
                        .title = "Print to PDF file",
                        .filter = "PDF file (*.pdf)",
                        .extension = "pdf",
                        .start = last.empty() ? WithExtension(PathInFolder(MapsDir, mapName), ".pdf") : last});
  if (file) Printer().setOutputFileName(file->c_str());
  return file.has_value();
}

}  // namespace

void TPrintstart::Execute(const std::string& mapName) {
  Dialog dialog("TPrintstart", ("Print: " + mapName).c_str());
  Form form;
  auto* setUp = Command("Button3", "Printer Setup...", "gear", [&] {
    form.Store();
    SetUpPrinter(dialog);
    form.Fill();
  });
  const auto print = [&](const char* name, const char* caption, PrintMode mode) {
    return Button(Command(name, caption, "printer", [&, mode] {
      form.Store();
      if (PrintsIntoFile() && !ChoosePDFFile(mapName)) return;
      Printer().setDocName(mapName.c_str());
      PrintsIntoFile() ? PrintToPDF(Printer(), mode, options) : PrintClick(Printer(), mode, options);
      dialog.accept();
    }));
  };
  const auto printerName = [] { return PrintsIntoFile() ? "PDF file" : Printer().printerName().toStdString(); };
  dialog.SetContent({Lines({{"Printer:", form.Shown("l_printer", printerName), Spring(), Button(setUp)},
                            {"Scale output:", form.Spin("e_scale", options.scale, 10, 200), "% of paper"},
                            {form.Check("cb_replaceFootnote", "replace right footnote with", options.replaceFootnote),
                             form.Text("e_footnote", options.footnote)}}),
                     Group("Vector Mode", {{WithRole("note",
                                                     "Draws the map as vector onto the printer canvas.\n"
                                                     "Best quality for all papersizes, but large output and no\n"
                                                     "transparency supported.")},
                                           {print("btPrintVector", "Print (Vector Mode)", PrintMode::Vector)}}),
                     Group("Bitmap Mode", {{WithRole("note",
                                                     "Plots map directly in pixel format as seen on the screen.\n"
                                                     "Active view should be 1:1 at least for A4 paper\n"
                                                     "Supports all features, but looses quality when scaled")},
                                           {print("btPrintBitmap", "Print (Bitmap Mode)", PrintMode::Bitmap)}})},
                    {.ok = NoButton, .cancel = "Exit"});
  form.Fill();
  dialog.Run();
}

}  // namespace quorvel
