/*
 * Handles the merchant messages in both directions: the stalls of this and other players, the
 * purchases and sales made at them, and the search across stalls. Incoming messages enter through
 * Process, which picks a handler by the first byte; the handlers bring the shared models up to
 * date (merchant registry, own stall, bag, ingress state) and raise game events. The Send methods
 * at the end write the requests. Some answers make sense only with what the request left behind:
 * _purchases keeps what was asked for until Bought takes it, and _closingStall keeps a close
 * pending until Closed or a newly opened stall forgets it.
 */
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "kit/engine.h"
#include "kit/timing.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/texts/notice_colors.h"
#include "model/trade/merchant_registry.h"
#include "model/trade/own_stall.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/message_family.h"
#include "net/records/ingress_state.h"
#include "net/records/merchant_records.h"
#include "net/records/user_info_packet.h"
#include "net/wire/one_line.h"

namespace {

// kMostRows limits both ways: it is the fixed length of a stall that was read, and the limit for
// the lists that are sent.
constexpr int kMostAdvertUnits = 40, kMostRows = 12;
constexpr size_t kMostStalls = 32768;  // as many as there are socket ids
// These follow QelMerchantOpcode::List in the messages of SendSlaveClose and SendSlaveFlag.
constexpr uint8_t kSlaveClose = 4, kSlaveFlag = 5;

int16_t Own() { return QelPlayerState::Current().SocketId; }

// The items that a stall shows, in the order of their places.
template <class Row>
std::vector<uint32_t> ReadDisplay(QelByteBuffer& body, size_t rowSize) {
  std::vector<uint32_t> ids;
  const auto count = body.Get<uint8_t>();
  body.Rows(count, rowSize, [&] {
    // Empty places are left out, so an index here is no slot number: the ids 5, 0, 7 give {5, 7}.
    if (const auto row = body.Get<Row>(); row.ItemId != 0) ids.push_back(row.ItemId);
  });
  return ids;
}
std::vector<uint32_t> ReadDisplay(QelByteBuffer& body) { return ReadDisplay<QelMerchantDisplayItem>(body, 20); }

// The part that selling and buying rows share. Each derived row reads its own wire layout in
// Fields, and Shown turns either into the same list item.
struct StallRow {
  uint8_t Slot = 0;
  uint32_t ItemId = 0;
  int32_t Count = 0, Durability = 0;
  uint8_t PriceType = 0;
  uint32_t Price = 0;
  QelMerchantListItem Shown() const {
    // The last member of the list item is true for price types 1 and 2 alone; 0, 3 and the rest
    // count as coins.
    const bool coins = PriceType != 1 && PriceType != 2;
    return {ItemId, wire::Nearest<uint16_t>(Count), wire::Nearest<uint16_t>(Durability), Price, PriceType, !coins};
  }
};
struct SellingRow : StallRow {
  // The fixed fields up to specialId: 1 + 4 + 4 + 4, two skipped bytes, then 1 + 4 + 4. The
  // special block and the closing 19 bytes come on top.
  static constexpr size_t Size = 24;  // at least
  void Fields(QelRecordIo& io) {
    uint32_t specialId = 0;
    std::shared_ptr<const QelItemSpecialInfo> special;
    io(Slot, ItemId, Count, Durability);
    io.Skip(2);
    io(PriceType, Price, specialId);
    // The block is not kept, but it has to be read: it lies before the closing bytes, and skipping
    // it would shift every row after this one.
    if (specialId != 0) SpecialBlock(io, ItemId, special);
    io.Skip(19);
  }
};
struct BuyingRow : StallRow {
  // Rows of a buying stall have no special block, so the size is exact: 18 bytes of fields and 19
  // skipped.
  static constexpr size_t Size = 37;
  void Fields(QelRecordIo& io) {
    io(Slot, ItemId, Count, Durability, PriceType, Price);
    io.Skip(19);
  }
};
template <class Row>
std::vector<QelMerchantListItem> ReadStall(QelByteBuffer& body) {
  // The result has kMostRows entries whatever the count says, and each row goes to the index of
  // its own slot. Rows for slots 0 and 5 give twelve entries, of which ten keep their defaults. A
  // row with slot 12 or higher is read and dropped; if a slot comes twice, the later row stays.
  std::vector<QelMerchantListItem> stall(kMostRows);
  const auto count = body.Get<uint8_t>();
  body.Rows(count, Row::Size, [&] {
    if (const auto row = body.Get<Row>(); row.Slot < stall.size()) stall[row.Slot] = row.Shown();
  });
  return stall;
}

// Reads one stall of a search page: its socket id and state, then rows of 38 bytes (4 + 10 + 1 + 4
// + 19).
QelMerchantOfficialEntry ReadFound(QelByteBuffer& body) {
  QelMerchantOfficialEntry entry;
  body.Fields(entry.Sid, entry.State);
  const auto count = body.Get<uint8_t>();
  size_t at = 0;
  body.Rows(count, 38, [&] {
    const auto itemId = body.Get<uint32_t>();
    body.Skip(10);
    const auto priceType = body.Get<uint8_t>();
    const auto price = body.Get<uint32_t>();
    body.Skip(19);
    // This leaves only the row, and only after all its bytes are read, so rows beyond the room in
    // the entry do not disturb the next stall on the page.
    if (at == entry.ItemIds.size()) return;
    entry.ItemIds[at] = itemId;
    entry.PriceTypes[at] = priceType;
    entry.Prices[at++] = price;
  });
  // The message carries no name. It is filled in only if the owner is a player known in the world
  // right now; otherwise it keeps its default.
  const auto* owner = QelTargetable::FindByServerId(entry.Sid);
  if (owner && owner->IsPlayer) entry.Name = owner->DisplayName;
  return entry;
}

// Expects in item.Count the number just bought, not the new total. A position outside the bag or
// an empty item changes nothing.
void PutIntoBag(uint8_t bagPos, QelItemData item) {
  auto& player = QelPlayerState::Current();
  if (bagPos >= player.Inventory.size() || item.IsEmpty()) return;
  QelItemData& slot = player.Inventory[bagPos];
  // A stackable item joins what the slot already holds: 7 there and 3 bought make 10, added in 64
  // bits so that the sum cannot overflow. If the slot held something else, the bought count stands
  // alone. What does not stack always counts 1.
  if (!QelItemDatabase::Resolve(item.ItemId).IsStackable())
    item.Count = 1;
  else if (slot.ItemId == item.ItemId)
    item.Count = wire::Nearest<int32_t>(int64_t{slot.Count} + item.Count);
  // The whole slot is replaced, not just its count, so the other fields are those of the new item
  // too. Changed comes last, when the slot is complete.
  slot = std::move(item);
  player.Changed();
}

}  // namespace

