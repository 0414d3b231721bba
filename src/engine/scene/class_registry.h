// The component classes in the order in which they became known.
#pragma once
#include "engine/scene/component_class.h"

namespace engine {

void AddClass(ComponentClass&);  // which then stays
std::span<ComponentClass* const> AllClasses();
ComponentClass* FindClass(std::string_view name);  // "Button", "QelKeepAwake.Host" or "Host"; none when unknown

}  // namespace engine
