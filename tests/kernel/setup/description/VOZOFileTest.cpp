#include <gmock/gmock.h>

#include <regex>

#include "kernel/setup/description/SectionFields.h"
#include "kernel/setup/description/VOZOFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/KeyedText.h"

namespace quorvel {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

// Gives every key of a section a value of its own that no default has.
class Filler {
 public:
  void operator()(const char*, bool& value, bool missing) const { value = !missing; }
  void operator()(const char*, std::string& value, const char* = "") const { value = "text " + Next(); }
  template <class Number, class Missing>
  void operator()(const char*, Number& value, Missing) const {
    value = static_cast<Number>(++number_);
  }
  template <class Value, class Missing>
  void EitherKey(const char* key, const char*, Value& value, Missing missing) const {
    (*this)(key, value, missing);
  }
  template <std::size_t Size>
  void List(const char*, std::array<float, Size>& values) const {
    for (float& value : values) value = static_cast<float>(++number_) + 0.25f;
  }
  template <class Choice>
  void Number(const char*, Choice& value, Choice, int) const {
    value = static_cast<Choice>(1);
  }
  template <class Choice, class Names>
  void Name(const char*, Choice& value, const Names&) const {
    value = static_cast<Choice>(2);
  }
  template <class Choice, class Names>
  void NumberOrOldName(const char*, Choice& value, const Names&, const char*) const {
    value = static_cast<Choice>(8);
  }
  void CountedList(const char*, int& count, const char*, std::vector<int>& values, bool) const {
    values = {4, 7};
    count = 2;
  }

 private:
  std::string Next() const { return std::to_string(++number_); }
  mutable int number_ = 100;
};

template <class... Sections>
void FillAll(std::optional<Sections>&... sections) {
  const Filler fill;
  (Fields(sections.emplace(), fill), ...);
}

std::string WithoutDate(const std::string& text) {
  return std::regex_replace(text, std::regex("<revisiondate>.*</revisiondate>"), "");
}

class Description : public testing::Test {
 protected:
  bool Load(const std::string& elements, int version = 2) {
    return file.LoadFromFile(
        folder.Write("test.vozo",
                     "<QUORVEL_Datafile>\n<Header>\n<filetype>VOZO</filetype>\n"
                     "<version>" +
                         std::to_string(version) + "</version>\n</Header>\n" + elements + "</QUORVEL_Datafile>\n"),
        false);
  }

