#pragma once

// When the own character's skills are ready again, in game time.
class QelSkillCooldowns {
 public:
  static bool IsOn(uint32_t skillId) { return Remaining(skillId) > 0; }
  static float Remaining(uint32_t skillId);           // seconds; 0: ready
  static void Arm(uint32_t skillId, double seconds);  // from now; 0 seconds change nothing
  static void Clear(uint32_t skillId);
  static void ClearAll();
};
