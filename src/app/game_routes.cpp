// Hands what the game server says to whom it concerns. These handlers run before those of any window.
#include "engine/base/log.h"
#include "items/service/item_service.h"
#include "kit/code_text.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/chat/channel_state.h"
#include "model/chat/msg_bus.h"
#include "model/quests/quest_state.h"
#include "model/social/party_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/records/chat_packet.h"
#include "net/records/ingress_state.h"
#include "net/records/own_character_records.h"
#include "net/records/party_records.h"
#include "net/records/target_hp_packet.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "ui/mobile/invite_hud.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/chat/notice_area_hud.h"
#include "ui/screens/inventory/loot_hud.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/login/session_prompts.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/skills/hotkey_hud.h"
#include "ui/screens/status/change_screen.h"
#include "ui/screens/status/character_sheet_screen.h"
#include "ui/screens/status/sag_ust_yeni_hud.h"
#include "ui/screens/status/server_channel_hud.h"
#include "ui/screens/status/target_bar_hud.h"
#include "ui/screens/trade/merchant_scroll_screen.h"
#include "ui/screens/trade/transaction_screen.h"
#include "world/avatar/body/blink_fx.h"
#include "world/hud/warp_screen.h"
#include "world/ports.h"
#include "world/units/combat_sync.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"
#include "world/units/nameplate.h"
#include "world/units/npc_world.h"
#include "world/units/seeking_party.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

