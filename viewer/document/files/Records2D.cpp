// The records of the 2D layers and their legends.

#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

void TransferCells(RecordStream& stream, TBaseMaplayer& layer) {
  stream.Style(layer.Visible);
  if (!stream.Value(!stream.Reading() && layer.hasData())) return;
  stream.Cells(layer.Data);
  stream.Content(layer.MaxValue, layer.MinValue);
}

void TransferBase(RecordStream& stream, TBaseMaplayer& layer) {
  stream.Version(100);
  TransferCells(stream, layer);
}

void Transfer(RecordStream& stream, TColorpalette& palette) {
  stream.Version(100);
  stream.Style(palette.name, palette.Remark);
  palette.nrColors = stream.Table(palette.Colors, stream.Count(palette.nrColors, 8), [&](TPalentry& color) {
    stream.Within(0, 255, color.Red, color.Green, color.Blue);
    stream.Style(color.Colorname);
  });
}

void Transfer(RecordStream& stream, TClassification& classes) {
  const int held = std::clamp<int>(classes.nrOfClasses, 0, classes.DataClass.size());
  const int count = stream.Count(held, 6);
  if (stream.Reading()) classes.DataClass.resize(classes.nrOfClasses = count);
  stream.Table(classes.DataClass, count,
               [&](TDataClass& one) { stream.Style(one.Title, one.lowerBound, one.upperBound); });
  stream.Style(classes.TitleAllOtherValues, classes.NoClassID);
}

// Its record repeats that of the base instead of following it.
void Transfer(RecordStream& stream, TDatalayer& layer) {
  const int version = stream.Version(101);
  TransferCells(stream, layer);
  if (version <= 100) return;
  for (tHelperData* helper : {&layer.HelperData1, &layer.HelperData2}) {
    stream.Content(helper->Name, helper->VarName);
    stream.Cells(helper->Data);
  }
}

void Transfer(RecordStream& stream, TSpeciallayer& layer) {
  TransferBase(stream, layer);
  stream.Version(100);
  stream.Cells(layer.Mask);
}

void Transfer(RecordStream& stream, TSpeciallayerLegend& legend) {
  TransferBase(stream, legend);
  const int version = stream.Version(101);
  stream.Style(legend.showMask, legend.spec_name);
  const int count = stream.Count(legend.NrItems, 29);
  legend.NrItems = stream.Table(legend.SpecialDefinitions, count, [&](TSpecialDefinitions& item) {
    stream.Style(item.Color, item.Color3D, item.Name, item.ID, item.Visible, item.DrawingStyle, item.DrawingStyle3D,
                 item.Drawoutline, item.DrawOutline3D, item.OutlineColor, item.OutlineColor3D);
    stream.Distances(item.OutlineWidth, item.OutlineWidth3D);
    stream.Style(item.OutlineStyle, item.transparency3D);
    item.ItemType = stream.Value(int{item.ItemType}) == itGroup ? itGroup : itNormalItem;
    item.group = version > 100 ? stream.Value(item.group) : "";
  });
}

void Transfer(RecordStream& stream, TVectorlayer& layer) {
  TransferBase(stream, layer);
  stream.Version(100);
  if (stream.Value(!stream.Reading() && layer.hasData())) stream.Cells(layer.Data2);
}

void Transfer(RecordStream& stream, TVectorlayerLegend& legend) {
  TransferBase(stream, legend);
  stream.Version(100);
  stream.Style(legend.useRandomVectors);
  stream.Distances(legend.NrArrows);
  stream.Within(0, MaxRandomVectors, legend.NrRandomVectors);
  stream.Style(legend.scaling, legend.Color, legend.PlotZero, legend.FillVectorHeads, legend.UseDatacolors);
}

void Transfer(RecordStream& stream, TParticlelayer& layer) {
  stream.Version(100);
  stream.Style(layer.ParticleInlet, layer.ParticleInletspecialID);
  stream.Within(1, TParticlelayer::MaxParticles, layer.NrParticles);
  stream.Style(layer.Particle_Dt, layer.ParticleAnimationMode, layer.ParticleNoZeroField, layer.ParticleReplaceFinished,
               layer.ShowTrajectory, layer.ParticleInited);
  stream.Within(0, MaxParticleSteps / layer.ParticlesInUse(), layer.ParticleAnimationLoops);
  stream.Style(layer.particlesize, layer.particleRandomRange, layer.particlecolor, layer.useDatalayercolor);
}

