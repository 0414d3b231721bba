/*
 * Draws two coloured quads on a body with a see-through look, first as separate parts and then
 * merged into one skin, and expects the same picture. Turning the renderers off through another
 * look must then leave the middle of the picture black.
 */
#include <doctest/doctest.h>

#include "boot/tuning/crowd_skin.h"
#include "support/stage3d.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/remote/stealth_visual.h"

namespace {

Ref<SkinnedRenderer> Part(Node& body, Color color, float away) {
  auto& part = Node::Create("Part", &body).Add<SkinnedRenderer>();
  part.node().SetPos({0, 0, away});
  part.mesh = Mesh::Quad()->Copy();
  part.mesh->colors = std::vector<Color>(4, color);
  part.mesh->weights = std::vector<SkinWeight>(4);
  part.bones = {part.node()};
  part.shared = {Material::Make("Qel/Character")};
  return part;
}

}  // namespace

TEST_CASE("a merged body that one sees through looks like its parts while it is near") {
  Stage3d stage;
  Node& body = Node::Create("Body");
  const std::vector parts{Part(body, Rgb(0xFF0000), 0), Part(body, Rgb(0x00FF00), 0.5f)};
  auto& ghost = body.Add<QelStealthVisual>();
  ghost.SetLook(QelStealthLook::Ghost);
  const auto separate = stage.Draw();

  {
    // The merge happens while this object lives, and the inner scope ends it before the next
    // picture is drawn and compared.
    const LookOverride::Lifted lifted(body);
    auto& skin = body.Add<QelCrowdSkin>();
    REQUIRE(skin.TryCombine(parts));
    skin.SetNear(true);
  }
  CHECK(stage.Draw() == separate);

  LookOverride::Set(body, LookOverride::Layer::Transformation, [&](LookOverride::Edit& edit) {
    body.Each<Renderer>([&](Renderer& part) { edit.SetEnabled(part, false); });
  });
  CHECK(stage.At({0, 0}) == "000000");
}
