/*
 * Puts together what the player reads about a quest from the table texts, the hunt rows and the
 * names of NPCs. Titles and descriptions try several ids in turn, clean each text and take the
 * first that isn't empty. Objectives are built from the hunt row and the kill counts the caller
 * hands in, and the tracker and the full quest view build on them. An empty result means nothing
 * to say, and callers here test for it to choose their fallback.
 */
#include "model/quests/quest_texts.h"

#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/quests/quest_state.h"
#include "model/units/npc_names.h"
#include "model/units/player_state.h"

namespace {

// The search goes on behind each match in the source, so what was put in is never searched again,
// even if it contains the part itself.
std::string ReplaceFold(std::string_view text, std::string_view part, std::string_view with) {
  std::string result;
  for (size_t at; (at = FindFold(text, part)) != text.npos; text.remove_prefix(at + part.size()))
    result.append(text.substr(0, at)).append(with);
  return result.append(text);
}

// "[Boss] Orc" and "[Orc]" are both called "Orc".
std::string StripBrackets(std::string_view text) {
  const std::string name = Trim(text);
  const size_t end = name.find(']');
  if (name.size() < 2 || name[0] != '[' || end == name.npos) return name;
  // This has to come before the cut behind the bracket, which would leave nothing of "[Orc]".
  if (name.back() == ']') return Trim(name.substr(1, name.size() - 2));
  return Trim(name.substr(end + 1));
}

// A group may list several monsters; the first with a name speaks for all of them.
std::string FirstMobName(const TABLE_QUEST_MONSTER& hunt, size_t group) {
  for (const int32_t mob : hunt.iMonsterID[group])
    if (std::string name = QelNpcName(mob); !name.empty()) return name;
  return "";
}

std::string HuntLabel(uint16_t questId) {
  const auto* hunt = QelQuestCatalog::TryGetMonster(questId);
  // Without a hunt row the loop doesn't run. Groups with a count of 0 or without a name are passed
  // over.
  for (size_t group = 0; hunt && group < hunt->iMonsterCount.size(); ++group)
    if (const std::string name = FirstMobName(*hunt, group); hunt->iMonsterCount[group] != 0 && !name.empty())
      return "Hunt " + StripBrackets(name);
  return "";
}

}  // namespace

std::string QelQuestTexts::CleanQuestText(std::string_view text) {
  const std::string& name = QelPlayerState::Current().Name;
  const std::string words = ReplaceFold(text, "<selfname>", name.empty() ? "Hero" : name);
  // Trimming comes last, so that spaces made from U+FFFD at either end go too.
  return Trim(Replace(Replace(words, "`", "'"), "\uFFFD", " "));
}

std::string QelQuestTexts::FirstLine(std::string_view text) {
  constexpr int kMost = 56;
  const size_t end = text.find_first_of("\r\n/|");
  // A separator at the very start would leave an empty line, so such a text is kept whole: "a/b"
  // gives "a", but "/b" stays "/b".
  const std::string line = Trim(end == 0 ? text : text.substr(0, end));
  // The ellipsis comes on top of the 56 units.
  return Units(line) > kMost ? TrimEnd(Left(line, kMost)) + "…" : line;
}

std::string QelQuestTexts::ResolveNpcMenuLabel(uint16_t questId, const TABLE_QUEST_HELPER* step) {
  using namespace QelQuestDatabase;
  const int32_t menu = step ? step->iGuideID : 0;
  const auto* title = QelQuestCatalog::TryGetTitle(questId);
  // From the most particular to the most general: the step's own line, the quest's title row, then
  // the quest's number used as a text id. Without a step the menu id is 0, which finds nothing.
  const std::string_view candidates[] = {GetMenu(menu),
                                         GetTalk(menu),
                                         title ? GetMenu(title->iGuideID) : "",
                                         title ? GetTalk(static_cast<int32_t>(title->iEventTalkID)) : "",
                                         GetMenu(questId),
                                         GetTalk(questId)};
  for (const std::string_view text : candidates)
    if (std::string label = FirstLine(CleanQuestText(text)); !label.empty()) return label;
  return "";
}

std::string QelQuestTexts::ResolveTitle(uint16_t questId) { return ResolveNpcMenuLabel(questId); }

std::string QelQuestTexts::ResolveDescription(uint16_t questId) {
  const auto* title = QelQuestCatalog::TryGetTitle(questId);
  // Unlike the label, this reads only the talks, and gives the text uncut.
  for (const int32_t id :
       {title ? static_cast<int32_t>(title->iEventTalkID) : 0, title ? title->iGuideID : 0, int32_t{questId}})
    if (std::string text = CleanQuestText(QelQuestDatabase::GetTalk(id)); !text.empty()) return text;
  return "";
}

std::string QelQuestTexts::FormatNpcListLabel(uint16_t questId, const TABLE_QUEST_HELPER& step) {
  const std::string hunt = HuntLabel(questId);
  return hunt.empty() ? ResolveNpcMenuLabel(questId, &step) : hunt;
}

std::string QelQuestTexts::FormatObjectives(uint16_t questId, const QelQuestPacket::Kills* kills) {
  std::vector<std::string> lines;
  const auto* hunt = QelQuestCatalog::TryGetMonster(questId);
  for (size_t group = 0; hunt && group < hunt->iMonsterCount.size(); ++group) {
    if (hunt->iMonsterCount[group] == 0) continue;
    const std::string name = FirstMobName(*hunt, group);
    // Null kills count as 0. A group without a name still gets its line, as "Hunt 3/10".
    lines.push_back(fmt::format("Hunt {}{}{}/{}", name, name.empty() ? "" : " ", Grouped(kills ? (*kills)[group] : 0),
                                Grouped(hunt->iMonsterCount[group])));
  }
  return fmt::format("{}", fmt::join(lines, "\n"));
}

std::string QelQuestTexts::FormatQuestLook(uint16_t questId, std::string_view talk, const QelQuestPacket::Kills* kills,
                                           std::string_view rewards) {
  // A heading without text gives an empty block, which is erased below so that no gap is left
  // between the others.
  const auto titled = [](std::string_view title, std::string_view text) {
    return text.empty() ? "" : fmt::format("{}\n{}", title, text);
  };
  std::vector<std::string> blocks = {ResolveTitle(questId), CleanQuestText(talk),
                                     titled("Objectives", FormatObjectives(questId, kills)), titled("Reward", rewards)};
  std::erase(blocks, "");
  return fmt::format("{}", fmt::join(blocks, "\n\n"));
}

std::string QelQuestTexts::FormatTrackerProgress(uint16_t questId, uint8_t state, const QelQuestPacket::Kills* kills) {
  const std::string npc = ResolveQuestNpcName(questId);
  // Ready is asked first, or a finished hunt would go on showing its counts instead of sending the
  // player to the NPC. Other states aren't told apart.
  if (state == QelQuestState::Ready) return "Ready — talk to " + (npc.empty() ? "quest NPC" : npc);
  if (std::string objectives = FormatObjectives(questId, kills); !objectives.empty()) return objectives;
  return npc.empty() ? "In progress" : "Talk to " + npc;
}

std::string QelQuestTexts::ResolveQuestNpcName(uint16_t questId) {
  const auto npc = QelQuestCatalog::TryResolveQuestNpc(questId);
  if (!npc) return "";
  const std::string name = QelNpcName(*npc);
  // An NPC without a name is shown by its number, so an empty result means that no NPC was found.
  return name.empty() ? fmt::format("Npc_{}", *npc) : name;
}
