#include "common/database/DataID.h"

#include <algorithm>

#include "common/text/Strings.h"

namespace quorvel {

tQuorDataID FullDataID(std::string_view text) { return FilledDataID(FirstCharacters(text, IDLength)); }

std::string FilledDataID(std::string_view text) {
  return std::string(IDLength - std::min(CharacterCount(text), IDLength), '0').append(text);
}

}  // namespace quorvel
