/*
 * Plays the own character through whole frames and checks where it ends up: over steps and slopes,
 * on a quest's way, in a fight, in death and under buffs. The first two tests need nothing but
 * ground and call the probe and the snap directly. The others share Walker, whose Pass turns the
 * clock, feeds the stick and runs a frame, so that time moves by a steady sixtieth of a second.
 * Player state, settings, the current target and the buffs outlive a test, so what one changes
 * there can leak into the next.
 */
#include "world/units/local_player.h"

#include <doctest/doctest.h>

#include "boot/settings.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_row.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/units/user_status_state.h"
#include "support/frame.h"
#include "support/game_tables.h"
#include "support/ground.h"
#include "ui/core/touch_claims.h"
#include "world/orbit_camera.h"
#include "world/ports.h"
#include "world/units/buff_runtime.h"
#include "world/units/character_ground_snap.h"
#include "world/units/combat_controller.h"
#include "world/units/combat_sync.h"
#include "world/units/gameplay_camera.h"
#include "world/units/ground_probe.h"
#include "world/units/loot_chest.h"
#include "world/units/loot_controller.h"

using doctest::Approx;

namespace {

bool deathBoxShown = false;

// The own character at the origin, with a camera behind it and a clock that the test turns.
struct Walker : TestGround {
  const GameTables noTables;
  double now = 1000;
  Camera& camera = Node::Create("Camera", &root).Add<Camera>();
  QelLocalPlayer& player = Node::Create("Player", &root).Add<QelLocalPlayer>();

  Walker() {
    // The lambda holds this, so the destructor has to take the source away again before now is
    // gone.
    Clock::SetSource({[this] { return now; }, {}});
    player.Bind(&camera, "");
  }
  ~Walker() {
    QelBuffRuntime::Ensure().Clear();
    Clock::SetSource({});
  }

  Vec3 At() const { return player.node().WorldPos(); }

  void Pass(double seconds, Vec2 stick = Vec2(0)) {
    // Rounded to whole frames: 0.1 seconds make 6, and 1.0 / 60 makes 1.
    for (int frame = 0; frame < std::lround(seconds * 60); ++frame) {
      now += 1.0 / 60;
      player.SetTouchMove(stick);
      Frame();
    }
  }

  QelTargetable& Enemy(int16_t id, Vec3 at) {
    auto& unit = Node::Create("Enemy", &root).Add<QelTargetable>();
    unit.ServerId = id;
    unit.node().SetPos(at);
    return unit;
  }
};

float Tan(float degrees) { return std::tan(glm::radians(degrees)); }

}  // namespace

// These stand outside the unnamed namespace because other translation units have to link to them.
// The box functions keep just a flag, which the death test reads.
void ShowDeathBox() { deathBoxShown = true; }
void HideDeathBox() { deathBoxShown = false; }
bool IsDeathBoxHidden() { return !deathBoxShown; }
void OpenStall(int16_t, bool) {}
void TalkToNpc(int16_t, QelNpcUnit*) {}
bool TalksToNpc() { return false; }

