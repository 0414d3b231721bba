/*
 * Runs the talk with an NPC: it tells the server about the tap and routes the answers to the
 * dialogue, shop, craft, storage and reset windows. BeginNpcInteraction sets the active NPC, and
 * later answers rely on that id, or adopt the current target when there is none. A trade answer
 * either opens the shop that was asked for or offers the NPC's services in the dialogue. Update
 * ends the talk when the player walks away, through CloseAll, which also clears the state of the
 * talk.
 */
#include "ui/screens/npc/npc_ui_controller.h"

#include "engine/base/log.h"
#include "fx/fx_ids.h"
#include "fx/fx_mgr.h"
#include "items/service/item_service.h"
#include "kit/code_text.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/zones/object_event_table.h"
#include "net/game_client/game_client.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/warehouse_packet.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/core/question.h"
#include "ui/screens/craft/chaotic_exchange_screen.h"
#include "ui/screens/craft/item_combination_hud.h"
#include "ui/screens/craft/item_crash_hud.h"
#include "ui/screens/craft/item_upgrade_screen.h"
#include "ui/screens/craft/piece_exchange_hud.h"
#include "ui/screens/craft/upgrade_select_screen.h"
#include "ui/screens/inventory/inn_screen.h"
#include "ui/screens/inventory/inventory_screen.h"
#include "ui/screens/inventory/warehouse_screen.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/npc/npc_dialogue_screen.h"
#include "ui/screens/npc/npc_windows.h"
#include "ui/screens/shop/npc_trading_screen.h"
#include "ui/screens/shop/transaction_screen.h"
#include "ui/screens/skills/skill_points.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/local_player.h"

