#pragma once

#include "windows/Layout.h"

namespace quorvel {

// The controls of the layer calculator, for the ribbon.
class LayerCalculatorBar : public QWidget {
 public:
  LayerCalculatorBar();

  void FillLayerCalcLists();  // for the kind of map that is shown; while that stays, the user's choices do

 private:
  void Apply() const;

  QComboBox *cbTargetlayer, *cbSourcelayer, *cbOperation, *cbsourcelayer2;
};

}  // namespace quorvel
