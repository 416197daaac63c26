#pragma once

#include "databasemanager/editors/traffic/TrafficToolbox.h"
#include "databasemanager/views/FilteredEdit.h"
#include "windows/Form.h"
#include "windows/charts/Chart.h"
#include "windows/tables/SheetView.h"

namespace quorvel {

// The window of the traffic toolbox.
class TDlgTrafficEmission : public Dialog {
 public:
  // True when "OK" has replaced the source's profiles and remark.
  static bool execute(TrafficToolbox& toolbox, tSource& source);

 private:
  TDlgTrafficEmission(TrafficToolbox& toolbox, tSource& source);
  QWidget* Distribution();
  QWidget* Composition();
  QWidget* EmissionFactors();
  QWidget* EmissionProfile();
  QWidget* AdditionalData();
  QWidget* ToolButton(const char* name, const char* caption, const char* icon, std::function<void()> work);
  void Work(const std::function<void()>& work);
  void ReadControls();
  void Refresh();
  void keyPressEvent(QKeyEvent* event) override;

  TrafficToolbox& toolbox_;
  tSource& source_;
  Form form_;
  Chart *trafficChart_ = Named("chartTraffic", new Chart), *mixChart_ = Named("chartComposition", new Chart);
  SheetView* traffic_ = Named("gridTraffic", new SheetView);
  QLabel* cars_ = Label("lPC");
  NumberTable *factors_ = Named("gridFactors", new NumberTable), *profile_ = Named("gridProfile", new NumberTable);
};

}  // namespace quorvel