struct QelGameClient::Merchant {
  // A sub-code without a case is ignored. Several cases raise their event with a failure value
  // when the body is too short, so that a waiting listener still gets an answer.
  static void Process(QelGameClient& game, QelByteBuffer& body) {
    const auto& events = game.Events;
    switch (const auto sub = body.Opt<uint8_t>()) {
      case QelMerchantOpcode::Open:
        if (body.Has(1)) events.OnMerchantOpenResult(Opened(game, body.Get<int8_t>()));
        return;
      case QelMerchantOpcode::Close:
      case QelMerchantOpcode::BuyClose: return Closed(game, sub, body.Opt<int16_t>());
      case QelMerchantOpcode::ItemAdd: return ItemAdded(events, body);
      case QelMerchantOpcode::ItemCancel: {
        const auto result = body.Opt<int8_t>();
        // The slot byte is read only after a result of 1; any other result reports slot 0.
        return events.OnMerchantItemCancel(result, result == 1 ? body.Opt<uint8_t>() : uint8_t{0});
      }
      case QelMerchantOpcode::ItemList: return List(events, body);
      case QelMerchantOpcode::ItemBuy: return Bought(game, body);
      case QelMerchantOpcode::Insert: return Inserted(events, body);
      case QelMerchantOpcode::TradeCancel: return events.OnMerchantTradeCancel();
      case QelMerchantOpcode::ItemPurchased: return Purchased(events, body);
      case QelMerchantOpcode::RegionItemUpdate:
      case QelMerchantOpcode::BuyingInsertRegion:
      case QelMerchantOpcode::BuyingRegionItemUpdate: return Region(events, sub, body);

      // With no code in the body the result is -1, which Opened does not take for success.
      case QelMerchantOpcode::BuyOpen: return events.OnBuyingMerchantOpenResult(Opened(game, body.Opt<int16_t>(-1)));
      case QelMerchantOpcode::BuyInsert: {
        const auto result = body.Opt<int8_t>(-1);
        // The answer repeats neither advert nor items, so the own stall is entered as a buying one
        // with nothing but its kind.
        if (result == 1) QelMerchantRegistry::Set(Own(), QelMerchantRegistry::Buying, false);
        return events.OnBuyingMerchantInsertResult(result);
      }
      case QelMerchantOpcode::BuyList: {
        // Needs a status of 1, then two bytes of socket id and one of row count. Anything else is
        // reported as stall -1 with an empty list.
        if (body.Opt<uint8_t>() != 1 || !body.Has(3)) return events.OnBuyingMerchantList(-1, {});
        const auto who = body.Get<int16_t>();
        return events.OnBuyingMerchantList(who, ReadStall<BuyingRow>(body));
      }
      case QelMerchantOpcode::BuyBuy: return events.OnBuyingMerchantSellResult(body.Opt<uint8_t>());
      case QelMerchantOpcode::BuyingItemSold: {
        QelBuyingSoldResult sold;
        // A shorter body leaves the defaults in place, and the event is raised all the same.
        if (body.Has(11)) body.Fields(sold.Result, sold.Slot, sold.Count, sold.InvSlot, sold.InvLeft);
        return events.OnBuyingMerchantSold(sold);
      }
      case QelMerchantOpcode::BuyingItemBrought: return Brought(events, body);

      case QelMerchantOpcode::SearchStore: return Search(game, body);
      case QelMerchantOpcode::List: return QelIngressState::Current().ApplySlave(body);
      case QelMerchantOpcode::ListPrices: {
        if (!body.Has(2)) return;
        const auto state = body.Get<int8_t>();
        const auto items = ReadDisplay<QelMerchantRestoreEntry>(body, 18);
        // The state doubles as the stall kind in the registry. A negative one leaves the registry
        // as it was, though the rows have been read.
        if (state >= 0) QelMerchantRegistry::Set(Own(), static_cast<uint8_t>(state), false, {}, items);
        return;
      }
    }
  }

