#include "viewer/scene3d/layers/TextureFile.h"

#include "common/system/FileSearch.h"
#include "common/system/Files.h"

namespace quorvel {
namespace {

constexpr std::size_t TgaHeaderSize = 18;

// Expands the packets of a run-length coded file, until it has that many bytes or the file ends.
std::string Unpacked(std::string_view packets, std::size_t pixelSize, std::size_t wanted) {
  std::string pixels;
  while (pixels.size() < wanted && packets.size() > pixelSize) {
    const bool repeats = packets[0] & 0x80;
    const std::size_t count = (packets[0] & 0x7F) + 1;
    const std::string_view content = packets.substr(1, repeats ? pixelSize : count * pixelSize);
    for (std::size_t n = repeats ? count : 1; n > 0; --n) pixels += content;
    packets.remove_prefix(1 + content.size());
  }
  return pixels;
}

// Qt's own reader is an optional plug-in, and knows no packed files.
QImage ReadTga(std::string_view file) {
  if (file.size() < TgaHeaderSize) return {};
  const auto byte = [&](int at) -> int { return static_cast<unsigned char>(file[at]); };
  const bool hasColourMap = byte(1) != 0, packed = byte(2) & 8, topRowFirst = byte(17) & 0x20;
  const int kind = byte(2) & ~8, width = byte(12) | byte(13) << 8, height = byte(14) | byte(15) << 8, bits = byte(16);
  const bool grey = kind == 3 && bits == 8, trueColour = kind == 2 && (bits == 24 || bits == 32);
  const std::size_t start = TgaHeaderSize + byte(0), pixelSize = bits / 8, size = pixelSize * width * height;
  if (hasColourMap || !(grey || trueColour) || start > file.size()) return {};

  const std::string pixels = packed ? Unpacked(file.substr(start), pixelSize, size) : std::string(file.substr(start));
  if (pixels.size() < size) return {};
  const auto format = grey ? QImage::Format_Grayscale8 : bits == 24 ? QImage::Format_RGB888 : QImage::Format_RGBA8888;
  const QImage stored(reinterpret_cast<const uchar*>(pixels.data()), width, height, width * pixelSize, format);
  return stored.convertToFormat(QImage::Format_RGB32).rgbSwapped().mirrored(false, !topRowFirst);
}

}  // namespace

QImage ReadTextureFile(const std::string& path) {
  const auto bytes = ReadFileBytes(path);
  if (!bytes) return {};
  return HasExtension(path, ".tga") ? ReadTga(*bytes) : QImage::fromData(QByteArrayView(*bytes));
}

}  // namespace quorvel
