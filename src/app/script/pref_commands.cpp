// The preferences, as if an earlier run had saved them: `pref int KEY 1`, `check pref KEY == 1`.
#include "app/script/whole_number.h"
#include "engine/platform/prefs.h"

namespace {

void SetPref(Script&, ScriptWords words) {
  const std::string& kind = words[0].text;
  const std::string& key = words[1].text;
  if (kind == "int") return Prefs::SetInt(key, Whole(words[2].text));
  if (kind == "float") return Prefs::SetFloat(key, words[2].Number());
  if (kind == "text") return Prefs::SetText(key, words[2].text);
  throw ScriptError("a preference is an int, a float or a text");
}

const ScriptCommand kSetPref("pref", "KIND KEY VALUE", SetPref);
const ScriptValue kPref("pref", [](const std::string& key) { return Prefs::Int(key); });

}  // namespace
