// A standing figure of 20 bones made in code, with a clip in which it breathes.
#pragma once
#include "engine/render/animation.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"

// Builds a skinned human shape and a looping clip for it from one table of bones. Make turns the
// table into a tree of nodes, Breath into one rotation track per bone, and MakeMesh into bind
// poses, while the rings of the mesh name their bones by index into the same table. The mesh is
// modelled with the arms stretched out sideways and no bone turned; the resting turns come in only
// through the clip. The constructor makes the mesh once, and Make gives it to each figure.
struct FigureBone {
  const char* name;
  int parent;
  engine::Vec3 at, turn{0}, breath{0};  // degrees
};
// A bone's place in this list is its number, so the order can't change alone: MakeMesh starts its
// limbs at 5, 9, 13 and 16 and counts on from there, and the belt is 19. A parent must stand
// before its children, because Make looks it up among the nodes already made. `at` is measured
// from the figure's origin, not from the parent.
inline const std::vector<FigureBone> kBones = {
    {"Hips", -1, {0, 0.98f, 0}},
    {"Waist", 0, {0, 1.1f, 0}, {0, 0, 0}, {-1.5f, 0, 0}},
    {"Chest", 1, {0, 1.26f, 0}, {0, 0, 0}, {-2.5f, 0, 0}},
    {"Neck", 2, {0, 1.5f, 0}, {0, 0, 0}, {2, 0, 0}},
    {"Head", 3, {0, 1.6f, 0.01f}, {0, 0, 0}, {2, 0, 0}},
    {"LeftShoulder", 2, {-0.05f, 1.43f, 0}, {0, 0, 0}, {0, 0, -3}},
    {"LeftArm", 5, {-0.19f, 1.42f, 0}, {0, 0, 62}, {0, 0, -3}},
    {"LeftForearm", 6, {-0.47f, 1.42f, 0}, {0, 22, 0}, {0, 4, 0}},
    {"LeftHand", 7, {-0.72f, 1.42f, 0}, {0, 0, 8}},
    {"RightShoulder", 2, {0.05f, 1.43f, 0}, {0, 0, 0}, {0, 0, 3}},
    {"RightArm", 9, {0.19f, 1.42f, 0}, {0, 0, -62}, {0, 0, 3}},
    {"RightForearm", 10, {0.47f, 1.42f, 0}, {0, -22, 0}, {0, -4, 0}},
    {"RightHand", 11, {0.72f, 1.42f, 0}, {0, 0, -8}},
    {"LeftThigh", 0, {-0.1f, 0.92f, 0}, {-3, 0, -3}, {-1, 0, 0}},
    {"LeftShin", 13, {-0.1f, 0.5f, 0.01f}, {5, 0, 0}, {2, 0, 0}},
    {"LeftFoot", 14, {-0.1f, 0.09f, -0.01f}, {-2, 0, 3}, {-1, 0, 0}},
    {"RightThigh", 0, {0.1f, 0.92f, 0}, {-3, 0, 3}, {-1, 0, 0}},
    {"RightShin", 16, {0.1f, 0.5f, 0.01f}, {5, 0, 0}, {2, 0, 0}},
    {"RightFoot", 17, {0.1f, 0.09f, -0.01f}, {-2, 0, -3}, {-1, 0, 0}},
    {"Belt", 0, {0, 1.0f, 0}},
};

class Figure {
 public:
  Figure() { MakeMesh(); }

  // The object with its skeleton and a renderer; the clip fits an animator on it.
  engine::Node& Make(std::string_view name, engine::Node* parent = nullptr) const {
    using namespace engine;
    Node& root = Node::Create(name, parent);
    std::vector<Ref<Node>> bones;
    for (const FigureBone& bone : kBones) {
      Node& node = Node::Create(bone.name, bone.parent < 0 ? &root : bones[size_t(bone.parent)].get());
      // The table's positions are absolute, a node's is relative to its parent: the waist gets 1.1
      // - 0.98 = 0.12 above the hips. The plain difference is enough because no node is turned
      // here.
      node.SetPos(bone.at - (bone.parent < 0 ? Vec3(0) : kBones[size_t(bone.parent)].at));
      bones.push_back(node);
    }
    Node& body = Node::Create("Body", &root);
    auto& renderer = body.Add<SkinnedRenderer>();
    renderer.mesh = mesh;
    renderer.bones = bones;
    renderer.rootBone = bones[0];
    renderer.shared = {Material::Make("Qel/Character")};
    return root;
  }

