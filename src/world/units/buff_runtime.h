// QelBuffRuntime: the buffs and curses on the own character, and the speeds that follow from them.
//
//   QelBuffRuntime::ApplyType4OrQueue(skill, secondsLeft);
//   if (auto* buffs = QelBuffRuntime::Instance()) speed *= buffs->MoveSpeedMul();
#pragma once
#include "engine/scene/component.h"
#include "engine/scene/event.h"
#include "kit/engine.h"

class QelLocalPlayer;
struct QelSkillRow;

struct QelBuffEntry {
  uint32_t SkillId = 0;
  int32_t BuffType = 0;  // entries of one type above 0 replace each other
  double ExpireAt = 0;   // real time
  float Duration = 0;
  int32_t MoveSpeedPct = 0, AttackSpeedPct = 0;
  int32_t MaxHp = 0, MaxMp = 0;
  int32_t FxId = 0;
  bool IsDebuff = false;
  std::string Name;
  bool Extended = false;

  float Remaining() const;
  bool HasStats() const { return MoveSpeedPct > 0 || AttackSpeedPct > 0 || MaxHp != 0 || MaxMp != 0; }
};

class QelBuffRuntime : public Component {
 public:
  static constexpr int BuffAc = 2, BuffAttackSpeed = 5, BuffSpeed = 6, BuffSpeed2 = 40, BuffHot = 301;
  static constexpr int BuffStateBase = 900, BuffHide = 901, BuffStealth = 902, BuffDetect = 903;
  static constexpr int ScrollBodyFx = 701;

  Event<> Changed;

  static QelBuffRuntime* Instance() { return _instance.get(); }
  static QelBuffRuntime* Ensure(QelLocalPlayer* player);  // without a player: the instance
  void Bind(QelLocalPlayer& player);

  static bool IsTrackableBuff(const QelSkillRow& skill);
  static bool IsDebuffSkill(const QelSkillRow& skill);
  static bool IsScrollBodyBuff(const QelSkillRow& skill);

  // ---- Starting. A buff waits in a queue until there is a character to carry it and the tables know its skill.
  void ApplyType4(const QelSkillRow& skill, float remainingSec);
  static void ApplyType4OrQueue(const QelSkillRow& skill, float remainingSec);
  static void RememberUnresolved(uint32_t skillId, float remainingSec);
  static void ClearPending();
  void Extend(uint32_t skillId);

  // ---- Ending
  enum class By { Player, Server };  // only the server lifts curses
  void CancelSkill(uint32_t skillId, By by = By::Player);
  void ExpireWire(uint8_t code);  // as the server names what has ended
  void ExpireBuffType(int type);
  void ExpireSkill(uint32_t skillId);
  void HandleStatusCure(uint8_t statusType);

  // ---- Asking
  std::span<const QelBuffEntry> Active() const { return _active; }  // oldest first
  float MoveSpeedMul() const { return _moveSpeedMul; }
  float AttackSpeedMul() const { return _attackSpeedMul; }
  float RemainingForSkill(uint32_t skillId) const;
  bool HasSkill(uint32_t skillId, float minRemain) const { return RemainingForSkill(skillId) > minRemain; }
  bool HasActiveBuff(const QelSkillRow& skill, float minRemain) const;
  bool HasBuffType(int type) const;

  void Update();

 private:
  template <class Test>
  bool EndWhere(Test ends);
  template <class Test>
  void ExpireWhere(Test ends);
  void FlushPending();
  QelBuffEntry& AddEntry(const QelSkillRow& skill, int fxId);
  void StopEffectOf(const QelBuffEntry&);
  void StopEffect(int fxId);
  void Recalc();

  static inline Ref<QelBuffRuntime> _instance;
  std::vector<QelBuffEntry> _active;
  Ref<QelLocalPlayer> _player;
  float _moveSpeedMul = 1, _attackSpeedMul = 1;
};
