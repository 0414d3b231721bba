// QelFxActor: the unit that an effect comes from or goes to: its joints and its size.
//
//   target.Bind(boar);
//   const Vec3 overItsHead = target.Feet() + Vec3(0, target.Height(), 0);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Camera;
}

class QelFxActor {
 public:
  static constexpr int JointFeet = -1;
  static constexpr int JointCenter = -1000;  // as every number below the feet's
  static constexpr float DefaultHeight = 1.8f;
  static constexpr float DefaultRadius = 0.4f;

  // The camera through which all effects are placed, turned and thinned out.
  static engine::Camera* Camera();
  static inline Ref<engine::Camera> CameraOverride;

  void Bind(Ref<Node> root);
  Ref<Node> Root() const { return _root; }
  bool IsValid() const { return bool(_root); }

  float Height() { return Measured().height; }
  float Radius() { return Measured().radius; }
  float DependScale() { return std::max(Height(), 2 * Radius()); }

  Vec3 Feet() const;
  Vec3 Center();
  Vec3 JointPos(int joint);  // the centre when the body has no such joint
  Node* ResolveJoint(int joint);
  Vec3 FlatForward() const;

 private:
  struct Size {
    float height = DefaultHeight;
    float radius = DefaultRadius;
  };
  const Size& Measured();

  Ref<Node> _root;
  Ref<Node> _joint;
  int _jointIndex = JointFeet;
  std::optional<Size> _size;
};