namespace {

namespace Windows = NpcWindows;
using Kind = QelNpcServiceKind;

constexpr uint8_t kDone = 1;  // the result of whatever was asked

constexpr CodeText kStatResetTexts[] = {
    {QelClassChangeResult::Success, "Stat points have been reset."},
    {QelClassChangeResult::ItemInSlot, "Unequip all items before resetting stats."},
};
constexpr CodeText kSkillResetTexts[] = {
    {QelClassChangeResult::Success, "Skill points have been reset."},
    {QelClassChangeResult::NotYet, "No skill points to reset."},
    {QelClassChangeResult::ItemInSlot, "Unequip all items before resetting skills."},
};

// Gives the current target only if it is a neutral NPC, so a targeted mob or player is never taken
// for the one being talked to.
const QelTargetable* TargetedNpc() {
  const QelTargetable* target = QelTargetable::Current.get();
  return target && target->IsNeutralNpc() ? target : nullptr;
}

// Units that the tables don't name are called by their kind and number.
bool HasRealName(const QelTargetable* unit) {
  return unit && !unit->DisplayName.empty() && !BeginsFold(unit->DisplayName, "Npc_") &&
         !BeginsFold(unit->DisplayName, "Mob_");
}

// Without a local player unit in the world, the position kept in the player state is used.
Vec3 PlayerPoint() {
  if (const QelLocalPlayer* player = QelLocalPlayer::Find()) return player->node().WorldPos();
  const QelPlayerState& state = QelPlayerState::Current();
  return {state.PosX, state.PosY, state.PosZ};
}

// The zone's event table decides which event an anvil fires. The fallback handed to it is the
// anvil's own proto, or the magic anvil's when that is 0 or less.
uint16_t AnvilEvent(int32_t proto) {
  const auto otherwise = uint16_t(proto > 0 ? proto : QelNpcSpecial::ProtoMagicAnvil);
  return QelObjectEventTable::Resolve(QelPlayerState::Current().Zone, proto, otherwise);
}

void OpenDismantling(int16_t npcSid) {
  if (auto* window = QelItemCrashHud::Instance()) window->Open(npcSid);
}

void OpenAnvil(int16_t npcSid, QelItemUpgradeOpcode kind) {
  if (auto* anvil = QelItemUpgradeScreen::Instance()) anvil->Open(npcSid, kind);
}

void ShowUpgradeResult(const QelItemUpgradePacket& result) {
  QelItemService::ApplyUpgradeResult(result);
  if (auto* anvil = QelItemUpgradeScreen::Instance()) anvil->OnUpgradeResult(result);
}

// The windows of the crafts hear of their answers also when they were closed meanwhile.
void ShowExchangeResult(const QelItemUpgradePacket& result) {
  // Just one of the two windows gets the answer. The piece exchange wins whenever it exists, the
  // same order as in OpenChaoticUi, so the answer reaches the window that was opened.
  if (auto* window = QelPieceExchangeHud::Instance())
    window->OnExchangeResult(result.PieceChangeOp, result.ReqCoins);
  else if (auto* screen = QelChaoticExchangeScreen::Instance())
    screen->OnExchangeResult(result.PieceChangeOp, result.ReqCoins);
}

void ShowPieceList(const QelItemUpgradePacket& list) {
  constexpr uint8_t kNoSuchItem = 2;
  // The message is extra: the window still gets the result and the list, so that it can react too.
  if (list.Result == kNoSuchItem) QelMsgBus::System("Exchange item is not found.");
  if (auto* window = QelPieceExchangeHud::Instance())
    window->OnPieceList(list.Result, list.PieceList);
  else if (auto* screen = QelChaoticExchangeScreen::Instance())
    screen->OnPieceList(list.Result, list.PieceList);
}

void ShowMixResult(const QelItemUpgradePacket& mix) {
  if (auto* window = QelItemCombinationHud::Instance()) window->OnMixResult(mix.Result, mix.MixItemId, mix.ReqCoins);
}

void ShowCrashResult(const QelItemUpgradePacket& crash) {
  // Read before the window handles the answer, so it tells whether the player had it open when the
  // answer came. If not, the outcome is told in the chat instead.
  const bool shown = Windows::AnyVisible(Windows::Dismantling);
  if (auto* window = QelItemCrashHud::Instance()) window->OnCrashResult(crash);
  if (!shown) QelMsgBus::System(crash.CrashResult == kDone ? "Disassemble succeeded." : "Disassemble failed.");
}

void ApplyNovicePromotion(uint16_t newClass) {
  // Class 0 means there is nothing to apply, so neither the message nor the effect appears.
  if (newClass == 0) return;
  QelNpcUiController::ApplyLocalClass(newClass, false);
  QelMsgBus::System(fmt::format("You are now class {}.", newClass));
  LogInfo("[NpcUi] PromoteNovice applied class={}", newClass);
  if (QelLocalPlayer* player = QelLocalPlayer::Find())
    QelFxMgr::Ensure().Trigger(QelFxIds::ClassChange, player->node(), player->node());
}

}  // namespace

void TalkToNpc(int16_t serverId, QelNpcUnit* unit) {
  if (auto* npcs = QelNpcUiController::Instance()) npcs->BeginNpcInteraction(serverId, unit);
}

bool TalksToNpc() {
  const auto* npcs = QelNpcUiController::Instance();
  return npcs && npcs->IsAnyModalOpen();
}

// ---- The talk

void QelNpcUiController::BeginNpcInteraction(int16_t serverId, QelNpcUnit* unit) {
  auto* game = GameClient(Gate::Gameplay);
  // CloseAll clears the active NPC, so it must run before SetActiveNpc. Outside the game the open
  // windows are left alone and only the message follows.
  if (game) CloseAll();
  SetActiveNpc(serverId, unit);
  // The target's panel stands above the talk, which doesn't name the NPC itself.
  const auto target = unit ? unit->node().Get<QelTargetable>() : nullptr;
  if (target && target != QelTargetable::Current) QelTargetable::Select(target.get());
  if (!game) return QelMsgBus::System("Not in game yet.");
  // The event goes out for whichever NPC was tapped, and its answer may open the dialogue. The
  // lines below add to it for special units: the anvil sends an object event as well, while the
  // chaotic and dismantling windows open at once without waiting for an answer.
  game->SendNpcEvent(serverId);
  if (QelNpcSpecial::IsAnvil(unit)) game->SendObjectEvent(int16_t(AnvilEvent(unit->ProtoId)), serverId);
  if (QelNpcSpecial::IsChaotic(unit)) OpenChaoticDirect(serverId);
  if (QelNpcSpecial::IsWarehouse(unit)) game->SendTargetHp(serverId, true);
  if (QelNpcSpecial::IsNarki(unit)) OpenDismantling(serverId);
}

