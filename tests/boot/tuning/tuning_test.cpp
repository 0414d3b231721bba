/*
 * Checks what keeps the game fluent on a phone: display settings within the device's means, a cap
 * on the frame rate, merged body parts and fewer active colliders. Phone provides a stage that
 * passes for a mobile device and afterwards resets the static state the tests touch. Time is given
 * by hand or skipped, and pictures are compared before and after merging.
 */
#include <doctest/doctest.h>

#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "boot/tuning/crowd_collision.h"
#include "boot/tuning/crowd_skin.h"
#include "boot/tuning/frame_hitch_watch.h"
#include "boot/tuning/mobile_visuals.h"
#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/render/cloth.h"
#include "engine/render/quality.h"
#include "support/stage3d.h"

namespace {

struct Phone : Stage3d {
  // Members are set up before the constructor's body runs, so this copy still holds the real
  // facts.
  Device::Facts before = Device::Edit();
  Camera& camera = *First<Camera>();

  Phone() {
    Device::Edit().mobile = true;
    // One megabyte above the 3072 that already count as little memory below.
    Device::Edit().memoryMb = 3073;
    camera.node().mainCamera = true;
  }
  // doctest runs a test case anew for each subcase, so what one of them sets has to be undone here
  // before the next.
  ~Phone() {
    Device::Edit() = before;
    QelCrowdCollision::Clear();
    QelSettings::ResetDisplay();
    QelSettings::LimitView = false;
    QelSettings::FogDistance = 140;
    QelMobilePerf::ViewDistanceScale = 1;
    quality = {};
  }
};

// A coloured square on the last of its bones.
Ref<SkinnedRenderer> Part(Node& body, Color color, Vec3 offset, std::vector<Ref<Node>> bones) {
  auto& part = Node::Create("Part", &body).Add<SkinnedRenderer>();
  part.node().SetPos(offset);
  part.node().SetScale(Vec3(0.5f));
  // A copy, because the colours and weights set below must not reach other users of the quad.
  part.mesh = Mesh::Quad()->Copy();
  part.mesh->colors = std::vector<Color>(4, color);
  part.mesh->weights = std::vector<SkinWeight>(4, {.bone = {uint16_t(bones.size() - 1)}});
  // Taken after the part is placed and scaled. With its bone at the origin the part appears just
  // where it stands; moving the bone moves it from there.
  part.mesh->bindPoses = std::vector<Mat4>(bones.size(), part.node().World());
  part.bones = std::move(bones);
  part.shared = {Material::Make("Sprites/Default")};
  return part;
}

}  // namespace

TEST_CASE("the settings reach the lens, the fog and the sun, within what the device can do") {
  Phone phone;
  auto& sun = Node::Create("Sun").Add<Light>();
  QelMobileVisuals::Ensure().Apply(phone.camera, sun);
  // Both values are beyond what the phone gets. They must end at its limits: hard shadows up to
  // 20, and a mip limit of 3.
  QelSettings::GeneralQuality = 9;
  QelSettings::TextureQuality = -1;
  QelSettings::ApplyAll();
  CHECK(quality.shadows == Quality::Shadows::Hard);
  CHECK(quality.shadowDistance == 20);
  CHECK(quality.textureMipLimit == 3);
  CHECK(quality.renderScale == doctest::Approx(0.7));
  CHECK(sun.shadows);
  CHECK(environment.fogEnd == 110);
  CHECK(phone.camera.node().Get<PostEffect>());

  SUBCASE("a limited view") {
    QelSettings::LimitView = true;
    QelSettings::ApplyAll();
    CHECK(phone.camera.farClip == 55);
    // The fog moves in with the view: 24.75 is 0.45 of 55.
    CHECK(environment.fogStart == doctest::Approx(24.75));
  }
  SUBCASE("little memory") {
    Device::Edit().memoryMb = 3072;
    QelSettings::ApplyAll();
    CHECK(phone.camera.farClip == 80);
    CHECK_FALSE(sun.shadows);
  }
  SUBCASE("a baked sun") {
    // A sun with a baked share is dimmed and casts no live shadows, even with enough memory.
    sun.bakedIntensity = 0.5f;
    QelSettings::ApplyAll();
    CHECK(sun.intensity == 0.85f);
    CHECK_FALSE(sun.shadows);
  }
}

