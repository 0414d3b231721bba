/*
 * Makes a body pulse by swapping its materials for translucent ones and moving their alpha along a
 * sine. Restart does the swap in the Blink layer of LookOverride, and Update then changes only the
 * materials collected there. However the blink ends, Destroyed clears the layer.
 */
#include "world/avatar/body/blink_fx.h"

#include "engine/base/clock.h"
#include "engine/render/label3d.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/body/see_through.h"
#include "world/world_bootstrap.h"

namespace {

bool Blinks(const Renderer& part) {
  const Node& node = part.node();
  return part.IsEnabled() && SeeThrough::IsBodyRenderer(part) && !node.Get<Label3d>() &&
         !node.Name().starts_with("FX_");
}

}  // namespace

void QelBlinkFx::ApplyLocal(uint32_t value) {
  Node* body = QelWorldBootstrap::OwnBody();
  if (!body) return;
  Apply(*body, value);
  _local = body->Get<QelBlinkFx>();
}

void QelBlinkFx::Apply(Node& body, uint32_t value) {
  // Only the low byte tells the state, and values other than the three below leave a running blink
  // alone.
  const auto state = uint8_t(value);
  if (state == AbnormalBlinking) Begin(body);
  if (state == AbnormalNormal || state == AbnormalChaosNormal) Stop(body);
}

QelBlinkFx& QelBlinkFx::Begin(Node& body) {
  auto& blink = body.Need<QelBlinkFx>();
  blink.Restart();
  return blink;
}

void QelBlinkFx::Stop(Node& body) {
  if (auto blink = body.Get<QelBlinkFx>()) Destroy(*blink);
}

void QelBlinkFx::Restart() {
  _startedAt = Clock::Game();
  // The callback may outlive the component, hence the checked Ref. Clearing the list first keeps a
  // repeated run from piling up old materials.
  LookOverride::Set(node(), LookOverride::Layer::Blink, [self = Ref(*this)](LookOverride::Edit& edit) {
    if (!self) return;
    self->_blink.clear();
    SeeThrough::TakeApart(self->node(), edit);
    const auto swap = [&](Renderer& part) {
      if (!Blinks(part)) return;
      edit.SetMaterials(part, SeeThrough::MaterialsLike(part.shared, "blink_fx", kWhite.WithAlpha(AlphaMax)));
      // Has to follow the swap, or SetAlpha would fade the materials that the part had before.
      self->_blink.insert(self->_blink.end(), part.shared.begin(), part.shared.end());
    };
    self->node().Each<Renderer>(swap, Inactive::No);
  });
}

void QelBlinkFx::SetAlpha(float alpha) {
  static const PropertyId kColor("_Color");
  for (const auto& material : _blink) material->Set(kColor, kWhite.WithAlpha(alpha));
}

void QelBlinkFx::Update() {
  const auto age = float(Clock::Game() - _startedAt);
  // Ends the blink even if the server's stop never arrives.
  if (age >= SafetyTimeoutSec) return Destroy(*this);
  // Starts midway at 0.535, peaks at 0.85 after 0.225 seconds and is faintest, 0.22, after 0.675.
  SetAlpha(glm::mix(AlphaMin, AlphaMax, std::sin(glm::two_pi<float>() * age / PulsePeriodSec) * 0.5f + 0.5f));
}

void QelBlinkFx::Destroyed() { LookOverride::Clear(node(), LookOverride::Layer::Blink); }