void QelNpcUiController::SetActiveNpc(int16_t serverId, QelNpcUnit* unit) {
  _activeNpcSid = serverId;
  _activeNpc = unit;
  _talked = true;
  // A new talk has accepted no trade yet, so the first trade answer may show the services in the
  // dialogue.
  _tradeAccepted = false;
}

// For answers that come without a talk.
void QelNpcUiController::AdoptTargetAsNpc() {
  const QelTargetable* target = TargetedNpc();
  // An id already set by a talk is kept; the target only fills a gap. _activeNpc stays as it was,
  // so code after this must cope with an id that has no unit.
  if (_activeNpcSid < 1 && target && target->ServerId > 0) _activeNpcSid = target->ServerId;
}

uint16_t QelNpcUiController::ActiveProto() const {
  return _activeNpc && _activeNpc->ProtoId > 0 ? uint16_t(_activeNpc->ProtoId) : 0;
}

// Names are tried from the surest to the weakest: the active unit's own, the catalog's by its
// proto, the current target's, then the catalog's by eventSid. An id of 57 that the catalog
// doesn't know gives "Npc_57", and an id below 1 gives "NPC".
std::string QelNpcUiController::ResolveNpcName(int16_t eventSid) const {
  const QelTargetable* unit = _activeNpc ? _activeNpc->Targetable() : nullptr;
  if (HasRealName(unit)) return unit->DisplayName;
  if (unit && unit->ProtoId > 0)
    if (std::string name = QelNpcCatalog::TryGetNpcName(unit->ProtoId); !name.empty()) return name;
  if (HasRealName(QelTargetable::Current.get())) return QelTargetable::Current->DisplayName;
  if (eventSid < 1) return "NPC";
  const std::string name = QelNpcCatalog::TryGetNpcName(eventSid);
  return name.empty() ? fmt::format("Npc_{}", eventSid) : name;
}

bool QelNpcUiController::IsAnyModalOpen() const { return Windows::AnyVisible(Windows::Modal); }

void QelNpcUiController::CloseAll() {
  // The warp window is the one kept open here.
  Windows::Hide(Windows::All & ~Windows::Warp);
  _activeNpc = nullptr;
  _activeNpcSid = 0;
  _npcUiAnchor.reset();
  _pendingTradeGroup = 0;
  _pendingTradeRepair = false;
  _stashedSelectMsg.reset();
  _lastSelectMsg.reset();
  _lastRewards.clear();
  _awaitSelectNpcProto = 0;
}

// A talk can begin from further away than it may be left. It is then left from where the player stood.
void QelNpcUiController::Update() {
  // With no window open the anchor is dropped, so the next talk picks a fresh one.
  if (!Windows::AnyVisible(Windows::All)) return _npcUiAnchor.reset();
  const Vec3 player = PlayerPoint();
  const auto near = [&](Vec3 point) { return FlatDistance(player, point) <= NpcUiLeaveDistance; };
  // Chosen once, on the first frame with a window open. With a leave distance of 10, an NPC 6 away
  // becomes the anchor itself; one 14 away doesn't, as the talk would end in this same frame, and
  // the player's own spot is taken. The distance is flat, so height doesn't count.
  if (!_npcUiAnchor)
    _npcUiAnchor = _activeNpc && near(_activeNpc->node().WorldPos()) ? _activeNpc->node().WorldPos() : player;
  if (!near(*_npcUiAnchor)) CloseAll();
}

