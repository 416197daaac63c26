#include <gmock/gmock.h>

#include <QApplication>

#include "windows/Theme.h"

// The library of the desktop's message bus keeps a block to the end; so does the OpenGL driver, which is unloaded by
// then.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus-1\nleak:<unknown module>\n"; }

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  const QApplication application(argc, argv);
  quorvel::ApplyTheme();
  return RUN_ALL_TESTS();
}
