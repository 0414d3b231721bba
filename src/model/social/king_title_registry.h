#pragma once
#include "engine/base/text.h"
#include "engine/scene/event.h"
#include "kit/engine.h"

// Who is a king: from the server that the player picked, and from the game server's message about kings.
class QelKingTitleRegistry {
 public:
  static inline std::string RizadKing, VarevadKing;  // of nation 1 and 2, by the picked server
  static inline Event<> Changed;

  static void SetFromLogin(const std::string& rizad, const std::string& varevad);
  static void SetLiveCandidates(std::span<const std::string> names);  // kings of whichever nation they are
  static bool IsKing(std::string_view playerName, uint8_t nation);

 private:
  static inline FoldSet _live;
};
