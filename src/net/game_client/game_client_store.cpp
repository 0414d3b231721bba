/*
 * Runs the in-game shop, capes and the daily reward: it reads the server's answers and writes the
 * requests. Store::Process takes the sub-opcode and Take chooses a reader, which fills QelZurStore
 * with the catalog, offers and refunds, passes money to QelPlayerState and raises events. Requests
 * read the same store back, so item ids for a purchase or refund are found only after the lists
 * have arrived. Some successes trigger a follow-up request, such as the refund list after a refund
 * or the balance after a voucher.
 */
#include "engine/base/log.h"
#include "kit/code_text.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/message_family.h"
#include "net/records/daily_reward_packet.h"
#include "net/records/inventory_layout.h"
#include "net/records/store_package_layouts.h"
#include "net/records/worn_cape.h"
#include "net/records/zur_store.h"

namespace {

constexpr uint8_t kDone = 1, kTooSoon = 5, kCapeShop = 26;  // results of the shop
constexpr uint8_t kCapeChange = 1, kCapeState = 3;          // groups of cape messages
constexpr uint8_t kPersonalCape = 1;

// Keyed by the sub-opcode, since success has one result code for all operations; the refusals
// below are keyed by the result.
constexpr CodeText kDoneTexts[] = {
    {QelStoreOpcode::Buy, "Purchase complete."},
    {QelStoreOpcode::BuyBasket, "Purchase complete."},
    {QelStoreOpcode::Refund, "Item refunded."},
    {QelStoreOpcode::BalanceExchange, "Balance exchanged."},
    {QelStoreOpcode::PromotionCheck, "Promotion accepted."},
    {QelStoreOpcode::UseEsn, "ESN Code has used successfully."},
    {QelStoreOpcode::ItemExchange, "Package exchanged."},
};

constexpr CodeText kRefusals[] = {
    {2, "Item not found!"},
    {3, "Insufficient balance!"},
    {4, "Not enough slot."},
    {kTooSoon, "Please wait 1 second and try again."},
    {6, "Gift player is not in the game."},
    {7, "Item refund failed!"},
    {8, "Item is countable!"},
    {9, "Balance exchange is not found!"},
    {10, "System error, please contact customer support!"},
    {11, "Invalid ESN/Promotion code!"},
    {12, "Balance product is not found!"},
    {13, "Game cash product is not found!"},
    {14, "Promotion product is not found!"},
    {15, "This code is already used!"},
    {16, "This code is already used on this account!"},
    {17, "Code usage limit has expired!"},
    {18, "Code time limit has expired!"},
    {19, "Exchanged item not found!"},
    {20, "Premium exchange failed!"},
    {21, "ESN has not been assigned to this account!"},
    {kCapeShop, ""},  // a window opens instead
    {27, "ESN usage has been disabled for this server."},
    {28, "ESN has not been assigned to this server!"},
};

std::string_view StoreResultText(uint8_t result, uint8_t sub) {
  if (result == kDone) return TextFor(kDoneTexts, sub);
  // Result 5 normally speaks of 1 second; for vouchers the wait is 10, so this check must come
  // before the table lookup.
  if (result == kTooSoon && sub == QelStoreOpcode::UseEsn) return "Please wait 10 seconds and try again!";
  // A code missing from the table, such as 29, gets the general text. Result 26 has an empty entry
  // precisely so that it does not.
  return TextFor(kRefusals, result, "Store operation failed!");
}

void Tell(const QelGameEvents& events, uint8_t result, uint8_t sub) {
  // This result opens a window through its event, so no chat message is written.
  if (result == kCapeShop) return events.OnCapeShop();
  QelMsgBus::System(StoreResultText(result, sub));
}

std::string Dump(const QelByteBuffer& body, size_t mostBytes) {
  return QelZarnCodec::ToHex(static_cast<uint8_t>(Opcode::Store), body.Bytes(), mostBytes);
}

// A list ends where the message has no room for another row.
template <class Row>
std::vector<Row> ReadRows(QelByteBuffer& body, size_t count) {
  std::vector<Row> rows;
  // LeastSize is the smallest room a row can take, so a count larger than the message does not
  // make Get read past its end.
  body.Rows(count, Row::LeastSize, [&] { rows.push_back(body.Get<Row>()); });
  return rows;
}

std::vector<QelZurItemInfo> ReadStoreItemList(QelByteBuffer& body) {
  const auto [featured, others] = body.Get<std::array<uint8_t, 2>>();
  // The two bytes are added as int, so 200 + 100 gives 300 rows rather than wrapping at 256.
  auto items = ReadRows<QelZurItemInfo>(body, featured + others);
  // Featured items come first in the message. With counts 2 and 3, rows 0 and 1 are marked;
  // looping over the size covers a list that was cut short.
  for (size_t i = 0; i < items.size(); ++i) items[i].Featured = i < featured;
  return items;
}

void PutOn(const QelWornCape& cape) {
  auto& player = QelPlayerState::Current();
  // Messages about other players' capes arrive here too and must not change the local player.
  if (cape.SocketId != player.SocketId) return;
  player.CapeType = cape.CapeType;
  player.CapeSymbolType = cape.SymbolType;
  player.CapeId = cape.CapeId;
  player.CapeColor = cape.Color;
  player.CapeAnim = cape.Anim;
}

// The item behind an offer of the shop; 0 when the shop has no such offer.
uint32_t ItemOf(uint32_t zurId) {
  const auto offer = std::ranges::find(QelZurStore::Items, zurId, &QelZurItemInfo::Id);
  return offer == QelZurStore::Items.end() ? 0 : offer->ItemId;
}

}  // namespace

