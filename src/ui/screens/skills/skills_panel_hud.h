// QelSkillsPanelHud: mounts the exported skills panel on a canvas of its own. Nothing in the game opens it.
//
//   if (QelSkillsPanelHud::Available()) QelSkillsPanelHud::Instance()->Show();
#pragma once
#include "kit/engine.h"
#include "kit/singleton.h"

class UISkills;

class QelSkillsPanelHud : public Component, public Singleton<QelSkillsPanelHud> {
 public:
  static bool Available();  // makes the host; false when the packs lack the layout

  bool IsOpen() const;
  void Toggle();
  void Show();
  void Hide();

  void Created();

 private:
  Ref<UISkills> _skills;
};
