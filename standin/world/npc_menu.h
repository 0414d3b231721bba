// A menu that an NPC shows. The hero's next choice is for the last one shown, and counts once.
//
//   ShowMenu(world, hero, {.npc = 311, .talk = kGreeting, .choices = {{kNews, TellNews}, {kFarewell}}});
#pragma once
#include "standin/world/world.h"

struct Menu {
  struct Choice {
    int32_t text = 0;  // in the table of menu lines
    std::function<void(World&, Hero&)> action;
  };

  uint16_t npc = 0;  // its kind
  uint16_t quest = 0;
  int32_t talk = 0;  // in the table of talks
  std::vector<Choice> choices;
};

void ShowMenu(World& world, Hero& hero, Menu menu);
void ChooseInMenu(World& world, Hero& hero, uint8_t index);
