// Script commands for the own character's skills and consumables.
#include "app/script/whole_number.h"
#include "engine/script/script.h"
#include "items/service/item_service.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "skills/skill_transform.h"
#include "skills/skill_use.h"
#include "world/units/buff_runtime.h"

namespace {

// Looked up at each use, so `cast`, `cast.phase` and `cast.aims` fail with a script error while
// there is no player.
QelSkillUse& Caster() {
  if (auto* caster = QelSkillUse::Instance()) return *caster;
  throw ScriptError("there is no player");
}

// Starts the use of a skill and lets one frame pass without waiting for it to end; `cast.phase`
// tells a script how far it has come.
void Cast(Script& script, ScriptWords words) {
  const QelSkillRow* skill = QelSkillDatabase::Find(Whole<uint32_t>(words[0].text));
  if (!skill) throw ScriptError("there is no such skill");
  Caster().Use(*skill);
  script.Frame();
}

void Consume(Script& script, ScriptWords words) {
  const auto& bag = QelPlayerState::Current().Inventory;
  // Compares ItemId alone and stops at the first match, so with several stacks of one item the one
  // in the lowest slot is used.
  const auto stack = std::ranges::find(bag, Whole<uint32_t>(words[0].text), &QelItemData::ItemId);
  if (stack == bag.end()) throw ScriptError("that is not in the bag");
  // The distance from the beginning is the slot number: a match in the third entry gives 2.
  QelItemService::TryUseBag(int(stack - bag.begin()));
  script.Frame();
}

// Asks for the instance without creating one. A missing runtime gives 0, so a script can check for
// an absent buff either way.
float BuffSeconds(const std::string& skill) {
  const auto* buffs = QelBuffRuntime::Instance();
  return buffs ? buffs->RemainingForSkill(Whole<uint32_t>(skill)) : 0;
}

// The last few lines of feedback.
std::string Feedback() {
  constexpr size_t kLines = 4;
  const std::vector<QelMsgBus::Line> lines = QelMsgBus::Snapshot();
  std::string text;
  // Asking a span for more than it holds is undefined, hence the smaller of the two counts: two
  // lines `a` and `b` give `a; b; `, and of ten lines the last four are given, oldest first. The
  // span only points into `lines`, which therefore has to be a variable that outlives the loop.
  for (const auto& line : std::span(lines).last(std::min(kLines, lines.size()))) text += line.Text + "; ";
  return text;
}

const ScriptCommand kCommands[] = {
    {"cast", "SKILL", Cast},
    {"consume", "ITEM", Consume},
};

const ScriptValue kValues[] = {
    {"cast.phase", [] { return std::string(Caster().PhaseName()); }},
    {"cast.aims", [] { return Caster().IsAimingRegion(); }},
    {"cast.disguise", [] { return QelSkillTransform::ActiveSkillId; }},
    {"cooldown", [](const std::string& skill) { return QelSkillCooldowns::Remaining(Whole<uint32_t>(skill)); }},
    {"buff", BuffSeconds},
    {"carried",
     [](const std::string& item) { return QelPlayerState::Current().CountInventoryItem(Whole<uint32_t>(item)); }},
    {"feedback", Feedback},
    {"me.id", [] { return QelPlayerState::Current().SocketId; }},
};

}  // namespace
