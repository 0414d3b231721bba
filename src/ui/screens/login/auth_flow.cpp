/*
 * Leads the player from the server list through nation, character selection and creation into the
 * world, and back again. Created ties the four screens and the network session to one flow object,
 * whose handlers decide which screen shows. _charactersPending marks the wait for a character
 * list, _entering lasts from the start of an entry until the characters show again, and
 * _justCreated means a new character's list is still to come. An entry runs from StartOrCreate
 * through EnterGame to FinishEnterWorld, when online by way of the server's answer in
 * HandleEntered.
 */
#include "ui/screens/login/auth_flow.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/scenes.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "model/zones/zone_catalog.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/notify.h"
#include "ui/core/root/cmd_actions.h"
#include "ui/core/screen_fade.h"
#include "ui/screens/hotkeys/hotkey_cells.h"
#include "ui/screens/login/character_create_screen.h"
#include "ui/screens/login/character_select_screen.h"
#include "ui/screens/login/chr_select_avatars.h"
#include "ui/screens/login/chr_select_throne_room.h"
#include "ui/screens/login/login_screen.h"
#include "ui/screens/login/nation_select_screen.h"
#include "world/ports.h"
#include "world/world_bootstrap.h"

namespace {

QelNetSession& Session() { return QelNetSession::Ensure(); }

void HideNotice() {
  if (auto* box = QelNotify::Instance()) box->Hide();
}

// Tells the player when it gives false, so callers just return.
bool PacksReady() {
  if (QelPack::CanEnterCharacterSelect()) return true;
  QelNotify::Info("Login packs are still downloading. Wait and try again.");
  return false;
}

void PlacePlayer(const QelSelCharResult& result, const QelEnterGameContext& context) {
  auto& player = QelPlayerState::Current();
  const uint8_t nation = QelIngressState::Current().ServerNation;
  // A server nation other than 1 or 2 leaves the player's own as it was.
  if (nation == 1 || nation == 2) player.Nation = nation;
  // The server's zone counts unless it is 0. The context's zone is wider than a byte and has to be
  // fitted into one.
  player.Zone = result.Zone != 0 ? result.Zone : wire::Nearest<uint8_t>(context.ZoneId);
  std::tie(player.PosX, player.PosY, player.PosZ) = std::tie(context.SpawnX, context.SpawnY, context.SpawnZ);
  player.Changed();
}

}  // namespace

// Leaving the game for the characters, wherever that happens.
void ReturnToCharacterSelect() {
  // A flow in the current scene can switch screens at once. Otherwise the flag outlives the
  // loading of the login scene, and the new flow's Started picks it up.
  if (auto flow = First<QelAuthFlow>()) return flow->ReturnToCharacterSelect();
  QelAuthFlow::ResumeCharacterSelect = true;
  Scenes::Load("Login");
}

void QelAuthFlow::Fields(FieldList& f) {
  f("gameSceneName", &QelAuthFlow::gameSceneName)("loadGameSceneOnEnter", &QelAuthFlow::loadGameSceneOnEnter);
  f("hideAuthRootOnEnter", &QelAuthFlow::hideAuthRootOnEnter)("defaultZoneId", &QelAuthFlow::defaultZoneId);
}

void QelAuthFlow::Created() {
  _login = node().Need<QelLoginScreen>();
  _nation = node().Need<QelNationSelectScreen>();
  _select = node().Need<QelCharacterSelectScreen>();
  _create = node().Need<QelCharacterCreateScreen>();
  _nation->OnBack = [this] { LeaveNationSelect(); };
  _nation->OnNationSelected = [this](int nation) { ChooseNation(nation); };
  _select->OnBack = [this] { LeaveCharacterSelect(); };
  _select->OnExit = [this] { SignOut(); };
  _select->OnCreate = [this] { OpenCharacterCreate(_nationId, _select->SelectedSlotIndex()); };
  _select->OnStart = [this] { StartOrCreate(); };
  _create->OnCancel = [this] { OpenCharacterSelect(_nationId); };
  _create->OnCreate = [this](const QelNewCharRequest& request) { CreateCharacter(request); };

  QelNetSession& session = Session();
  session.OnNeedNationSelect.Set(*this, &QelAuthFlow::HandleNeedNation);
  session.OnCharactersReady.Set(*this, &QelAuthFlow::HandleCharactersReady);
  session.OnLoginFailed.Set(*this, &QelAuthFlow::HandleNetFail);
  session.OnGameGone.Set(*this, &QelAuthFlow::HandleGameGone);
}

