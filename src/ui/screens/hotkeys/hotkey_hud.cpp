// The bar's binding, and how its cells follow the character and the server.
#include "ui/screens/hotkeys/hotkey_hud.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/pointer.h"
#include "kit/guarded.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/in_flight.h"
#include "net/records/ingress_state.h"
#include "net/session/net_session.h"
#include "skills/skill_use.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_hud_factory.h"
#include "ui/screens/hotkeys/combat_controls.h"
#include "ui/screens/hotkeys/controls_editor.h"
#include "ui/screens/hotkeys/hotkey_slot_view.h"
#include "ui/screens/hotkeys/plain_hotkey_bar.h"
#include "ui/screens/hotkeys/skill_coach.h"

namespace {

constexpr double kSaveDebounceSec = 2;

std::string CurrentCharName() {
  const std::string& name = QelPlayerState::Current().Name;
  return name.empty() ? "default" : name;
}

// The names are tried in this order, so SkillBars wins over Controls. A node that is found without
// a rect is passed over, and a panel with neither serves as the cluster itself.
UiRect* FindCluster(Node& panel) {
  for (std::string_view name : {"SkillBars", "Controls"})
    if (auto found = panel.Find(name, Case::Ignore); found && found->rect) return found->rect;
  return panel.rect;
}

Ref<Text> FindPageLabel(Ref<Node> selector, std::string_view name) {
  if (!selector) return nullptr;
  if (auto label = QelSafeArea::Find(*selector, name); label && label->Get<Text>()) return label->Get<Text>();
  return selector->Below<Text>();
}

}  // namespace

// Can be called again at any time: it does nothing while both the root and the cluster are there.
// A root that has lost its cluster is destroyed first, so that two bars never stand side by side.
void QelHotkeyHud::Bind(Node& canvas) {
  if (_root && _cluster) return;
  if (_root) Destroy(*_root);
  if (auto panel = QelQelmExportControls::Ensure(canvas))
    BindControls(*panel);
  else
    BindPlainBar(canvas);
  QelPlayerState::Current().Changed.Set(*this, &QelHotkeyHud::OnStateChanged);
  ReloadForCharacter();
  // Comes after ReloadForCharacter, which sets the name that is passed here. The plain bar gets no
  // coach.
  if (_controls) QelSkillCoach::TryBegin(canvas, *_root, _boundCharName);
}

void QelHotkeyHud::BindControls(Node& panel) {
  _root = panel;
  _cluster = FindCluster(panel);
  _clusterHome = _cluster->Pos();
  _attack = panel.Find("R", Case::Ignore);
  _areaCancel = panel.Find("AreaSkillIptal", Case::Ignore);
  _pageLabel = FindPageLabel(panel.Find("PAGE", Case::Ignore), "Text (Legacy)");
  _controls = panel.Need<CombatControls>();
  _editor = panel.Need<ControlsEditor>();
  Guarded("[Controls] Wire failed", [this] {
    _editor->Wire(*_controls);
    _controls->Wire(*this);
  });
}

void QelHotkeyHud::BindPlainBar(Node& canvas) {
  _plainBar = PlainHotkeyBar::Mount(canvas, *this);
  _root = _plainBar->node();
  _cluster = _plainBar->Cluster();
  _clusterHome = QelMobileHudFactory::kClusterHome;
  _attack = QelSafeArea::Find(_cluster->node(), "Attack");
  _pageLabel = FindPageLabel(QelSafeArea::Find(_cluster->node(), "Page"), "Label");
}

void QelHotkeyHud::Update() {
  if (!_root) return;
  for (auto& view : _views)
    if (view) view->Tick();
  if (_saveAt && Clock::Real() >= *_saveAt) FlushDirty("edit");
  // _sentAt is infinite until ExportProfile sets it, and again after a new change or a lost
  // connection. The test fails for as long, so changes that the server may not have are kept.
  if (LastAnsweredPing > _sentAt) _unsaved.clear();
  if (_areaCancel) _areaCancel->SetActive(QelSkillUse::Instance() && QelSkillUse::Instance()->IsAimingRegion());
  // Digits typed into a text field would fire slots otherwise.
  if (!ui::Typing()) ReadKeys();
}

// A change still waiting for its deadline goes out now, as no Update will come to send it.
void QelHotkeyHud::Destroyed() { FlushDirty("destroy"); }

// ---- The character

