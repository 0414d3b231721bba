// Gives the hall's models and the characters' bodies their textures: their files name meshes, but no textures.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Step;
}

namespace QelGlbAlbedo {

void Apply(Node& model, std::string_view modelName);  // "upc_el_ba"; each renderer gets materials of its own

// Reads a model's textures ahead, a few in each frame, so that showing it is no hitch.
Step CoReadTextures(std::string modelName);

std::string TexturePath(std::string_view modelName, std::string_view meshName);  // empty: none is listed

}  // namespace QelGlbAlbedo
