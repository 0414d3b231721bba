// The components of the exported skills panel. Its layout sets their fields and calls their operations by name.
//
//   layout.Get<UISkills>()->Show();
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"
#include "ui/screens/skills/class_skill_list.h"

class UISkills;

// Says whether the skill of its slot may be carried away.
class UIDragAndDropable : public Component {
 public:
  bool dragable = true;
  static void Fields(FieldList&);
};

class UISkillSlot : public Component {
 public:
  Ref<Image> image;
  Ref<Button> button;
  Ref<Text> descriptionText;
  Ref<Node> SkillLocked;
  Ref<UIDragAndDropable> dragAndDropable;

  void Setup(UISkills& panel);
  void SetSkill(const ListedSkill& listed, const std::shared_ptr<Sprite>& locked);  // or none
  static void Fields(FieldList&);

 private:
  const QelSkillRow* _skill = nullptr;
};

// A button that gives a point at once, and more while it is held.
class GiveStatsDuringTouch : public PointerComponent {
 public:
  bool isSkill = false;
  int attributeType = 0;  // the tree
  Ref<UISkills> owner;

  void OnPointerDown(PointerEvent&);
  void OnPointerUp(PointerEvent&);
  void LateUpdate();
  void Disabled();
  static void Fields(FieldList&);

 private:
  void Give();
  std::optional<double> _touchedAt;
  double _untilRepeat = 0;
};

// Keeps its element inside the parent, when it fits there.
class UIKeepInScreen : public Component {
 public:
  void Update();
};

// Layouts name these two and call them, to no effect.
class SkillsTemplates : public Component {
 public:
  void Ignore(int) {}
  static void Fields(FieldList&);
};

class TranslateMyText : public Component {
 public:
  std::string key;
  void Translate() {}
  static void Fields(FieldList&);
};

class UISkills : public Component {
 public:
  static constexpr int SlotsPerPage = 6;

  Ref<Node> panel, newPointsAva, skillUnlock, masterGO;
  std::vector<Ref<UISkillSlot>> skillbars;
  std::shared_ptr<Sprite> ogrenilmedi;  // stands for a skill that can't be used yet
  Ref<Text> skillExperienceText, tooltipText;
  std::vector<Ref<Text>> TreeNames, TreeNamesPanel, TreeNamesButons, StatPoints;

  void Show();
  void Hide();
  void TogglePanel();
  bool IsVisible() const;
  void GivePoint(int tree);
  void OnSlotSelected(const QelSkillRow& skill);

  // For the layout's controls.
  void ShowPanel(int tab);
  void SelectTree(int tab);
  void ChangeSayfa(bool forward);
  void SkillReset();
  void ShowMasterReqs();
  void ShowUnlockSkill(int) {}
  void UnlockItem() {}

  void Created();
  static void Fields(FieldList&);

 private:
  void WireOnce();
  void WireSlots();
  void WireTabs();
  void WireButtons();
  void WirePointRow(std::string_view name);
  void ToggleGivePoints();
  void Rebuild();
  void RefreshSlots();

  SkillTabs _skills;
  std::array<Ref<Toggle>, kSkillTabs> _tabs;
  std::array<Ref<UISkillSlot>, SlotsPerPage> _orderedSlots;
  Ref<Node> _resetConfirm;
  Ref<Text> _pointValue;
  bool _wired = false;
  int _page = 0, _tab = 0;
};
