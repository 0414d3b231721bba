/*
 * Tracks whether the server collects loot for the player, which depends on the item in the
 * familiar's slot. That item may be recorded among the worn gear or in Item, and
 * HasAutoLootEquipped accepts either. RequestAutoLoot asks the server, SetAutoLoot takes its
 * answer, and a change of item or connection drops both the state and the open request.
 */
#include "items/service/pet_loot.h"

#include "data/rows/item_rows.h"
#include "engine/base/text.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/game_scope.h"
#include "net/records/in_flight.h"
#include "net/session/net_session.h"

static InFlight<> asked;  // for the server to collect

static const QelItemData& PetSlot(const QelPlayerState& player) {
  return player.Equipped[QelInventoryLayout::Shoulder];
}

static const EndsWith connection{GameScope::Connection, QelPetLoot::Clear};  // the next one tells it again

namespace QelPetLoot {

bool IsLootItem(uint32_t itemId) {
  constexpr uint8_t kFamiliarLootClass = 170;
  if (IsAutoLootId(itemId)) return true;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && (item.Basic->ByClass == kFamiliarLootClass || item.Basic->ByAttachPoint == ItemSlotPetScroll);
}

bool IsAutoLootId(uint32_t itemId) {
  // Whole-number division drops the last three digits, so 700012000 to 700012999 all count.
  if (itemId / 1000 == AutoLootItemId / 1000) return true;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && ContainsFold(item.Basic->SzName, "Automatic Looting");
}

bool HasAutoLootEquipped() {
  return IsAutoLootId(PetSlot(QelPlayerState::Current()).ItemId) || IsAutoLootId(Item.ItemId);
}
bool FamiliarInPetSlot(const QelPlayerState& player) { return QelItemDatabase::IsFamiliar(PetSlot(player).ItemId); }

void SetItem(const QelItemData& item) {
  Item = item;
  if (item.ItemId != AutoLootItemId) {
    AutoLoot = false;
    // Otherwise a request for the former item would keep RequestAutoLoot from asking again.
    asked.Forget();
  }
  QelPlayerState::Current().Changed();
}

void SetAutoLoot(bool on) {
  // The item may have been taken off while the answer was on its way.
  AutoLoot = on && HasAutoLootEquipped();
  asked.Take();
}

void RequestAutoLoot() {
  QelGameClient* game = AutoLoot || asked.Busy() || !HasAutoLootEquipped() ? nullptr : GameClient(Gate::Connected);
  if (!game) return;
  asked.Begin();
  game->SendPetAutoLoot();
}

void Clear() {
  Item = {};
  AutoLoot = false;
  asked.Forget();
}

}  // namespace QelPetLoot
