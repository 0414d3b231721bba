/*
 * Keeps the slots of the select screen and turns taps into a selection, a request for a new name
 * or a call of the account flow. SetNetworkCharacters fills the slots; Show then binds the layout,
 * shows the selection and starts CoShowHall, which loads the hall and seats the bodies from the
 * same slots. A list that arrives later changes the selection's data at once, but texts follow
 * with the next Refresh and bodies with the next Show. _slotIndex links texts, buttons and the
 * hall's camera. For a new name, PromptRename opens the window, ConfirmRename sends, and
 * RenameFailed or HideRename ends the wait.
 */
#include "ui/screens/login/character_select_screen.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "fx/audio_mgr.h"
#include "kit/code_text.h"
#include "model/texts/ui_text.h"
#include "model/units/class_names.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/session/new_char_stats.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/notify.h"
#include "ui/screens/login/chr_select_avatars.h"
#include "ui/screens/login/chr_select_throne_room.h"
#include "ui/screens/login/session_prompts.h"

namespace {

constexpr int kShortestName = 3, kLongestName = 20;
constexpr float kSmallestName = 8;  // its letters

constexpr CodeText kRaces[] = {{1, "Ark Torvak"}, {2, "Torvak"},    {3, "Wrinkle Torvak"}, {4, "Puri Torvak"},
                               {11, "Barbarian"}, {12, "Va Revad"}, {13, "Va Revad"}};

// A code without a text shows as its number: race 5 gives "Race 5 / ...". The formatted fallback
// is a temporary string, which lives until the outer format call has read it.
std::string FormatJob(int race, int classId) {
  const std::string_view raceName = TextFor(kRaces, race), family = QelClassFamily(uint16_t(classId));
  return fmt::format("{} / {}", raceName.empty() ? fmt::format("Race {}", race) : raceName,
                     family.empty() ? fmt::format("Class {}", classId) : family);
}

// Whoever has the highest number was preferred last.
std::string PreferenceKey(const std::string& character) { return "QelPreferred_" + character; }

}  // namespace

// ---- The account's characters

void QelCharacterSelectScreen::SetNetworkCharacters(const std::vector<QelCharSelectInfo>& characters) {
  // A copy, because the loop below overwrites the slot that Selected() refers to.
  const Slot selected = Selected();
  _netChars = characters;
  _fromNetwork = true;
  for (size_t i = 0; i < _slots.size(); ++i) {
    _slots[i] = {"(empty)"};
    // A short list or an empty entry leaves the slot at level 0, which is what SelectedSlotIsEmpty
    // tests.
    if (i >= characters.size() || characters[i].IsEmpty()) continue;
    const QelCharSelectInfo& c = characters[i];
    _slots[i] = {Trim(c.Name), FormatJob(c.Race, c.ClassId), c.Level,
                 std::string(QelNewCharStats::ResolveAvatarId(c.Race, c.ClassId))};
  }
  // The characters may have changed places since the last list.
  const auto again = std::ranges::find(_slots, selected.name, &Slot::name);
  // Without the level test a selected "(empty)" would match the first empty slot and move the
  // selection there. When the character is gone, the index stays where it was.
  if (selected.level > 0 && again != _slots.end()) _slotIndex = int(again - _slots.begin());
}

// Each name has its own number, and the new one goes above the highest among the current slots:
// with 4 and 2 stored, preferring the second writes 5.
void QelCharacterSelectScreen::Prefer(const std::string& character) {
  const int highest = Prefs::Int(PreferenceKey(_slots[PreferredSlot()].name));
  Prefs::SetInt(PreferenceKey(character), highest + 1);
  Prefs::Save();
}

size_t QelCharacterSelectScreen::PreferredSlot() const {
  const auto number = [](const Slot& slot) { return Prefs::Int(PreferenceKey(slot.name)); };
  // Of equal numbers the first slot wins, so the result is a valid index even when nobody was ever
  // preferred.
  return size_t(std::ranges::max_element(_slots, {}, number) - _slots.begin());
}

