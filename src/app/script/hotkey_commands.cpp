/*
 * Lets a script pick up a skill by its number and read back what the hotkey bar holds. The bar is
 * looked up anew for each read, so those values fail with a ScriptError while there is no bar,
 * whereas `picked` needs none and gives 0 when nothing is picked.
 */
#include "app/script/whole_number.h"
#include "engine/script/script.h"
#include "engine/ui/pointer.h"
#include "model/skills/skill_database.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/skills/skill_drag.h"

namespace {

QelHotkeyHud& Bar() {
  if (auto* bar = QelHotkeyHud::Instance()) return *bar;
  throw ScriptError("there is no hotkey bar");
}

void Pick(Script&, ScriptWords words) {
  QelSkillDrag::Begin(QelSkillDatabase::Find(Whole<uint32_t>(words[0].text)), nullptr, {});
  QelSkillDrag::KeepPick();
}

const ScriptCommand kCommands[] = {
    {"pick", "SKILL", Pick},
};

const ScriptValue kValues[] = {
    {"hotkey", [](const std::string& position) { return Bar().CellAt(Whole(position)).id; }},
    {"hotkeys.page", [] { return Bar().Page(); }},
    {"hotkeys.slots", [] { return Bar().VisibleSlots(); }},
    {"picked", [] { return QelSkillDrag::HasPick() ? QelSkillDrag::Current()->dwID : 0; }},
};

}  // namespace
