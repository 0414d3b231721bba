// All that a nameplate shows of its unit. Empty texts, missing sprites and symbol 0 are left out.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

namespace engine {
struct Sprite;
}

struct QelNameplateContent {
  struct Line {
    std::string text;
    Color color;
  };

  Line name, clan, tag, info;
  std::optional<Color> leaderLine;  // under the name
  std::shared_ptr<Sprite> clanMark, userMark;
  bool novice = false;
  bool partyLeader = false;
  int dragonSymbol = 0;
  int loyaltySymbol = 0;
  int kingSymbol = 0;
  int castleSymbol = 0;
  int emblemNation = 0;
  int emblemFrame = 0;  // where its animation begins
};
