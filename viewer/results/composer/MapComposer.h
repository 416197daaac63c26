#pragma once

#include "viewer/results/composer/PoolComposer.h"
#include "windows/Form.h"

namespace quorvel {

// The window of the composer of old data pools.
class TMapComposer : public ToolWindow {
 public:
  explicit TMapComposer(QWidget* owner = nullptr);

 private:
  QToolButton* Action(const char* name, const char* caption, const char* icon, std::function<void()> work);
  QWidget* PoolGroup();
  QWidget* VariablesGroup();
  QWidget* PlaceGroup();
  QWidget* ExtractGroup();
  void Refresh();

  PoolComposer composer_;
  Form form_;
  QListWidget* varlistbox = Named("varlistbox", new QListWidget);
};

}  // namespace quorvel
