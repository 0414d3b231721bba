// Stands in for src/engine/scene3d until it is built.
#include "engine/template.h"
#include "kit/unbuilt.h"

namespace engine {

Node* ImportModel(const AssetSource&) { return Unbuilt("ImportModel", nullptr); }

}  // namespace engine