TEST_CASE("the ground probe tells floors apart") {
  using namespace QelGroundProbe;
  TestGround ground;
  ground.Hills({-50, 2, -50}, {100, 1, 100}, {0, 0, 0, 0});
  const auto height = [](float x, float z, float preferY) { return TryGetHeight(x, z, 80, 200, preferY)->height; };

  SUBCASE("a bridge") {
    ground.Quads({Level({-2, -9}, {2, 9}, 7)});
    CHECK(height(0, 0, 2) == Approx(2));
    CHECK(height(0, 0, 7) == Approx(7));
    // Without a hint the topmost floor wins, here the bridge over the ground at 2.
    CHECK(height(0, 0, NAN) == Approx(7));
    CHECK(*TryGetWalkHeight(0, 0, 2.5f) == Approx(2));
    CHECK(*TryGetWalkHeight(0, 0, 1.2f) == Approx(7));  // too low to be a hint
    CHECK(height(2.3f, 0, 7) == Approx(7));             // at its rim
    // The deck ends at x = 2. It still counts 0.3 past its edge, but at 0.5 past it the ground
    // does.
    CHECK(height(2.5f, 0, 7) == Approx(2));
    CHECK(*TryStandY(0, 0, 6.5f) == Approx(7));
    // A height that already equals the floor's gives an empty result, not 7 again.
    CHECK_FALSE(TryStandY(0, 0, 7));
  }
  SUBCASE("a face too steep for a deck counts only under the open sky") {
    ground.Quads({Ramp({-2, -0.1f}, {2, 0.1f}, 5 - 0.4656f, 5 + 0.4656f)});  // its normal's Y is 0.21
    CHECK(height(0, 0, NAN) == Approx(5));
    // The quad at 6 covers the steep face, which then no longer counts, and isn't taken for a
    // floor itself, so the ground at 2 is left.
    ground.Quads({Turned(Level({-2, -2}, {2, 2}, 6))});
    CHECK(height(0, 0, NAN) == Approx(2));
  }
  SUBCASE("a floor just under another one, and a post too thin to stand on") {
    // Of two floors 0.05 apart the upper one is returned even when the hint names the lower. The
    // post at 9 is 0.2 wide and loses to the floor round it.
    ground.Quads({Level({-2, -2}, {2, 2}, 5), Level({-2, -2}, {2, 2}, 5.05f), Level({-0.1f, -0.1f}, {0.1f, 0.1f}, 9)});
    CHECK(*TryGetWalkHeight(1, 0, 5) == Approx(5.05));
    CHECK(*TryGetWalkHeight(0, 0, NAN) == Approx(5.05));
  }
  SUBCASE("walls are steep meshes, not crates") {
    const auto wallAt = [](float x) { return HitsWall({x, 2, 0}, 1.8f, 0.22f, {0, 0, 1}, 0.55f).has_value(); };
    ground.Block({-1, 2, 0.4f}, {1, 4, 2});
    // Each ramp runs 1 along z, so its rise equals the tangent of its angle. 60 degrees is no wall
    // yet and 66.4 is one, so the limit lies between them.
    ground.Quads({Ramp({9, 0.3f}, {11, 1.3f}, 2, 2 + Tan(60)), Ramp({19, 0.3f}, {21, 1.3f}, 2, 2 + Tan(66.4f))});
    CHECK_FALSE(wallAt(0));
    CHECK_FALSE(wallAt(10));
    CHECK(wallAt(20));
  }
  SUBCASE("beyond the map") {
    CHECK_FALSE(TryGetHeight(60, 0, 80, 200));
    CHECK_FALSE(TryGetWalkHeight(NAN, 0, 2));
  }
}

TEST_CASE("a body is put on the ground by its boots, and not on the roof above it") {
  TestGround ground;
  ground.Quads({Level({-9, -9}, {9, 9}, 24.5f)});
  // The roof is 4.5 above the hint of 20, too far up to be the ground that is meant, so the hint
  // comes back unchanged.
  CHECK(QelCharacterGroundSnap::ResolveSurfaceY(0, 0, 20) == 20);
  Node& body = Node::Create("Body", &ground.root);
  const auto part = [&](const char* name, float y, float tall) {
    Node& node = Node::Create(name, &body);
    node.SetPos({0, y, 0});
    node.SetScale({1, tall, 1});
    node.Add<MeshRenderer>().mesh = Mesh::Cube();
  };
  part("Boots", 0, 1);
  part("Long Cape", -1, 1);
  part("Pillar of light", 0, 7);
  // The boots reach 0.5 below the pivot, so the pivot goes to 24.5 + 0.5 = 25. Were the cape
  // counted it would be 26, and with the pillar 28. The result is false although the body has
  // moved.
  CHECK_FALSE(QelCharacterGroundSnap::AlignPivotToGround(body, NAN, 1));
  CHECK(body.WorldPos().y == Approx(25));
}

