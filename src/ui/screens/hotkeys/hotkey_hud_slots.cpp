// Showing, firing and filling the slots of the hotkey bar.
#include "boot/settings.h"
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "items/service/item_service.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "skills/skill_use.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/hotkeys/combat_controls.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hotkey_slot_view.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/hotkeys/plain_hotkey_bar.h"
#include "ui/screens/skills/skill_drag.h"

namespace {

// UseSlot compares the clock with a deadline this far ahead, which Write sets when it puts
// something into a slot.
constexpr double kIgnoreUseSec = 0.3;  // the tap that has filled a slot must not fire it too

bool IsOnlyForCommander(const QelSkillRow& skill) {
  return QelSkillClassGate::IsCommanderSkill(skill) && !QelSkillClassGate::IsWarCommander(QelPlayerState::Current());
}

// Skills rest only when the server has the genie running and the game's settings ask for it.
// Without a loaded database they don't rest.
bool SkillsRestDuringAutoHunt() {
  if (!QelGameClient::ServerGenieActive) return false;
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  return db && db->m_pGameSettings && db->m_pGameSettings->bDisableHotKeyGenieIsRunning;
}

// A slot knows the item's id and not its place in the bag, so the first stack with that id is
// used. When none is left, nothing happens.
void UseItemId(uint32_t itemId) {
  const auto& bag = QelPlayerState::Current().Inventory;
  if (const auto stack = std::ranges::find(bag, itemId, &QelItemData::ItemId); stack != bag.end())
    QelItemService::TryUseBag(int(stack - bag.begin()));
}

void Cast(const QelSkillRow* skill) {
  if (auto* caster = QelSkillUse::Instance(); caster && skill) caster->Use(*skill);
}

// Counts on the function keys, the digits and the keypad digits each having consecutive codes:
// position 2 is F3, 3 or keypad 3. Position 9 has no digit left and takes F10, the colon or the
// keypad's period.
bool SlotKeyPressed(int position) {
  const auto pressed = [position](Key first) { return Input::Pressed(Key(int(first) + position)); };
  constexpr int kLastDigit = 8;
  if (position <= kLastDigit) return pressed(Key::F1) || pressed(Key::D1) || pressed(Key::Keypad1);
  return pressed(Key::F1) || Input::Pressed(Key::Colon) || Input::Pressed(Key::KeypadPeriod);
}

}  // namespace

// ---- Showing

int QelHotkeyHud::PageCount() const { return _controls ? CombatControls::kPages : QelHotkeyLayout::Pages; }

HotkeyCell QelHotkeyHud::CellAt(int position) const {
  // While event cells exist they hide the player's own, for showing and firing alike.
  const HotkeyCells& shown = _eventCells ? *_eventCells : _cells;
  return Has(position) ? shown.At(_page, position) : HotkeyCell();
}

void QelHotkeyHud::RefreshIcons() {
  // The views must be renewed before the loop: VisibleSlots and CellAt go by their number, and a
  // page may bring other views than the last one.
  if (_controls) _views = _controls->ShowPage(_page);
  if (_plainBar) _views = _plainBar->VisibleSlots();
  if (_pageLabel) _pageLabel->Set(std::to_string(_page + 1));
  for (int position = 0; position < VisibleSlots(); ++position)
    if (auto& view = _views[size_t(position)]) view->Show(CellAt(position));
}

void QelHotkeyHud::TurnPage(int step) {
  // The page count is added so that a step back from page 0 doesn't leave a negative remainder:
  // with 4 pages, (0 - 1 + 4) % 4 is 3.
  _page = (_page + step + PageCount()) % PageCount();
  RefreshIcons();
}

// ---- Firing

void QelHotkeyHud::ReadKeys() {
  for (int position = 0; position < VisibleSlots(); ++position)
    if (SlotKeyPressed(position)) UseSlot(position);
  if (Input::Pressed(Key::Equals) || Input::Pressed(Key::Plus))
    PageNext();
  else if (Input::Pressed(Key::Minus))
    PagePrev();
}

void QelHotkeyHud::IgnoreUseBriefly() { _ignoreUseUntil = Clock::Real() + kIgnoreUseSec; }

void QelHotkeyHud::UseSlot(int position) {
  if (!Has(position) || QelHudLayout::Editing || Clock::Real() < _ignoreUseUntil) return;
  // A pick turns the tap into an assignment. The pick ends even when the slot refuses the skill.
  if (const QelSkillRow* picked = QelSkillDrag::Current()) {
    Assign(position, *picked);
    return QelSkillDrag::End();
  }
  const HotkeyCell cell = CellAt(position);
  if (cell.IsItem()) UseItemId(cell.id);
  if (cell.IsSkill()) UseSkill(position);
}

