#pragma once

#include <optional>
#include <vector>

#include "viewer/results/filemap/DatafilemapGraphics.h"
#include "viewer/results/navigator/DataNavigator.h"
#include "windows/Form.h"

namespace quorvel {

// The window of the data navigator, for a dock of the main window.
class TDataassistent : public QWidget {
 public:
  explicit TDataassistent(DataNavigator& navigator = Navigator());
  ~TDataassistent() override;

  QSize sizeHint() const override;

 private:
  struct VariableBox {
    QComboBox* box;
    const std::vector<std::string>& entries;
  };

  QWidget* PageButtons();
  QWidget* FilesPage();
  QWidget* VariablesPage();
  QWidget* CutPage();
  QWidget* RunPage(bool is3D);
  QWidget* OptionsPage();
  Form::Field& VariableChoice(const char* name, int& variable, const std::vector<std::string>& entries);
  QWidget* ShownIf(std::function<bool()> condition, Item item);
  QWidget* Titled(std::function<std::string()> title, QWidget* rollOut);

  void Refresh();
  void UpdateButtons();
  void FillVariableBoxes();
  void ShowProgress(const std::string& text, std::optional<int> percent);
  void ShowHelp() const;

  DataNavigator& navigator_;
  Form form_;
  std::vector<std::function<void()>> refreshSteps_;  // for what is no field of the form
  std::vector<VariableBox> variableBoxes_;
  std::vector<QAction*> pageButtons_;  // in the order of NavigatorPage
  TDatafilemapGraphics* fileMap_;
  QSpinBox* se_cut = nullptr;
  QWidget* cutTypes_ = nullptr;
  QLabel* l_message;
  QProgressBar* pbDataAssi;
};

}  // namespace quorvel
