// QelSkillTreeScreen: the skill window of the mobile-preview skin, a group of the HUD's layout with six skills a page.
// Hiding it, which the game does with any skin, also ends a skill pick and puts the combat controls back.
//
//   if (auto* tree = QelSkillTreeScreen::Instance()) tree->Hide();
#pragma once
#include "kit/singleton.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/screens/skills/class_skill_list.h"

class QelSkillTreeScreen : public Component, public Singleton<QelSkillTreeScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& index);
  void AdoptFlatRoot(Node& canvas);
  bool HasMobile() const;

  void Show();
  void Hide();
  bool IsVisible() const;
  void Refresh();  // at each change of the player; keeps tab and page, and does nothing while it is hidden

 private:
  Node* ActiveRoot() const;
  void WireRoot(Node& root);
  void MakeRoom(bool open);
  void Select(int tab, int page);
  void PaintSlot(Node& root, int slot, const ListedSkill& listed);

  Ref<Node> _kaRoot, _elRoot, _mobile;
  SkillTabs _skills;
  int _tab = 0, _page = 0;
};
