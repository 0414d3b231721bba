/*
 * Runs the dialogs for changing name, nation and class; ShowOnly closes the others when it opens
 * one. Bind adopts the windows and wires their buttons, and a window or part that isn't found
 * leaves an empty Ref, which is tested before use. Confirming sends a request over the gameplay
 * connection, and the Handle methods take the answers. Nation and class changes share the roster
 * and the flag that OpenNation stores, so ConfirmNation sends either one.
 */
#include "ui/screens/npc/local_command_screens.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_window.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/skills/skill_tree_screen.h"
#include "ui/screens/status/change_screen.h"

namespace {

constexpr int kShortestName = 3, kLongestName = 20;
constexpr int kSortOrder = 390;  // above the bag and the dialogue, from which they are opened

constexpr std::string_view kDefaultNameBody =
    "You will change your name with click confirm.\n\"Confirm\"'e basarak isminizi değiştirirsiniz!";

// The values run from 1 to 6 without a gap. HandleNameChange uses the first and the last as its
// range, so a new code has to go between them or move that range.
enum NameReply : uint8_t { NoScroll = 1, BadName, Renamed, InClan, IsKing, HasStall };

constexpr CodeText kNameRefusals[] = {
    {BadName, "That name is invalid or already in use."},
    {InClan, "Leave your clan before changing name."},
    {IsKing, "The king cannot change name."},
    {HasStall, "Close the slave merchant before changing name."},
};

constexpr CodeText kJobResults[] = {
    {1, "Class change succeeded."},
    {2, "Job Change item not found!"},
    {3, "Job change failed: slave merchant is online."},
    {4, "Job change failed: Mad class is active."},
    {5, "Job change failed: Vozezu is disabled."},
    {6, "You already have that class."},
    {7, "Unequip all items before changing class."},
    {8, "That class is not available."},
    {9, "That class is not available."},
};

// The order of the names decides: a later name is tried only if the earlier ones are nowhere in
// the window. A missing window gives null too, which lets callers skip that test.
Ref<Node> FindFirst(const Ref<Node>& window, std::initializer_list<std::string_view> names) {
  for (std::string_view name : names)
    if (auto found = window ? window->Find(name, Case::Ignore) : nullptr) return found;
  return nullptr;
}

template <class T>
Ref<T> FindPart(const Ref<Node>& window, std::initializer_list<std::string_view> names) {
  return PartBelow<T>(FindFirst(window, names));
}

}  // namespace

// ---- The three windows

void QelLocalCommandScreens::Bind(Node& canvas) {
  using Self = QelLocalCommandScreens;
  _nationRoot = Adopt(QelQelmExportNationChange::Ensure(canvas), "nation transfer", &Self::ConfirmNation);
  _nameRoot = Adopt(QelQelmExportNameChange::Ensure(canvas), "name change", &Self::ConfirmName);
  _classRoot = Adopt(QelQelmExportClassChange::Ensure(canvas), "class change", &Self::ConfirmClass);
  // The roots must be adopted before this, since the parts are looked up below them.
  _nationBody = FindPart<Text>(_nationRoot, {"context"});
  _nameBody = FindPart<Text>(_nameRoot, {"context"});
  _classChoice = FindPart<Text>(_classRoot, {"Dropdown", "ClassDropDown"});
  _nameInput = FindPart<InputField>(_nameRoot, {"InputField", "NameChangeNewName"});
  if (!_nameInput) return;
  _nameInput->limit = kLongestName;
  _nameInput->lines = false;
}

// A missing window is logged and returned empty, with no button wired, so the other dialogs still
// work.
Ref<Node> QelLocalCommandScreens::Adopt(Ref<Node> window, std::string_view what,
                                        void (QelLocalCommandScreens::*confirm)()) {
  if (!window) LogError("[LocalCommands] The {} window is unavailable.", what);
  // Either spelling of the button's name will do.
  if (const auto button = FindFirst(window, {"Conirm", "Confirm"})) OnClick(*button, *this, confirm);
  if (const auto button = FindFirst(window, {"cancel"}))
    OnClick(*button, *this, [window] { SetActive(window, false); });
  return window;
}

bool QelLocalCommandScreens::IsVisible() const {
  const auto shown = [](const Ref<Node>& window) { return window && window->ActiveSelf(); };
  return shown(_nationRoot) || shown(_nameRoot) || shown(_classRoot);
}

void QelLocalCommandScreens::Hide() { ShowOnly(nullptr); }

