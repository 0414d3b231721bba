/*
 * Connects the session's events about the player's own character, items and loot to the code that
 * handles them. Plain changes go straight into the player state or the item service, while the
 * small functions above the registration serve events that must reach several places in order.
 * Those functions update the state first and the windows afterwards. Loot also passes through a
 * controller that belongs to the player and may be absent, so its handlers check for it on each
 * packet.
 */
#include "app/routes/routes.h"
#include "items/service/item_service.h"
#include "items/service/pet_loot.h"
#include "kit/guarded.h"
#include "model/chat/channel_state.h"
#include "model/chat/msg_bus.h"
#include "model/social/party_state.h"
#include "net/records/own_character_records.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/inventory/loot_hud.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/shop/transaction_screen.h"
#include "ui/screens/status/sag_ust_yeni_hud.h"
#include "ui/screens/status/server_channel_hud.h"
#include "world/nameplates/nameplate.h"
#include "world/units/loot_controller.h"

namespace {

void RefreshTopBars() {
  ToWindow (&QelServerChannelHud::Refresh)();
  ToWindow (&QelSagUstYeniHud::Refresh)();
}

// The packet enters the player state before anything else, because the top bars are refreshed from
// here without being handed any data. The session is told last, when state and bars have been
// dealt with.
void TakeMyInfo(const QelMyInfoPacket& info) {
  Player().ApplyMyInfo(info);
  Request(&QelGameClient::SendHelmet, false, false);
  Guarded("[QelNet] Appearance refresh", QelItemService::RefreshAppearance);
  RefreshTopBars();
  QelNetSession::Ensure().OnMyInfo(info);
}

// The member pointer picks which value is applied, so HP and MP share one path. The party's copy
// of the own vitals is synced after the change, since it gets no packet and would otherwise lag
// one step behind.
void TakeVitals(void (QelPlayerState::*apply)(const QelHpMpChangePacket&), const QelHpMpChangePacket& change) {
  (Player().*apply)(change);
  QelPartyState::Current().SyncSelfVitals();
}

void TakeSkillPoint(const QelSkillPtChangePacket& answer) {
  Player().ApplySkillPtChangeFail(answer);
  QelMsgBus::System(QelSkillPtChangePacket::ResultText(answer.Result));
}

// The two symbols are written as plain fields, so Changed() has to be called by hand after both
// are set. The nameplate is addressed by the own socket id and gets the same pair.
void TakeSymbols(int16_t tovriks, int16_t personal) {
  Player().TovriksSymbol = tovriks;
  Player().PersonalSymbol = personal;
  Player().Changed();
  QelNameplate::PushSymbols(Player().SocketId, tovriks, personal);
}

// The index counts from zero in the player state and from one in the bar: index 0 is shown as
// channel 1. The bar is updated only if it exists, but the state and the channel count are kept
// either way.
void TakeChannel(uint8_t count, uint32_t index) {
  Player().Channel = index;
  QelChannelState::SetCount(count);
  if (auto* bar = QelServerChannelHud::Instance()) bar->SetChannel(index + 1);
  ToWindow (&QelSagUstYeniHud::Refresh)();
}

// The item is stored first; only the one item id for automatic looting then also sends a request.
// The answer comes back through OnPetAutoLoot.
void TakePetItem(const QelItemData& item) {
  QelPetLoot::SetItem(item);
  if (item.ItemId == QelPetLoot::AutoLootItemId) QelPetLoot::RequestAutoLoot();
}

// With a controller present the bundle goes to it, and its own OnBundle event leads on to the loot
// window. Without one the window is given the bundle directly, so it is shown in both cases.
void TakeBundle(const QelBundleOpenPacket& bundle) {
  if (auto loot = OfPlayer<QelLootController>())
    loot->OnBundleOpen(bundle);
  else
    ToWindow (&QelLootHud::ShowBundle)(bundle);
}

}  // namespace

void SetCharacterRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;

  // The own character.
  on.OnMyInfo.Set(session, TakeMyInfo);
  on.OnHpChange.Set(session, [](const QelHpMpChangePacket& change) { TakeVitals(&QelPlayerState::ApplyHp, change); });
  on.OnMpChange.Set(session, [](const QelHpMpChangePacket& change) { TakeVitals(&QelPlayerState::ApplyMp, change); });
  on.OnExpChange.Set(session, ToState(&QelPlayerState::ApplyExp));
  on.OnLoyaltyChange.Set(session, ToState(&QelPlayerState::ApplyLoyalty));
  on.OnLevelChange.Set(session, ToState(&QelPlayerState::ApplyLevelChange));
  on.OnGoldChange.Set(session, ToState(&QelPlayerState::ApplyGold));
  on.OnCashChange.Set(session, ToState(&QelPlayerState::ApplyCashChange));
  on.OnWeightChange.Set(session, ToState(&QelPlayerState::ApplyWeight));
  on.OnItemMoveStats.Set(session, ToState(&QelPlayerState::ApplyItemMoveStats));
  on.OnPointChange.Set(session, ToState(&QelPlayerState::ApplyPointChange));
  on.OnSkillPtChange.Set(session, TakeSkillPoint);
  // Only stores the number; unlike the symbols, this does not announce a change.
  on.OnServerIndex.Set(session, [](uint16_t index) { Player().ServerIndex = index; });
  on.OnChannelInfo.Set(session, TakeChannel);
  on.OnUserSymbolChange.Set(session, TakeSymbols);
  on.OnPremiumInfo.Set(session, ToWindow(&QelSagUstYeniHud::Refresh));
  on.OnSkillHotkeyLoad.Set(session, ToWindow(&QelHotkeyHud::ApplyServerProfile));

  // Items and loot.
  on.OnItemMoveResult.Set(session, QelItemService::HandleMoveResult);
  on.OnItemArrange.Set(session, QelItemService::HandleArranged);
  on.OnItemDestroyResult.Set(session, QelItemService::HandleDestroyed);
  on.OnItemCountChange.Set(session, QelItemService::ApplyCountChange);
  on.OnDurabilityChange.Set(session, QelItemService::ApplyDurability);
  // The second argument of the event is dropped, as the window takes only the outcome.
  on.OnItemRepair.Set(session, [](bool done, uint32_t) { ToWindow (&QelTransactionScreen::ApplyRepairResult)(done); });
  on.OnVipWarehouse.Set(session, ToWorld(&QelVipWarehouseScreen::HandlePacket));
  // Moves still pending when the connection ends are reset here.
  on.OnDisconnected.Add(session, QelItemService::ResetPendingMoves);
  on.OnPetAutoLoot.Set(session, QelPetLoot::SetAutoLoot);
  on.OnPetItem.Set(session, TakePetItem);
  on.OnBundleOpen.Set(session, TakeBundle);
  // These two events belong to the controller class and not to the session, which is passed only
  // as the first argument of the registration.
  QelLootController::OnBundle.Set(session, ToWindow(&QelLootHud::ShowBundle));
  QelLootController::OnRefused.Set(session, ToWindow(&QelLootHud::Hide));
  // The item service takes the loot first, then the controller if there is one, and the window
  // last.
  on.OnItemGet.Set(session, [](const QelItemGetPacket& taken) {
    QelItemService::ApplyLootGet(taken);
    if (auto loot = OfPlayer<QelLootController>()) loot->OnItemGet(taken);
    ToWindow (&QelLootHud::OnItemGet)(taken);
  });
}
