// Materials from packs may name shaders that the program lacks. They get one that it has, and keep their texture.
#pragma once

namespace engine {
class Material;
class Node;
}  // namespace engine

namespace QelShaderBind {

inline constexpr std::string_view kTerrainShader = "Custom/Terrain_Shader_Custom";

void Apply(engine::Node& root);  // to all renderers and terrains below it
void Fix(engine::Material&);

}  // namespace QelShaderBind