  // ---- Stalls come and go.

  static int16_t Opened(QelGameClient& game, int16_t result) {
    if (result == 1) game._closingStall.Forget();  // the last one is gone, or there could be no new one
    return result;
  }
  static void Closed(QelGameClient& game, uint8_t sub, int16_t who) {
    if (sub == QelMerchantOpcode::Close) LogInfo("[Merchant] CLOSE sid={} me={}", who, Own());
    // An id that is not valid is taken to mean the own stall. The event goes out before
    // ClearLocal, so listeners run while the local entry has not yet been cleared here.
    if (who == Own() || !QelSocketId::IsValid(who)) {
      game._closingStall.Forget();
      game.Events.OnMerchantClosed();
      QelMerchantRegistry::ClearLocal();
    }
    // For the own stall with a positive id both parts run: first the local entry, then the one
    // under its socket id. Ids of 0 and below never reach the registry by number.
    if (who <= 0) return;
    QelMerchantRegistry::Clear(who);
    QelMerchantRegistry::OnMerchantGone(who);
  }
  static void Inserted(const QelGameEvents& events, QelByteBuffer& body) {
    // The advert comes first on the wire. If fewer than three bytes follow it, the message names
    // no stall and counts as the confirmation of the own one.
    const auto advert = OneLine(body.Opt<std::string>());
    if (body.Has(3)) {
      const auto who = body.Get<int16_t>();
      const auto premium = body.Opt<bool>();
      const auto items = body.Has(1) ? ReadDisplay(body) : std::vector<uint32_t>();
      // Ids can be compared only when both are valid. Until then InsertPending decides: if an
      // insert of our own is waiting, this is taken for it.
      const bool unclear = !QelSocketId::IsValid(who) || !QelSocketId::IsValid(Own());
      const bool own = unclear ? QelOwnStall::InsertPending : who == Own();
      LogInfo("[Merchant] INSERT sid={} me={} self={} pending={} items={}", who, Own(), own ? "True" : "False",
              QelOwnStall::InsertPending ? "True" : "False", items.size());
      QelMerchantRegistry::Set(who, QelMerchantRegistry::Selling, premium, advert, items);
      if (!own && !QelTargetable::FindByServerId(who))
        LogInfo("[Merchant] INSERT sid={} not in world yet — stall queued", who);
      // The stall of another player must not clear InsertPending, or the own confirmation that is
      // still to come could no longer be recognised while ids are unclear.
      if (!own) return;
    }
    QelOwnStall::InsertPending = false;
    events.OnMerchantInserted();
  }
  static void Region(const QelGameEvents& events, uint8_t sub, QelByteBuffer& body) {
    if (!body.Has(3)) return;
    const auto who = body.Get<int16_t>();
    const auto items = ReadDisplay(body);
    // Region messages carry no premium flag. For an update it is taken over from the stall already
    // registered; a buying stall that was just put up starts without it.
    const auto* known = sub == QelMerchantOpcode::BuyingInsertRegion ? nullptr : QelMerchantRegistry::TryGet(who);
    const auto kind =
        sub == QelMerchantOpcode::RegionItemUpdate ? QelMerchantRegistry::Selling : QelMerchantRegistry::Buying;
    QelMerchantRegistry::Set(who, kind, known && known->Premium, {}, items);
    events.OnMerchantRegionUpdate(who);
  }
  static void ItemAdded(const QelGameEvents& events, QelByteBuffer& body) {
    const bool done = body.Opt<int8_t>() == 1;
    uint8_t slot = 0;
    if (done && body.Has(20)) {
      // The slot is the twentieth byte after the result. If the body ends earlier, success is
      // still reported, with slot 0.
      body.Skip(19);
      slot = body.Get<uint8_t>();
    }
    LogInfo("[Merchant] ItemAdd ok={} dst={}", done, slot);
    events.OnMerchantItemAddResult(done, slot);
  }

