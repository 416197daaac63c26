#pragma once

#include <QtWidgets>
#include <functional>

#include "databasemanager/views/PropertyEdit.h"

namespace quorvel {

// A field that takes only some keys. A number that is pasted is not filtered: its reader must check it.
class FilteredEdit : public QLineEdit {
 public:
  explicit FilteredEdit(Keys keys, QWidget* parent = nullptr);

  std::function<void()> OnExit = [] {};  // the user has gone on to another control

 private:
  void keyPressEvent(QKeyEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

  Keys keys_;
};

// A table whose editable cells take numbers without a sign. Enter goes down a row.
class NumberTable : public QTableWidget {
 public:
  static constexpr int RowHeight = 24;

  NumberTable();

  // The heads of the rows fill column 0.
  void SetHeads(const std::vector<std::string>& columns, const std::vector<std::string>& rows);
  void SetCell(int row, int column, const std::string& text, bool editable = true);
  std::string Cell(int row, int column);  // with what is being typed into it

 private:
  void GoDown() { setCurrentCell(std::min(currentRow() + 1, rowCount() - 1), currentColumn()); }
  void keyPressEvent(QKeyEvent* event) override;
  void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;
};

}  // namespace quorvel
