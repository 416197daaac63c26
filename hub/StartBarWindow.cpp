#include "hub/StartBarWindow.h"

#include "common/workspace/OnlineSettings.h"
#include "hub/Programs.h"
#include "hub/RenameProjectDialog.h"
#include "hub/Version.h"
#include "hub/proxy/ProxyDialog.h"
#include "windows/WebPages.h"
#include "windows/workspace/WorkspaceManagerDialog.h"

namespace quorvel {
namespace {

constexpr QSize BarSize{1010, 132};

Item Starter(const HubProgram& program) {
  QAction* start = Command(program.command, program.caption, program.icon, [&program] { StartProgram(program); });
  if (!IsInstalled(program)) start->setToolTip(QString(program.caption) + " is not part of this installation");
  return LargeButton(start);
}

// A picture without a caption; the hint says where it leads.
Item WebButton(const char* name, const char* hint, const char* icon, void (*open)(const OnlineSettings& sites)) {
  QToolButton* button = IconButton(Command(name, hint, icon, [=] { open(LoadOnlineSettings()); }));
  button->setIconSize({32, 32});
  button->setMinimumSize(64, 52);
  return button;
}

Items SystemPage() {
  const QString numbers = QString("%1.%2.%3").arg(HubVersion.main).arg(HubVersion.sub).arg(HubVersion.subSub);
  QWidget* versions = Grid({{"Your version: ", WithRole("strong", Label("l_versionID", HubVersion.text.c_str()))},
                            {"Your Version:", WithRole("strong", Label("l_LastUpdate", numbers))}});
  return {ToolGroup("System Info", {Padded(versions)}),
          ToolGroup("Internet", {LargeButton(Command("btProxySettings", "Manage Proxy Settings", "hdd-network",
                                                     TdlgProxyOrganize::Execute))})};
}

Items HelpPage() {
  using Sites = const OnlineSettings&;
  const auto help = [](Sites sites) {
    OpenWebPage("http", sites.helpHost, "", "Could now open online help at " + sites.helpHost);
  };
  const auto forum = [](Sites sites) {
    OpenWebPage("http", sites.forumHost, "forum", "Could now open Quorvel forum at " + sites.helpHost);
  };
  const auto facebook = [](Sites sites) {
    OpenWebPage("https", sites.facebookPage, "", "Could now open Quorvel Facebook page");
  };
  const auto youtube = [](Sites sites) {
    OpenWebPage("https", sites.youtubeChannel, "", "Could now open Quorvel YouTube Channel");
  };
  const auto files = [](Sites sites) {
    OpenWebPage("http", sites.helpHost, "help/files", "Could not open " + sites.helpHost);
  };
  return {ToolGroup("Help", {WebButton("btHelf", "Help site", "book", help)}),
          ToolGroup("Forum", {WebButton("btGoForum", "User forum", "chat-left-text", forum)}),
          ToolGroup("Social", {WebButton("bt_GotoFacebook", "Facebook page", "facebook", facebook),
                               WebButton("bt_GotoYoutube", "YouTube channel", "youtube", youtube)}),
          ToolGroup("Downloads", {WebButton("btDownload", "Files to download", "download", files)})};
}

}  // namespace

TfrmStartBar::TfrmStartBar(ClientOptions options) : updates_(std::move(options)) {
  Named("TfrmStartBar", this)->setWindowTitle("Quorvel Hubstead");
  setWindowFlags(Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                 Qt::WindowMinimizeButtonHint | Qt::WindowCloseButtonHint | Qt::WindowStaysOnTopHint);
  ribbon = Named("ribbon", Ribbon({{"Quorvel", ProgramsPage()},
                                   {"Data and Settings", DataPage()},
                                   {"System", SystemPage()},
                                   {"Help", HelpPage()}},
                                  Command("ribbonHelp", "Online help", "question-circle", [] { OpenHelpPage("help"); }),
                                  [this](bool open) { ribbonCollaps(open); }));
  Named("ribbonCollaps", ribbon->findChild<QToolButton*>("collapse"));
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->addWidget(ribbon);
  setFixedSize(BarSize);
  const QRect desktop = screen()->geometry();
  move(desktop.left() + (desktop.width() - width()) / 2, desktop.top());
  ShowWorkspace();
}

Items TfrmStartBar::ProgramsPage() {
  using namespace programs;
  auto* product = new QLabel("Quorvel <SUP>4</SUP>");
  product->setTextFormat(Qt::RichText);
  product->setAlignment(Qt::AlignCenter);
  auto* check = Button(Command("Label5", "Check for the latest Version", nullptr, [this] { CheckForUpdate(false); }));
  check->setCursor(Qt::PointingHandCursor);
  return {ToolGroup("Edit", {Starter(Ordamo), Starter(Plazeno)}),
          ToolGroup("Simulate", {Starter(Guide), Starter(Kernel)}),
          ToolGroup("Process", {Starter(Humitor)}),
          ToolGroup("Visualize", {Starter(Viewer)}),
          ToolGroup("Bye", {LargeButton(Command("ToolButton1", "Exit", "power", [this] { close(); }))}),
          ToolGroup("Version", {Column({WithRole("heading", product), WithRole("link", check)})})};
}

Items TfrmStartBar::DataPage() {
  using namespace programs;
  QAction* manage = Command("btProjectManager", "Manage Projects and Workspaces", "folder2-open", [this] {
    TQvWorkspaceMgrForm::Execute(this);
    ShowWorkspace();
  });
  QAction* rename =
      Command("btRenameProject", "Rename project", "pencil", [] { RenameLastActiveProject(GetWorkspace()); });
  auto* workspace = Padded(Stack({WithRole("note", "Selected Project Workspace"), WithRole("strong", l_actWorkspace)}));
  workspace->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
  return {ToolGroup("Organize", {LargeButton(manage), LargeButton(rename)}),
          ToolGroup("Database Tools", {Starter(DatabaseManager), Starter(ForcingManager), Starter(Treolin)}),
          workspace};
}

void TfrmStartBar::CheckForUpdate(bool silent) {
  if (updates_.CheckForUpdate(silent)) close();
}

void TfrmStartBar::ribbonCollaps(bool open) { setFixedHeight(open ? BarSize.height() : ribbon->maximumHeight()); }

void TfrmStartBar::ShowWorkspace() { l_actWorkspace->setText(GetWorkspace().Path().c_str()); }

void TfrmStartBar::closeEvent(QCloseEvent* event) {
  updates_.Drop();
  event->accept();
}

}  // namespace quorvel
