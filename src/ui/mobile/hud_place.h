// The parts of the HUD that the player can move while its layout is being edited (QelHudLayout::Editing).
//
//   QelHudPlace::Bind(*chat.rect, QelHudLayout::Chat);     // it goes to its saved place, and gets a handle
//   QelHudPlace::SetFinishVisible(QelHudLayout::Editing);  // when editing begins or ends
#pragma once
#include "engine/ui/pointer.h"
#include "ui/core/kit/rect_grab.h"

// The handle of one widget: an element that lies over it, or the widget itself.
class QelHudWidgetDrag : public PointerComponent {
 public:
  struct Follower {
    Ref<UiRect> rect;
    Vec2 home{0};
  };

  std::string WidgetId;
  Ref<UiRect> Target;               // none: the element that has the handle
  std::vector<Follower> Followers;  // they move as far as the widget does

  static void RefreshRaycasts();  // all handles show and take touches only while editing
  void ShiftFollowers(Vec2 delta);

  void Created();
  void Update();
  void OnInitializePotentialDrag(PointerEvent&);
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);

 private:
  bool Movable() const;
  void RefreshLook();
  Vec2 _room{0};
  RectGrab _grab;
};

namespace QelHudPlace {

// The place that a widget has when its id is first bound is its default for the whole run.
void Bind(UiRect& widget, std::string_view id);
void BindGroup(UiRect& widget, std::string_view id, std::span<const Ref<UiRect>> followers);
Node& EnsureHandle(UiRect& widget);
void RestoreDefaults();     // saves nothing
void ReloadForCharacter();  // the widgets outlive a change of character, whose layout is another

void SetFinishVisible(bool on);  // the bar that ends editing or resets the layout

// How far the panels at the top right have been moved together.
Vec2 TopRightOffset();
void SetTopRightOffset(Vec2 offset, bool save);
void EnsureTopRightPanel();

}  // namespace QelHudPlace
