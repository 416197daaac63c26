#include <gmock/gmock.h>

#include <QApplication>

#include "windows/Theme.h"

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  const QApplication application(argc, argv);
  quorvel::ApplyTheme();
  return RUN_ALL_TESTS();
}