TEST_CASE_FIXTURE(Walker, "the own character runs over what it can, and stops at the rest") {
  Quads({Level({-20, -20}, {20, 3}, 0)});
  Vec3 end(0, 0, 13);  // after two seconds
  const auto plateau = [&](float y) { Block({-20, -20, 3}, {20, y, 40}); };
  // Climbs for 20 along z. Halfway up, at z = 13, the height is 10 * Tan(degrees), about 5.3 at 28
  // degrees, so a slope he can climb doesn't shorten his way along z.
  const auto slope = [&](float degrees) { Quads({Ramp({-20, 3}, {20, 23}, 0, 20 * Tan(degrees))}); };
  SUBCASE("a kerb") { plateau(end.y = 0.2f); }
  SUBCASE("a step") { plateau(end.y = 0.35f); }
  // A rise of 0.35 is run over and one of 0.6 isn't: he halts 0.26 before the edge at z = 3.
  SUBCASE("a high step") {
    plateau(0.6f);
    end.z = 2.74f;
  }
  SUBCASE("a step down") { plateau(end.y = -0.5f); }
  SUBCASE("a ledge") { plateau(end.y = -3); }
  SUBCASE("a slope") {
    slope(28);
    end.y = 10 * Tan(28);
  }
  SUBCASE("a steep slope") {
    slope(32);
    end.z = 2.93f;
  }
  // The deck at 3 covers the way from z = 4 to 8, yet end.y stays 0: he keeps to the floor
  // underfoot, not to the highest one.
  SUBCASE("under a bridge") { Quads({Level({-20, 3}, {20, 40}, 0), Level({-20, 4}, {20, 8}, 3)}); }
  Pass(0.1);
  Pass(2, {0, 1});
  Pass(0.5);
  INFO(At().x, " ", At().y, " ", At().z);
  CHECK(glm::distance(At(), end) < 0.15f);
}

TEST_CASE_FIXTURE(Walker, "the stick is relative to the camera and wins over a quest's way, which leads round walls") {
  Quads({Level({-40, -40}, {40, 40}, 0), Wall(-1, 1, 4, 3)});
  player.SetQuestMoveTarget({0, 0, 9});
  Pass(4);
  CHECK(glm::distance(At(), Vec3(0, 0, 9)) < 0.45f);

  const Vec3 from = At();
  player.SetQuestMoveTarget({0, 0, 30});
  CameraMMO::Instance()->AddYaw(90);
  player.ToggleRunWalk();
  // Yaw 90 turns the stick's forward to +x. A second of walking covers 3, so a stick of length 5
  // counts as a full one and no more, and 0.05 doesn't move him at all. He doesn't go back to the
  // quest's goal in that second either.
  Pass(1, {0, 5});
  Pass(1, {0.05f, 0});
  CHECK(glm::distance(At(), from + Vec3(3, 0, 0)) < 0.01f);

  player.ApplyWarpTeleport({NAN, 0, 0});
  CHECK(glm::distance(At(), from + Vec3(3, 0, 0)) < 0.01f);
  player.ApplyWarpTeleport({500, 0, 0});  // where there is no ground
  CHECK(At().y == Approx(12.05));
}

TEST_CASE_FIXTURE(Walker, "a quest's way leads round a long wall each time, and ends with a jump through a gate") {
  Quads({Level({-40, -40}, {40, 40}, 0), Wall(-9, 9, 4, 3), Turned(Wall(-9, 9, 4.5f, 3))});
  for (int trip = 0; trip < 2; ++trip) {
    player.ApplyWarpTeleport({0, 0, 0});
    player.SetQuestMoveTarget({0, 0, 9});
    Pass(12);
    CHECK(glm::distance(At(), Vec3(0, 0, 9)) < 0.45f);
  }
  player.SetQuestMoveTarget({0, 0, 0});
  // The order matters: the goal is set first and the warp drops it, or he would set off for the
  // origin in the second that follows.
  player.ApplyWarpTeleport({0, 0, -9});
  Pass(1);
  CHECK(glm::distance(At(), Vec3(0, 0, -9)) < 0.01f);
}

