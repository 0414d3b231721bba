// The meshes and materials of armour parts: read from their files, and bound to the bones of a body.
//
//   auto boots = Dress::TryBuildOfficialPartMesh("2_1012_50_0");
//   Dress::ApplyBindposes(*boots, Dress::ReorderBindposes(feet.bones, feet.mesh->bindPoses, gameplayBones));
#pragma once
#include "engine/assets/template.h"
#include "engine/render/renderer.h"
#include "kit/engine.h"

namespace Dress {

using Bindposes = Stream<Mat4>;

// ---- Part files: {"verts": [], "norms": [], "uvs": [], "tris": [], "boneIndices": [], "boneWeights": []}
std::shared_ptr<Mesh> ReadPartMesh(std::string_view json);  // none for a text that is no sound mesh
std::shared_ptr<Mesh> TryBuildOfficialPartMesh(std::string_view stem);
std::shared_ptr<Mesh> CopyPackedPartMesh(std::string_view stem);
// The content of a file that an artist has laid into the application's folder.
std::optional<std::string> ReadLooseFile(std::string_view path);

// ---- Bind poses
bool HasUsableBindposes(const Mesh* mesh);  // not all of them are the identity
Bindposes ReorderBindposes(std::span<const Ref<Node>> from, const Bindposes& poses, std::span<const Ref<Node>> to);
// For a part that takes the place of a body's own mesh, in the order of the gameplay bones. Empty when there are none.
Bindposes BuildGameplayOrderedBindposes(const Mesh* ownMesh, std::span<const Ref<Node>> ownBones,
                                        std::span<const Ref<Node>> gameplayBones, std::string_view avatarId);
Bindposes ResolveAvatarBindposes(const SkinnedRenderer& skin);  // for another mesh on the renderer's present bones
void ApplyBindposes(Mesh& mesh, const Bindposes& poses);        // filled up for every bone that the weights name
void FitBounds(Mesh& mesh, const Mesh* replaced);               // to the space that both are bound in

std::shared_ptr<Template> LoadReferenceAvatar(std::string_view avatarId);  // an older kind of body, as delivered

// ---- Materials, shared by all who wear the part
std::shared_ptr<Material> LoadPartMaterial(std::string_view stem);
std::shared_ptr<Material> LoadPlugMaterial(std::string_view stem);
void SetMainMaterial(Renderer& renderer, std::shared_ptr<Material> material);  // none changes nothing
void ForgetMaterials();

}  // namespace Dress
