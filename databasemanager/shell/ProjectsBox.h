#pragma once

#include <QComboBox>

#include "databasemanager/shell/ProjectSelection.h"

namespace quorvel {

// The drop-down list of the workspace's projects, behind the entry "<none>".
class TQvProjectsBox : public QComboBox {
 public:
  explicit TQvProjectsBox(ProjectSelection& selection);

 private:
  void Refresh();

  ProjectSelection& selection_;
};

}  // namespace quorvel
