// QelSkillBookHud: the skill window. It shows the points of the four trees, spends and resets them, keeps profiles of
// them, and lists the class's skills, which are dragged from here to the hotkey bar.
//
//   if (auto* book = QelSkillBookHud::Instance()) book->Show();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/skills/class_skill_list.h"

class SkillIconSource;

class QelSkillBookHud : public CodeWindow, public Singleton<QelSkillBookHud> {
 public:
  using Base = CodeWindow;
  static constexpr int PageSize = 10;
  static constexpr float Width = 440, Height = 548;

  QelSkillBookHud();

  void Show() { Open(); }
  void Hide() { Close(); }  // a picked skill stays picked
  void Refresh();

 private:
  struct Tree {
    Ref<Text> name, points;
  };
  struct Row {
    Ref<Image> well;
    Ref<TexImage> icon;
    Ref<Text> name;
    Ref<SkillIconSource> source;
  };

  void Build(Panel window) override;
  void BuildPoints(const Panel& window);
  void BuildList(const Panel& window);
  Row BuildRow(const Panel& row);
  void BuildConfirm(const Panel& window);
  void BuildProfiles(const Panel& window);
  void Opened() override;
  void Closed() override;

  void SelectTab(int tab);
  void ChangePage(int step);
  void PaintTabs();
  void PaintPage();
  void ShowInfo(const QelSkillRow& skill);

  SkillTabs _skills;
  int _tab = 0, _page = 0;

  Ref<Text> _points, _pageLabel, _info;
  Ref<Node> _confirm, _profiles;
  std::array<Tree, 4> _trees;
  std::array<Ref<Node>, kSkillTabs> _tabs;
  std::array<Row, PageSize> _rows;
};
