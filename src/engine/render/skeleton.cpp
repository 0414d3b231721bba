/*
 * Blends clips into node poses. For each frame Add samples the tracks of a clip and gathers
 * weighted sums in the joints, then Write turns the sums into positions, rotations and scales and
 * clears them for the next frame. Clips that move the same node share its joint, which also holds
 * the rest pose that fills up missing weight.
 */
#include "engine/render/skeleton.h"

namespace engine {

namespace {

Vec4 ToVec(Quat q) { return {q.x, q.y, q.z, q.w}; }
Quat ToQuat(Vec4 v) {
  float length = glm::length(v);
  return length > 1e-6f ? Quat(v.w / length, v.x / length, v.y / length, v.z / length) : Quat(1, 0, 0, 0);
}

// A turn and its negative are the same pose; blending needs the near one.
Vec4 Nearer(Vec4 to, Vec4 turn) { return glm::dot(to, turn) < 0 ? -turn : turn; }

// Straight between the keys; turns that are far apart keep an even speed.
Vec4 Between(Vec4 a, Vec4 b, float share, ClipTrack::Kind kind) {
  if (kind != ClipTrack::Kind::Rotation) return glm::mix(a, b, share);
  b = Nearer(a, b);
  // Near turns are mixed straight, which is cheaper and hardly differs; ToQuat restores the length
  // in Write.
  if (glm::dot(a, b) > 0.95f) return glm::mix(a, b, share);
  return ToVec(glm::slerp(ToQuat(a), ToQuat(b), share));
}

// The track's value at a time. `key` remembers where the last search ended.
Vec4 SampleTrack(const ClipTrack& track, float time, uint32_t& key) {
  auto& times = track.times;
  // Needs at least one key and one value, or this wraps around; BindingOf gives empty tracks no
  // joint, so Add never samples them.
  auto last = uint32_t(std::min(times.size(), track.values.size())) - 1;
  // Time went back, as when a clip loops, so the search starts again from the first key.
  if (key > last || times[key] > time) key = 0;
  if (time >= times[last]) key = last;
  while (key < last && times[key + 1] <= time) ++key;
  if (key == last || time <= times[key] || track.steps) return track.values[key];
  float share = (time - times[key]) / (times[key + 1] - times[key]);
  return Between(track.values[key], track.values[key + 1], share, track.kind);
}

Ref<Node> FindTrackNode(Node& root, const ClipTrack& track) {
  if (Ref<Node> there = root.Child(track.path)) return there;
  auto name = std::string_view(track.path);
  return root.Find(name.substr(name.rfind('/') + 1));
}

}  // namespace

void Skeleton::Forget() { _bindings.clear(); }

uint32_t Skeleton::JointOf(Ref<Node> node) {
  if (!node) return kNone;
  auto known = std::ranges::find(_joints, node, &Joint::node);
  if (known != _joints.end()) return uint32_t(known - _joints.begin());
  // The pose at this moment becomes the rest pose for good, so a node has to be bound before it is
  // moved.
  _joints.push_back({node, {Value{Vec4(node->Pos(), 0)}, {ToVec(node->Rot())}, {Vec4(node->Scale(), 0)}}});
  return uint32_t(_joints.size() - 1);
}

Skeleton::Binding& Skeleton::BindingOf(const std::shared_ptr<Clip>& clip) {
  for (auto& known : _bindings)
    if (known->clip == clip) return *known;
  auto& made = *_bindings.emplace_back(std::make_unique<Binding>());
  made.clip = clip;
  for (const ClipTrack& track : clip->tracks) {
    bool empty = track.times.empty() || track.values.empty();
    made.tracks.push_back({empty ? kNone : JointOf(FindTrackNode(*_root, track))});
  }
  return made;
}

void Skeleton::Add(const std::shared_ptr<Clip>& clip, float time, float weight) {
  Binding& binding = BindingOf(clip);
  for (size_t i = 0; i < binding.tracks.size(); ++i) {
    Bound& bound = binding.tracks[i];
    if (bound.joint == kNone) continue;
    const ClipTrack& track = clip->tracks[i];
    Value& value = _joints[bound.joint].values[size_t(track.kind)];
    Vec4 sample = SampleTrack(track, time, bound.key);
    // Turns are summed as plain vectors. Brought to the side of the rest pose, two equal ones of
    // opposite sign can't cancel out.
    if (track.kind == ClipTrack::Kind::Rotation) sample = Nearer(value.rest, sample);
    value.sum += sample * weight;
    value.weight += weight;
  }
}

void Skeleton::Write() {
  for (Joint& joint : _joints) {
    auto take = [&](ClipTrack::Kind kind, auto set) {
      Value& value = joint.values[size_t(kind)];
      if (value.weight <= 0) return;
      // A total weight of 0.25 leaves 0.75 to the rest pose; a total of 2 is divided out. Without
      // any weight the node isn't touched.
      if (joint.node)
        set(*joint.node, value.weight < 1 ? value.sum + value.rest * (1 - value.weight) : value.sum / value.weight);
      value.sum = Vec4(0);
      value.weight = 0;
    };
    take(ClipTrack::Kind::Position, [](Node& n, Vec4 v) { n.SetPos(Vec3(v)); });
    take(ClipTrack::Kind::Rotation, [](Node& n, Vec4 v) { n.SetRot(ToQuat(v)); });
    take(ClipTrack::Kind::Scale, [](Node& n, Vec4 v) { n.SetScale(Vec3(v)); });
  }
}

}  // namespace engine
