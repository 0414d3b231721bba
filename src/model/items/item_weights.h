// QelItemWeights: skin weights of item models, worked out beforehand and kept in one table of the application package.
//
//   if (!QelItemWeights::TryApply(mesh, "Assets/Nodes/Item/2_1001_10_0.glb")) UseOwnWeights(mesh);
//
// The file, little-endian: "QWTB", i32 version 1, i32 entries; each entry is u16 length, path, i32 vertices, and for
// each vertex four u16 bones and four u8 weights.
#pragma once
#include "engine/base/text.h"
#include "engine/render/mesh.h"
#include "kit/engine.h"

namespace QelItemWeights {

inline constexpr std::string_view ResourcePath = "QelItemWeights";

using Table = FoldMap<Stream<SkinWeight>>;  // by asset path

Table Read(std::string_view bytes);                     // throws std::runtime_error when the bytes end inside an entry
bool TryApply(Mesh& mesh, std::string_view assetPath);  // only an entry with as many vertices as the mesh will do
std::string Norm(std::string_view assetPath);
void Reset();

}  // namespace QelItemWeights
