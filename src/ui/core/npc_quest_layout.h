// What the layout of an NPC's quest tells its screen about its parts.
//
//   auto layout = window.Below<UINpcQuest>();
//   Copy(layout->ItemSlot->node(), layout->rewardArea.get()).Get<QuestCollectItemSlot>()->Bind(icon, "Coins", "500");
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

// A row: something to collect, or a reward.
class QuestCollectItemSlot : public Component {
 public:
  Ref<Image> ItemIcon;
  Ref<Text> ItemName, ItemAmont;
  bool isRewardItem = false, Selectable = false;
  int itemIndex = 0, itemID = 0;

  void Bind(std::shared_ptr<Sprite> icon, std::string_view name, std::string_view amount);
  void SelectMe() {}  // layouts still call it
  static void Fields(FieldList&);
};

class UINpcQuest : public Component {
 public:
  Ref<Node> collectArea, rewardArea;
  Ref<QuestCollectItemSlot> ItemSlot;  // to be copied
  Ref<Button> giveUpButton, goToMissionButton, CompleteQuestButton;
  Ref<Text> questDesc, giveUpButtonText;
  std::shared_ptr<Sprite> Vuvi, Exp, Monster, TalkToNpc;

  void ClosePanel() { node().SetActive(false); }
  static void Fields(FieldList&);
};
