/*
 * Checks how a unit is judged and how it is selected. The first test derives alive, hostile,
 * neutral and shown from a unit's flags, health and nation. The second registers units, looks them
 * up by server id, selects them and follows the two events in one string. Both use state shared by
 * the whole program, so units are destroyed at the end and the player's nation is put back.
 */
#include "model/units/targetable.h"

#include <doctest/doctest.h>

#include "engine/scene/node.h"
#include "model/units/player_state.h"

TEST_CASE("what a unit is to the player") {
  QelPlayerState::Current().Nation = 1;
  // No health with a maximum of 0 means that the points aren't known yet, so the monster counts as
  // alive; with a maximum of 500 the same 0 is death. Dead monsters and players of the other
  // nation are shown as hostile without being so.
  struct {
    const char* what;
    bool isPlayer, isTarget, isDead;
    int hp, hpMax, nation;
    std::string is;
  } cases[] = {
      {"a monster not looked at yet", false, true, false, 0, 0, 0, "alive hostile shown"},
      {"a beaten one", false, true, false, 0, 500, 0, "shown"},
      {"a dead one", false, true, true, 0, 0, 0, "shown"},
      {"a merchant", false, false, false, 0, 0, 2, "alive neutral"},
      {"a player of the other nation where nobody fights", true, false, false, 0, 0, 2, "alive shown"},
      {"a player of the own nation", true, false, false, 0, 0, 1, "alive"},
  };
  for (const auto& c : cases) {
    CAPTURE(c.what);
    auto& unit = Node::Create("unit").Add<QelTargetable>();
    unit.IsPlayer = c.isPlayer;
    unit.SetServerIsTarget(c.isTarget);
    unit.IsDead = c.isDead;
    unit.Hp = c.hp;
    unit.HpMax = c.hpMax;
    unit.Nation = static_cast<uint8_t>(c.nation);
    std::string is;
    // The first pair spells out its type, from which the type of the whole list is deduced.
    for (const auto& [yes, word] : {std::pair(unit.IsAlive(), "alive"),
                                    {unit.IsHostile(), "hostile"},
                                    {unit.IsNeutralNpc(), "neutral"},
                                    {unit.IsHostileForDisplay(), "shown"}})
      if (yes) is += (is.empty() ? "" : " ") + std::string(word);
    CHECK(is == c.is);
    Destroy(unit.node());
  }
  QelPlayerState::Current().Nation = 0;
}

TEST_CASE("selecting units") {
  std::string heard;
  const Token selection =
      QelTargetable::SelectionChanged.Listen([&](QelTargetable* unit) { heard += unit ? unit->DisplayName : "-"; });
  const Token hostility =
      QelTargetable::HostilityChanged.Listen([&](QelTargetable& unit) { heard += unit.DisplayName + "!"; });
  const auto make = [](const char* name, int16_t id) -> QelTargetable& {
    auto& unit = Node::Create(name).Add<QelTargetable>();
    unit.DisplayName = name;
    unit.ServerId = id;
    return unit;
  };
  // Corpse and wolf share id 5 on purpose, as when a number is given to a new unit.
  QelTargetable &gate = make("g", 0), &corpse = make("c", 5), &wolf = make("w", 5), &player = make("p", 0);
  player.IsPlayer = true;

  // The lookup functions capture nothing, so what they read has to be static.
  static Ref<QelTargetable> npc, other;
  npc = wolf;
  other = player;
  QelTargetable::findNpc = [](int16_t id) { return id == 5 ? npc.get() : nullptr; };
  QelTargetable::findPlayer = [](int16_t id) { return id <= 5 ? other.get() : nullptr; };
  CHECK(QelTargetable::FindByServerId(5) == &wolf);  // NPCs come first
  CHECK(QelTargetable::FindByServerId(0) == &player);
  CHECK(QelTargetable::FindByServerId(6) == nullptr);

  QelTargetable::Select(&wolf);
  QelTargetable::Select(&wolf);
  QelTargetable::Select(&corpse);
  // Id 5 now leads to the wolf, so the selected corpse gives up the number.
  CHECK(corpse.ServerId == 0);
  CHECK(QelTargetable::Current == &corpse);
  // A hidden unit can't be selected: the attempt clears the selection and is heard as "-".
  player.HiddenFromLocal = true;
  QelTargetable::Select(&player);
  CHECK(!QelTargetable::Current);
  wolf.SetServerIsTarget(true);
  wolf.SetServerIsTarget(false);
  // Selecting the wolf twice is announced twice, while the two hostility calls give a single "w!".
  CHECK(heard == "wwc-w!");

  Destroy(gate.node());  // the first of the list
  // A disabled unit leaves the list, and the hidden player stays in it. Comparing sets leaves the
  // order open, since removing the first unit may change it.
  corpse.SetEnabled(false);
  const auto live = QelTargetable::Live();
  CHECK(std::set(live.begin(), live.end()) == std::set{&wolf, &player});
  // Enabled again, so that its destruction, too, must take it off the list.
  corpse.SetEnabled(true);
  for (QelTargetable* unit : {&corpse, &wolf, &player}) Destroy(unit->node());
  CHECK(QelTargetable::Live().empty());
}
