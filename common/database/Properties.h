#pragma once

#include <cstdint>
#include <iterator>
#include <span>
#include <string_view>

namespace quorvel {

enum tQuorPropertyDataType : std::uint8_t {
  edtID,
  edtINTEGER,
  edtSTRING,
  edtFLOAT,
  edtCHOICE,           // position in a list of choices
  edtBITMAP,           // a picture, 0 = none
  edtFLOATCOLLECTION,  // numbers separated by commas
  edtFLOATMATRIX3D
};

// The editor that the database manager opens for a property.
enum tQuorPropertySpecialGUIID : std::uint8_t {
  guiid_Default,
  guiid_PlantLAD,
  guiid_Plant3DLAD,
  GUIID_SingleWallMaterial,
  GUIID_SimplePlant,
  GUIID_Soil
};

// One property of a kind of database objects: its tag in the database file, what stands for a missing tag, and how the
// database manager shows and edits it.
struct tQuorPropertyDescriptor {
  std::string_view TagName;
  std::string_view Name;
  tQuorPropertyDataType DataType;
  bool Visible;     // in the list of properties
  bool Editable;    // by the user
  bool Persistent;  // stands in the database file; others are computed
  std::string_view Units;
  std::string_view Description;

  // The default, in the field of the data type.
  std::string_view sDefault = "";  // identifiers, texts and lists of numbers
  int iDefault = 0;                // whole numbers, choices and pictures
  float fDefault = 0;

  int MaxLength = 0;                    // characters that a text may have, 0 = any number
  std::string_view Choices = "";        // names of the choices, separated by "|"
  std::string_view ValueCaptions = "";  // names of the numbers in a list, likewise
  std::string_view ValueNames = "";     // headings over the names and over the numbers, likewise
  tQuorPropertySpecialGUIID SpecialGUIID = guiid_Default;
};

// The properties of a kind, in the order of the database file.
struct tQuorPropertyDescriptions : std::span<const tQuorPropertyDescriptor> {
  std::string_view ElementName;  // of an item in the database file

  // The index of the property with that tag; -1 when the kind has none.
  constexpr int IndexOf(std::string_view tag) const {
    for (int pix = 0; pix < std::ssize(*this); ++pix)
      if ((*this)[pix].TagName == tag) return pix;
    return -1;
  }
};

// Every kind begins with these two.
inline constexpr int IDProperty = 0, NameProperty = 1;

extern const tQuorPropertyDescriptions SoilProperties, ProfileProperties, MaterialProperties, WallProperties,
    SingleWallProperties, PlantProperties, Plant3DProperties, PlantLProperties, SourceProperties, GreeningProperties;

}  // namespace quorvel
