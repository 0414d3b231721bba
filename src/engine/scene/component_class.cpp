#include "engine/scene/component_class.h"

#include <cxxabi.h>

#include "engine/base/text.h"
#include "engine/scene/class_registry.h"

namespace engine {

namespace {
std::vector<ComponentClass*>& Classes() {
  static auto& classes = *new std::vector<ComponentClass*>;
  return classes;
}
}  // namespace

std::span<ComponentClass* const> AllClasses() { return Classes(); }

ComponentClass* FindClass(std::string_view name) {
  static auto& known = *new TextMap<ComponentClass*>;
  if (auto found = known.find(name); found != known.end()) return found->second;
  for (ComponentClass* c : Classes()) {
    std::string_view full = c->name;
    if (full == name || full.substr(full.rfind('.') + 1) == name) return known[std::string(name)] = c;
  }
  return nullptr;
}

namespace detail {

// "engine::Button" -> "Button", "QelKeepAwake::Host" -> "QelKeepAwake.Host"
std::string ClassName(const std::type_info& type) {
  std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  std::string name = Replace(text ? text.get() : type.name(), "(anonymous namespace)::", "");
  if (name.starts_with("engine::")) name.erase(0, 8);
  return Replace(name, "::", ".");
}

void CheckBase(const std::type_info& type, const std::type_info& base) {
  const std::type_info* direct = nullptr;
  if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(&type)) direct = one->__base_type;
  if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) direct = many->__base_info[0].__base_type;
  if (direct && *direct != base)
    throw std::logic_error(fmt::format("{} derives from {}: it must say `using Base = {};`", ClassName(type),
                                       ClassName(*direct), ClassName(*direct)));
}

void Announce(ComponentClass& c) { Classes().push_back(&c); }

}  // namespace detail
}  // namespace engine