void Transfer(RecordStream& stream, TWMFlayer& layer) {
  stream.Version(100);
  stream.Style(layer.WMFpresent);
  if (layer.WMFpresent) stream.Style(layer.WMFName);
  stream.Distances(layer.wmf_top, layer.wmf_bottom, layer.wmf_left, layer.wmf_right, layer.wmf_orgx, layer.wmf_orgy);
  stream.Style(layer.DrawWMFFirst);
}

void Transfer(RecordStream& stream, TContourLayer& layer) {
  TContourlineSettings& lines = layer.contourlines;
  TLabelsSettings& labels = layer.labels;
  TransferBase(stream, layer);
  stream.Version(100);
  stream.Style(lines.color, lines.colorZero, lines.colorNegative);
  stream.Distances(lines.width, lines.widthZero, lines.widthNegative);
  stream.Style(lines.style, lines.styleZero, lines.styleNegative);
  stream.Style(labels.show, labels.labelfreq, labels.nrdigits, labels.restrict, labels.negativeItalic,
               labels.InIsolineColor, layer.useDatacolor, layer.IgnoreSpecials, layer.IgnoreIDvalue);
}

void Transfer(RecordStream& stream, TContourLayerLegend& legend) {
  TransferBase(stream, legend);
  stream.Version(100);
  stream.Style(legend.DisplayMinValue, legend.DisplayMaxValue, legend.LineInterval);
}

void Transfer(RecordStream& stream, TSymbollayerLegend& legend) {
  TransferBase(stream, legend);
  stream.Version(100);
  stream.Style(legend.normalizevalue, legend.Symbolcolor);
  stream.Numbers(legend.drawoptionexceeing);
  stream.Style(legend.scalesymbol);
  stream.Distances(legend.numbersymbols);
}

}  // namespace

void TransferBase(RecordStream& stream, TBaseLayerLegend& legend) {
  stream.Version(100);
  stream.Style(legend.Visible, legend.Selected);
  stream.Content(legend.Title, legend.NoDataID, legend.DataMaxvalue, legend.DataMinvalue, legend.nameDataUnit);
  stream.Distances(legend.Position.x1, legend.Position.y1, legend.Position.x2, legend.Position.y2);
}

void Transfer(RecordStream& stream, TDatalayerLegend& legend) {
  TransferBase(stream, legend);
  stream.Version(100);
  Transfer(stream, *legend.ColorPalette);
  stream.Style(legend.firstvalueLegend, legend.Stepsize);
  stream.Within(0, TColorpalette::MaxColors, legend.firstcolor);
  stream.Style(legend.invertLegendColors, legend.numbercolors, legend.autoscale, legend.Shownodatafield,
               legend.ignorespecials, legend.nrdigits, legend.multicolor, legend.SkipNodataID, legend.ShowMinMaxData,
               legend.ShowNotClassifiedData);
  stream.Distances(legend.NoDataSpace, legend.MinMaxSpace);
  stream.Style(legend.classifieddata);
  if (legend.classifieddata) Transfer(stream, legend.Classification);
}

void Transfer2DLayers(RecordStream& stream, TMap2D& map) {
  Transfer(stream, map.Datalayer);
  Transfer(stream, map.Datalayer.Legend);
  Transfer(stream, map.Speciallayer);
  Transfer(stream, map.Speciallayer.legend);
  Transfer(stream, map.Vectorlayer);
  Transfer(stream, map.Vectorlayer.Legend);
  Transfer(stream, map.Particlelayer);
  TWMFlayer ofStyle(map.Maplayout);  // the overlay shows the map's own place
  Transfer(stream, stream.StyleOnly() ? ofStyle : map.WMFlayer);
  Transfer(stream, map.Contourlayer);
  Transfer(stream, map.Contourlayer.legend);
  TransferBase(stream, map.Symbollayer);
  Transfer(stream, map.Symbollayer.legend);
}

}  // namespace quorvel
