#pragma once

#include <QtWidgets>
#include <functional>

namespace quorvel {

// The entries of a legend, each with a mark, a sample and a text.
class CheckList : public QListWidget {
 public:
  struct Line {
    std::string text;
    bool checked = false;
    QPixmap sample = {};
    bool heading = false;
  };

  CheckList(const char* name, int height);
  void Show(const std::vector<Line>& lines);  // selection and scroll position stay
  int Selected() const { return selectedItems().empty() ? -1 : currentRow(); }

  std::function<void(int line, bool checked)> OnCheck;  // without it the marks are only shown
  std::function<void(int line)> OnDoubleClick = [](int) {};

 private:
  bool showing_ = false;
};

}  // namespace quorvel
