/*
 * Takes a change of gender, job or nation from the server's go-ahead to its result. One answer
 * opens the screen, with the races that the player may become or with a roster of characters;
 * Confirm sends the choice, and a later answer updates the player state and closes the screen.
 * _opening and _change mark the two waits, for the screen and for the result, and the handlers
 * clear them. Job and nation results take the new looks from the roster kept in _chars.
 */
#include "ui/screens/status/change_screen.h"

#include "engine/base/text.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/change_rules.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/character_records.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/login/session_prompts.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/store/package_exchange_screen.h"
#include "world/world_bootstrap.h"

namespace {

constexpr uint8_t kDone = 1;

constexpr CodeText kGenderRefusals[] = {
    {2, "Gender change item was not found."},
    {3, "Close the slave merchant before changing gender."},
};

// Starts at 3 because HandleNation takes 1 and 2 of a transfer as success. An unlisted code gets a
// text with its number.
constexpr CodeText kNationRefusals[] = {
    {3, "The king cannot change nation."},     {4, "Leave your clan before changing nation."},
    {5, "Character data does not match."},     {6, "No character on this account."},
    {7, "You need a Nation Transfer scroll."}, {8, "Nation transfer is closed because of the war result."},
    {9, "Nation transfer is over the limit."}, {10, "Close the slave merchant before changing nation."},
};

// Between the player and the records of the messages, which name these alike.
template <class From, class To>
void CopyFaceAndHair(const From& from, To& to) {
  to.Face = from.Face;
  // Keeps the low 8 bits, so a hair value of 258 would arrive as 2.
  to.Hair = uint8_t(from.Hair);
  to.HairR = from.HairR;
  to.HairG = from.HairG;
  to.HairB = from.HairB;
}

void ShowNewBody() {
  // Listeners of the player state are told even when there is no world whose body could be
  // rebuilt.
  QelPlayerState::Current().Changed();
  if (auto* world = QelWorldBootstrap::Instance()) world->RefreshLocalBody();
}

// Rosters and results share one packet type. A roster is known by its opcode together with the
// code 1; the handlers treat other answers as the outcome of a change.
bool IsRoster(const QelNationTransferPacket& answer) {
  return answer.Opcode == QelNationTransferOpcode::AllCharacterInfo && answer.Error == kDone;
}

}  // namespace

// ---- The server's answers

void QelChangeScreen::HandleStore(uint8_t sub, uint8_t result) {
  enum : uint8_t { ClanTransfer = 23, WrongJobItem = 25, GenderItem = 31, HairItem };
  // Other store answers are turned away before _opening is cleared, so they cannot end a wait that
  // is not theirs.
  if (sub != QelStoreOpcode::ItemExchangeList && sub != QelStoreOpcode::ItemExchange) return;
  _opening.Take();
  // HairItem follows GenderItem and so is 32. Results that are not listed end the wait and do
  // nothing more.
  switch (result) {
    case ClanTransfer: return QelMsgBus::System("Clan nation transfer is not opened from this item.");
    case WrongJobItem: return QelMsgBus::System("That job change item cannot be used.");
    case GenderItem: return OpenGenderFromPlayer();
    case HairItem:
      if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenPlayersHair();
  }
}

void QelChangeScreen::HandleGender(const QelGenderResult& result) {
  const bool hasLooks = result.Race != 0;  // not when it is a refusal, or was cut short
  // Tested before _change is cleared: another player's new looks must not end this player's wait.
  if (hasLooks && !QelPlayerState::Current().MayBe(result.SocketId)) return;
  _change.Take();
  if (result.Result != kDone)
    return QelMsgBus::System(TextFor(kGenderRefusals, result.Result, "That gender change is not allowed."));
  // A success without looks still closes the screen and is reported, but leaves the player's looks
  // as they are.
  if (hasLooks) {
    QelPlayerState::Current().Race = result.Race;
    CopyFaceAndHair(result, QelPlayerState::Current());
    ShowNewBody();
  }
  Hide();
  QelMsgBus::System("Gender change succeeded.");
}

void QelChangeScreen::HandleNation(const QelNationTransferPacket& answer) {
  // The packet may answer the request for the screen or the confirmed change. If an opening was
  // awaited, the answer counts for that, and _change is left alone.
  if (!_opening.Take()) _change.Take();
  if (IsRoster(answer)) return OpenRoster(Mode::Nation, answer.Chars);
  const bool transferred =
      answer.Opcode == QelNationTransferOpcode::Transfer && (answer.Error == 1 || answer.Error == 2);
  const bool done = transferred || answer.Opcode == QelNationTransferOpcode::Success;
  if (done) ApplyRosterLook();
  Hide();
  if (done) return QelMsgBus::System("Nation change succeeded.");
  QelMsgBus::System(TextFor(kNationRefusals, answer.Error, fmt::format("Nation change failed ({}).", answer.Error)));
}

