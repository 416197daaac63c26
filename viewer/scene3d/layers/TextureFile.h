#pragma once

#include <QImage>
#include <string>

namespace quorvel {

// A picture in any format that Qt reads, or a TGA file of true colours or greys. Null when it is missing or damaged.
QImage ReadTextureFile(const std::string& path);

}  // namespace quorvel