bool QelHotkeyHud::IsBoundToCurrentCharacter() const { return EqualFold(_boundCharName, CurrentCharName()); }

void QelHotkeyHud::ReloadForCharacter() {
  if (!_root) return;
  _saveAt.reset();
  // Must stand before the new name is stored, since the check compares the old name with the
  // current one. Changes of another character would otherwise be laid over this one's profile.
  if (!IsBoundToCurrentCharacter()) _unsaved.clear();
  _boundCharName = CurrentCharName();
  _cells.LoadPrefs(_boundCharName);
  FollowEvent();
  MigrateSkillSlotsForClass();
  ApplyStickScale();
  if (_plainBar) {
    ApplyControlSizes();
    _plainBar->PlaceForCharacter();
  }
  RefreshIcons();
  TryPullServerProfile();
}

// A changed name means another character and a full reload. For the same one the cells in memory
// stay, and just what depends on the event and the class is looked at again.
void QelHotkeyHud::OnStateChanged() {
  if (!IsBoundToCurrentCharacter()) return ReloadForCharacter();
  FollowEvent();
  MigrateSkillSlotsForClass();
  RefreshIcons();
}

// The event's hotkeys begin as the player's own, which hold his potions.
void QelHotkeyHud::FollowEvent() {
  if (!QelIngressState::Current().MadClassGearLocked)
    _eventCells.reset();
  else if (!_eventCells)
    _eventCells = _cells;
}

// Until its record has come, a character that has just been chosen may still have the class of the one before.
void QelHotkeyHud::MigrateSkillSlotsForClass() {
  const QelPlayerState& player = QelPlayerState::Current();
  // During the event the class is a lent one, and migrating for it would rewrite the player's own
  // cells.
  if (QelIngressState::Current().MadClassGearLocked || !player.HasMyInfo || player.ClassId == 0) return;
  // Stores only when something was migrated. OnStateChanged comes through here again and again,
  // and storing each time would keep pushing the save's deadline away.
  if (IsBoundToCurrentCharacter() && _cells.MigrateForClass(player.ClassId)) Store();
}

// ---- The server

void QelHotkeyHud::TryPullServerProfile() {
  const auto* session = QelNetSession::Instance();
  if (session && session->Game()) ApplyServerProfile(session->Game()->HotkeyProfiles);
}

// A profile that comes too early is not lost: ReloadForCharacter asks the store again once the bar
// is bound to the character.
void QelHotkeyHud::ApplyServerProfile(const QelHotkeyProfileStore& store) {
  if (!store.HasLoaded()) return;
  if (!_root || !IsBoundToCurrentCharacter())
    return LogInfo("[Hotkey] server profile deferred (bound='{}' current='{}' root={})", _boundCharName,
                   CurrentCharName(), _root ? "True" : "False");
  if (_cells.TakeProfile(store)) {
    // After a lost line it comes late, and without the last changes.
    for (const auto& [place, cell] : _unsaved) _cells.At(place.first, place.second) = cell;
    // The profile lacked these changes, so the server has to be sent the merged bar.
    if (!_unsaved.empty()) MarkDirty();
    _cells.SavePrefs(CurrentCharName());
    MigrateSkillSlotsForClass();
  } else {
    LogInfo("[Hotkey] no server hotkey record; keeping local bar and scheduling save");
    MarkDirty();
  }
  RefreshIcons();
}

// The layout may be gone already when the last save asks for this; only a bar that was mounted is bound to a name.
std::optional<std::vector<uint32_t>> QelHotkeyHud::ExportProfile() {
  if (!IsBoundToCurrentCharacter()) return std::nullopt;
  _sentAt = Clock::Real();
  return _cells.ExportProfile();
}

void QelHotkeyHud::Store() {
  _cells.SavePrefs(CurrentCharName());
  MarkDirty();
}

// Each change moves the deadline, so a run of edits is sent once: changes at 10 s and 11.5 s go
// out at 13.5 s.
void QelHotkeyHud::MarkDirty() { _saveAt = Clock::Real() + kSaveDebounceSec; }

void QelHotkeyHud::FlushDirty(std::string_view reason) {
  // Takes the deadline away while testing it, so one change isn't sent twice and a flush with
  // nothing waiting does nothing.
  if (!std::exchange(_saveAt, std::nullopt)) return;
  if (auto* session = QelNetSession::Instance()) session->SaveHotkeysToServer(reason);
}
