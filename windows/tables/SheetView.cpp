#include "windows/tables/SheetView.h"

#include <QHeaderView>

namespace quorvel {

class SheetView::Model : public QAbstractTableModel {
 public:
  using QAbstractTableModel::QAbstractTableModel;

  void Set(Sheet content) {
    beginResetModel();
    sheet = std::move(content);
    columns_ = sheet.ColumnCount();
    endResetModel();
  }

  int rowCount(const QModelIndex& parent) const override {
    return parent.isValid() ? 0 : std::max(0, sheet.RowCount() - 1);
  }
  int columnCount(const QModelIndex& parent) const override { return parent.isValid() ? 0 : columns_; }

  QVariant data(const QModelIndex& index, int role) const override {
    const Cell& cell = sheet.At(index.row() + 1, index.column());
    if (role == Qt::TextAlignmentRole && cell.Number()) return (Qt::AlignRight | Qt::AlignVCenter).toInt();
    return role == Qt::DisplayRole ? QString::fromStdString(cell.Text()) : QVariant();
  }

  QVariant headerData(int section, Qt::Orientation orientation, int role) const override {
    const bool isHead = role == Qt::DisplayRole && orientation == Qt::Horizontal;
    return isHead ? QString::fromStdString(sheet.At(0, section).Text()) : QVariant();
  }

  Sheet sheet;

 private:
  int columns_ = 0;
};

SheetView::SheetView() : model_(new Model(this)) {
  setModel(model_);
  setWordWrap(false);
  verticalHeader()->hide();
  verticalHeader()->setDefaultSectionSize(22);
  horizontalHeader()->setMinimumSectionSize(80);
  horizontalHeader()->setResizeContentsPrecision(50);
  horizontalHeader()->setHighlightSections(false);
}

void SheetView::Show(Sheet sheet) {
  model_->Set(std::move(sheet));
  resizeColumnsToContents();
}

const Sheet& SheetView::Content() const { return model_->sheet; }

}  // namespace quorvel
