/*
 * Runs QelFxMgr and the parts of its effects on a small world with tables and prefabs written here
 * as text. An effect id leads through the EFFECT table to a bundle; the manager starts it, moves
 * it with its unit, ends it and keeps it for reuse. The cases follow that path through limits,
 * flights, fading and drawing, and then turn to weapon glows, shining items, plug effects and the
 * hunter's sign. Much of the time is driven by calling Tick directly, and where timers or scene
 * objects matter, by whole frames.
 */
#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/render/render.h"
#include "fx/fx_board_parts.h"
#include "fx/fx_camera_shake.h"
#include "fx/fx_mgr.h"
#include "fx/fx_particle_part.h"
#include "fx/fx_plug_runner.h"
#include "fx/fx_table.h"
#include "fx/fx_weapon_glow.h"
#include "fx/genie_fx.h"
#include "fx/item_shine.h"
#include "fx/weapon_glow_applier.h"
#include "model/items/item_database.h"
#include "support/frame.h"
#include "support/game_tables.h"
#include "support/ground.h"
#include "world/npc/npc_symbol_fx.h"

namespace {

constexpr int32_t kFlash = 1;    // fades in for 0.5 s, stays 1.5 s, fades out for 1 s
constexpr int32_t kEndless = 2;  // one board, until it is stopped
constexpr int32_t kOnce = 3;     // restarts when it is there already
constexpr int32_t kSparks = 4;
// The last digit tells the two staffs apart: both belong to the base item 110040000, with 1000001
// and 1000002 as their rows in ITEM_EXTENSION.
constexpr uint32_t kStormStaff = 110040001;
constexpr uint32_t kReverseStaff = 110040002;

std::string BundleText(std::string_view renderer, std::string_view part) {
  // Doubled braces are single ones in the result. The renderer and the part are lists of members
  // without braces of their own, and both end up on the child that the bundle names as its part.
  return fmt::format(R"({{"name":"fx","components":[{{"type":"QelFxBundle","parts":["/fx/Part"]}}],)"
                     R"("children":[{{"name":"Part","components":[{{{}}},{{{}}}]}}]}})",
                     renderer, part);
}

std::string BoardText(std::string_view times) {
  return BundleText(
      R"("type":"QelFxQuad")",
      fmt::format(R"("type":"QelFxBillboardPart","meshRenderer":"/fx/Part","numTex":1,"texLoop":true,{})", times));
}

// The tables come before the manager, so they are there when it is made. Rows 5 to 7 lead to a
// bundle that doesn't exist, to broken JSON and to an object without a bundle. Rows 1, 3 and 63
// share the flash prefab.
struct Effects {
  GameTables tables{
      {{"EFFECT", R"([{"EffectID":1,"FileName_0":"fx\\flash.fxb"},{"EffectID":2,"FileName_0":"fx\\1\\End less.xml"},
                      {"EffectID":3,"FileName_0":"flash","Duplicate":1},{"EffectID":4,"FileName_0":"sparks"},
                      {"EffectID":5,"FileName_0":"nowhere"},{"EffectID":6,"FileName_0":"cut"},{"EffectID":7,"FileName_0":"bare"},
                      {"EffectID":61,"FileName_0":"1\\end_less"},{"EffectID":63,"FileName_0":"flash"}])"},
       {"ITEM_ORG", R"([{"ItemID":110040000,"Ext":1,"Kind":110,"Slot":3,"Effect2":41000}])"},
       {"ITEM_EXTENSION", R"([{"ItemIndex":1000001,"EffectID":2,"LightningDamage":5,"FireDamage":3},
                              {"ItemIndex":1000002,"ItemType":11}])"}},
      {QelFxTable::Invalidate, QelItemDatabase::Invalidate},
      {{"Fx/Bundles/root/flash.prefab", BoardText(R"("fadeIn":0.5,"life":1.5,"fadeOut":1)")},
       {"Fx/Bundles/1/end_less.prefab", BoardText(R"("fadeOut":0.2,"sizeX":2,"radius":1)")},
       {"Fx/Bundles/root/genie_alllll.prefab", BoardText(R"("life":0)")},
       {"Fx/Bundles/root/sparks.prefab",
        BundleText(
            R"("type":"ParticleSystem","burst":100,"rate":0)",
            R"("type":"QelFxParticlePart","system":"/fx/Part","life":0.05,"numParticle":40,"emitType":1,"distanceNumFix":true)")},
       {"Fx/Bundles/root/ring.prefab",
        BundleText(R"("type":"MeshRenderer")",
                   R"("type":"QelFxBottomBoardPart","meshRenderer":"/fx/Part","numTex":1,"sizeX":0.4,"sizeZ":0.4)")},
       {"Fx/Bundles/root/cut.prefab", R"({"name":"fx","compon)"},
       {"Fx/Bundles/root/bare.prefab", R"({"name":"bare"})"}}};
  QelFxMgr& effects = QelFxMgr::Ensure();
  Node& world = Node::Create("World");
  Node& hero = Node::Create("Hero", &world);
  Camera& camera = Node::Create("Eye", &world).Add<Camera>();

