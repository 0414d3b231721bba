// SkillTarget: whom a skill of the own character is for, and whether it reaches that far.
//
//   const std::optional<SkillTarget> target = SkillTarget::Resolve(skill, body);
//   if (!target) return false;      // the player has been told why
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelSkillRow;

struct SkillTarget {
  static constexpr int16_t kNobody = -1;  // a whole group, or a place

  int16_t id = kNobody;
  Ref<Node> body;  // none for a party member who is out of view

  static std::optional<SkillTarget> Resolve(const QelSkillRow& skill, Node& caster);
  bool StillLiving(const QelSkillRow& skill) const;  // always true for a skill that is not aimed at enemies
};

// Tells the player when it is too far.
bool CheckValidDistance(const QelSkillRow& skill, const Node& caster, Vec3 point, float radius);

// The circle on the ground in which an arrow hits a unit.
struct BodyCircle {
  Vec3 centre{0};
  float radius = 1;

  static BodyCircle Of(Node& unit);
};
