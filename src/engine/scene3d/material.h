// Material: a shader's name, a place in the drawing order, and property values by name.
//
//   auto gold = Material::Make("Qel/Character");
//   gold->Set("_MainTex", texture);
//   gold->Set("_Cutoff", 0.3f);             // a name that the shader doesn't list does nothing
#pragma once
#include "engine/asset.h"
#include "engine/math.h"

namespace engine {

class Texture;

// A property's name as a small number; several names may mean one slot. Make it once, keep it.
class PropertyId {
 public:
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  bool operator==(const PropertyId&) const = default;

 private:
  friend class Material;
  uint16_t _slot;
};

class Material : public Asset {
 public:
  static constexpr std::string_view kEndings = ".mat .glb";
  static std::shared_ptr<Material> Load(const AssetSource&);
  static std::vector<std::shared_ptr<Material>> LoadAll(const AssetSource&);
  static std::shared_ptr<Material> Make(std::string_view shader);  // an unknown name gives the magenta error role
  std::shared_ptr<Material> Copy() const;

  const std::string& Shader() const;
  void SetShader(std::string_view);
  bool Has(PropertyId) const;  // the shader lists it
  void Set(PropertyId, float), Set(PropertyId, Color), Set(PropertyId, Vec4), Set(PropertyId, std::shared_ptr<Texture>);
  float Number(PropertyId) const;
  Color Tint(PropertyId) const;
  std::shared_ptr<Texture> Picture(PropertyId) const;
  void SetKeyword(std::string_view, bool on);
  int queue = 2000;  // 2000 solid, 2450 cut-out, 3000 blended

 private:
  friend class SceneDrawer;
  const struct ShaderRole* _role = nullptr;
  std::vector<std::pair<uint16_t, std::variant<float, Vec4, std::shared_ptr<Texture>>>> _values;
  uint32_t _keywords = 0;
};

// Whether a shader of this name exists.
bool HasShader(std::string_view name);

}  // namespace engine
