#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelBundleOpenPacket;
struct QelItemGetPacket;

// What lies in an opened chest.
class QelLootHud : public Component, public Singleton<QelLootHud> {
 public:
  void ShowBundle(const QelBundleOpenPacket& bundle);
  void Hide();
  void OnItemGet(const QelItemGetPacket& taken);
};
