#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace quorvel {

enum TitleWord { twWith, twComparison, twCut, twBirdsEye, twWind, twSun, twAboveTerrain, twAbsolute, twRelative };

// The words of generated titles: informal, German, English, French.
inline constexpr const char* MapTitleWords[9][4] = {
    {" unund ", " mit ", " with ", " et "},
    {"DaGuckste ", "Vergleich ", "Comparison ", "Comparaison "},
    {" Schnipp-Schnapp  at", " Schnitt bei", " Cut at", " section a"},
    {" Von oben geguckt", " Vogelperspektive aus", " Birds Eye view from", " Perspective à vol d´oiseau de"},
    {"Puust", "Wind", "Wind", "Vent"},
    {"Brenn", "Sonne", "Sun", "Soleil"},
    {"übnHügel", " über Gelände", " above terrain", " sur terrain"},
    {"reAnders", "absoluter Unterschied ", "absolute difference ", "déviation absolue "},
    {"vollanderes", "relativer Unterschied ", "relative difference ", "déviation relative "}};

inline std::string MapTitleWord(TitleWord word, int language) {
  return MapTitleWords[word][std::clamp(language, 0, 3)];
}

// The variable that a run has named a legend after.
inline std::string_view NameInTitle(std::string_view title) {
  for (const TitleWord comparison : {twAbsolute, twRelative})
    for (const std::string_view word : MapTitleWords[comparison])
      if (title.starts_with(word)) title.remove_prefix(word.size());
  return title;
}

}  // namespace quorvel
