/*
 * Keeps a shader's name and role with a short list of property values. Writing and reading both
 * ask Has first, so a property that the current shader doesn't list is ignored when set and counts
 * as unset when read. Values outlast a change of shader and count again once a shader lists them.
 */
#include "engine/render/material.h"

#include "engine/render/shader_table.h"

namespace engine {

PropertyId::PropertyId(std::string_view name) : _property(FindProperty(name)) {}

bool HasShader(std::string_view name) { return FindShader(name); }

std::shared_ptr<Material> Material::Make(std::string_view shader) {
  auto made = std::make_shared<Material>();
  // SetShader is what points _role at something, so it comes before any other use.
  made->SetShader(shader);
  return made;
}

// Values are copied, but textures stay shared with the original.
std::shared_ptr<Material> Material::Copy() const { return std::make_shared<Material>(*this); }

void Material::SetShader(std::string_view name) {
  _shader = name;
  _role = FindShader(name);
  if (!_role) _role = &UnknownShader();
  // Overwrites a queue set earlier, so a different one must be set afterwards.
  queue = _role->blended ? 3000 : 2000;
}

bool Material::Has(PropertyId id) const { return _role->Lists(id._property); }

void Material::SetValue(PropertyId id, Value value) {
  if (!Has(id)) return;
  auto known = std::ranges::find(_values, id._property, &std::pair<Property, Value>::first);
  if (known == _values.end())
    _values.emplace_back(id._property, std::move(value));
  else
    known->second = std::move(value);
}

void Material::Set(PropertyId id, float v) { SetValue(id, v); }
// Stored as a Vec4, so Tint and Vector read the same value.
void Material::Set(PropertyId id, Color c) { SetValue(id, Vec4(c.r, c.g, c.b, c.a)); }
void Material::Set(PropertyId id, Vec4 v) { SetValue(id, v); }
void Material::Set(PropertyId id, std::shared_ptr<Texture> t) { SetValue(id, std::move(t)); }

template <class T>
const T* Material::Find(PropertyId id) const {
  if (!Has(id)) return nullptr;
  // A value of another kind gives null, so a float that is asked for as a colour counts as unset.
  for (auto& [property, value] : _values)
    if (property == id._property) return std::get_if<T>(&value);
  return nullptr;
}

float Material::Number(PropertyId id, float otherwise) const {
  auto* found = Find<float>(id);
  return found ? *found : otherwise;
}

Color Material::Tint(PropertyId id) const {
  auto* v = Find<Vec4>(id);
  return v ? Color{v->r, v->g, v->b, v->a} : kWhite;
}

Vec4 Material::Vector(PropertyId id) const {
  auto* found = Find<Vec4>(id);
  return found ? *found : Vec4(0);
}

const std::shared_ptr<Texture>& Material::GetTexture(PropertyId id) const {
  // Static, because the function returns a reference.
  static const std::shared_ptr<Texture> none;
  auto* found = Find<std::shared_ptr<Texture>>(id);
  return found ? *found : none;
}

void Material::SetKeyword(std::string_view name, bool on) {
  if (name == "_ALPHATEST_ON") _alphaTest = on;
}

bool Material::Keyword(std::string_view name) const { return name == "_ALPHATEST_ON" && _alphaTest; }

}  // namespace engine
