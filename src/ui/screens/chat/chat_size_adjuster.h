// QelChatSizeAdjuster: a handle by which the player resizes a panel of the chat.
//
//   QelChatSizeAdjuster::Bind(panel.Find("Adjuster"), panel.rect);
#pragma once
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

class QelChatSizeAdjuster : public PointerComponent {
 public:
  // Of the target's size, as shares of the canvas's reference size.
  static constexpr Vec2 kMinSize{0.2f, 0.2f}, kMaxSize{0.8f, 0.6f};
  Ref<UiRect> Target;
  Vec2 MinSize = kMinSize, MaxSize = kMaxSize;

  static void Bind(Ref<Node> handle, UiRect* target, Vec2 min = kMinSize, Vec2 max = kMaxSize);

  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);
  void Started();
  void Update();

 private:
  std::optional<Vec2> InParent(Vec2 screen) const;

  Vec2 _startLocal{0}, _startSize{0};
  bool _dragging = false;
  Vec2 _layoutSize{0}, _chosenSize{0};
  Vec2 _screen{0}, _chosenFor{0};  // their sizes
};
