#include "databasemanager/views/PropertyList.h"

#include "windows/Keyboard.h"
#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

constexpr int ValueColumn = 1, NameWidth = 150, ButtonWidth = 24, RowHeight = 24;

}  // namespace

// Draws the button at the cell's end, and drops the pick list down.
class TQvItemPropertyList::ValueCell : public QStyledItemDelegate {
 public:
  explicit ValueCell(TQvItemPropertyList* list) : QStyledItemDelegate(list), list_(list) {}

 private:
  void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override {
    if (index.column() != ValueColumn) return QStyledItemDelegate::paint(painter, option, index);
    QStyleOptionViewItem text = option;
    text.rect.adjust(0, 0, -ButtonWidth, 0);
    QStyledItemDelegate::paint(painter, text, index);
    QRect button = option.rect;
    button.setLeft(text.rect.right() + 1);
    painter->fillRect(button, option.palette.window());
    (list_->rows_[index.row()].isChoice ? dropDown_ : ellipsis_).paint(painter, button.adjusted(6, 6, -6, -6));
  }

  QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex& index) const override {
    auto* box = new QComboBox(parent);
    for (const std::string& caption : list_->rows_[index.row()].pickList) box->addItem(caption.c_str());
    connect(box, &QComboBox::activated, list_, [list = list_, box] { list->commitData(box); });
    return box;
  }

  void setEditorData(QWidget* editor, const QModelIndex& index) const override {
    auto* box = static_cast<QComboBox*>(editor);
    box->setCurrentIndex(box->findText(index.data().toString()));
  }

  void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override {
    const auto* box = static_cast<QComboBox*>(editor);
    if (box->currentIndex() >= 0) model->setData(index, box->currentText());
  }

  TQvItemPropertyList* list_;
  QIcon dropDown_ = Icon("chevron-down"), ellipsis_ = Icon("three-dots");
};

TQvItemPropertyList::TQvItemPropertyList(TQvDatabase& database)
    : QTableWidget(0, 2), database_(database), notifier_(database, [this] { SetDataItem(DataItem()); }) {
  setObjectName("QvItemPropertyList1");
  setHorizontalHeaderLabels({"Parameter", "Value"});
  horizontalHeader()->setDefaultAlignment(Qt::AlignLeft);
  horizontalHeader()->setHighlightSections(false);
  horizontalHeader()->setSectionResizeMode(ValueColumn, QHeaderView::Stretch);
  verticalHeader()->hide();
  verticalHeader()->setDefaultSectionSize(RowHeight);
  setWordWrap(false);
  setTabKeyNavigation(false);
  setSelectionBehavior(SelectRows);
  setSelectionMode(SingleSelection);
  setEditTriggers(EditKeyPressed);
  setItemDelegate(new ValueCell(this));
  connect(this, &QTableWidget::itemChanged, [this](auto* cell) { ChoiceEdited(cell); });
}

void TQvItemPropertyList::SetDataItem(tQuorDataItem* item) {
  const QSignalBlocker notTheUser(this);
  const int current = item == DataItem() ? currentRow() : -1;
  setRowCount(0);
  item_ = item;
  rows_ = PropertyRows(database_, item);
  setRowCount(rows_.size());
  for (int n = 0; const PropertyRow& row : rows_) {
    for (int column = 0; const std::string& text : {row.name, row.value}) {
      auto* cell = new QTableWidgetItem(text.c_str());
      if (column != ValueColumn || row.pickList.empty()) cell->setFlags(cell->flags() & ~Qt::ItemIsEditable);
      setItem(n, column++, cell);
    }
    ++n;
  }
  setCurrentCell(current, ValueColumn);
  FitColumns();
}

// In a narrow window the names give way: the buttons must stay in sight.
void TQvItemPropertyList::FitColumns() {
  setColumnWidth(0, std::min(std::max(sizeHintForColumn(0), NameWidth), viewport()->width() * 3 / 5));
}

void TQvItemPropertyList::resizeEvent(QResizeEvent* event) {
  QTableWidget::resizeEvent(event);
  FitColumns();
}

void TQvItemPropertyList::EditButtonClicked() {
  const int row = currentRow();
  if (row < 0 || !DataItem()) return;
  if (!rows_[row].isChoice) {
    Attempt([&] { OnEditButtonClick(*DataItem(), rows_[row].pix); });
  } else if (!rows_[row].pickList.empty() && state() != EditingState) {
    editItem(item(row, ValueColumn));
    if (auto* box = qobject_cast<QComboBox*>(cellWidget(row, ValueColumn))) box->showPopup();
  }
}

// The change rebuilds the rows, which must wait until the pick list has closed.
void TQvItemPropertyList::ChoiceEdited(const QTableWidgetItem* cell) {
  const PropertyRow& row = rows_[cell->row()];
  const int choice = std::ranges::find(row.pickList, cell->text().toStdString()) - row.pickList.begin();
  if (choice == std::ssize(row.pickList)) return;
  QTimer::singleShot(
      0, this, [this, item = item_, pix = row.pix, choice] { ChangeProperty(database_, item.Get(), pix, choice); });
}

void TQvItemPropertyList::keyPressEvent(QKeyEvent* event) {
  if (IsEnter(*event))
    EditButtonClicked();
  else
    QTableWidget::keyPressEvent(event);
}

void TQvItemPropertyList::mouseReleaseEvent(QMouseEvent* event) {
  QTableWidget::mouseReleaseEvent(event);
  const bool onButton = event->pos().x() >= viewport()->width() - ButtonWidth;
  const bool asked = std::exchange(doubleClicked_, false) || onButton;
  if (event->button() == Qt::LeftButton && asked && rowAt(event->pos().y()) == currentRow()) EditButtonClicked();
}

// It counts when the button is let go, which would close a pick list that is open by then.
void TQvItemPropertyList::mouseDoubleClickEvent(QMouseEvent*) { doubleClicked_ = true; }

}  // namespace quorvel
