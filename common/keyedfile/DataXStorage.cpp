#include "common/keyedfile/DataXStorage.h"

namespace quorvel {

// PENDING
TDataXInfo TDataXStorage::GetDataXFileMetadata(const std::string&) { return {}; }
int TDataXStorage::InitXFileReader(const std::string&) { return {}; }
int TDataXStorage::Collectelements(std::string_view) { return {}; }
std::string TDataXStorage::GetTagValueAsString(int, std::string_view, std::string_view) const { return {}; }
int TDataXStorage::GetTagValueAsInt(int, std::string_view, int) const { return {}; }
float TDataXStorage::GetTagValueAsFloat(int, std::string_view, float) const { return {}; }
bool TDataXStorage::GetTagValueAsBool(int, std::string_view, bool) const { return {}; }
std::vector<int> TDataXStorage::GetTagValueAsIntCollection(int, std::string_view) const { return {}; }
std::vector<float> TDataXStorage::GetTagValueAsFloatCollection(int, std::string_view) const { return {}; }
std::vector<std::string> TDataXStorage::GetTagValueAsStringCollection(int, std::string_view, std::string_view) const {
  return {};
}
int TDataXStorage::GetTagValueAsFloatMatrix(int, std::string_view, float, TArray2DFloat&) const { return {}; }
int TDataXStorage::GetTagValueAsIntMatrix(int, std::string_view, int, TArray2DInt&) const { return {}; }
int TDataXStorage::GetTagValueAsBoolMatrix(int, std::string_view, TArray2DBool&) const { return {}; }
int TDataXStorage::GetTagValueAsStringMatrix(int, std::string_view, std::string_view, TArray2DString&) const {
  return {};
}
int TDataXStorage::GetTagValueAsSpareMatrix(int, std::string_view, TArray3DFloat&) const { return {}; }
int TDataXStorage::GetTagValueAsSpareMatrix1S(int, std::string_view, TArray3DString&) const { return {}; }
int TDataXStorage::GetTagValueAsSpareMatrix2F(int, std::string_view, TArray3DFloat&, TArray3DFloat&) const {
  return {};
}
int TDataXStorage::GetTagValueAsSpareMatrix2I(int, std::string_view, TArray3DInt&, TArray3DInt&) const { return {}; }
int TDataXStorage::GetTagValueAsSpareMatrix3S(int, std::string_view, std::string_view, TArray3DString&, TArray3DString&,
                                              TArray3DString&) const {
  return {};
}
std::string TDataXStorage::GetTagValueAsBinary(std::string_view) const { return {}; }
int TDataXStorage::GetTagValueAsBitmap(int, std::string_view, TBitmap&) const { return {}; }
int TDataXStorage::InitXFileWriter(const std::string&) { return {}; }
int TDataXStorage::InitXFileUpdater(const std::string&) { return {}; }
int TDataXStorage::StripElements(std::string_view) { return {}; }
void TDataXStorage::FinalizeXDataFile() {}
std::vector<std::string> TDataXStorage::FinalizeXDataFile2List() { return {}; }
void TDataXStorage::InitNewElement(std::string_view) {}
int TDataXStorage::FinalizeElement() { return {}; }
int TDataXStorage::AddTagAsString(std::string_view, std::string_view) { return {}; }
int TDataXStorage::AddTagAsInt(std::string_view, int) { return {}; }
int TDataXStorage::AddTagAsFloat(std::string_view, float) { return {}; }
int TDataXStorage::AddTagAsBool(std::string_view, bool) { return {}; }
int TDataXStorage::AddTagAsFloatCollection(std::string_view, const std::vector<float>&) { return {}; }
int TDataXStorage::AddTagAsIntCollection(std::string_view, const std::vector<int>&) { return {}; }
int TDataXStorage::AddTagAsStringCollection(std::string_view, const std::vector<std::string>&) { return {}; }
int TDataXStorage::AddTagAsBinary(std::string_view, std::string_view) { return {}; }
int TDataXStorage::AddTagAsFloatMatrix(std::string_view, int, int, int, const TArray2DFloat&) { return {}; }
int TDataXStorage::AddTagAsIntMatrix(std::string_view, int, int, int, const TArray2DInt&) { return {}; }
int TDataXStorage::AddTagAsBoolMatrix(std::string_view, int, int, int, const TArray2DBool&) { return {}; }
int TDataXStorage::AddTagAsStringMatrix(std::string_view, int, int, int, const TArray2DString&) { return {}; }
int TDataXStorage::AddTagAsSpareMatrix(std::string_view, int, int, int, float, const TArray3DFloat&) { return {}; }
int TDataXStorage::AddTagAsSpareMatrix1S(std::string_view, int, int, int, std::string_view, const TArray3DString&) {
  return {};
}
int TDataXStorage::AddTagAsSpareMatrix2F(std::string_view, int, int, int, float, const TArray3DFloat&,
                                         const TArray3DFloat&) {
  return {};
}
int TDataXStorage::AddTagAsSpareMatrix2I(std::string_view, int, int, int, int, const TArray3DInt&, const TArray3DInt&) {
  return {};
}
int TDataXStorage::AddTagAsSpareMatrix3S(std::string_view, int, int, int, std::string_view, const TArray3DString&,
                                         const TArray3DString&, const TArray3DString&) {
  return {};
}
int TDataXStorage::AddTagAsBitmap(std::string_view, bool, const TBitmap&) { return {}; }
std::int32_t TextField3::NumberOf(std::string_view) { return 0; }

}  // namespace quorvel
