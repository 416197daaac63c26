#include "viewer/shell/mapcontrol/MapTree.h"

#include <algorithm>

#include "common/text/Strings.h"

namespace quorvel {
namespace {

std::vector<MapTreeNode> NodesOf2DMap(TVistrelMap& map) {
  return {{2, "Map display window", "ts_mapWindow", "crop"},
          {2, "Axis", "ts_axis", "bounding-box-circles"},
          {2, "Arrows", "ts_Arrows", "compass"},
          {2, "Graphic overlay", "ts_Metafile", nullptr, &map.WMFlayer.Visible},
          {1, "Datalayer", "ts_DatalayerIntro", "layers"},
          {2, "Datalayer Settings", "ts_datalayer", nullptr, &map.Datalayer.Visible},
          {2, "Datalayer Legend", "ts_DatalayerLegend", nullptr, &map.Datalayer.Legend.Visible},
          {1, "Speciallayer", "ts_SpeciallayerIntro", "buildings"},
          {2, "Speciallayer Settings", "ts_Settingsspecial", nullptr, &map.Speciallayer.Visible},
          {2, "Speciallayer Legend", "ts_SpeciallayerLegend", nullptr, &map.Speciallayer.legend.Visible},
          {1, "Vectors and Particles", "ts_VectorLayerIntro", "wind"},
          {2, "Vector Settings", "ts_vectorlayer", nullptr, &map.Vectorlayer.Visible},
          {2, "Particle/Trajectory Settings", "ts_particles", nullptr, &map.Particlelayer.ShowTrajectory},
          {1, "Contourlayer", "ts_ContourlayerIntro", "bullseye"},
          {2, "Contourlayer Settings", "ts_Contourlayer", nullptr, &map.Contourlayer.Visible},
          {1, "Symbollayer", "ts_symbollayerIntro", "record-circle"},
          {2, "Symbollayer Settings", "ts_Symbollayer", nullptr, &map.Symbollayer.Visible},
          {2, "Symbollayer Legend", "ts_SymbollayerLegend", nullptr, &map.Symbollayer.legend.Visible}};
}

// The special layer of a scene has no switch and no legend of its own: those of the 2D layer serve both.
std::vector<MapTreeNode> NodesOf3DMap(TVistrelMap& map) {
  return {{1, "3D Settings", "ts_general3D", "box"},
          {2, "Light&Vision", "ts_LightVision3D", "sun"},
          {2, "Image Overlay", "ts_Image3D", nullptr, &map.Texture3D.Visible},
          {1, "Datalayer3D", "Ts_datalayer3dIntro", "layers"},
          {2, "Datalayer3D Settings", "ts_datalayer3D", nullptr, &map.Datalayer3D.Visible},
          {2, "Datalayer3D Legend", "ts_DatalayerLegend3D", nullptr, &map.Datalayer3D.Legend.Visible},
          {1, "Speciallayer3D", "ts_SpeciallayerIntro", "buildings"},
          {2, "Speciallayer3D Settings", "ts_Settingsspecial", nullptr, &map.Speciallayer.Visible},
          {2, "Speciallayer3D Legend", "ts_SpeciallayerLegend", nullptr, &map.Speciallayer.legend.Visible},
          {1, "Vectorlayer3D", "ts_vectorlayer3dIntro", "wind"},
          {2, "Vector3D Settings", nullptr, "arrow-up-right"},
          {2, "Particle/Trajectory3D Settings", "ts_particle3d", "stars"},
          {2, "TubularBells3D Settings", "ts_TubeLayer3D", nullptr, &map.TubeLayer3D.Visible},
          {1, "IsoSurfacelayer3D", "ts_isosurface3DIntro", "cloud"},
          {2, "IsoSurface3D Settings", "ts_isosurf3D", nullptr, &map.IsoSurfaceLayer3D.Visible},
          {1, "Facadelayer3D", "ts_Facadelayer3DIntro", "bricks"},
          {2, "Facadelayer3D Settings", "ts_Facadelayer3D", nullptr, &map.FacadeLayer3D.Visible},
          {2, "Facadelayer3D Legend", "ts_facadelayer3DLegend", nullptr, &map.FacadeLayer3D.Legend.Visible}};
}

}  // namespace

std::vector<MapTreeNode> MapTreeNodes(TVistrelMap& map) {
  std::vector<MapTreeNode> nodes{{0, map.is3DMode ? "VISTREL Map (3D)" : "VISTREL Map (2D)", "ts_welcome", "map"},
                                 {1, "Map Description", "ts_MapDescription", "card-text"},
                                 {1, "General settings", "ts_generalSettings", "sliders"},
                                 {2, "Text and Labels", "ts_TextAndLabels", "fonts"}};
  const auto layers = map.is3DMode ? NodesOf3DMap(map) : NodesOf2DMap(map);
  nodes.insert(nodes.end(), layers.begin(), layers.end());
  return nodes;
}

std::string HiddenLayersHint(TVistrelMap& map) {
  std::string captions;
  const auto nodes = MapTreeNodes(map);
  const auto mention = [&](const auto& layer, std::initializer_list<LayerCode> cells) {
    const auto node = std::ranges::find(nodes, &layer.Visible, &MapTreeNode::visible);
    const auto isFilled = [&](LayerCode code) { return map.IsFilled(code); };
    if (node == nodes.end() || layer.Visible || std::ranges::none_of(cells, isFilled)) return;
    captions += (captions.empty() ? "\"" : ", \"") + std::string(node->caption) + "\"";
  };
  mention(map.Datalayer, {lcData});
  mention(map.Vectorlayer, {lcVectorX, lcVectorY});
  mention(map.Contourlayer, {lcContour});
  mention(map.Symbollayer, {lcSymbol});
  mention(map.Datalayer3D, {lcData3D});
  mention(map.IsoSurfaceLayer3D, {lcIsoSurface});
  mention(map.FacadeLayer3D, {lcFacade});
  std::string hint;
  if (!captions.empty()) hint = "The map holds more data than it shows: tick " + captions + " in the MapControl. ";
  const TDatalayer3DSettings& volume = map.Datalayer3D.Settings;
  if (map.is3DMode && !volume.SelectByLocation && !volume.SelectbyValue && map.IsFilled(lcData3D))
    hint += "\"Filter by location\" on the page \"Datalayer3D Settings\" shows a part of its block, such as one level.";
  return std::string(Trim(hint));
}

}  // namespace quorvel
