/*
 * Carries out the commands of the bar and the list: mostly a few checks, then one request to the
 * server or one call to a window. The target is read afresh from QelTargetable::Current by each
 * command that needs it. Where a name is wanted, AskForName can open a prompt and pass what was
 * typed to a function. The block switches live in Prefs, and the only state kept here is the time
 * of the last save.
 */
#include "ui/core/root/cmd_actions.h"

#include "engine/base/clock.h"
#include "engine/platform/prefs.h"
#include "fx/audio_mgr.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/root/cmd_list_screen.h"
#include "ui/core/root/exit_game_hud.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/root/map_hud.h"
#include "ui/core/root/settings_hud.h"
#include "ui/core/screen_fade.h"
#include "ui/core/text_prompt.h"
#include "ui/screens/chat/new_whisper_hud.h"
#include "ui/screens/own_stall/merchant_choice_hud.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/character_hud.h"
#include "ui/screens/status/character_sheet_screen.h"
#include "ui/screens/store/zur_hud.h"
#include "ui/screens/store/zur_screen.h"
#include "ui/screens/trade/exchange_actions.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/blink_fx.h"
#include "world/avatar/remote/other_player.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/local_player.h"
#include "world/units/user_world.h"
#include "world/units/world_tap.h"
#include "world/world_bootstrap.h"

namespace {

constexpr std::string_view kPrefTradeBlock = "QelCmd_BlockTrade", kPrefPartyBlock = "QelCmd_BlockParty";
constexpr double kSecondsBetweenSaves = 300;
constexpr uint8_t kEmoteState = 4;

// Far enough back that the first save never waits: at clock 0, -999 + 300 is still below zero.
double lastDataSaveAt = -999;

// May be null, so every caller tests it before sending.
QelGameClient* Game() { return GameClient(Gate::Gameplay); }

const QelOtherPlayer* RemotePlayer(int16_t serverId) {
  const auto* others = QelUserWorld::Instance();
  return others ? others->TryGet(serverId) : nullptr;
}

// Empty unless the target is a player.
std::string TargetName() {
  const auto target = QelTargetable::Current;
  return target && target->IsPlayer ? target->DisplayName : "";
}

// Stricter than TargetName: the target's id must also be among the other players that the world
// holds now.
std::string NameOfTargetInView() {
  const auto target = QelTargetable::Current;
  return target && RemotePlayer(target->ServerId) ? TargetName() : "";
}

// `use` never gets an empty name.
void AskForName(std::string_view title, std::string_view placeholder, std::string_view prefill,
                void (*use)(const std::string& name)) {
  auto* ui = QelGameUi::Instance();
  auto* prompt = ui ? QelTextPrompt::Ensure(&ui->node()) : nullptr;
  if (!prompt) return;
  // Runs after this function has returned, so it holds a copy of the plain function pointer and
  // nothing that belongs to the caller.
  prompt->Show(title, placeholder, [use](const std::string& name) {
    if (!name.empty()) use(name);
  });
  if (!prefill.empty()) prompt->Prefill(prefill);
}

void Recommend(const std::string& name) {
  if (auto* game = GameClient(Gate::Connected)) game->SendRecommendUser(name);
  QelMsgBus::System(fmt::format("Recommended {}.", name));
}

void RequestTrade() { QelExchangeActions::RequestTargetOrSelected(); }

}  // namespace

bool QelCmdActions::TradeBlocked() { return Prefs::Int(kPrefTradeBlock) != 0; }
bool QelCmdActions::PartyBlocked() { return Prefs::Int(kPrefPartyBlock) != 0; }

void QelCmdActions::SetTradeBlocked(bool blocked) {
  Prefs::SetInt(kPrefTradeBlock, blocked);
  // Written out at once, so the choice doesn't depend on an orderly exit.
  Prefs::Save();
}

void QelCmdActions::SetPartyBlocked(bool blocked) {
  Prefs::SetInt(kPrefPartyBlock, blocked);
  Prefs::Save();
}

void QelCmdActions::SendTown() {
  auto* game = Game();
  if (!game) return;
  if (QelBlinkFx::LocalBlinking()) return QelMsgBus::System("You cannot return to town while under spawn protection.");
  const auto& player = QelPlayerState::Current();
  // Half is enough: 500 of 1000 passes, 499 doesn't. Doubling in 64 bits can't overflow, and an
  // HpMax of 0 skips the check.
  if (player.HpMax > 0 && 2 * int64_t{player.Hp} < player.HpMax)
    return QelMsgBus::System("Not enough HP to return to town.");
  game->SendHome();
}

// Clears the game's windows first, then leaves the world, and changes over last. What is reached
// through Instance() may not exist and is tested; what comes from Ensure() needs no test.
void QelCmdActions::ExitToCharacterSelect() {
  QelExitGameHud::Hide();
  QelSettingsHud::Hide();
  QelMapHud::Hide();
  QelZurHud::Hide();
  QelZurScreen::Hide();
  QelLoadingOverlay::Hide();
  QelScreenFade::Ensure().Clear();
  if (auto* ui = QelGameUi::Instance()) ui->HideForCharacterSelect();
  if (auto* world = QelWorldBootstrap::Instance()) world->LeaveWorld();
  QelAudioMgr::Ensure().StopBgm();
  // The session learns that the exit is intended before the changeover begins, so that the
  // disconnect isn't announced to the player.
  if (auto* session = QelNetSession::Instance()) {
    session->MarkLeftGame();
    session->SuppressNextDisconnectUi = true;
  }
  ReturnToCharacterSelect();
}

