// Script commands for the own character in the world.
#include "boot/settings.h"
#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "model/units/player_state.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/map_fly_camera.h"
#include "world/orbit_camera.h"
#include "world/units/combat_controller.h"
#include "world/units/gameplay_camera.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"
#include "world/world_bootstrap.h"

namespace {

// Lets the helpers below return references: a missing part ends the command with a script error.
// They look the part up at each call, so nothing here keeps a reference from before the character
// left the world.
template <class T>
T& InWorld(T* part) {
  if (!part) throw ScriptError("the character isn't in the world");
  return *part;
}

QelLocalPlayer& Player() { return InWorld(QelLocalPlayer::Find()); }
CameraMMO& Rig() { return InWorld(CameraMMO::Instance()); }
Vec3 At() { return Player().node().WorldPos(); }

void Walk(Script& script, ScriptWords words) {
  constexpr double kLookEvery = 0.3;
  constexpr float kStuck = 0.02f;
  Player().SetCombatMoveTarget({words[0].Number(), 0, words[1].Number()});
  const double end = Clock::Game() + 6 * script.timeout;
  // The infinite start makes the first distance infinite, so the loop takes at least one real
  // sample before it can decide that the character has stopped.
  for (Vec3 before(INFINITY); glm::distance(before, At()) > kStuck; script.Pass(kLookEvery)) {
    if (Clock::Game() > end) throw ScriptError("it is still on its way");
    before = At();
  }
  Player().ClearCombatMoveTarget();
}

// Where a point of the ground lies as the camera sees it: x metres to the right of the character, y metres ahead.
Vec2 SeenFromCharacter(float x, float z) {
  // Turns the way on the ground by the camera's yaw. At a yaw of 90 degrees the cosine is 0 and
  // the sine 1, so a point 5 metres along x, a way of (5, 0), comes out as (0, 5): straight ahead.
  const Vec2 way(x - At().x, z - At().z);
  const float yaw = glm::radians(Rig().Yaw());
  return {way.x * std::cos(yaw) - way.y * std::sin(yaw), way.x * std::sin(yaw) + way.y * std::cos(yaw)};
}

// Walks by a finger on the joystick instead of a move target. The direction is worked out anew in
// each round, because both the character and the camera may have moved since the last one.
void Steer(Script& script, ScriptWords words) {
  constexpr float kNearEnough = 0.5f;
  constexpr float kPush = 0.08f;  // of the screen's height; the run lock lies beyond
  const auto way = [x = words[0].Number(), z = words[1].Number()] { return SeenFromCharacter(x, z); };
  const Vec2 middle = script.Find({"JoystickArea"}).at;
  const double end = Clock::Game() + 6 * script.timeout;
  Vec2 finger = middle;
  const auto touch = [&](TouchPhase phase) {
    script.Do({.kind = InputEvent::Kind::Touch, .touch = {.pos = finger, .phase = phase}});
  };
  // The finger goes down in the middle of the joystick first, so that the moves that follow are a
  // drag away from its centre.
  touch(TouchPhase::Began);
  while (glm::length(way()) > kNearEnough) {
    if (Clock::Game() > end) throw ScriptError(fmt::format("it has come as far as {:.1f}, {:.1f}", At().x, At().z));
    // Normalizing makes the push equally long at any distance: on a screen 720 high it is 0.08 *
    // 720 = 57.6 from the middle. The loop's condition keeps the way longer than half a metre, so
    // a zero vector is never normalized.
    finger = middle + glm::normalize(way()) * kPush * Device::ScreenSize().y;
    touch(TouchPhase::Moved);
  }
  touch(TouchPhase::Ended);
}

void Act(Script& script, ScriptWords words) {
  // The table is built once, but each entry calls Player() only when it runs, so it finds the
  // character of that moment.
  static const std::map<std::string, void (*)()> kActions = {
      {"sit", [] { Player().ToggleSitStand(); }},
      {"walk", [] { Player().ToggleRunWalk(); }},
      {"view", [] { Player().CycleCamera(); }},
      {"attack", [] { Player().ToggleAttack(); }},
      {"stop-attack", [] { Player().Combat()->EndContinuousAttack(false); }},
      {"collect", [] { Player().Loot()->TryCollectNearby(); }},
  };
  const auto action = kActions.find(words[0].text);
  if (action == kActions.end()) throw ScriptError("there is no such action");
  action->second();
  script.Frame();
}

// The mouse turns the camera while its right button is held.
void Look(Script& script, ScriptWords words) {
  constexpr int kRight = 1, kSteps = 10;
  const Vec2 from = script.Find(words[0]).at, to = script.Find(words[1]).at;
  const auto move = [&](int step) {
    // Ten equal steps, each with a frame of its own, make a drag instead of one jump: from x 100
    // to x 300, step 3 lies at 160.
    const Vec2 at = glm::mix(from, to, float(step) / kSteps);
    PostInput({.kind = InputEvent::Kind::MouseMove, .touch = {.pos = at}});
    script.Frame();
  };
  // The pointer is brought to the start before the button goes down, so the way there doesn't turn
  // the camera.
  move(0);
  PostInput({.kind = InputEvent::Kind::MouseButton, .button = kRight, .down = true});
  for (int step = 1; step <= kSteps; ++step) move(step);
  PostInput({.kind = InputEvent::Kind::MouseButton, .button = kRight});
  script.Frame();
}

// What drives the world's camera: its orbit rig, the own character without a rig, or nobody but the keys.
void UseCamera(Script& script, ScriptWords words) {
  Camera& camera = *QelWorldBootstrap::Ensure().WorldCamera;
  // The flight goes first whatever was asked for, so that it can't go on moving the camera beside
  // the orbit rig or the character.
  if (const auto flight = camera.node().Get<CameraManager>()) Destroy(*flight);
  if (words[0].text == "orbit") {
    // Bind gets the character's own heading, turned from radians into degrees.
    Player().GameCamera()->Bind(&camera, nullptr, glm::degrees(Player().WireYawRad()));
  } else {
    // Without the rig, `own` leaves the character's camera enabled, while `free` disables it and
    // adds the flight in its place.
    if (const auto rig = camera.node().Get<CameraMMO>()) Destroy(*rig);
    Player().GameCamera()->SetEnabled(words[0].text == "own");
    if (words[0].text == "free") camera.node().Add<CameraManager>();
  }
  script.Frame();
}

const ScriptCommand kCommands[] = {
    {"walk", "X Z", Walk},
    {"steer", "X Z", Steer},
    {"player", "ACTION", Act},
    {"camera", "orbit|own|free", UseCamera},
    {"look", "FROM TO", Look},
    {"finger-camera", "on|off", [](Script&, ScriptWords words) { QelSettings::FingerCamera = words[0].text == "on"; }},
};

const ScriptValue kValues[] = {
    {"me.dead", [] { return QelPlayerState::Current().IsDead; }},
    {"player.x", [] { return At().x; }},
    {"player.y", [] { return At().y; }},
    {"player.z", [] { return At().z; }},
    {"player.attacks", [] { return Player().Combat()->ContinuousAttack(); }},
    {"camera.yaw", [] { return Rig().Yaw(); }},
    {"camera.pitch", [] { return Rig().Pitch(); }},
    {"camera.distance", [] { return Rig().distance; }},
    {"camera.height", [] { return InWorld(QelWorldBootstrap::Ensure().WorldCamera.get()).node().WorldPos().y; }},
};

}  // namespace
