#include "viewer/base/MainWindowPort.h"

namespace quorvel {

MainWindowPort& MainWindow() {
  if (!MainWindowPort::current_) {
    static MainWindowPort nobody;  // like every port it makes itself the current one; later ones fall back to it
  }
  return *MainWindowPort::current_;
}

}  // namespace quorvel
