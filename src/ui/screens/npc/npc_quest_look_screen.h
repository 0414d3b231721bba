// QelNpcQuestLookScreen: one quest with its text, its hunt and its rewards, and the button that takes it, hands it in
// or gives it up.
//
//   window.Open({.title = "Toads", .id = 1001, .offer = true, .onComplete = [] { ... }});
#pragma once
#include "kit/singleton.h"
#include "net/records/quest_packet.h"
#include "ui/core/kit/panel.h"

class QuestCollectItemSlot;
class UINpcQuest;

class QelNpcQuestLookScreen : public Component, public Singleton<QelNpcQuestLookScreen> {
 public:
  struct Quest {
    std::string npcName, title, description;
    uint16_t id = 0;
    const QelQuestPacket::Kills* kills = nullptr;
    std::span<const QelQuestGiveItem> rewards;
    bool offer = false, ready = false;
    std::function<void()> onComplete, onGiveUp;
  };

  void Bind(Node& canvas);
  void Open(const Quest& quest);
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }

 private:
  void WireButtons();
  void AddHuntSlots(const Quest& quest);
  void AddRewardSlots(const Quest& quest);
  void SpawnSlot(Ref<Node> area, std::shared_ptr<Sprite> icon, std::string_view name, std::string_view amount);
  std::shared_ptr<Sprite> SpriteForItem(uint32_t iconId);
  void ApplyButtons(const Quest& quest);
  void HideAndRun(std::function<void()> action);

  Ref<Node> _root;
  Ref<UINpcQuest> _panel;
  Ref<Text> _title;
  std::vector<Ref<Node>> _spawned;
  std::map<uint32_t, std::shared_ptr<Sprite>> _iconSprites;
  std::function<void()> _onComplete, _onGiveUp;
};
