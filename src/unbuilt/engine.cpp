// Stands in for src/engine until it is built.
#include "engine/component.h"
#include "engine/scenes.h"
#include "engine/ui/label.h"
#include "kit/unbuilt.h"

namespace engine {

void Scenes::Keep(Node&) { Unbuilt("Scenes::Keep"); }

template <class T>
std::shared_ptr<T> LoadAsset(std::string_view) {
  return nullptr;
}
template std::shared_ptr<Sprite> LoadAsset<Sprite>(std::string_view);
template std::shared_ptr<Texture> LoadAsset<Texture>(std::string_view);
template std::shared_ptr<Font> LoadAsset<Font>(std::string_view);

}  // namespace engine