void QelAuthFlow::Started() {
  // The exchange clears the flag, so the next login scene starts normally. The return needs the
  // screens that Created has found.
  if (std::exchange(ResumeCharacterSelect, false)) ReturnToCharacterSelect();
}

bool QelAuthFlow::Online() const { return Session().useNetwork && Session().Game(); }

// ---- From the server list to the characters

void QelAuthFlow::BeginServerEnterWait() {
  // Until this is cleared OpenCharacterSelect returns without showing anything. The list, a
  // failure or leaving the nation choice clears it.
  _charactersPending = true;
  _select->Hide();
  QelNotify::Wait(QelText::ConnectionPleaseWait());
}

void QelAuthFlow::HandleNeedNation() {
  HideNotice();
  OpenNationSelect(true);
}

void QelAuthFlow::OpenNationSelect(bool fromNetwork) {
  if (!PacksReady()) return;
  // ChooseNation reads this: a choice the server asked for is sent to it, any other just opens the
  // selection for that nation.
  _nationForServer = fromNetwork;
  _login->SetLoginCanvasVisible(false);
  _nation->Show();
}

void QelAuthFlow::ChooseNation(int nation) {
  if (!_nationForServer || !Online()) return OpenCharacterSelect(nation);
  // The wait begins before the nation is submitted, so an answer finds the flag set and removes
  // the notice.
  BeginServerEnterWait();
  _nation->Hide();
  Session().SubmitNation(static_cast<uint8_t>(nation));
}

void QelAuthFlow::LeaveNationSelect() {
  // Left set, the flag would keep the selection from opening until a list or a failure cleared it.
  _charactersPending = false;
  Session().LeaveServer();
  _nation->Hide();
  _login->OpenServerList();
}

void QelAuthFlow::HandleCharactersReady(const std::vector<QelCharSelectInfo>& characters) {
  if (_entering) return;  // the player has chosen; the session keeps the list for the way back
  int nation = Session().Account.Nation;
  // Without a nation in the account, the first character's race decides. An empty list or an empty
  // first slot gives 1.
  if (nation == 0) nation = characters.empty() || characters[0].IsEmpty() ? 1 : characters[0].NationFromRace();
  _select->SetNetworkCharacters(characters);
  // Must be cleared before the selection opens below, which refuses while the flag is set.
  if (std::exchange(_charactersPending, false)) HideNotice();
  QelLoadingOverlay::Hide();
  // A list that arrives during creation leaves that screen open as long as its slot is free. If
  // slot 1 is being filled and the list has a character there, the selection takes over.
  const auto slot = size_t(_create->SlotIndex());
  const bool free = slot >= characters.size() || characters[slot].IsEmpty();
  if (!_create->IsOpen() || !free) OpenCharacterSelect(nation);
}

// The login screen has told the player why.
void QelAuthFlow::HandleNetFail(const std::string& why) {
  LogError("[Auth] Network: {}", why);
  // Only a failure during the wait leads back to the server list. At other times the current
  // screen stays.
  if (std::exchange(_charactersPending, false)) _login->OpenServerList();
  // The character exists but its list didn't come, and the creation screen is already hidden. The
  // characters known so far have to do.
  if (_justCreated) ShowKnownCharacters();
}

void QelAuthFlow::HandleGameGone() {
  ReturnToLogin();
  QelNotify::Info("Your game could not be restored. Please log in again.");
}

// ---- The characters

void QelAuthFlow::OpenCharacterSelect(int nation) {
  // Reset before the early return, so an entry or a creation counts as over even if the selection
  // can't open now.
  _entering = _justCreated = false;
  if (_charactersPending || !PacksReady()) return;
  QelScreenFade::Ensure().Clear();
  _nation->Hide();
  _create->Hide();
  _login->SetLoginCanvasVisible(false);
  _nationId = nation;
  if (_select->Show(nation)) return;
  QelNotify::Info("Character select could not open. Wait for the UI pack and try again.");
  _login->OpenServerList();
}

void QelAuthFlow::ShowKnownCharacters() {
  const auto& known = Session().Account.Characters;
  // An empty account list doesn't wipe what the selection already holds.
  if (!known.empty()) _select->SetNetworkCharacters(known);
  // Before a nation is chosen _nationId is 0, which becomes 1 here.
  OpenCharacterSelect(std::max(1, _nationId));
}