struct QelGameClient::Store {
  static void Process(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    Guarded(fmt::format("[QelGame] Store parse failed sub={}", sub), [&] { Take(game, sub, body); });
  }
  static void Take(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    switch (sub) {
      case QelStoreOpcode::Open: return Opened(game, body);
      case QelStoreOpcode::List: return QelZurStore::SetCatalog(ReadStoreItemList(body));
      case QelStoreOpcode::RefundList:
        // The count is read while the arguments are evaluated, before ReadRows starts, so the body
        // already stands at the first row.
        return QelZurStore::SetRefundList(ReadRows<QelZurRefundItem>(body, body.Get<uint8_t>()));
      case QelStoreOpcode::BalanceList: return Offers(game, body);
      case QelStoreOpcode::Buy:
      case QelStoreOpcode::Refund:
      case QelStoreOpcode::BalanceExchange:
      case QelStoreOpcode::PromotionCheck:
      case QelStoreOpcode::BuyBasket: return Settled(game, sub, body);
      case QelStoreOpcode::UseEsn: return Voucher(game, body.Get<uint8_t>());
      case QelStoreOpcode::ItemExchangeList: return game.Events.OnStorePackageExchangeList(PackageList(game, body));
      case QelStoreOpcode::ItemExchange: return PackageOpened(game, body);
      case QelStoreOpcode::CrossExchange:
      case QelStoreOpcode::WheelOfFun:
        // The layout of these two is not known here, so up to 96 bytes are logged and the event
        // carries 0 in place of a result.
        LogInfo("[QelGame] Store op {} undocumented body {}", sub, Dump(body, 96));
        return game.Events.OnStoreResult(sub, 0);
    }
    LogInfo("[QelGame] Store op {} left unread ({} bytes).", sub, body.Remaining());
  }

  // ---- The shop and its money.