  // Every bone turns a little, as in recorded clips.
  std::shared_ptr<engine::Clip> Breath() const {
    using namespace engine;
    auto clip = std::make_shared<Clip>();
    clip->name = "0_breath";
    clip->length = 3;
    clip->loop = true;
    for (const FigureBone& bone : kBones) {
      ClipTrack turn{.kind = ClipTrack::Kind::Rotation, .path = PathOf(bone)};
      // 31 keys at tenths of a second, from 0 to 3. Key 15 is the full breath, where the left
      // arm's 62 degrees have become 59; key 30 repeats the pose of key 0, so the loop closes
      // without a jump.
      for (int i = 0; i <= 30; ++i) {
        float breath = 0.5f - 0.5f * std::cos(float(i) / 30 * glm::two_pi<float>());
        Quat q = FromEuler(bone.turn + bone.breath * breath);
        turn.times.push_back(float(i) / 10);
        turn.values.push_back({q.x, q.y, q.z, q.w});
      }
      clip->tracks.push_back(std::move(turn));
    }
    return clip;
  }

  std::shared_ptr<engine::Mesh> mesh = std::make_shared<engine::Mesh>();

 private:
  using Vec3 = engine::Vec3;
  static std::string PathOf(const FigureBone& bone) {
    // Climbs up to the bone without a parent, so the chest becomes "Hips/Waist/Chest". The root's
    // own name is left out: the paths start below the node that Make returns.
    return (bone.parent < 0 ? "" : PathOf(kBones[size_t(bone.parent)]) + "/") + bone.name;
  }

  // One ring of a limb: where, how wide across and deep, on which bones.
  struct Ring {
    Vec3 at;
    float wide, deep;
    // Numbers in kBones. While share is 0, `next` has no weight and may be any valid bone.
    uint16_t bone, next;
    float share;  // of `next`
    engine::Color color;
  };

  // A rounded tube through the rings, closed at both ends; a ring's colour reaches up to the next one. `side` is where
  // the width lies.
  void AddLimb(std::vector<Ring> rings, Vec3 side, std::vector<uint32_t>& triangles) {
    constexpr int kAround = 20, kSteps = 4;
    // `front` flips together with `along`, so a left and a right arm keep the same handedness and
    // one triangle order serves both. The first and last ring must lie apart, and not in the
    // direction of `side`, or there is no axis to take.
    Vec3 along = glm::normalize(rings.back().at - rings.front().at), front = glm::cross(along, side);
    rings.insert(rings.begin(), rings.front());
    rings.push_back(rings.back());
    // The copies at both ends keep their neighbour's place but have no width, so the tube narrows
    // to a point. The 13 rings of the trunk become 15, with 14 stretches between them.
    for (Ring* end : {&rings.front(), &rings.back()}) end->wide = end->deep = 0;
    // A Catmull-Rom spline from ring i to ring i + 1. It passes through both and takes its
    // direction from the rings on either side; past the ends the outermost ring is used again.
    auto curve = [&](size_t i, float t, auto value) {
      auto at = [&](size_t n) { return value(rings[std::min(n, rings.size() - 1)]); };
      auto a = at(i ? i - 1 : 0), b = at(i), c = at(i + 1), d = at(i + 2);
      return b + (c - a) * (0.5f * t) + (a * 2.f - b * 5.f + c * 4.f - d) * (0.5f * t * t) +
             (b * 3.f - a - c * 3.f + d) * (0.5f * t * t * t);
    };
    // Each stretch makes its own rings at t = 0 and t = 1, so a ring between two stretches exists
    // twice, in the same place and with the same weights but in the colours of both. That keeps
    // the colour edge sharp.
    for (size_t i = 0; i + 1 < rings.size(); ++i)
      for (int step = 0; step <= kSteps; ++step) {
        float t = float(step) / kSteps;
        auto size = [&](float when) {
          return glm::max(curve(i, when, [](const Ring& r) { return engine::Vec2(r.wide, r.deep); }), 0.f);
        };
        auto place = [&](float when) { return curve(i, when, [](const Ring& r) { return r.at; }); };
        // How far the tube advances along its axis in 0.02 of t. The lower bound keeps the
        // division below from meeting a zero or negative length where rings nearly coincide.
        float length = std::max(glm::dot(place(t + 0.01f) - place(t - 0.01f), along), 1e-4f);
        engine::Vec2 slope = (size(t + 0.01f) - size(t - 0.01f)) / length;
        AddRing(rings[i], rings[i + 1], t, place(t), side * size(t).x, front * size(t).y,
                along * (slope.x + slope.y) * 0.5f, kAround);
        // The triangles below join the ring just added to the one 20 vertices on, which the next
        // step adds. After the last step of a stretch no such ring follows.
        if (step == kSteps) continue;
        auto first = uint32_t(mesh->positions.size()) - kAround;
        for (uint32_t k = 0; k < kAround; ++k) {
          uint32_t a = first + k, b = first + (k + 1) % kAround;
          for (uint32_t corner : {a, b, a + kAround, b, b + kAround, a + kAround}) triangles.push_back(corner);
        }
      }
  }