void QelHotkeyHud::UseSkill(int position) {
  if (SkillsRestDuringAutoHunt() || !QelSkillClassGate::AllowedOnBar(CellAt(position).id)) return;
  const QelSkillRow* skill = PeekSkill(position);
  if (skill && IsOnlyForCommander(*skill)) return;
  Cast(skill);
  if (QelSettings::ComboHelper2) TryComboNext(position);
}

// Goes round the page from the next slot and casts the first skill that PeekSkill gives, passing
// over items and empty slots. With 8 slots and position 6 it tries 7, then 0 to 5; the slot itself
// is never tried again.
void QelHotkeyHud::TryComboNext(int position) {
  for (int step = 1; step < VisibleSlots(); ++step)
    if (const QelSkillRow* next = PeekSkill((position + step) % VisibleSlots())) return Cast(next);
}

// Null for an item, an empty slot, a skill the class gate refuses and an id the database doesn't
// know.
const QelSkillRow* QelHotkeyHud::PeekSkill(int position) const {
  const HotkeyCell cell = CellAt(position);
  return cell.IsSkill() && QelSkillClassGate::AllowedOnBar(cell.id) ? QelSkillDatabase::Find(cell.id) : nullptr;
}

// ---- Filling

void QelHotkeyHud::Write(int position, const HotkeyCell& cell) {
  // Changes made during the event stay in its own cells. They reach neither the prefs nor the
  // server, and are gone when the event ends.
  if (_eventCells) {
    _eventCells->At(_page, position) = cell;
  } else {
    _cells.At(_page, position) = _unsaved[{_page, position}] = cell;
    // A save that went out earlier lacks this change. Without the reset, the answer to a later
    // ping would clear it from _unsaved too soon.
    _sentAt = INFINITY;
    Store();
  }
  RefreshIcons();
  // Clearing a slot needs no pause, as an empty one fires nothing.
  if (cell.InUse()) IgnoreUseBriefly();
}

// What is stored is the row that fits the player's class, if there is one, so the slot may hold
// another id than the skill that was dropped. The commander check looks at that row too.
bool QelHotkeyHud::Assign(int position, const QelSkillRow& skill) {
  const QelSkillRow* ofOwnClass = QelSkillClassGate::ResolveForLocalPlayer(skill);
  const QelSkillRow& stored = ofOwnClass ? *ofOwnClass : skill;
  if (!Has(position) || IsOnlyForCommander(stored)) return false;
  Write(position, HotkeyCell::OfSkill(stored.dwID));
  return true;
}

bool QelHotkeyHud::TryAssignItem(int position, const QelItemData& item) {
  if (!Has(position) || item.IsEmpty()) return false;
  const QelItemResolved resolved = QelItemDatabase::Resolve(item.ItemId);
  if (!QelItemSlotMap::CanHotkeyUse(resolved)) {
    LogInfo("[Hotkey] Armor/weapon cannot go on the skill bar");
    return false;
  }
  Write(position, HotkeyCell::OfItem(item.ItemId, QelItemService::ResolveHotkeySkillId(resolved)));
  return true;
}

void QelHotkeyHud::ClearSlot(int position) {
  if (Has(position)) Write(position, {});
}

// The bar gives way to windows, but a small screen may leave it behind one. That keeps what is dropped on it; the rest
// of the HUD doesn't.
int QelHotkeyHud::SlotAt(Vec2 screen) const {
  const auto hits = ui::HitAll(screen);
  if (hits.empty() || !_root || !hudCanvas) return -1;
  // The topmost hit decides: it must belong to the bar or at least lie on the HUD's canvas.
  // Anything on another canvas is a window, and the drop is left to it.
  if (!hits.front()->IsWithin(*_root) && hits.front()->Above<Canvas>() != hudCanvas->Above<Canvas>()) return -1;
  const auto found = std::ranges::find_if(_views, [&](const auto& view) { return view && view->Contains(screen); });
  return found == _views.end() ? -1 : int(found - _views.begin());
}

bool QelHotkeyHud::TryDropAt(Vec2 screen) {
  const int position = SlotAt(screen);
  if (!QelSkillDrag::HasPick() || position < 0) return false;
  // The result of Assign is left aside: a refused skill still counts as dropped on the bar.
  Assign(position, *QelSkillDrag::Current());
  return true;
}

// Off the bar SlotAt gives -1, which TryAssignItem refuses like any position that isn't there.
bool QelHotkeyHud::TryDropItemAt(Vec2 screen, const QelItemData& item) { return TryAssignItem(SlotAt(screen), item); }
