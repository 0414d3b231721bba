/*
 * Covers what the character carries, trades, stores and upgrades, turning server replies into
 * events and the player's actions into packets. Replies reach Items through the table that
 * ItemRoutes returns. A finished arrange and a finished repair also change QelPlayerState
 * directly, while gold, cash and durability changes are handed to listeners without being stored
 * here. Fixed requests leave in one Send call; those with a list or an optional field are put
 * together in a QelPacket and then sent through the socket.
 */
#include "engine/base/log.h"
#include "kit/engine.h"
#include "model/chat/msg_bus.h"
#include "model/trade/shop_catalog.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/message_family.h"
#include "net/records/ingress_state.h"
#include "net/records/item_change_records.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/loot_records.h"
#include "net/records/npc_trade_records.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"
#include "net/wire/request_codes.h"

namespace {

constexpr uint8_t kMoveItem = 1, kArrange = 2;
constexpr uint8_t kBuy = 1, kSell = 2;
// SendVipMove compares its opcode with the deposit and withdraw codes too, so a change to them
// affects both kinds of warehouse.
constexpr uint8_t kOpenWarehouse = 1, kDeposit = 2, kWithdraw = 3;
constexpr uint8_t kVipRemovePassword = 9, kVipEnterPassword = 11;

// Whether the character has something in a slot that the server names.
bool Occupied(uint8_t district, uint8_t index) {
  const auto& player = QelPlayerState::Current();
  // The bounds test comes first, so an index past the end counts as an empty slot and is not read.
  const auto has = [index](const auto& slots) { return index < slots.size() && !slots[index].IsEmpty(); };
  switch (district) {
    case 0: return has(player.Equipped);
    case 1: return has(player.Inventory);
    case 3: return has(player.Cospre);
    case 4: return has(player.MagicBags);
  }
  // A district without a case above counts as having nothing in it.
  return false;
}

}  // namespace

// Where a handler changes the player, it calls Changed before it raises its event, so listeners
// find the new values already in place.
struct QelGameClient::Items {
  static void Move(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Get<QelItemMoveResult>();
    if (result.Op == QelItemMoveResult::Arrange) {
      if (result.ArrangeOk) {
        auto& player = QelPlayerState::Current();
        // Writes as many slots as the reply holds, so Inventory must be at least that long. A
        // failed arrange leaves the bag as it was and still raises the event, with false.
        std::ranges::copy(result.Arranged, player.Inventory.begin());
        player.Changed();
      }
      return game.Events.OnItemArrange(result.ArrangeOk);
    }
    game.Events.OnItemMoveResult(result.Result);
    // The plain result goes out first; the stats follow as a second event when the reply carries
    // them.
    if (result.HasStats) game.Events.OnItemMoveStats(result);
  }
  static void CountChange(QelGameClient& game, QelByteBuffer& body) {
    const auto count = body.Get<uint8_t>();
    body.Rows(count, 6, [&] {
      // Read is given Occupied so that it can ask about the slot an entry names. An entry for
      // which it returns nothing raises no event, and the remaining rows go on.
      if (const auto entry = QelItemCountChangeEntry::Read(body, Occupied)) game.Events.OnItemCountChange(*entry);
    });
  }
  static void Gold(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kStallPayout = 1, kBalance = 1, kCash = 2;
    const auto change = body.Get<QelGoldChangePacket>();
    const auto& player = QelPlayerState::Current();
    // The payout is noted in addition to the normal handling, not in place of it. SubOpcode and
    // PriceType are separate fields, so a 1 means a payout in the first and the balance in the
    // second.
    if (change.SubOpcode == kStallPayout) QelIngressState::Current().NoteSlavePayout(change.PriceType, change.Amount);
    // OnCashChange takes cash and balance together, so the one that did not change is filled in
    // from the player. With Gold() at 500, type 2 raises (500, TlBalance), type 1 raises
    // (TovrikCash, 500), and other types raise OnGoldChange(500).
    if (change.PriceType == kCash) return game.Events.OnCashChange(change.Gold(), player.TlBalance);
    if (change.PriceType == kBalance) return game.Events.OnCashChange(player.TovrikCash, change.Gold());
    game.Events.OnGoldChange(change.Gold());
  }
  static void Repair(QelGameClient& game, QelByteBuffer& body) {
    const bool done = body.Opt<bool>();
    // The amount is signed on the wire while the player's gold is unsigned, hence the conversion.
    const auto gold = wire::Nearest<uint32_t>(body.Opt<int32_t>());
    // Gold is stored after a successful repair alone. After a failure the event still carries the
    // amount received, so listeners must look at `done` first.
    if (done) {
      QelPlayerState::Current().Gold = gold;
      QelPlayerState::Current().Changed();
    }
    game.Events.OnItemRepair(done, gold);
    QelMsgBus::System(done ? "Repair success" : "Repair failed");
  }
  static void Shop(QelGameClient& game, QelByteBuffer& body) {
    const auto shop = body.Get<QelTradeNpcPacket>();
    // The catalog gets its pages before the event, so a shop window opened by a listener can read
    // them from there.
    QelShopCatalog::SetServerPages(shop.Items);
    LogInfo("[QelGame] ItemTradeStart items={} remain={}", shop.Items.size(), body.Remaining());
    game.Events.OnTradeNpc(shop);
  }
  static void Seal(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kSecondPassword = 5;
    // Other seal codes are ignored. Code 5 is the one SendSecondPassword sends, and its answer
    // comes back here.
    if (!body.Has(3) || body.Get<uint8_t>() != kSecondPassword) return;
    // One byte lies between the code and the result and is not used.
    body.Skip(1);
    game.Events.OnSecondPassword(body.Get<uint8_t>());
  }
  static void BundleDrop(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    switch (sub) {
      case 1: return RaiseParsed(game.Events.OnItemDrop, body);
      case 2:
        // The packet is parsed when somebody listens; otherwise the rest of the body stays unread.
        if (game.Events.OnBundleOpen.Any()) game.Events.OnBundleOpen(QelBundleOpenPacket::Read(body));
        return;
      case 3: return RaiseParsed(game.Events.OnItemGet, body);
      // Loot options go into the ingress state, and no event is raised here. Like the cases above
      // it returns, so the log line below is reached by unknown codes alone.
      case 4: return QelIngressState::Current().ApplyLootOptions(body);
    }
    LogInfo("[QelGame] ItemBundleDrop sub={} ignored ({} B)", sub, body.Remaining());
  }
  static void Durability(QelGameClient& game, QelByteBuffer& body) {
    // Five bytes are one for the slot and four for the value; a shorter body is dropped without an
    // event.
    if (!body.Has(5)) return;
    // Read in a statement of its own, because C++ does not fix the order in which arguments are
    // evaluated and the slot must leave the body before the value.
    const auto slot = body.Get<uint8_t>();
    game.Events.OnDurabilityChange(slot, body.Get<int32_t>());
  }
  static void Destroy(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Opt<uint8_t>();
    LogInfo("[QelGame] ItemDestroy result={}", result);
    game.Events.OnItemDestroyResult(result);
  }
  static void Weight(QelGameClient& game, QelByteBuffer& body) {
    // As with bundles, nothing is parsed while nobody listens.
    if (game.Events.OnWeightChange.Any()) game.Events.OnWeightChange(body.Get<QelWeightChangePacket>().Weight());
  }
};