// Null hides all three windows, as no existing window equals it. A wanted window that is missing
// has the same effect.
void QelLocalCommandScreens::ShowOnly(const Ref<Node>& window) {
  for (const Ref<Node>& other : {_nationRoot, _nameRoot, _classRoot})
    if (other != window) SetActive(other, false);
  if (!window) return;
  window->SetActive(true);
  window->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*window->rect, kSortOrder);
  window->Need<WindowFrame>().dismiss = [this] { Hide(); };
}

// ---- The name

void QelLocalCommandScreens::RequestName() {
  // The dialog opens without waiting for the server. Should the answer be NoScroll,
  // HandleNameChange opens it again without a message, because no name has been sent yet.
  if (auto* game = GameClient(Gate::Gameplay)) game->SendNameChangeRequest();
  OpenName();
}

void QelLocalCommandScreens::OpenName(std::string_view message) {
  if (_nameBody) _nameBody->Set(message.empty() ? kDefaultNameBody : message);
  ShowOnly(_nameRoot);
  if (!_nameInput) return;
  // Clears the last attempt, also when the dialog opens again after a refusal.
  _nameInput->Set("");
  _nameInput->Focus();
}

void QelLocalCommandScreens::ConfirmName() {
  // Trimmed before the length is checked, so "  ab  " counts as 2 and is refused.
  const std::string name = _nameInput ? Trim(_nameInput->Value()) : "";
  if (name.empty()) return QelMsgBus::System("Enter a new name.");
  if (Units(name) < kShortestName || Units(name) > kLongestName)
    return QelMsgBus::System("Name must be 3–20 characters.");
  auto* game = GameClient(Gate::Gameplay);
  // While a name is on its way a further tap sends nothing. HandleNameChange takes the mark away
  // again.
  if (!game || _naming.Busy()) return;
  _naming.Begin();
  game->SendNameChange(name);
  QelMsgBus::System("Sending name change…");
}

// The other codes are about clans, tags and the hall.
void QelLocalCommandScreens::HandleNameChange(uint8_t code, const std::string& newName) {
  if (code < NoScroll || code > HasStall) return;
  // Taken before any of the returns below, or the next attempt would still find the last one
  // pending. asked tells whether the answer is to a name that was sent; closed means the player
  // has shut the dialog since, and then it isn't opened again.
  const bool asked = _naming.Take().has_value();
  const bool closed = asked && !(_nameRoot && _nameRoot->ActiveSelf());
  if (code == Renamed) return TakeName(newName);
  if (code == NoScroll) {
    if (asked) QelMsgBus::System("You need a Scroll of Identity.");
    if (!closed) OpenName();
    return;
  }
  QelMsgBus::System(TextFor(kNameRefusals, code));
  // Only a bad name can be put right in the dialog itself, so the other refusals leave it as it
  // is.
  if (code == BadName && !closed) OpenName("Invalid name. Try another.");
}

// What is kept under the old name moves before anybody looks for it under the new one.
void QelLocalCommandScreens::TakeName(const std::string& newName) {
  QelPlayerState& player = QelPlayerState::Current();
  // An empty or unchanged name moves nothing, but the dialog still closes and the message still
  // appears.
  if (!newName.empty() && newName != player.Name) {
    QelNetSession& session = QelNetSession::Ensure();
    session.SaveHotkeysToServer("rename");  // the bar loads anew, and would lose an edit that waits to be saved
    // player.Name is still the old name here; set any earlier, it would pass the new name twice.
    // Changed comes last, so that whoever it tells finds the new name.
    session.CharacterRenamed(player.Name, newName);
    player.Name = newName;
    player.Changed();
  }
  SetActive(_nameRoot, false);
  QelMsgBus::System(fmt::format("Name changed to {}.", newName));
}

// ---- The nation

void QelLocalCommandScreens::RequestNation() {
  // Sends nothing. The nation window is left alone, since it opens through OpenNation.
  SetActive(_nameRoot, false);
  SetActive(_classRoot, false);
  QelMsgBus::System("Use a Nation Transfer scroll; the transfer window opens from the server.");
}

void QelLocalCommandScreens::HandleNationTransfer(const QelNationTransferPacket& answer) {
  SetActive(_nationRoot, false);
  QelChangeScreen::Ensure(&node()).HandleNation(answer);
}

void QelLocalCommandScreens::OpenNation(const std::vector<QelNationCharInfo>& roster, bool jobChange) {
  // Stored before the test of the text below, because ConfirmNation needs both values even when
  // the window has no text to fill. The flag picks the wording here and the kind of request there.
  _isJobChange = jobChange;
  _nationChars = roster;
  ShowOnly(_nationRoot);
  if (!_nationBody) return;
  if (jobChange)
    return _nationBody->Set(
        "You will change your class by pressing confirm!\n(Confirm'e basarak sınıfınızı değiştireceksiniz!)\n\n"
        "Unequip all items first.");
  _nationBody->Set(fmt::format(
      "You will change your nation by pressing confirm!\n(Confirm'e basarak ırkınızı değiştireceksiniz!)\n\n"
      "New nation: {}\nRequires Nation Transfer scroll.",
      TargetNationName()));
}