void QelNpcUiController::ShowDialogue(Kind kind) {
  auto* dialogue = QelNpcDialogueScreen::Instance();
  if (!dialogue) return;
  uint32_t group = _activeNpc ? _activeNpc->SellingGroup : 0;
  // A trade answer knows the selling group better than the unit does, so it replaces the unit's
  // group and adds the shop, and repair if the answer said so, to what the caller asked for.
  if (_pendingTradeGroup != 0) {
    group = _pendingTradeGroup;
    kind |= _pendingTradeRepair ? Kind::Shop | Kind::Repair : Kind::Shop;
  }
  dialogue->Open(_activeNpcSid, kind, group);
}

// ---- Shops

void QelNpcUiController::HandleTradeNpc(const QelTradeNpcPacket& shop) {
  // The prices are stored before any early return, so they are fresh even when the answer opens
  // nothing. The target isn't grown here and must have room for the whole inventory.
  std::ranges::transform(shop.Inventory, _npcSellPrices.begin(), &QelTradeNpcPacket::InvPrice::SellPrice);
  AdoptTargetAsNpc();
  auto* dialogue = QelNpcDialogueScreen::Instance();
  using Wanted = QelNpcDialogueScreen::Shop;
  const Wanted* asked = dialogue ? dialogue->ShopRequest.Peek() : nullptr;
  // Worked out before the request is taken. After that, asked is only compared with null and not
  // read through.
  const bool repair = shop.IsRepair || (asked && *asked == Wanted::Repair);
  // A request that was dropped meanwhile swallows its answer, so no shop pops up that the player
  // no longer wants.
  if (dialogue && !dialogue->ShopRequest.TakeUnlessDropped()) return;
  if (_activeNpcSid < 1) return;
  // Set before ShowServices, because ShowDialogue reads both.
  _pendingTradeGroup = shop.SellingGroup;
  _pendingTradeRepair = shop.IsRepair;
  // A shop the player asked for opens directly. An answer nobody asked for shows the services,
  // unless a shop was already opened in this talk; then only the prices and the pending group are
  // renewed.
  if (asked) {
    OpenShop(shop.SellingGroup, _activeNpcSid, repair);
  } else if (!_tradeAccepted) {
    ShowServices(shop);
  }
}

void QelNpcUiController::ShowServices(const QelTradeNpcPacket& shop) {
  Windows::Hide(Windows::QuestLook | Windows::Talk | Windows::Storage | Windows::Anvil | Windows::Chaotic |
                Windows::Shops | Windows::SelectMsg);
  // The id is looked up in the world too, because an adopted target sets the id without the unit.
  // Anvils get their own dialogue instead of a shop.
  if (QelNpcSpecial::IsAnvil(_activeNpc.get()) || QelNpcSpecial::IsAnvil(QelNpcWorld::Ensure().TryGet(_activeNpcSid))) {
    LogInfo("[NpcUi] TradeNpc on anvil → NpcDialogue sid={}", _activeNpcSid);
    return OpenAnvilDialogue(_activeNpcSid);
  }
  if (auto* dialogue = QelNpcDialogueScreen::Instance()) {
    ShowDialogue(QelNpcServiceFlags::Detect(_activeNpc.get(), shop.SellingGroup, shop.IsRepair));
    // The dialogue is opened first and then told of the trade.
    return dialogue->RememberTrade(shop.SellingGroup, shop.IsRepair);  // with it the shop is offered in any case
  }
  // Reached only without a dialogue; the shop then opens straight away.
  if (!QelTransactionScreen::Instance()) return LogError("[NpcUi] TradeNpc received but shop screen is not bound");
  OpenShop(shop.SellingGroup, _activeNpcSid, shop.IsRepair);
}

