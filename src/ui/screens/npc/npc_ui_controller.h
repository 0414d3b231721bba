// QelNpcUiController: begins a talk with an NPC, opens the window that the server's answer asks for, and closes them
// all when the player walks away.
//
//   if (auto* npcs = QelNpcUiController::Instance()) npcs->BeginNpcInteraction(unit.ServerId, &unit);
//
// Talk, shop, crafts, storage and resets are in npc_ui_controller.cpp, menus and quests in
// npc_ui_controller_menus.cpp.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/npc_trade_records.h"
#include "net/records/quest_packet.h"
#include "net/records/select_msg_packet.h"

class QelNpcUnit;
enum class QelNpcServiceKind : uint32_t;
struct QelAllPointChangePacket;
struct QelItemUpgradePacket;
struct QelNationTransferPacket;
struct QelWarehousePacket;

class QelNpcUiController : public Component, public Singleton<QelNpcUiController> {
 public:
  static constexpr float NpcUiLeaveDistance = 5.5f;

  // ---- The talk. The unit is none when only its id is known.
  void BeginNpcInteraction(int16_t serverId, QelNpcUnit* unit);
  void SetActiveNpc(int16_t serverId, QelNpcUnit* unit);
  int16_t ActiveNpcSid() const { return _activeNpcSid; }
  std::string ResolveNpcName(int16_t eventSid) const;
  bool IsAnyModalOpen() const;
  void CloseAll();
  void Hide() { CloseAll(); }  // as the table of screens calls it

  // ---- What the buttons of the dialogue and of other windows ask for
  void OpenDialogueShop(uint32_t sellingGroup, int16_t npcSid, bool repair, bool waitForTrade);
  void OpenAnvilDirect(int16_t npcSid, uint8_t upgradeOpcode);
  void OpenChaoticDirect(int16_t npcSid);
  void OpenCraftWindow();
  void OpenClassChange();
  void OpenNationChange();
  void OpenNameChange();
  void OpenStashedSelectMsg();
  void AskForStatReset();
  void AskForSkillReset();
  static void RequestWarehouseOpen(int16_t npcSid);
  static void ApplyLocalClass(uint16_t classId, bool chicken);
  static uint16_t NextJobClass(uint16_t classId);     // 0 for all but a novice
  static std::string CraftItemName(uint32_t itemId);  // empty for an unknown item

  // ---- A quest's menu in the quest look window instead of the dialogue
  static bool ShouldOpenQuestLook(const QelSelectMsgPacket& menu);
  void OpenSelectMsgOnQuestLook(const QelSelectMsgPacket& menu, const std::string& npcName);

  // ---- The server's messages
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

  void Update();

 private:
  struct ShownMenu {
    QelSelectMsgPacket menu;
    std::string npcName;
  };

  uint16_t ActiveProto() const;  // 0 without a unit
  void AdoptTargetAsNpc();
  void ShowDialogue(QelNpcServiceKind kind);
  void ShowServices(const QelTradeNpcPacket& shop);
  void OpenShop(uint32_t sellingGroup, int16_t npcSid, bool repair);
  void OpenAnvilDialogue(int16_t npcSid);
  void OpenAnvilSelect(int16_t npcSid);
  void OpenCrackService(int16_t npcSid);
  void OpenChaoticUi(int16_t npcSid);
  void OpenWarehouseFromNpc();
  void OpenDialogueChoices(std::string_view header, const std::vector<std::string>& options,
                           std::function<void(uint8_t)> onSelect);

  void OpenSelectMsgOnDialogue(const QelSelectMsgPacket& menu, const std::string& npcName);
  void HandleNpcMsg(uint32_t talkOrHelperId, uint16_t npcProto);
  void HandleRewards(const std::vector<QelQuestGiveItem>& items);
  uint16_t TurnInProto() const { return _awaitSelectNpcProto ? _awaitSelectNpcProto : ActiveProto(); }

  int16_t _activeNpcSid = 0;
  Ref<QelNpcUnit> _activeNpc;
  std::optional<Vec3> _npcUiAnchor;  // while a window is open

  bool _tradeAccepted = false;  // a shop was opened in this talk
  bool _talked = false;         // a talk was begun at all
  uint32_t _pendingTradeGroup = 0;
  bool _pendingTradeRepair = false;
  std::array<uint32_t, QelTradeNpcPacket::InvPriceCount> _npcSellPrices{};

  std::optional<QelSelectMsgPacket> _stashedSelectMsg;
  std::optional<ShownMenu> _lastSelectMsg;
  std::vector<QelQuestGiveItem> _lastRewards;
  InFlight<> _picking{2, ""};         // a quest from somebody's list
  uint16_t _awaitSelectNpcProto = 0;  // whose list that was the last time
};
