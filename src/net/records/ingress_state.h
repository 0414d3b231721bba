// What the server has told about many small things that have no model of their own. Each Apply reads the body of one
// message, after its opcode; screens read the fields and listen to the events. The values stay until a message replaces
// them, at most as long as their record says.
#pragma once
#include "engine/base/math.h"
#include "kit/timing.h"
#include "net/records/game_scope.h"
#include "net/wire/byte_buffer.h"

// A bonus that runs for a time.
struct QelFlashSlot {
  bool Active = false;
  uint32_t Bonus = 0, TimeWord = 0;
};

// A character that the class-pick event offers.
struct QelMadClassChoice {
  uint32_t Id = 0;
  std::string Name;
  uint16_t ClassId = 0;
  uint8_t Race = 0;  // 0: the player's own
  std::array<uint32_t, 10> Items{};
};

// An item on the stall that the player's character keeps while the player is away.
struct QelSlaveSlot {
  uint8_t Slot = 0;
  uint32_t ItemId = 0;
  int32_t Duration = 0, Count = 0;
  uint16_t Flag = 0;
  uint8_t PriceType = 0;
  int32_t Price = 0;
  void Fields(QelRecordIo& io) { io(Slot, ItemId, Duration, Count, Flag, PriceType, Price); }
};

// What a new connection is told anew.
struct QelConnectionNews {
  int32_t DumpType = 0;

  // Voice chat and links.
  uint8_t VoiceStatus = 0;
  std::array<bool, 8> VoiceMuted{};
  std::array<int16_t, 8> VoiceMutedSid{};
  int32_t VoiceMutedCount = 0;
  std::array<std::string, 6> SocialLink;
  std::array<bool, 6> SocialInApp{};

  // Bonuses that run for a time.
  uint8_t FlashType = 0;  // the last message, as it came
  uint32_t FlashBonus = 0, FlashTime = 0;
  std::array<QelFlashSlot, 4> Flashes;

  // Premium, bonus tables and sealed experience.
  int32_t ClanPremiumHours = -1;  // -1: none told
  int16_t PremiumSwitchResult = 0, PremiumSwitchWaitSec = 0;
  std::array<uint16_t, 4> ServerBonus{}, ZoneBonus{};
  std::array<uint16_t, 2> KingBonus{}, SoulBonus{};
  std::array<uint16_t, 9> ClanCapeBonus{}, PersonalCapeBonus{};
  std::array<uint16_t, 8> RebirthBonus{}, RankBonus{};
  std::array<uint16_t, 3> ItemBonus{};
  bool ExpSealActive = false;

  // Events on the map, wars and sieges.
  uint16_t RadozozRemain = 0;
  Countdown StoneOrChaosTime;
  uint8_t BattleSuit = 0;
  bool WarScoreOpen = false;
  uint32_t WarScoreRemain = 0, WarRizadScore = 0, WarVarevadScore = 0;  // the seconds as they were told
  Countdown WarScoreTime;
  uint8_t WarMapStatus = 0;
  std::array<uint8_t, 6> WarMapPercent{};
  std::array<uint8_t, 8> MonumentNation{};
  uint8_t ZozudeServer = 0;
  uint16_t ZozudeRizadClan = 0, ZozudeVarevadClan = 0;
  uint8_t SiegeWarStatus = 0;
  uint16_t SiegeClanId = 0;
  std::string SiegeClanName;
  int32_t SiegeRemain = 0;

  // Mining, games and polls.
  bool MiningPanelVisible = false;
  std::string MiningItemName;
  uint32_t MiningFoundItem = 0;
  uint8_t MiningFoundType = 0;
  bool GambleActive = false;
  std::string GambleName;
  uint16_t GambleRemain = 0;
  std::vector<std::string> GambleUsers;
  std::vector<std::string> VanguardNames;
  bool VanguardInvite = false;
  uint32_t PollIndex = 0;
  std::string PollQuestion;
  std::vector<std::string> PollAnswers;
};

// What belongs to a character, also when its connection is made anew.
struct QelCharacterNews {
  uint8_t ServerNation = 0;  // of the selected character
  std::vector<uint8_t> UserClientData;

