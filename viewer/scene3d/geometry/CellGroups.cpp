#include "viewer/scene3d/geometry/CellGroups.h"

#include <vector>

namespace quorvel {
namespace {

// Provisional labels from 1, joined into sets. Each set is named after its lowest label.
class LabelSets {
 public:
  int New() {
    parent_.push_back(parent_.size());
    return parent_.back();
  }

  // The set that now holds both; 0 is no label.
  int Join(int a, int b) {
    if (a == 0 || b == 0 || a == b) return std::max(a, b);
    a = Root(a);
    b = Root(b);
    return parent_[std::max(a, b)] = std::min(a, b);
  }

  // For each label the number of its set, without gaps.
  std::vector<int> SetNumbers() const {
    std::vector<int> numbers(parent_.size());
    int sets = 0;
    for (int label = 1; label < std::ssize(parent_); ++label)
      numbers[label] = parent_[label] == label ? ++sets : numbers[parent_[label]];
    return numbers;
  }

 private:
  int Root(int label) {
    while (parent_[label] != label) label = parent_[label] = parent_[parent_[label]];
    return label;
  }

  std::vector<int> parent_{0};
};

}  // namespace

void NumberCellGroups(Field3<int>& marks, const TViewport3D& box) {
  LabelSets sets;
  ForEachCell(box, [&](int i, int j, int k) {
    if (marks(i, j, k) == 0) return;
    int label = i > box.x1 ? marks(i - 1, j, k) : 0;
    if (j > box.y1) label = sets.Join(label, marks(i, j - 1, k));
    if (k > box.z1) label = sets.Join(label, marks(i, j, k - 1));
    marks(i, j, k) = label != 0 ? label : sets.New();
  });
  const auto numbers = sets.SetNumbers();
  ForEachCell(box, [&](int i, int j, int k) { marks(i, j, k) = numbers[marks(i, j, k)]; });
}

}  // namespace quorvel