  Effects() {
    // The component types in the prefabs have to be known before the first one is loaded.
    RegisterScene3d();
    RegisterFx();
    camera.node().SetPos({0, 0, -10});
    QelFxActor::CameraOverride = camera;
  }
  ~Effects() {
    Destroy(world);
    Destroy(effects.node());
    Lifecycle::FreeDestroyed();
  }
  void Run(float seconds) {
    // Steps of a hundredth of a second: Run(0.1) makes 10 ticks. Rounding keeps a product just
    // below a whole number from losing a step. The clock itself doesn't move.
    for (int i = 0; i < int(std::lround(seconds * 100)); ++i) effects.Tick(0.01f);
  }
  // An effect worn by the hero: it loops, follows him, and PinLive keeps it from giving way with
  // the ordinary ones.
  QelFxBundle* Worn() {
    return effects.Trigger(
        {.FxId = kEndless, .MoveType = QelFxBundle::MoveNone, .Follow = hero, .Looping = true, .PinLive = true});
  }
  bool AllDistinct() const {
    std::set<QelFxBundle*> distinct;
    // The set drops repeats, so a bundle that is listed twice makes it smaller than the list.
    for (const Ref<QelFxBundle>& bundle : effects.Live()) distinct.insert(bundle.get());
    return distinct.size() == effects.Live().size();
  }
};

bool Near(Vec3 a, Vec3 b) { return glm::distance(a, b) < 0.02f; }

}  // namespace

TEST_CASE("an effect's file name leads to its places in the packs") {
  using Paths = std::vector<std::string>;
  const Paths swordFire = {"Fx/Bundles/root/sword_fire", "Fx/Bundles/1/sword_fire"};
  // A leading fx folder and the extension go, and blanks and inner dots become underscores. A
  // folder named 1 gives two places, with root tried first, but 12 stays part of the path. Dots
  // turned into underscores also keep ".." from climbing. A path without a name has no places.
  const std::pair<std::string_view, Paths> cases[] = {
      {"fx\\1\\Sword Fire.fxb", swordFire},
      {" /FX/1/Sword Fire.XML", swordFire},
      {"fx\\a.b+ç.fxb", {"Fx/Bundles/root/a_b+ç"}},
      {"12\\x", {"Fx/Bundles/root/12/x"}},
      {"..\\up", {"Fx/Bundles/root/__/up"}},
      {"fx\\.fxb", {}},
      {"\\\\", {}},
  };
  for (const auto& [file, paths] : cases) CHECK(QelFxPaths::ResourceCandidates(file) == paths);
}

TEST_CASE_FIXTURE(Effects, "an effect whose row or bundle is missing or broken plays nothing and is reported once") {
  int lines = 0;
  const LogListener listener([&](LogLevel, std::string_view text) { lines += text.starts_with("[Fx]"); });
  for (const int32_t fxId : {5, 6, 7, 8}) {
    CAPTURE(fxId);
    lines = 0;
    // Three tries for each id, but only the first may write a line.
    for (int i = 0; i < 3; ++i) CHECK_FALSE(effects.Trigger(fxId, hero));
    CHECK(lines == 1);
  }
  CHECK(effects.node().Children().empty());
}

