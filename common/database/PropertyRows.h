#pragma once

#include "common/database/DataID.h"
#include "common/database/Properties.h"

// How the tables of properties write their rows: tag, name, default, unit, use, description, and what the type adds.
namespace quorvel::rows {

struct Use {
  bool visible, editable, persistent;
};
inline constexpr Use Listed{true, true, true};   // edited in the list of properties
inline constexpr Use Edited{false, true, true};  // edited in a place of its own
inline constexpr Use Stored{false, false, true};
inline constexpr Use Computed{false, false, false};

inline constexpr std::string_view NoUnits = "<units not set>";
inline constexpr std::string_view NoDescription = "<description not set>";
inline constexpr std::string_view FalseTrue = "False|True";
inline constexpr std::string_view Tenths = "1/10|2/10|3/10|4/10|5/10|6/10|7/10|8/10|9/10|10/10";
inline constexpr std::string_view Months =
    "Jan/Jul|Feb/Aug|Mar/Sept|Apr/Oct|May/Nov|Jun/Dec|Jul/Jan|Aug/Feb|Sept/Mar|Oct/Apr|Nov/May|Dec/Jun";

using Text = std::string_view;
using Row = tQuorPropertyDescriptor;

constexpr Row Of(tQuorPropertyDataType type, Text tag, Text name, Text units, Use use, Text description) {
  return {.TagName = tag,
          .Name = name,
          .DataType = type,
          .Visible = use.visible,
          .Editable = use.editable,
          .Persistent = use.persistent,
          .Units = units,
          .Description = description};
}

constexpr Row ID(Text tag, Text name, Text units, Use use, Text description) {
  Row row = Of(edtID, tag, name, units, use, description);
  row.sDefault = "000000";
  row.MaxLength = IDLength;
  return row;
}

constexpr Row String(Text tag, Text name, Text byDefault, Text units, Use use, Text description, int maxLength = 0) {
  Row row = Of(edtSTRING, tag, name, units, use, description);
  row.sDefault = byDefault;
  row.MaxLength = maxLength;
  return row;
}

constexpr Row Integer(Text tag, Text name, int byDefault, Text units, Use use, Text description) {
  Row row = Of(edtINTEGER, tag, name, units, use, description);
  row.iDefault = byDefault;
  return row;
}

constexpr Row Float(Text tag, Text name, double byDefault, Text units, Use use, Text description) {
  Row row = Of(edtFLOAT, tag, name, units, use, description);
  row.fDefault = static_cast<float>(byDefault);
  return row;
}

constexpr Row Choice(Text tag, Text name, int byDefault, Text units, Use use, Text description, Text choices) {
  Row row = Of(edtCHOICE, tag, name, units, use, description);
  row.iDefault = byDefault;
  row.Choices = choices;
  return row;
}

constexpr Row Floats(Text tag, Text name, Text byDefault, Text units, Use use, Text description, Text captions,
                     Text headings) {
  Row row = Of(edtFLOATCOLLECTION, tag, name, units, use, description);
  row.sDefault = byDefault;
  row.ValueCaptions = captions;
  row.ValueNames = headings;
  return row;
}

constexpr Row With(tQuorPropertySpecialGUIID editor, Row row) {
  row.SpecialGUIID = editor;
  return row;
}

}  // namespace quorvel::rows
