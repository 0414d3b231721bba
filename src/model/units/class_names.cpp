/*
 * Splits a class id into the nation, its hundreds, and the kind, its last two digits, and looks
 * them up in fixed tables. An id outside them gets a fallback text.
 */
#include "model/units/class_names.h"

std::string QelClassName(uint16_t classId) {
  static constexpr std::array<std::string_view, 13> kNames[] = {
      {"", "Warrior", "Rogue", "Magician", "Priest", "Offensive Warrior", "Defensive Warrior", "Archer", "Assassin",
       "Offensive Magician", "Pet Magician", "Healing Priest", "Cursing Priest"},
      {"", "Warrior", "Rogue", "Magician", "Priest", "Berserker", "Guardian", "Hunter", "Penetrator", "Sorcerer",
       "Necromancer", "Shaman", "Dark Priest"},
      {"", "Warrior", "Rogue", "Magician", "Priest", "Blade", "Protector", "Ranger", "Assassin", "Mage", "Enchanter",
       "Cleric", "Druid"},
  };
  const unsigned nation = classId / 100, kind = classId % 100;
  // Kind 0 is good only in id 0 itself: 100 would find an empty name, so it becomes "Class 100".
  const bool known = nation < std::size(kNames) && kind < kNames[nation].size() && (kind != 0 || classId == 0);
  return known ? std::string(kNames[nation][kind]) : fmt::format("Class {}", classId);
}

std::string_view QelClassFamily(uint16_t classId) {
  static constexpr std::string_view kFamilies[] = {"Warrior", "Rogue", "Mage", "Priest"};
  constexpr int kBasic = 4;
  constexpr int kOfANation = 12;
  const int nation = classId / 100;
  const int kind = classId % 100;
  if (nation > 2 || kind < 1 || kind > (nation == 0 ? kBasic : kOfANation)) return "";
  // Kinds from 5 on go in pairs: 8 gives (8 - 4 - 1) / 2 = 1, Rogue.
  return kFamilies[kind <= kBasic ? kind - 1 : (kind - kBasic - 1) / 2];
}
