#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelNationTransferPacket;

// Windows that the server opens by a command.
class QelLocalCommandScreens : public Component, public Singleton<QelLocalCommandScreens> {
 public:
  void HandleJobChange(const QelNationTransferPacket& packet);
};