  // ---- What was sold.

  // The pieces of a stack come one by one, and are told once.
  static void TellSale(const std::string& sale) {
    // Both live as long as the program and are shared by all callers. The countdown starts anew
    // with each sale, even one that was not told, so a long run of equal sales gives one line as
    // long as the gaps stay shorter than the countdown. A different text is told at once.
    static std::string last;
    static Countdown justTold;
    if (sale != last || !justTold.Running()) QelMsgBus::System(sale);
    last = sale;
    justTold.Start(1);
  }
  static void Purchased(const QelGameEvents& events, QelByteBuffer& body) {
    if (!body.Has(4)) return;
    const auto itemId = body.Get<uint32_t>();
    const auto buyer = body.Opt<std::string>();
    // Noted before the event is raised, so listeners already find the sale in the ingress state.
    QelIngressState::Current().NoteSlaveSale(itemId);
    events.OnMerchantItemPurchased(itemId, buyer);
    const std::string name = QelNoticeColors::ItemName(itemId);
    TellSale(buyer.empty() ? fmt::format("Sold {}.", name) : fmt::format("{} bought {}.", buyer, name));
  }
  static void Brought(const QelGameEvents& events, QelByteBuffer& body) {
    if (!body.Has(7)) return;
    const auto slot = body.Get<uint8_t>();
    const auto wantedLeft = body.Get<int32_t>();
    const auto seller = body.Get<std::string>();
    events.OnBuyingMerchantBrought(slot, wantedLeft, seller);
    // The message does not say which stall it belongs to, and it carries only what is still
    // wanted, not what was brought. So both stalls are asked, and the one away from here wins if
    // it knows the item. If neither does, the line just says "item".
    const auto away = QelIngressState::Current().NoteBuyingBrought(slot, wantedLeft);
    const auto here = QelOwnStall::NoteBrought(slot, wantedLeft);
    const uint32_t itemId = away.ItemId ? away.ItemId : here.ItemId;
    const std::string what =
        Counted(away.ItemId ? away.Sold : here.Count, itemId ? QelNoticeColors::ItemName(itemId) : "item");
    QelMsgBus::System(seller.empty() ? fmt::format("Received {}.", what)
                                     : fmt::format("{} sold you {}.", seller, what));
  }
  // How many were asked for. Only what stacks comes in numbers.
  static int32_t CountOf(const StallPurchase& purchase, uint32_t itemId) {
    // The answer to a purchase has no count, so the one asked for is used, provided the item is
    // the same and countable. Five asked of a countable item give 5, five of any other give 1, and
    // a request for 0 gives 1.
    const auto item = QelItemDatabase::Resolve(itemId);
    return purchase.itemId == itemId && item.Ok() && item.Basic->ByContable != 0 ? std::max(purchase.count, 1) : 1;
  }
  static void Bought(QelGameClient& game, QelByteBuffer& body) {
    // Taken before any check, so a short or failed answer uses up its request too. Otherwise the
    // next answer would be matched with the wrong purchase.
    const auto purchase = game._purchases.Take().value_or(StallPurchase());
    if (!body.Has(2)) return;
    QelMerchantBuyResult result{.Code = body.Get<int16_t>()};
    // Both events are raised on failure as on success: OnMerchantBuy with the whole result,
    // OnMerchantBuyResult with zeros if it failed.
    if (!result.Ok() || !body.Has(16)) {
      LogInfo("[Merchant] ItemBuy fail code={} remaining={}", result.Code, body.Remaining());
      game.Events.OnMerchantBuy(result);
      return game.Events.OnMerchantBuyResult(false, 0, 0, 0);
    }
    QelItemData item;
    // Fields of the item and of the result are mixed on the wire, so this order must stay as it
    // is.
    body.Fields(item.ItemId, item.Durability, result.MerchLeft, item.Flag, result.MerchSlot, result.InvPos);
    item.SpecialId = body.Opt<uint32_t>();
    QelRecordIo io(body, QelRecordIo::kRead);
    // The block has no place of its own unless SpecialId is set, and it must be read before the
    // soul and the fields behind it.
    if (item.SpecialId != 0) SpecialBlock(io, item.ItemId, item.Special);
    io.Opt(item.Soul, item.ObtainType, item.Serial);
    item.Count = result.Count = CountOf(purchase, item.ItemId);
    result.ItemId = item.ItemId;
    LogInfo("[Merchant] ItemBuy ok item={} bought={} merchLeft={} merchSlot={} invPos={} dur={}", item.ItemId,
            item.Count, result.MerchLeft, result.MerchSlot, result.InvPos, item.Durability);
    // The item is moved away here, so its id and count are copied into the result beforehand. The
    // bag is filled before the events, so listeners see the new contents.
    PutIntoBag(result.InvPos, std::move(item));
    game.Events.OnMerchantBuy(result);
    game.Events.OnMerchantBuyResult(true, result.ItemId, wire::Nearest<uint16_t>(result.Count), result.MerchSlot);
  }