// A group of 0 and an id below 1 stand for "the current ones". If no group is known even then, the
// server is asked, and the shop opens later from HandleTradeNpc.
void QelNpcUiController::OpenDialogueShop(uint32_t sellingGroup, int16_t npcSid, bool repair, bool waitForTrade) {
  if (sellingGroup == 0) sellingGroup = _pendingTradeGroup;
  if (npcSid < 1) npcSid = _activeNpcSid;
  if (sellingGroup != 0) return OpenShop(sellingGroup, npcSid, repair);
  auto* game = GameClient(Gate::Gameplay);
  auto* dialogue = QelNpcDialogueScreen::Instance();
  // A second tap while a request is under way sends nothing more.
  if (!game || !waitForTrade || !dialogue || dialogue->ShopRequest.Busy()) return;
  // The request must be noted before the event is sent, since HandleTradeNpc tells a wanted shop
  // from an unasked one by it.
  dialogue->ShopRequest.Begin(repair ? QelNpcDialogueScreen::Shop::Repair : QelNpcDialogueScreen::Shop::Wares);
  game->SendNpcEvent(npcSid);
}

void QelNpcUiController::OpenShop(uint32_t sellingGroup, int16_t npcSid, bool repair) {
  Windows::Hide(Windows::Combination | Windows::Dismantling | Windows::Dialogue | Windows::QuestLook);
  // Within a talk this keeps later trade answers from bringing the dialogue back over the shop.
  // SetActiveNpc resets it.
  _tradeAccepted = _talked;
  // Repair always goes to the transaction screen, even where the trading screen exists. Whichever
  // is chosen, the other one is hidden first.
  if (auto* trading = QelNpcTradingScreen::Instance(); trading && !repair) {
    Windows::Hide(Windows::Transaction);
    trading->Open(sellingGroup, npcSid);
    return trading->SetSlotSellPrices(_npcSellPrices);
  }
  Windows::Hide(Windows::Trading);
  if (auto* shop = QelTransactionScreen::Instance()) shop->Open(sellingGroup, npcSid, repair);
  // Repair needs the player's own items in view, so the inventory opens beside it.
  if (auto* inventory = QelInventoryScreen::Instance(); inventory && repair) inventory->Show();
}

void QelNpcUiController::HandleItemTrade(const QelItemTradeResultPacket& result) {
  // The trading screen also gets the result while hidden if it still waits for one; otherwise a
  // trade finished after closing would end up in the other shop.
  if (auto* trading = QelNpcTradingScreen::Instance(); trading && (trading->IsVisible() || trading->AwaitsTrade()))
    trading->OnTradeResult(result);
  else if (auto* shop = QelTransactionScreen::Instance())
    shop->OnTradeResult(result);
}

// ---- The anvil and the other crafts

void QelNpcUiController::HandleItemUpgrade(const QelItemUpgradePacket& result) {
  LogInfo("[NpcUi] ItemUpgrade sub={} npc={} result={} items={} radozozErr={}", result.SubOpcode, result.NpcSid,
          result.Result, result.Items.size(), result.PieceChangeOp);
  // An answer that names no NPC, with an id below 1, is taken to be from the active one.
  const int16_t npcSid = result.NpcSid >= 1 ? result.NpcSid : _activeNpcSid;
  switch (result.SubOpcode) {
    case QelItemUpgradePacket::OpenAnvil: return OpenAnvilDialogue(npcSid);
    case QelItemUpgradePacket::Upgrade:
    case QelItemUpgradePacket::UpgradeAccessory:
    case QelItemUpgradePacket::UpgradeReverse: return ShowUpgradeResult(result);
    case QelItemUpgradePacket::OpenRadozoz: return OpenCrackService(npcSid);
    // The sub-opcode picks the handler; the handlers themselves cope with a window that doesn't
    // exist.
    case QelItemUpgradePacket::PieceChange: return ShowExchangeResult(result);
    case QelItemUpgradePacket::PieceChangeList: return ShowPieceList(result);
    case QelItemUpgradePacket::Mix: return ShowMixResult(result);
    case QelItemUpgradePacket::Crash: return ShowCrashResult(result);
    default: LogInfo("[NpcUi] Unhandled ItemUpgrade sub={}", result.SubOpcode);
  }
}

