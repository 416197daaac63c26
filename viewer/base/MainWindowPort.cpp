#include "viewer/base/MainWindowPort.h"

namespace quorvel {

MainWindowPort& MainWindow() {
  if (!MainWindowPort::current_) static MainWindowPort nobody;
  return *MainWindowPort::current_;
}

}  // namespace quorvel
