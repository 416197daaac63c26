#include "viewer/document/ExtractConnection.h"

#include "common/system/FileSearch.h"
#include "common/text/Numbers.h"

namespace quorvel {

std::string CutText(const TExtractOptions& options) {
  constexpr std::pair<int, const char*> cuts[] = {{etCutXY, "XY-Cut at k="},
                                                  {etBirdsEye, "Bird eye view from k="},
                                                  {etCutXZ, "XZ-Cut at j="},
                                                  {etCutYZ, "YZ-Cut at i="}};
  for (const auto& [type, text] : cuts)
    if (type == options.ExtractType) return text + IntText(options.CutLevel);
  return "";
}

void CheckExtractConnection(tExtractConnection& link) {
  const tExtractAction action = link.LastActionDone;
  const bool extracted = action == acExtract2D || action == acExtract3D || action == acExtractFacade3D;
  const bool compared = action == acCompare2D || action == acCompare3D || action == acCompareFacade3D;
  const bool needsB = compared || link.UsedExtractOptions.SourceIsFileB;
  const bool hasB = IsRegularFile(link.FilenameB);

  link.isAlive = (extracted || compared) && IsRegularFile(link.FilenameA) && (hasB || !needsB);
  if (link.isAlive && !hasB) link.FilenameB.clear();
}

}  // namespace quorvel
