// UIWindow: lets the player drag an exported layout by any part of it that doesn't take drops.
//
//   UIWindow::Pin(*stall);     // this one stays where it is
#pragma once
#include "engine/ui/pointer.h"
#include "ui/core/kit/rect_grab.h"

class UIWindow : public PointerComponent {
 public:
  enum CloseOption { DoNothing, DeactivateWindow, DestroyWindow };

  // Layouts carry these; nothing reads them.
  int onClose = DoNothing;
  bool PMWindow = false;

  static void Pin(Node& root);

  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  static void Fields(FieldList&);

 private:
  UiRect* ResolveTarget() const;

  Ref<UiRect> _target;
  RectGrab _grab;
};