void QelChangeScreen::HandleJob(const QelNationTransferPacket& answer) {
  if (IsRoster(answer)) return OpenRoster(Mode::Job, answer.Chars);
  // A roster returns above, so it does not end the wait for a confirmed change.
  _change.Take();
  if (answer.Error == kDone) ApplyRosterLook();
  Hide();
  // The code is passed on for success and refusal alike, as no message is written here.
  if (auto* commands = QelLocalCommandScreens::Instance()) commands->HandleJobResult(answer.Error);
}

// Works from the roster entry and not from the answer, which is not passed in. A nation, race or
// class of 0 counts as unset and leaves the present value. The empty roster must be turned away
// first, since OwnEntry would give 0 for it, an index with no entry.
void QelChangeScreen::ApplyRosterLook() {
  if (_chars.empty()) return;
  const QelNationCharInfo& changed = _chars[OwnEntry()];
  QelPlayerState& player = QelPlayerState::Current();
  if (changed.Nation != 0) player.Nation = changed.Nation;
  if (changed.Race != 0) player.Race = changed.Race;
  if (changed.ClassId != 0) player.ClassId = changed.ClassId;
  CopyFaceAndHair(changed, player);
  ShowNewBody();
}

// The first one, when the roster lacks the character.
size_t QelChangeScreen::OwnEntry() const {
  // Names are compared without regard to upper and lower case.
  for (size_t index = 0; index < _chars.size(); ++index)
    if (EqualFold(_chars[index].Name, QelPlayerState::Current().Name)) return index;
  return 0;
}

// ---- Opening and closing

void QelChangeScreen::OpenGenderFromPlayer() {
  const QelPlayerState& player = QelPlayerState::Current();
  std::vector<uint8_t> races = ChangeRules::GenderRaces(player.Race, player.ClassId);
  // The first race is preselected below, so an empty list must end here.
  if (races.empty()) return QelMsgBus::System("This race cannot change gender.");
  _mode = Mode::Gender;
  _chars.clear();
  _races = std::move(races);
  _own = {.Race = _races.front()};
  CopyFaceAndHair(player, _own);
  Show("Gender Change",
       ChangeRules::RaceName(player.Race) + " can change to the races below.\nFace and hair update with confirm.");
  SelectRace(_own.Race);  // which may have fewer faces and hair styles
}

void QelChangeScreen::OpenRoster(Mode mode, const std::vector<QelNationCharInfo>& characters) {
  _mode = mode;
  _chars = characters;
  if (mode == Mode::Job)
    Show("Job Change", "Unequip every item, then confirm the new class.");
  else
    Show("Nation Transfer", "Leave your clan first. Kings cannot transfer.");
  SelectChar(OwnEntry());
}

void QelChangeScreen::Show(std::string_view title, std::string_view info) {
  // When the screen does not open, its texts and the package screen are left as they are.
  if (!Open()) return;
  _title->Set(title);
  _info->Set(info);
  if (auto* packages = QelPackageExchangeScreen::Instance()) packages->Hide();
}

void QelChangeScreen::Confirm() {
  auto* game = GameClient(Gate::Gameplay);
  // A second tap while a change is awaited is ignored, so it is not sent twice.
  if (!game || _change.Busy()) return;
  if (_mode == Mode::Gender) {
    _change.Begin();
    return game->SendGenderChange(_own.Race, _own.Face, _own.HairR, _own.HairG, _own.HairB, uint8_t(_own.Hair));
  }
  // Comes before Begin, since a wait begun without a request would block later confirms.
  if (_chars.empty()) return QelMsgBus::System("No character data.");
  _change.Begin();
  // The whole roster goes out, not just the player's own entry.
  if (_mode == Mode::Job)
    game->SendJobChangeConfirm(_chars);
  else
    game->SendNationTransferConfirm(_chars);
}

// Job and nation changes are called off at the server, while gender sends nothing. The mode is
// cleared after the two tests that read it. The screen closes even when there is no client to send
// with.
void QelChangeScreen::Cancel() {
  auto* game = GameClient(Gate::Gameplay);
  if (game && _mode == Mode::Job) game->SendJobChangeCancel();
  if (game && _mode == Mode::Nation) game->SendNationTransferCancel();
  _mode = Mode::None;
  Hide();
}
