/*
 * Turns the compile-time traits of a class into the run-time description that the registry and the
 * lifecycle read. Describe first takes over the base's call lists and needs, then appends the
 * class's own, which is why a base's callbacks run before those of a class derived from it.
 */
#include "engine/scene/component_class.h"

#include <cxxabi.h>

#include "engine/base/text.h"
#include "engine/scene/class_registry.h"

namespace engine {

namespace detail {

// "engine::Button" -> "Button", "QelKeepAwake::Host" -> "QelKeepAwake.Host"
std::string ClassName(const std::type_info& type) {
  // The demangler allocates with malloc, hence std::free; if it returns null, the mangled name is
  // used instead.
  std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  std::string name = Replace(text ? text.get() : type.name(), "(anonymous namespace)::", "");
  if (name.starts_with("engine::")) name.erase(0, 8);
  return Replace(name, "::", ".");
}

// Refuses a class whose `Base` isn't the one it derives from: the callbacks between would be lost.
static void CheckBase(const std::type_info& type, const std::type_info& base) {
  const std::type_info* direct = nullptr;
  if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(&type)) direct = one->__base_type;
  // With several bases the first one listed counts, so a mixin has to come after the component
  // base.
  if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) direct = many->__base_info[0].__base_type;
  if (direct && *direct != base)
    throw std::logic_error(fmt::format("{} derives from {}: it must say `using Base = {};`", ClassName(type),
                                       ClassName(*direct), ClassName(*direct)));
}

static void InheritFromBase(ComponentClass& made, const ClassTraits& traits) {
  CheckBase(*traits.type, *traits.baseType);
  // Calling the getter describes the base first if that hasn't happened yet, so its lists are
  // complete when they are copied.
  made.base = &traits.base();
  made.calls = made.base->calls;
  made.pointerCalls = made.base->pointerCalls;
  made.needs = made.base->needs;
}

static void AddOwnCalls(ComponentClass& made, const ClassTraits& traits) {
  auto& created = made.calls[size_t(Callback::Created)];
  // Goes to the very front, ahead of the inherited calls too; its counterpart afterDestroyed goes
  // behind the class's own Destroyed.
  if (traits.beforeCreated) created.insert(created.begin(), traits.beforeCreated);
  for (size_t i = 0; i < traits.calls.size(); ++i)
    if (traits.calls[i]) made.calls[i].push_back(traits.calls[i]);
  if (traits.afterDestroyed) made.calls[size_t(Callback::Destroyed)].push_back(traits.afterDestroyed);

  bool anyPointerCall = false;
  for (size_t i = 0; i < traits.pointerCalls.size(); ++i) {
    if (traits.pointerCalls[i]) made.pointerCalls[i].push_back(traits.pointerCalls[i]);
    // Looks at the merged list, so a handler inherited from the base is enough.
    anyPointerCall |= !made.pointerCalls[i].empty();
  }
  if (traits.takesPointers && !anyPointerCall)
    throw std::logic_error(made.name + " takes pointers but has no handler for them");
}

ComponentClass& Describe(const ClassTraits& traits) {
  auto made = std::make_unique<ComponentClass>();
  made->name = ClassName(*traits.type);
  made->make = traits.make;
  made->fields = traits.fields;
  made->updateOrder = traits.updateOrder;
  made->lateOrder = traits.lateOrder;
  if (traits.base) InheritFromBase(*made, traits);
  for (ClassTraits::Getter need : traits.needs)
    if (need) made->needs.push_back(&need());
  AddOwnCalls(*made, traits);
  ComponentClass& known = *made.release();  // kept for the run, since late destructors still ask
  AddClass(known);
  return known;
}

}  // namespace detail
}  // namespace engine
