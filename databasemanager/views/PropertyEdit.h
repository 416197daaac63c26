#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "databasemanager/items/PropertyValue.h"

namespace quorvel {

// Which characters can be typed into a field.
enum class Keys { Any, Identifier, Digits, SignedReal, Real };

// What a typed character puts into a field that holds `text`: itself, another, or nothing.
std::string TypedCharacter(Keys keys, char typed, std::string_view text);

// The number in a field. Raises std::invalid_argument when there is none, or one too large to be stored.
float NumberOfField(std::string_view text);

// One value of a property while it is edited: the texts that stand for it, and the way back from them.
class PropertyEdit {
 public:
  PropertyEdit(const tQuorPropertyDescriptor& descriptor, tPropertyValue value, bool readOnly);

  const tQuorPropertyDescriptor PropertyDescriptor;
  const bool ReadOnly;
  tPropertyValue PropertyValue;  // changed only by Confirm

  // What the user works on, by the data type.
  std::string Text;
  std::vector<std::string> Entries;  // one for each of the descriptor's ValueCaptions
  tPicture Picture;

  std::string Hint() const;
  Keys KeysOfText() const;
  bool CanConfirm() const;
  // Makes the value of what the user has entered. A fraction beyond 0 to 1 is reported and replaced, and gives false;
  // a text that is no number raises std::invalid_argument.
  bool Confirm();

 private:
  bool ConfirmFloat();
};

}  // namespace quorvel
