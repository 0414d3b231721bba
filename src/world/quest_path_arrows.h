// QelQuestPathArrows: a row of chevrons on the ground that runs from the own character toward where he is led.
#pragma once
#include "engine/render/mesh.h"
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/timing.h"

class QelQuestPathArrows : public Component {
 public:
  static void Show(Vec3 target);
  static void UpdateTarget(Vec3 target);
  static void Hide();

  void Created();
  void LateUpdate();

 private:
  void Rebuild(Vec3 from);
  void AddArrow(Vec3 place, Vec3 ahead, float alpha, std::vector<uint32_t>& indices);

  static inline Ref<QelQuestPathArrows> _live;
  std::shared_ptr<Mesh> _mesh = std::make_shared<Mesh>();  // in world coordinates
  Vec3 _target{0};
  Every _rebuild{0.25};
};
