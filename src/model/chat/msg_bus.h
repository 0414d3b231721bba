// One-line texts for the player, from everywhere:
//
//   QelMsgBus::System("Not connected.");
//
// The windows that show them listen here, and first replay what came before they opened.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/event.h"
#include "kit/engine.h"

namespace QelMsgBus {

struct Line {
  std::string Text;  // begins with kRich when its markup is ours, else it is shown as it stands
  engine::Color Color;
  uint8_t ChatType = 0;  // QelChatType; 0 for feedback
  bool Chat = false;     // for the chat view, else feedback for the log
  bool Report = false;   // tells what happens by itself, as a blow does; other feedback answers the player
};
constexpr char kRich = '\x01';

inline Event<const Line&> OnChatMessage, OnMsgOutput;
inline Event<const Line&> OnMessage;  // feedback once more, after its window has it
std::vector<Line> Snapshot();         // the last 80 of both kinds, oldest first

// Answers to the player, each kind in its colour.
void System(std::string_view text);  // the usual one
void SkillFail(std::string_view text);
void LootFail(std::string_view text);
void PostMsg(std::string_view text, Color color, bool rich = false);

// Reports, likewise.
void Combat(std::string_view text);
void Loot(std::string_view text);
void Exp(std::string_view text);
void Np(std::string_view text);
void HpLost(std::string_view text);
void DamageAbsorbed(std::string_view text);
void SelfHpRecover(std::string_view text);
void MpUsed(std::string_view text);
void MpRecover(std::string_view text);
void TargetDamage(std::string_view text);
void HpRecover(std::string_view text);  // of the target
void SkillName(std::string_view text);
void SkillMiss(std::string_view text);
void AttackLine(std::string_view text);

// Chat. What only repeats a notice at the top right of the screen is dropped.
void Chat(std::string_view text, uint8_t chatType);  // in the colour of its type
void PostChat(std::string_view text, Color color, uint8_t chatType, bool rich = false);
void DropRightTopChat();  // a new notice came: forgets the lines that repeat it

}  // namespace QelMsgBus