// The pointer leads into _netChars, so it must not be kept past the next SetNetworkCharacters. The
// built-in slots give null too, as they have no network entry.
const QelCharSelectInfo* QelCharacterSelectScreen::SelectedNetworkCharacter() const {
  const auto slot = size_t(_slotIndex);
  return slot < _netChars.size() && !_netChars[slot].IsEmpty() ? &_netChars[slot] : nullptr;
}

int QelCharacterSelectScreen::SelectedZoneId() const {
  const auto* character = SelectedNetworkCharacter();
  return character ? character->Zone : 0;
}

// ---- The screen and its hall

bool QelCharacterSelectScreen::Show(int nation) {
  // Read before Bind, which may build the group, and before the group is switched on below.
  const bool shownAlready = _group && _group->Active();
  if (!Bind()) {
    LogError("[QelUI] Character select missing for nation={}", nation);
    return false;
  }
  if (!shownAlready) _slotIndex = int(PreferredSlot());  // a list that comes late leaves the player's choice
  _group->SetIndex(-1);
  _group->SetActive(true);
  // Refresh sets the buttons for the selected slot; its text gives way to "Loading..." until
  // CoShowHall refreshes again.
  Refresh();
  Tell("Loading...");
  // A second Show would otherwise leave two runs of CoShowHall seating bodies at once.
  _hall.Stop();
  _hall = Start(*this, CoShowHall(nation));
  return true;
}

void QelCharacterSelectScreen::HidePanel() {
  _hall.Stop();  // it would take the seats from under a character who steps forward
  if (_group) _group->SetActive(false);
}

// HidePanel comes before the hall goes, because it stops CoShowHall, which could otherwise create
// the hall and its bodies again.
void QelCharacterSelectScreen::Hide() {
  HideRename();
  HidePanel();
  QelChrSelectAvatars::HideIfPresent();
  QelChrSelectThroneRoom::HideIfPresent();
}

Step QelCharacterSelectScreen::CoShowHall(int nation) {
  co_await NextFrame();
  co_await QelPack::CoPreloadCharacterHall();
  co_await QelChrSelectThroneRoom::CoReadTextures(nation);
  auto& hall = QelChrSelectThroneRoom::Ensure();
  if (!hall.Show(nation)) {
    LogError("[QelUI] Throne room failed to load. Login packs are not ready.");
    QelNotify::Info("Character hall is still downloading. Wait and try again.");
    co_return;
  }
  hall.FocusSlot(_slotIndex, true);
  co_await NextFrame();
  if (!hall.SlotAnchors()[0]) LogError("[QelUI] Throne room loaded but slot anchors missing.");
  // Until a network list has come, the bodies depend on the nation. PlaceholderIds gives three
  // ids, one for each slot, with the middle one empty.
  if (!_fromNetwork) {
    const auto ids = QelChrSelectAvatars::PlaceholderIds(nation);
    for (size_t i = 0; i < _slots.size(); ++i) _slots[i].avatarId = ids[i];
  }
  // Ids, seats and characters belong together by index, so an empty slot must still add its empty
  // id; leaving it out would put the next character in the wrong seat.
  QelChrSelectAvatars::Ids ids;
  for (const Slot& slot : _slots) ids.push_back(slot.avatarId);
  co_await QelChrSelectAvatars::Ensure().CoShowForNation(nation, hall.SlotAnchors(), ids, _netChars);
  // The player may have stepped on while the bodies were loading. The refresh also replaces
  // "Loading...".
  hall.FocusSlot(_slotIndex, true);
  Refresh();
}

void QelCharacterSelectScreen::StepTo(int direction) {
  // The hall decides the new index when it is there, so camera and selection agree. Without it the
  // index goes round: left from 0 gives (0 + 3 - 1) % 3 = 2, and the 3 keeps the sum from going
  // negative.
  if (auto* hall = QelChrSelectThroneRoom::Instance())
    _slotIndex = direction < 0 ? hall->StepLeft() : hall->StepRight();
  else
    _slotIndex = (_slotIndex + 3 + direction) % 3;
  QelAudioMgr::Ensure().PlayChrSelectRotate();
  Refresh();
}

