// The bone matrices of skinned meshes. Renderers of one body that have the same bones and bind poses share one list.
#pragma once
#include "engine/render/renderer.h"
#include "engine/render/uniform_data.h"

namespace engine {

class SkinMatrices {
 public:
  void Clear() { _lists.clear(); }
  // Where the list lies in the data: `count` matrices of three rows each.
  size_t Place(const SkinnedRenderer&, size_t count, UniformData&);

 private:
  struct List {
    const SkinnedRenderer* first;
    const Node* firstBone;
    size_t count, place;
    bool rests;  // some bone is missing, so the list depends on the renderer's own place
  };
  std::vector<List> _lists;
};

}  // namespace engine
