// What the game server says, as events. The session owns the one QelGameEvents and hands it to every new client, so
// what a screen has subscribed goes on after a reconnect:
//
//   GameEvents().OnChat.Set(*this, [this](const QelChatPacket& line) { Append(line); });
//
// They are raised on the main thread, in the order in which the messages came. Some messages are read only when
// somebody listens. A socket id is int16_t.
#pragma once
#include "engine/scene/event.h"

class QelByteBuffer;
class QelHotkeyProfileStore;
class QelGenieWire;
struct QelAllPointChangePacket;
struct QelAttackPacket;
struct QelBulletinRow;
struct QelBundleOpenPacket;
struct QelBuyingSoldResult;
struct QelChatPacket;
struct QelClanRaceRow;
struct QelClanRankRow;
struct QelCrEventData;
struct QelDailyRewardView;
struct QelExpChangePacket;
struct QelGenderResult;
struct QelHpMpChangePacket;
struct QelItemCountChangeEntry;
struct QelItemData;
struct QelItemDropPacket;
struct QelItemGetPacket;
struct QelItemMoveResult;
struct QelItemTradeResultPacket;
struct QelItemUpgradePacket;
struct QelLetterMessage;
struct QelLevelChangePacket;
struct QelLoyaltyChangePacket;
struct QelMagicPacket;
struct QelMerchantBuyResult;
struct QelMerchantListItem;
struct QelMerchantOfficialEntry;
struct QelMyInfoPacket;
struct QelNationTransferPacket;
struct QelNpcMovePacket;
struct QelPartyBbsList;
struct QelPartyHpChangePacket;
struct QelPartyHpTextPacket;
struct QelPartyMemberPacket;
struct QelPartyPermitPacket;
struct QelPartyStatusPacket;
struct QelPointChangePacket;
struct QelQuestPacket;
struct QelRankList;
struct QelRegenePacket;
struct QelSelectMsgPacket;
struct QelSkillPtChangePacket;
struct QelStorePackageExchangeList;
struct QelTargetFlag;
struct QelTargetHpPacket;
struct QelTovriksMemberListPacket;
struct QelTradeNpcPacket;
struct QelUserRankRow;
struct QelVipWarehousePacket;
struct QelWarehousePacket;
struct QelWarpInfo;
struct QelWornCape;
struct QelZoneChangeTeleportPacket;
namespace QelTovriksPackets {
struct MarkBlob;
struct MarkResult;
struct WarBoardClan;
}  // namespace QelTovriksPackets

struct QelGameEvents {
  template <class... A>
  using Event = engine::Event<A...>;
  using Text = const std::string&;
  template <class T>
  using List = const std::vector<T>&;

  // The way into the game and out of it.
  Event<uint16_t> OnVersionChecked;  // server version
  Event<uint16_t> OnServerIndex;
  Event<> OnGameStartAck, OnGameLoaded;
  Event<bool> OnLogout;  // reconnect allowed
  Event<> OnDisconnected;
  Event<> OnConnectionReset;  // a new one begins, or the last was lost: what belonged to it is void
  Event<> OnAllSaveData;
  Event<uint8_t> OnSecondPassword, OnHairResult, OnArrangeResult;
  Event<List<std::string>> OnArrangeNames;
  Event<uint8_t, Text> OnNameChange;  // sub-opcode, name
  Event<const QelNationTransferPacket&> OnNationTransfer, OnJobChange;
  Event<const QelGenderResult&> OnGenderChange;

  // The own character.
  Event<const QelMyInfoPacket&> OnMyInfo;
  Event<> OnPremiumInfo;
  Event<const QelHpMpChangePacket&> OnHpChange, OnMpChange;
  Event<int32_t, int32_t> OnSpChange;
  Event<const QelExpChangePacket&> OnExpChange;
  Event<const QelLoyaltyChangePacket&> OnLoyaltyChange;
  Event<const QelLevelChangePacket&> OnLevelChange;
  Event<uint32_t> OnGoldChange;
  Event<uint32_t, uint32_t> OnCashChange;  // premium cash, TL balance
  Event<int16_t> OnWeightChange;
  Event<const QelPointChangePacket&> OnPointChange;
  Event<const QelSkillPtChangePacket&> OnSkillPtChange;
  Event<const QelAllPointChangePacket&> OnAllPointChange;
  Event<uint8_t, uint32_t, uint8_t> OnAllSkillPtChange;  // result, gold, free points
  Event<uint8_t, uint16_t> OnClassChange;                // sub-opcode, code
  Event<uint8_t, int32_t> OnClassChangePrice;            // kind, coins
  Event<int16_t, int16_t> OnUserSymbolChange;            // clan symbol, personal symbol

