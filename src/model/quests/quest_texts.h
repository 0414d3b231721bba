// What the player reads about a quest. Empty when there is nothing to say.
#pragma once
#include "net/records/quest_packet.h"

struct TABLE_QUEST_HELPER;

namespace QelQuestTexts {

std::string ResolveTitle(uint16_t questId);
std::string ResolveDescription(uint16_t questId);
std::string ResolveNpcMenuLabel(uint16_t questId, const TABLE_QUEST_HELPER* step = nullptr);
std::string FormatNpcListLabel(uint16_t questId, const TABLE_QUEST_HELPER& step);  // whom to hunt, else its title

std::string FormatObjectives(uint16_t questId, const QelQuestPacket::Kills* kills);  // a line for each: "Hunt Orc 3/10"
std::string FormatTrackerProgress(uint16_t questId, uint8_t state, const QelQuestPacket::Kills* kills);
std::string FormatQuestLook(uint16_t questId, std::string_view talk, const QelQuestPacket::Kills* kills,
                            std::string_view rewards);
std::string ResolveQuestNpcName(uint16_t questId);

// Each text of the tables that the player reads goes through this. It puts his name where it belongs.
std::string CleanQuestText(std::string_view text);
std::string FirstLine(std::string_view text);  // cut to what a menu can show

}  // namespace QelQuestTexts
