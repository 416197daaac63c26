#pragma once

#include <algorithm>
#include <array>
#include <cassert>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "common/database/DataID.h"
#include "common/database/PlantRecords.h"
#include "common/database/Properties.h"
#include "common/keyedfile/DataXStorage.h"
#include "common/text/Strings.h"

namespace quorvel {

// Reads the tags of one item in an open database file. What the file leaves out takes the default from the kind's
// table of properties.
class tItemReader {
 public:
  tItemReader(const TDataXStorage& file, int occurrence, const tQuorPropertyDescriptions& properties)
      : file_(file), occurrence_(occurrence), properties_(properties) {}

  void Read(std::string_view tag, std::string& text) const;  // cut to the length that the property may have
  void Read(std::string_view tag, int& value) const;
  void Read(std::string_view tag, float& value) const;
  void Read(std::string_view tag, bool& flag) const;  // true for 1 alone

  void Read(std::string_view tag, tLeafGeometry& geometry) const;

  // Lists: surplus values are dropped, missing ones filled from the default list.
  template <std::size_t N>
  void Read(std::string_view tag, std::array<float, N>& values) const {
    const std::vector<float> list = file_.GetTagValueAsFloatCollection(occurrence_, tag, Property(tag).sDefault);
    assert(list.size() == N);
    std::copy_n(list.begin(), N, values.begin());
  }
  // Identifiers, each filled to its full length.
  template <std::size_t N>
  void Read(std::string_view tag, std::array<tQuorDataID, N>& identifiers) const {
    std::vector<std::string> list = Texts(tag);
    list.resize(N);
    for (std::size_t n = 0; n < N; ++n) identifiers[n] = FullDataID(Trim(list[n]));
  }

  // Leaf area density or the like, for as many cells as the array has.
  void Read(std::string_view tag, TArray3DFloat& array) const;

 private:
  const tQuorPropertyDescriptor& Property(std::string_view tag) const;
  std::vector<std::string> Texts(std::string_view tag) const;

  const TDataXStorage& file_;
  int occurrence_;
  const tQuorPropertyDescriptions& properties_;
};

}  // namespace quorvel
