/*
 * Keeps the last menu shown in the hero's state and runs the action of the entry chosen from it.
 */
#include "standin/world/npc_menu.h"

#include "net/records/select_msg_packet.h"
#include "net/wire/opcodes.h"

void ShowMenu(World& world, Hero& hero, Menu menu) {
  constexpr uint8_t kWithButtons = 2;
  QelSelectMsgPacket packet;
  packet.Flag = kWithButtons;
  packet.EventSid = int16_t(menu.npc);
  packet.QuestId = menu.quest;
  packet.HeaderTextId = menu.talk;
  for (const Menu::Choice& choice : menu.choices) packet.ButtonTextIds.at(packet.ButtonCount++) = choice.text;
  hero.State<Menu>() = std::move(menu);
  world.Tell(hero, QelPacket(Opcode::QuestSelect, packet));
}

void ChooseInMenu(World& world, Hero& hero, uint8_t index) {
  // Taken out before the action runs, so that a menu which the action shows isn't wiped
  // afterwards.
  const Menu menu = std::exchange(hero.State<Menu>(), {});
  if (index < menu.choices.size() && menu.choices[index].action) menu.choices[index].action(world, hero);
}
