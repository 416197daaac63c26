#include "viewer/shell/tools/LayerCalculatorBar.h"

#include "viewer/shell/tools/LayerCalculator.h"
#include "windows/Captions.h"

namespace quorvel {

namespace {

QComboBox* LayerList(const char* name, bool takesNumbers) {
  auto* list = Named(name, new QComboBox);
  list->setEditable(takesNumbers);
  list->setInsertPolicy(QComboBox::NoInsert);
  list->setMinimumContentsLength(14);
  list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
  return list;
}

}  // namespace

LayerCalculatorBar::LayerCalculatorBar()
    : cbTargetlayer(LayerList("cbTargetlayer", false)),
      cbSourcelayer(LayerList("cbSourcelayer", true)),
      cbOperation(Named("cbOperation", new QComboBox)),
      cbsourcelayer2(LayerList("cbsourcelayer2", true)) {
  cbOperation->addItems({"", "+", "-", "*", "/", ""});
  QAction* apply = Command("btCalcLayer", "Apply", "calculator", [this] { Apply(); });
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->addWidget(Grid({{WithRole("note", "Destination layer")},
                          {cbTargetlayer, "=", cbSourcelayer, cbOperation, cbsourcelayer2, Button(apply)}}));
}

void LayerCalculatorBar::FillLayerCalcLists() {
  const QStringList names = ToQStrings(CalculatorLayerNames());
  if (cbTargetlayer->count() == names.size()) return;
  for (QComboBox* list : {cbTargetlayer, cbSourcelayer, cbsourcelayer2}) {
    list->clear();
    list->addItems(names);
    list->setCurrentIndex(-1);
  }
}

void LayerCalculatorBar::Apply() const {
  CalculateBetweenLayers({cbTargetlayer->currentIndex(), cbSourcelayer->currentText().toStdString(),
                          cbOperation->currentText().toStdString()[0], cbsourcelayer2->currentText().toStdString()});
}

}  // namespace quorvel
