// QelHotkeyHud: the hotkey bar. It holds the character's skills and potions on pages of slots, fires them, and keeps
// them on the device and on the server. It runs on the combat controls, or on a plain bar when the packs lack those.
//
//   if (auto* bar = QelHotkeyHud::Instance(); bar && bar->TryDropItemAt(event.pos, item)) return;
//
// A position is that of a slot on the page that is shown, from 0. One that isn't there is ignored.
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/screens/hotkeys/hotkey_cells.h"

class CombatControls;
class ControlsEditor;
class HotkeySlotView;
class PlainHotkeyBar;
struct QelItemData;
struct QelSkillRow;
namespace engine {
class Text;
}

class QelHotkeyHud : public Component, public Singleton<QelHotkeyHud> {
 public:
  void Bind(Node& canvas);

  // ---- Using (hotkey_hud_slots.cpp)
  void UseSlot(int position);  // with a picked skill, it assigns that instead
  void IgnoreUseBriefly();
  void PageNext() { TurnPage(1); }
  void PagePrev() { TurnPage(-1); }
  int Page() const { return _page; }
  int PageCount() const;
  int VisibleSlots() const { return int(_views.size()); }
  HotkeyCell CellAt(int position) const;
  const QelSkillRow* PeekSkill(int position) const;  // none unless the bar allows it now
  void RefreshIcons();

  // ---- Assigning. False when the slot has refused it.
  bool Assign(int position, const QelSkillRow&);
  bool TryAssignItem(int position, const QelItemData&);
  void ClearSlot(int position);
  int SlotAt(Vec2 screen) const;  // -1 for none
  bool TryDropAt(Vec2 screen);    // the picked skill; true when a slot lies there. The caller ends the pick
  bool TryDropItemAt(Vec2 screen, const QelItemData&);

  // ---- Keeping (hotkey_hud.cpp)
  void ReloadForCharacter();
  void ApplyServerProfile(const QelHotkeyProfileStore&);
  std::optional<std::vector<uint32_t>> ExportProfile();  // none while the cells aren't the current character's

  // ---- Its place on the screen (hotkey_hud_layout.cpp)
  Node* Root() const { return _root.get(); }
  Ref<UiRect> SkillCluster() const;
  void SetAttackVisible(bool visible);
  void ApplyControlsScale();
  void BringToFront();

  // ---- Arranging the whole HUD
  void ToggleLayoutEdit();
  void FinishLayout();  // also ends the editing of the combat controls
  void ResetLayout();
  void ApplyControlSizes();
  static void ApplyStickScale();

  void Update();
  void Destroyed();

 private:
  void BindControls(Node& panel);
  void BindPlainBar(Node& canvas);
  bool IsBoundToCurrentCharacter() const;
  void OnStateChanged();
  void FollowEvent();
  void MigrateSkillSlotsForClass();
  void TryPullServerProfile();
  void Store();
  void MarkDirty();
  void FlushDirty(std::string_view reason);

  bool Has(int position) const { return position >= 0 && position < VisibleSlots(); }
  void Write(int position, const HotkeyCell&);
  void TurnPage(int step);
  void UseSkill(int position);
  void TryComboNext(int position);
  void ReadKeys();

  void PersistWidgetLayout();

  HotkeyCells _cells;
  std::optional<HotkeyCells> _eventCells;  // shown instead while an event lends a class, and kept nowhere
  std::string _boundCharName;
  std::optional<double> _saveAt;  // while the server has yet to hear of a change
  // What the player has changed, by its place, until the server has answered a ping that was sent after the save.
  std::map<std::pair<int, int>, HotkeyCell> _unsaved;
  double _sentAt = INFINITY;
  double _ignoreUseUntil = 0;
  int _page = 0;

  Ref<Node> _root, _attack, _areaCancel;
  Ref<UiRect> _cluster;
  Vec2 _clusterHome{0};
  Ref<Text> _pageLabel;
  std::vector<Ref<HotkeySlotView>> _views;  // of the page that is shown
  Ref<CombatControls> _controls;            // these two, or the plain bar
  Ref<ControlsEditor> _editor;
  Ref<PlainHotkeyBar> _plainBar;
  EndsWith _connection{GameScope::Connection, [this] { _sentAt = INFINITY; }};  // it may have lost the save
  EndsWith _life{GameScope::Life, [this] { FinishLayout(); }};  // while the HUD is arranged no box can be seen
};
