#include "kernel/boundary/weather/MetDataSource.h"

#include <stdexcept>

#include "common/text/Numbers.h"
#include "kernel/boundary/forcing/StepTags.h"

namespace quorvel {

namespace {

constexpr StepTag AirTags[] = {{"potTemp", &tPreImpulse::fTemp},
                               {"qSpec", &tPreImpulse::fQSpec},
                               {"windSpd", &tPreImpulse::fWindSpeed},
                               {"windDir", &tPreImpulse::fWindDir}};

tPreImpulse ReadStep(const TDataXStorage& file, int n) {
  const std::optional<DateTime> time = ReadStepTime(file, n);
  if (!time) throw std::runtime_error("step " + IntText(n + 1) + " lies on 29 February or has no valid date and time");
  tPreImpulse step{.fDateTime = *time};
  for (const auto& [tag, value] : SkyTags) step.*value = ReadStepValue(file, n, tag);
  for (const auto& [tag, value] : AirTags) step.*value = ReadStepValue(file, n, tag);
  return step;
}

void WriteStep(TDataXStorage& file, const tPreImpulse& step) {
  file.InitNewElement("impulse");
  WriteStepTime(file, step.fDateTime);
  for (const auto& [tag, value] : SkyTags) file.AddTagAsFloat(tag, step.*value);
  for (const auto& [tag, value] : AirTags) file.AddTagAsFloat(tag, step.*value);
  file.FinalizeElement();
}

}  // namespace

void tMetDataSource::loadFromMDX(const std::string& aFileName) {
  TDataXStorage file;
  file.InitXFileReader(aFileName);
  file.Collectelements("Header");
  fFiletype = file.GetTagValueAsString(0, "filetype", MDXFiletype);
  fVersion = file.GetTagValueAsInt(0, "version", 1);
  fChkSum = file.GetTagValueAsInt(0, "checksum", -1);
  fEncryptionLevel = file.GetTagValueAsInt(0, "encryptionlevel", 0);

  file.Collectelements("basicInformation");
  ReadOrigin(file, 0, fDataSource, fRadSurface);
  fMeasurementHeightWind = ReadStepValue(file, 0, "measHeightWind");
  fMeasurementHeightTempQ = ReadStepValue(file, 0, "measHeightTQ");

  const int count = file.Collectelements("impulse");
  for (int n = 0; n < count; ++n) fTimesteps.push_back(ReadStep(file, n));
}

void tMetDataSource::saveToMDX(const std::string& aFileName) const {
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = fFiletype,
                             .Version = fVersion,
                             .Remark = "-1",
                             .EncryptionLevel = fEncryptionLevel,
                             .CheckSum = fChkSum});
  if (file.InitXFileWriter(aFileName) < 0) return;
  file.InitNewElement("basicInformation");
  WriteOrigin(file, fDataSource, fRadSurface);
  file.AddTagAsFloat("measHeightWind", fMeasurementHeightWind);
  file.AddTagAsFloat("measHeightTQ", fMeasurementHeightTempQ);
  file.FinalizeElement();
  for (const tPreImpulse& step : fTimesteps) WriteStep(file, step);
  file.FinalizeXDataFile();
}

}  // namespace quorvel
