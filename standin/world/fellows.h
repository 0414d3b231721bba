// What party, friends and clan need to know of each other.
#pragma once
#include "engine/base/text.h"
#include "standin/world/world.h"

// A hero's state. The members of a party share one list, which begins with the leader.
struct PartySeat {
  std::shared_ptr<std::vector<Hero*>> members;  // none: in no party
};

// Who is in the game under this name, however it is spelt.
inline Hero* FindOnline(const World& world, std::string_view name) {
  const auto found =
      std::ranges::find_if(world.Heroes(), [&](Hero* hero) { return !hero->away && EqualFold(hero->Name, name); });
  return found == world.Heroes().end() ? nullptr : *found;
}

// These bots accept every invitation; the others and the crowd decline.
inline bool IsSociable(const Hero& bot) {
  static constexpr std::string_view kNames[] = {"Marn",  "Tove", "Rusk", "Ilse", "Jorn",
                                                "Petra", "Orla", "Kesh", "Mirel"};
  return std::ranges::count(kNames, bot.Name) > 0;
}

inline Hero& SociableBot(World& world, const std::string& name) {
  Hero* bot = world.FindBot(name);
  if (!bot || !IsSociable(*bot)) throw std::runtime_error(name + " invites nobody");
  return *bot;
}
