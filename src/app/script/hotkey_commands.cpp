#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "engine/script/script.h"
#include "engine/ui/pointer.h"
#include "model/skills/skill_database.h"
#include "ui/screens/skills/hotkey_hud.h"
#include "ui/screens/skills/skill_drag.h"

namespace {

template <class T>
T Whole(const std::string& word) {
  if (const auto number = Parse<T>(word)) return *number;
  throw ScriptError("that is no whole number");
}

QelHotkeyHud& Bar() {
  if (auto* bar = QelHotkeyHud::Instance()) return *bar;
  throw ScriptError("there is no hotkey bar");
}

void Pick(Script&, ScriptWords words) {
  QelSkillDrag::Begin(QelSkillDatabase::Find(Whole<uint32_t>(words[0].text)), nullptr, {});
  QelSkillDrag::KeepPick();
}

void SetPref(Script&, ScriptWords words) {
  const std::string &kind = words[0].text, &key = words[1].text;
  if (kind == "int") return Prefs::SetInt(key, Whole<int>(words[2].text));
  if (kind == "float") return Prefs::SetFloat(key, words[2].Number());
  throw ScriptError("a preference is an int or a float");
}

float WidthInPixels(const std::string& name) {
  const std::vector<Node*> found = FindNodes(name);
  if (found.empty() || !found[0]->rect) throw ScriptError("there is no such element");
  return found[0]->rect->Local().size.x * found[0]->rect->WorldScale().x;
}

const ScriptCommand kCommands[] = {
    {"pick", "SKILL", Pick},
    {"pref", "KIND KEY NUMBER", SetPref},
};

const ScriptValue kValues[] = {
    {"hotkey", [](const std::string& position) { return Bar().CellAt(Whole<int>(position)).id; }},
    {"hotkeys.page", [] { return Bar().Page(); }},
    {"hotkeys.slots", [] { return Bar().VisibleSlots(); }},
    {"picked", [] { return QelSkillDrag::HasPick() ? QelSkillDrag::Current()->dwID : 0; }},
    {"pref", [](const std::string& key) { return Prefs::Int(key); }},
    {"width", WidthInPixels},
};

}  // namespace