TEST_CASE_FIXTURE(Walker, "a finger turns the camera once it drags, unless it aims a skill") {
  QelSettings::FingerCamera = true;
  CameraMMO& rig = *CameraMMO::Instance();
  const auto touch = [&](float x, TouchPhase phase = TouchPhase::Moved) {
    PostTouch(0, {x, 300}, phase);
    Pass(1.0 / 60);
    return rig.Yaw();
  };
  touch(400, TouchPhase::Began);
  CHECK(touch(419) == 0);
  // The drag starts after 20 units, and the way up to there isn't made up for. From 420 on a unit
  // turns 0.24 degrees, so 10 give 2.4. The leap of 470 adds just 12, as much as 50 units would,
  // because the turn is capped.
  CHECK(touch(420) == 0);
  CHECK(touch(430) == Approx(2.4));
  CHECK(touch(900) == Approx(14.4));
  touch(900, TouchPhase::Ended);

  // The touches are posted with id 0, so claiming finger 0 for aiming keeps the camera still. The
  // claim is global and is lifted again below.
  TouchClaims::aimFinger = 0;
  touch(100, TouchPhase::Began);
  for (const float x : {300, 400, 500}) CHECK(touch(x) == Approx(14.4));
  touch(500, TouchPhase::Ended);
  TouchClaims::aimFinger = -1;
  QelSettings::FingerCamera = false;

  player.CycleCamera();
  CHECK((rig.Pitch() == 20 && rig.distance == 5.5f));
}

TEST_CASE_FIXTURE(Walker, "the next enemy is the nearest other one, and an attack chases only so far") {
  Quads({Level({-60, -60}, {60, 60}, 0)});
  CHECK_FALSE(player.SelectNextEnemy());
  QelTargetable& near = Enemy(1, {5, 0, 0});
  QelTargetable& far = Enemy(2, {0, 0, 12});
  // This one and the next stand nearer than the two wanted enemies, but the server calls one no
  // target and the other is marked for selection by hand, so both are passed over.
  Enemy(3, {1, 0, 0}).SetServerIsTarget(false);
  Enemy(4, {2, 0, 0}).ManualSelect = true;
  for (QelTargetable* next : {&near, &far, &near, &far}) {
    CHECK(player.SelectNextEnemy());
    CHECK(QelTargetable::Current == next);
  }
  far.node().SetPos({0, 0, 48.5f});
  // The attack is accepted at a distance of 48.5, but he stays put. With the target back at 12 the
  // chase starts without another call and ends a little short of it.
  CHECK(player.ToggleAttack());
  Pass(1);
  CHECK(At().z == 0);
  far.node().SetPos({0, 0, 12});
  Pass(3);
  CHECK((At().z > 8 && At().z < 11));
  far.IsDead = true;
  Pass(0.1);
  CHECK_FALSE(player.Combat()->ContinuousAttack());
  QelTargetable::Clear();
}

TEST_CASE_FIXTURE(Walker, "the death box comes back until it is answered") {
  Quads({Level({-40, -40}, {40, 40}, 0)});
  QelPlayerState& state = QelPlayerState::Current();
  state.SocketId = 5;
  // TargetId equals the socket id set above, which makes this death the player's own.
  player.CombatSync()->HandleAttack({.Result = QelAttackResult::TargetDead, .AttackerId = 9, .TargetId = 5});
  CHECK((state.IsDead && deathBoxShown));
  HideDeathBox();
  Pass(1.1, {0, 1});
  CHECK((deathBoxShown && At().z == 0));
  HideDeathBox();
  // While a revival is under way the box stays away, even for longer than the 1.1 seconds that
  // brought it back before.
  state.Reviving.Begin();
  Pass(2);
  CHECK_FALSE(deathBoxShown);
  // The height of 30 in the record isn't kept where there is ground: the body lands at y = 0.
  player.CombatSync()->HandleRegene({.X = 7, .Y = 30, .Z = 8});
  CHECK_FALSE(state.IsDead);
  CHECK(glm::distance(At(), Vec3(7, 0, 8)) < 0.01f);
  state.SocketId = QelSocketId::None;
}

