#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelAllPointChangePacket;
struct QelItemTradeResultPacket;
struct QelItemUpgradePacket;
struct QelNationTransferPacket;
struct QelQuestPacket;
struct QelSelectMsgPacket;
struct QelTradeNpcPacket;
struct QelWarehousePacket;

// Opens the window that a talk with an NPC leads to, and hands it the server's answers.
class QelNpcUiController : public Component, public Singleton<QelNpcUiController> {
 public:
  void HandleTradeNpc(const QelTradeNpcPacket& shop);
  void HandleItemTrade(const QelItemTradeResultPacket& result);
  void HandleSelectMsg(const QelSelectMsgPacket& menu);
  void HandleWarehouse(const QelWarehousePacket& packet);
  void HandleQuest(const QelQuestPacket& quest);
  void HandleItemUpgrade(const QelItemUpgradePacket& result);
  void HandleClassChange(uint8_t sub, uint16_t code);
  void HandleAllPointChange(const QelAllPointChangePacket& result);
  void HandleAllSkillPtChange(uint8_t result, uint32_t gold, uint8_t freePoints);
  void HandleNameChange(uint8_t sub, const std::string& name);
  void HandleNationTransfer(const QelNationTransferPacket& packet);
};
