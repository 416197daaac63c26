#include "viewer/shell/graphs/GraphSheet.h"

#include "windows/Layout.h"

namespace quorvel {
namespace {

constexpr int HiddenWidth = 5, UsualWidth = 45;

QTableView* CellView(const char* name, QAbstractItemModel* cells) {
  auto* view = Named(name, new QTableView);
  view->setModel(cells);
  view->setWordWrap(false);
  view->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOn);  // both views have room for the same rows
  view->verticalHeader()->hide();
  view->verticalHeader()->setDefaultSectionSize(view->fontMetrics().height() + 6);
  view->horizontalHeader()->setMinimumSectionSize(HiddenWidth);
  view->horizontalHeader()->setResizeContentsPrecision(50);
  return view;
}

}  // namespace

class GraphSheet::Cells : public QAbstractTableModel {
 public:
  Cells(const GraphTool& tool, QObject* owner) : QAbstractTableModel(owner), tool_(tool) {}

  void Renew() {
    const QSize size(tool_.graph.table.names.size(), tool_.graph.table.rows.size());
    if (size != size_) {
      beginResetModel();
      size_ = size;
      endResetModel();
    } else if (!size.isEmpty()) {
      emit dataChanged(index(0, 0), index(size.height() - 1, size.width() - 1));
      emit headerDataChanged(Qt::Horizontal, 0, size.width() - 1);
    }
  }

  int rowCount(const QModelIndex&) const override { return size_.height(); }
  int columnCount(const QModelIndex&) const override { return size_.width(); }

  QVariant data(const QModelIndex& cell, int role) const override {
    if (role == Qt::TextAlignmentRole) return int{Qt::AlignRight | Qt::AlignVCenter};
    if (role != Qt::DisplayRole) return {};
    return QString::fromStdString(tool_.SheetText(cell.row() + 1, cell.column() + 1));
  }

  QVariant headerData(int column, Qt::Orientation orientation, int role) const override {
    const auto& names = tool_.graph.table.names;
    if (role != Qt::DisplayRole || orientation != Qt::Horizontal || column >= std::ssize(names)) return {};
    return QString::fromStdString(names[column]);
  }

 private:
  const GraphTool& tool_;
  QSize size_{0, 0};
};

GraphSheet::GraphSheet(const GraphTool& tool)
    : tool_(tool),
      cells_(new Cells(tool, this)),
      fixed_(CellView("fixedColumns", cells_)),
      scrolling_(CellView("datasheet", cells_)) {
  fixed_->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  fixed_->horizontalScrollBar()->setEnabled(false);
  fixed_->horizontalHeader()->setSectionResizeMode(QHeaderView::Fixed);
  connect(fixed_->verticalScrollBar(), &QScrollBar::valueChanged, scrolling_->verticalScrollBar(),
          &QScrollBar::setValue);
  connect(scrolling_->verticalScrollBar(), &QScrollBar::valueChanged, fixed_->verticalScrollBar(),
          &QScrollBar::setValue);
  auto* layout = new QHBoxLayout(this);
  layout->setContentsMargins({});
  layout->addWidget(fixed_);
  layout->addWidget(scrolling_);
}

void GraphSheet::CopyDatasheet2Grid() {
  cells_->Renew();
  const int columns = std::ssize(tool_.graph.table.names);
  const int fixedColumns = columns > tool_.graph.table.fixedColumns ? tool_.graph.table.fixedColumns : 0;
  for (int column = 0; column < columns; ++column) {
    fixed_->setColumnHidden(column, column >= fixedColumns);
    scrolling_->setColumnHidden(column, column < fixedColumns);
    QTableView* view = column < fixedColumns ? fixed_ : scrolling_;
    view->resizeColumnToContents(column);
    const bool hidden = tool_.graph.series[column].hiddenInSheet;
    view->setColumnWidth(column, hidden ? HiddenWidth : std::max(view->columnWidth(column), UsualWidth));
  }
  fixed_->setVisible(fixedColumns > 0);
  fixed_->setFixedWidth(fixed_->horizontalHeader()->length() + 2 * fixed_->frameWidth());
}

}  // namespace quorvel