void QelCmdActions::SendEmote(uint32_t value) {
  auto* game = Game();
  if (!game || QelPlayerState::Current().IsDead) return;
  // Without a local player or its animation there is nothing to play, but the server is still
  // told. Sitting stops both.
  if (auto* player = QelLocalPlayer::Find(); player && player->Anim()) {
    if (player->IsSitting()) return QelMsgBus::System("Cannot emote while sitting.");
    player->Anim()->PlayEmote(value);
  }
  game->SendStateChange(kEmoteState, value);
}

void QelCmdActions::RequestDataSave() {
  auto* game = Game();
  if (!game) return;
  const double left = lastDataSaveAt + kSecondsBetweenSaves - Clock::Real();
  if (left > 0) {
    // Whole minutes, rounded down but at least 1: 299.2 seconds left gives 5, 119 gives 1, and 30
    // gives 1 instead of 0.
    const int minutes = std::max(int(std::ceil(left)) / 60, 1);
    return QelMsgBus::System(fmt::format("Please wait {} min before saving again.", minutes));
  }
  lastDataSaveAt = Clock::Real();
  game->SendDataSave();
  QelMsgBus::System("Character save requested.");
}

// Tries the possibilities in a fixed order: a merchant's stall, a player in view, then an NPC. The
// player's own trade block stops all of them, talking to an NPC included.
void QelCmdActions::TradeOrNpc() {
  if (TradeBlocked()) return QelMsgBus::System("Trade requests are blocked.");
  const auto target = QelTargetable::Current;
  if (!target || target->IsDead || target->ServerId <= 0)
    return QelMsgBus::System("Select a player or friendly NPC first.");
  const int16_t id = target->ServerId;
  // Ends silently without a game client, or when the stall has taken the tap.
  if (!Game() || WorldTap::TryOpenMerchantStall(*target)) return;
  if (RemotePlayer(id)) return RequestTrade();
  QelNpcUnit* npc = QelNpcWorld::Ensure().TryGet(id);
  // A player who is not in view and whose id belongs to no NPC is still asked to trade. For other
  // targets `npc` may be null, and TalkToNpc then has just the id.
  if (!npc && target->IsPlayer) return RequestTrade();
  TalkToNpc(id, npc);
}

void QelCmdActions::InviteParty() {
  if (PartyBlocked()) return QelMsgBus::System("Party requests are blocked.");
  QelPartyActions::InviteTargetOrSelected();
}

void QelCmdActions::OpenWhisperPrompt() {
  if (!Game()) return QelMsgBus::System("Not connected.");
  const std::string name = NameOfTargetInView();
  // The whisper window comes first; the plain prompt is for when it can't be shown. Either gets
  // the target's name, or an empty one.
  if (QelNewWhisperHud::TryShow(name)) return;
  AskForName("PM", "Character name", name, Social::Whisper);
}

void QelCmdActions::OpenRecommendPrompt() {
  // Takes the name of a player target even if that player is out of view, unlike a whisper or a
  // duel.
  if (Game()) AskForName("Recommend", "Character name", TargetName(), Recommend);
}

void QelCmdActions::OpenIndividualBattle() {
  if (!Game()) return;
  // A player in view is challenged without a prompt, so the prompt below has no name to start
  // with.
  if (const std::string name = NameOfTargetInView(); !name.empty()) return SendChallenge(name);
  AskForName("Individual Battle", "Opponent name", "", SendChallenge);
}

void QelCmdActions::SendChallenge(const std::string& name) {
  if (auto* game = GameClient(Gate::Connected)) game->SendChallengePvp(name);
  QelMsgBus::System(fmt::format("Duel challenge sent to {}.", name));
}

void QelCmdActions::ClanInviteTarget() {
  const auto target = QelTargetable::Current;
  if (!target || !target->IsPlayer || target->ServerId < 1)
    return QelMsgBus::System("Select a player to invite to clan.");
  // The invitation goes by server id, not by name, hence the check above for an id of at least 1.
  if (auto* game = Game()) game->SendTovriksJoin(target->ServerId);
}

void QelCmdActions::ClanWithdraw() { Social::LeaveClan(); }

void QelCmdActions::ToggleCmdList() {
  if (auto* list = QelCmdListScreen::Instance()) list->Toggle();
}

void QelCmdActions::TogglePartyRecruit() {
  if (auto* ui = QelGameUi::Instance()) ui->TogglePartyBoard();
}

// The page lies in the sheet, and can't be seen without it.
void QelCmdActions::OpenClanPage() {
  // The book is hidden before either way of opening the page. An existing sheet turns to its tab
  // itself; without one the game's UI is asked to show it.
  if (auto* book = QelCharacterHud::Instance()) book->Hide();
  if (auto* sheet = QelCharacterSheetScreen::Instance()) return sheet->ShowTovriksTab();
  if (auto* ui = QelGameUi::Instance()) ui->ShowTovriksPageInSheet();
}

void QelCmdActions::OpenMerchant() { QelMerchantChoiceHud::Ensure().Present(); }
void QelCmdActions::ToggleZur() { QelZurScreen::Toggle(); }
void QelCmdActions::Stub(std::string_view label) { QelMsgBus::System(fmt::format("{}: not available yet.", label)); }
