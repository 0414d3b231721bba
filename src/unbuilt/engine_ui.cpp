// Stands in for src/engine/ui until it is built.
#include "engine/ui/graphic.h"
#include "kit/unbuilt.h"

namespace engine {

std::shared_ptr<Sprite> Sprite::Load(const AssetSource&) { return Unbuilt("Sprite::Load", nullptr); }
std::vector<std::shared_ptr<Sprite>> Sprite::LoadAll(const AssetSource&) {
  return Unbuilt("Sprite::LoadAll", std::vector<std::shared_ptr<Sprite>>());
}

}  // namespace engine