// The first entry of the roster decides: nation 1 gives "Rizad", any other nonzero value "Va
// Revad". With no roster, or a 0 in it, the answer is the opposite of the player's own nation, so
// a player of nation 1 reads "Va Revad".
std::string_view QelLocalCommandScreens::TargetNationName() const {
  const uint8_t told = _nationChars.empty() ? 0 : _nationChars.front().Nation;
  const bool first = told != 0 ? told == 1 : QelPlayerState::Current().Nation != 1;
  return first ? "Rizad" : "Va Revad";
}

// The window stays open after sending; HandleNationTransfer or HandleJobChange closes it when the
// answer arrives.
void QelLocalCommandScreens::ConfirmNation() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  const std::string_view what = _isJobChange ? "class" : "nation";
  if (_nationChars.empty()) return QelMsgBus::System(fmt::format("No character data for {} change.", what));
  if (_isJobChange)
    game->SendJobChangeConfirm(_nationChars);
  else
    game->SendNationTransferConfirm(_nationChars);
  QelMsgBus::System(fmt::format("Sending {} change…", what));
}

// ---- The class

void QelLocalCommandScreens::HandleJobChange(const QelNationTransferPacket& answer) {
  SetActive(_nationRoot, false);
  QelChangeScreen::Ensure(&node()).HandleJob(answer);
}

void QelLocalCommandScreens::HandleJobResult(uint8_t result) {
  constexpr uint8_t kDone = 1;
  // A code outside the table is shown as a number, so 12 gives "Class change failed (12).".
  QelMsgBus::System(TextFor(kJobResults, result, fmt::format("Class change failed ({}).", result)));
  if (result != kDone) return;
  SetActive(_classRoot, false);
  // Refreshed only if the screen exists already; a class change is no reason to create it.
  if (auto* tree = QelSkillTreeScreen::Instance()) tree->Refresh();
}

// The class is only shown: the server has chosen it by the scroll.
void QelLocalCommandScreens::OpenClass() {
  static constexpr CodeText kJobs[] = {{1, "Warrior"}, {2, "Assasin"}, {4, "Priest"}};
  // Job 3 is not in the table and gets the fallback "Mage", as does the 0 that JobNumberFromClass
  // returns for an id it can't place.
  if (_classChoice) _classChoice->Set(TextFor(kJobs, JobNumberFromClass(QelPlayerState::Current().ClassId), "Mage"));
  ShowOnly(_classRoot);
}

// The window closes before the roster is checked, so it is gone even when only the hint about the
// scroll follows. With the flag set, ConfirmNation sends the job change.
void QelLocalCommandScreens::ConfirmClass() {
  if (!GameClient(Gate::Gameplay)) return;
  SetActive(_classRoot, false);
  if (!_isJobChange || _nationChars.empty())
    return QelMsgBus::System("Use a Job Change scroll; the class change window opens from the server.");
  ConfirmNation();
}

// The last two digits decide: 1 to 4 give rank 0, and from 5 to 12 odd numbers give 1 and even
// ones 2. So 105 has rank 1 and 106 rank 2. Numbers outside 1 to 12 give 0 as well.
int QelLocalCommandScreens::RankOf(uint16_t classId) {
  const int job = classId % 100;
  return job >= 5 && job <= 12 ? 2 - job % 2 : 0;
}

// From 5 on, two numbers in a row belong to one job: 5 and 6 give 1, 11 and 12 give 4. For 109
// that is (9 - 3) / 2 = 3. Above 12 the result is 0.
int QelLocalCommandScreens::JobNumberFromClass(uint16_t classId) {
  const int job = classId % 100;
  if (job <= 4) return job;
  return job <= 12 ? (job - 3) / 2 : 0;
}

// Keeps the rank and swaps the job, as the reverse of RankOf and JobNumberFromClass. For nation 2,
// class 206 and job 3, the rank is 2 and the result 200 + 2 * 3 + 2 + 2 = 210. With rank 0 the job
// number itself is added, so job 3 gives 203. A job outside 1 to 4 gives 0, and any nation but 2
// counts as the first.
uint16_t QelLocalCommandScreens::MapJobClass(uint8_t nation, uint16_t currentClass, int job) {
  if (job < 1 || job > 4) return 0;
  const int rank = RankOf(currentClass);
  return uint16_t((nation == 2 ? 200 : 100) + (rank == 0 ? job : 2 * job + 2 + rank));
}
