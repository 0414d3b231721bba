#pragma once
#include "engine/base/clock.h"
#include "engine/loop.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/node.h"
#include "engine/scene/scene_store.h"
#include "engine/scene/step.h"

/// A frame of the real loop, without a screen. Above 0, the game's clock moves by exactly these seconds.
inline void Frame(double seconds = 0) { engine::Loop::FrameWithoutScreen(seconds); }

/// Ends all objects, and with them all singletons, except for one tree.
inline void DestroyAllBut(const engine::Node* kept) {
  std::vector<engine::Ref<engine::Node>> roots;
  for (const auto& scene : engine::SceneStore::Get().scenes)
    for (engine::Node* root : scene.roots)
      if (root != kept) roots.emplace_back(*root);
  for (const auto& root : roots)
    if (root) engine::Destroy(*root);
  engine::Lifecycle::FreeDestroyed();
}
