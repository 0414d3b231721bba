// ControlsLayout: where the player has put each of the combat controls, and how large. All characters of the device
// share it. A control is whatever has a move handle as its child.
//
//   layout.RememberDefaults(panel);     // before anything saved is applied
//   layout.PutBack(panel);
//   ControlsLayout::LoadAll(panel);
//   ControlsLayout::SavePlace(control);  // the player has moved it
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

class ControlsLayout {
 public:
  static constexpr float kMinScale = 0.5f, kMaxScale = 2;

  static bool IsMoveHandle(const Node&);
  static std::vector<Node*> MoveHandles(Node& root);
  static std::string LayoutKey(const Node& control);

  static void SavePlace(const UiRect& control);
  static void SaveScale(const UiRect& control);
  static void Load(UiRect& control);  // what can't be right is left out, like a place outside the screen
  static void LoadAll(Node& root);

  void RememberDefault(const UiRect& control);  // only the first one counts
  void RememberDefaults(Node& root);
  void PutBack(Node& root) const;  // to the defaults
  void Forget() const;             // deletes what was saved

  // The position on a circle round the attack button, for a child of `space` with that anchor.
  static Vec2 FanAnchored(const UiRect& space, const UiRect* attack, float degrees, Vec2 anchor, float radiusFactor);
  static bool KeepInsideCanvas(UiRect& control);  // true when it had to be moved

 private:
  struct Placement {
    Vec2 pos, scale;
  };
  std::map<std::string, Placement> _defaults;
};
