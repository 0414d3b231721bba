// Reads a word of a script as a whole number. Ids need this: they have more digits than ScriptWord::Number keeps.
//
//   QelSkillDatabase::Find(Whole<uint32_t>(words[0].text));
#pragma once
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "kit/engine.h"

template <class T = int>
T Whole(std::string_view word) {
  if (const auto number = Parse<T>(word)) return *number;
  throw ScriptError("that is no whole number");
}