  // Fighting.
  Event<const QelTargetHpPacket&> OnTargetHp;
  Event<int16_t> OnPartyLeaderTarget;
  Event<List<QelTargetFlag>> OnTargetFlags;
  Event<const QelAttackPacket&> OnAttack;
  Event<int16_t> OnDead;
  Event<const QelRegenePacket&> OnRegene;
  Event<uint8_t, Text> OnChallenge;  // sub-opcode, name

  // Skills.
  Event<const QelMagicPacket&> OnMagic;                    // anybody's begins, flies or works
  Event<const QelMagicPacket&> OnMagicFail;                // the own one
  Event<uint32_t, List<int16_t>> OnMagicRegion;            // skill, whom it hits
  Event<int16_t, uint32_t> OnEffect;                       // who, the skill whose effect shows
  Event<uint8_t> OnBuffExpired;                            // as the server names it
  Event<uint32_t> OnBuffCancelled, OnBuffExtended;         // skill
  Event<uint32_t, float> OnBuffDuration;                   // skill, seconds left
  Event<uint32_t> OnDisguiseList;                          // the skill that offers them
  Event<> OnDisguiseEnded;                                 // the own one
  Event<int32_t, int8_t, uint8_t, double> OnSkillPattern;  // pattern, step, bits, seconds

  // The world around. The six with a body leave it to their one listener to read.
  Event<QelByteBuffer&> OnNpcInOut, OnNpcReqIn, OnNpcRegion, OnUserInOut, OnReqUserIn, OnRegionChange;
  Event<const QelNpcMovePacket&> OnNpcMove;
  Event<int16_t, float, float, float, float, std::optional<bool>> OnUserMove;  // who, x, y, z, speed, target flag
  Event<int16_t, float> OnUserRotate;                                          // who, degrees
  Event<int16_t, uint8_t, uint32_t> OnUserStateChange;                         // who, type, value
  Event<int16_t, uint8_t, uint32_t, uint16_t> OnUserLook;                      // who, slot, item, durability
  Event<int16_t, bool, bool> OnUserHelmet;                                     // who, hides the helmet, the costume
  Event<int16_t, Text, uint8_t, uint8_t, uint8_t, uint8_t> OnUserTag;          // who, tag, red, green, blue, alpha
  Event<const QelWornCape&> OnUserCape;
  Event<int16_t, bool> OnUserGenie;                             // who, the server hunts for it
  Event<int16_t, uint8_t> OnUserAuthority, OnUserDuty;          // who, QelAuthorityType or duty in its clan
  Event<int16_t, int16_t, int16_t> OnUserSymbols;               // who, clan symbol, personal symbol
  Event<int16_t, uint16_t, Text, uint8_t, uint8_t> OnUserClan;  // who, clan or 0, its name, its grade, duty
  Event<uint8_t, uint8_t, int16_t> OnObjectEvent;               // type, result, who
  Event<List<QelWarpInfo>> OnWarpList;
  Event<uint8_t, uint8_t> OnWarpListResult;  // reason, minimum level
  Event<float, float> OnWarp;                // x, z
  Event<const QelZoneChangeTeleportPacket&> OnZoneChangeTeleport;
  Event<> OnZoneChangeLoaded;
  Event<int32_t> OnChannelChange;
  Event<uint8_t, uint32_t> OnChannelInfo;  // count, index
  Event<uint8_t, uint16_t> OnWeather;      // kind, amount
  Event<uint16_t, uint8_t, uint8_t, uint8_t, uint8_t, uint8_t> OnServerTime;
  Event<uint32_t, bool, float> OnPlaySound;  // sound, also when sounds are off, volume

