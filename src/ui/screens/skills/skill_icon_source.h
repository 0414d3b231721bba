// SkillIconSource: an icon in a skill window, from which the skill is carried to the hotkey bar or the automatic hunt.
// A drag drops it on a slot; after a tap it waits for the next slot that is tapped.
//
//   auto& source = icon.node().Add<SkillIconSource>();
//   source.onClick = [this](const QelSkillRow& skill) { ShowInfo(skill); };
//   source.Hold(listed.skill, listed.usable);
#pragma once
#include "engine/ui/pointer.h"
#include "kit/engine.h"

struct QelSkillRow;
namespace engine {
class Texture;
}

class SkillIconSource : public PointerComponent {
 public:
  // The skill's own picture, or the riddle that stands for one that can't be used yet.
  static std::shared_ptr<Texture> IconOf(const QelSkillRow& skill, bool usable);

  void Hold(const QelSkillRow* skill, bool usable);  // only a usable one can be picked

  bool eager = true;  // a drag begins with the first movement, and its beginning and end count as press and release
  std::function<void(const QelSkillRow&)> onClick;
  std::function<void(const QelSkillRow*)> onHover;  // none: the pointer has left it, or has picked it

  void OnPointerEnter(PointerEvent&);
  void OnPointerExit(PointerEvent&);
  void OnPointerDown(PointerEvent&);
  void OnPointerUp(PointerEvent&);
  void OnPointerClick(PointerEvent&);
  void OnInitializePotentialDrag(PointerEvent&);
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);
  void Disabled();

 private:
  const QelSkillRow* _skill = nullptr;
  bool _usable = false;
  bool _carrying = false;
};
