#include "fx/fx_actor.h"

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "fx/fx_math.h"
#include "world/avatar/body/chr_body.h"
#include "world/world_bootstrap.h"

namespace {

// Finding a joint searches the whole body, and a fight asks for the same few again and again.
Ref<Node> CachedJoint(Node& root, int index) {
  constexpr size_t kMostJoints = 4096;
  static std::map<std::pair<const Node*, int>, Ref<Node>> joints;
  const std::pair<const Node*, int> key(&root, index);
  if (const auto known = joints.find(key); known != joints.end() && known->second && known->second->IsWithin(root))
    return known->second;
  if (joints.size() > kMostJoints) joints.clear();
  return joints[key] = QelChrBody::FindJoint(root, index);
}

Box BoundsOf(Node& root) {
  std::optional<Box> solid;
  const auto takeFirst = [&](Collider& collider) {
    if (!solid && collider.IsEnabled() && !collider.trigger) solid = collider.Bounds();
  };
  root.Each<Collider>(takeFirst, Inactive::No);
  if (solid) return *solid;
  Box skins;
  root.Each<SkinnedRenderer>([&](SkinnedRenderer& skin) { skins.Add(skin.Bounds()); }, Inactive::No);
  return skins;
}

}  // namespace

engine::Camera* QelFxActor::Camera() {
  if (CameraOverride) return CameraOverride.get();
  const auto* world = QelWorldBootstrap::Instance();
  if (world && world->WorldCamera && world->WorldCamera->Running()) return world->WorldCamera.get();
  return engine::Camera::Main().get();
}

void QelFxActor::Bind(Ref<Node> root) {
  *this = {};
  _root = root;
}

const QelFxActor::Size& QelFxActor::Measured() {
  if (_size) return *_size;
  const Vec3 size = _root ? BoundsOf(*_root).Size() : Vec3(0);
  if (!(size.y > 0.05f)) return _size.emplace(Size{});
  return _size.emplace(Size{.height = std::max(0.2f, size.y), .radius = std::max(0.1f, std::max(size.x, size.z) / 2)});
}

Vec3 QelFxActor::Feet() const { return _root ? _root->WorldPos() : Vec3(0); }
Vec3 QelFxActor::Center() { return _root ? Feet() + QelFxMath::Up * (Height() / 2) : Vec3(0); }
Vec3 QelFxActor::FlatForward() const { return _root ? QelFxMath::Flat(_root->Forward()) : QelFxMath::Forward; }

Vec3 QelFxActor::JointPos(int joint) {
  if (joint == JointFeet) return Feet();
  const Node* found = ResolveJoint(joint);
  return found ? found->WorldPos() : Center();
}

Node* QelFxActor::ResolveJoint(int joint) {
  if (joint < 0 || !_root) return nullptr;
  if (std::exchange(_jointIndex, joint) != joint || !_joint) _joint = CachedJoint(*_root, joint);
  return _joint.get();
}