std::string QelNpcUiController::CraftItemName(uint32_t itemId) {
  return QelItemDatabase::Resolve(itemId).DisplayName();
}

void QelNpcUiController::OpenAnvilDialogue(int16_t npcSid) {
  _activeNpcSid = npcSid;
  Windows::Hide(Windows::Shops | Windows::Storage | Windows::Chaotic | Windows::Anvil | Windows::SelectMsg);
  auto* dialogue = QelNpcDialogueScreen::Instance();
  // Without a dialogue the choice of upgrade gets a window of its own.
  if (!dialogue) return OpenAnvilSelect(npcSid);
  // The three anvil services are added whatever Detect finds. A pending trade group still adds the
  // shop to them inside ShowDialogue.
  ShowDialogue(QelNpcServiceFlags::Detect(_activeNpc.get(), 0, false) | Kind::AnvilItem | Kind::AnvilAccessory |
               Kind::AnvilReverse);
  dialogue->SetTalk("You can upgrade your item at the magic anvil. Please select what you want to upgrade.");
}

// The three picks lead to the upgrade of items, of jewellery and to the reverse one. Without the choice it is items.
void QelNpcUiController::OpenAnvilSelect(int16_t npcSid) {
  using enum QelItemUpgradeOpcode;
  static constexpr QelItemUpgradeOpcode kKinds[] = {Upgrade, Accessories, UpgradeRebirth};
  auto* choice = QelUpgradeSelectScreen::Instance();
  if (!choice) return OpenAnvil(npcSid, Upgrade);
  // The id is captured by value, so the pick goes to the anvil this choice was opened for, even if
  // another NPC becomes active. Pick 1 opens the upgrade of accessories; a pick of 3 or more opens
  // nothing.
  choice->Open(npcSid, [npcSid](uint8_t pick) {
    if (pick < std::size(kKinds)) OpenAnvil(npcSid, kKinds[pick]);
  });
}

// Skips both the dialogue and the choice: the caller already knows the kind of upgrade, given as
// its raw opcode.
void QelNpcUiController::OpenAnvilDirect(int16_t npcSid, uint8_t upgradeOpcode) {
  _activeNpcSid = npcSid;
  Windows::Hide(Windows::Dialogue | Windows::QuestLook | Windows::Shops | Windows::UpgradeSelect);
  OpenAnvil(npcSid, QelItemUpgradeOpcode(upgradeOpcode));
}

void QelNpcUiController::OpenCrackService(int16_t npcSid) {
  // The tap on the generator has opened it, and a piece may lie in it by now.
  if (npcSid == _activeNpcSid && Windows::AnyVisible(Windows::Chaotic)) return;
  _activeNpcSid = npcSid;
  // An open dialogue is kept and just gains the crack service among its choices. Only without one
  // does the exchange window open by itself.
  if (auto* dialogue = QelNpcDialogueScreen::Instance(); dialogue && dialogue->IsVisible())
    return dialogue->ApplyKind(QelNpcServiceFlags::Detect(_activeNpc.get(), 0, false) | Kind::Kirdir);
  Windows::Hide(Windows::Shops | Windows::SelectMsg | Windows::Upgrade);
  OpenChaoticUi(npcSid);
}

void QelNpcUiController::OpenChaoticDirect(int16_t npcSid) {
  _activeNpcSid = npcSid;
  Windows::Hide(Windows::Dialogue | Windows::QuestLook);
  OpenChaoticUi(npcSid);
}

void QelNpcUiController::OpenChaoticUi(int16_t npcSid) {
  // Hidden before it is opened, so a window left from another NPC starts anew with this id.
  Windows::Hide(Windows::Chaotic);
  if (auto* window = QelPieceExchangeHud::Instance())
    window->Open(npcSid);
  else if (auto* screen = QelChaoticExchangeScreen::Instance())
    screen->Open(npcSid);
}

