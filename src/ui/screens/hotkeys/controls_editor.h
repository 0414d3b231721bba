// ControlsEditor: the EDIT button of the combat controls, and the mode that it opens, in which each control can be
// dragged and scaled, and slots are added and removed.
//
//   panel.Add<ControlsEditor>().Wire(controls);
#pragma once
#include "engine/platform/device.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"

class CombatControls;

class ControlsEditor : public Component {
 public:
  void Wire(CombatControls&);
  void SetEditMode(bool on);
  bool IsEditing() const { return _editMode; }
  void SelectEditTarget(UiRect& control);  // the slider scales it from now on
  void Update();
  void LateUpdate();

 private:
  void WireMenu();
  void EnsureEditButton();
  void SetMoveHandles();
  void LetMove(Node& handle, UiRect& control);
  void OnSelectedScale(float scale);
  void AddExtraSlot();
  void RemoveExtraSlot();
  void Reset();
  void Save();
  void Close() { SetEditMode(false); }

  Ref<CombatControls> _controls;
  Ref<Node> _editor, _menu;
  Ref<Slider> _slider;
  Ref<Image> _editFrame;
  Ref<UiRect> _selected;
  bool _editMode = false;
  Vec2 _screen = Device::ScreenSize();
  Vec2 _pushed{0};  // what the page selector has given way, so that EDIT can be seen
  int _order = 0;   // of the controls' canvas in play
};

// Chooses its parent for the slider when it is touched.
class ControlsMoveHandle : public PointerComponent {
 public:
  Ref<ControlsEditor> editor;
  void OnPointerDown(PointerEvent&);
};