TEST_CASE_FIXTURE(Effects, "ended effects wait in a pool of eight, and come back shown whatever was done to them") {
  for (int i = 0; i < 12; ++i) effects.Trigger(kFlash, hero)->node().SetActive(false);
  // A flash lasts 0.5 + 1.5 + 1 = 3 seconds, so all twelve have ended. Eight stay in the pool and
  // the rest are dropped.
  Run(3.1f);
  CHECK(effects.Live().empty());
  CHECK(effects.node().Children().size() == 8);

  // kOnce uses the same bundle as kFlash, so it gets one of the pooled objects, which was hidden
  // by hand above and must be visible again.
  QelFxBundle* once = effects.Trigger(kOnce, hero, hero);
  CHECK(once->node().Active());
  Run(1);
  CHECK(effects.Trigger(kOnce, hero, hero) == once);
  CHECK(once->Life == 0);
  // Another target makes it a different effect, so the running one isn't restarted. It comes from
  // the pool too, and the number of children stays at 8.
  CHECK(effects.Trigger(kOnce, hero, world) != once);
  CHECK(effects.node().Children().size() == 8);
}

TEST_CASE_FIXTURE(Effects, "in a crowd the oldest effect gives way, but worn ones only when there are 160") {
  const Ref<QelFxBundle> first = Worn();
  // Objects are used again for later effects, so a serial tells which effect it is, where a
  // pointer wouldn't.
  const int32_t firstSerial = first->Serial;
  const int32_t oldestFlash = effects.Trigger(kFlash, hero)->Serial;
  // With the worn one this would make 81. The limit is 80, so the oldest flash goes, although the
  // worn effect is older.
  for (int i = 0; i < 79; ++i) effects.Trigger(kFlash, hero);
  CHECK(effects.Live().size() == 80);
  CHECK(effects.Live()[1]->Serial == oldestFlash + 1);
  // Now 160 are worn. The flashes have all given way, and the next worn one pushes out the first.
  for (int i = 0; i < 159; ++i) Worn();
  CHECK(effects.Live().size() == 160);
  CHECK(effects.Live()[0]->Serial == firstSerial);
  Worn();
  CHECK(effects.Live().size() == 160);
  CHECK(effects.Live()[0]->Serial != firstSerial);
}

TEST_CASE_FIXTURE(Effects, "the mark above an NPC outlasts a fight beside it") {
  hero.Add<QelNpcSymbolFxHost>().EnsureFx(kEndless);
  const int32_t mark = effects.Live()[0]->Serial;
  // The mark is the oldest effect here. If it counted as an ordinary one, the eightieth flash
  // would remove it.
  for (int i = 0; i < 80; ++i) effects.Trigger(kFlash, hero);
  CHECK(effects.Live()[0]->Serial == mark);
}

TEST_CASE_FIXTURE(Effects, "what a flight starts on arrival never takes over the flight's own object") {
  // The flight is started first and is the oldest, so it would be the first choice for giving way
  // while its own callback is running.
  QelFxBundle* flight = effects.TriggerBundleAt(kEndless, hero, -1, {0, 0, 0.1f}, 0, QelFxBundle::MoveFixed);
  std::vector<QelFxBundle*> started;
  flight->OnArrived = [&] {
    for (int i = 0; i < 3; ++i) started.push_back(effects.Trigger(kEndless, hero));
  };
  // Together with the flight 80 are live, so each of the three starts on arrival pushes out
  // another effect. The flight's own end then leaves 79.
  for (int i = 0; i < 79; ++i) effects.Trigger(kEndless, hero);
  Run(0.02f);
  REQUIRE(started.size() == 3);
  for (const QelFxBundle* bundle : started) CHECK((bundle != flight && bundle->IsAlive()));
  CHECK(effects.Live().size() == 79);
  // Once the callback is over, the flight's object is free and is the next to be used. If it had
  // been put back twice, the second start would get the same object, and AllDistinct would notice.
  CHECK(effects.Trigger(kEndless, hero) == flight);
  effects.Trigger(kEndless, hero);
  CHECK(AllDistinct());
}

