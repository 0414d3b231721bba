/*
 * Gives the renderers of certain items a shining material and lets it pulse. Apply resolves the
 * item, swaps the renderer's materials for shining ones and binds a pulse component to them. That
 * component then rewrites the shine values each frame, until Clear destroys it.
 */
#include "fx/item_shine.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"

namespace {

constexpr std::string_view kShader = "Qel/ItemShine";
constexpr std::string_view kSuffix = "_shine";

void SetShine(Material& material, Color color, float strength, float pulse) {
  static const PropertyId colorId("_ShineColor");
  static const PropertyId strengthId("_ShineStrength");
  static const PropertyId pulseId("_ShinePulse");
  material.Set(colorId, color);
  material.Set(strengthId, strength);
  material.Set(pulseId, pulse);
}

// One without a texture stays as it is.
std::shared_ptr<Material> Shining(const std::shared_ptr<Material>& plain) {
  if (!plain || !plain->GetTexture("_MainTex")) return plain;
  // A material that shines already is returned as it is, so applying twice neither makes another
  // copy nor lengthens the name.
  if (plain->Shader() == kShader && plain->name.ends_with(kSuffix)) return plain;
  auto shining = Material::Make(kShader);
  shining->name = plain->name + std::string(kSuffix);
  // Only the main texture is carried over. The plain material itself isn't touched, as others may
  // share it.
  shining->Set("_MainTex", plain->GetTexture("_MainTex"));
  return shining;
}

}  // namespace

bool QelItemShine::ShouldShine(const QelItemResolved& item) {
  using namespace QelItemSlotMap;
  if (!item.Basic || !item.Ext || !QelItemGrade::IsReverse(item.Ext->ByMagicOrRare)) return false;
  const uint8_t place = item.Basic->ByAttachPoint;
  return IsWeaponClass(item.Basic->ByClass) || IsWeaponPlug(place) || IsArmorPart(place) || IsLiveCospArmor(place);
}

// The plus sets the strength in bands: +5 gives 0.16 + 0.25 = 0.41, +8 gives 0.48 + 0.16 = 0.64,
// and from +30 on it is 1.
float QelItemShine::StrengthForPlus(int32_t plus) {
  if (plus <= 0) return 0.22f;
  if (plus <= 5) return 0.16f + 0.05f * float(plus);
  if (plus <= 8) return 0.48f + 0.08f * float(plus - 6);
  if (plus == 9) return 0.74f;
  if (plus <= 14) return 0.82f;
  return plus <= 29 ? 0.9f : 1;
}

void QelItemShine::Apply(Renderer& renderer, uint32_t itemId) {
  // An id of 0 becomes an empty item, which fails the test below and so ends a pulse left from
  // before.
  const QelItemResolved item = itemId ? QelItemDatabase::Resolve(itemId) : QelItemResolved();
  if (!ShouldShine(item)) return Clear(renderer);
  const float strength = StrengthForPlus(item.ResolvePlus());
  // A renderer without materials gets a blank one. It has no texture, so Shining hands it back
  // unchanged, and the values are still set on it.
  if (renderer.shared.empty()) renderer.shared = {Material::Make(kShader)};
  for (auto& material : renderer.shared) {
    material = Shining(material);
    if (material) SetShine(*material, UniqueGold, strength, 1);
  }
  // Bind copies the material list, so it must come after the loop has replaced the entries.
  renderer.node().Need<QelItemShinePulse>().Bind(renderer, strength, UniqueGold);
}

void QelItemShine::Clear(Renderer& renderer) {
  if (const auto pulse = renderer.node().Get<QelItemShinePulse>()) Destroy(*pulse);
}

void QelItemShinePulse::Bind(Renderer& renderer, float strength, Color color) {
  _renderer = renderer;
  _materials = renderer.shared;
  BaseStrength = strength;
  ShineColor = color;
}

void QelItemShinePulse::LateUpdate() {
  // Without a filled list from Bind, the materials are taken from the renderer, if need be the one
  // on this node.
  if (_materials.empty()) {
    if (!_renderer) _renderer = node().Get<Renderer>();
    if (_renderer) _materials = _renderer->shared;
  }
  // The wave runs from 0 to 1 and back in 1.8 seconds, so the pulse moves between 0.42 and 1 and
  // never goes out entirely.
  const double wave = 0.5 + 0.5 * std::sin(glm::two_pi<double>() * Clock::Game() / Period);
  for (const auto& material : _materials)
    if (material) SetShine(*material, ShineColor, BaseStrength, float(0.42 + 0.58 * wave));
}
