/*
 * Loads weapon and wing models by name, puts copies of them on a socket and makes their materials
 * and particles drawable. Loading yields a template or null; InstantiateOnSocket makes the copy
 * that the functions after it work on. Whether a node counts as effect or as solid weapon is read
 * from its name, so renaming nodes in a model changes how it is treated. ApplyElementFx leaves a
 * marker on the root, and the questions at the end look for that marker.
 */
#include "fx/unique_weapons.h"

#include "boot/pack.h"
#include "engine/render/particle_system.h"
#include "fx/item_shine.h"
#include "kit/pick.h"

namespace {

constexpr std::string_view kCharacterShader = "Qel/Character";
constexpr std::string_view kAdditiveShader = "Particle/Additive";
constexpr int kBlendedQueue = 3000;

bool IsEffectHull(const Node& node) { return ContainsFold(node.Name(), "Fx Mesh"); }

bool IsElementEffect(const Node& node) {
  constexpr std::string_view kPrefixes[] = {"FrGlow",    "FrSpark", "IceGlow", "IceSpark",   "LightGlow",
                                            "Lightning", "LRGlow",  "LRSpark", "PoisonGlow", "Poison"};
  return std::ranges::any_of(kPrefixes, [&](auto prefix) { return BeginsFold(node.Name(), prefix); });
}

bool IsSolidPart(const Node& node) { return !IsEffectHull(node) && !IsElementEffect(node); }

bool IsEffectMaterial(const Material& material) {
  return ContainsAny(material.Shader(), {"Particle", "Additive", "AllIn1", "Glow"});
}

std::shared_ptr<Material> WithShader(const std::shared_ptr<Material>& old, std::string_view shader,
                                     std::string_view suffix) {
  auto made = Material::Make(shader);
  made->name = fmt::format("{}{}", old ? old->name : "wing", suffix);
  if (old) made->Set("_MainTex", old->GetTexture("_MainTex"));
  return made;
}

std::shared_ptr<Material> Drawable(const std::shared_ptr<Material>& effect) {
  // Null and a shader that exists pass through unchanged. Otherwise a new additive material takes
  // over just the main texture.
  return !effect || HasShader(effect->Shader()) ? effect : WithShader(effect, kAdditiveShader, "_fx");
}

std::shared_ptr<Material> ForCharacter(const std::shared_ptr<Material>& material) {
  // A material that has the character shader already is handed back as it is, so a second run over
  // the same model makes no further copies. An empty slot gets a new material named "wing_qel".
  if (material && material->Shader() == kCharacterShader) return material;
  if (material && IsEffectMaterial(*material)) return Drawable(material);
  return WithShader(material, kCharacterShader, "_qel");
}

// A change of shader also changes the drawing order, so it comes first.
void Sanitise(Material& material) {
  // Read before the shader can change it: 2000 is raised to 3000, while 3100 stays as it is.
  const int queue = std::max(material.queue, kBlendedQueue);
  if (material.Shader() == "AllIn1Vfx/AllIn1Vfx") material.SetShader("AllIn1Vfx/AllIn1VfxBuiltIn");
  if (!HasShader(material.Shader())) {
    material.SetShader(kAdditiveShader);
    material.Set("_SrcBlend", 5.f);  // whatever the other shader took them for
    material.Set("_DstBlend", 1.f);
  }
  material.Set("_ZWrite", 0.f);
  material.queue = queue;
}

void RepairEmissionShape(ParticleSystem& emitter) {
  if (emitter.shape != ParticleSystem::Shape::Mesh) return;
  // Fewer than three vertices make no surface to emit from, so such an emitter gets a narrow cone
  // instead.
  if (emitter.shapeMesh && emitter.shapeMesh->positions.size() > 2) return;
  emitter.shape = ParticleSystem::Shape::Cone;
  emitter.angle = 12;
  emitter.radius = 0.04f;
}

void SwitchOffElementsBelow(Node& node) {
  for (Node* child : node.Children()) {
    // A hull stays on even if its name begins like an element. The walk also goes on below a node
    // that was just switched off.
    if (IsElementEffect(*child) && !IsEffectHull(*child)) child->SetActive(false);
    SwitchOffElementsBelow(*child);
  }
}

std::shared_ptr<Template> LoadFrom(std::string_view folder, std::string_view stem) {
  return stem.empty() ? nullptr : QelPack::Load<Template>(fmt::format("{}/{}", folder, stem));
}

}  // namespace

