// QelBuffRuntime: the buffs and curses on the own character, and the speeds that follow from them. They outlast its
// body, which only shows them, and end with the connection: over the next one the server tells those that are left.
//
//   QelBuffRuntime::Ensure().ApplyType4(skill, secondsLeft);
//   if (auto* buffs = QelBuffRuntime::Instance()) speed *= buffs->MoveSpeedMul();
#pragma once
#include "engine/base/clock.h"
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelLocalPlayer;
struct QelMagicPacket;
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
  std::optional<double> KnownUntil;  // of a buff that is only assumed: when the one that the server knows of ends

  float Remaining() const;
  bool HasStats() const { return MoveSpeedPct > 0 || AttackSpeedPct > 0 || MaxHp != 0 || MaxMp != 0; }
};

class QelBuffRuntime : public Component, public Singleton<QelBuffRuntime> {
 public:
  static constexpr int BuffAc = 2, BuffAttackSpeed = 5, BuffSpeed = 6, BuffSpeed2 = 40, BuffHot = 301;
  static constexpr int BuffStateBase = 900, BuffHide = 901, BuffStealth = 902, BuffDetect = 903;
  static constexpr int ScrollBodyFx = 701;
  static constexpr float TableDuration = -1;  // as the time that is left

  Event<> Changed;

  void Bind(QelLocalPlayer& player);  // the body that shows them; again for each new one

  static bool IsTrackableBuff(const QelSkillRow& skill);
  static bool IsDebuffSkill(const QelSkillRow& skill);
  static bool IsScrollBodyBuff(const QelSkillRow& skill);

  // ---- What the server says of buffs waits until the character is in the world, and is heard in its order then:
  // before that, neither its id nor the tables may be known.
  void Hear(std::function<void()> news);

  // ---- Starting
  void ApplyType4(const QelSkillRow& skill, float remainingSec);
  void Assume(const QelSkillRow& skill);             // the player has cast it, and the server hasn't spoken yet
  void TakeBack(uint32_t skillId);                   // what was assumed
  void Track(uint32_t skillId, float remainingSec);  // on the own character
  void TrackEffect(const QelMagicPacket& effect);    // on anybody; the others' are passed over
  void Extend(uint32_t skillId);

  // ---- Ending
  enum class By { Player, Server };  // only the server lifts curses
  void CancelSkill(uint32_t skillId, By by = By::Player);
  void ExpireWire(uint8_t code);  // as the server names what has ended
  void ExpireBuffType(int type);
  void HandleStatusCure(uint8_t statusType);
  void Clear();  // with the connection

  // ---- Asking
  std::span<const QelBuffEntry> Active() const { return _active; }  // oldest first
  float MoveSpeedMul() const { return _moveSpeedMul; }
  float AttackSpeedMul() const { return _attackSpeedMul; }
  float RemainingForSkill(uint32_t skillId) const;
  bool HasSkill(uint32_t skillId, float minRemain) const { return RemainingForSkill(skillId) > minRemain; }
  bool HasActiveBuff(const QelSkillRow& skill, float minRemain) const;
  bool HasBuffType(int type) const;

  void Created();
  void Update();

 private:
  struct Told {
    uint32_t skillId = 0;
    float remainingSec = 0;
    std::optional<int16_t> caster, target;  // none: it is on the own character
    double at = Clock::Real();
  };
  template <class Test>
  bool EndWhere(Test ends);
  template <class Test>
  void ExpireWhere(Test ends);
  void HearOf(const Told& buff);
  void Take(const Told& buff);
  void TakeWhatWasTold();
  QelBuffEntry& AddEntry(const QelSkillRow& skill, int fxId);
  void StartEffect(int fxId);
  void StopEffectOf(const QelBuffEntry&);
  void StopEffect(int fxId);
  void Recalc();

  std::vector<QelBuffEntry> _active;
  std::vector<std::function<void()>> _told;
  Ref<QelLocalPlayer> _player;
  float _moveSpeedMul = 1, _attackSpeedMul = 1;
};
