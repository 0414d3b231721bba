#pragma once

// For functions that are declared but not built yet: `return Unbuilt("QelUserWorld::TryGet", false);`
// Warns "[Unbuilt] name" once per name and run. The value is the honest answer for "there is none".
void Unbuilt(std::string_view name);

template <class Value>
Value Unbuilt(std::string_view name, Value value) {
  Unbuilt(name);
  return value;
}