namespace {

using std::string;

// ---- Where an event goes: to a window when there is one, to a part of the world, to a state.

template <class T, class... P>
auto ToWindow(void (T::*handle)(P...)) {
  // Asks for the window at each event and not when the route is set, so one that opens later is
  // reached, and with none the event is dropped. The lambda repeats the method's own parameter
  // types, so a route needs no more than the method's address.
  return [handle](P... a) {
    if (T* window = T::Instance()) (window->*handle)(a...);
  };
}
// Unlike ToWindow this has no way to drop an event: Ensure is called for each one, and its result
// is used without a test.
template <class T, class... P>
auto ToWorld(void (T::*handle)(P...)) {
  return [handle](P... a) { (T::Ensure().*handle)(a...); };
}
// Looks up Current at each event, so a route holds no reference to the state.
template <class T, class... P>
auto ToState(void (T::*handle)(P...)) {
  return [handle](P... a) { (T::Current().*handle)(a...); };
}

QelPlayerState& Player() { return QelPlayerState::Current(); }
QelPartyState& Party() { return QelPartyState::Current(); }
// A negative SocketId means that the own id isn't known yet, as TakeDeath reads it. Until then no
// id from 0 up counts as the own one.
bool IsSelf(int16_t socketId) { return socketId == Player().SocketId; }

// A component of the own character's body, when it stands in the world.
template <class T>
Ref<T> OfPlayer() {
  // Null when there is no world, no body in it or no such component on the body. Callers test for
  // it, and several then take another way.
  auto* world = QelWorldBootstrap::Instance();
  return world && world->LocalPlayer ? world->LocalPlayer->Get<T>() : nullptr;
}

void RefreshTopBars() {
  // ToWindow only makes the handler; the empty parentheses at the end call it at once.
  ToWindow (&QelServerChannelHud::Refresh)();
  ToWindow (&QelSagUstYeniHud::Refresh)();
}

// Who can't be asked declines.
void Ask(bool (*show)(const string&, QelQelmInviteHud::Answer), const string& name, std::string_view wish,
         QelQelmInviteHud::Answer answer) {
  // When show returns true, the question is up and the answer is left to the player. Otherwise the
  // refusal goes out at once through the same answer, after a line in the chat, so the callback
  // needs no special case for it.
  if (show(name, answer)) return;
  QelMsgBus::System(fmt::format("{} {} (UI unavailable — auto-declined)", name, wish));
  answer(false);
}

// An answer may come after a reconnect, so it looks for the client when it is given.
template <class... P, class... A>
void Request(void (QelGameClient::*send)(P...), A... a) {
  // Turns each value into the type that the send method declares, so both lists must be equally
  // long. Without a connected client the request is dropped silently.
  if (auto* game = GameClient(Gate::Connected)) (game->*send)(P(a)...);
}

// ---- The own character

void TakeMyInfo(const QelMyInfoPacket& info) {
  // The player's state is taken first, so that the bars and the session, called after it, find the
  // new values.
  Player().ApplyMyInfo(info);
  Request(&QelGameClient::SendHelmet, false, false);
  Guarded("[QelNet] Appearance refresh", QelItemService::RefreshAppearance);
  RefreshTopBars();
  QelNetSession::Ensure().OnMyInfo(info);
}

// Serves hit points and mana alike: the caller names the method that applies the change. The party
// is synced after that, or it would be given the old vitals.
void TakeVitals(void (QelPlayerState::*apply)(const QelHpMpChangePacket&), const QelHpMpChangePacket& change) {
  (Player().*apply)(change);
  Party().SyncSelfVitals();
}

void TakeSkillPoint(const QelSkillPtChangePacket& answer) {
  Player().ApplySkillPtChangeFail(answer);
  QelMsgBus::System(QelSkillPtChangePacket::ResultText(answer.Result));
}

void TakeSymbols(int16_t tovriks, int16_t personal) {
  Player().TovriksSymbol = tovriks;
  Player().PersonalSymbol = personal;
  // The two symbols are written straight into the state, so the change must be announced by hand.
  // Doing it after both lets a listener see the pair and not half of it.
  Player().Changed();
  QelNameplate::PushSymbols(Player().SocketId, tovriks, personal);
}

// The message counts channels from 0 and the bar from 1: index 0 is shown as channel 1. The state
// keeps the index as it came.
void TakeChannel(uint8_t count, uint32_t index) {
  Player().Channel = index;
  QelChannelState::SetCount(count);
  if (auto* bar = QelServerChannelHud::Instance()) bar->SetChannel(index + 1);
  ToWindow (&QelSagUstYeniHud::Refresh)();
}

// The own blinking goes to the local body. Everything else goes to the user world: the blinking of
// others, and the own character's states of another type.
void TakeState(int16_t who, uint8_t type, uint32_t value) {
  constexpr uint8_t kBlinks = 3;
  if (type == kBlinks && IsSelf(who))
    QelBlinkFx::ApplyLocal(value);
  else
    QelUserWorld::Ensure().HandleStateChange(who, type, value);
}

// Takes the first way that fits: the combat component of the own body, the NPC world for a
// stranger, and last the own death without a body. Example without a body: with SocketId 12, a
// death of 40 goes to the NPC world, and a death of 12 marks the player dead and opens the box.
void TakeDeath(int16_t who) {
  const bool known = Player().SocketId >= 0;
  // Before the own id is known, the death can't be told from a stranger's. It is noted in the
  // player's state and still handed on below.
  if (!known) Player().NoteUnresolvedDeath(who);
  if (auto combat = OfPlayer<QelCombatSync>()) return combat->HandleDead(who);
  if (!known || !IsSelf(who)) return QelNpcWorld::Ensure().HandleDead(who);
  // A repeated message doesn't mark the player dead again, though it asks for the box once more.
  if (!Player().IsDead) Player().MarkDead();
  ShowDeathBox();
}

// With a combat component the whole message is its business, and nothing below runs. Otherwise the
// death is cleared here first, then the place is used, then the box closes.
void TakeRegene(const QelRegenePacket& point) {
  if (auto combat = OfPlayer<QelCombatSync>()) return combat->HandleRegene(point);
  Player().ClearDead();
  const Vec3 at(point.X, point.Y, point.Z);
  if (auto body = OfPlayer<QelLocalPlayer>())
    body->ApplyRegeneTeleport(at);
  else
    QelIngressState::Current().StashRegene(at);
  HideDeathBox();
}

// ---- Targets and loot

void SetHostile(int16_t who, bool hostile, std::string_view from) {
  // A unit that isn't in the world is passed over, and its flag isn't kept here. An unchanged flag
  // ends here too, so the log has a line for each change and not for each message.
  auto* unit = QelTargetable::FindByServerId(who);
  if (!unit || unit->ServerIsTarget() == hostile) return;
  LogInfo("[Target] sid={} isTarget={} from={}", who, hostile, from);
  unit->SetServerIsTarget(hostile);
}

// The message carries hostility along with hit points. The flag is set on the unit first, so the
// target bar is told after it.
void TakeTargetHp(const QelTargetHpPacket& points) {
  SetHostile(points.TargetId, points.IsTarget, "TargetHp");
  ToWindow (&QelTargetBarHud::ApplyTargetHp)(points);
}

// Attacks are dropped while the own body with its combat component isn't there.
void TakeAttack(const QelAttackPacket& attack) {
  if (auto combat = OfPlayer<QelCombatSync>()) combat->HandleAttack(attack);
}

void TakeBundle(const QelBundleOpenPacket& bundle) {
  // The loot controller, when there is one, takes the bundle alone. The window is asked directly
  // just in the other case, so this function doesn't hand one bundle to both.
  if (auto loot = OfPlayer<QelLootController>())
    loot->OnBundleOpen(bundle);
  else
    ToWindow (&QelLootHud::ShowBundle)(bundle);
}

// ---- Party

constexpr CodeText kPartyErrors[] = {
    {-1, "Party invite was declined or the party is full."},
    {-2, "Cannot form a party because of the level difference."},
    {-3, "Cannot form a party with a user from another nation."},
    {-5, "Cannot form a party with a user in a different zone."},
    {-6, "That user is not online."},
    {-7, "Cannot form a party with this user."},
    {-9, "Cannot form a party in this region."},
    {-10, "Invitee does not have the required item."},
};

// Gives an empty name both for somebody who isn't in the party and for a member without a name.
// Callers put a general word in its place.
string MemberName(int16_t socketId) {
  const QelPartyMember* member = Party().Find(socketId);
  return member ? member->Name : "";
}

// Clears the sign of a seeker over the new member and over the own character, since both have a
// party now. The own entry arrives this way as well, but without a line that somebody joined.
void TakePartyMember(const QelPartyMemberPacket& member) {
  Party().UpsertMember(member);
  QelSeekingParty::ClearOverhead(member.SocketId);
  QelSeekingParty::ClearOverhead(Player().SocketId);
  if (!IsSelf(member.SocketId))
    QelMsgBus::System((member.Name.empty() ? "Member" : member.Name) + " joined the party.");
}

void TakePartyError(int16_t code) {
  // A code without an entry, such as -4 or -8, gets the general text.
  QelMsgBus::System(TextFor(kPartyErrors, code, "Party invite failed."));
  // A failed invitation can leave a party with fewer than two members. It is cleared, so that
  // nobody stays in a party alone.
  if (Party().Members.size() < 2) Party().Clear();
}

void TakePartyLeft(int16_t who) {
  // The name must be read before the member is removed, as Find would give nothing afterwards.
  const string name = MemberName(who);
  Party().RemoveMember(who);
  // The plus binds tighter than the question mark, so " left the party." is added to the other
  // member's name and not to the own line.
  QelMsgBus::System(IsSelf(who) ? "You left the party." : (name.empty() ? "A member" : name) + " left the party.");
}

void TakePartyEnd() {
  Party().Clear();
  QelMsgBus::System("The party has been disbanded.");
}

void TakePartyLeader(int16_t who) {
  // Looked up apart from the promotion, which is applied even when the new leader has no known
  // name.
  const string name = MemberName(who);
  Party().ApplyPromote(who);
  QelMsgBus::System(name.empty() ? "The party leader has changed." : name + " is now the party leader.");
}

// ---- Clan

constexpr uint8_t kClanCreate = 1, kClanWithdraw = 3, kClanRemove = 5, kAllianceJoined = 30;

// Belongs to kClanCreate alone, since the same number can mean something else for another request.
// Codes without an entry, such as 6, get the general text.
constexpr CodeText kClanCreateErrors[] = {
    {2, "Clan create failed: level too low."},      {3, "Clan create failed: invalid or duplicate name."},
    {4, "Clan create failed: not enough coins."},   {5, "Clan create failed: already in a clan."},
    {8, "Clan create failed: wrong server group."}, {9, "Clan create failed: not allowed in this zone."},
};

// The kind of request decides first, then its result. Success says nothing here: TakeClanCreated
// and TakeClanLeft have their own lines. Result 12 is told apart just for leaving and removing;
// for creating, which has no entry for it, the general text appears.
void TakeClanResult(uint8_t sub, uint8_t result) {
  constexpr uint8_t kDone = 1, kWrongZone = 12;
  if (result == kDone) return;
  if (sub == kClanCreate)
    QelMsgBus::System(TextFor(kClanCreateErrors, result, "Clan create failed."));
  else if (sub == kClanWithdraw || sub == kClanRemove)
    QelMsgBus::System(result == kWrongZone ? "Cannot leave clan in this zone." : "Clan leave failed.");
  else
    QelMsgBus::System("Clan request failed.");
}

// The state is changed before the sheet is refreshed, so an open sheet can show the new clan.
void TakeClanCreated(int16_t clan, const string& name, uint8_t grade, uint32_t gold) {
  Player().ApplyClanCreated(clan, name, grade, gold);
  QelMsgBus::System(fmt::format("Clan '{}' created.", name));
  ToWindow (&QelCharacterSheetScreen::Refresh)();
}

void TakeClanLeft() {
  Player().ApplyClanLeft();
  // The clan's own state is kept apart from the player's, so both must be emptied before the sheet
  // is refreshed.
  QelTovriksState::Current().Clear();
  QelMsgBus::System("You left the clan.");
  ToWindow (&QelCharacterSheetScreen::Refresh)();
}

void TakeClanInvitation(uint16_t inviter, uint16_t clan, const string& name) {
  Ask(QelQelmInviteHud::TryShowGuild, name, "invited you to their clan.",
      [=](bool accept) { Request(&QelGameClient::SendTovriksJoinResponse, accept, inviter, clan); });
}

void TakeAllianceInvitation(const string& clan) {
  Ask(QelQelmInviteHud::TryShowAlliance, clan, "invited your clan to an alliance.",
      [](bool accept) { Request(&QelGameClient::SendTovriksAllianceAnswer, accept); });
}

// The last two values aren't used. After a success the list is asked for anew instead of being
// patched from them; a failure leaves it as it is.
void TakeAllianceChange(uint8_t sub, bool done, uint16_t, uint16_t) {
  if (!done) return QelMsgBus::System("Alliance operation failed.");
  QelMsgBus::System(sub == kAllianceJoined ? "A clan joined the alliance." : "A clan left the alliance.");
  Request(&QelGameClient::SendTovriksAllianceList);
}

// ---- Friends and chat

void TakeFriendResult(uint8_t sub, uint8_t code, const string& name) {
  // A code other than 0 is a failure, and the kind of request decides what it means: 2 is a full
  // list when adding, and a plain failure when removing. Any other sub shows nothing.
  constexpr uint8_t kAdd = 3, kRemove = 4, kListFull = 2;
  if (sub == kRemove && code)
    QelMsgBus::System("Failed to remove friend.");
  else if (sub == kRemove)
    QelMsgBus::System(name.empty() ? "Friend removed." : name + " has been removed from your friend list.");
  else if (sub == kAdd && code)
    QelMsgBus::System(code == kListFull ? "Your friend list is full." : "Failed to add friend.");
  else if (sub == kAdd)
    QelMsgBus::System(name.empty() ? "Friend added." : name + " has been added to your friend list.");
}

void TakeFriendRequest(const string& name) {
  // The answer carries only yes or no; the name is just for the question.
  Ask(QelQelmInviteHud::TryShowFriend, name, "wants to add you as a friend.",
      [](bool accept) { Request(&QelGameClient::SendFriendAddAnswer, accept); });
}

bool ShowsNameplateSpeech(uint8_t chatType) {
  // The types that are also shown over the speaker's head. A line of another type still reaches
  // the chat window through TakeChat.
  static constexpr uint8_t kSpoken[] = {QelChatType::General,  QelChatType::Party,   QelChatType::Force,
                                        QelChatType::Shout,    QelChatType::Tovriks, QelChatType::Public,
                                        QelChatType::Merchant, QelChatType::Alliance};
  return std::ranges::count(kSpoken, chatType) > 0;
}

// The chat takes each line, whatever its type. Symbols are pushed just when the line brings them,
// so a line without them doesn't wipe what the nameplate shows.
void TakeChat(const QelChatPacket& line) {
  QelChatHud::Accept(line);
  if (line.HasRankSymbols) QelNameplate::PushSymbols(line.SenderId, line.TovriksSymbol, line.PersonalSymbol);
  if (ShowsNameplateSpeech(line.Type)) QelNameplate::ShowSpeech(line.SenderId, line.Sender, line.Message);
}

// To the window of the session's questions, when there is a canvas for it.
template <class A>
auto ToPrompts(void (QelSessionPrompts::*operation)(A)) {
  // Strips reference and const from A, so that one form of handler fits methods that take their
  // answer by value and by reference. Ensure may give null, and then the answer is dropped.
  return [operation](const std::remove_cvref_t<A>& answer) {
    if (auto* prompts = QelSessionPrompts::Ensure()) (prompts->*operation)(answer);
  };
}

}  // namespace

