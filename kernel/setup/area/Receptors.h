#pragma once

namespace quorvel {

class TDataXStorage;

// Fills ReceptorList from the open area input: from its matrix first, then from its list. The first of a name stays.
void ReadReceptors(TDataXStorage& file);

// Removes receptors outside the model area and logs them.
void ValidateReceptors();

}  // namespace quorvel
