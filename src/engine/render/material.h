// Material: a shader's name, a place in the drawing order, and property values by name.
//
//   auto gold = Material::Make("Qel/Character");
//   gold->Set("_MainTex", texture);
//   gold->Set("_Cutoff", 0.3f);             // a name that the shader doesn't list does nothing
//
// As a file (".mat"):
//   {"shader": "Qel/FxAdditive", "queue": 3000, "keywords": ["_ALPHATEST_ON"],
//    "values": {"_MainTex": "Fx/Tex/glow", "_Color": [1, 0.8, 0.5, 1], "_SrcBlend": 5}}
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"

namespace engine {

class Texture;
enum class Property : uint8_t;
struct ShaderRole;

// A property's name as a small number; several names may mean one. Make it once, keep it.
class PropertyId {
 public:
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(Property property) : _property(property) {}
  bool operator==(const PropertyId&) const = default;

 private:
  friend class Material;
  Property _property;
};

class Material : public Asset {
 public:
  static constexpr std::string_view kEndings = ".mat .glb";
  static std::shared_ptr<Material> Load(const AssetSource&);
  static std::vector<std::shared_ptr<Material>> LoadAll(const AssetSource&);
  static std::shared_ptr<Material> Make(std::string_view shader);  // an unknown name draws light
  std::shared_ptr<Material> Copy() const;

  const std::string& Shader() const { return _shader; }
  void SetShader(std::string_view);  // values stay, the drawing order becomes the shader's own
  bool Has(PropertyId) const;        // the shader lists it
  void Set(PropertyId, float);
  void Set(PropertyId, Color);
  void Set(PropertyId, Vec4);
  void Set(PropertyId, std::shared_ptr<Texture>);
  float Number(PropertyId, float otherwise = 0) const;
  Color Tint(PropertyId) const;  // white when not set
  Vec4 Vector(PropertyId) const;
  const std::shared_ptr<Texture>& GetTexture(PropertyId) const;
  void SetKeyword(std::string_view, bool on);  // only "_ALPHATEST_ON" means something
  bool Keyword(std::string_view) const;
  int queue = 2000;  // 2000 solid, 2450 cut-out, 3000 blended: from there on drawn from far to near

  const ShaderRole& Role() const { return *_role; }

 private:
  using Value = std::variant<float, Vec4, std::shared_ptr<Texture>>;
  void SetValue(PropertyId, Value);
  template <class T>
  const T* Find(PropertyId) const;
  std::string _shader;
  const ShaderRole* _role;
  std::vector<std::pair<Property, Value>> _values;
  bool _alphaTest = false;
};

bool HasShader(std::string_view name);

}  // namespace engine
