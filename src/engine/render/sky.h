// Sky: a painted dome behind everything. It goes with the camera and needs a material with the shader "Qel/Sky".
//
//   {"type": "Sky", "mesh": "Maps/coast/sky", "materials": ["Maps/coast/sky"], "haze": [0.8, 0.85, 0.88]}
//
// Fog takes the colour of its haze, and so does the dome where its vertices are transparent: there the far ground melts
// into it.
#pragma once
#include "engine/render/renderer.h"

namespace engine {

class Sky : public MeshRenderer {
 public:
  using Base = MeshRenderer;
  Color haze{0.72f, 0.73f, 0.70f};
  Color sunwardHaze{0.72f, 0.73f, 0.70f};  // where its object's +Z looks

  static const Sky* Shown();  // the first running one
  Box CullBounds() const override;
  void Submit(DrawList&) override;
  static void Fields(FieldList&);
};

}  // namespace engine
