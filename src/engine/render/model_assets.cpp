// Meshes, materials and clips from their files.
#include "engine/assets/field_reader.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "engine/render/gltf_model.h"

namespace engine {

namespace {

template <class T>
std::shared_ptr<T> FirstOf(const std::vector<std::shared_ptr<T>>& all, const char* kind) {
  // Throws rather than returning null, so a Load that returns has found something.
  if (all.empty()) throw GltfError(fmt::format("holds no {}", kind));
  return all.front();
}

std::shared_ptr<Material> ReadMaterial(std::string_view text) {
  using namespace simdjson;
  // The elements and strings read below point into the document, so it has to outlive them.
  const JsonDocument document(text);
  const dom::element root = document.Root();
  // The shader is required: converting a missing field, or one that is no string, throws. The
  // later fields use get(), whose error code is 0 on success, so they may be absent.
  auto made = Material::Make(std::string_view(root["shader"]));
  if (int64_t queue; !root["queue"].get(queue)) made->queue = int(queue);
  if (dom::array keywords; !root["keywords"].get(keywords))
    for (std::string_view keyword : keywords) made->SetKeyword(keyword, true);
  dom::object values;
  if (root["values"].get(values)) return made;
  // The type of the value decides: a string is a texture's path, a number a float, an array a
  // vector. Whole numbers count as numbers too; true, null and objects match none of the three and
  // are skipped.
  for (auto [name, value] : values) {
    if (std::string_view path; !value.get(path)) made->Set(name, LoadAsset<Texture>(path));
    if (double number; !value.get(number)) made->Set(name, float(number));
    if (dom::array parts; !value.get(parts)) {
      // Missing parts stay 0 and those after the fourth are dropped: [1, 2] becomes (1, 2, 0, 0).
      Vec4 v(0);
      int i = 0;
      for (double part : parts)
        if (i < 4) v[i++] = float(part);
      made->Set(name, v);
    }
  }
  return made;
}

}  // namespace

std::vector<std::shared_ptr<Mesh>> Mesh::LoadAll(const AssetSource& source) { return GltfModel(source).Meshes(); }
std::shared_ptr<Mesh> Mesh::Load(const AssetSource& source) { return FirstOf(LoadAll(source), "mesh"); }

std::vector<std::shared_ptr<Clip>> Clip::LoadAll(const AssetSource& source) { return GltfModel(source).Clips(); }
std::shared_ptr<Clip> Clip::Load(const AssetSource& source) { return FirstOf(LoadAll(source), "animation"); }

std::vector<std::shared_ptr<Material>> Material::LoadAll(const AssetSource& source) {
  // A .mat file is JSON for a single material; any other path is read as a glTF model.
  if (EndsFold(source.path, ".mat")) return {ReadMaterial(source.Text())};
  return GltfModel(source).Materials();
}
std::shared_ptr<Material> Material::Load(const AssetSource& source) { return FirstOf(LoadAll(source), "material"); }

}  // namespace engine