  TemporaryFolder folder;
  tVOZOFile file;
  const std::string mainData = Element("mainData", "<simName> Test </simName>\n");
};

TEST_F(Description, EverythingComesBackAsWritten) {
  file.fSimName = "Main street", file.fINXFileName = "street.INX", file.fSimDuration = 36, file.fz0 = 0.25;
  FillAll(file.fTThreadSection, file.fTimingSection, file.fSoilSection, file.fSourcesSection, file.fTurbulenceSection,
          file.fLBCSection, file.fSimpleFoSection, file.fFullFoSection, file.fNestingSection, file.fTimeStepsSection,
          file.fOutputSection, file.fCloudSection, file.fBackgroundSection, file.fSolarAdjustSection,
          file.fBuildingSection, file.fRuzazEduSection, file.fRadSchemeSection, file.fParallelSection, file.fSORSection,
          file.fInflowAvgSection, file.fVellomarisSection, file.fCoolingDevSection, file.fPlantModelSection,
          file.fFacadeSection, file.fBoughwaySection);
  Fields(file.fGuide, Filler());
  ASSERT_TRUE(file.SaveToFile(folder / "first.vozo", true));

  tVOZOFile copy;
  ASSERT_TRUE(copy.LoadFromFile(folder / "first.vozo", true));
  ASSERT_TRUE(copy.SaveToFile(folder / "second.vozo", true));
  EXPECT_EQ(WithoutDate(folder.Read("first.vozo")), WithoutDate(folder.Read("second.vozo")));
  EXPECT_EQ(copy.fINXFileName, "street.INX");
  EXPECT_EQ(copy.fz0, 0.25);
  EXPECT_EQ(copy.fInflowAvgSection->fInflowAvg, file.fInflowAvgSection->fInflowAvg);
  EXPECT_EQ(copy.fCoolingDevSection->fFileName, file.fCoolingDevSection->fFileName);
  EXPECT_TRUE(copy.fGuide.fFacadeEdited);
  EXPECT_THAT(copy.fOutputSection->fBuildingNumbers, ElementsAre(4, 7));
}

// A missing key in an element that is there means something else than a missing element.
TEST_F(Description, MissingKeys) {
  ASSERT_TRUE(Load(mainData + Element("TThread") + Element("Sources") + Element("FullForcing") +
                   Element("OutputSettings") + Element("RadScheme") + Element("PlantModel") + Element("Soil")));
  EXPECT_TRUE(file.fTThreadSection->fUseTThread_CallMain);
  EXPECT_EQ(file.fTThreadSection->fTThreadPRIO, tpNormal);
  EXPECT_EQ(file.fSourcesSection->fUserPolluType, tSources::fNone);
  EXPECT_FALSE(file.fFullFoSection->fNudging);
  EXPECT_EQ(file.fFullFoSection->fMinFlowsteps, 10);
  EXPECT_FALSE(file.fOutputSection->fNetCDFAllTimestepsInOneFile);
  EXPECT_TRUE(file.fOutputSection->fWriteOutput_Soil);
  EXPECT_FALSE(file.fRadSchemeSection->fIVSResolution.IVSOn());
  EXPECT_FALSE(file.fRadSchemeSection->fAdvCanopyRadTransfer);
  EXPECT_EQ(file.fRadSchemeSection->fRadiationHeightBoundary, 10);
  EXPECT_FALSE(file.fPlantModelSection->fTreeCalendar);
  EXPECT_EQ(file.fSoilSection->fWaterUpperlayer, 70);
  EXPECT_FALSE(file.fCloudSection);
  EXPECT_EQ(file.fWindSpeed, 2.5);
  EXPECT_EQ(DateText(file.fGuide.fLastEdited), "01.01.1970");
}

TEST_F(Description, PollutantTypes) {
  const auto type = [&](const std::string& text, int version) {
    EXPECT_TRUE(Load(mainData + Element("Sources", "<userPolluType> " + text + " </userPolluType>\n"), version));
    return file.fSourcesSection->fUserPolluType;
  };
  EXPECT_EQ(type("NO2", 1), tSources::fNO2);
  EXPECT_EQ(type("CO2", 1), tSources::fCO2);
  EXPECT_EQ(type("XYZ", 1), tSources::fPM);
  EXPECT_EQ(type("5", 2), tSources::fNO2);
  EXPECT_EQ(type("12", 2), tSources::fPM);
}

TEST_F(Description, ListsAndNames) {
  ASSERT_TRUE(Load(mainData + Element("SimpleForcing", "<TAir> 280,281,282 </TAir>\n") +
                   Element("FullForcing", "<interpolationMethod> Cosine </interpolationMethod>\n") +
                   Element("OutputTiming", "<mainFiles> 15 </mainFiles>\n") +
                   Element("OutputSettings",
                           "<writeBPS> 1 </writeBPS>\n<buildingCnt> 3 </buildingCnt>\n<buildingNumbers> 4,7 "
                           "</buildingNumbers>\n") +
                   Element("InflowAvg", "<inflowAvg> 0 </inflowAvg>\n")));
  EXPECT_EQ(file.fSimpleFoSection->fTAir[2], 282);
  EXPECT_EQ(file.fSimpleFoSection->fTAir[3], 293);
  EXPECT_THAT(file.fSimpleFoSection->fQrel, Each(50));
  EXPECT_EQ(file.fFullFoSection->fInterpolMethod, fLinear);  // the name is exact
  EXPECT_EQ(file.fOutputSection->fMainFiles, 60);            // nothing of the older element remains
  EXPECT_EQ(file.fOutputSection->fBuildingsCnt, 2);
  EXPECT_THAT(file.fOutputSection->fBuildingNumbers, ElementsAre(4, 7));
  EXPECT_EQ(file.fInflowAvgSection->fInflowAvg, 0);
}

TEST_F(Description, FilesThatAreNone) {
  testing::internal::CaptureStdout();
  EXPECT_FALSE(file.LoadFromFile(folder / "missing.vozo", false));
  EXPECT_FALSE(file.LoadFromFile(folder.Write("empty.vozo", ""), false));
  EXPECT_FALSE(Load(Element("Clouds", "<lowClouds> 3 </lowClouds>\n")));
  EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("mainData"));
}

}  // namespace
}  // namespace quorvel
