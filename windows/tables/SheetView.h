#pragma once

#include <QTableView>

#include "windows/tables/Sheet.h"

namespace quorvel {

// Shows a sheet of any size, for reading only. The sheet's first row becomes the heads of the columns.
class SheetView : public QTableView {
 public:
  SheetView();
  void Show(Sheet sheet);
  const Sheet& Content() const;

 private:
  class Model;
  Model* model_;
};

}  // namespace quorvel
