#include "common/results/QDXFile.h"

namespace quorvel {

// PENDING
void TQDXFile::WriteFile(const std::string&) const {}
int TQDXFile::ReadFile(const std::string&) { return {}; }
int TQDXFile::ImportQDIFile(const std::string&) { return {}; }
std::int64_t TQDXFile::GetLayerSize() const { return {}; }
std::int64_t TQDXFile::GetVariableStart(int) const { return {}; }
std::int64_t TQDXFile::CalendarSeconds() const { return {}; }

}  // namespace quorvel
