#include "databasemanager/editors/LayerDialog.h"
#include "databasemanager/editors/SectionDrawings.h"

namespace quorvel {

namespace {

constexpr NumberField LeafAngles{"LeafAngleDistribution", -1, "Error: Leaf Angle Distribution must be between 0 and 1.",
                                 "1"};
constexpr NumberField Emissivity{"subEmissivity", -1, "Error: Substrate Emissivity must be between 0 and 1.", "0.5"};
constexpr NumberField Albedo{"subAlbedo", -1, "Error: Substrate Albedo must be between 0 and 1.", "0.5"};
constexpr NumberField Water{"subWaterCoeff", -1, "Error: Substrate Water Availability must be between 0 and 1.", "0.5"};

QWidget* NoSubstrateNote() {
  QLabel* note =
      Label("noSubstrate",
            "To create a Substrate between\nthe Plant and the Wall/Roof\nplease check\n\"Greening has Substrate\"");
  note->setAlignment(Qt::AlignCenter);
  return WithRole("note", note);
}

}  // namespace

TEditGreeningDialog::TEditGreeningDialog(TQvDatabase& database, LayerSession& session)
    : LayerDialog("TEditGreeningDialog", database, session) {
  auto* hasSubstrate = Named("cbHasSubstrate", new QCheckBox("Greening has Substrate"));
  hasSubstrate->setChecked(static_cast<const tGreening&>(session.Item).DataRec().hasSubstrate);
  hasSubstrate->setEnabled(!session.ReadOnly);

  QWidget* plants = PlantPart(hasSubstrate);
  auto* substrate = Named("substrate", new QStackedWidget);
  substrate->addWidget(NoSubstrateNote());
  substrate->addWidget(SubstratePart());
  QWidget *leafValues = GreeningProperties(), *substrateValues = SubstrateProperties();
  QSizePolicy keepsItsRoom = substrateValues->sizePolicy();
  keepsItsRoom.setRetainSizeWhenHidden(true);
  substrateValues->setSizePolicy(keepsItsRoom);
  QWidget* content = Grid({{plants, substrate}, {leafValues, substrateValues}});
  auto* grid = static_cast<QGridLayout*>(content->layout());
  grid->setRowStretch(0, 1);
  grid->setHorizontalSpacing(3 * grid->horizontalSpacing());
  SetLayerContent(content, {1160, 640});

  const auto showSubstrate = [=](bool has) {
    substrate->setCurrentIndex(has);
    substrateValues->setVisible(has);
  };
  showSubstrate(hasSubstrate->isChecked());
  connect(hasSubstrate, &QCheckBox::toggled, [this, showSubstrate](bool has) {
    session_.SetHasSubstrate(has);
    showSubstrate(has);
  });
}

QWidget* TEditGreeningDialog::PlantPart(QCheckBox* hasSubstrate) {
  auto& greening = static_cast<tGreening&>(session_.Item);
  QWidget* source = Source("treePlants", "Available Plants", qvPlants, "Drag Plants onto Greening");
  auto* panel = new LayerPanel(
      "QvFacadePlantPanel1", {150, 300},
      [&greening](PanelSize size, int, int) { return DrawFacadePlant(size, greening); }, qvPlants,
      [this](int, tQuorDataItem& plant) { session_.DropPlant(plant); });
  QWidget* thickness = Row({Field("edPlantThickness", {"SimplePlantThickness"}), "m"});
  return Row({Stack({source, hasSubstrate}), Stack({WithRole("strong", "Plant Thickness"), thickness, panel})});
}

QWidget* TEditGreeningDialog::SubstratePart() {
  const auto& greening = static_cast<const tGreening&>(session_.Item);
  QWidget* panel = LayersPanel("QvGreeningPanel1", {330, 300},
                               [&greening](PanelSize size, int, int) { return DrawSubstrate(size, greening); });
  return Row({Stack({WithRole("strong", "Substrate Thickness"), ThicknessFields(), panel}),
              Source("treeSoils", "Available Substrates", qvSoils, "Drag Soils onto the Substrate")});
}

QWidget* TEditGreeningDialog::GreeningProperties() {
  return Group(
      "Greening Properties",
      {{"LAI [m2/m2]",
        WithHint("Leaf Area Index: One-sided Leaf Area per Facade / Roof area", Field("edLAI", {"LAI"}))},
       {"Leaf Angle Distribution [0..1]", WithHint("Orientation of Leaves relative to Facade. Dimensionless number "
                                                   "between 0 and 1. 0: parallel to the Facade 1: perpendicular",
                                                   Field("edLeafAngleDistribution", LeafAngles))}});
}

// Without a substrate these fields are out of reach, and so are never checked.
QWidget* TEditGreeningDialog::SubstrateProperties() {
  return Group(
      "Substrate Properties",
      {{"Emissivity of Substrate [0..1]", WithHint("Emissivity of Substrate", Field("edSubEmissivity", Emissivity))},
       {"Albedo of Substrate [0..1]", WithHint("Albedo of Substrate", Field("edSubAlbedo", Albedo))},
       {"Water Coeffcient of Substrate for Plant [0..1]",
        WithHint("Water Coeffcient of Substrate for Plant", Field("edSubWaterCoeff", Water))},
       {"Air Gap between Substrate and Wall [m]",
        WithHint("Define Thickness of Air Gap between Substrate and Wall", Field("edAirGap", {"AirGap"}))}});
}

}  // namespace quorvel
