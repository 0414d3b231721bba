/*
 * Holds the program's one set of quality settings and overwrites three of them, besides the level
 * itself, from a table with a row per level.
 */
#include "engine/render/quality.h"

namespace engine {

Quality quality;

void Quality::SetLevel(int wanted) {
  struct Level {
    Shadows shadows;
    float shadowDistance;
    float lodBias;
  };
  constexpr Level kPresets[kLevels] = {
      {.shadows = Shadows::Off, .shadowDistance = 10, .lodBias = 0.3f},
      {.shadows = Shadows::Off, .shadowDistance = 15, .lodBias = 0.4f},
      {.shadows = Shadows::Hard, .shadowDistance = 20, .lodBias = 0.7f},
      {.shadows = Shadows::Soft, .shadowDistance = 40, .lodBias = 1},
      {.shadows = Shadows::Soft, .shadowDistance = 70, .lodBias = 1.5f},
      {.shadows = Shadows::Soft, .shadowDistance = 150, .lodBias = 2},
  };
  // The clamp comes before the table is indexed: a wanted 9 reads row 5, a wanted -1 row 0.
  level = std::clamp(wanted, 0, kLevels - 1);
  shadows = kPresets[level].shadows;
  shadowDistance = kPresets[level].shadowDistance;
  lodBias = kPresets[level].lodBias;
}

}  // namespace engine