  void AddRing(const Ring& from, const Ring& to, float t, Vec3 at, Vec3 wide, Vec3 deep, Vec3 slope, int around) {
    // Bone numbers can't be blended, so the weights switch from one ring's to the next one's
    // halfway.
    const Ring& nearer = t < 0.5f ? from : to;
    for (int k = 0; k < around; ++k) {
      float turn = glm::two_pi<float>() * float(k) / float(around);
      Vec3 out =
          glm::normalize(wide + deep * 1e-3f) * std::cos(turn) + glm::normalize(deep + wide * 1e-3f) * std::sin(turn);
      mesh->positions.Edit().push_back(at + wide * std::cos(turn) + deep * std::sin(turn));
      // Where the tube widens, its surface looks partly back along the axis; subtracting the slope
      // tips the normal that way.
      mesh->normals.Edit().push_back(glm::normalize(out - slope));
      mesh->colors.Edit().push_back(from.color);
      mesh->weights.Edit().push_back({{nearer.bone, nearer.next, 0, 0}, {1 - nearer.share, nearer.share, 0, 0}});
    }
  }

  void MakeMesh() {
    const engine::Color skin = engine::Rgb(0xD9A882), hair = engine::Rgb(0x4A3426), shirt = engine::Rgb(0x3F6F8C),
                        trim = engine::Rgb(0xC8A34E), trousers = engine::Rgb(0x6B5A48), boots = engine::Rgb(0x3D2E26),
                        leather = engine::Rgb(0x7A4E2E);
    std::vector<uint32_t> triangles;
    const Vec3 x(1, 0, 0), z(0, 0, 1);
    AddLimb({{{0, 0.86f, 0}, 0.01f, 0.01f, 0, 0, 0, trousers},
             {{0, 0.87f, 0}, 0.15f, 0.1f, 0, 0, 0, shirt},
             {{0, 0.97f, 0}, 0.155f, 0.105f, 0, 0, 0, shirt},
             {{0, 0.98f, 0}, 0.16f, 0.11f, 19, 0, 0, leather},
             {{0, 1.03f, 0}, 0.15f, 0.105f, 19, 0, 0, leather},
             {{0, 1.04f, 0}, 0.14f, 0.1f, 0, 1, 0.5f, shirt},
             {{0, 1.15f, 0}, 0.14f, 0.1f, 1, 2, 0.4f, shirt},
             {{0, 1.3f, 0}, 0.175f, 0.12f, 2, 2, 0, shirt},
             {{0, 1.4f, 0}, 0.17f, 0.11f, 2, 2, 0, shirt},
             {{0, 1.46f, 0}, 0.11f, 0.08f, 2, 2, 0, shirt},
             {{0, 1.475f, 0}, 0.07f, 0.065f, 2, 3, 0.5f, trim},
             {{0, 1.48f, 0}, 0.05f, 0.05f, 3, 3, 0, skin},
             {{0, 1.56f, 0}, 0.045f, 0.05f, 3, 4, 0.5f, skin}},
            x, triangles);
    AddLimb({{{0, 1.53f, 0.03f}, 0.01f, 0.01f, 4, 4, 0, skin},
             {{0, 1.55f, 0.025f}, 0.05f, 0.055f, 4, 4, 0, skin},
             {{0, 1.6f, 0.01f}, 0.072f, 0.085f, 4, 4, 0, skin},
             {{0, 1.67f, 0.01f}, 0.08f, 0.095f, 4, 4, 0, skin},
             {{0, 1.7f, 0}, 0.085f, 0.1f, 4, 4, 0, hair},
             {{0, 1.75f, -0.005f}, 0.08f, 0.095f, 4, 4, 0, hair},
             {{0, 1.79f, -0.01f}, 0.05f, 0.06f, 4, 4, 0, hair},
             {{0, 1.8f, -0.01f}, 0.005f, 0.005f, 4, 4, 0, hair}},
            x, triangles);
    for (float s : {-1.f, 1.f}) {
      // The first bone of each limb. From 5, next() gives upper arm 6, forearm 7 and hand 8.
      auto arm = uint16_t(s < 0 ? 5 : 9), leg = uint16_t(s < 0 ? 13 : 16);
      auto at = [&](float out, float up, float ahead = 0) { return Vec3(s * out, up, ahead); };
      auto next = [](uint16_t bone, int n) { return uint16_t(bone + n); };
      AddLimb({{at(0.1f, 1.4f), 0.05f, 0.05f, arm, arm, 0, shirt},
               {at(0.17f, 1.415f), 0.072f, 0.068f, arm, next(arm, 1), 0.5f, shirt},
               {at(0.24f, 1.42f), 0.062f, 0.06f, next(arm, 1), arm, 0, shirt},
               {at(0.4f, 1.42f), 0.055f, 0.052f, next(arm, 1), arm, 0, shirt},
               {at(0.42f, 1.42f), 0.056f, 0.053f, next(arm, 1), arm, 0, trim},
               {at(0.43f, 1.42f), 0.043f, 0.04f, next(arm, 1), next(arm, 2), 0.3f, skin},
               {at(0.5f, 1.42f), 0.044f, 0.04f, next(arm, 2), next(arm, 1), 0.2f, skin},
               {at(0.58f, 1.42f), 0.046f, 0.042f, next(arm, 2), arm, 0, leather},
               {at(0.69f, 1.42f), 0.034f, 0.034f, next(arm, 2), arm, 0, leather},
               {at(0.7f, 1.42f), 0.026f, 0.03f, next(arm, 2), next(arm, 3), 0.5f, skin},
               {at(0.77f, 1.42f), 0.02f, 0.044f, next(arm, 3), arm, 0, skin},
               {at(0.85f, 1.42f), 0.015f, 0.035f, next(arm, 3), arm, 0, skin},
               {at(0.88f, 1.42f), 0.004f, 0.008f, next(arm, 3), arm, 0, skin}},
              Vec3(0, 1, 0), triangles);
      // Runs downward. The knee joint is at 0.5, and the rings at 0.55 and 0.46 divide their
      // weight between thigh and shin so that it bends smoothly.
      AddLimb({{at(0.08f, 0.95f), 0.06f, 0.08f, leg, 0, 0.5f, trousers},
               {at(0.095f, 0.85f), 0.09f, 0.095f, leg, 0, 0.2f, trousers},
               {at(0.1f, 0.55f, 0.005f), 0.062f, 0.068f, leg, next(leg, 1), 0.3f, trousers},
               {at(0.1f, 0.46f, 0.01f), 0.06f, 0.064f, next(leg, 1), leg, 0.2f, trousers},
               {at(0.1f, 0.42f), 0.068f, 0.07f, next(leg, 1), leg, 0, boots},
               {at(0.1f, 0.3f, -0.01f), 0.062f, 0.068f, next(leg, 1), leg, 0, boots},
               {at(0.1f, 0.12f, -0.01f), 0.044f, 0.05f, next(leg, 1), next(leg, 2), 0.4f, boots},
               {at(0.1f, 0.07f, 0), 0.046f, 0.07f, next(leg, 2), leg, 0, boots}},
              x, triangles);
      AddLimb({{at(0.1f, 0.04f, -0.08f), 0.01f, 0.01f, next(leg, 2), leg, 0, boots},
               {at(0.1f, 0.04f, -0.075f), 0.04f, 0.038f, next(leg, 2), leg, 0, boots},
               {at(0.1f, 0.045f, 0.04f), 0.046f, 0.045f, next(leg, 2), leg, 0, boots},
               {at(0.1f, 0.03f, 0.14f), 0.045f, 0.03f, next(leg, 2), leg, 0, boots},
               {at(0.1f, 0.025f, 0.18f), 0.02f, 0.015f, next(leg, 2), leg, 0, boots}},
              x, triangles);
    }
    mesh->SetTriangles(0, triangles);
    mesh->RecalcBounds();
    // The inverse of the bone's unturned placement in Make, in the same order as the renderer's
    // bones. It takes the joint to the origin, about which the bone then turns.
    for (const FigureBone& bone : kBones) mesh->bindPoses.Edit().push_back(glm::translate(engine::Mat4(1), -bone.at));
  }
};
