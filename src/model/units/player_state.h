// The own character: plain fields for everybody to read, and to change with a word:
//
//   auto& player = QelPlayerState::Current();
//   player.Changed.Set(*this, &QelChaoticExchangeScreen::Repaint);
//   player.Gold -= price;
//   player.Changed();                                  // whoever edits fields says so
//
// There is one for the whole run; the next character takes it over.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/game_scope.h"
#include "net/records/in_flight.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "net/records/own_character_records.h"
#include "net/wire/socket_id.h"

struct QelCharSelectInfo;
struct QelEnterGameContext;
struct QelEquipSlot;
struct QelItemMoveResult;
struct QelMyInfoPacket;

// The own character's rival, whom the server names anew on each connection.
struct QelRivalry {
  int16_t RivalSocket = QelSocketId::None;
  std::string RivalName, RivalClanName;
  uint16_t RivalClanId = 0;
  float RivalUntil = 0;  // real time
  uint8_t AngerGauge = 0;
  bool AngerFull = false;
};

struct QelPlayerState : KeptFor<GameScope::Connection, QelRivalry> {
  static QelPlayerState& Current();

  Event<> Changed;
  Event<> Died, Revived;
  Event<> OnFullRecord;  // everything may be different, also what it wears
  Event<> OnLevelUp;

  // Who it is.
  int16_t SocketId = QelSocketId::None;  // its id for the server
  // Without an own id, a message about anybody may be about the own character.
  bool MayBe(int socketId) const { return !QelSocketId::IsValid(SocketId) || socketId == SocketId; }
  uint32_t PlayerId = 0;
  std::string Name;
  uint8_t Nation = 0;  // 1 or 2
  uint8_t Race = 0;
  uint16_t ClassId = 0;
  uint8_t Authority = QelAuthorityType::User;
  uint8_t Face = 0, Hair = 0, HairR = 0, HairG = 0, HairB = 0;
  uint8_t Rank = 0, Title = 0;
  std::string Tag;  // beside the name
  uint32_t TagColorArgb = 0;
  int16_t TovriksSymbol = -1, PersonalSymbol = -1;  // of its ranks, beside the name
  uint16_t CoverTitle = 0, SkillTitle = 0;
  bool IsChicken = false;     // a beginner
  bool ReturnTovrik = false;  // came back after a long time
  bool HasMyInfo = false;     // the server has told all of this

  // What it can do.
  uint8_t Level = 1, RebirthLevel = 0;
  uint32_t Exp = 0, ExpNext = 1;
  int64_t ExpSeal = 0;  // put aside
  int32_t Hp = 100, HpMax = 100, Mp = 100, MpMax = 100;
  uint16_t Weight = 0, WeightMax = 100;
  uint8_t BonusPoints = 0;  // to spend on the next five
  uint8_t Str = 50, Sta = 50, Dex = 50, Intel = 50, Cha = 50;
  uint8_t StrItem = 0, StaItem = 0, DexItem = 0, IntelItem = 0, ChaItem = 0;  // what items add
  std::array<int16_t, 5> RebirthStat{};
  int16_t Attack = 0, Guard = 0;
  uint8_t ResistFire = 0, ResistCold = 0, ResistLightning = 0, ResistMagic = 0, ResistDisease = 0, ResistPoison = 0;
  std::array<uint8_t, QelInventoryLayout::SkillBucketCount> Skills{};  // points to spend, then those of each category
  int16_t SoulPointRemain = 0;
  std::array<uint8_t, 40> SoulPoints{};
  bool IsDead = false;
  InFlight<> Reviving{10, [this] { RevivalUnanswered(); }};  // asked to live again

  // What it has.
  uint32_t Gold = 0, TovrikCash = 0, TlBalance = 0;
  uint32_t Loyalty = 0, LoyaltyMonthly = 0;  // national points
  uint32_t MannerPoint = 0;
  std::array<QelItemData, QelInventoryLayout::SlotMax> Equipped;  // by QelInventoryLayout::EquipSlot
  std::array<QelItemData, QelInventoryLayout::HaveMax> Inventory;
  std::array<QelItemData, QelInventoryLayout::CospMax> Cospre;
  std::array<QelItemData, QelInventoryLayout::MbagMax * QelInventoryLayout::MbagCount> MagicBags;
  bool HideHelmet = false, HideMinerva = false;  // the costumes
  uint16_t GenieHours = 0;                       // of auto-hunt
  std::vector<QelPremiumEntry> Premiums;
  uint8_t PremiumInUse = 0, PremiumType = 0;
  int16_t PremiumTime = 0;  // hours left of that type