TEST_CASE_FIXTURE(Walker, "a chest takes the loot with it when it goes") {
  Quads({Level({-40, -40}, {40, 40}, 0)});
  QelTargetable& corpse = Enemy(1, {3, 0, 0});
  QelLootChest::Spawn(corpse.node(), 6, 1);
  // The second chest takes the first one's place, so one child is left. BundleId is set inside the
  // argument, so corpse and chest carry the same number.
  QelLootChest::Spawn(corpse.node(), corpse.BundleId = 7, 1);
  CHECK(corpse.node().Children().size() == 1);
  Pass(17.5);
  CHECK(player.Loot()->HasNearbyLoot());
  Pass(1);
  CHECK_FALSE(player.Loot()->HasNearbyLoot());
  CHECK(corpse.BundleId == 0);
}

TEST_CASE_FIXTURE(Walker, "buffs replace each other, run out, and are lifted by whom it concerns") {
  QelBuffRuntime& buffs = *QelBuffRuntime::Instance();
  QelPlayerState::Current().SocketId = 5;
  // sprint and frost share buff type 6, so one displaces the other; haste has type 5 and is the
  // buff left at the end of each path. A speed of 150 becomes a factor of 1.5. haste names no
  // duration and gets 10 seconds.
  const QelSkillRow sprint{.dwID = 1, .dw1stTableType = 4, .iBuffType = 6, .iType4Duration = 4, .iMoveSpeed = 150};
  const QelSkillRow frost{
      .dwID = 2, .iTarget = 7, .dw1stTableType = 4, .iDuration = 9, .iBuffType = 6, .iMoveSpeed = 5};
  const QelSkillRow haste{.dwID = 3, .dw1stTableType = 4, .iBuffType = 5, .iAttackSpeed = 120};
  buffs.ApplyType4(sprint, 0);
  buffs.ApplyType4(haste, 0);
  CHECK((buffs.MoveSpeedMul() == 1.5f && buffs.AttackSpeedMul() == 1.2f && buffs.RemainingForSkill(3) == Approx(10)));

  SUBCASE("by time, once extended") {
    // The first call doubles the 4 seconds to 8 and the second adds nothing: sprint still runs at
    // 7.9 and is gone at 8.1.
    buffs.Extend(1);
    buffs.Extend(1);
    Pass(7.9);
    CHECK(buffs.MoveSpeedMul() == 1.5f);
    Pass(0.2);
  }
  SUBCASE("by the player") { buffs.CancelSkill(1); }
  SUBCASE("by the server's code") { buffs.ExpireWire(6); }
  SUBCASE("a curse in its place") {
    // frost's speed of 5 would be a factor of 0.05, but the factor is held at 0.1. HasActiveBuff
    // still says yes to sprint, because frost now occupies its type.
    buffs.ApplyType4(frost, 30);
    buffs.CancelSkill(2);
    CHECK(QelMsgBus::Snapshot().back().Text == "Curses can only be removed by a Cure spell.");
    QelUserStatusState::OnCured(QelUserStatusState::Poison);
    CHECK((buffs.MoveSpeedMul() == 0.1f && !buffs.HasSkill(1, 0) && buffs.HasActiveBuff(sprint, 20)));
    SUBCASE("cured") { QelUserStatusState::OnCured(QelUserStatusState::Speed); }
    SUBCASE("lifted") { buffs.CancelSkill(2, QelBuffRuntime::By::Server); }
  }
  CHECK((buffs.MoveSpeedMul() == 1 && buffs.Active().size() == 1));
  QelPlayerState::Current().SocketId = QelSocketId::None;
}