// The same command leads to dismantling at one kind of NPC and to combination at the others.
void QelNpcUiController::OpenCraftWindow() {
  if (QelNpcSpecial::IsNarki(_activeNpc.get()))
    OpenDismantling(_activeNpcSid);
  else if (auto* window = QelItemCombinationHud::Instance())
    window->Open(_activeNpcSid);
}

// ---- Inn and warehouse

void QelNpcUiController::HandleWarehouse(const QelWarehousePacket& packet) {
  constexpr uint8_t kFirstMove = 2, kLastMove = 5;
  auto* warehouse = QelWarehouseScreen::Instance();
  if (packet.Opcode == QelWarehousePacket::Open) {
    LogInfo("[NpcUi] Warehouse OPEN result={} items={} sid={}", packet.Result, packet.Items.size(), _activeNpcSid);
    // The inn has done its part once the contents arrive, so it makes way for the warehouse.
    Windows::Hide(Windows::Inn);
    if (warehouse) warehouse->Open(packet, _activeNpcSid);
  } else if (packet.Opcode >= kFirstMove && packet.Opcode <= kLastMove) {
    // The result is passed on even to a closed warehouse, but the contents are asked for again
    // only if it is in view. That request comes back as an Open packet and refills the window.
    if (warehouse) warehouse->OnMoveResult(packet.Result);
    if (warehouse && warehouse->IsVisible()) RequestWarehouseOpen(_activeNpcSid);
  } else if (packet.Opcode == QelWarehousePacket::AskToOpen) {
    AdoptTargetAsNpc();
    LogInfo("[NpcUi] Warehouse REQ → BankUI sid={}", _activeNpcSid);
    // The inn screen lets the player choose first; where it is absent, the warehouse is requested
    // right away.
    if (auto* inn = QelInnScreen::Instance())
      inn->Show();
    else
      OpenWarehouseFromNpc();
  } else if (packet.Result != kDone && Windows::AnyVisible(Windows::Warehouse)) {
    QelMsgBus::System("Warehouse move failed");
  }
}

void QelNpcUiController::OpenWarehouseFromNpc() {
  Windows::Hide(Windows::Dialogue | Windows::Shops | Windows::SelectMsg | Windows::Talk | Windows::QuestLook |
                Windows::Inn);
  RequestWarehouseOpen(_activeNpcSid);
}

void QelNpcUiController::RequestWarehouseOpen(int16_t npcSid) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  // The target only stands in for a missing id. If neither gives one, the request still goes out
  // with the id as it came, and just the hit point query is left out.
  if (const QelTargetable* target = TargetedNpc(); npcSid < 1 && target) npcSid = target->ServerId;
  if (npcSid > 0) game->SendTargetHp(npcSid, true);
  // The wait is noted before the request is sent, so the answer can't come ahead of it.
  if (auto* warehouse = QelWarehouseScreen::Instance()) warehouse->Contents.Begin();
  game->SendWarehouseOpen(npcSid);
}

// ---- Resets, class, nation and name

void QelNpcUiController::HandleClassChange(uint8_t sub, uint16_t code) {
  LogInfo("[NpcUi] ClassChange sub={} code={}", sub, code);
  switch (sub) {
    case QelClassChangeOpcode::AllPointChange:
    case QelClassChangeOpcode::AllSkillPtChange: return;  // these have handlers of their own
    case QelClassChangeOpcode::Req: return OpenClassChange();
    case QelClassChangeOpcode::PromoteNovice: return ApplyNovicePromotion(code);
    default: LogInfo("[NpcUi] ClassChange sub={} ignored", sub);
  }
}

void QelNpcUiController::OpenClassChange() {
  // Pick 0 asks about the stats, any other about the skills. Nothing is sent until the player
  // confirms the question.
  OpenDialogueChoices("I can reset your stats or skill points.", {"Stat Point", "Skill Point"},
                      [this](uint8_t pick) { pick == 0 ? AskForStatReset() : AskForSkillReset(); });
}