TEST_CASE_FIXTURE(Effects, "flights arrive in their time, or end after 35 metres") {
  struct Flight {
    int32_t moveType;
    float distance;
    float seconds;
    bool arrives;
  };
  // Fixed flights cover 10 metres in 0.5 seconds, that is 20 a second; 35 metres are then used up
  // after 35 / 20 = 1.75 seconds. A curved flight over no distance still takes a moment.
  const Flight flights[] = {{.moveType = QelFxBundle::MoveFixed, .distance = 10, .seconds = 0.5f, .arrives = true},
                            {.moveType = QelFxBundle::MoveFixed, .distance = 50, .seconds = 1.75f, .arrives = false},
                            {.moveType = QelFxBundle::MoveCurve, .distance = 9.8f, .seconds = 1.41f, .arrives = true},
                            {.moveType = QelFxBundle::MoveCurve, .distance = 0, .seconds = 0.05f, .arrives = true}};
  for (const Flight& flight : flights) {
    CAPTURE(flight.distance);
    bool arrived = false;
    QelFxBundle* bundle = effects.TriggerBundleAt(kEndless, hero, -1, {flight.distance, 0, 0}, 0, flight.moveType);
    bundle->OnArrived = [&] { arrived = true; };
    // The bundle must be alive 0.03 seconds before its time and gone 0.03 seconds after it, which
    // leaves a few ticks of play on either side.
    Run(flight.seconds - 0.03f);
    CHECK(bundle->IsAlive());
    Run(0.06f);
    CHECK_FALSE(bundle->IsAlive());
    CHECK(arrived == flight.arrives);
  }

  Node& boar = Node::Create("Boar", &world);
  boar.SetPos({0, 0, 10});
  const QelFxBundle* homing = effects.TriggerBundle(kEndless, hero, -1, boar, -1, 0, QelFxBundle::MoveFlex);
  // The target moves after the start, and the effect has to end up where it is now, not where it
  // was.
  boar.SetPos({8, 0, 0});
  Run(0.5f);
  CHECK(homing->Pos == boar.Pos());
}

TEST_CASE_FIXTURE(Effects, "an effect follows its unit, rests while that is far away, and fades when it is gone") {
  const QelFxBundle* worn = Worn();
  hero.SetPos({3, 0, 0});
  Run(0.1f);
  CHECK(worn->Pos == hero.Pos());
  hero.SetPos({0, 0, 31});
  Run(1);
  // Only the first 0.1 seconds count. During the second in which the hero is far away, the
  // effect's life stands still.
  CHECK(worn->Life == doctest::Approx(0.1));
  Destroy(hero);
  Run(0.1f);
  // The bundle fades out for 0.2 seconds, so it is still there after 0.1 and has left the list
  // after another 0.2.
  CHECK(worn->State == QelFxBundleState::Dying);
  Run(0.2f);
  CHECK(effects.Live().empty());
}

TEST_CASE_FIXTURE(Effects, "a timed stop for a unit that is gone leaves the effects of others alone") {
  const QelFxBundle* other = effects.Trigger(kEndless, world);
  const QelFxBundle* timed = effects.Trigger(kEndless, camera.node());
  effects.StopAfter(kEndless, hero, 0);
  effects.StopAfter(kEndless, camera.node(), 0);
  // The hero goes while his stop is still waiting. A stop that has lost its unit must not be taken
  // as one for any unit.
  Destroy(hero);
  Clock::Skip(0.15);
  Frame();
  CHECK(other->State == QelFxBundleState::Live);
  // This stop was asked for in the same way, and shows that the timers did run.
  CHECK(timed->State != QelFxBundleState::Live);
}

