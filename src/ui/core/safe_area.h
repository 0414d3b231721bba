// Keeps the interface off the notch and the round corners. Below each canvas stands one node "SafeArea" as large as the
// part of the screen that can be seen; all else is moved into it. Full-screen backgrounds still reach the screen's
// edges.
//
//   if (auto shop = QelSafeArea::Find(hudCanvas, "NpcTrading/Close")) ...     // wherever it has been moved
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Node;
class UiRect;
}  // namespace engine

// Marks a child of the safe area that covers the whole screen.
class QelSafeAreaBleed : public Component {};

namespace QelSafeArea {

inline constexpr std::string_view kNode = "SafeArea";

void Refresh(Node& gameUi);     // fits every canvas again, after a change of the screen or of the setting
void AdoptNew(Node& gameUi);    // takes in what was added to the canvases of the game's interface
void RefreshLoose(bool apply);  // the same for canvases anywhere else; `apply`: fits them again, too
void Apply(UiRect& safeArea);   // to the visible part of its parent, which covers the screen

Ref<Node> Find(const Node&, std::string_view path);  // "A/B": a child by its path, in the safe area or beside it
UiRect& Bounds(UiRect& canvas);                      // the part of it that can be seen
void PlaceAtScreenCenter(UiRect&);                   // keeps its size

}  // namespace QelSafeArea

// Follows the screen, the setting and new canvases. It sits on the root of the game's interface.
class QelSafeAreaDriver : public Component {
 public:
  static constexpr int kLateOrder = 10000;
  void LateUpdate();

 private:
  Vec2 _screen{-1};
  Rect _safe;
  bool _notchSafe = false;
  int _frames = 0;
};
