#include "net/records/npc_info_packet.h"

void QelNpcInfoPacket::Fields(QelRecordIo& io) {
  io(ServerId, IsTarget, ProtoId, PictureId, PhaseId, NpcType, ScaleId);
  if (NpcType == 15 || NpcType == 64) io(OwnerName, SpecialName);
  io(Nation, Level, X, Y, Z, Status, ObjectType);
  if (NpcType == 155) io(MarkVersion, ClanId);
  auto steps = static_cast<uint8_t>(Direction / 2);
  io(steps);
  Direction = steps * 2.0f;
  io(ManualSelect, ActionType);
}

void QelNpcMovePacket::Fields(QelRecordIo& io) {
  io(ServerId, X, Y, Z, Speed);
  io.Opt(MoveState);
  if (MoveState == 0) Speed = 0;
  if (io.Has(1, HasTargetFlag)) io(IsTarget);
}
