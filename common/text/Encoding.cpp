#include "common/text/Encoding.h"

#include <algorithm>
#include <array>
#include <optional>

#include "common/text/Utf8.h"

namespace quorvel {

namespace {

// The characters of the bytes 0x80 to 0x9F; the other bytes are the characters of the same number. Windows leaves five
// bytes without a character and reads them as control characters.
constexpr std::array<char16_t, 32> Windows1252High = {0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                                      0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x8D,   0x017D, 0x8F,
                                                      0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                                      0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178};

constexpr std::string_view Utf8Mark = "\xEF\xBB\xBF", Utf16LittleMark = "\xFF\xFE", Utf16BigMark = "\xFE\xFF";

bool IsAscii(std::string_view text) {
  unsigned char all = 0;  // no early end: so the loop runs on vectors
  for (const char c : text) all |= static_cast<unsigned char>(c);
  return all < 0x80;
}

// CR LF and CR become "\n".
void UnifyLineEnds(std::string& text) {
  std::size_t from = text.find('\r'), to = from;
  while (from < text.size()) {  // at a CR
    from += from + 1 < text.size() && text[from + 1] == '\n' ? 2 : 1;
    text[to++] = '\n';
    const std::size_t next = std::min(text.find('\r', from), text.size());
    std::copy(text.begin() + from, text.begin() + next, text.begin() + to);
    to += next - from;
    from = next;
  }
  if (to < text.size()) text.resize(to);
}

std::string WithCrLf(std::string_view text) {
  std::string result;
  result.reserve(text.size() + text.size() / 16);
  while (!text.empty()) {
    const std::size_t end = std::min(text.find('\n'), text.size());
    result.append(text.substr(0, end));
    if (end == text.size()) break;
    result.append(result.ends_with('\r') ? "\n" : "\r\n");
    text.remove_prefix(end + 1);
  }
  return result;
}

void AppendUtf8(std::string& text, char32_t c) {
  const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (c >> shift & 0x3F)); };
  if (c < 0x80) {
    text += static_cast<char>(c);
  } else if (c < 0x800) {
    text += static_cast<char>(0xC0 | c >> 6), tail(0);
  } else if (c < 0x10000) {
    text += static_cast<char>(0xE0 | c >> 12), tail(6), tail(0);
  } else {
    text += static_cast<char>(0xF0 | c >> 18), tail(12), tail(6), tail(0);
  }
}

char32_t FromWindows1252(char byte) {
  const auto code = static_cast<unsigned char>(byte);
  return code >= 0x80 && code < 0xA0 ? Windows1252High[code - 0x80] : code;
}

std::optional<char> ToWindows1252(char32_t c) {
  if (c < 0x80 || (c >= 0xA0 && c < 0x100)) return static_cast<char>(c);
  const auto found = std::find(Windows1252High.begin(), Windows1252High.end(), c);
  if (found == Windows1252High.end()) return {};
  return static_cast<char>(0x80 + (found - Windows1252High.begin()));
}

bool IsUtf8(std::string_view text) {
  while (!text.empty())
    if (!TakeUtf8(text)) return false;
  return true;
}

// Bytes that aren't valid UTF-8 are taken as Windows-1252, so that a damaged file still gives a sound text.
std::string RepairedUtf8(std::string_view bytes) {
  std::string text;
  while (!bytes.empty()) {
    if (const auto c = TakeUtf8(bytes)) {
      AppendUtf8(text, *c);
    } else {
      AppendUtf8(text, FromWindows1252(bytes.front()));
      bytes.remove_prefix(1);
    }
  }
  return text;
}