TEST_CASE_FIXTURE(Effects, "boards fade in and out, face the camera, and lie on the ground") {
  const auto flash = effects.Trigger(kFlash, hero)->node().Below<QelFxBillboardPart>();
  // The times add up: 0.25 is halfway through fading in, 1.25 lies in the full stretch, and 2.75
  // has 0.25 of the last second left.
  for (const auto& [seconds, alpha] : {std::pair(0.25f, 0.5f), {1.f, 1.f}, {1.5f, 0.25f}}) {
    Run(seconds);
    CHECK(std::abs(flash->Alpha() - alpha) < 0.02f);
  }
  Run(0.3f);
  CHECK_FALSE(flash->meshRenderer->IsEnabled());

  camera.node().SetPos({-10, 0, 0});
  camera.node().SetRot(Yaw(90));
  const auto quad = effects.Trigger(kEndless, hero)->node().Below<QelFxQuad>();
  Run(0.01f);
  // The camera now looks along x from -10. The radius of 1 brings the board one metre towards it,
  // and the width of 2 lies along z.
  CHECK(Near(quad->Bounds().Center(), {-1, 0, 0}));
  CHECK(Near(quad->Bounds().Size(), {0, 1, 2}));

  TestGround ground;
  ground.Quads({Ramp({-4, -4}, {4, 4}, 0, 4)});
  // The mesh is set on the loaded prefab itself, before the first effect is made from it, so the
  // copy has it.
  QelFxTable::LoadPrefab("ring")->Source().Below<MeshRenderer>()->mesh = Mesh::Plane();
  const auto ring =
      effects.TriggerFile("ring", {.MoveType = QelFxBundle::MoveNone, .Follow = hero})->node().Below<MeshRenderer>();
  Run(0.01f);
  // The plane is 10 wide, and 0.4 of it covers -2 to 2. The ramp is 1 to 3 high there, and the
  // board floats 0.1 above it.
  CHECK(Near(ring->Bounds().min, {-2, 1.1f, -2}));
  CHECK(Near(ring->Bounds().max, {2, 3.1f, 2}));
}

TEST_CASE_FIXTURE(Effects, "particles thin out with distance, and a slow frame doesn't swallow their burst") {
  for (const auto& [distance, count] : {std::pair(10.f, 40), {60.f, 25}, {80.f, 1}}) {
    camera.node().SetPos({0, 0, -distance});
    const auto system = effects.Trigger(kSparks, hero)->node().Below<ParticleSystem>();
    // One tick of 0.2 seconds is longer than the part's life of 0.05, so the burst has to be sent
    // before the end is noticed.
    effects.Tick(0.2f);
    CHECK(system->Count() == count);
    CHECK(system->IsEnabled() == (distance < 75));
  }
}

TEST_CASE_FIXTURE(Effects, "a bundle that stands in a scene loops where it is") {
  // The prefab is put into the world without the manager's Trigger. It plays on after 7 seconds,
  // though one round takes 3, and never enters the list of live effects.
  Node& torch = QelFxTable::LoadPrefab("flash")->Make(&world);
  torch.SetPos({4, 0, 0});
  Frame();
  Run(7);
  CHECK(torch.Get<QelFxBundle>()->IsAlive());
  CHECK(torch.Pos() == Vec3(4, 0, 0));
  CHECK(effects.Live().empty());
}

TEST_CASE_FIXTURE(Effects, "the camera shakes only while it draws, and comes to rest") {
  const Vec3 rest = camera.node().Pos();
  float farthest = 0;
  float last = 0;
  QelFxCameraShake::Start(1, 0.3f);
  for (int frame = 0; frame < 130; ++frame) {
    Clock::NextFrame(1.0 / 60);
    // The camera is moved just before it draws and put back right after. Other code that reads its
    // position between frames must find it at rest.
    Camera::beforeCull(camera);
    last = std::abs(camera.node().Pos().y);
    farthest = std::max(farthest, last);
    Camera::afterRender(camera);
    REQUIRE(camera.node().Pos() == rest);
    // After 17 frames 0.283 seconds have passed, still less than the 0.3 that the shake waits.
    if (frame == 16) CHECK(farthest == 0);
  }
  CHECK(std::abs(farthest - 0.22f) < 0.02f);
  CHECK(last == 0);
}

