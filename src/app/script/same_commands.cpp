// "same-character" holds all that the client knows of its character against what the stand-in has.
#include "engine/base/clock.h"
#include "engine/script/script.h"
#include "model/items/belongings_text.h"
#include "model/quests/quest_state.h"
#include "model/social/party_state.h"
#include "model/units/person_text.h"
#include "model/units/player_state.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "world/units/buff_runtime.h"

namespace {

// What a silent server was only assumed to have granted isn't held against it.
std::string Buffs() {
  std::set<uint32_t> skills;
  for (const QelBuffEntry& buff : QelBuffRuntime::Ensure().Active())
    if (buff.KnownUntil.value_or(buff.ExpireAt) > Clock::Real()) skills.insert(buff.SkillId);
  return fmt::format("{}", fmt::join(skills, " "));
}

std::string Party() {
  std::string names;
  for (const QelPartyMember& member : QelPartyState::Current().Members) names += member.Name + " ";
  return names;
}

std::string Quests() {
  std::map<uint16_t, uint8_t> states;
  for (const auto& [quest, state] : QelQuestState::Current().States) states[quest] = state;
  std::string text;
  for (const auto& [quest, state] : states)
    if (state != QelQuestState::None) text += fmt::format("{}={} ", quest, state);
  return text;
}

std::string Hotkeys() {
  std::set<uint32_t> codes;
  if (auto* bar = QelHotkeyHud::Instance())
    for (const uint32_t code : bar->ExportProfile().value_or(std::vector<uint32_t>())) codes.insert(code);
  codes.erase(0);
  return fmt::format("{}", fmt::join(codes, " "));
}

// What the stand-in tells by a command, and the client's own in the same form.
constexpr std::pair<const char*, std::string (*)()> kAspects[] = {
    {"person", [] { return PersonText(QelPlayerState::Current()); }},
    {"belongings", [] { return BelongingsText(QelPlayerState::Current()); }},
    {"buffs", Buffs},
    {"party", Party},
    {"quests", Quests},
    {"saved-hotkeys", Hotkeys},
};

void AwaitSameCharacter(Script& script, ScriptWords) {
  std::string why;
  for (const auto& [command, own] : kAspects)
    script.Await(why, [&] {
      const std::string here = own(), there = script.AskServer(command);
      why = fmt::format("{}: the client has\n{}\nand the server\n{}", command, here, there);
      return here == there;
    });
}

const ScriptCommand kCommands[] = {
    {"same-character", "", AwaitSameCharacter},
};

}  // namespace
