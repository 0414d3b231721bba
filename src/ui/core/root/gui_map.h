// GUIMap: the zone seen from above, with a marker for the player and a label for each NPC and monster in view. A tap on
// a label selects its unit and shows its details. The map window's template carries it and sets its references, each
// of which may be missing.
//
//   map.AddHeatmapToMap(victim.WorldPos());
#pragma once
#include "engine/assets/template.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"
#include "kit/timing.h"
#include "net/records/game_scope.h"

class GUIMap;
class QelNpcUnit;

class MapLabelGO : public Component {
 public:
  Vec3 NavigationPosition{0};
  Ref<GUIMap> map;
  std::string BoundName;
  Ref<QelNpcUnit> BoundUnit;

  void WhenPressed();
  static void Fields(FieldList&);
};

// A mark that fades away.
class HeathmapForPvP : public Component {
 public:
  float life = 0;  // seconds; none: it stays
  Ref<Image> image;

  void Enabled();
  void Update();
  static void Fields(FieldList&);

 private:
  double _born = 0;
};

class GUIMap : public Component {
 public:
  Ref<Image> PlayerIndicator, Map;
  Ref<Slider> MapScale;
  Ref<Toggle> ShowMonstersToggle;
  Ref<Node> HeatMapTransform, RootObject;
  std::shared_ptr<Template> HeatMapLabel, MobNamePrefab;
  Ref<InputField> MonsterName;
  Ref<Text> SelectedPosition, SelectedMonsterLevel, SelectedMonsterAp, SelectedMonsterHP, SelectedMonsterEXP;
  Ref<Button> GoToSelectedMonster;

  // A zone's width and length, from the texts of its two files.
  static Vec2 ReadWorldSize(std::string_view summary, std::string_view collision);
  Vec2 GetMapPosition(Vec3 world) const;

  void SelectFromLabel(const MapLabelGO&);
  void AddLabelToMap(std::string_view text, Vec3 world);
  void AddHeatmapToMap(Vec3 world);
  void ShowMonstersVoid();
  void RefreshMonsterMarkers();
  void ForgetSelection();
  void ApplySelectionUi();
  void GoToSelectedMonsterVoid();

  void Enabled();
  void Disabled() { ClearLabels(); }
  void Update();
  static void Fields(FieldList&);

 private:
  void Wire();
  void RefreshZone();
  void RestoreQelmMapVisual();
  void ApplyScale();
  void UpdatePlayerMarker();
  void ShowLabel(QelNpcUnit&, const std::string& name);
  Node& MakeLabel(std::string_view name);
  void ClearLabels();
  void ChooseOnlyName();
  void Choose(const MapLabelGO&);
  void ForgetZone();
  void SetDetailVisible(bool visible);

  bool _wired = false, _monstersShown = true;
  Vec2 _worldSize{512}, _baseMapScale{1};
  std::string _loadedMapId;
  std::map<int16_t, Ref<MapLabelGO>> _labels;
  std::vector<int16_t> _seen;  // kept for its memory
  Every _refresh{0.35};
  Ref<QelNpcUnit> _selected;
  std::string _selectedName;
  EndsWith _zone{GameScope::Zone, [this] { ForgetZone(); }};
};
