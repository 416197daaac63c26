#include "viewer/shell/mapcontrol/dialogs/ColorMixerDialog.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/shell/mapcontrol/dialogs/ColorRows.h"
#include "windows/Captions.h"
#include "windows/Form.h"

namespace quorvel {
namespace {

// All mixtures of red (across) and green (upwards) with the mixer's blue. A click or a drag takes one.
class ColorPanel : public QWidget {
 public:
  explicit ColorPanel(std::function<void()> onChange) : onChange_(onChange) {
    setObjectName("ColorPanel");
    setMinimumSize(190, 130);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setCursor(Qt::CrossCursor);
  }

 private:
  void paintEvent(QPaintEvent*) override {
    const TPalentry& mixed = ColorMixer::Mixtopf;
    QImage plane(256, 256, QImage::Format_RGB32);
    for (int green = 0; green < 256; ++green)
      for (int red = 0; red < 256; ++red) plane.setPixel(red, 255 - green, qRgb(red, green, mixed.Blue));
    QPainter painter(this);
    painter.drawImage(rect(), plane);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(qGray(mixed.Red, mixed.Green, mixed.Blue) > 128 ? Qt::black : Qt::white);
    painter.drawEllipse(QPoint(mixed.Red * (width() - 1) / 255, (255 - mixed.Green) * (height() - 1) / 255), 4, 4);
  }
  void mousePressEvent(QMouseEvent* event) override { mouseMoveEvent(event); }
  void mouseMoveEvent(QMouseEvent* event) override {
    ColorMixer::Mixtopf.Red = std::clamp(event->pos().x() * 255 / (width() - 1), 0, 255);
    ColorMixer::Mixtopf.Green = 255 - std::clamp(event->pos().y() * 255 / (height() - 1), 0, 255);
    onChange_();
  }

  std::function<void()> onChange_;
};

class MixerWindow : public Dialog {
 public:
  MixerWindow(const char* firstSet, const char* secondSet, ColorMixer& mixer)
      : Dialog("TFarbdialog", ""), mixer_(mixer) {
    form_.OnUpdate = [this] {
      form_.Store();
      ZeichnenFarbfelder();
    };
    auto* sets =
        Column({Named("rv_leg1", RollOut(firstSet, {{Rows("leg1image", {ColorPlace::Sets, 0})}})),
                Named("rv_leg2", RollOut(secondSet, {{Rows("leg2image", {ColorPlace::Sets, ColorMixer::SetSize})}}))});
    auto* columns = Row({sets, MixerColumn(), CollectionColumn()});
    columns->layout()->setSpacing(18);
    const Items buttons{Action("Neu1", "New palette", "file-earmark", &ColorMixer::NewPalette),
                        Action("Laden1", "Open palette...", "folder2-open", &ColorMixer::OpenPalette),
                        Action("Palettespeichern", "Save palette", "save", &ColorMixer::SavePalette),
                        Action("PalettespeichernAls", "Save palette as...", "save2", &ColorMixer::SavePaletteAs)};
    SetContent({Stack({Row({"Title:", form_.Text("e_aktPalRemark", mixer.Title).Updates()}), Row(buttons), columns,
                       WithRole("note", "Move the colors with the mouse (Drag+Drop, +SHIFT, to move a copy)"),
                       WithRole("note", "Use right mouse to control color settings")})},
               {.left = {WithRole("note", "ColorMixer V4.0")}});
    OnAccept = [this] {
      form_.Store();
      mixer_.Confirm();
      return true;
    };
    ZeichnenFarbfelder();
  }

 private:
  ColorRows* Rows(const char* name, ColorPlace first) {
    auto* rows = new ColorRows(name, mixer_, first);
    rows->OnChange = [this] { ZeichnenFarbfelder(); };
    rows->OnMenu = [this](QPoint position) { ShowMenu(position); };
    return rows_.emplace_back(rows);
  }

  QAction* MixerCommand(const char* name, const std::string& caption, const char* icon,
                        std::function<void(ColorMixer&)> work) {
    return Command(name, caption.c_str(), icon, [this, work] {
      form_.Store();
      work(mixer_);
      ZeichnenFarbfelder();
    });
  }

  QWidget* Action(const char* name, const char* caption, const char* icon, std::function<void(ColorMixer&)> work) {
    return Button(MixerCommand(name, caption, icon, work));
  }

