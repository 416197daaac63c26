#include "databasemanager/shell/ProjectsBox.h"

#include "databasemanager/views/Resources.h"
#include "windows/Theme.h"

namespace quorvel {

TQvProjectsBox::TQvProjectsBox(ProjectSelection& selection) : selection_(selection) {
  setObjectName("QvProjectsBox1");
  setFixedWidth(200);
  connect(this, &QComboBox::activated, [this](int entry) { selection_.Select(entry - 1); });
  selection_.OnChange = [this] { Refresh(); };
  Refresh();
}

void TQvProjectsBox::Refresh() {
  const tQvWorkspace& workspace = selection_.Workspace();
  clear();
  addItem(Icon("slash-circle"), "<none>");
  for (int n = 0; n < workspace.Count(); ++n)
    addItem(Icon(DatabaseObjectImage(ProjectImage)), workspace.GetProject(n)->Name().c_str());
  setCurrentIndex(selection_.SelectedIndex() + 1);
}

}  // namespace quorvel