void QelCharacterSelectScreen::Refresh() {
  const Slot& slot = Selected();
  const bool empty = SelectedSlotIsEmpty();
  Tell(empty ? "Empty Slot" : fmt::format("{}\nLv.{}\n{}", slot.name, slot.level, slot.job), kSmallestName);
  const std::pair<const char*, bool> buttons[] = {
      {"btn_create", empty}, {"btn_start", !empty}, {"btn_delete", !empty}, {"bt_delete", !empty}};
  for (const auto& [id, shown] : buttons) EachElement(*_group, id, [&](Node& button) { button.SetActive(shown); });
  LogInfo("[QelUI] Character slot {}: {} / {} / {}", _slotIndex, slot.name, slot.job, slot.level);
  if (auto* hall = QelChrSelectThroneRoom::Instance()) hall->FocusSlot(_slotIndex, false);
}

void QelCharacterSelectScreen::Tell(std::string_view text, float smallest) {
  if (!_info || text.empty()) return;
  _info->smallest = smallest;
  _info->Set(text);
}

void QelCharacterSelectScreen::StartOrCreate() {
  // The callback is read at the tap, so the account flow may set it after the buttons were wired.
  // Calling an empty std::function would throw, hence the test below.
  const auto& call = SelectedSlotIsEmpty() ? OnCreate : OnStart;
  if (!SelectedSlotIsEmpty()) LogInfo("[QelUI] Start with '{}'", SelectedCharacterName());
  if (call) call();
}

void QelCharacterSelectScreen::OpenSelectedHair() {
  const auto* c = SelectedNetworkCharacter();
  if (!c) return Tell("Select a character to change hair.");
  QelNetSession::Ensure().ConnectAgain();
  if (auto* prompts = QelSessionPrompts::Ensure())
    prompts->OpenHair(c->Name, c->Face, c->HairR, c->HairG, c->HairB, c->Hair, false);
}

// ---- A new name

void QelCharacterSelectScreen::PromptRename(const std::string& currentName) {
  // Kept for ConfirmRename, which sends the old name along with the new one.
  _renameFrom = currentName;
  // The window is built once, inside the group, and shown again later. Before the first Show there
  // is no group, and nothing opens.
  if (!_rename && _group) BuildRename();
  if (!_rename) return;
  _rename->SetIndex(-1);
  _rename->SetActive(true);
  _newName->Set("");
  Tell("This name must be changed before entering.");
}

void QelCharacterSelectScreen::BuildRename() {
  const Panel window = Panel(*_group, *this).AddBox("RenamePrompt", Centred(420, 160), look::kWindow);
  _rename = window.node();
  _newName = window.AddInput("Name", Centred(360, 44, {0, 19}), "New name");
  _newName->limit = kLongestName;
  window.AddButton("Ok", Centred(160, 40, {0, -45}), "Change", look::kMainButton, [this] { ConfirmRename(); });
}

void QelCharacterSelectScreen::ConfirmRename() {
  // Spaces at the ends don't count: " Al " is measured as "Al" and refused as too short.
  const std::string name = Trim(_newName->Value());
  if (Units(name) < kShortestName || Units(name) > kLongestName) return Tell("Name must be 3–20 characters.");
  auto* game = GameClient(Gate::Connected);
  if (!game) return Tell(QelText::ConnectionClosed());
  // One request at a time: a second tap while the server still owes an answer sends nothing.
  if (_renaming.Busy()) return;
  _renaming.Begin();
  game->SendSelectNameChange(_renameFrom, name);
  Tell("Sending name change…");
}

void QelCharacterSelectScreen::RenameFailed(const std::string& message) {
  // Ends the wait that ConfirmRename began, so that another name can be sent. The window stays
  // open for it.
  _renaming.Take();
  Tell(message);
}

void QelCharacterSelectScreen::HideRename() {
  _renaming.Take();
  if (_rename) _rename->SetActive(false);
}
