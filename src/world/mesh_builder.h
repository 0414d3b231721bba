// MeshBuilder: holds the outline of a lake, and builds its surface on request.
#pragma once
#include "engine/render/material.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

class MeshBuilder : public Component {
 public:
  std::vector<Vec3> points;  // the shore; y is the water's height there
  float minimumAngle = 25;   // degrees
  float maximumArea = 128;   // of a triangle; 0 for no limit

  void GenerateMesh(std::shared_ptr<Material> material = nullptr);
  static void Fields(FieldList&);

 private:
  float HeightAt(Vec2 place) const;
};
