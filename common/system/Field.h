#pragma once

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "common/system/FieldMemory.h"

namespace quorvel {

// A field over the model grid, indexed (i, j, k) from 0. One block of memory with k fastest, so that
// a column is contiguous and starts on a cache line.
template <class T>
class Field3 {
  static_assert(std::is_trivially_copyable_v<T>);

 public:
  Field3() = default;
  Field3(int ni, int nj, int nk) { Resize(ni, nj, nk); }

  // A field that was moved away is empty and can be sized again.
  Field3(Field3&& from) noexcept { *this = std::move(from); }
  Field3& operator=(Field3&& from) noexcept {
    ni_ = std::exchange(from.ni_, 0), nj_ = std::exchange(from.nj_, 0), nk_ = std::exchange(from.nk_, 0);
    columnLength_ = from.columnLength_;
    data_ = std::move(from.data_);
    return *this;
  }

  // Keeps the values of the cells that both sizes have; new cells hold T{}.
  void Resize(int ni, int nj, int nk) {
    if (ni == ni_ && nj == nj_ && nk == nk_) return;
    const Field3 old = std::move(*this);
    constexpr int perLine = static_cast<int>(std::max<std::size_t>(1, 64 / sizeof(T)));
    columnLength_ = (nk + perLine - 1) / perLine * perLine;
    const std::size_t count = static_cast<std::size_t>(ni) * nj * columnLength_;
    data_.reset(static_cast<T*>(AllocateFieldMemory(count * sizeof(T))));
    ni_ = ni, nj_ = nj, nk_ = nk;
    if (!StartsAsZeros()) std::uninitialized_fill_n(data_.get(), count, T{});
    for (int i = 0; i < std::min(ni, old.ni_); ++i)
      for (int j = 0; j < std::min(nj, old.nj_); ++j)
        std::copy_n(old.Column(i, j), std::min(nk, old.nk_), Column(i, j));
  }

  bool IsSized() const { return data_ != nullptr; }  // fields of a sub-model that the run does not use are not

  void Fill(T value) { std::fill_n(data_.get(), static_cast<std::size_t>(ni_) * nj_ * columnLength_, value); }

  int SizeI() const { return ni_; }
  int SizeJ() const { return nj_; }
  int SizeK() const { return nk_; }

  T& operator()(int i, int j, int k) { return Column(i, j)[Checked(k)]; }
  const T& operator()(int i, int j, int k) const { return Column(i, j)[Checked(k)]; }

  // The column (i, j): its levels lie side by side.
  T* Column(int i, int j) { return data_.get() + Offset(i, j); }
  const T* Column(int i, int j) const { return data_.get() + Offset(i, j); }

 private:
  std::size_t Offset(int i, int j) const {
    assert(i >= 0 && i < ni_ && j >= 0 && j < nj_);
    return (static_cast<std::size_t>(i) * nj_ + j) * columnLength_;
  }
  int Checked(int k) const {
    assert(k >= 0 && k < nk_);
    return k;
  }

  // Whether T{} is what fresh memory holds already.
  static bool StartsAsZeros() {
    static const T start{};
    const auto* bytes = reinterpret_cast<const unsigned char*>(&start);
    return std::all_of(bytes, bytes + sizeof(T), [](unsigned char byte) { return byte == 0; });
  }

  struct Free {
    void operator()(T* block) const { FreeFieldMemory(block); }
  };
  int ni_ = 0, nj_ = 0, nk_ = 0;
  int columnLength_ = 0;
  std::unique_ptr<T[], Free> data_;
};

// A value for each column of the model grid, indexed (i, j) from 0.
template <class T>
class Field2 {
  static_assert(!std::is_same_v<T, bool>);  // flags are std::uint8_t

 public:
  Field2() = default;
  Field2(int ni, int nj) { Resize(ni, nj); }

  Field2(const Field2&) = default;
  Field2& operator=(const Field2&) = default;
  Field2(Field2&& from) noexcept { *this = std::move(from); }
  Field2& operator=(Field2&& from) noexcept {
    ni_ = std::exchange(from.ni_, 0), nj_ = std::exchange(from.nj_, 0);
    data_ = std::move(from.data_);
    return *this;
  }

  // Keeps the values of the columns that both sizes have; new columns hold T{}.
  void Resize(int ni, int nj) {
    if (ni == ni_ && nj == nj_) return;
    const Field2 old = std::move(*this);
    ni_ = ni, nj_ = nj;
    data_.assign(static_cast<std::size_t>(ni) * nj, T{});
    for (int i = 0; i < std::min(ni, old.ni_); ++i)
      for (int j = 0; j < std::min(nj, old.nj_); ++j) (*this)(i, j) = old(i, j);
  }

  void Fill(T value) { std::fill(data_.begin(), data_.end(), value); }

  int SizeI() const { return ni_; }
  int SizeJ() const { return nj_; }

  T& operator()(int i, int j) { return data_[Offset(i, j)]; }
  const T& operator()(int i, int j) const { return data_[Offset(i, j)]; }

 private:
  std::size_t Offset(int i, int j) const {
    assert(i >= 0 && i < ni_ && j >= 0 && j < nj_);
    return static_cast<std::size_t>(i) * nj_ + j;
  }

  int ni_ = 0, nj_ = 0;
  std::vector<T> data_;
};

}  // namespace quorvel