void QelAuthFlow::LeaveCharacterSelect() {
  // With the network, going back means leaving the server. Offline there is none to leave, and the
  // nation choice comes next.
  if (Session().useNetwork) return SignOut();
  _select->Hide();
  OpenNationSelect();
}

void QelAuthFlow::SignOut() {
  Session().LeaveServer();
  _select->Hide();
  _login->ShowLoginOnly();
}

void QelAuthFlow::ReturnToLogin() {
  _create->Interrupt();
  // _entering stays set during the game, so a game that is lost there is left first, before
  // SignOut brings up the login.
  if (_entering) QelCmdActions::ExitToCharacterSelect();
  _nation->Hide();
  SignOut();
}

void QelAuthFlow::ReturnToCharacterSelect() {
  // HideScreens may have switched this node off on the way into the game.
  node().SetActive(true);
  _login->SetLoginCanvasVisible(false);
  _nation->Hide();
  _create->Hide();
  QelNetSession& session = Session();
  const uint8_t nation = QelPlayerState::Current().Nation;
  if (nation == 1 || nation == 2) session.Account.Nation = nation;  // a transfer may have changed it
  // The account's nation wins when known. If it is 0, an earlier choice such as 2 is kept, and
  // with neither the result is 1.
  if (session.Account.Nation != 0 || _nationId == 0) _nationId = std::max<int>(session.Account.Nation, 1);
  session.MarkLeftGame();
  // Has to be false before the list is asked for, because HandleCharactersReady ignores lists
  // during an entry.
  _entering = false;
  // Known characters show at once and the server's list replaces them later. Online with none
  // known, the selection waits for that list.
  if (!session.Account.Characters.empty() || !Online()) ShowKnownCharacters();
  if (Online()) session.RequestCharacters();
}

// ---- A new character

void QelAuthFlow::OpenCharacterCreate(int nation, int slot) {
  _nationId = nation;
  Session().ConnectAgain();
  _select->Hide();  // also those of its characters that are still on their way to their seats
  // The hall has to stand before the creation screen opens. If it can't, the selection hidden
  // above is opened again.
  if (QelChrSelectThroneRoom::Ensure().Show(nation)) return _create->Show(nation, slot);
  QelNotify::Info("Character hall is still downloading. Wait and try again.");
  OpenCharacterSelect(nation);
}

void QelAuthFlow::CreateCharacter(const QelNewCharRequest& request) {
  Session().ConnectAgain();
  // The request isn't kept during a sign-in, so the player has to confirm the new character again
  // afterwards.
  if (Session().IsSigningIn()) return QelNotify::Info(QelText::ConnectionPleaseWait());
  if (!Session().useNetwork) {
    LogInfo("[Auth] Character '{}' created (offline stub) → select", request.Name);
    return OpenCharacterSelect(_nationId);
  }
  // The answer may come after the flow is gone. The hotkeys don't depend on it and are saved
  // anyway, while the screens are touched only through a live Ref.
  Session().CreateCharacter(request, [self = Ref(*this), name = request.Name](uint8_t code) {
    // The device may still hold the hotkeys of a deleted character who had this name.
    if (code == 0) HotkeyCells().SavePrefs(name);
    if (code == 0 && self) self->_select->Prefer(name);
    if (self) self->HandleCreated(code);
  });
}

void QelAuthFlow::HandleCreated(uint8_t code) {
  // The creation screen stays open on a failure, so the player can try again.
  if (code != 0) return LogError("[Auth] Create failed code={}", code);
  _create->Hide();
  // The selection isn't opened here. The next list does that, as the creation screen is now
  // closed, and with this flag set a network failure does it too.
  _justCreated = true;
}

// ---- Into the game

void QelAuthFlow::StartOrCreate() {
  _slotIndex = _select->SelectedSlotIndex();
  if (_select->SelectedSlotIsEmpty()) return OpenCharacterCreate(_nationId, _slotIndex);
  _characterName = _select->SelectedCharacterName();
  _select->Prefer(_characterName);
  // Set before the avatar starts on its way, so that a list arriving meanwhile can't bring the
  // selection back.
  _entering = true;
  _select->HidePanel();
  QelChrSelectAvatars::Ensure().BeginEnterGame(_slotIndex, [self = Ref(*this)] {
    if (self) self->EnterGame();
  });
}

