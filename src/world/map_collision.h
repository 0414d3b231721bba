// Gives a map the colliders that characters walk on, all on the map's physics layer.
//
//   QelMapCollision::BeginSceneCollision(roots, mapRoot, mapId);                 // a zone scene brings its own
//   while (!QelMapCollision::PromoteSceneCollision(400)) co_await NextFrame();
//
//   QelMapCollision::AttachFromResources(mapRoot, mapId);                        // a template has a collision file
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Mesh;
}

namespace QelMapCollision {

void BeginSceneCollision(std::span<const Ref<Node>> roots, Node& mapRoot, std::string_view mapId);
bool PromoteSceneCollision(int budget);  // true when no work is left

// The object made from the collision file. Without a usable file the larger visible objects collide, and there is none.
Ref<Node> AttachFromResources(Node& mapRoot, std::string_view mapId);
std::shared_ptr<Mesh> ReadCollisionMesh(std::string_view json, std::string_view mapId);  // logs why there is none

}  // namespace QelMapCollision
