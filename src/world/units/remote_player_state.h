// What is known of another player, whether it has a body or not.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/ref.h"
#include "kit/engine.h"

class QelOtherPlayer;
struct QelUserInfoPacket;

// How much of a player is shown. None: it has no body.
enum class QelPlayerLodTier : uint8_t { None, Far, Mid, Near };

struct QelRemotePlayerState {
  static constexpr float DefaultSpeed = 3.5f;
  static constexpr uint8_t StanceStanding = 1, StanceSitting = 2, StanceDead = 3;

  int16_t Sid = 0;
  std::shared_ptr<QelUserInfoPacket> Info;  // shared with its body; later messages edit it
  std::string AvatarId;

  Vec3 Position{0};
  std::optional<Vec3> MoveTarget;
  float MoveSpeed = DefaultSpeed;
  std::optional<float> YawDegrees;
  bool GenieActive = false;
  double LastCombatAt = -999;  // real time of its last blow, or of its death
  int16_t LastAttackTarget = -1;
  std::optional<uint32_t> PendingBlink;  // came while it had no body

  Ref<QelOtherPlayer> Visual;
  QelPlayerLodTier Tier = QelPlayerLodTier::None;      // of its body
  QelPlayerLodTier WantTier = QelPlayerLodTier::None;  // by the last evaluation
  bool SpawnQueued = false;

  // ---- Kept by the interest manager
  int32_t EvalStamp = 0;
  float DistSqr = 0;
  bool Forced = false;
  int64_t CellKey = 0;
  int32_t CellIndex = -1;  // -1: in no cell

  bool IsDead() const;
  void AdvanceHeadless(float seconds);
  void CaptureFromVisual();
  void WritePositionToInfo() const;
};