QelEnterGameContext QelAuthFlow::ChosenCharacter() const {
  QelEnterGameContext context;
  context.NationId = _nationId;
  context.SlotIndex = _slotIndex;
  context.CharacterName = _characterName;
  context.AvatarId = _select->SelectedAvatarId();
  if (context.AvatarId.empty()) context.AvatarId = _nationId == 2 ? "el_rm_wa" : "ka_at_wa";
  // A character without a zone of its own starts in defaultZoneId.
  context.ZoneId = _select->SelectedZoneId() > 0 ? _select->SelectedZoneId() : defaultZoneId;
  context.MapId = QelZoneCatalog::MapIdForZone(context.ZoneId);
  // Only a first assumption: online, HandleEntered lets the server's result place the context
  // before the player is put there.
  const QelZoneSpawn spawn = QelZoneCatalog::DefaultSpawnForZone(context.ZoneId, _nationId);
  context.SpawnX = spawn.X;
  context.SpawnY = spawn.Y;
  context.SpawnZ = spawn.Z;
  // Without a network character Equips stays empty.
  if (auto* chosen = _select->SelectedNetworkCharacter())
    context.Equips.assign(chosen->Equips.begin(), chosen->Equips.end());
  return context;
}

void QelAuthFlow::EnterGame() {
  // Gathered before HideScreens, because it still reads the avatar, zone and equipment from the
  // selection.
  const QelEnterGameContext context = ChosenCharacter();
  LogInfo("[Auth] Enter nation={} slot={} name='{}' avatar={} zone={} map={}", context.NationId, context.SlotIndex,
          context.CharacterName, context.AvatarId, context.ZoneId, context.MapId);
  QelLoadingOverlay::Show(QelText::LoadingCharacter(), 0.5f);
  HideScreens();
  // Offline, or without a name to send, there is no answer to wait for and the world opens
  // directly.
  if (!Online() || _characterName.empty()) return FinishEnterWorld(context);
  Session().EnterSelectedCharacter(_characterName, static_cast<uint8_t>(context.ZoneId),
                                   [self = Ref(*this), context](const QelSelCharResult& result) {
                                     if (self) self->HandleEntered(result, context);
                                   });
}

void QelAuthFlow::HideScreens() {
  HideNotice();
  GameEvents().OnNameChange.Drop(*this);  // the question for a name goes with the hall
  _select->Hide();
  _create->Hide();
  _nation->Hide();
  _login->SetLoginCanvasVisible(false);
  // Comes last, since it switches off the node the flow itself sits on. A refused entry and the
  // return to the characters switch it on again.
  if (hideAuthRootOnEnter) node().SetActive(false);
}

void QelAuthFlow::HandleEntered(const QelSelCharResult& result, QelEnterGameContext context) {
  if (result.Ok()) {
    // Goes first because PlacePlayer copies the position from the context, not from the result.
    context.Place(result);
    PlacePlayer(result, context);
    FinishEnterWorld(context);
    // The world is entered before the server hears of the start, which follows a frame later.
    return Session().SendGameStartNextFrame(1, context.CharacterName);
  }
  QelLoadingOverlay::Hide();
  // From here on a refusal undoes what EnterGame hid. The characters have to show before the
  // question for a new name, which belongs to their screen.
  node().SetActive(true);
  ShowKnownCharacters();
  if (result.NeedsNameChange()) return AskForNewName();
  QelNotify::FromServer("Character", result.FailText());  // so it stays when the server closes behind it
}

void QelAuthFlow::FinishEnterWorld(const QelEnterGameContext& context) {
  QelWorldBootstrap::Ensure().EnterWorld(context);
  if (loadGameSceneOnEnter && !Blank(gameSceneName)) Scenes::Load(gameSceneName);
}

void QelAuthFlow::AskForNewName() {
  // The server's answer brings only the new name, so the old one is kept here for
  // CharacterRenamed.
  _renamedFrom = _characterName;
  _select->PromptRename(_renamedFrom);
  GameEvents().OnNameChange.Set(*this, &QelAuthFlow::HandleSelectRename);
}

void QelAuthFlow::HandleSelectRename(uint8_t answer, const std::string& name) {
  constexpr uint8_t kRenamed = 32;
  // The handler stays registered after these answers, so the player can try another name. Other
  // answers, and a success without a name, change nothing.
  if (answer == 2 || answer == 5 || answer == 6) return _select->RenameFailed("That name cannot be used.");
  if (answer != kRenamed || name.empty()) return;
  GameEvents().OnNameChange.Drop(*this);
  // Has to come before ShowKnownCharacters, which reads the account's list.
  Session().CharacterRenamed(_renamedFrom, name);
  _select->HideRename();
  ShowKnownCharacters();  // under its new name, also when no list comes
  Session().RequestCharacters();
}
