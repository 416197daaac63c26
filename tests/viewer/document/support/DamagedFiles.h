#pragma once

#include <gtest/gtest.h>

#include <random>

#include "tests/common/TemporaryFolder.h"
#include "tests/viewer/document/support/SampleMap.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/document/files/MapFiles.h"

namespace quorvel {

// Cuts and scrambles a map file from a place on, and loads it as a map and as a style. A cut file must bring a message;
// a file that brings one must leave the open map as it was, and any other a map that can be drawn.
inline void ExpectDamageToBeSurvived(const std::string& whole, std::size_t from, const std::string& extension) {
  const TemporaryFolder folder;
  QImage picture(58, 42, QImage::Format_RGB32);
  std::mt19937 random;
  const auto place = [&] { return from + random() % (whole.size() - from); };
  for (int round = 0; round < 300; ++round) {
    const bool cut = round % 3 == 0, styleOnly = round % 5 == 0;
    std::string bytes = cut ? whole.substr(0, round < 30 ? round : place()) : whole;
    for (int n = 0; !cut && n < 1 + round % 4; ++n) bytes[place()] = static_cast<char>(random());
    SCOPED_TRACE(round);

    if (round % 10 == 0) SampleMap(3, 5, round % 20 / 5);
    const Listing before(*GlobalMap);
    ScriptedUser user;
    const bool loaded = LoadAnyMapFile(folder.Write("damaged" + extension, bytes), styleOnly);
    EXPECT_FALSE(cut && loaded);
    EXPECT_TRUE(loaded || (user.Seen.size() == 1 && Listing(*GlobalMap).all == before.all));
    ASSERT_TRUE(ArraysFitTheGrid(*GlobalMap));
    GlobalMap->PlotOn(picture);
  }
}

}  // namespace quorvel