namespace QelUniqueWeaponPrefabs {

std::shared_ptr<Template> TryLoad(std::string_view stem) { return LoadFrom(ResourceFolder, stem); }

std::shared_ptr<Template> TryLoadWing(std::string_view stem) { return LoadFrom(WingFolder, stem); }

std::shared_ptr<Template> TryLoadWingByPrefix(std::string_view prefix) {
  if (prefix.empty()) return nullptr;
  // Case matters here, unlike in the name tests above. If several wings share the prefix, the
  // first in the order of LoadAll wins.
  const auto begins = [&](const auto& wing) { return wing->name.starts_with(prefix); };
  return FirstOf(QelPack::LoadAll<Template>(WingFolder), begins).value_or(nullptr);
}

Node& InstantiateOnSocket(const Template& model, Node& socket, std::string_view name) {
  Node& copy = model.Make(&socket);
  copy.SetName(name);
  copy.SetActive(true);
  KeepWhole(copy);
  return copy;
}

void ApplyQelCharacterMaterials(Node& root) {
  root.Each<Renderer>([](Renderer& renderer) {
    // Particle systems come by here as renderers too. They keep their effect shader, since the
    // character shader would light them like skin and cloth.
    const bool particles = renderer.Class().Is(ClassOf<ParticleSystem>());
    for (auto& material : renderer.shared) material = particles ? Drawable(material) : ForCharacter(material);
  });
}

bool ApplyElementFx(Node& root) {
  SwitchOffElementsBelow(root);
  root.Need<QelUniqueWeaponMarker>().AppliedElement = false;
  // This function switches effects off and none on, so the result and the marker are both false.
  return false;
}

void PrepareAllIn1Fx(Node& root) {
  root.Each<Renderer>([](Renderer& renderer) {
    if (IsEffectHull(renderer.node())) renderer.SetEnabled(false);
    for (size_t slot = 0; slot < renderer.shared.size(); ++slot)
      if (renderer.shared[slot]) Sanitise(renderer.Own(int(slot)));
  });
  root.Each<ParticleSystem>([](ParticleSystem& emitter) {
    RepairEmissionShape(emitter);
    emitter.castShadows = false;
    emitter.receiveShadows = false;
    // Emitters on inactive nodes are left alone, and those that play already aren't started over.
    if (emitter.node().Active() && !emitter.IsPlaying()) emitter.Play();
  });
}

void ApplyWeaponShine(Node& root, std::string_view stem, uint32_t itemId) {
  if (stem.empty()) return;
  Ref<MeshRenderer> blade;
  root.Each<MeshRenderer>([&](MeshRenderer& part) {
    // The first solid part whose name contains the stem gets the shine; with no match nothing
    // happens.
    if (!blade && IsSolidPart(part.node()) && ContainsFold(part.node().Name(), stem)) blade = part;
  });
  if (blade) QelItemShine::Apply(*blade, itemId);
}

Ref<MeshRenderer> FindWeaponMesh(Node& plug) {
  // A mesh on the plug itself wins, whatever its size. Otherwise the solid part with the most
  // vertices is taken, the first one at a tie, and the result is empty if there is none.
  if (const auto own = plug.Get<MeshRenderer>(); own && own->mesh) return own;
  Ref<MeshRenderer> largest;
  plug.Each<MeshRenderer>([&](MeshRenderer& part) {
    if (!part.mesh || !IsSolidPart(part.node())) return;
    if (!largest || part.mesh->positions.size() > largest->mesh->positions.size()) largest = part;
  });
  return largest;
}

bool HasActiveElementFx(const Node& plug) {
  const auto marker = plug.Below<QelUniqueWeaponMarker>();
  return marker && marker->AppliedElement;
}

bool IsUniquePlug(const Node& plug) { return bool(plug.Below<QelUniqueWeaponMarker>()); }

}  // namespace QelUniqueWeaponPrefabs