  // The class-pick event lends the player another class and locks the gear meanwhile.
  std::vector<QelMadClassChoice> MadClass;
  bool MadClassDead = false;
  uint32_t MadClassPendingId = 0;  // asked for
  uint32_t MadClassSelectedId = 0;
  uint16_t MadClassSelectedClass = 0;
  uint8_t MadClassSelectedRace = 0;
  bool MadClassHomeSaved = false;  // the player's own, to come back to
  uint16_t MadClassHomeClass = 0;
  uint8_t MadClassHomeRace = 0;
  bool MadClassGearLocked = false;

  std::array<bool, 10> LootFilter{};
  int32_t LootGoldMin = 0;
  std::vector<uint32_t> LootBlacklist;
  uint32_t AchievePlayTime = 0, AchieveMonsterKills = 0, AchieveUserKills = 0, AchieveDeaths = 0, AchievePoints = 0;
  uint16_t TimedQuestId = 0, TimedCount1 = 0, TimedCount2 = 0;

  // The stall that goes on while the player is away, and what it has earned.
  uint32_t SlaveDuration = 0;
  bool SlaveOnline = false;
  uint8_t SlaveMerchantType = 0;  // 1 buys, else it sells
  int32_t SlaveBalance = 0, SlaveCash = 0, SlaveGold = 0;
  std::vector<QelSlaveSlot> SlaveSlots;

  std::optional<Vec3> Regene;  // a respawn that came before there was anybody to place
};

class QelIngressState : public KeptFor<GameScope::Connection, QelConnectionNews>,
                        public KeptFor<GameScope::Character, QelCharacterNews> {
 public:
  static QelIngressState& Current();

  std::vector<uint8_t> AccountClientData;  // told with the characters, before one of them is selected

  void ApplyVoice(QelByteBuffer& body);
  void ApplySocial(QelByteBuffer& body);

  static constexpr uint8_t FlashNone = 0, FlashDc = 1, FlashExp = 2, FlashWar = 3;
  void ApplyFlash(QelByteBuffer& body);
  void ClearFlashes();
  bool FlashActive(uint8_t type) const { return type >= FlashDc && type <= FlashWar && Flashes[type].Active; }
  Event<> FlashChanged;

  void ApplyPremiumClan(QelByteBuffer& body);
  void ApplyPremiumSwitch(QelByteBuffer& body);
  void ApplyCharacterBonus(QelByteBuffer& body);
  void ApplyExpSeal(QelByteBuffer& body);

  void ApplyRadozoz(uint8_t type, uint16_t remain);
  void ApplyMapEvent(QelByteBuffer& body);
  void ApplySiege(QelByteBuffer& body);
  Event<> MadClassListArrived;
  Event<uint8_t> MadClassSelectResult;  // 1: accepted
  Event<> MadClassCleared;

  void ApplyMiningPanel(QelByteBuffer& body);
  void ApplyLootOptions(QelByteBuffer& body);
  void ApplyGamble(QelByteBuffer& body);
  void ApplyVanguard(QelByteBuffer& body);
  void ApplyPoll(QelByteBuffer& body);
  void ApplyAchieve(QelByteBuffer& body);

  void ApplySlave(QelByteBuffer& body);
  void NoteSlaveSale(uint32_t itemId);
  void NoteSlavePayout(uint8_t priceType, int32_t amount);
  struct Brought {
    uint32_t ItemId = 0;  // 0: no such slot
    int32_t Sold = 0;
  };
  Brought NoteBuyingBrought(uint8_t slot, int32_t wantedLeft);
  Event<> SlaveChanged;

  // Sets the own character's authority; false when the id is another player's.
  bool ApplyAuthority(int16_t sid, uint8_t authority);

  void StashRegene(Vec3 position) { Regene = position; }
  std::optional<Vec3> TryTakeRegene() { return std::exchange(Regene, std::nullopt); }  // once

 private:
  void ApplyMadClass(QelByteBuffer& body);
  void ReadMadClassList(QelByteBuffer& body);
  void EndMadClass();
  void CaptureMadClassHome();
  void RememberMadClass();
  void ReadSlaveSlots(QelByteBuffer& body);
  void EndSlaveEarnings() { SlaveBalance = SlaveCash = SlaveGold = 0; }

  EndsWith _connection{GameScope::Connection, [this] { FlashChanged(); }};
  EndsWith _character{GameScope::Character, [this] {
                        MadClassCleared();
                        SlaveChanged();
                      }};
};
