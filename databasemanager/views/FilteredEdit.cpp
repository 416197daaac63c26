#include "databasemanager/views/FilteredEdit.h"

#include "windows/Captions.h"
#include "windows/Keyboard.h"

namespace quorvel {

namespace {

// Makes it of a comma, also in what is pasted.
class DecimalPoint : public QValidator {
  using QValidator::QValidator;
  State validate(QString& text, int&) const override {
    text.replace(',', '.');
    return Acceptable;
  }
};

class NumberCell : public QStyledItemDelegate {
  using QStyledItemDelegate::QStyledItemDelegate;
  QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const override {
    return new FilteredEdit(Keys::Real, parent);
  }
};

}  // namespace

FilteredEdit::FilteredEdit(Keys keys, QWidget* parent) : QLineEdit(parent), keys_(keys) {
  if (keys != Keys::Any) setAlignment(Qt::AlignRight);
  if (keys == Keys::Real || keys == Keys::SignedReal) setValidator(new DecimalPoint(this));
  // Also what is pasted: a comma in an identifier would split the lists of layers that name it.
  if (keys == Keys::Identifier) setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9A-Za-z]*"), this));
}

void FilteredEdit::keyPressEvent(QKeyEvent* event) {
  const QString typed = event->text();
  if (keys_ == Keys::Any || isReadOnly() || typed.isEmpty() || !typed[0].isPrint())
    return QLineEdit::keyPressEvent(event);
  const QString staying = hasSelectedText() ? text().remove(selectionStart(), selectionLength()) : text();
  const std::string taken = TypedCharacter(keys_, typed[0].toLatin1(), staying.toStdString());
  if (!taken.empty()) insert(taken.c_str());
}

void FilteredEdit::focusOutEvent(QFocusEvent* event) {
  QLineEdit::focusOutEvent(event);
  const bool staysInWindow = event->reason() != Qt::ActiveWindowFocusReason && event->reason() != Qt::PopupFocusReason;
  if (staysInWindow && window()->isVisible()) OnExit();
}

NumberTable::NumberTable() {
  setItemDelegate(new NumberCell(this));
  setSelectionMode(SingleSelection);
  setTabKeyNavigation(false);
  horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
  horizontalHeader()->setHighlightSections(false);
  verticalHeader()->setHighlightSections(false);
  verticalHeader()->setDefaultSectionSize(RowHeight);
}

void NumberTable::SetHeads(const std::vector<std::string>& columns, const std::vector<std::string>& rows) {
  setColumnCount(columns.size());
  setHorizontalHeaderLabels(ToQStrings(columns));
  setRowCount(rows.size());
  verticalHeader()->hide();
  for (int row = 0; row < rowCount(); ++row) {
    SetCell(row, 0, rows[row], false);
    item(row, 0)->setTextAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    item(row, 0)->setBackground(palette().window());
  }
}

void NumberTable::SetCell(int row, int column, const std::string& text, bool editable) {
  auto* cell = new QTableWidgetItem(text.c_str());
  cell->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
  if (!editable) cell->setFlags(cell->flags() & ~Qt::ItemIsEditable);
  setItem(row, column, cell);
}

std::string NumberTable::Cell(int row, int column) {
  if (QWidget* editor = cellWidget(row, column)) {
    commitData(editor);
    closeEditor(editor, QAbstractItemDelegate::NoHint);
  }
  return item(row, column)->text().toStdString();
}

void NumberTable::keyPressEvent(QKeyEvent* event) {
  if (!IsEnter(*event)) return QTableWidget::keyPressEvent(event);
  if (state() != EditingState) GoDown();
}

void NumberTable::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) {
  QTableWidget::closeEditor(editor, hint);
  if (hint == QAbstractItemDelegate::SubmitModelCache) GoDown();  // closed by Enter
}

}  // namespace quorvel
