#pragma once

#include <functional>
#include <vector>

#include "databasemanager/editors/traffic/TrafficToolbox.h"
#include "databasemanager/shell/Settings.h"
#include "databasemanager/views/ItemTreeView.h"
#include "databasemanager/views/PropertyList.h"
#include "windows/Layout.h"

namespace quorvel {

// The window of one kind: its tree on the left; on the right the selected item, or a page about the kind.
class TChildForm : public QWidget {
 public:
  TChildForm(TQvDatabase& database, tQvCollectionID kind, const tManagerSettings& settings, TrafficToolbox& toolbox);

  tQvCollectionID Kind() const { return tree_.Collection().Kind().ID; }
  void ApplySettings(const tManagerSettings& settings);

  QSize sizeHint() const override { return {820, 514}; }

 private:
  QWidget* Commands();
  QAction* TreeCommand(const char* name, const char* caption, const char* icon, bool (ItemTree::*allowed)() const,
                       std::function<void()> work);
  void SaveSelectedData();
  QWidget* ItemPage(TrafficToolbox& toolbox);
  QWidget* BasePage();
  QToolButton* ItemButton(const char* name, const char* caption,
                          std::function<void(TQvDatabase&, tQuorDataItem&)> edit);
  void Refresh();
  void resizeEvent(QResizeEvent*) override;
  void ShowItemInfo(tQuorDataItem& item);

  TQvDataItemTree* QvDataItemTree1;
  ItemTree& tree_;
  TQvItemPropertyList* QvItemPropertyList1;
  std::vector<std::pair<QAction*, bool (ItemTree::*)() const>> treeCommands_;
  QAction* A_SaveDataAs = nullptr;
  QStackedWidget* pcIteminfo = Named("pcIteminfo", new QStackedWidget);
  QToolButton *id_ = nullptr, *name_ = nullptr, *colour_ = nullptr, *btTools = nullptr;
  QLabel *pnItemRemark = ElidedLabel("pnItemRemark"), *stDescription = Named("stDescription", Paragraph(""));
  QLabel* picture_ = nullptr;
  QLabel* status_ = ElidedLabel("StatusBar1");
};

}  // namespace quorvel
