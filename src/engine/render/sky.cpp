/*
 * Draws the sky dome centred on the eye and finds the sky that is currently running.
 */
#include "engine/render/sky.h"

#include "engine/assets/fields.h"
#include "engine/render/draw_list.h"
#include "engine/scene/node.h"

namespace engine {

const Sky* Sky::Shown() {
  for (Component* c : ClassOf<Sky>().live)
    if (c->Running()) return static_cast<const Sky*>(c);
  return nullptr;
}

Box Sky::CullBounds() const {
  constexpr Vec3 kEverywhere(1e6f);
  return {-kEverywhere, kEverywhere};
}

void Sky::Submit(DrawList& list) {
  if (!mesh || list.CastersOnly()) return;
  // Only the node's rotation counts: its position and scale are left out, so the camera can't get
  // nearer to the dome.
  const Mat4 aroundEye = glm::translate(Mat4(1), list.View().Eye()) * glm::mat4_cast(node().WorldRot());
  list.AddMesh(*this, *mesh, &aroundEye);
}

void Sky::Fields(FieldList& f) {
  MeshRenderer::Fields(f);
  f("haze", &Sky::haze)("sunwardHaze", &Sky::sunwardHaze);
}

}  // namespace engine
