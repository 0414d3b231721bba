/*
 * Declares the single world component that takes in the server's messages about NPCs and monsters.
 * Some handlers read the raw body themselves, others get a packet already decoded.
 */
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelByteBuffer;
struct QelItemDropPacket;
struct QelNpcMovePacket;

// The units that the server runs: NPCs and monsters.
class QelNpcWorld : public Component, public Singleton<QelNpcWorld> {
 public:
  void HandleNpcInOut(QelByteBuffer& body);
  void HandleNpcReqInBatch(QelByteBuffer& body);
  void HandleNpcRegion(QelByteBuffer& body);
  void HandleNpcMove(const QelNpcMovePacket& move);
  void HandleItemDrop(const QelItemDropPacket& drop);
  void HandleDead(int16_t serverId);
};
