/*
 * Runs one animation driver through blows, poses, sitting, greetings, death and revival, and
 * checks the state it reports at once and two seconds later. Its clips come from a GLB made in
 * memory and installed as a pack, so their names and lengths are known. The steps share one body
 * and depend on their order, as each begins in the state that the last one ended in.
 */
#include "world/avatar/anim/player_anim_driver.h"

#include <doctest/doctest.h>

#include "support/frame.h"
#include "support/glb_maker.h"
#include "support/pack_maker.h"

namespace {

// Clips of a second each.
std::string ClipsNamed(std::initializer_list<const char*> names) {
  GlbMaker glb;
  // All clips share these two accessors. The key times 0 and 1 are what makes each a second long.
  const int times = glb.Add(std::vector<float>{0, 1}, "SCALAR"), places = glb.Add(std::vector<Vec3>(2), "VEC3");
  std::string animations;
  for (const char* name : names)
    animations += fmt::format(R"({}{{"name": "{}", "samplers": [{{"input": {}, "output": {}}}],
        "channels": [{{"sampler": 0, "target": {{"node": 0, "path": "translation"}}}}]}})",
                              animations.empty() ? "" : ",", name, times, places);
  return glb.Make(fmt::format(R"("nodes":[{{"name":"hip"}}],"animations":[{}])", animations));
}

struct Body {
  // Made before the constructor's body runs, so the driver exists without clips until the pack is
  // installed and the controller applied.
  QelPlayerAnimDriver& driver = Node::Create("Body").Add<QelPlayerAnimDriver>();

  Body() {
    SetBuiltIn(OpenPack(
        {{"Chr/Anims/hero/clips.glb", ClipsNamed({"ANI_BREATH", "ANI_RUN", "ANI_SITDOWN", "ANI_STANDUP",
                                                  "ANI_NAKED_ATTACK_A0", "ANI_GREETING0", "ANI_DEAD_ROLL"})}}));
    REQUIRE(driver.ApplyGameplayController("hero"));
  }
  ~Body() {
    // The nodes go before the pack that their clips came from.
    Lifecycle::DestroyEverything();
    SetBuiltIn(nullptr);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Body, "what a body does ends by itself, and only a revival ends death") {
  using Driver = QelPlayerAnimDriver;
  // The lambdas capture nothing, which lets them be kept as plain function pointers. Moving a row
  // changes what it tests: the refused greeting needs the sitting before it, and the revival needs
  // the death.
  const struct {
    const char* what;
    void (*act)(Driver&);
    const char* begins;  // the state that shows at once, and the one two seconds later
    const char* ends;
  } steps[] = {
      {"a blow", [](Driver& d) { d.PlayAttack("ANI_NAKED_ATTACK_A0", 1, false); }, "ANI_NAKED_ATTACK_A0", "ANI_BREATH"},
      {"a pose", [](Driver& d) { d.PlayAttack("ANI_NAKED_ATTACK_A0", 1, true); }, "ANI_NAKED_ATTACK_A0",
       "ANI_NAKED_ATTACK_A0"},
      {"that a run ends", [](Driver& d) { d.UpdateLocomotion(5, true); }, "ANI_RUN", "ANI_BREATH"},
      {"sitting down", [](Driver& d) { d.PlaySitDown(); }, "ANI_SITDOWN", "ANI_SITDOWN"},
      {"no greeting from there", [](Driver& d) { d.PlayEmote(1); }, "ANI_SITDOWN", "ANI_SITDOWN"},
      {"standing up", [](Driver& d) { d.PlayStandUp(); }, "ANI_STANDUP", "ANI_BREATH"},
      {"a greeting", [](Driver& d) { d.PlayEmote(1); }, "ANI_GREETING0", "ANI_BREATH"},
      {"death", [](Driver& d) { d.PlayDeath(); }, "ANI_DEAD_ROLL", "ANI_DEAD_ROLL"},
      {"none of these wakes the dead",
       [](Driver& d) {
         // The body is dead from the row before, and each of these calls has to leave it so.
         d.PlayAttack("ANI_NAKED_ATTACK_A0", 1, false);
         d.PlayCast("ANI_NAKED_ATTACK_A0", 1);
         d.PlayEmote(1);
         d.PlaySitDown();
         d.PlayStandUp();
         d.InterruptAction();
         d.ClearCombatHold();
         d.PlayTargetStance();
         d.EndActionForMovement();
         d.UpdateLocomotion(5, true);
         // Loading the same controller again must not bring back the idle state either.
         d.ApplyGameplayController("hero");
       },
       "ANI_DEAD_ROLL", "ANI_DEAD_ROLL"},
      {"a revival does", [](Driver& d) { d.PlayRevive(); }, "ANI_BREATH", "ANI_BREATH"},
  };
  for (const auto& step : steps) {
    CAPTURE(step.what);
    step.act(driver);
    // Read before any frame has passed, so the new state has to show within the call itself.
    CHECK(driver.CurrentState() == step.begins);
    // Twenty frames of 0.1 s last twice as long as a clip, so whatever ends by itself has ended.
    for (int frame = 0; frame < 20; ++frame) {
      Frame(0.1);
      // Reports standing still in each frame, which ends the run but must not end sitting, a held
      // pose or death.
      driver.UpdateLocomotion(0, false);
    }
    CHECK(driver.CurrentState() == step.ends);
  }
}

TEST_CASE_FIXTURE(Body, "who sits down or stands up before the clips are there is seen so when they are") {
  // Sitting comes first, so that the second round really starts from a seated body.
  for (const bool sits : {true, false}) {
    // A name that the pack doesn't have is refused, which leaves the driver without clips for the
    // next call.
    CHECK_FALSE(driver.ApplyGameplayController("not loaded"));
    sits ? driver.PlaySitDown() : driver.PlayStandUp();
    CHECK(driver.ApplyGameplayController("hero"));
    CHECK(driver.IsSitting() == sits);
  }
}
