#include <gtest/gtest.h>

#include "common/text/Strings.h"
#include "tests/common/TemporaryFolder.h"
#include "viewer/scene3d/path/AnimationScript.h"

namespace quorvel {
namespace {

TAnimationscript ThreeScenes() {
  TAnimationscript script;
  script.AddPosition(10, {{.tx = 30}, {{1, 2, 3, 4, 5, 6}, 7, true, true, {9, 8}, 0.5f}});
  script.AddPosition(5, {.name = "replaced"});
  script.AddPosition(1, {{.tx = 2}});
  script.AddPosition(-5, {{.tx = 10}});
  return script;
}

TEST(AnimationScript, InterpolatesBetweenScenesInTheOrderOfTheirTimes) {
  const TAnimationscript script = ThreeScenes();
  ASSERT_EQ(script.NrPathpoints(), 3);
  for (const auto& [time, index, tx] :
       {std::tuple(0, -1, 2), {1, 0, 2}, {3, 0, 6}, {5, 1, 10}, {10, -1, 30}, {12, -1, 30}}) {
    EXPECT_EQ(script.GetTimePathIndex(time), index);
    EXPECT_EQ(script.GetInterpolatedPathpoint(time).camera.tx, tx);
  }
  EXPECT_EQ(script.GetInterpolatedPathpoint(2.2f).settingsData3D, TDatalayer3DSettings());
  EXPECT_EQ(script.GetInterpolatedPathpoint(7.5f).settingsData3D,
            (TDatalayer3DSettings{{0, 500, 1, 502, 2, 502}, 3.5f, true, true, {4.5f, 4}, 0.25f}));
}

TEST(AnimationScript, ComesBackFromItsFile) {
  const TemporaryFolder folder;
  TAnimationscript saved = ThreeScenes(), loaded;
  saved.saveanimation(folder / "a.anix");
  const std::string text = folder.Read("a.anix");
  EXPECT_TRUE(ContainsIgnoringCase(text, "<data3d_selectvalue_low> 8.00000 </data3d_selectvalue_low>"));
  ASSERT_TRUE(loaded.loadanimation(saved.name, {}));
  for (int n = 0; n < 3; ++n) {
    const TPathpoint &a = saved.Pathpoints[n], &b = loaded.Pathpoints.at(n);
    EXPECT_EQ(std::tie(a.Timemark, a.camera.tx, a.camera.tz, a.settingsData3D),
              std::tie(b.Timemark, b.camera.tx, b.camera.tz, b.settingsData3D));
  }

  loaded.loadanimation(folder.Write("old.anix", ReplaceAll(text, "data3d_transparency", "x")), {.Transparency = 0.75f});
  EXPECT_EQ(loaded.Pathpoints[2].settingsData3D.Transparency, 0.75f);
}

TEST(AnimationScript, ADamagedFileGivesAPlayablePathOrChangesNothing) {
  const TemporaryFolder folder;
  ThreeScenes().saveanimation(folder / "a.anix");
  const std::string text = folder.Read("a.anix");
  for (const std::string& foreign :
       {std::string("\1\2\3"), ReplaceAll(text, "ANIX", "INFX"), ReplaceAll(text, "pathpoint", "p")}) {
    TAnimationscript script = ThreeScenes();
    EXPECT_FALSE(script.loadanimation(folder.Write("b.anix", foreign), {}));
    EXPECT_EQ(script.NrPathpoints(), 3);
  }
  for (const std::string& damaged : {ReplaceAll(text, "timemark", "t"), ReplaceAll(text, "10.00000", "-1e999"),
                                     ReplaceAll(text, "1.00000", "nan"), text.substr(0, text.size() / 2)}) {
    TAnimationscript script;
    ASSERT_TRUE(script.loadanimation(folder.Write("b.anix", damaged), {}));
    for (const float time : {0, 4, 100}) EXPECT_TRUE(std::isfinite(script.GetInterpolatedPathpoint(time).camera.tx));
  }
}

}  // namespace
}  // namespace quorvel
