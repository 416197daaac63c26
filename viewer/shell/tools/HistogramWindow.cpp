#include "viewer/shell/tools/HistogramWindow.h"

#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/map2d/metafile/MetafileDevice.h"
#include "windows/Theme.h"

namespace quorvel {

namespace {

constexpr int NumberWidth = 110;  // the texts beside them need the room

}  // namespace

TfrmHistogram::TfrmHistogram(QWidget* owner) : ToolWindow("TfrmHistogram", "Histogram", owner) {
  QSplitter* parts = Split(Qt::Vertical, {chart_, Tabs("pages", {{"Histogram settings", Padded(SettingsPage())},
                                                                 {"Data Structure", Padded(StructurePage())},
                                                                 {"Data", grid_}})});
  parts->setStretchFactor(0, 1);
  parts->setSizes({460, 200});
  SetContent({parts}, {NoButton, NoButton}, {780, 680});
  form_.OnUpdate = [this] {
    form_.Store();
    DrawData();
  };
}

QAction* TfrmHistogram::Action(const char* name, const char* caption, const char* icon, std::function<void()> work) {
  return Command(name, caption, icon, [=, this] {
    form_.Store();
    histogram_.CountData();
    work();
    DrawData();
  });
}

QWidget* TfrmHistogram::SetControls(int set) {
  HistogramSet &own = histogram_.sets[set], &other = histogram_.sets[1 - set];
  const bool one = set == 0;
  Form::Field& show = form_.Toggle(one ? "btShow1" : "btShow2", "", own.shown).Updates().Hint("Show this set");
  show.As<QToolButton>()->setIcon(Icon("eye"));
  return Row({form_.Text(one ? "e_label1" : "e_label2", own.title), show,
              IconButton(Action(one ? "btClear1" : "btClear2", "Clear this set", "trash", [&] { own.ClearData(); })),
              Button(Action(one ? "btCopyTo2" : "btCopyTo1", one ? "Copy to #2" : "Copy to #1", nullptr,
                            [&] { other = own; }))});
}

QWidget* TfrmHistogram::SettingsPage() {
  Histogram& h = histogram_;
  const Setting<int> asCounts([&h] { return !h.percent; }, [&h](int counts) { h.percent = !counts; });
  const auto number = [this](const char* name, float& value) {
    QWidget* field = form_.Real(name, value, 4).control;
    field->setFixedWidth(NumberWidth);
    return field;
  };
  QWidget* fields = Grid({{"Lower Boundary:", number("e_first", h.first), "Label Set 1:", SetControls(0)},
                          {"Upper Boundary:", number("e_last", h.last), "Label Set 2:", SetControls(1)},
                          {"Class width:", number("e_width", h.width), "Title:", form_.Text("e_title", h.title)},
                          {"", form_.Check("cb_autofit", "Auto Fit", h.autoFit).Updates(),
                           "X-Axis title:", form_.Text("e_xaxis", h.axisTitle)}});
  static_cast<QGridLayout*>(fields->layout())->setColumnMinimumWidth(1, NumberWidth + 18);
  return Stack(
      {fields, Row({Button(Action("btRedraw", "Redraw", "arrow-clockwise", [] {})),
                    form_.Toggles("", {{"btFraction", "Fraction (%)"}, {"btCount", "Count (n)"}}, asCounts).Updates(),
                    Spring(), Button(Action("btExport", "Export data...", "table", [&h] { h.Export(); })),
                    Button(Command("btClipboard", "Copy to Clipboard", "clipboard", [this] { CopyToClipboard(); }))})});
}

QWidget* TfrmHistogram::StructurePage() {
  const auto lines = [this](const HistogramSet& set, const char* name) {
    const auto text = [&set] {
      return "Number of data: " + IntText(set.values.size()) + "\nMinimum: " + FixedText(set.minimum, 2) +
             " Maximum: " + FixedText(set.maximum, 2) + "\nOutrange data: " + IntText(set.below) + " below first, " +
             IntText(set.above) + " above last";
    };
    return Stack({WithRole("heading", form_.ShownPath("", [&set] { return set.title; })), form_.Shown(name, text)});
  };
  return Stack({form_.Shown("l_classes", [this] { return "Number of classes:" + IntText(histogram_.Classes()); }),
                Row({lines(histogram_.sets[0], "l_set1"), lines(histogram_.sets[1], "l_set2")})});
}

void TfrmHistogram::BuildLayerHistogram(LayerCode code) {
  histogram_.TakeLayer(code);
  DrawData();
  if (histogram_.HasData())
    Show();
  else
    MainWindow().SetStatus("The layer holds no values.", wmShowHint);
}

void TfrmHistogram::DrawData() {
  histogram_.CountData();
  form_.Fill();
  chart_->Show(histogram_.Diagram());
  grid_->Show(histogram_.DataGrid());
}

void TfrmHistogram::CopyToClipboard() {
  MetafileDevice metafile(MetafileKind::Enhanced);
  QPainter painter(&metafile);
  chart_->Paint(painter,
                QRectF(QPointF(), QSizeF(chart_->size()).scaled(MapPageWidth, MapPageHeight, Qt::KeepAspectRatio)));
  painter.end();
  auto* offer = new QMimeData;
  offer->setData("image/x-emf", QByteArray::fromStdString(metafile.Finish()));
  offer->setImageData(chart_->grab().toImage());  // for programs that take no metafile
  QApplication::clipboard()->setMimeData(offer);
}

}  // namespace quorvel
