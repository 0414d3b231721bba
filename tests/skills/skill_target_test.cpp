/*
 * Resolves the target of a skill from its kind, the selected unit and the member chosen in the
 * party panel. Surroundings sets up the player, a party of two and the units in shared state, and
 * its For turns the outcome into text, either the target's id or the message shown to the player.
 * The first case walks through the combinations at close range, the second looks at distance and
 * at members without a unit.
 */
#include "skills/skill_target.h"

#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"
#include "model/skills/moral.h"
#include "model/skills/skill_row.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "support/game_tables.h"

namespace {

constexpr int16_t kMe = 5, kFriend = 6, kFoe = 7, kMember = 8, kNobodyYet = 0;

// The caster stands at the origin. The unit that is selected stands two metres away, the party's other member one.
struct Surroundings {
  const GameTables noTables;
  Node& root = Node::Create("World");
  Node& caster = Node::Create("Caster", &root);

  Surroundings() {
    QelPlayerState::Current().SocketId = kMe;
    QelPartyState::Current().Members = {{.SocketId = kMe}, {.SocketId = kMember}};
    // Searches the live units by id and gives null for an id that has none, which the tests use to
    // mean nobody is there.
    QelTargetable::findPlayer = [](int16_t id) {
      const auto found = std::ranges::find(QelTargetable::Live(), id, &QelTargetable::ServerId);
      return found == QelTargetable::Live().end() ? nullptr : *found;
    };
    Unit(kMember, 1);
  }
  // Party, player and units are global, so they are put back here or the next test would inherit
  // them.
  ~Surroundings() {
    QelTargetable::Clear();
    QelTargetable::findPlayer = nullptr;
    QelPartyState::Current().Clear();
    QelPlayerState::Current().SocketId = QelSocketId::None;
    Destroy(root);
  }

  QelTargetable& Unit(int16_t id, float z) {
    auto& unit = Node::Create("Unit", &root).Add<QelTargetable>();
    unit.ServerId = id;
    // Only kFoe is hostile; any other id makes a friendly unit.
    unit.SetServerIsTarget(id == kFoe);
    unit.node().SetPos({0, 0, z});
    return unit;
  }

  // The target's id, or why there is none.
  std::string For(int32_t moral, int32_t reach = 10) {
    const QelSkillRow skill{.dwID = 1, .iTarget = moral, .iValidDist = reach};
    const auto target = SkillTarget::Resolve(skill, caster);
    // Relies on a failed Resolve having posted its reason as the newest message.
    return target ? std::to_string(target->id) : QelMsgBus::Snapshot().back().Text;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Surroundings, "whom a skill is for follows from its kind, the selection and the party's panel") {
  const std::string nobody = "Select a target first.";
  const std::string hostile = "You cannot cast this on a hostile target.";
  // An outcome of -1 stands for a skill without a single target. MoralFriendWithMe passes over a
  // selected foe and takes the panel's member, whereas MoralFriendOnly refuses in the same
  // situation. MoralParty falls back to the caster when the selected friend is no member and none
  // is chosen.
  struct {
    int32_t moral;
    int16_t selected, chosenMember;
    std::string target;
  } rows[] = {
      {MoralSelf, kFriend, kMember, "5"},          {MoralFriendWithMe, kNobodyYet, kNobodyYet, "5"},
      {MoralFriendWithMe, kFriend, kMember, "6"},  {MoralFriendWithMe, kFoe, kMember, "8"},
      {MoralFriendOnly, kNobodyYet, kMember, "8"}, {MoralFriendOnly, kNobodyYet, kMe, nobody},
      {MoralFriendOnly, kFoe, kMember, hostile},   {MoralParty, kFriend, kNobodyYet, "5"},
      {MoralParty, kMember, kNobodyYet, "8"},      {MoralParty, kFriend, kMember, "8"},
      {MoralPartyAll, kFriend, kMember, "-1"},     {MoralEnemy, kFriend, kNobodyYet, nobody},
      {MoralEnemy, kFoe, kNobodyYet, "7"},         {MoralAll, kNobodyYet, kNobodyYet, "5"},
      {MoralAll, kFoe, kNobodyYet, "7"},           {MoralClanAll, kFoe, kNobodyYet, "-1"},
  };
  for (const auto& row : rows) {
    CAPTURE(row.moral);
    CAPTURE(row.selected);
    CAPTURE(row.chosenMember);
    QelTargetable* there = QelTargetable::findPlayer(row.selected);
    // Units from earlier rows remain, so one is created only if its id isn't there yet. With id 0
    // there stays null and the selection is cleared.
    if (row.selected && !there) there = &Unit(row.selected, 2);
    QelTargetable::Select(there);
    QelPartyState::Current().SelectedSocketId = row.chosenMember;
    CHECK(For(row.moral) == row.target);
  }
}

TEST_CASE_FIXTURE(Surroundings, "a member out of view can be healed, one out of reach can't") {
  QelPartyState& party = QelPartyState::Current();
  // Member 9 has no unit yet, so there is no distance to measure and the id alone is enough.
  party.Members.push_back({.SocketId = 9});
  party.SelectedSocketId = 9;
  CHECK(For(MoralParty) == "9");
  Unit(9, 13);
  CHECK(For(MoralParty) == "Skill Failed - Too far");
  // The unit is 13 metres away, so some distance beyond the skill's reach is allowed: 2 metres
  // pass, but the 3 metres above don't.
  CHECK(For(MoralParty, 11) == "9");
}
