#include "viewer/shell/mapcontrol/Samples.h"

#include "windows/Theme.h"

namespace quorvel {
namespace {

// In the order of FillStyle and LineStyle.
constexpr std::array Brushes{Qt::SolidPattern, Qt::HorPattern,   Qt::VerPattern,       Qt::FDiagPattern,
                             Qt::BDiagPattern, Qt::CrossPattern, Qt::DiagCrossPattern, Qt::NoBrush};
constexpr std::array Pens{Qt::SolidLine, Qt::DashLine, Qt::DotLine, Qt::DashDotLine, Qt::DashDotDotLine, Qt::NoPen};

constexpr QSize StyleSize(40, 14);
constexpr QRect Swatch(0, 0, 20, 13);

Form::Field& StyleChoice(Form& form, const char* name, const QStringList& entries, int& style) {
  Form::Field& field = form.Choice(name, entries, style);
  field.As<QComboBox>()->setIconSize(StyleSize);
  return field;
}

void ShowStyles(const Form::Field& choice, const std::function<void(QPainter&, int style)>& draw) {
  auto* box = choice.As<QComboBox>();
  for (int style = 0; style < box->count(); ++style)
    box->setItemIcon(style, Untinted(Sample(StyleSize, [&](QPainter& painter) {
                       painter.fillRect(QRect({}, StyleSize), Qt::white);
                       draw(painter, style);
                     })));
}

void DrawSwatch(QPainter& painter, const QPen& outline, const QBrush& fill) {
  painter.fillRect(Swatch, Qt::white);
  painter.setPen(outline);
  painter.setBrush(fill);
  painter.drawRect(Swatch);
}

}  // namespace

QPixmap Sample(QSize size, const std::function<void(QPainter&)>& draw) {
  QPixmap picture(size * qApp->devicePixelRatio());
  picture.setDevicePixelRatio(qApp->devicePixelRatio());
  picture.fill(Qt::transparent);
  QPainter painter(&picture);
  draw(painter);
  return picture;
}

QPixmap CanvasSample(QSize size, const std::function<void(Canvas&)>& draw) {
  QImage picture(size, QImage::Format_RGB32);
  {
    QPainter painter(&picture);
    Canvas canvas(painter);
    draw(canvas);
  }
  return QPixmap::fromImage(picture);
}

QPixmap SpecialSample(const TSpecialDefinitions& item) {
  return Sample({46, 14}, [&](QPainter& painter) {
    const QPen outline(ToQColor(item.OutlineColor), 1, Pens[int(LineStyleAt(item.OutlineStyle))]);
    DrawSwatch(painter, item.Drawoutline ? outline : QPen(ToQColor(item.Color)),
               {ToQColor(item.Color), Brushes[int(FillStyleAt(item.DrawingStyle))]});
    painter.translate(25, 0);
    DrawSwatch(painter, ToQColor(item.DrawOutline3D ? item.OutlineColor3D : item.Color3D), ToQColor(item.Color3D));
  });
}

QPixmap SurfaceSample(TColor color, bool mesh) {
  return Sample({21, 14}, [=](QPainter& painter) {
    DrawSwatch(painter, ToQColor(color), mesh ? QBrush() : QBrush(ToQColor(color)));
  });
}

Form::Field& LineStyleChoice(Form& form, const char* name, int& style) {
  return StyleChoice(form, name, {"solid", "dash", "dot", "dash-dot", "dash-dot-dot", "empty"}, style);
}

Form::Field& FillStyleChoice(Form& form, const char* name, int& style) {
  return StyleChoice(
      form, name, {"solid", "horizontal", "vertical", "falling", "rising", "cross", "diagonal cross", "empty"}, style);
}

void ShowLineStyles(const Form::Field& choice, TColor color) {
  ShowStyles(choice, [=](QPainter& painter, int style) {
    painter.setPen(QPen(ToQColor(color), 1, Pens[style]));
    painter.drawLine(2, StyleSize.height() / 2, StyleSize.width() - 2, StyleSize.height() / 2);
  });
}

void ShowFillStyles(const Form::Field& choice, TColor color) {
  ShowStyles(choice, [=](QPainter& painter, int style) {
    painter.fillRect(QRect({}, StyleSize).adjusted(1, 1, -1, -1), QBrush(ToQColor(color), Brushes[style]));
  });
}

}  // namespace quorvel