QelGameClient::Routes QelGameClient::ItemRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::ItemMove, Items::Move},
      {Opcode::ItemCountChange, Items::CountChange, "[QelGame] ItemCountChange parse failed: "},
      {Opcode::GoldChange, Items::Gold},
      {Opcode::ItemRepairRequest, Items::Repair},
      {Opcode::ItemTradeStart, Items::Shop, "[QelGame] ItemTradeStart parse failed: "},
      {Opcode::ItemSeal, Items::Seal},
      {Opcode::NpcTrade, Raise<&QelGameEvents::OnItemTradeResult>, "[QelGame] NpcTrade parse failed: "},
      {Opcode::ItemBundleDrop, Items::BundleDrop, "[QelGame] ItemBundleDrop parse failed: "},
      {Opcode::DurabilityChange, Items::Durability},
      {Opcode::ItemDestroy, Items::Destroy},
      {Opcode::Warehouse, Raise<&QelGameEvents::OnWarehouse>, "[QelGame] Warehouse parse failed: "},
      {Opcode::ItemWeightChange, Items::Weight},
      {Opcode::ItemUpgrade, Raise<&QelGameEvents::OnItemUpgrade>, "[QelGame] ItemUpgrade parse failed: "},
      {Opcode::VipStorage, Raise<&QelGameEvents::OnVipWarehouse>},
  };
  return kRoutes;
}

void QelGameClient::SendItemMove(uint8_t dir, uint32_t itemId, uint8_t srcPos, uint8_t destPos) {
  LogInfo("[ItemMove] send dir={} item={} src={} dst={}", dir, itemId, srcPos, destPos);
  Send(Opcode::ItemMove, kMoveItem, dir, itemId, srcPos, destPos);
}

void QelGameClient::SendItemArrange() { Send(Opcode::ItemMove, kArrange); }

void QelGameClient::SendItemRemove(uint8_t district, uint8_t index, uint32_t itemId) {
  Send(Opcode::ItemDestroy, district, index, itemId);
}

void QelGameClient::SendBundleOpen(uint32_t bundleId) { Send(Opcode::ItemBundleDrop, QelBundleOpcode::Open, bundleId); }