void QelNpcUiController::OpenDialogueChoices(std::string_view header, const std::vector<std::string>& options,
                                             std::function<void(uint8_t)> onSelect) {
  auto* dialogue = QelNpcDialogueScreen::Instance();
  if (!dialogue) return LogError("[NpcUi] NpcDialogue is not bound");
  Windows::Hide(Windows::SelectMsg | Windows::Talk | Windows::Shops | Windows::Inn | Windows::QuestLook);
  // The 0 means that no event id is at hand: with no name from the active unit or the target, the
  // title is "NPC".
  dialogue->OpenList(ResolveNpcName(0), header, options, std::move(onSelect));
}

void QelNpcUiController::AskForStatReset() {
  QelQuestion::Ask("Reset all stat points and get them back?", [] {
    // Fetched when the player answers, not when the question appears, because the game may have
    // been left in between.
    auto* game = GameClient(Gate::Gameplay);
    if (!game) return;
    game->SendAllPointChange();
    QelMsgBus::System("Requesting stat reset…");
  });
}

void QelNpcUiController::AskForSkillReset() {
  QelQuestion::Ask("Reset all skill points and get them back?", [] {
    if (!GameClient(Gate::Gameplay)) return;
    SkillPoints::RequestReset();
    QelMsgBus::System("Requesting skill reset…");
  });
}

void QelNpcUiController::HandleAllPointChange(const QelAllPointChangePacket& result) {
  // The player's points change only on success; the text is shown in either case, and a code
  // missing from the table reads as a plain failure.
  if (result.Result == kDone) QelPlayerState::Current().ApplyAllPointChange(result);
  QelMsgBus::System(TextFor(kStatResetTexts, result.Result, "Stat reset failed."));
}

void QelNpcUiController::HandleAllSkillPtChange(uint8_t result, uint32_t gold, uint8_t freePoints) {
  // The wait ends first and whatever the result, so that a refused reset doesn't block the next
  // one.
  SkillPoints::EndReset();
  if (result == kDone) QelPlayerState::Current().ApplyAllSkillPtChange(result, gold, freePoints);
  QelMsgBus::System(TextFor(kSkillResetTexts, result, "Skill reset failed."));
}

void QelNpcUiController::ApplyLocalClass(uint16_t classId, bool chicken) {
  // Class 0 is ignored, which keeps a valid class from being wiped by an empty answer.
  if (classId == 0) return;
  QelPlayerState& player = QelPlayerState::Current();
  player.ClassId = classId;
  player.IsChicken = chicken;
  player.Changed();  // the root of the interface refreshes the skill tree on this
}

uint16_t QelNpcUiController::NextJobClass(uint16_t classId) {
  // The last two digits are the job, and only 1 to 4 lead on: 101 gives 101 + 1 + 3 = 105, 102
  // gives 107 and 104 gives 111. For the rest, such as 105, the result is 0, meaning no next class
  // from here.
  const int job = classId % 100;
  return job >= 1 && job <= 4 ? uint16_t(classId + job + 3) : 0;
}

void QelNpcUiController::OpenNationChange() {
  // Nation and name changes live in the command screens; without those, these calls and their
  // answers do nothing.
  if (auto* commands = QelLocalCommandScreens::Instance()) commands->RequestNation();
}

void QelNpcUiController::OpenNameChange() {
  if (auto* commands = QelLocalCommandScreens::Instance()) commands->RequestName();
}

void QelNpcUiController::HandleNameChange(uint8_t code, const std::string& newName) {
  if (auto* commands = QelLocalCommandScreens::Instance()) commands->HandleNameChange(code, newName);
}

void QelNpcUiController::HandleNationTransfer(const QelNationTransferPacket& answer) {
  if (auto* commands = QelLocalCommandScreens::Instance()) commands->HandleNationTransfer(answer);
}
