#include "viewer/shell/mapcontrol/CheckList.h"

#include "viewer/shell/mapcontrol/Samples.h"
#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {

CheckList::CheckList(const char* name, int height) {
  setObjectName(name);
  setFixedHeight(height);
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  setIconSize({46, 14});
  setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  connect(this, &QListWidget::itemChanged, [this](QListWidgetItem* line) {
    if (!showing_ && OnCheck) Attempt([&] { OnCheck(row(line), line->checkState() == Qt::Checked); });
  });
  connect(this, &QListWidget::itemDoubleClicked,
          [this](QListWidgetItem* line) { Attempt([&] { OnDoubleClick(row(line)); }); });
}

// The items are reused, for this runs while Qt still handles a click on one of them.
void CheckList::Show(const std::vector<Line>& lines) {
  const QScopedValueRollback guard(showing_, true);
  while (count() > std::ssize(lines)) delete takeItem(count() - 1);
  while (count() < std::ssize(lines)) addItem("");
  for (int n = 0; const Line& line : lines) {
    QListWidgetItem& shown = *item(n++);
    QFont lineFont = font();
    lineFont.setBold(line.heading);
    shown.setFont(lineFont);
    shown.setText(line.text.c_str());
    shown.setIcon(Untinted(line.sample));
    shown.setSizeHint({0, 20});
    shown.setFlags(shown.flags().setFlag(Qt::ItemIsUserCheckable, bool(OnCheck)));
    shown.setCheckState(line.checked ? Qt::Checked : Qt::Unchecked);
  }
}

}  // namespace quorvel
