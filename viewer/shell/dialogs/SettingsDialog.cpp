#include "viewer/shell/dialogs/SettingsDialog.h"

#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/scene3d/render/SceneView.h"
#include "windows/Form.h"

namespace quorvel {
namespace {

enum SettingsPageIndex { IntroPage, GeneralPage, ViewsPage, MoviePage };
int lastPage = MoviePage;

void RenderStereo() {
  if (GlobalMap->is3DMode && StereoView3D) Render3DView();
}

QWidget* Intro() {
  return Page({RollOut(ViewerTitle.c_str(),
                       {{WithRole("strong", "Welcome to VISTREL settings!")},
                        {"Please select one category on the left \nto view and edit general settings."}})});
}

QWidget* General() { return Page({RollOut("General", {{Note("There are no general settings.")}})}); }

QWidget* Views(Form& form) {
  const QStringList colours{"red", "green", "blue"};
  auto& left = form.Choice("leftglasscolor_cb", colours, GlobalSettings.LeftGlassColor);
  auto& right = form.Choice("glasscolor_cb", colours, GlobalSettings.RightGlassColor);
  right.Then([&] {
    SetStereoGlassColors(left.Content().toInt(), right.Content().toInt());
    RenderStereo();
  });
  auto& eyes = form.Slider("eyedistance_tb", {[] { return RoundToPage(EyeDistance3D * 10); }, [](int) {}}, 0, 100);
  eyes.Then([&] {
    EyeDistance3D = eyes.Content().toInt() / 10.f;
    RenderStereo();
  });
  float& factor = GlobalMap->Maplayout3D.mouse2ShiftFactor;  // mouse moves are divided by it
  const Setting<double> sensitivity([&] { return factor; },
                                    [&](float typed) {
                                      if (typed > 0 && std::isfinite(typed)) factor = typed;
                                    });
  return Page(
      {RollOut("Stereographic view/ Anaglyphs",
               {{"Eye distance adjustment", eyes}, {"left glass color", left}, {"right glass color", right}}),
       RollOut("3D Settings", {{"Sensivity mouse move control:", form.Real("e_sensitivity", sensitivity, 2)}})});
}

QWidget* Movie(Form& form) {
  constexpr const char* Site = "https://ffmpeg.org/download.html";
  const FilePrompt prompt{.title = "Path to FFmpeg.exe:",
                          .filter = "ffmpeg.exe (ffmpeg.exe ffmpeg)",
                          .start = QStandardPaths::findExecutable("ffmpeg").toStdString()};
  auto* link = WithRole("link", Button(Command("ffmpegLink", Site, nullptr, [] {
                          if (!User().Open(Site)) throw std::runtime_error("No web browser could be started.");
                        })));
  auto* notice = Stack({Note("Video rendering requires the FFmpeg software package to be installed on your system. "),
                        Note("If you do not have FFmpeg installed on your maschine, you need to download it from"),
                        link, Note("Then come back here and set the path to FFmpeg.exe")});
  auto* page =
      Page({RollOut("Movie && Video Settings",
                    {{"Path to FFmpeg.exe:"}, {form.FileName("e_ffmpegpath", GlobalSettings.ffmpegpath, prompt)}}),
            Named("ffmpegNotice", notice)});
  notice->setVisible(GlobalSettings.ffmpegpath.empty());
  return page;
}

QTreeWidget* SettingsTree(QStackedWidget* pages) {
  auto* tree = Named("settingsTree", new QTreeWidget);
  tree->setHeaderHidden(true);
  tree->setRootIsDecorated(false);
  tree->setFixedWidth(170);
  std::vector<QTreeWidgetItem*> nodes{new QTreeWidgetItem(tree, {"VISTREL Settings"})};
  for (const char* caption : {"General", "3D Views", "Movie & Video"})
    nodes.push_back(new QTreeWidgetItem(nodes[0], {caption}));
  tree->expandAll();
  QObject::connect(tree, &QTreeWidget::currentItemChanged, pages, [=](QTreeWidgetItem* node) {
    if (node) pages->setCurrentIndex(lastPage = nodes[0]->indexOfChild(node) + 1);
  });
  tree->setCurrentItem(nodes[lastPage]);
  return tree;
}

}  // namespace

int TdlgSettings::Execute(int preselTab) {
  if (preselTab == 0) lastPage = GeneralPage;
  Form form;
  auto* pages = new QStackedWidget;
  pages->setMinimumSize(420, 260);
  for (QWidget* page : {Intro(), General(), Views(form), Movie(form)}) pages->addWidget(page);
  if (!form.RunDialog("TdlgSettings", "VISTREL Settings", {Row({SettingsTree(pages), pages})})) return -1;
  SetStereoGlassColors(GlobalSettings.LeftGlassColor, GlobalSettings.RightGlassColor);
  RenderStereo();
  return 1;
}

}  // namespace quorvel