TEST_CASE_FIXTURE(Effects, "a weapon glows in its element, fitted to its plane, for as long as the glow is shown") {
  const auto fx = QelWeaponGlowApplier::Resolve(kStormStaff);
  // The staff has both lightning and fire damage, yet it gets a single main effect. The 0 means
  // that there is none for the tail.
  CHECK(std::tuple(fx.Main, fx.Tail, fx.Hit) == std::tuple(61, 0, 63));

  Node& plug = Node::Create("Plug_RH_staff", &hero);
  Node::Create("Trail_fx", &plug);
  auto& plane = Node::Create("Untitled_fx (2)", &plug).Add<MeshRenderer>();
  plane.mesh = std::make_shared<Mesh>();
  // The mesh has no vertices; its bounds are set by hand, because the glow is fitted to them.
  plane.mesh->bounds = {{0, 0, 0}, {0.1f, 1.2f, 0.02f}};
  const auto glow = [&] { return plane.node().Below<QelFxBundle>(); };
  // Dressing twice must not leave two glows; the count of live effects below shows it.
  for (int i = 0; i < 2; ++i) QelWeaponGlowApplier::Apply(hero, kStormStaff, 0, nullptr, nullptr);
  Run(0.1f);
  CHECK_FALSE(plane.IsEnabled());
  CHECK(effects.Live().size() == 1);
  REQUIRE(glow());
  // The glow is 1.35 times the plane: 0.1 becomes 0.135 and 1.2 becomes 1.62, while the depth
  // stays 1.
  CHECK(Near(glow()->node().Scale(), {0.135f, 1.62f, 1}));
  QelWeaponGlowApplier::SetHidden(hero, true);
  CHECK_FALSE(glow());
  QelWeaponGlowApplier::SetHidden(hero, false);
  CHECK(glow());
  Destroy(hero);
  Run(0.1f);
  CHECK(effects.Live().empty());
}

TEST_CASE_FIXTURE(Effects, "reverse items shine, with one set of materials however often they are dressed") {
  auto& blade = hero.Add<MeshRenderer>();
  const auto bare = Material::Make("Qel/Character");
  // The first material is a copy, so the texture set on it doesn't reach bare. Bare has no texture
  // and must be left as it is.
  blade.shared = {bare->Copy(), bare};
  blade.shared[0]->Set("_MainTex", Texture::Make(1, 1));
  QelItemShine::Apply(blade, kReverseStaff);
  const MaterialList first = blade.shared;
  QelItemShine::Apply(blade, kReverseStaff);
  // The lists are equal only if the second call made no further materials.
  CHECK(blade.shared == first);
  CHECK(first[0]->Shader() == "Qel/ItemShine");
  CHECK(first[1] == bare);
  // A staff that isn't a reverse item takes the pulse away again.
  QelItemShine::Apply(blade, kStormStaff);
  CHECK_FALSE(hero.Get<QelItemShinePulse>());
}

TEST_CASE_FIXTURE(Effects, "a character's plug effects stop with it, but not a bundle that serves another by now") {
  QelFxPlugTable table;
  // The empty first part keeps its index, so the third one hangs on FxPlug_2. The look's plug is
  // found by its bare name, without folder, endings or regard for capitals.
  table.entries = {{.plug = "Golem", .parts = {{}, {.bundle = "flash"}, {.bundle = "1\\end_less", .scale = 2}}}};
  table.looks = {{.lookId = 7, .plug = "Chr\\golem.v2.plug"}};
  hero.Add<QelFxPlugRunner>().Set(table.FindForLook(7));
  CHECK(hero.Child("FxPlug_2"));
  Run(3.1f);
  CHECK(effects.Live()[0]->FxScale() == 2);
  // The plug's flash has ended after 3 seconds and its object is back in the pool, from where this
  // start takes it. The runner may still know that object, but must not stop it now.
  const QelFxBundle* reused = effects.Trigger(kFlash, world);
  hero.SetActive(false);
  Run(0.1f);
  CHECK(hero.Children().empty());
  REQUIRE(effects.Live().size() == 1);
  CHECK(effects.Live()[0] == reused);
}

TEST_CASE_FIXTURE(Effects, "a hunter has one sign, which the manager leaves alone") {
  for (int i = 0; i < 2; ++i) QelGenieFx::Show(hero);
  Frame();
  REQUIRE(hero.Children().size() == 1);
  // The sign hangs below the hero and the bundle isn't running, so no limit or timer of the
  // manager can end it; Hide does.
  CHECK_FALSE(hero.Below<QelFxBundle>()->IsAlive());
  QelGenieFx::Hide(hero);
  CHECK(hero.Children().empty());
}