  static void Opened(QelGameClient& game, QelByteBuffer& body) {
    ReadBalances(game, body);
    QelZurStore::SetCategories(ReadRows<QelZurCategoryInfo>(body, body.Get<uint8_t>()));
    // The catalog is optional in this answer; 2 bytes are its two counts. Without them the catalog
    // already held stays.
    if (body.Has(2)) QelZurStore::SetCatalog(ReadStoreItemList(body));
  }
  // A single offer is the server's way to tell what the player has.
  static void Offers(QelGameClient& game, QelByteBuffer& body) {
    const auto offers = ReadRows<QelZurBalanceOffer>(body, body.Get<uint8_t>());
    QelZurStore::SetOffers(offers);
    // The values come from the offer's own fields, so a list of two or more offers leaves the
    // player's money alone.
    if (offers.size() == 1) ApplyBalances(game, offers[0].Balance, offers[0].GameCash);
  }
  static void Settled(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    const auto result = body.Get<uint8_t>();
    const bool done = result == kDone;
    // In these two answers a rest of any other length is not the balances.
    const bool exact = sub == QelStoreOpcode::PromotionCheck || sub == QelStoreOpcode::BuyBasket;
    // With 12 bytes left, a Buy reads its first 8 as balances, while a BuyBasket reads none.
    // Balances are applied before the message and the result event, so handlers find the new
    // amounts.
    if (done && (exact ? body.Remaining() == 8 : body.Has(8))) ReadBalances(game, body);
    Tell(game.Events, result, sub);
    // The refunded item is still in the stored list, so a fresh one is requested.
    if (done && sub == QelStoreOpcode::Refund) game.SendZurRefundList();
    // A refused purchase keeps the basket, so the player can try again.
    if (done && sub == QelStoreOpcode::BuyBasket) QelZurStore::ClearBasket();
    game.Events.OnStoreResult(sub, result);
  }
  static void Voucher(QelGameClient& game, uint8_t result) {
    Tell(game.Events, result, QelStoreOpcode::UseEsn);
    game.Events.OnPpCardResult(result);
    game.Events.OnStoreResult(QelStoreOpcode::UseEsn, result);
    // The voucher's answer brings only a result, so the new balance has to be asked for; it
    // returns as a BalanceList and goes through Offers.
    if (result == kDone) game.SendStoreBalanceRequest();
  }
  static void ReadBalances(QelGameClient& game, QelByteBuffer& body) {
    // On the wire the balance precedes the cash, while ApplyCashChange and OnCashChange take cash
    // first. Both are numbers, so a swap would compile unnoticed.
    const auto [balance, cash] = body.Get<std::array<int32_t, 2>>();
    ApplyBalances(game, balance, cash);
  }
  static void ApplyBalances(QelGameClient& game, int32_t toldBalance, int32_t toldCash) {
    const auto balance = wire::Nearest<uint32_t>(toldBalance), cash = wire::Nearest<uint32_t>(toldCash);
    QelPlayerState::Current().ApplyCashChange(cash, balance);
    game.Events.OnCashChange(cash, balance);
  }

  // ---- Packages.

  static QelStorePackageExchangeList PackageList(QelGameClient& game, QelByteBuffer& body) {
    // A body of exactly one byte is a result code, and a longer one is the list itself, treated as
    // done. A lone 5 is therefore a refusal, while a lone 1 goes on to the list reader with
    // nothing left.
    if (const uint8_t result = body.Remaining() == 1 ? body.Get<uint8_t>() : kDone; result != kDone) {
      PackageRefused(game, result);
      game.Events.OnStoreResult(QelStoreOpcode::ItemExchangeList, result);  // it may name a window to open instead
      // Take still raises OnStorePackageExchangeList with this empty list, after the result event.
      return {};
    }
    const auto [list, layout, trace] = ReadStorePackageExchangeList(body);
    const std::string all = Dump(body, 192);
    // An empty list is still returned; the trace and the raw bytes in the log are what is left to
    // tell an empty package from an unknown layout.
    if (list.Rewards.empty())
      LogInfo("[QelGame] Store ItemExchangeList empty or unknown layout {} {}", trace, all);
    else
      LogInfo("[QelGame] Store ItemExchangeList rewards={} max={} layout={} {}", list.Rewards.size(), list.MaxSelected,
              layout, all);
    return list;
  }
  static void PackageRefused(QelGameClient& game, uint8_t result) {
    // Unlike Tell, this opens the cape shop but writes other refusals only to the log, not to the
    // chat.
    if (result == kCapeShop) game.Events.OnCapeShop();
    const auto why = StoreResultText(result, QelStoreOpcode::ItemExchangeList);
    LogInfo("[QelGame] Store ItemExchangeList error={}{}", result, why.empty() ? "" : fmt::format(" ({})", why));
  }
  static void PackageOpened(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Opt<uint8_t>();
    LogInfo("[QelGame] Store ItemExchange result={} remain={} {}", result, body.Remaining(), Dump(body, 64));
    Tell(game.Events, result, QelStoreOpcode::ItemExchange);
    game.Events.OnStoreResult(QelStoreOpcode::ItemExchange, result);
  }

  // ---- Capes and the daily reward.