  // ---- Lists.

  static void List(const QelGameEvents& events, QelByteBuffer& body) {
    constexpr int8_t kDone = 1, kBusy = -7;
    const auto result = body.Opt<int8_t>(-1);
    // Only the busy answer brings a text along; the other failures pass an empty one and no stall.
    if (result == kBusy) return events.OnMerchantList(result, QelSocketId::None, {}, body.Opt<std::string>());
    if (result != kDone || !body.Has(3)) return events.OnMerchantList(result, QelSocketId::None, {}, "");
    const auto who = body.Get<int16_t>();
    const auto stall = ReadStall<SellingRow>(body);
    QelMerchantRegistry::Set(who, QelMerchantRegistry::Selling, false);
    events.OnMerchantList(result, who, stall, "");
  }
  // The answer comes in pages; the last one says so.
  static void Search(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Get<uint8_t>();
    if (sub == QelMerchantSearchOpcode::Open || sub == QelMerchantSearchOpcode::Reload) {
      const auto result = body.Get<uint8_t>();
      // Result 3 brings four more bytes, which are read and not used. Results other than 1 are
      // told as failures; a 1 raises nothing, as the stalls follow under List.
      if (result == 3) body.Opt<uint32_t>();
      if (result != 1) game.Events.OnMerchantOfficialFail(result);
    }
    if (sub != QelMerchantSearchOpcode::List) return;
    const auto count = body.Get<uint16_t>();
    body.Rows(count, 4, [&] {
      auto found = ReadFound(body);
      // The stall is read before the limit is checked, so the page is still read to its end when
      // the collection is full.
      if (game._merchantSearch.size() < kMostStalls) game._merchantSearch.push_back(std::move(found));
    });
    // Pages of 50, 50 and 20 stalls, with the flag set on the third, give one event with 120. The
    // exchange leaves the collection empty for the next search.
    if (body.Opt<bool>()) game.Events.OnMerchantOfficialList(std::exchange(game._merchantSearch, {}));
  }
};

QelGameClient::Routes QelGameClient::MerchantRoutes() {
  // The table is static, so it outlives the call that returns it.
  static constexpr Route kRoutes[] = {{Opcode::Merchant, Merchant::Process, "[QelGame] Merchant parse failed: "}};
  return kRoutes;
}

void QelGameClient::SendMerchantOpen() { Send(Opcode::Merchant, QelMerchantOpcode::Open); }
void QelGameClient::SendMerchantClose() { CloseStall(QelMerchantOpcode::Close); }

