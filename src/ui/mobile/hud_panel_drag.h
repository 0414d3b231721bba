// QelHudPanelDrag: a handle by which the player moves a window at any time. Registered windows keep clear of each
// other, and all stay inside their parents.
//
//   auto& drag = title.Need<QelHudPanelDrag>();
//   drag.Target = *window.rect;
//   drag.Released.Add(*this, &QelPartyHud::SavePlace);
//   QelHudPanelDrag::PlaceClear(*window.rect);
#pragma once
#include "engine/scene/event.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

class QelHudPanelDrag : public PointerComponent {
 public:
  static constexpr float Gap = 8;  // pixels between two windows

  Ref<UiRect> Target;  // none: the element that has the handle
  Event<> Released;    // after a drag that has moved it

  bool Moved() const { return _moved; }
  bool ConsumeClick() { return std::exchange(_moved, false); }  // whether the last gesture was a drag

  static void Register(UiRect& panel);
  static void Unregister(UiRect& panel);
  static void PlaceClear(UiRect& panel);  // registers it, and moves it to where it is in nobody's way
  static void Separate(UiRect& panel);
  static void ClampInside(UiRect& panel);

  void OnInitializePotentialDrag(PointerEvent&) { _moved = false; }
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);

 private:
  UiRect& Window() const;

  Vec2 _start{0};
  bool _moved = false;
};
