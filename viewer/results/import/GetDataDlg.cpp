#include "viewer/results/import/GetDataDlg.h"

#include "viewer/base/BusyStatus.h"
#include "windows/Form.h"

namespace quorvel {

namespace {

// Says what is being read, while it exists.
class Tactform : public ToolWindow {
 public:
  Tactform() : ToolWindow("Tactform", "Datenimport", FrontWindow()) { SetContent({Label1}); }

  void Action(const char* text) {
    Label1->setText(text);
    show();
    QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
  }

 private:
  QLabel* Label1 = Label("Label1");
};

void Import(const ImportRequest& request) {
  const char* text = request.destination == ToVectorX   ? "Import vectors x..."
                     : request.destination == ToVectorY ? "Import vectors y..."
                                                        : "Importing data...";
  const BusyStatus busy(text);
  Tactform progress;
  progress.Action(text);
  ReadDataFile2Layer(request);
}

Items Content(Form& form, ImportRequest& request) {
  const FilePrompt prompt{.title = "Open Sourcefile...", .filter = "All Files (*)", .extension = "DAT"};
  const QStringList destinations{"Data Layer", "Special Layer", "Vector Layer (x and y)", "Vector Layer (only x)",
                                 "Vector Layer (only y)"};
  const QStringList formats{"Binary Integer ", "Binary Float", "ASCII Float", "ASCII Formatted (UF,2Z..5Z,TB)",
                            "ASCII data absolute, <X> <Y> <Value> "};
  const auto filtered = [&] { return request.filter; };
  Form::Field& format = form.Choice("C_fileformat", formats, request.format).Updates();
  format.As<QComboBox>()->setSizeAdjustPolicy(QComboBox::AdjustToContents);
  return {
      Lines({{"Destination layer:", form.Choice("cb_ziel", destinations, request.destination).Updates()},
             {"File format:", format},
             {"File A:", form.FileName("e_filea", request.fileA, prompt).Updates()},
             {"File B (only Vector data):", form.FileName("E_fileB", request.fileB, prompt).EnabledIf([&] {
                return request.destination == ToVectorXY;
              })}}),
      Group(
          "Data recently on the layer",
          {{form.Radios("g_howhandle", {"Delete, New Layer", "Overwrite", "Overwrite if zero", "Difference (old-new)"},
                        request.merge)
                .Hint("Merging with data on the layers")}}),
      Group("Co-ordiantes are", {{form.Radios("g_kootype", {"Gridded", "Real"}, request.realCoordinates, Qt::Horizontal)
                                      .Hint("Interpretation of absolute data")
                                      .EnabledIf([&] { return request.format == TextTable; })}}),
      Group("Filter",
            {{form.Check("C_usefilter", "Filter data", request.filter).Updates()},
             {"Threshold value:", form.Whole("E_schwellenwert", request.threshold, Form::Strict).EnabledIf(filtered)},
             {"Data below threshold:",
              form.Choice("Cb_Filterhandling", {"ignore", "copy to Special layer"}, request.filteredToSpecial)
                  .EnabledIf(filtered)}})};
}

}  // namespace

bool TGetDataDlg::Execute(ImportDestination preselected) {
  static ImportRequest request;  // merging, co-ordinates and filter stay from one time to the next
  request.destination = preselected;
  request.format = BinaryInteger;
  request.fileA = request.fileB = "";
  request.filteredToSpecial = false;

  Form form;
  Dialog dialog("TGetDataDlg", "Import data");
  dialog.SetContent(Content(form, request), {.ok = {"b_go", "Read data"}, .cancel = {"Button2", "Cancel"}});
  const auto offerReading = [&] { dialog.OkButton()->setEnabled(!request.fileA.empty()); };
  form.OnUpdate = [&] {
    form.Store();
    offerReading();
  };
  dialog.OnAccept = [&] {  // a file that is refused leaves the dialog open
    form.Store();
    Import(request);
    return true;
  };
  form.Fill();
  offerReading();
  return dialog.Run();
}

}  // namespace quorvel