void QelGameClient::SendMerchantItemAdd(uint32_t itemId, uint16_t count, uint32_t gold, int8_t bagPos, int8_t merchPos,
                                        uint8_t mode, bool isTc) {
  constexpr uint8_t kBalance = 1, kCash = 2, kCoins = 3;
  // A mode from 1 to 3 wins over isTc. Otherwise isTc decides: mode 0 gives 2 with it and 3
  // without it.
  const uint8_t priceType = mode >= kBalance && mode <= kCoins ? mode : isTc ? kCash : kCoins;
  Send(Opcode::Merchant, QelMerchantOpcode::ItemAdd, itemId, uint32_t{count}, gold, bagPos, merchPos, priceType);
}

void QelGameClient::SendMerchantItemCancel(int8_t merchSlot) {
  Send(Opcode::Merchant, QelMerchantOpcode::ItemCancel, merchSlot);
}
void QelGameClient::SendMerchantItemList(int16_t merchantSid) {
  Send(Opcode::Merchant, QelMerchantOpcode::ItemList, merchantSid);
}

void QelGameClient::SendMerchantItemBuy(uint32_t itemId, uint16_t count, int8_t merchSlot, int8_t bagDest) {
  // Noted before sending, so that the request is there when Bought looks for it.
  _purchases.BeginAnother({.itemId = itemId, .count = count});
  Send(Opcode::Merchant, QelMerchantOpcode::ItemBuy, itemId, uint32_t{count}, merchSlot, bagDest);
}

void QelGameClient::SendMerchantInsert(std::string_view advertMessage, bool slave) {
  // The flag goes ahead of the insert and is sent each time, also when it is false, so no earlier
  // value carries over.
  SendSlaveFlag(slave);
  Send(Opcode::Merchant, QelMerchantOpcode::Insert, Left(advertMessage, kMostAdvertUnits));
}

void QelGameClient::SendMerchantTradeCancel() { Send(Opcode::Merchant, QelMerchantOpcode::TradeCancel); }

void QelGameClient::SendBuyingMerchantOpen() { Send(Opcode::Merchant, QelMerchantOpcode::BuyOpen); }

void QelGameClient::SendBuyingMerchantInsert(std::span<const QelBuyingMerchantEntry> entries, bool slave) {
  SendSlaveFlag(slave);
  Send(Opcode::Merchant, QelMerchantOpcode::BuyInsert, ListOf<uint8_t>(entries, kMostRows));
}

void QelGameClient::SendBuyingMerchantItemList(int16_t merchantSid) {
  Send(Opcode::Merchant, QelMerchantOpcode::BuyList, merchantSid);
}

void QelGameClient::SendBuyingMerchantSell(int8_t invIdx, int8_t merchantIdx, int32_t count) {
  Send(Opcode::Merchant, QelMerchantOpcode::BuyBuy, invIdx, merchantIdx, count);
}

void QelGameClient::SendBuyingMerchantClose() { CloseStall(QelMerchantOpcode::BuyClose); }

// A stall that stands trades on until the server has closed it. Of a draft it may say nothing.
void QelGameClient::CloseStall(uint8_t sub) {
  Send(Opcode::Merchant, sub);
  // A pending close is noted only for a registered stall or when one is already pending, which is
  // then begun again. For a mere draft the answer might never come, and the close would stay
  // pending.
  if (QelMerchantRegistry::TryGet(Own()) || _closingStall.Peek()) _closingStall.Begin(sub);
}

void QelGameClient::SendMerchantSearchOpen(uint32_t skillId, bool reload) {
  Send(Opcode::Merchant, QelMerchantOpcode::SearchStore,
       reload ? QelMerchantSearchOpcode::Reload : QelMerchantSearchOpcode::Open, skillId);
}

void QelGameClient::SendMerchantSearchMove(int16_t targetSid) {
  // Search has no branch for Move, so nothing is reported back through it.
  Send(Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::Move, targetSid);
}

void QelGameClient::SendMerchantRestore(int8_t state, std::span<const QelMerchantRestoreEntry> entries) {
  // The same layout that ListPrices reads: a signed state, a count of one byte, then the entries.
  Send(Opcode::Merchant, QelMerchantOpcode::Restore, state, ListOf<uint8_t>(entries, kMostRows));
}

void QelGameClient::SendSlaveFlag(bool slave) { Send(Opcode::Merchant, QelMerchantOpcode::List, kSlaveFlag, slave); }
void QelGameClient::SendSlaveClose() { Send(Opcode::Merchant, QelMerchantOpcode::List, kSlaveClose); }
