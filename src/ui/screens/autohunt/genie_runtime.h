// QelGenieRuntime: the automatic hunt. Four times a second it heals, keeps buffs up, fights around the spot where it
// began, and checks whether it is time for town. It acts through the same services as the player's fingers.
//
//   QelGenieRuntime::Ensure(&node()).Begin(_options);      // later edits of the options count at the next tick
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/screens/autohunt/hunt_rules.h"

class QelGenieOptions;
class QelGenieRangeDecal;
class QelLocalPlayer;
class QelSkillUse;
struct QelSkillRow;

class QelGenieRuntime : public Component, public Singleton<QelGenieRuntime> {
 public:
  void Begin(std::shared_ptr<QelGenieOptions> options);  // again: starts over where the character stands
  void End();                                            // tells the server nothing
  bool IsRunning() const { return _hunt.has_value(); }
  void RefreshRangeDecal();

  void Update();
  void Destroyed();

 private:
  // All that a new hunt starts without. Times are those of the game's clock.
  struct Hunt {
    std::optional<Vec3> origin;  // none until the character stands in the world
    Every tick{0.25};
    Every emptyShot{10};
    double nextSkillAt = 0;
    double nextPotionAt = 0;
    double nextAssistAt = 0;
    double hammerAt = 0;
    size_t attackCursor = 0;               // among the attack slots that are filled
    HuntRules::Deadlines locks{0.35f};     // not tried again, so that the server has time to answer
    HuntRules::Deadlines supportHolds{1};  // the buff is taken to be there, or on its way
    bool sawParty = false;
    bool spiritUsed = false;
  };
  // What a slot holds, and the skill behind it: the two ids differ for a scroll.
  struct Slotted {
    uint32_t id = 0;
    const QelSkillRow* skill = nullptr;
  };

  void Tick();
  void Settle();
  void RemoveTraces();
  void OnSkillFail(uint32_t skillId);

  static Slotted Resolve(uint32_t id);
  static HuntRules::SkillTimes TimesOf(const QelSkillRow& skill);
  bool CasterIdle() const;
  bool IsReady(Slotted) const;
  bool Cast(const QelSkillRow& skill);
  static void Extend(HuntRules::Deadlines&, Slotted, float seconds);

  void Recover();
  bool UsePotion(int hpPercent, int mpPercent);
  bool CastRecoverySkill(bool forHp);

  bool Support();  // true: the attack has to wait
  std::vector<uint32_t> WantedSupports() const;
  bool IsMissing(uint32_t supportId) const;
  bool CastSupport(uint32_t supportId);
  float SupportSleep() const;

  void Attack();
  void Fight(QelLocalPlayer& player, Vec3 target, float skillReach);
  std::optional<float> LongestAttackReach() const;
  void TryCastAttackSkills();
  float ActivityRange() const;

  void Upkeep();
  void TryTownReturn(std::string_view reason);

  std::shared_ptr<QelGenieOptions> _opt;
  std::optional<Hunt> _hunt;
  Ref<QelSkillUse> _caster;
  Ref<QelGenieRangeDecal> _rangeDecal;
  bool _loggedMissingHost = false;
};
