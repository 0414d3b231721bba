/*
 * Passes the stages of a market stall on to the local player and to the counter attached to its
 * node. The player is looked up anew in each call and no state is kept, so a call without a player
 * leaves the world unchanged. Posture and counter are separate: RemoveCounter does not make the
 * player stand up, and StandUp does not detach the counter.
 */
#include "ui/screens/own_stall/stall_keeper.h"

#include "engine/base/log.h"
#include "kit/code_text.h"
#include "ui/screens/market/merchant_stall.h"
#include "world/units/local_player.h"

void StallKeeper::Halt() {
  if (auto* player = QelLocalPlayer::Find()) player->HaltLocalForMerchant();
}

void StallKeeper::Sit() {
  if (auto* player = QelLocalPlayer::Find()) player->SitForMerchant();
}

void StallKeeper::SitDown(std::span<const uint32_t> displayIds, Counter counter) {
  auto* player = QelLocalPlayer::Find();
  if (!player) return LogInfo("[Merchant] INSERT ok but no local player — stall visual skipped");
  player->SitForMerchant();
  QelMerchantStall::AttachLocal(player->node(), displayIds, counter.offline, counter.buying);
}

// Finds the counter below the player's node, where SitDown attached it. Without one the call does
// nothing; it never creates a counter.
void StallKeeper::Display(std::span<const uint32_t> displayIds) {
  const auto* player = QelLocalPlayer::Find();
  if (const auto stall = player ? player->node().Below<QelMerchantStall>() : nullptr) stall->RefreshIcons(displayIds);
}

void StallKeeper::RemoveCounter() {
  if (auto* player = QelLocalPlayer::Find()) QelMerchantStall::DetachLocal(player->node());
}

void StallKeeper::StandUp() {
  if (auto* player = QelLocalPlayer::Find()) player->StandUpAfterMerchant();
}

std::string StallKeeper::BuyingRefusal(int16_t code) {
  static constexpr CodeText kRefusals[] = {{-5, "Cannot open stall in this zone."},
                                           {-4, "Already merchanting."},
                                           {-3, "Cannot open stall while trading."},
                                           {-2, "Cannot open stall while dead."}};
  // TextFor yields an empty text for a code outside the table, and the number is then shown
  // instead: -9 gives "Buying stall open failed (-9)."
  const std::string_view known = TextFor(kRefusals, code);
  return known.empty() ? fmt::format("Buying stall open failed ({}).", code) : std::string(known);
}
