// PanelDodge: the combat controls glide to the left of a window that opens on the right, and back when it closes. Only
// the right edge of their panel moves, and takes along what is anchored there.
//
//   dodge.Shift(620);
//   dodge.Shift(0);      // home
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"
#include "ui/core/safe_area.h"

class PanelDodge : public Component {
 public:
  using Needs = UiRect;
  static constexpr int kLateOrder = QelSafeAreaDriver::kLateOrder + 1;  // which stretches a full-screen panel anew

  static PanelDodge& Of(Node& barRoot);  // on the panel: the root, or a child or parent that is called so

  void Shift(float distance);
  float Shifted() const;                           // how far it is just now
  float Ahead() const { return _to - Shifted(); }  // how far it still has to go
  void Suspend(bool editing);                      // while the controls are arranged the panel stays at home
  void AtHome(const std::function<void()>& act);   // calls it with the panel there, and puts that back

  void LateUpdate();

 private:
  struct Offsets {
    Vec2 min, max;
  };
  Offsets Current() const { return {node().rect->OffsetMin(), node().rect->OffsetMax()}; }

  std::optional<Offsets> _home;
  bool _suspended = false;
  float _from = 0, _to = 0;
  float _progress = 1;  // from one to the other
};
