/*
 * Keeps a player's position current with or without a body: AdvanceHeadless walks it towards the
 * move target, while CaptureFromVisual takes it from the body and copies it to the shared info.
 */
#include "world/units/remote_player_state.h"

#include "engine/scene/node.h"
#include "net/records/user_info_packet.h"
#include "world/avatar/remote/other_player.h"

bool QelRemotePlayerState::IsDead() const { return Info->ResHpType == StanceDead; }

void QelRemotePlayerState::AdvanceHeadless(float seconds) {
  if (!MoveTarget) return;
  const Vec3 way = (*MoveTarget - Position) * Vec3(1, 0, 1);
  const float distance = glm::length(way);
  const float step = MoveSpeed * seconds;
  // At speed 3.5 a tenth of a second covers 0.35 m; a shorter remainder lands exactly on the
  // target instead of passing it. The small limit also avoids dividing by a tiny distance.
  if (distance <= step || distance < 0.01f) {
    Position = *MoveTarget;
    return MoveTarget.reset();
  }
  Position += way * (step / distance);
  Position.y = MoveTarget->y;
}

void QelRemotePlayerState::CaptureFromVisual() {
  if (!Visual) return;
  Position = Visual->node().WorldPos();
  YawDegrees = Visual->YawDegrees();
  WritePositionToInfo();
}

void QelRemotePlayerState::WritePositionToInfo() const {
  Info->X = Position.x;
  Info->Y = Position.y;
  Info->Z = Position.z;
}
