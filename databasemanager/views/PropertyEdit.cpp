#include "databasemanager/views/PropertyEdit.h"

#include <cctype>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "common/database/DataID.h"
#include "common/text/Lists.h"
#include "common/text/Strings.h"
#include "databasemanager/items/kinds/ListTexts.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

bool ValidateID(std::string_view text) { return CharacterCount(text) == IDLength && text.find(' ') == text.npos; }

double NumberUpTo(std::string_view text, double largest) {
  const double number = AsNumber(std::string(Trim(text)));
  if (!(std::abs(number) <= largest)) throw std::invalid_argument("\"" + std::string(text) + "\" is too large.");
  return number;
}

int WholeNumberOfField(std::string_view text) {
  const double number = NumberUpTo(text, std::numeric_limits<int>::max());
  if (number != std::trunc(number)) throw std::invalid_argument("\"" + std::string(text) + "\" is not a whole number.");
  return static_cast<int>(number);
}

}  // namespace

std::string TypedCharacter(Keys keys, char typed, std::string_view text) {
  const std::string itself(1, typed);
  const auto code = static_cast<unsigned char>(typed);
  switch (keys) {
    case Keys::Identifier:
      return code < 128 && std::isalnum(code) && CharacterCount(text) < IDLength ? ToUpper(itself) : "";
    case Keys::Digits:
      return std::isdigit(code) ? itself : "";
    case Keys::SignedReal:
    case Keys::Real:
      // A comma that was just dropped would turn 0,25 into 25.
      if (typed == '.' || typed == ',') return text.find('.') == text.npos ? "." : "";
      return std::isdigit(code) || (typed == '-' && keys == Keys::SignedReal) ? itself : "";
    default:
      return itself;
  }
}

float NumberOfField(std::string_view text) {
  return static_cast<float>(NumberUpTo(text, std::numeric_limits<float>::max()));
}

PropertyEdit::PropertyEdit(const tQuorPropertyDescriptor& descriptor, tPropertyValue value, bool readOnly)
    : PropertyDescriptor(descriptor), ReadOnly(readOnly), PropertyValue(std::move(value)) {
  if (descriptor.DataType == edtBITMAP) {
    Picture = std::get<tPicture>(PropertyValue);
  } else if (descriptor.DataType == edtFLOATCOLLECTION) {
    Entries = ListEntries(AsText(PropertyValue));
    Entries.resize(Captions(descriptor.ValueCaptions).size());
  } else {
    Text = descriptor.DataType == edtID ? AsText(PropertyValue) : DisplayText(descriptor, PropertyValue);
  }
}

std::string PropertyEdit::Hint() const {
  if (ReadOnly) return "This property is read only.";
  if (PropertyDescriptor.DataType == edtID) return "Database ID must have 6 Chars.";
  return PropertyDescriptor.DataType == edtFLOAT ? "Use \".\" as decimal seperator" : "";
}

Keys PropertyEdit::KeysOfText() const {
  switch (PropertyDescriptor.DataType) {
    case edtID:
      return Keys::Identifier;
    case edtINTEGER:
      return Keys::Digits;
    case edtFLOAT:
      return Keys::SignedReal;
    default:
      return Keys::Any;
  }
}

bool PropertyEdit::CanConfirm() const {
  const tQuorPropertyDataType type = PropertyDescriptor.DataType;
  return !ReadOnly && type != edtCHOICE && type != edtFLOATMATRIX3D && (type != edtID || ValidateID(Text));
}

bool PropertyEdit::Confirm() {
  if (!CanConfirm()) return false;
  switch (PropertyDescriptor.DataType) {
    case edtFLOAT:
      return ConfirmFloat();
    case edtINTEGER:
      PropertyValue = WholeNumberOfField(Text);
      break;
    case edtBITMAP:
      PropertyValue = Picture;
      break;
    case edtFLOATCOLLECTION:
      for (const std::string& entry : Entries) NumberOfField(entry);
      PropertyValue = ListText(Entries);
      break;
    default:
      PropertyValue = WithLastingQuotes(OneLine(Text));
  }
  return true;
}

bool PropertyEdit::ConfirmFloat() {
  const float number = NumberOfField(Text);
  if (PropertyDescriptor.Units == "Frac" && (number < 0 || number > 1)) {
    User().Tell(Severity::Error, "Error: Value must be between 0 and 1. Setting it to 0.5");
    Text = "0.5";
    return false;
  }
  if (Text != AsText(PropertyValue)) PropertyValue = number;  // one that was only shown keeps all its digits
  return true;
}

}  // namespace quorvel
