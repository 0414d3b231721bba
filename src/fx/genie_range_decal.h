// QelGenieRangeDecal: the green disc on the ground that shows how far the automatic hunt roams. There is one at most.
//
//   QelGenieRangeDecal::ShowAt(anchor, 20).SetRadius(25);
#pragma once
#include "engine/render/mesh.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelGenieRangeDecal : public Component {
 public:
  static constexpr std::string_view ObjectName = "GenieRangeDecal";
  static constexpr uint32_t Rings = 8;
  static constexpr uint32_t Segments = 40;
  static constexpr float Lift = 0.05f;

  static QelGenieRangeDecal& ShowAt(Vec3 origin, float radius);
  static void Hide(Ref<Node> host = {});
  void SetRadius(float radius);

  void Created();
  void LateUpdate();

 private:
  void Drape();

  std::shared_ptr<Mesh> _mesh;
  Vec3 _origin{0};
  float _radius = 20;
  double _lastRebuild = -1;
};
