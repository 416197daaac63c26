#pragma once

#include <QtWidgets>
#include <functional>

#include "databasemanager/views/PropertyRows.h"

namespace quorvel {

// The visible properties of an item. A choice is picked in place; every other value has a button that hands it to the
// owner's editor. Enter and a double click do what the button does.
class TQvItemPropertyList : public QTableWidget {
 public:
  explicit TQvItemPropertyList(TQvDatabase& database);

  tQuorDataItem* DataItem() const { return item_.Get(); }
  void SetDataItem(tQuorDataItem* item);

  std::function<void(tQuorDataItem& item, int pix)> OnEditButtonClick;

 private:
  class ValueCell;
  void EditButtonClicked();
  void ChoiceEdited(const QTableWidgetItem* cell);
  void FitColumns();
  void resizeEvent(QResizeEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;

  TQvDatabase& database_;
  Handle<tQuorDataItem> item_;
  std::vector<PropertyRow> rows_;
  bool doubleClicked_ = false;
  tQvDataUpdateNotifier notifier_;
};

}  // namespace quorvel