  static void Cape(QelGameClient& game, QelByteBuffer& body) {
    const auto group = body.Opt<uint8_t>();
    // The two bytes are type and result, which CapeChanged reads unchecked; the check belongs
    // here.
    if (group == kCapeChange && body.Has(2)) CapeChanged(game, body);
    if (group == kCapeState && body.Has(1)) CapeState(game, body);
  }
  static void CapeChanged(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kExtended = 12, kItemMissing = 13;
    const auto type = body.Get<uint8_t>(), result = body.Get<uint8_t>();
    uint32_t itemId = 0, count = 0;
    uint16_t hours = 0;
    if (type == 0 && (result == 8 || result == 10)) body.Opt<int32_t>();
    // Trailing fields depend on type and result together, and those not sent stay 0. Type 1 with
    // result 12 and 24 hours raises (1, 12, 0, 0, 24).
    if (type == kPersonalCape && result == kExtended) hours = body.Opt<uint16_t>();
    // The item id and count are read as a pair or not at all, hence the 8 bytes.
    if (type == kPersonalCape && result == kItemMissing && body.Has(8)) body.Fields(itemId, count);
    LogInfo("[Cape] change type={} result={} item={} count={} hours={}", type, result, itemId, count, hours);
    game.Events.OnPersonalCapeResult(type, result, itemId, count, hours);
  }
  static void CapeState(QelGameClient& game, QelByteBuffer& body) {
    const auto op = body.Get<uint8_t>();
    // The whole cape must be present; a shorter message changes neither the player nor the
    // listeners.
    if (op == 0 && body.Has(QelWornCape::Size)) {
      const auto cape = body.Get<QelWornCape>();
      PutOn(cape);
      // Raised for other players' capes as well, although PutOn ignored them.
      game.Events.OnUserCape(cape);
    }
    if ((op == 2 || op == 4) && body.Has(1)) LogInfo("[Cape] settings op={} result={}", op, body.Get<uint8_t>());
    // The default of -1 makes an empty body look like a negative value, so nothing is skipped.
    if (op == 3 && body.Opt<int16_t>(-1) >= 0 && body.Has(9)) body.Skip(9);
  }
  static void DailyReward(QelGameClient& game, QelByteBuffer& body) {
    // An unreadable packet still raises the event, marked Unknown, so a waiting window gets an
    // answer.
    game.Events.OnDailyReward(QelDailyRewardPacket::TryRead(body).value_or(QelDailyRewardView{.Unknown = true}));
  }
};

QelGameClient::Routes QelGameClient::StoreRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Store, Store::Process},
      {Opcode::Cape, Store::Cape, "[Cape] parse failed: "},
      {Opcode::DailyReward, Store::DailyReward, "[QelGame] DailyReward parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendZurCatalogRequest() {
  // The answer to Open may already hold a catalog; List asks for it on its own, and whichever
  // arrives last replaces the other.
  Send(Opcode::Store, QelStoreOpcode::Open);
  Send(Opcode::Store, QelStoreOpcode::List);
}

void QelGameClient::SendZurPurchase(uint32_t zurId, int32_t count) {
  count = std::max(count, 1);
  // The flag before the ids is false for a purchase and true for a gift, which adds the receiver's
  // name at the end. An offer missing from the catalog is still sent, with item id 0.
  Send(Opcode::Store, QelStoreOpcode::Buy, false, zurId, ItemOf(zurId), count);
}

void QelGameClient::SendZurGift(uint32_t zurId, const std::string& targetName, int32_t count) {
  count = std::max(count, 1);
  Send(Opcode::Store, QelStoreOpcode::Buy, true, zurId, ItemOf(zurId), count, targetName);
}

void QelGameClient::SendZurBasket(const std::string& promoKey, std::span<const QelZurBasketLine> lines) {
  // The number of lines travels in one byte. Without the cut, 256 lines would announce 0; with it,
  // the first 255 are sent.
  lines = lines.first(std::min<size_t>(lines.size(), 255));
  QelPacket packet(Opcode::Store, QelStoreOpcode::BuyBasket, promoKey, static_cast<uint8_t>(lines.size()));
  // The packet is marked secret only when it carries a promotion code.
  packet.HasSecret = !promoKey.empty();
  for (const QelZurBasketLine& line : lines) {
    // A count of zero or less is sent as 1, as in single purchases.
    const int32_t count = std::max(line.Count, 1);
    packet.Body.Put(line.StoreItemId, line.ItemId, count);
  }
  _socket->Send(packet);
}

