#include "databasemanager/shell/AboutBox.h"

#include "common/system/Host.h"
#include "common/workspace/Installation.h"
#include "windows/Dialog.h"

namespace quorvel {

namespace {

#ifdef NDEBUG
constexpr bool DebugBuild = false;
#else
constexpr bool DebugBuild = true;
#endif

// A program file has no version resource here: the program says what it knows of itself.
std::vector<QStringList> VersionInfo() {
  const QString file = ProgramFile().c_str(), version = GetVersionText().c_str();
  return {{"FileType:", QMimeDatabase().mimeTypeForFile(file).comment()},
          {"CompanyName:", ""},
          {"FileDescription:", "Quorvel database manager"},
          {"FileVersion:", version},
          {"InternalName:", "Armarium"},
          {"LegalCopyRight:", ""},
          {"LegalTradeMarks:", ""},
          {"OriginalFileName:", QFileInfo(file).fileName()},
          {"ProductName:", "Quorvel"},
          {"ProductVersion:", version},
          {"SpecialBuildStr:", ""},
          {"PrivateBuildStr:", ""},
          {"FileFunction:", "Application"},
          {"DebugBuild:", DebugBuild ? "Yes" : "No"},
          {"PreRelease:", "No"},
          {"PrivateBuild:", "No"},
          {"SpecialBuild:", "No"}};
}

}  // namespace

void TAboutBox::Execute() {
  auto* list = Named("ListBox1", new QTreeWidget);
  list->setColumnCount(2);
  list->setHeaderHidden(true);
  list->setRootIsDecorated(false);
  for (const QStringList& line : VersionInfo()) new QTreeWidgetItem(list, line);
  list->setColumnWidth(0, 140);
  Dialog box("TAboutBox", "AboutBox");
  QLabel* logo = Picture("database", 96);
  logo->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  logo->setAlignment(Qt::AlignCenter);
  box.SetContent({Row({list, Padded(Stack({WithRole("heading", "Quorvel Version Info"), logo}))})},
                 {.ok = {"Button1", "OK"}, .cancel = NoButton}, {580, 450});
  box.Run();
}

}  // namespace quorvel