TEST_CASE("the governor caps a slow device, probes every eight seconds, and lets go when the device has recovered") {
  FrameRateGovernor governor;
  double now = 0;
  // Plays frames of equal length and collects the rates the governor asks for. The time runs on
  // from call to call, so the order of the checks below matters.
  auto run = [&](double seconds, double frame, int target = 60, bool crowdMode = true) {
    std::vector<int> rates;
    for (double end = now + seconds; now < end; now += frame)
      if (auto rate = governor.Tick(now, frame, target, crowdMode)) rates.push_back(*rate);
    return rates;
  };
  // 0.05 is 20 frames a second, yet with a target of 30 there is nothing to lower.
  CHECK(run(5, 0.05, 30).empty());
  CHECK(run(0.9, 0.05).empty());
  // The cap comes only after lasting slowness: not within 0.9 seconds, but within 1.2.
  CHECK(run(0.3, 0.05) == std::vector{30});
  // Nine seconds hold one probe: up to 60, and back to 30 because 0.025 is only 40 frames a
  // second.
  CHECK(run(9, 0.025) == std::vector{60, 30});  // too fast to be capped, too slow to be let go
  // Now the frames are fast enough, so no 30 follows.
  SUBCASE("by a probe") { CHECK(run(30, 0.016) == std::vector{60, 60}); }
  // Leaving crowd mode lifts the cap without waiting for a probe, although the frames are still
  // slow.
  SUBCASE("by the setting") { CHECK(run(1, 0.05, 60, false) == std::vector{60}); }
}

TEST_CASE("a merged body looks like its parts, in any pose") {
  Phone phone;
  Node& body = Node::Create("Body");
  Node& hip = Node::Create("Hip", &body);
  Node& hand = Node::Create("Hand", &hip);
  std::vector parts{Part(body, Rgb(0xFF0000), {-0.5f, 0, 0}, {hip}),
                    Part(body, Rgb(0x00FF00), {0.5f, 0, 0}, {hip, hand}),
                    Part(body, Rgb(0x0000FF), {0, -0.5f, 0}, {hand})};
  // Cloth keeps a part out of the merging even when it is switched off.
  parts[2]->node().Add<Cloth>().SetEnabled(false);
  // Moved after the bind poses were taken, so the pictures show a pose and not the rest position.
  hand.SetPos({0, 0.25f, 0});
  auto separate = phone.Draw();
  auto& skin = body.Add<QelCrowdSkin>();
  CHECK_FALSE(skin.TryCombine(std::span(parts).last(2)));  // cloth stays out, and one part is too few

  REQUIRE(skin.TryCombine(parts));
  auto merged = body.Child("CrowdSkin")->Get<SkinnedRenderer>();
  // Two parts use the hip, but the merged skin lists it once.
  CHECK(merged->bones == std::vector<Ref<Node>>{hip, hand});
  CHECK(merged->node().Pos() == parts[1]->node().Pos());
  CHECK_FALSE(parts[0]->IsEnabled());
  // Only the pose brings green here: the middle square reached from -0.25 to 0.25 in height and
  // now, 0.25 higher, from 0 to 0.5.
  CHECK(phone.At({0.5f, 0.4f}) == "00FF00");
  CHECK(phone.Draw() == separate);

  skin.Restore();
  // The reference turns empty because Restore destroys the merged node; the parts are drawn again.
  CHECK_FALSE(merged);
  CHECK(phone.Draw() == separate);
  // Merging reads the vertices, so it must refuse a mesh that no longer has them in main memory.
  parts[0]->mesh->DropCpuCopy();
  CHECK_FALSE(skin.TryCombine(parts));
}

TEST_CASE("in crowd mode only colliders that reach near the camera stay on") {
  Phone phone;
  auto wall = [](float x, float width) -> Ref<MeshCollider> {
    Node& node = Node::Create("Wall");
    node.SetPos({x, 0, 0});
    node.SetScale({width, 1, 1});
    auto& collider = node.Add<MeshCollider>();
    collider.mesh = Mesh::Cube();
    return collider;
  };
  // The first two walls share a centre but not a reach: the wide one starts at x = 65, the narrow
  // one at 99.5. Distance must be measured to the edge.
  std::vector walls{wall(100, 70), wall(100, 1), wall(0, 1)};
  QelCrowdCollision::Bind(walls);
  // Destroyed while bound: Tick has to pass over it.
  Destroy(*walls[2]);
  QelCrowdCollision::Tick();
  CHECK(walls[0]->IsEnabled());
  CHECK_FALSE(walls[1]->IsEnabled());
  QelSettings::CrowdFit = false;
  Clock::Skip(0.5);
  QelCrowdCollision::Tick();
  // With CrowdFit off the far wall must come back instead of staying as the last Tick left it.
  CHECK(walls[1]->IsEnabled());
}
