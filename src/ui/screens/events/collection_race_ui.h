// CollectionRaceUI: a collection race in an older exported layout, whose rows are copies of two templates.
//
//   panel.Get<CollectionRaceUI>()->LoadCollectionRace({.name = "Toad Hunt", .units = {1101}, .targets = {20}});
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/timing.h"

namespace engine {
class Template;
}

// The parts of one row. Each reference may be empty, and Set then passes over it.
class CollectionRaceItemSlot : public Component {
 public:
  Ref<Image> itemIcon;
  Ref<Text> itemName, itemCount;

  void Set(std::shared_ptr<Sprite> icon, std::string_view name, std::string_view count);
  static void Fields(FieldList&);
};

class CollectionRaceUI : public Component {
 public:
  struct Race {
    std::string name;
    // Parallel lists: the same index in all three is one hunt. A unit of 0 is an unused slot; a
    // missing target or kill counts as 0.
    std::vector<int> units, targets, kills;
    // Parallel as well; an item of 0 is skipped.
    std::vector<int> rewardItems, rewardCounts;
    float remainTime = 0;
    int playerLimit = 0, playerCount = 0;
  };

  Ref<Text> Name, Limit, PartyMode, TimeEnd;
  Ref<Node> HuntSlotsParent, RewardSlotsParent;
  std::shared_ptr<Template> HuntSlotsGO, RewardSlotsGO;

  void LoadCollectionRace(Race race);
  void SyncCollectionRace(std::optional<std::vector<int>> kills, float remainTime, int playerCount);
  void ApplyKill(int protoId, int myKills);
  void SetExpanded(bool open);

  void Created();
  void Update();
  static void Fields(FieldList&);

 private:
  void Bind();
  void BindTexts();
  void RebuildRewards();
  void RebuildHunts();

  Race _race;
  Countdown _end;
  // No time left equals -1, so the first Update with a label writes it.
  int64_t _shownSeconds = -1;
  // The copies made so far, kept so that a rebuild can destroy exactly these and leave the
  // layout's own nodes alone.
  std::vector<Ref<Node>> _huntSpawned, _rewardSpawned;
  Ref<Node> _acilirMenu, _showButton, _hideButton;
};
