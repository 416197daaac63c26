#pragma once

#include <QtWidgets>

#include "viewer/shell/graphs/GraphTool.h"

namespace quorvel {

// The data sheet of the graph window. The columns that say when and where stay in view while the others scroll.
class GraphSheet : public QWidget {
 public:
  explicit GraphSheet(const GraphTool& tool);
  void CopyDatasheet2Grid();

 private:
  class Cells;

  const GraphTool& tool_;
  Cells* cells_;
  QTableView *fixed_, *scrolling_;
};

}  // namespace quorvel
