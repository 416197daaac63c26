#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "common/database/PlantRecords.h"
#include "common/database/Properties.h"
#include "common/keyedfile/Arrays.h"

namespace quorvel {

// A picture is never changed, only replaced: so copies of an item may share it.
using tPicture = std::shared_ptr<const TBitmap>;

// The value of a property on its way between file, item and editor. Lists of numbers and of identifiers travel as
// texts, choices and flags as whole numbers.
using tPropertyValue = std::variant<std::monostate, std::string, int, float, tPicture, TLADMatrixDyn>;

// Conversions between texts and numbers. They raise std::invalid_argument for a value that is neither, and for a text
// that is no number.
std::string AsText(const tPropertyValue& value);
double AsNumber(const tPropertyValue& value);
int AsInt(const tPropertyValue& value);
float AsFloat(const tPropertyValue& value);

// A file gives a text back without the double quotes at its ends. Where that would happen, all become single ones.
std::string WithLastingQuotes(const std::string& text);

tPropertyValue GetDescriptorDefault(const tQuorPropertyDescriptor& descriptor);
std::string_view DataTypeName(tQuorPropertyDataType type);

// The entries of a descriptor's Choices, ValueCaptions or ValueNames.
std::vector<std::string> Captions(std::string_view list);

// The value as a list of properties shows it.
std::string DisplayText(const tQuorPropertyDescriptor& descriptor, const tPropertyValue& value);
std::string SizeText(const TLADMatrixDyn& matrix);  // "10x10x20"

}  // namespace quorvel
