// What the player can select: other players, units that the server runs, warp gates. Never the own character.
//
//   if (auto target = QelTargetable::Current; target && target->IsHostile()) Attack(*target);
#pragma once
#include "engine/scene/component.h"
#include "engine/scene/event.h"
#include "kit/engine.h"

class QelTargetable : public Component {
 public:
  static inline Ref<QelTargetable> Current;
  static inline Event<QelTargetable*> SelectionChanged;  // also when the same is selected again; none: nothing is
  static void Select(QelTargetable* unit);               // a hidden one clears the selection
  static void Clear();

  static std::span<QelTargetable* const> Live() { return _live; }  // the enabled ones, in no order
  static QelTargetable* FindByServerId(int16_t serverId);          // units before players
  // The two registries that it asks. Each enters itself when it is made.
  static inline QelTargetable* (*findNpc)(int16_t) = nullptr;
  static inline QelTargetable* (*findPlayer)(int16_t) = nullptr;
  static inline std::string (*nameOfPlayer)(int16_t) = nullptr;  // also of one too far away to be selected
  static inline Event<QelTargetable&> HostilityChanged;

  int16_t ServerId = 0;  // 0: the server doesn't know it
  int32_t ProtoId = 0;   // of its kind in the tables
  uint8_t NpcType = 0;
  std::string DisplayName;
  bool IsPlayer = false, IsGm = false;
  bool ManualSelect = false;  // selected by a touch only, never as the nearest enemy
  uint8_t Level = 0, Nation = 0;
  int32_t Hp = 0, HpMax = 0;  // maximum 0: the server hasn't told
  bool IsDead = false;
  uint32_t BundleId = 0;  // the loot on its corpse, 0 without any
  bool HiddenFromLocal = false;

  bool ServerIsTarget() const { return _serverIsTarget; }  // the server lets the player attack it
  void SetServerIsTarget(bool);

  bool IsAlive() const { return !IsDead && (HpMax < 1 || Hp > 0); }
  bool IsHostile() const { return IsAlive() && _serverIsTarget; }
  bool IsHostileForDisplay() const;  // players of the other nation look hostile even where nobody may fight
  bool IsEnemyPlayer() const { return IsPlayer && _serverIsTarget; }
  bool IsNeutralNpc() const { return !IsPlayer && !_serverIsTarget; }  // sells, gives quests, serves
  float HpRatio() const {
    return HpMax > 0 ? std::clamp(static_cast<float>(Hp) / static_cast<float>(HpMax), 0.0f, 1.0f) : 0;
  }

  void Enabled();
  void Disabled();

 private:
  static inline std::vector<QelTargetable*> _live;
  size_t _liveIndex = 0;
  bool _serverIsTarget = true;
};