void QelGameClient::SendItemGet(uint32_t bundleId, uint32_t itemId, uint16_t slotId) {
  Send(Opcode::ItemBundleDrop, QelBundleOpcode::Take, bundleId, itemId, slotId);
}

void QelGameClient::SendItemTradeBuy(int16_t npcServerId, uint32_t itemId, uint8_t invPos, int16_t count) {
  // The count is widened first because the type handed to Send decides how the field is written,
  // and buying uses 32 bits for it.
  const int32_t wide = count;
  Send(Opcode::NpcTrade, kBuy, npcServerId, uint8_t{1}, itemId, invPos, wide);
}

void QelGameClient::SendItemTradeSell(int16_t npcServerId, uint32_t itemId, int8_t invPos, int16_t count) {
  // One sale is a list of one. The temporary array lives until the call returns, so the span over
  // it stays valid throughout.
  SendItemTradeSellMany(npcServerId, std::array{QelItemPick{itemId, invPos, count}});
}

void QelGameClient::SendItemTradeSellMany(int16_t npcServerId, std::span<const QelItemPick> picks) {
  // The number of picks travels as one byte. Of 300 picks the first 255 are sent with a count of
  // 255; without the cut the byte would wrap to 44 while 300 rows followed.
  picks = picks.first(std::min<size_t>(picks.size(), 255));
  QelPacket packet(Opcode::NpcTrade, kSell, npcServerId, static_cast<uint8_t>(picks.size()));
  for (const QelItemPick& pick : picks) packet.Body.Put(pick.ItemId, pick.BagPos, pick.Count);
  _socket->Send(packet);
}

void QelGameClient::SendItemRepair(uint8_t pos, uint8_t slot, int16_t npcServerId, uint32_t itemId) {
  LogInfo("[QelGame] SendItemRepair pos={} slot={} npc={} item={}", pos, slot, npcServerId, itemId);
  Send(Opcode::ItemRepairRequest, pos, slot, npcServerId, itemId);
}

void QelGameClient::SendWarehouseOpen(int16_t npcSid) {
  const auto target = QelTargetable::Current;
  // An id of 0 means the current target, provided it is a neutral NPC. With no such target the 0
  // is sent as it stands.
  if (npcSid == 0 && target && target->IsNeutralNpc()) npcSid = target->ServerId;
  Send(Opcode::Warehouse, kOpenWarehouse, npcSid);
}

void QelGameClient::SendWarehouseInput(int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t startPos,
                                       uint8_t destPos, uint32_t count) {
  // The count is unsigned here and signed on the wire, so a value above 2147483647 has no exact
  // counterpart and must go through the conversion.
  const auto wide = wire::Nearest<int32_t>(count);
  Send(Opcode::Warehouse, kDeposit, npcServerId, itemId, page, startPos, destPos, wide);
}

void QelGameClient::SendWarehouseOutput(int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t startPos,
                                        uint8_t destPos, uint32_t count) {
  const auto wide = wire::Nearest<int32_t>(count);
  Send(Opcode::Warehouse, kWithdraw, npcServerId, itemId, page, startPos, destPos, wide);
}

void QelGameClient::SendWarehouseMove(uint8_t op, int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t srcPos,
                                      uint8_t destPos) {
  // The caller picks the operation. No count is sent, unlike in a deposit or a withdrawal.
  Send(Opcode::Warehouse, op, npcServerId, itemId, page, srcPos, destPos);
}

void QelGameClient::SendVipOpen(int16_t npcServerId, const std::string& password) {
  Send(Opcode::VipStorage, QelVipWarehousePacket::Open, npcServerId);
  // The password follows as a second packet, after the one that opens the storage. An empty one
  // sends the opening request alone.
  if (!password.empty()) SendVipPassword(kVipEnterPassword, password);
}

void QelGameClient::SendVipPassword(uint8_t opcode, const std::string& password) {
  SendSecret(Opcode::VipStorage, opcode, password);
}

void QelGameClient::SendVipUseVault(int16_t npcServerId, uint32_t keyItemId, uint8_t bagPos) {
  Send(Opcode::VipStorage, QelVipWarehousePacket::UseKey, npcServerId, keyItemId, uint8_t{0}, bagPos, uint8_t{0});
}

void QelGameClient::SendVipMove(uint8_t opcode, int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t srcPos,
                                uint8_t destPos, uint16_t count) {
  QelPacket packet(Opcode::VipStorage, opcode, npcServerId, itemId, page, srcPos, destPos);
  const int32_t wide = count;
  // Deposits and withdrawals alone carry a count, as 32 bits at the end. For other opcodes the
  // argument is ignored and the packet stops after destPos.
  if (opcode == kDeposit || opcode == kWithdraw) packet.Body.Put(wide);
  _socket->Send(packet);
}

