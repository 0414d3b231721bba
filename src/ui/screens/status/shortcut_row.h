// ShortcutRow: the drawer of square buttons beside the state bar, by which the feature windows are opened. It sits on a
// state bar's group, makes the buttons that the layout lacks and lines all of them up behind a toggle.
//
//   group.Need<ShortcutRow>().Wire();
//   ShortcutRow::SetMailAlert(true);     // also before there is a row
#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

class ShortcutRow : public Component {
 public:
  void Wire();
  static void SetMailAlert(bool on);
  static void ArrangeAll();  // the zone decides about the rankings' button

  void Update();

 private:
  void TakeOut(std::string_view id);
  UiRect* Find(std::string_view id) const;
  UiRect* FindFirst(std::initializer_list<std::string_view> ids) const;
  void EnsureDailyCluster();
  void EnsureCmdListButton();
  void EnsureEventButton();
  void EnsureBesideQuest(std::string_view id, void (*open)());
  void EnsureRankButton();
  UiRect& EnsureToggle(UiRect& quest);

  void Arrange();
  void PlaceOpenRow(const UiRect& quest, Vec2 start);
  void PlaceDailyCluster(const UiRect& quest, Vec2 start);
  Vec2 Room() const;
  bool IsBesideCorner(float y) const;
  float RowEnd(float y) const;
  void ShowMailAlert() const;

  std::optional<Vec2> _origin;  // where the quest button was before the toggle took its place
  Vec2 _room{0};                // from the bar's upper left corner to the screen's upper right one
};