  QWidget* MixerColumn() {
    TPalentry& mixed = ColorMixer::Mixtopf;
    const auto component = [&](const char* label, const char* name, const char* readOut, int& value) -> Items {
      auto* number = Label(readOut);
      number->setFixedWidth(26);
      auto& slider = form_.Slider(name, value, 0, 255, number).Updates();
      return {label, slider.Hint(QString(label) + " component of the color"), number};
    };
    auto* shape = Widening(
        WithHint("Recent color. Drag+Drop into the color set or into the bucket.\nPress SHIFT to move a copy only",
                 Rows("Mixtopffeld", {ColorPlace::Mixer})));
    auto* column =
        RollOut("Mixer", {{"Mix your own color"},
                          {new ColorPanel([this] { ZeichnenFarbfelder(); })},
                          {Grid({component("Red", "se_redvalue", "p_red", mixed.Red),
                                 component("Green", "se_greenvalue", "P_green", mixed.Green),
                                 component("Blue", "se_bluevalue", "P_blue", mixed.Blue)})},
                          {shape},
                          {form_.Text("mixtopfname", mixed.Colorname).Updates().Hint("Name of color in mixer")},
                          {Note("Drag and Drop between the palettes and the mixer ")}});
    column->setFixedWidth(230);
    return column;
  }

  QWidget* CollectionColumn() {
    const auto& files = mixer_.globalColorPot.palettelist;
    const QStringList remarks = ToQStrings(files, &PaletteListEntry::info);
    const auto listed = [&, this] {
      const auto found = std::ranges::find(files, mixer_.nameGlobalColorPot, &PaletteListEntry::filename);
      return found == files.end() ? -1 : int(found - files.begin());
    };
    const auto open = [&, this](int index) {
      Attempt([&] { mixer_.OpenCollection(std::string(files[index].filename)); });
    };
    auto* colors = Named("sbColImg", Scrolling(Rows("ColoBucketBitmap", {ColorPlace::Collection})));
    colors->setFixedHeight(300);
    colors->setToolTip("Free colors (30..max 50)");
    auto& name = form_.ShownPath("l_collection",
                                 [this] { return "Color collection: " + FileNameOf(mixer_.nameGlobalColorPot); });
    auto* column = RollOut(
        "Color  collection",
        {{form_.Choice("cb_colorCollections", remarks, {listed, open}).Updates()},
         {WithRole("note", name)},
         {colors},
         {Action("bt_SelectBucket", "Select other collection...", "folder2-open", &ColorMixer::ChooseCollection)}});
    column->setFixedWidth(260);
    return Named("rv_bucket", column);
  }

  void ShowMenu(QPoint position) {
    const int selected = ColorMixer::SelectedColor;
    const std::string name = Literally(mixer_.Selected()->Colorname.c_str()).toStdString();
    std::vector<QAction*> commands{
        MixerCommand("mn_ClearColor", "Clear color \"" + name + "\"", nullptr, &ColorMixer::ClearColor)};
    if (selected >= 0) {
      const std::string set = IntText(selected / ColorMixer::SetSize + 1);
      commands.push_back(
          MixerCommand("mn_ClearLegend", "Clear whole color set#" + set, nullptr, &ColorMixer::ClearSet));
    } else {
      commands.push_back(nullptr);
      for (const int set : {0, 1})
        commands.push_back(MixerCommand("mnMovetoSet", "Move next 10 colors to set#" + IntText(set + 1), nullptr,
                                        [set](ColorMixer& mixer) { mixer.MoveToSet(set); }));
    }
    const auto end = mixer_.GradientEnd();
    const std::string range = end ? " from color#" + IntText(selected) + " to #" + IntText(*end) : "";
    commands.insert(commands.end(), {nullptr, MixerCommand("mn_generateGradient", "Generate gradient" + range, nullptr,
                                                           &ColorMixer::GenerateGradient)});
    commands.back()->setEnabled(end.has_value());
    delete menu_;
    menu_ = Named("popup_legends", Menu(this, commands));
    menu_->popup(position);
  }

  void ZeichnenFarbfelder() {
    setWindowTitle(QString::fromStdString("ColorMixer: " + FileNameOf(PathFromText(mixer_.Palette.name))));
    form_.Fill();
    for (ColorRows* rows : rows_) rows->Refresh();
    update();
  }

  ColorMixer& mixer_;
  Form form_;
  std::vector<ColorRows*> rows_;
  QMenu* menu_ = nullptr;
};

}  // namespace

void TFarbdialog::Execute(const char* TitlefirstLeg, const char* Title2ndLeg, const std::string& ColorsBaseDir,
                          TColorpalette& palette) {
  ColorMixer mixer(ColorsBaseDir, palette);
  MixerWindow(TitlefirstLeg, Title2ndLeg, mixer).Run();
}

}  // namespace quorvel