void QelGameClient::SendVipCancelPassword() { Send(Opcode::VipStorage, kVipRemovePassword); }

void QelGameClient::SendItemUpgrade(uint8_t subOpcode, uint8_t upgradeType, int16_t npcSid,
                                    std::span<const QelItemPick> slots) {
  // Accessories keep the caller's order. Otherwise everything after the first pick is sorted: ids
  // 900, 0, 20, 50 leave as 900, 50, 20, 0. Picks with equal ids keep their order among
  // themselves, and with two picks or fewer there is nothing to sort.
  const bool accessory = subOpcode == QelItemUpgradePacket::UpgradeAccessory;
  // A copy, since sorting and resizing must not touch the caller's list.
  std::vector<QelItemPick> picks(slots.begin(), slots.end());
  // The first is the item; the server wants its materials by falling id, the empty ones last.
  if (!accessory && picks.size() > 2)
    std::ranges::stable_sort(picks.begin() + 1, picks.end(), std::greater(), &QelItemPick::ItemId);
  // Counted before the list is padded, so the log shows what the caller really put in, leaving out
  // entries with id 0.
  const auto filled = std::ranges::count_if(picks, [](const QelItemPick& pick) { return pick.ItemId != 0; });
  const std::string first = picks.empty() ? "" : fmt::format(" item={} pos={}", picks[0].ItemId, picks[0].BagPos);
  LogInfo("[QelGame] SendItemUpgrade op={} type={} npc={} filled={}{}", subOpcode, upgradeType, npcSid, filled, first);
  // No count is written, so the list has a fixed length: 5 entries for accessories, 10 for the
  // rest. Four picks for a weapon-like upgrade gain six default entries, and picks beyond the
  // limit are cut off.
  picks.resize(accessory ? 5 : 10);
  QelPacket packet(Opcode::ItemUpgrade, subOpcode, upgradeType, npcSid);
  for (const QelItemPick& pick : picks) packet.Body.Put(pick.ItemId, pick.BagPos);
  _socket->Send(packet);
}

void QelGameClient::SendPieceChange(int16_t npcSid, uint32_t itemId, uint8_t bagSlot, uint8_t destType,
                                    uint16_t exchangeCount, std::span<const uint32_t> selected) {
  LogInfo("[QelGame] SendPieceChange npc={} item={} slot={} dest={} count={} sel={}", npcSid, itemId, bagSlot, destType,
          exchangeCount, selected.size());
  Send(Opcode::ItemUpgrade, QelItemUpgradePacket::PieceChange, npcSid, itemId, bagSlot, destType, exchangeCount,
       ListOf<uint16_t>(selected));
}

void QelGameClient::SendRadozozExchange(int16_t npcSid, uint32_t itemId, int bagPos) {
  const auto& bag = QelPlayerState::Current().Inventory;
  // The position is signed so that a caller may pass a negative one. It must be checked before the
  // bag is indexed.
  const bool inBag = bagPos >= 0 && bagPos < static_cast<int>(bag.size());
  // The whole stack is exchanged at once: a slot holding 40 gives 40. A position outside the bag,
  // or a slot with a count below 1, gives 1.
  const int32_t stack = inBag ? std::max(bag[bagPos].Count, 1) : 1;
  // A negative position is sent as slot 0, since the field has no sign. The destination is 0 and
  // no items are selected.
  SendPieceChange(npcSid, itemId, static_cast<uint8_t>(std::max(bagPos, 0)), 0, wire::Nearest<uint16_t>(stack), {});
}

void QelGameClient::SendPieceChangeItemList(uint32_t itemId) {
  Send(Opcode::ItemUpgrade, QelItemUpgradePacket::PieceChangeList, itemId);
}

void QelGameClient::SendItemMix(int16_t npcSid, uint32_t shadowItemId, uint8_t shadowSlot,
                                std::span<const QelItemPick> picks) {
  // Ten picks at most, cut before the count byte is taken, so the count and the rows agree: 12
  // picks send a 10 and ten rows.
  picks = picks.first(std::min<size_t>(picks.size(), 10));
  QelPacket packet(Opcode::ItemUpgrade, QelItemUpgradePacket::Mix, npcSid, shadowItemId, shadowSlot,
                   static_cast<uint8_t>(picks.size()));
  // The bag position goes ahead of the item id here, the reverse of the order used for selling and
  // upgrading.
  for (const QelItemPick& pick : picks) packet.Body.Put(pick.BagPos, pick.ItemId, pick.Count);
  _socket->Send(packet);
}

void QelGameClient::SendItemCrash(uint32_t itemId, uint8_t bagPos, int16_t npcSid) {
  // The NPC comes last in this request, while the other upgrade requests that name one put it
  // ahead of the item.
  Send(Opcode::ItemUpgrade, QelItemUpgradePacket::Crash, itemId, bagPos, npcSid);
}
