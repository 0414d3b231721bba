// Measures of things that stand in the world.
//
//   const Box body = UnionBounds(unit, [](const Renderer& part) { return part.IsEnabled() && !IsParticles(part); });
//   at.y = GroundHeight(at.x, at.z, {{.fromY = 80, .reach = 200}}).value_or(at.y);
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

// The world box around the renderers of an object and of all below it, inactive ones included, that pass the filter
// (all of them without one). Empty when there is none.
Box UnionBounds(const Node& root, bool (*counts)(const Renderer&) = nullptr);
bool IsParticles(const Renderer&);
bool IsNameplatePart(const Renderer&);

struct GroundSearch {
  float fromY = 0, reach = 0;
  float preferY = NAN;
};

// The ground that the first successful search finds, else the main terrain's height.
std::optional<float> GroundHeight(float x, float z, std::initializer_list<GroundSearch>);
