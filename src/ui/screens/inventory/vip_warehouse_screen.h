#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelVipWarehousePacket;

// The premium storage.
class QelVipWarehouseScreen : public Component, public Singleton<QelVipWarehouseScreen> {
 public:
  void HandlePacket(const QelVipWarehousePacket& packet);
  void ResetSession();  // a game starts: nothing is open
};
