/*
 * Builds see-through materials that keep a body's own textures, and swaps a merged body for its
 * parts. The swap goes through the given Edit, so it is undone along with the look.
 */
#include "world/avatar/body/see_through.h"

#include "boot/tuning/crowd_skin.h"
#include "engine/scene/node.h"
#include "kit/pick.h"

bool SeeThrough::IsBodyRenderer(const Renderer& renderer) {
  const bool mesh = renderer.Class().Is(ClassOf<MeshRenderer>()) || renderer.Class().Is(ClassOf<SkinnedRenderer>());
  return mesh && !ContainsAny(renderer.node().Name(), {"Nameplate", "NameFill"});
}

MaterialList SeeThrough::MaterialsLike(const MaterialList& own, std::string_view name, Color tint) {
  MaterialList made;
  for (const auto& source : own) {
    // An empty slot gets a material too, without a texture, so that the slots keep their numbers.
    auto& material = made.emplace_back(Material::Make(kShader));
    material->name = name;
    material->Set("_Color", tint);
    if (source) material->Set("_MainTex", source->GetTexture("_MainTex"));
  }
  return made;
}

// When another look has hidden the body, it stays hidden.
void SeeThrough::TakeApart(const Node& body, LookOverride::Edit& edit) {
  const auto skin = body.Get<QelCrowdSkin>();
  if (!skin || !skin->Near() || !skin->Merged() || !skin->Merged()->IsEnabled()) return;
  edit.SetEnabled(*skin->Merged(), false);
  for (const Ref<SkinnedRenderer> part : skin->Parts())
    if (part) edit.SetEnabled(*part, true);
}
