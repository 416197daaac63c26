#include "viewer/base/ValueStream.h"

#include <QString>
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

#include "common/text/Encoding.h"

namespace quorvel {
namespace {

static_assert(std::endian::native == std::endian::little);

enum Tag : char {
  Int8 = 2,
  Int16 = 3,
  Int32 = 4,
  Float80 = 5,
  ShortString = 6,
  False = 8,
  True = 9,
  LongString = 12,
  WideString = 18,
  Utf8String = 20,
  Float64 = 21
};

// Unlike a double it holds the 1 before the point, as its mantissa's highest bit.
struct [[gnu::packed]] Extended {
  std::uint64_t mantissa;
  std::uint16_t signAndExponent;
};
constexpr int ExtendedBias = 16383, ExtendedLast = 0x7FFF;
constexpr int DoubleBias = 1023, DoubleLast = 0x7FF;
constexpr std::uint64_t LeadingBit = 1ULL << 63;

Extended ToExtended(double value) {
  const auto bits = std::bit_cast<std::uint64_t>(value);
  const std::uint64_t fraction = bits << 12 >> 1;
  const int exponent = bits >> 52 & DoubleLast;
  const auto make = [&](std::uint64_t mantissa, int biased) {
    return Extended{mantissa, static_cast<std::uint16_t>((bits >> 48 & 0x8000) | biased)};
  };
  if (exponent == DoubleLast) return make(LeadingBit | fraction, ExtendedLast);
  if (exponent > 0) return make(LeadingBit | fraction, exponent - DoubleBias + ExtendedBias);
  if (fraction == 0) return make(0, 0);
  const int shift = std::countl_zero(fraction);
  return make(fraction << shift, 1 - shift - DoubleBias + ExtendedBias);
}

double FromExtended(Extended number) {
  const std::uint64_t mantissa = number.mantissa, sign = std::uint64_t{number.signAndExponent} >> 15 << 63;
  const int biased = number.signAndExponent & ExtendedLast, exponent = biased - ExtendedBias;
  const bool wasDouble = (mantissa & (LeadingBit | 0x7FF)) == LeadingBit && std::abs(exponent) < DoubleBias;
  if (wasDouble) return std::bit_cast<double>(sign | std::uint64_t(exponent + DoubleBias) << 52 | mantissa << 1 >> 12);

  double magnitude = 0;
  if (biased == ExtendedLast)
    magnitude = mantissa << 1 ? std::numeric_limits<double>::quiet_NaN() : std::numeric_limits<double>::infinity();
  else if (mantissa != 0)
    magnitude = std::ldexp(static_cast<double>(mantissa), exponent - 63);
  return sign ? -magnitude : magnitude;
}

}  // namespace

inline char* TWriter::Room(std::size_t count) {
  if (count > buffer_.size() - used_) Flush();
  return &buffer_[std::exchange(used_, used_ + count)];
}

inline void TWriter::Put(char tag, auto number) {
  char* place = Room(1 + sizeof number);
  *place = tag;
  std::memcpy(place + 1, &number, sizeof number);
}

void TWriter::Flush() { sink_({buffer_.data(), std::exchange(used_, 0)}); }

void TWriter::WriteInteger(int value) {
  if (std::in_range<std::int8_t>(value))
    Put(Int8, static_cast<std::int8_t>(value));
  else if (std::in_range<std::int16_t>(value))
    Put(Int16, static_cast<std::int16_t>(value));
  else
    Put(Int32, std::int32_t{value});
}

void TWriter::WriteFloat(double value) { Put(Float80, ToExtended(value)); }

void TWriter::WriteBoolean(bool value) { *Room(1) = value ? True : False; }

void TWriter::WriteString(const std::string& text) {
  const QString wide = QString::fromStdString(text);
  const QByteArray utf8 = wide.toUtf8();
  std::string_view bytes(utf8.data(), utf8.size());
  if (utf8.size() >= 2 * wide.size()) {
    Put(WideString, static_cast<std::int32_t>(wide.size()));
    bytes = {reinterpret_cast<const char*>(wide.utf16()), 2 * std::size_t(wide.size())};
  } else if (utf8.size() > wide.size()) {
    Put(Utf8String, static_cast<std::int32_t>(utf8.size()));
  } else if (utf8.size() < 256) {
    Put(ShortString, static_cast<std::uint8_t>(utf8.size()));
  } else {
    Put(LongString, static_cast<std::int32_t>(utf8.size()));
  }
  for (const char byte : bytes) *Room(1) = byte;
}

TReader::TReader(std::istream& source) : source_(source), buffer_(1 << 16) {
  unread_ = std::max<std::int64_t>(source_.seekg(0, std::ios::end).tellg(), 0);
  source_.seekg(0);
}

void TReader::Refill(std::size_t wanted) {
  Expect(wanted);
  const std::size_t kept = std::copy(next_, end_, buffer_.data()) - buffer_.data();
  const auto count = std::min<std::int64_t>(buffer_.size() - kept, unread_);
  if (!source_.read(buffer_.data() + kept, count)) throw StreamReadError();
  unread_ -= count;
  next_ = buffer_.data();
  end_ = next_ + kept + count;
}

template <class Number>
inline Number TReader::Take() {
  Number number;
  if (std::cmp_less(end_ - next_, sizeof number)) Refill(sizeof number);
  std::memcpy(&number, std::exchange(next_, next_ + sizeof number), sizeof number);
  return number;
}

void TReader::Expect(double bytes) const {
  if (bytes < 0 || bytes > Remaining()) throw StreamReadError();
}

int TReader::IntegerOf(char tag) {
  if (tag == Int8) return Take<std::int8_t>();
  if (tag == Int16) return Take<std::int16_t>();
  if (tag == Int32) return Take<std::int32_t>();
  throw StreamReadError();
}

int TReader::ReadInteger() { return IntegerOf(Take<char>()); }

int TReader::ReadCount(int bytesEach) {
  const int count = ReadInteger();
  Expect(double(count) * bytesEach);
  return count;
}

double TReader::ReadFloat() {
  const char tag = Take<char>();
  if (tag == Float80) return FromExtended(Take<Extended>());
  return tag == Float64 ? Take<double>() : IntegerOf(tag);
}

bool TReader::ReadBoolean() {
  const char tag = Take<char>();
  if (tag != True && tag != False) throw StreamReadError();
  return tag == True;
}

std::string TReader::ReadBytes(std::size_t count) {
  Expect(count);
  std::string bytes(count, '\0');
  for (char& byte : bytes) byte = Take<char>();
  return bytes;
}

std::string TReader::ReadString() {
  const char tag = Take<char>();
  if (tag == ShortString) return TextOfWindows1252(ReadBytes(Take<std::uint8_t>()));
  if (tag != LongString && tag != Utf8String && tag != WideString) throw StreamReadError();
  const std::size_t length = Take<std::uint32_t>();
  const std::string bytes = ReadBytes(tag == WideString ? 2 * length : length);
  if (tag == LongString) return TextOfWindows1252(bytes);
  if (tag == Utf8String) return QString::fromStdString(bytes).toStdString();  // which repairs what is not UTF-8
  QString wide(length, Qt::Uninitialized);
  std::memcpy(static_cast<void*>(wide.data()), bytes.data(), bytes.size());
  return wide.toStdString();
}

}  // namespace quorvel
