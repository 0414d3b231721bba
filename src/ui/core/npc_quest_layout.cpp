/*
 * Fills a row of a quest and ties the names used in layouts to the fields and methods of the two
 * components.
 */
#include "ui/core/npc_quest_layout.h"

void QuestCollectItemSlot::Bind(std::shared_ptr<Sprite> icon, std::string_view name, std::string_view amount) {
  if (ItemIcon) {
    // Tested before the move, which leaves `icon` empty. Without a picture the image is switched
    // off.
    ItemIcon->SetEnabled(bool(icon));
    ItemIcon->sprite = std::move(icon);
  }
  if (ItemName) ItemName->Set(name);
  if (ItemAmont) ItemAmont->Set(amount);
}

void QuestCollectItemSlot::Fields(FieldList& f) {
  using Slot = QuestCollectItemSlot;
  // The strings are the names that layouts use, so they must keep their spelling, "ItemAmont"
  // included, even if a member is renamed.
  f("ItemIcon", &Slot::ItemIcon)("ItemName", &Slot::ItemName)("ItemAmont", &Slot::ItemAmont);
  f("isRewardItem", &Slot::isRewardItem)("Selectable", &Slot::Selectable);
  f("itemIndex", &Slot::itemIndex)("itemID", &Slot::itemID);
  f.Call<&Slot::SelectMe>("SelectMe");
}

void UINpcQuest::Fields(FieldList& f) {
  f("collectArea", &UINpcQuest::collectArea)("rewardArea", &UINpcQuest::rewardArea)("ItemSlot", &UINpcQuest::ItemSlot);
  f("giveUpButton", &UINpcQuest::giveUpButton)("goToMissionButton", &UINpcQuest::goToMissionButton);
  f("CompleteQuestButton", &UINpcQuest::CompleteQuestButton);
  f("questDesc", &UINpcQuest::questDesc)("giveUpButtonText", &UINpcQuest::giveUpButtonText);
  f("Vuvi", &UINpcQuest::Vuvi)("Exp", &UINpcQuest::Exp);
  f("Monster", &UINpcQuest::Monster)("TalkToNpc", &UINpcQuest::TalkToNpc);
  f.Call<&UINpcQuest::ClosePanel>("ClosePanel");
}
