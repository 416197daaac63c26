#pragma once

#include <QtWidgets>
#include <functional>

#include "common/legend/SpecialDefinitions.h"
#include "viewer/map2d/page/Canvas.h"
#include "windows/Form.h"

namespace quorvel {

// Small pictures of colours and styles, for lists and choices.

QPixmap Sample(QSize size, const std::function<void(QPainter&)>& draw);
QPixmap CanvasSample(QSize size, const std::function<void(Canvas&)>& draw);

QPixmap SpecialSample(const TSpecialDefinitions& item);  // as it looks in 2D and in 3D maps
QPixmap SurfaceSample(TColor color, bool mesh);

// A choice among the line or fill styles. Their samples take the colour that ShowLineStyles or ShowFillStyles
// gives them.
Form::Field& LineStyleChoice(Form& form, const char* name, int& style);
Form::Field& FillStyleChoice(Form& form, const char* name, int& style);
void ShowLineStyles(const Form::Field& choice, TColor color);
void ShowFillStyles(const Form::Field& choice, TColor color);

}  // namespace quorvel
