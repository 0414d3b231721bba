// QelHudRoom: the HUD makes room for the windows that are open. A window needs only its mark:
//
//   _root->Need<WindowFrame>();
//
// The hotkeys move away from a window on the right, the chat from one on the left. While the hotkeys lie over the chat,
// only its tabs are left. What is covered all the same fades out, and so do all of these between two windows. So does
// every HudPart that a window or the hotkeys beside it would cover. While the player arranges the HUD, it is the
// windows that fade out.
#pragma once
#include "kit/singleton.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/window_places.h"

class QelHudRoom : public Component, public Singleton<QelHudRoom> {
 public:
  static constexpr int kLateOrder = QelSafeAreaDriver::kLateOrder + 2;  // when all have their places
  void LateUpdate();

 private:
  // What is open, and the screen that it lies on.
  struct Situation {
    std::vector<PixelBox> windows;
    std::vector<Ref<Node>> hidden;  // windows, and what they darken the rest with
    Vec2 screen{0};
    bool editing = false;
    bool operator==(const Situation&) const = default;
  };
  struct Fading {
    Ref<Node> part;
    bool visible = true;
  };

  static Situation Look();
  void GoHome();
  bool HasToMakeRoom() const { return !_now.windows.empty() && !_now.editing; }
  void MakeRoom();
  void ShowUncoveredParts();
  bool IsCovered(const PixelBox& part) const;
  static bool IsUnderHotkeys(const PixelBox& part);
  void Show(Ref<Node> part, bool visible);
  void StepFading();

  WindowPlaces _places;
  Situation _now;
  std::vector<Fading> _fading;
  PixelBox _hotkeysAside;  // the room that they take beside a window; empty while they are at home or hidden
};
