// QelHudRoom: the HUD makes room for the windows that are open. A window and a part of the HUD need only their marks:
//
//   _root->Need<WindowFrame>();
//   _bar->Need<HudPart>();
//
// The hotkeys move away from a window on the right, the chat from one on the left. Where something lies over the chat,
// only its field is left. A part fades out while a window, or the hotkeys beside one, would hide something of it.
// Questions, invitations and the box to revive change nothing. While the player arranges the HUD, it is the windows
// that fade out.
#pragma once
#include "kit/singleton.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/window_places.h"

class QelHudRoom : public Component, public Singleton<QelHudRoom> {
 public:
  static constexpr int kLateOrder = QelSafeAreaDriver::kLateOrder + 2;  // when all have their places
  void LateUpdate();
  const std::vector<PixelBox>& Windows() const { return _windows; }  // that are seen and take room

 private:
  struct Fading {
    Ref<Node> part;
    bool visible = true;
  };

  std::vector<PixelBox> ShowWindows();
  void MoveAside();
  void ShowFreeParts();
  void Show(Ref<Node> part, bool visible);
  void StepFading();

  WindowPlaces _places;
  std::vector<PixelBox> _windows;
  Vec2 _screen{0};
  bool _hasMoved = false;  // the hotkeys or the chat, which may lie over each other and over other parts then
  std::vector<Fading> _fading;
};