// What belongs to the session's own life it has taken itself.
void SetGameRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;
  // Passes the session along with each handler, so that a route below names just the event and its
  // taker. Both are generic because the events differ in their parameters.
  const auto set = [&session](auto& event, auto handler) { event.Set(session, handler); };

  // The own character.
  set(on.OnMyInfo, TakeMyInfo);
  set(on.OnHpChange, [](const QelHpMpChangePacket& change) { TakeVitals(&QelPlayerState::ApplyHp, change); });
  set(on.OnMpChange, [](const QelHpMpChangePacket& change) { TakeVitals(&QelPlayerState::ApplyMp, change); });
  set(on.OnExpChange, ToState(&QelPlayerState::ApplyExp));
  set(on.OnLoyaltyChange, ToState(&QelPlayerState::ApplyLoyalty));
  set(on.OnLevelChange, ToState(&QelPlayerState::ApplyLevelChange));
  set(on.OnGoldChange, ToState(&QelPlayerState::ApplyGold));
  set(on.OnCashChange, ToState(&QelPlayerState::ApplyCashChange));
  set(on.OnWeightChange, ToState(&QelPlayerState::ApplyWeight));
  set(on.OnItemMoveStats, ToState(&QelPlayerState::ApplyItemMoveStats));
  set(on.OnPointChange, ToState(&QelPlayerState::ApplyPointChange));
  set(on.OnSkillPtChange, TakeSkillPoint);
  set(on.OnServerIndex, [](uint16_t index) { Player().ServerIndex = index; });
  set(on.OnChannelInfo, TakeChannel);
  set(on.OnUserSymbolChange, TakeSymbols);
  set(on.OnPremiumInfo, ToWindow(&QelSagUstYeniHud::Refresh));
  set(on.OnSkillHotkeyLoad, ToWindow(&QelHotkeyHud::ApplyServerProfile));

  // Items and loot.
  set(on.OnItemMoveResult, QelItemService::HandleMoveResult);
  set(on.OnItemCountChange, QelItemService::ApplyCountChange);
  set(on.OnDurabilityChange, QelItemService::ApplyDurability);
  set(on.OnItemRepair, [](bool done, uint32_t) { ToWindow (&QelTransactionScreen::ApplyRepairResult)(done); });
  set(on.OnVipWarehouse, ToWorld(&QelVipWarehouseScreen::HandlePacket));
  // Uses Add where the other routes use Set, as does the second handler of OnNameChange below:
  // this one joins the event beside other handlers.
  on.OnGameStartAck.Add(session, ToWindow(&QelVipWarehouseScreen::ResetSession));
  set(on.OnBundleOpen, TakeBundle);
  set(on.OnItemGet, [](const QelItemGetPacket& taken) {
    // The service books the item before the window hears of it, and it does so with no loot window
    // open as well.
    QelItemService::ApplyLootGet(taken);
    ToWindow (&QelLootHud::OnItemGet)(taken);
  });

  // The world around.
  set(on.OnNpcInOut, ToWorld(&QelNpcWorld::HandleNpcInOut));
  set(on.OnNpcReqIn, ToWorld(&QelNpcWorld::HandleNpcReqInBatch));
  set(on.OnNpcRegion, ToWorld(&QelNpcWorld::HandleNpcRegion));
  set(on.OnNpcMove, ToWorld(&QelNpcWorld::HandleNpcMove));
  set(on.OnItemDrop, ToWorld(&QelNpcWorld::HandleItemDrop));
  set(on.OnUserInOut, ToWorld(&QelUserWorld::HandleUserInOut));
  set(on.OnReqUserIn, ToWorld(&QelUserWorld::HandleReqUserInBatch));
  set(on.OnRegionChange, ToWorld(&QelUserWorld::HandleRegionChange));
  set(on.OnUserMove, ToWorld(&QelUserWorld::HandleMove));
  set(on.OnUserRotate, ToWorld(&QelUserWorld::HandleRotate));
  set(on.OnUserStateChange, TakeState);
  set(on.OnRecruitPartyState, QelSeekingParty::Show);
  set(on.OnWarpList, ToWindow(&QelWarpScreen::Show));
  set(on.OnWarpListResult, ToWindow(&QelWarpScreen::HandleResult));
  set(on.OnWarp, ToWindow(&QelWorldBootstrap::ApplySameZoneWarp));
  set(on.OnZoneChangeTeleport, ToWindow(&QelWorldBootstrap::ApplyZoneChangeTeleport));
  set(on.OnZoneChangeLoaded, ToWindow(&QelWorldBootstrap::FinishZoneChangeLoaded));

  // Fighting.
  set(on.OnAttack, TakeAttack);
  set(on.OnDead, TakeDeath);
  set(on.OnRegene, TakeRegene);
  set(on.OnTargetHp, TakeTargetHp);
  set(on.OnTargetFlags, [](const std::vector<QelTargetFlag>& flags) {
    // The list may name units that aren't in the world or whose flag is the same already.
    // SetHostile passes over both.
    for (const QelTargetFlag& flag : flags) SetHostile(flag.SocketId, flag.Hostile, "HostileList");
  });
  set(on.OnPartyLeaderTarget, [](int16_t who) { LogInfo("[QelNet] Party leader target sid={}", who); });

  // NPCs and the windows that they open.
  set(on.OnTradeNpc, ToWindow(&QelNpcUiController::HandleTradeNpc));
  set(on.OnItemTradeResult, ToWindow(&QelNpcUiController::HandleItemTrade));
  set(on.OnSelectMsg, ToWindow(&QelNpcUiController::HandleSelectMsg));
  set(on.OnWarehouse, ToWindow(&QelNpcUiController::HandleWarehouse));
  set(on.OnQuest, [](const QelQuestPacket& quest) {
    // The state comes first and takes the message even when no window is open. A window then finds
    // the quest applied.
    QelQuestState::Current().Apply(quest);
    ToWindow (&QelNpcUiController::HandleQuest)(quest);
  });
  set(on.OnItemUpgrade, ToWindow(&QelNpcUiController::HandleItemUpgrade));
  set(on.OnClassChange, ToWindow(&QelNpcUiController::HandleClassChange));
  set(on.OnAllPointChange, ToWindow(&QelNpcUiController::HandleAllPointChange));
  set(on.OnAllSkillPtChange, ToWindow(&QelNpcUiController::HandleAllSkillPtChange));
  set(on.OnNameChange, ToWindow(&QelNpcUiController::HandleNameChange));
  // A second handler on the same event, beside the NPC window's. It acts on sub 31 alone, and for
  // the others it doesn't call Ensure, so that no prompt window is made for nothing.
  on.OnNameChange.Add(session, [](uint8_t sub, const std::string&) {
    constexpr uint8_t kTagWanted = 31;
    auto* prompts = sub == kTagWanted ? QelSessionPrompts::Ensure() : nullptr;
    if (prompts) prompts->OpenTag();
  });
  set(on.OnSecondPassword, ToPrompts(&QelSessionPrompts::OnSecondPassword));
  set(on.OnHairResult, ToPrompts(&QelSessionPrompts::OnHairResult));
  set(on.OnArrangeResult, ToPrompts(&QelSessionPrompts::OnArrangeResult));
  set(on.OnArrangeNames, [](const std::vector<std::string>& names) {
    // Without a canvas there is no prompt, and the names are dropped.
    if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenArrange(names);
  });
  set(on.OnNationTransfer, ToWindow(&QelNpcUiController::HandleNationTransfer));
  set(on.OnJobChange, ToWindow(&QelLocalCommandScreens::HandleJobChange));
  set(on.OnGenderChange, ToWorld(&QelChangeScreen::HandleGender));
  set(on.OnStoreResult, ToWorld(&QelChangeScreen::HandleStore));
  set(on.OnMerchantOfficialList, ToWindow(&QelMerchantScrollScreen::HandleList));
  set(on.OnMerchantOfficialFail, ToWindow(&QelMerchantScrollScreen::HandleFail));

  // Party.
  set(on.OnPartyPermit, [](const QelPartyPermitPacket& invitation) {
    // Must come first: ShowPartyInvite gets no arguments, so what it shows has to be in the party
    // state by then.
    Party().ApplyPermit(invitation);
    ToWindow (&QelGameUi::ShowPartyInvite)();
  });
  set(on.OnPartyInsert, TakePartyMember);
  set(on.OnPartyInsertError, TakePartyError);
  set(on.OnPartyRemove, TakePartyLeft);
  set(on.OnPartyDelete, TakePartyEnd);
  set(on.OnPartyPromote, TakePartyLeader);
  set(on.OnPartyHpChange, ToState(&QelPartyState::ApplyHp));
  set(on.OnPartyHpText, ToState(&QelPartyState::ApplyHpText));
  set(on.OnPartyLevelChange, ToState(&QelPartyState::ApplyLevel));
  set(on.OnPartyClassChange, ToState(&QelPartyState::ApplyClass));
  set(on.OnPartyStatusChange, ToState(&QelPartyState::ApplyStatus));

  // Clan.
  set(on.OnTovriksMemberList, ToState(&QelTovriksState::ApplyMemberList));
  set(on.OnTovriksCreateSuccess, TakeClanCreated);
  set(on.OnTovriksLeft, TakeClanLeft);
  set(on.OnTovriksResult, TakeClanResult);
  set(on.OnTovriksInviteReq, TakeClanInvitation);
  set(on.OnTovriksAllianceInvite, TakeAllianceInvitation);
  set(on.OnTovriksAllianceChange, TakeAllianceChange);

  // Chat, friends, letters, trade, notices.
  set(on.OnChat, TakeChat);
  set(on.OnChatTargetResult, ToWindow(&QelChatHud::ApplyChatTargetResult));
  set(on.OnLetter, QelLetterHud::Accept);
  set(on.OnFriendListChanged, ToWindow(&QelGameUi::RefreshFriendsPage));
  set(on.OnFriendModifyResult, TakeFriendResult);
  set(on.OnFriendAddRequest, TakeFriendRequest);
  set(on.OnExchangeInvite, ToWindow(&QelGameUi::ShowExchangeInvite));
  set(on.OnExchangeChanged, ToWindow(&QelGameUi::OnExchangeStateChanged));
  set(on.OnRightTopNotice, QelServerChannelHud::Deliver);
  set(on.OnNoticeLines, [](const std::vector<string>& lines) {
    // Each line becomes a notice of its own, in the order of the message. An empty list pushes
    // nothing.
    for (const string& line : lines) QelNoticeAreaHud::Push(line);
  });
}
