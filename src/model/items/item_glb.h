// QelItemGlb: the models of items, found by the stems of their file names.
//
//   if (auto model = QelItemGlb::TryLoad("1_1001_00_0"))
//     model->Make(QelChrBody::FindJoint(body, QelItemGlb::WeaponJoint(model->Source())).get());
#pragma once
#include "engine/assets/template.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "kit/engine.h"

namespace QelItemGlb {

inline constexpr std::string_view Folder = "Assets/Nodes/Item/";

// ---- The index. It is made on first use and ignores case.
std::optional<std::string_view> TryGetPath(std::string_view stem);
inline bool Exists(std::string_view stem) { return TryGetPath(stem).has_value(); }
bool UnderIndexRoot(std::string_view assetPath);
void Reset();  // for tests: the index and the weight table are read again

// ---- Models
struct MainMesh {
  std::shared_ptr<Mesh> mesh;
  std::shared_ptr<Material> material;  // may be none
  std::string_view assetPath;
};
std::shared_ptr<Template> TryLoad(std::string_view stem);
std::optional<MainMesh> TryGetMesh(std::string_view stem);
std::shared_ptr<Mesh> TryGetFxMesh(std::string_view stem);

int WeaponJoint(const Node& model);  // the joint of the body that the model asks to hang from; -1 for none
std::optional<int> TryPrefixedJoint(std::string_view name, std::string_view prefix);

// ---- Skin weights: from the weight table, else the mesh's own, else from the model's file.
bool ApplyJointWeights(Mesh& mesh, std::string_view assetPath);
std::optional<std::vector<SkinWeight>> TryReadWeights(std::string_view assetPath);
std::optional<std::vector<SkinWeight>> ReadWeights(std::string_view glb);  // none for bytes that hold none

}  // namespace QelItemGlb