  // Items, shops, storage.
  Event<uint8_t> OnItemMoveResult;
  Event<bool> OnItemArrange;  // done: the bag is as it is now
  Event<const QelItemMoveResult&> OnItemMoveStats;
  Event<const QelItemCountChangeEntry&> OnItemCountChange;
  Event<uint8_t, int32_t> OnDurabilityChange;  // slot, durability
  Event<uint8_t> OnItemDestroyResult;
  Event<bool, uint32_t> OnItemRepair;  // done, coins
  Event<const QelItemDropPacket&> OnItemDrop;
  Event<const QelBundleOpenPacket&> OnBundleOpen;
  Event<const QelItemGetPacket&> OnItemGet;
  Event<const QelTradeNpcPacket&> OnTradeNpc;
  Event<const QelItemTradeResultPacket&> OnItemTradeResult;
  Event<const QelWarehousePacket&> OnWarehouse;
  Event<const QelVipWarehousePacket&> OnVipWarehouse;
  Event<const QelItemUpgradePacket&> OnItemUpgrade;
  Event<bool> OnPetAutoLoot;            // on
  Event<const QelItemData&> OnPetItem;  // what lies in the familiar's slot

  // Talk, quests, hotkeys.
  Event<const QelSelectMsgPacket&> OnSelectMsg;
  Event<const QelQuestPacket&> OnQuest;
  Event<> OnSkillHotkeySaveRequest;
  Event<const QelHotkeyProfileStore&> OnSkillHotkeyLoad;

  // Chat, friends, letters, trade.
  Event<const QelChatPacket&> OnChat;
  Event<bool, Text> OnChatTargetResult;  // found, name
  Event<> OnFriendListChanged;
  Event<uint8_t, uint8_t, Text> OnFriendModifyResult;  // sub-opcode, code, name
  Event<Text> OnFriendAddRequest;
  Event<const QelLetterMessage&> OnLetter;
  Event<> OnExchangeInvite, OnExchangeChanged;

  // Party.
  Event<const QelPartyPermitPacket&> OnPartyPermit;
  Event<const QelPartyMemberPacket&> OnPartyInsert;
  Event<int16_t> OnPartyInsertError, OnPartyRemove, OnPartyPromote;
  Event<> OnPartyDelete;
  Event<const QelPartyHpChangePacket&> OnPartyHpChange;
  Event<const QelPartyHpTextPacket&> OnPartyHpText;
  Event<int16_t, uint8_t> OnPartyLevelChange;   // who, level
  Event<int16_t, uint16_t> OnPartyClassChange;  // who, class
  Event<const QelPartyStatusPacket&> OnPartyStatusChange;
  Event<uint8_t, uint8_t, const QelPartyBbsList&> OnPartyBbs;  // sub-opcode, result, list
  Event<int16_t, uint8_t> OnRecruitPartyState;                 // who, looks for a party

  // Clan.
  Event<const QelTovriksMemberListPacket&> OnTovriksMemberList;
  Event<uint8_t, uint8_t> OnTovriksResult;                         // sub-opcode, result
  Event<int16_t, Text, uint8_t, uint32_t> OnTovriksCreateSuccess;  // clan, name, grade, gold
  Event<> OnTovriksLeft;
  Event<int16_t> OnTovriksDestroyed;                   // clan
  Event<uint16_t, uint16_t, Text> OnTovriksInviteReq;  // inviter, clan, clan name
  Event<uint8_t, const QelTovriksPackets::MarkResult&> OnTovriksMark;
  Event<const QelTovriksPackets::MarkBlob&> OnTovriksMarkBlob;
  Event<int32_t, int32_t> OnTovriksCapeNpc;  // gold, loyalty
  Event<Text> OnTovriksAllianceInvite;
  Event<uint8_t, bool, uint16_t, uint16_t> OnTovriksAllianceChange;  // sub-opcode, done, main clan, clan
  Event<uint8_t, List<QelTovriksPackets::WarBoardClan>> OnTovriksWarBoard;

