#include "viewer/shell/mapcontrol/dialogs/GridEditDialog.h"

#include "common/text/Numbers.h"
#include "common/text/TypedNumbers.h"
#include "windows/Dialog.h"

namespace quorvel {
namespace {

// Two columns of the table: the sizes and the labels of one axis.
struct AxisColumns {
  int column, cells;
  bool flipped;
  std::vector<float>& spacing;
  std::vector<std::string>& labels;

  int IndexAt(int row) const { return flipped ? cells - 1 - row : row; }
  QString SizeText(int row) const { return FixedText(spacing[IndexAt(row)], 2).c_str(); }
};

QTableWidgetItem* FixedCell(const QString& text) {
  auto* cell = new QTableWidgetItem(text);
  cell->setFlags(Qt::ItemIsEnabled);
  return cell;
}

void Fill(QTableWidget& table, const AxisColumns& axis) {
  for (int row = 0; row < table.rowCount(); ++row) {
    const bool exists = row < axis.cells;
    table.setItem(row, axis.column, exists ? new QTableWidgetItem(axis.SizeText(row)) : FixedCell("--"));
    table.setItem(row, axis.column + 1,
                  exists ? new QTableWidgetItem(axis.labels[axis.IndexAt(row)].c_str()) : FixedCell("--"));
  }
}

void Store(const QTableWidget& table, const AxisColumns& axis) {
  for (int row = 0; row < axis.cells; ++row) {
    const QString typed = table.item(row, axis.column)->text();
    const float size = TypedFloat(typed.toStdString());
    if (typed != axis.SizeText(row) && size > 0) axis.spacing[axis.IndexAt(row)] = size;
    axis.labels[axis.IndexAt(row)] = table.item(row, axis.column + 1)->text().toStdString();
  }
}

}  // namespace

bool TfrmGridedit::Execute(TMapLayout& layout) {
  const AxisColumns axes[] = {{1, layout.x_grids, false, layout.xspacing, layout.xlabels},
                              {3, layout.y_grids, !layout.OriginAtTop, layout.yspacing, layout.ylabels}};
  auto* table = Named("grid", new QTableWidget(std::max(layout.x_grids, layout.y_grids), 5));
  table->setHorizontalHeaderLabels({"Index x/y", "Size X", "User Label x", "Size Y", "User Label y"});
  table->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
  table->verticalHeader()->hide();
  table->verticalHeader()->setDefaultSectionSize(24);
  for (int row = 0; row < table->rowCount(); ++row) table->setItem(row, 0, FixedCell(QString::number(row)));
  for (const AxisColumns& axis : axes) Fill(*table, axis);

  Dialog dialog("TfrmGridedit", "Grid size/ Axis Editor");
  dialog.SetContent(
      {Stack({"Edit the size and the label for each grid of the 2D map individually.",
              Note("The labels will only be shown, if the axis label style is set to \"User defined\""), table})},
      {}, {560, 520});
  if (!dialog.Run()) return false;
  for (const AxisColumns& axis : axes) Store(*table, axis);
  return true;
}

}  // namespace quorvel
