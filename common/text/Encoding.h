#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace quorvel {

// Texts are UTF-8 in memory, with "\n" at the end of a line. Files are Windows-1252 with CR LF, unless they begin with
// a byte-order mark; when read, their lines may end with LF or CR alone.
enum class TextEncoding { Windows1252, Utf8, Utf16LittleEndian, Utf16BigEndian };

// The encoding that a byte-order mark at the start tells, and the length of this mark; Windows-1252 has none.
TextEncoding MarkedEncoding(std::string_view bytes);
std::size_t MarkLength(TextEncoding encoding);

struct DecodedText {
  std::string text;
  TextEncoding encoding = TextEncoding::Windows1252;  // by the byte-order mark
};

// The bytes of a file as text. Without a byte-order mark a text that holds valid UTF-8 beyond ASCII is taken as such;
// everything else is Windows-1252. No byte sequence fails.
DecodedText DecodeText(std::string bytes);

// For formats that know nothing else.
std::string TextOfWindows1252(std::string_view bytes);

// The text as the bytes of a file, all but Windows-1252 with their byte-order mark. A text that Windows-1252 can't
// hold becomes UTF-8, so that no character is lost.
std::string EncodeText(std::string_view text, TextEncoding encoding = TextEncoding::Windows1252);

// One byte of Windows-1252 for each character, "?" where it has none: for formats that know nothing else.
std::string InCodePage(std::string_view text);

}  // namespace quorvel
