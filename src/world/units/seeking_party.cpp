/*
 * Puts the party search of a player above its head or takes it away. Show handles the own
 * character here and passes everybody else to the user world.
 */
#include "world/units/seeking_party.h"

#include "kit/engine.h"
#include "model/units/player_state.h"
#include "world/nameplates/nameplate.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

void QelSeekingParty::Show(int16_t socketId, uint8_t needParty) {
  const auto& player = QelPlayerState::Current();
  if (socketId != player.SocketId) return QelUserWorld::Ensure().HandleNeedParty(socketId, needParty);
  if (Node* body = QelWorldBootstrap::OwnBody()) ApplyNeedParty(QelNameplate::Ensure(*body), needParty, player.Level);
}

void QelSeekingParty::ClearOverhead(int16_t socketId) {
  // Zero and negative ids stand for nobody here and are ignored.
  if (socketId > 0) Show(socketId, NeedNone);
}

void QelSeekingParty::ApplyNeedParty(QelNameplate& plate, uint8_t needParty, int level) {
  if (IsSeeking(needParty))
    plate.SetInfoString(FormatInfo(level), {0, 1, 0});
  else
    plate.ClearInfoString();
}

std::string QelSeekingParty::FormatInfo(int level) {
  // The range is cut at both ends: level 5 gives 0 ~ 13 and level 80 gives 72 ~ 83.
  constexpr int kReach = 8, kMostLevel = 83;
  return fmt::format("Seeking Party : Level {} ~ {}", std::max(level - kReach, 0),
                     std::min(level + kReach, kMostLevel));
}
