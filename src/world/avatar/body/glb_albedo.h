// Gives the hall's models and the characters' bodies their textures: their files name meshes, but no pictures.
#pragma once
#include "engine/node.h"
#include "kit/engine.h"

namespace QelGlbAlbedo {

void Apply(Node& model, std::string_view modelName);  // "upc_el_ba"; each renderer gets materials of its own

std::string TexturePath(std::string_view modelName, std::string_view meshName);  // empty: none is listed

}  // namespace QelGlbAlbedo
