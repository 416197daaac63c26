#pragma once

#include <optional>
#include <string>

#include "databasemanager/views/FilteredEdit.h"
#include "windows/Dialog.h"

namespace quorvel {

// The editor of one value: a field, a picture or a table of numbers, by the data type.
class TEditPropertyDialog : public Dialog {
 public:
  // The new value; nothing after "Cancel".
  static std::optional<tPropertyValue> Execute(const tQuorPropertyDescriptor& descriptor, const tPropertyValue& value,
                                               bool readOnly);

 private:
  explicit TEditPropertyDialog(PropertyEdit& edit);
  QWidget* ValuePage();
  QWidget* PicturePage();
  QWidget* CollectionPage();
  void LoadPicture();
  bool Confirm();
  void Refresh();

  PropertyEdit& edit_;
  FilteredEdit* MaskEdit1 = nullptr;
  QLabel* picture_ = nullptr;
  NumberTable* VLE = nullptr;
  QWidget* firstFocus_ = nullptr;
};

}  // namespace quorvel
