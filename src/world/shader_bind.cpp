/*
 * Gives materials with an unknown shader a replacement, and does nothing to those whose shader is
 * known, so a material shared by several renderers can pass through Fix repeatedly.
 */
#include "world/shader_bind.h"

#include "engine/base/text.h"
#include "engine/render/renderer.h"
#include "engine/render/terrain.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace {

std::shared_ptr<Texture> FirstAlbedo(const Material& material) {
  // The order matters: the first name that holds a texture wins.
  for (const char* name : {"_MainTex", "baseColorTexture", "_BaseMap", "_ColorMap", "_Texture1", "_Splat0"})
    if (const auto& texture = material.GetTexture(name)) return texture;
  return nullptr;
}

}  // namespace

void QelShaderBind::Fix(Material& material) {
  if (HasShader(material.Shader())) return;
  const auto albedo = FirstAlbedo(material);
  material.SetShader(ContainsFold(material.Shader(), "Terrain") ? kTerrainShader : "Qel/MobileDiffuse");
  // A texture found under another name moves to _MainTex, but one already there stays.
  if (albedo && !material.GetTexture("_MainTex")) material.Set("_MainTex", albedo);
}

void QelShaderBind::Apply(Node& root) {
  root.Each<Renderer>([](Renderer& renderer) {
    for (const auto& material : renderer.shared)
      if (material) Fix(*material);
  });
  root.Each<Terrain>([](Terrain& terrain) {
    if (terrain.material) Fix(*terrain.material);
  });
}
