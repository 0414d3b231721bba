/*
 * Buy and Sell look up the slot through SlotOf, change its pieces with BagOps and finish in
 * SetGold. SetGold raises the player's Changed event, so it comes last and listeners find bag and
 * gold already in step. A line that SlotOf refuses changes neither of them.
 */
#include "ui/screens/shop/transaction_screen_apply.h"

#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "net/records/npc_trade_records.h"

namespace QelTransactionScreenApply {
namespace {

QelItemData* SlotOf(const ShopLine& line) {
  auto& bag = QelPlayerState::Current().Inventory;
  const bool valid = line.itemId != 0 && line.count >= 1 && line.bag >= 0 && line.bag < std::ssize(bag);
  return valid ? &bag[line.bag] : nullptr;
}

QelItemData Unused(uint32_t itemId) {
  return {.ItemId = itemId, .Durability = std::clamp(QelItemDatabase::Resolve(itemId).MaxDurability(), 1, INT16_MAX)};
}

}  // namespace

Gold GoldOf(const QelItemTradeResultPacket& result) {
  return result.HasInventoryGold ? Gold(result.InventoryGold()) : std::nullopt;
}

void SetGold(Gold gold) {
  if (!gold) return;
  auto& player = QelPlayerState::Current();
  player.Gold = *gold;
  player.Changed();
}

void Buy(const ShopLine& line, Gold gold, int64_t cost) {
  QelItemData* slot = SlotOf(line);
  if (!slot) return;
  if (slot->IsEmpty() || slot->ItemId == line.itemId) BagOps::AddTo(*slot, Unused(line.itemId), line.count, kFullStack);
  const int64_t had = QelPlayerState::Current().Gold;
  // With 500 gold and no figure from the server, a cost of 120 leaves 380, while a cost of 600 or
  // of 0 leaves 500.
  SetGold(gold.value_or(uint32_t(cost >= 1 && had >= cost ? had - cost : had)));
}

void Sell(const ShopLine& line, Gold gold, int64_t value) {
  QelItemData* slot = SlotOf(line);
  if (!slot) return;
  if (slot->ItemId == line.itemId) BagOps::TakeFrom(*slot, line.count);
  const int64_t sum = QelPlayerState::Current().Gold + std::max<int64_t>(value, 0);
  // The sum is made in 64 bits and capped, since it could pass what 32 bits hold.
  SetGold(gold.value_or(uint32_t(std::min<int64_t>(sum, UINT32_MAX))));
}

}  // namespace QelTransactionScreenApply