  // Market stalls.
  Event<int16_t> OnMerchantOpenResult;
  Event<> OnMerchantClosed, OnMerchantInserted, OnMerchantTradeCancel;
  Event<bool, uint8_t> OnMerchantItemAddResult;  // done, stall slot
  Event<int16_t, uint8_t> OnMerchantItemCancel;  // result, stall slot
  // The result, whose stall it is, its 12 slots or none, and who is busy there.
  Event<int16_t, int16_t, List<QelMerchantListItem>, Text> OnMerchantList;
  Event<const QelMerchantBuyResult&> OnMerchantBuy;
  Event<bool, uint32_t, uint16_t, uint8_t> OnMerchantBuyResult;  // done, item, count, stall slot
  Event<int16_t> OnMerchantRegionUpdate;
  Event<uint32_t, Text> OnMerchantItemPurchased;  // item, buyer
  Event<List<QelMerchantOfficialEntry>> OnMerchantOfficialList;
  Event<uint8_t> OnMerchantOfficialFail;
  Event<int16_t> OnBuyingMerchantOpenResult;
  Event<int8_t> OnBuyingMerchantInsertResult;
  Event<int16_t, List<QelMerchantListItem>> OnBuyingMerchantList;  // owner or -1, 12 slots or none
  Event<uint8_t> OnBuyingMerchantSellResult;
  Event<const QelBuyingSoldResult&> OnBuyingMerchantSold;
  Event<uint8_t, int32_t, Text> OnBuyingMerchantBrought;  // slot, count still wanted, seller

  // Cash shop, capes, rewards.
  Event<uint8_t, uint8_t> OnStoreResult;  // sub-opcode, result
  Event<uint8_t> OnPpCardResult;
  Event<> OnCapeShop;  // it opens in place of an answer
  Event<const QelStorePackageExchangeList&> OnStorePackageExchangeList;
  Event<uint8_t, uint8_t, uint32_t, uint32_t, uint16_t> OnPersonalCapeResult;  // type, result, item, count, hours
  Event<const QelDailyRewardView&> OnDailyReward;

  // Auto-hunt.
  Event<bool, uint16_t> OnGenieStatus;  // running, hours left
  Event<uint16_t> OnGenieTime;          // hours left
  Event<const QelGenieWire&> OnGenieOptions;

  // Notices, events, ranks.
  Event<List<std::string>> OnNoticeLines, OnEventSchedule;
  Event<int32_t, Text> OnResourceNotice;        // notice, text
  Event<Text, Text> OnNoticeBox;                // title, text
  Event<uint8_t, Text, Text> OnRightTopNotice;  // action, title, message
  Event<uint16_t> OnConcurrentUsers;
  Event<int16_t, uint16_t> OnJackpot;  // who, times
  Event<bool> OnBattleEventFlag;
  Event<uint16_t, uint16_t, uint32_t, uint8_t> OnBattleEventScore;  // first nation, second nation, seconds left, nation
  Event<const QelCrEventData&> OnCrEvent;
  Event<uint16_t, const std::array<uint16_t, 5>&> OnCrKill;  // 0, kills
  Event<uint16_t, uint16_t> OnCrCounter;                     // done, limit
  Event<bool> OnCrEnd;
  Event<int16_t, uint16_t> OnTempleEvent;               // event, seconds left
  Event<bool, uint8_t, int16_t> OnTempleJoinResult;     // joined, result, event
  Event<uint16_t, uint16_t, uint16_t> OnTempleCounter;  // kind or event, first nation, second nation
  Event<uint8_t> OnMonsterStoneFail;
  Event<uint16_t> OnMonsterStoneTimer;
  Event<> OnTempleFinish;
  Event<const QelRankList&> OnRankList;
  Event<List<QelBulletinRow>> OnRankBulletin;
  Event<uint8_t, uint8_t, List<QelClanRankRow>> OnRankClan;                // sub, result
  Event<uint8_t, uint8_t, uint32_t, List<QelClanRaceRow>> OnRankClanRace;  // sub, result, reset time
  Event<uint8_t, uint8_t, List<QelUserRankRow>> OnRankUser;                // sub, result
};
