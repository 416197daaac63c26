#include "windows/Program.h"

#include <QtWidgets>
#include <cstdio>
#include <cstdlib>

#include "common/system/Host.h"
#include "windows/DesktopUser.h"
#include "windows/Theme.h"
#include "windows/workspace/WorkspaceReminderDialog.h"

namespace quorvel {
namespace {

class Application : public QApplication {
 public:
  using QApplication::QApplication;

 private:
  bool notify(QObject* receiver, QEvent* event) override {
    if (QThread::currentThread() != thread()) return QApplication::notify(receiver, event);
    try {
      return QApplication::notify(receiver, event);
    } catch (const std::exception& failure) {
      Report(failure.what());
      return true;
    }
  }

  // Later, for the failure may have come from painting; and one at a time, for the box makes windows paint again.
  void Report(const std::string& text) {
    if (std::exchange(reporting_, true)) return;
    QTimer::singleShot(0, this, [this, text] {
      User().ShowStatus("");
      User().Tell(Severity::Error, text);
      reporting_ = false;
    });
  }

  bool reporting_ = false;
};

// Qt aborts when it finds no display, after a page of advice about its plug-ins.
void EndWithoutDisplay(QtMsgType type, const QMessageLogContext&, const QString&) {
  if (type != QtFatalMsg) return;
  std::fprintf(stderr, "%s needs a graphical desktop, but no display could be opened.\n",
               qPrintable(QCoreApplication::applicationName()));
  std::_Exit(EXIT_FAILURE);
}

}  // namespace

int RunWindowProgram(int argc, char** argv, const WindowProgram& program, const std::function<int()>& work) {
  QCoreApplication::setApplicationName(program.name);
  const QtMessageHandler usualHandler = qInstallMessageHandler(EndWithoutDisplay);
  Application application(argc, argv);
  qInstallMessageHandler(usualHandler);

  ApplyTheme();
  QApplication::setWindowIcon(Icon(program.icon));
  DesktopUser user;
  SetMessageReceiver([&](const std::string& text) {  // from any thread
    QMetaObject::invokeMethod(&application, [text] { User().Tell(Severity::Error, text); });
  });
  int exitCode = EXIT_FAILURE;
  Attempt([&] {
    TQvWorkspaceReminderForm::ShowWhileMissing();
    exitCode = work();
  });
  SetMessageReceiver({});
  return exitCode;
}

}  // namespace quorvel
