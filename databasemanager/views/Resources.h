#pragma once

#include <QIcon>
#include <QPixmap>

namespace quorvel {

// Pictures of database objects beside those of the kinds, see QvCollectionImageIndex.
inline constexpr int DatabaseImage = 0, GroupImage = 1, PackageImage = 6, ProjectImage = 11, FirstOverlayImage = 12;

// The name of such a picture in the set of icons.
const char* DatabaseObjectImage(int index);

// For a tree: the picture, or a patch of colour, with room for a mark beside it.
inline constexpr QSize TreeIconSize(30, 16);
QIcon ObjectIcon(int image, int overlay);
QIcon SwatchIcon(int colour, int overlay);

QPixmap ColourPatch(int colour, QSize size);

}  // namespace quorvel
