#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <type_traits>
#include <vector>

#include "common/keyedfile/DataXStorage.h"

namespace quorvel {

// The two ways through the table of an element's keys (SectionFields.h): both take a key, the value that it fills and
// what a missing key stands for.

// Reads the selected element of a file.
class FieldReader {
 public:
  explicit FieldReader(const TDataXStorage& file, int version = 2) : file_(file), version_(version) {}

  void operator()(const char* key, int& value, int missing) const { value = file_.GetTagValueAsInt(0, key, missing); }
  void operator()(const char* key, float& value, float missing) const {
    value = file_.GetTagValueAsFloat(0, key, missing);
  }
  void operator()(const char* key, double& value, float missing) const {
    value = file_.GetTagValueAsFloat(0, key, missing);
  }
  void operator()(const char* key, bool& value, bool missing) const {
    value = file_.GetTagValueAsBool(0, key, missing);
  }
  void operator()(const char* key, std::string& value, const char* missing = "") const {
    value = file_.GetTagValueAsString(0, key, missing);
  }

  // A key that some files spell in another way.
  template <class Value>
  void EitherKey(const char* key, const char* otherKey, Value& value, Value missing) const {
    (*this)(otherKey, value, missing);
    (*this)(key, value, value);
  }

  // The first values of a list; the others stay.
  template <std::size_t Size>
  void List(const char* key, std::array<float, Size>& values) const {
    const std::vector<float> list = file_.GetTagValueAsFloatCollection(0, key);
    std::copy_n(list.begin(), std::min(Size, list.size()), values.begin());
  }

  // A choice by its number from 0 to `last`; any other number leaves the value.
  template <class Choice>
  void Number(const char* key, Choice& value, Choice last, int missing) const {
    const int number = file_.GetTagValueAsInt(0, key, missing);
    if (number >= 0 && number <= static_cast<int>(last)) value = static_cast<Choice>(number);
  }

  // A choice by its exact name; any other text leaves the value.
  template <class Choice, std::size_t Size>
  void Name(const char* key, Choice& value, const std::array<const char*, Size>& names) const {
    const std::string text = file_.GetTagValueAsString(0, key, "");
    const auto name = std::find(names.begin(), names.end(), text);
    if (name == names.end()) return file_.DoubtWord(key, text, names.at(value));
    value = static_cast<Choice>(name - names.begin());
  }

  // Old files name a choice by a text that holds its name; the last of the names that it holds counts.
  template <class Choice, std::size_t Size>
  void NumberOrOldName(const char* key, Choice& value, const std::array<const char*, Size>& names,
                       const char* missing) const {
    if (version_ != 1) return Number(key, value, static_cast<Choice>(Size - 1), 0);
    const std::string text = file_.GetTagValueAsString(0, key, missing);
    for (std::size_t n = 0; n < Size; ++n)
      if (*names[n] && text.find(names[n]) != std::string::npos) value = static_cast<Choice>(n);
  }

  // A list of numbers with its length, which is there only when it is wanted.
  void CountedList(const char* countKey, int& count, const char* key, std::vector<int>& values, bool wanted) const {
    count = file_.GetTagValueAsInt(0, countKey, 0);
    if (!wanted || count <= 0) return;
    values = file_.GetTagValueAsIntCollection(0, key);
    values.resize(std::min(values.size(), static_cast<std::size_t>(count)));
    count = static_cast<int>(values.size());
  }

 private:
  const TDataXStorage& file_;
  int version_;
};

// Writes the open element of a file.
class FieldWriter {
 public:
  explicit FieldWriter(TDataXStorage& file) : file_(file) {}

  template <class Value, class Missing = int>
  void operator()(const char* key, const Value& value, const Missing& = {}) const {
    if constexpr (std::is_same_v<Value, bool>)
      file_.AddTagAsBool(key, value);
    else if constexpr (std::is_integral_v<Value>)
      file_.AddTagAsInt(key, value);
    else if constexpr (std::is_floating_point_v<Value>)
      file_.AddTagAsFloat(key, static_cast<float>(value));
    else
      file_.AddTagAsString(key, value);
  }

  template <class Value>
  void EitherKey(const char* key, const char*, Value value, Value missing) const {
    (*this)(key, value, missing);
  }
  template <std::size_t Size>
  void List(const char* key, const std::array<float, Size>& values) const {
    file_.AddTagAsFloatCollection(key, {values.begin(), values.end()});
  }
  template <class Choice>
  void Number(const char* key, Choice value, Choice, int) const {
    file_.AddTagAsInt(key, static_cast<int>(value));
  }
  template <class Choice, std::size_t Size>
  void Name(const char* key, Choice value, const std::array<const char*, Size>& names) const {
    file_.AddTagAsString(key, names.at(value));
  }
  template <class Choice, std::size_t Size>
  void NumberOrOldName(const char* key, Choice value, const std::array<const char*, Size>&, const char*) const {
    file_.AddTagAsInt(key, static_cast<int>(value));
  }
  void CountedList(const char* countKey, int count, const char* key, const std::vector<int>& values, bool) const {
    file_.AddTagAsInt(countKey, count);
    file_.AddTagAsIntCollection(key, values);
  }

 private:
  TDataXStorage& file_;
};

}  // namespace quorvel
