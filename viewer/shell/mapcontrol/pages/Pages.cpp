#include "viewer/shell/mapcontrol/pages/Pages.h"

#include "common/text/Numbers.h"
#include "viewer/shell/mapcontrol/CellRange.h"

namespace quorvel {

namespace {

// The wheel scrolls a page. It changes a value only in the control that has the focus, not in those that pass by.
class WheelGuard : public QObject {
 public:
  explicit WheelGuard(QWidget* page) : QObject(page) {
    for (QWidget* control : page->findChildren<QWidget*>()) {
      if (!control->inherits("QComboBox") && !control->inherits("QSlider") && !control->inherits("QSpinBox")) continue;
      control->setFocusPolicy(Qt::StrongFocus);
      control->installEventFilter(this);
    }
  }

 private:
  bool eventFilter(QObject* control, QEvent* event) override {
    if (event->type() != QEvent::Wheel || static_cast<QWidget*>(control)->hasFocus()) return false;
    event->ignore();
    return true;
  }
};

}  // namespace

QWidget* SettingsPage(const char* name, const char* heading, const Items& rollOuts) {
  Items content{WithRole("heading", heading)};
  content.insert(content.end(), rollOuts.begin(), rollOuts.end());
  QWidget* page = Named(name, Page(content));
  new WheelGuard(page);
  return page;
}

QWidget* Disabled(Item item, const char* why) {
  item.widget->setEnabled(false);
  return WithHint(why, item);
}

QWidget* Scale(Item slider, const Items& marks) {
  Items line;
  for (const Item& mark : marks) {
    if (!line.empty()) line.push_back(Spring());
    line.push_back(WithRole("note", mark));
  }
  return Column({slider, Row(line)});
}

void ShowRange(TDatalayer3D& layer, QLineEdit* low, QLineEdit* high) {
  layer.FindMinMax();
  low->setText(FixedText(layer.minvalue, 2).c_str());
  high->setText(FixedText(layer.maxvalue, 2).c_str());
}

Setting<int> Scaled(float& value, double factor) {
  return {[&value, factor] { return RoundToPage(value * factor); },
          [&value, factor](int shown) { value = shown / factor; }};
}

Setting<int> Shifted(int& value, int offset) {
  return {[&value, offset] { return value + offset; }, [&value, offset](int shown) { value = shown - offset; }};
}

Setting<double> Rounded(int& value) {
  return {[&value] { return value; }, [&value](double typed) { value = RoundToPage(typed); }};
}

Setting<int> FirstOfTwo(bool& value) {
  return {[&value] { return value ? 0 : 1; }, [&value](int position) { value = position == 0; }};
}

std::pair<Form::Field&, Form::Field&> ColorSource(Form& form, const std::vector<Caption>& choices, bool& fromData,
                                                  const char* buttonName, TColor& color) {
  auto& source = form.Radios("", choices, fromData);
  return {source, form.Colour(buttonName, color).EnabledIf([&source] { return source.Content().toInt() == 0; })};
}

std::vector<Items> ViewportEdits(MapEditor& editor, const BoxNames& names, TViewport3D& box) {
  SettingsForm& form = editor.Settings3D;
  const TVistrelMap& map = editor.Map;
  std::vector<Items> lines;
  for (int axis = 0; const char* label : {"x", "y", "z"}) {
    const CellRange range(box, {}, axis);
    lines.push_back({label, form.Real(names[2 * axis], Rounded(range.lower), 0),
                     form.Real(names[2 * axis + 1], Rounded(range.upper), 0)});
    form.BeforeFill.push_back([&, axis] {
      if (map.is3DMode) CellRange(box, map.Maplayout3D.WholeGrid(), axis).Correct();
    });
    ++axis;
  }
  return lines;
}

}  // namespace quorvel