std::string TextOfUtf16(std::string_view bytes, bool bigEndian) {
  const auto unit = [&](std::size_t n) -> char32_t {
    const auto a = static_cast<unsigned char>(bytes[n]), b = static_cast<unsigned char>(bytes[n + 1]);
    return bigEndian ? a << 8 | b : b << 8 | a;
  };
  std::string text;
  for (std::size_t n = 0; n + 1 < bytes.size(); n += 2) {
    char32_t c = unit(n);
    if (c >= 0xD800 && c < 0xDC00 && n + 3 < bytes.size() && (unit(n + 2) & 0xFC00) == 0xDC00) {
      c = 0x10000 + ((c & 0x3FF) << 10) + (unit(n + 2) & 0x3FF);
      n += 2;
    }
    AppendUtf8(text, c >= 0xD800 && c < 0xE000 ? 0xFFFD : c);  // half a pair is no character
  }
  return text;
}

std::string Utf16OfText(std::string_view text, bool bigEndian) {
  std::string bytes(bigEndian ? Utf16BigMark : Utf16LittleMark);
  const auto append = [&](char32_t unit) {
    const char high = static_cast<char>(unit >> 8), low = static_cast<char>(unit);
    bytes += bigEndian ? high : low;
    bytes += bigEndian ? low : high;
  };
  while (!text.empty()) {
    const char32_t c = *TakeUtf8(text);
    if (c < 0x10000) {
      append(c);
    } else {
      append(0xD800 + ((c - 0x10000) >> 10));
      append(0xDC00 + ((c - 0x10000) & 0x3FF));
    }
  }
  return bytes;
}

std::optional<std::string> Windows1252OfText(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size());
  while (!text.empty()) {
    const auto byte = ToWindows1252(*TakeUtf8(text));
    if (!byte) return {};
    bytes += *byte;
  }
  if (!IsAscii(bytes) && IsUtf8(bytes)) return {};  // a reader would take it for UTF-8
  return bytes;
}

}  // namespace

TextEncoding MarkedEncoding(std::string_view bytes) {
  if (bytes.starts_with(Utf8Mark)) return TextEncoding::Utf8;
  if (bytes.starts_with(Utf16LittleMark)) return TextEncoding::Utf16LittleEndian;
  if (bytes.starts_with(Utf16BigMark)) return TextEncoding::Utf16BigEndian;
  return TextEncoding::Windows1252;
}

std::size_t MarkLength(TextEncoding encoding) {
  return encoding == TextEncoding::Windows1252 ? 0 : encoding == TextEncoding::Utf8 ? Utf8Mark.size() : 2;
}

std::string TextOfWindows1252(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size() + bytes.size() / 8);
  for (const char byte : bytes) AppendUtf8(text, FromWindows1252(byte));
  return text;
}

DecodedText DecodeText(std::string bytes) {
  const TextEncoding encoding = MarkedEncoding(bytes);
  std::string text = std::move(bytes);
  text.erase(0, MarkLength(encoding));
  if (encoding == TextEncoding::Utf16LittleEndian || encoding == TextEncoding::Utf16BigEndian)
    text = TextOfUtf16(text, encoding == TextEncoding::Utf16BigEndian);
  else if (!IsAscii(text) && !IsUtf8(text))
    text = encoding == TextEncoding::Utf8 ? RepairedUtf8(text) : TextOfWindows1252(text);
  UnifyLineEnds(text);
  return {std::move(text), encoding};
}

std::string EncodeText(std::string_view text, TextEncoding encoding) {
  std::string whole = WithCrLf(text);
  const bool ascii = IsAscii(whole);
  if (!ascii && !IsUtf8(whole)) whole = RepairedUtf8(whole);
  if (encoding == TextEncoding::Utf16LittleEndian || encoding == TextEncoding::Utf16BigEndian)
    return Utf16OfText(whole, encoding == TextEncoding::Utf16BigEndian);
  if (encoding == TextEncoding::Windows1252) {
    if (ascii) return whole;
    if (auto bytes = Windows1252OfText(whole)) return std::move(*bytes);
  }
  return whole.insert(0, Utf8Mark);
}

std::string InCodePage(std::string_view text) {
  std::string bytes;
  while (!text.empty()) {
    const auto character = TakeUtf8(text);
    if (!character) text.remove_prefix(1);
    bytes += character ? ToWindows1252(*character).value_or('?') : '?';
  }
  return bytes;
}

}  // namespace quorvel
