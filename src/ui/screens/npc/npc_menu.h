// What a menu of the server reads like, and what a choice in it sends.
//
//   const NpcMenu menu(packet);
//   for (const NpcMenu::Row& row : menu.Rows()) AddRow(row.label, [=] { menu.Choose(row.target, npcProto); });
#pragma once
#include "model/quests/quest_texts.h"
#include "net/records/quest_packet.h"
#include "net/records/select_msg_packet.h"

namespace NpcTexts {

// Of a button; never empty for an id from 1 on. A text that is empty once it has been cleaned counts as missing.
std::string ResolveSelectLabel(int32_t id, std::string (*clean)(std::string_view) = QelQuestTexts::CleanQuestText);
std::string ResolveTalkText(int32_t id);  // what the NPC says above the buttons
std::string ResolveTalkTexts(std::span<const int32_t> ids);
bool IsGiveUpLike(std::string_view label);
bool IsCompleteLike(std::string_view label);
std::string FormatRewards(std::span<const QelQuestGiveItem> items, std::string_view separator);

}  // namespace NpcTexts

class NpcMenu {
 public:
  static constexpr uint8_t kCraftFlag = 18;  // such a menu stands for the craft window
  // Targets from 0 on are the server's buttons.
  static constexpr int kTurnIn = -1, kNothing = -2;
  struct Row {
    std::string label;
    int target = kNothing;
  };
  struct Actions {  // of the two buttons of the quest look window
    int complete = kNothing, giveUp = kNothing;
  };

  explicit NpcMenu(const QelSelectMsgPacket& packet);

  uint16_t QuestId() const { return _questId; }  // 0: it is about none
  bool Ready() const { return _ready; }          // its quest can be handed in
  bool Offered() const;                          // its quest isn't taken yet
  bool IsTalkOnly() const { return Buttons().empty(); }
  std::vector<Row> Rows() const;  // at least one
  Actions QuestActions() const;
  void Choose(int target, uint16_t turnInProto) const;

 private:
  std::vector<Row> Buttons() const;

  QelSelectMsgPacket _packet;
  uint16_t _questId = 0;
  bool _ready = false;
};