void QelGameClient::SendZurRefundReturn(uint64_t serial) {
  const auto refund = std::ranges::find(QelZurStore::Refunds, serial, &QelZurRefundItem::Serial);
  const bool known = refund != QelZurStore::Refunds.end();
  // A serial that is not in the refund list is sent as 0 with item id 0, so the request still goes
  // out.
  Send(Opcode::Store, QelStoreOpcode::Refund, known ? static_cast<uint32_t>(serial) : 0u, known ? refund->ItemId : 0u);
}

void QelGameClient::SendZurRefundList() { Send(Opcode::Store, QelStoreOpcode::RefundList); }
void QelGameClient::SendStoreBalanceRequest() { Send(Opcode::Store, QelStoreOpcode::BalanceList); }

void QelGameClient::SendBalanceExchange(int32_t id, int32_t zarnBalance, int32_t gameCash) {
  Send(Opcode::Store, QelStoreOpcode::BalanceExchange, id, zarnBalance, gameCash);
}

void QelGameClient::SendStoreWheel(uint8_t action) { Send(Opcode::Store, QelStoreOpcode::WheelOfFun, action); }
void QelGameClient::SendPromotionCheck(const std::string& key) {
  SendSecret(Opcode::Store, QelStoreOpcode::PromotionCheck, key);
}

void QelGameClient::SendPpCard(uint32_t firstFour, const std::string& restSixteen) {
  SendSecret(Opcode::Store, QelStoreOpcode::UseEsn, fmt::format("{}{}", firstFour, restSixteen));
}

void QelGameClient::SendStoreItemExchangeList(int bagIndex, uint32_t itemId, bool rawBagIndex) {
  // A raw index is sent as it is; otherwise the layout translates the bag index into the slot
  // number used on the wire. SendStoreItemExchange must choose the same way, or the two requests
  // would point at different slots.
  const int8_t slot = rawBagIndex ? static_cast<int8_t>(bagIndex) : QelInventoryLayout::StorePackageWireSlot(bagIndex);
  LogInfo("[QelGame] Store ItemExchangeList req bag={} slot={} mode={} item={}", bagIndex, slot,
          rawBagIndex ? "bag" : "wire", itemId);
  Send(Opcode::Store, QelStoreOpcode::ItemExchangeList, slot, itemId);
}

void QelGameClient::SendStoreItemExchange(int bagIndex, uint32_t itemId, uint8_t maxSelected,
                                          std::span<const uint32_t> selectedItemIds, bool rawBagIndex) {
  const int8_t slot = rawBagIndex ? static_cast<int8_t>(bagIndex) : QelInventoryLayout::StorePackageWireSlot(bagIndex);
  LogInfo("[QelGame] Store ItemExchange req bag={} slot={} mode={} item={} max={} ids={}", bagIndex, slot,
          rawBagIndex ? "bag" : "wire", itemId, maxSelected, selectedItemIds.size());
  QelPacket packet(Opcode::Store, QelStoreOpcode::ItemExchange, slot, itemId, maxSelected);
  // The chosen ids follow one another with no count before them; maxSelected is the limit given by
  // the caller, not the number sent.
  for (const uint32_t id : selectedItemIds) packet.Body.Put(id);
  _socket->Send(packet);
}

void QelGameClient::SendPersonalCape(int16_t capeId, uint32_t rgba) {
  // Only when both are zero is there nothing to change; a colour alone, with cape id 0, is still
  // sent.
  if (capeId == 0 && rgba == 0) return;
  Send(Opcode::Cape, kCapeChange, kPersonalCape, capeId, rgba);
  LogInfo("[Cape] send change type=1 id={} rgba={}", capeId, rgba);
}

void QelGameClient::SendDailyRewardOpen() { Send(Opcode::DailyReward, uint8_t{1}); }
// The first byte tells the two requests apart, 1 to open and 2 to claim, and only a claim adds the
// day.
void QelGameClient::SendDailyRewardClaim(uint8_t day) { Send(Opcode::DailyReward, uint8_t{2}, day); }
