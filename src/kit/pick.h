// Picks one thing out of several.
//
//   auto stem = FirstOf(candidates, [](auto& stem) { return HasModel(stem); });
//   auto* gate = Nearest(gates, player.WorldPos(), {.limit = 8, .flat = true}, [](auto& gate) { return gate.place; });
//   if (ContainsAny(node.Name(), {"leaf", "grass"})) ...
#pragma once
#include "engine/base/math.h"
#include "engine/base/text.h"

// A copy of the first candidate that passes the test.
template <class Range, class Test>
auto FirstOf(const Range& candidates, Test test) -> std::optional<std::ranges::range_value_t<Range>> {
  for (const auto& candidate : candidates)
    if (test(candidate)) return candidate;
  return std::nullopt;
}

inline float FlatDistance(engine::Vec3 a, engine::Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

struct Reach {
  float limit = INFINITY;  // an item at exactly this distance is still within it
  bool flat = false;       // heights don't count
};

// The nearest item within reach, of equally near ones the first, or null. `placeOf` gives an item's position, or
// nothing for an item to pass over.
template <class Range, class PlaceOf>
auto* Nearest(Range& items, engine::Vec3 point, Reach reach, PlaceOf placeOf) {
  decltype(&*std::begin(items)) nearest = nullptr;
  float best = reach.limit * reach.limit;
  for (auto& item : items) {
    const std::optional<engine::Vec3> place = placeOf(item);
    if (!place) continue;
    engine::Vec3 offset = *place - point;
    if (reach.flat) offset.y = 0;
    const float squared = glm::dot(offset, offset);
    if (!(nearest ? squared < best : squared <= best)) continue;
    best = squared;
    nearest = &item;
  }
  return nearest;
}

// Whether one of the words stands anywhere in the text, ignoring case.
inline bool ContainsAny(std::string_view text, std::span<const std::string_view> words) {
  for (std::string_view word : words)
    if (engine::ContainsFold(text, word)) return true;
  return false;
}
inline bool ContainsAny(std::string_view text, std::initializer_list<std::string_view> words) {
  return ContainsAny(text, std::span(words.begin(), words.size()));
}
