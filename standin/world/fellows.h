// What party, friends and clan need to know of each other.
#pragma once
#include "engine/base/text.h"
#include "kit/pick.h"
#include "standin/world/world.h"

// A hero's state. The members of a party share one list, which begins with the leader.
struct PartySeat {
  std::shared_ptr<std::vector<Hero*>> members;  // none: in no party
};

// Gives those of the hero's party who are alive and near an equal part each, and returns what is left for the hero.
template <class F>
int32_t ShareWithParty(const World& world, Hero& hero, int32_t gain, F give) {
  constexpr float kNear = 50;
  const auto party = hero.State<PartySeat>().members;
  if (!party) return gain;
  std::vector<Hero*> near;
  for (Hero* member : *party)
    if (world.FindAround(hero, member->SocketId) && !member->Dead() && FlatDistance(member->At(), hero.At()) <= kNear)
      near.push_back(member);
  const int32_t part = gain / int32_t(near.size() + 1);
  for (Hero* member : near)
    if (part > 0) give(*member, part);
  return gain - part * int32_t(near.size());
}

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