  // Its clan and cape.
  int16_t TovriksId = 0;  // 0: in no clan
  std::string TovriksName;
  uint8_t Fame = 0;  // its duty there: 1 leads
  int16_t AllianceId = 0;
  uint8_t TovriksFlag = 0, TovriksGrade = 0, TovriksRank = 0;
  int32_t ClanLoyalty = 0;
  int16_t MarkVersion = 0;       // of the clan's symbol
  uint16_t UserMarkVersion = 0;  // of its own
  int16_t CapeId = 0;
  uint8_t CapeType = 0, CapeSymbolType = 0, CapeAnim = 0;
  uint32_t CapeColor = 0;  // red in the lowest byte, then green, then blue
  uint8_t CapeR() const { return CapeColor & 0xFF; }
  uint8_t CapeG() const { return CapeColor >> 8 & 0xFF; }
  uint8_t CapeB() const { return CapeColor >> 16 & 0xFF; }
  uint8_t RizadMilitary = 0, HumanMilitary = 0, RizadVoridiMilitary = 0, HumanVoridiMilitary = 0, RezadedMilitary = 0;

  // Where it is.
  uint8_t Zone = 0;
  uint32_t Channel = 0;
  uint16_t ServerIndex = 0;
  float PosX = 0, PosY = 0, PosZ = 0;  // as the server last said; Y is the height

  // Ready to be shown.
  std::string ClassLabel() const;
  std::string RaceLabel() const;
  std::string_view NationLabel() const;
  float HpRatio() const;
  float MpRatio() const;
  float ExpRatio() const;
  float WeightRatio() const;                  // 0 to 1
  decltype(Equipped) VisualEquipped() const;  // without what is hidden
  decltype(Cospre) VisualCospre() const;
  int CountInventoryItem(uint32_t itemId) const;  // in the bag

  // Takes the point before the server has answered; false when it would refuse.
  bool TrySpendSkillPointLocal(uint8_t category);

  void MarkDead();
  void ClearDead();
  void NoteUnresolvedDeath(int16_t socketId);  // of whoever has the id; the own one may not be known yet

  // On entering the world: what is known before the server tells all.
  void SeedFromEnterGame(const QelEnterGameContext& context, const QelCharSelectInfo& selected);

  // The server's messages. Each raises Changed and tells the player in a line what is new.
  void ApplyMyInfo(const QelMyInfoPacket& info);
  void ApplyHp(const QelHpMpChangePacket& change);
  void ApplyMp(const QelHpMpChangePacket& change);
  void ApplyExp(const QelExpChangePacket& change);
  void ApplyLoyalty(const QelLoyaltyChangePacket& change);
  void ApplyLevelChange(const QelLevelChangePacket& change);
  void ApplyItemMoveStats(const QelItemMoveResult& stats);
  void ApplyPointChange(const QelPointChangePacket& answer);
  void ApplySkillPtChangeFail(const QelSkillPtChangePacket& answer);
  void ApplyAllPointChange(const QelAllPointChangePacket& answer);
  void ApplyAllSkillPtChange(uint8_t result, uint32_t gold, uint8_t freePoints);
  void ApplyGold(uint32_t gold);
  void ApplyCashChange(uint32_t tovrikCash, uint32_t tlBalance);
  void ApplyWeight(int16_t weight);
  void ApplyClanCreated(int16_t clanId, const std::string& name, uint8_t grade, uint32_t gold);
  void ApplyClanLeft();
  void ApplyPremiumInfo(std::vector<QelPremiumEntry> premiums, uint8_t inUse);

 private:
  void RevivalUnanswered();
  void TakeVitals(int32_t hpMax, int32_t hp, int32_t mpMax, int32_t mp);
  void ApplyCharacter(const QelMyInfoPacket& info);
  void ApplyClan(const QelMyInfoPacket& info);
  void ApplyBelongings(const QelMyInfoPacket& info);
  void ApplyAllCharEquips(std::span<const QelEquipSlot> equips);
  bool TakePendingDeath();  // whether a death noted before belongs to this character

  int16_t _pendingDeadSid = QelSocketId::None;
  EndsWith _connection{GameScope::Connection, [this] { SocketId = QelSocketId::None; }};  // the next one gives another
  EndsWith _character{GameScope::Character, [this] { HasMyInfo = false; }};
};
