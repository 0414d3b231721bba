// The own character as the screens show it. Whoever edits fields raises Changed afterwards.
#pragma once
#include "engine/event.h"
#include "kit/engine.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "net/records/own_character_records.h"
#include "net/wire/socket_id.h"

struct QelPlayerState {
  static QelPlayerState& Current() {
    static QelPlayerState player;
    return player;
  }

  Event<> Changed;
  Event<> Died, Revived;

  // Who it is.
  int16_t SocketId = QelSocketId::None;
  uint32_t PlayerId = 0;
  std::string Name;
  uint8_t Nation = 0, Race = 0;
  uint16_t ClassId = 0;
  uint8_t Authority = QelAuthorityType::User;
  uint8_t Face = 0, Hair = 0, HairR = 0, HairG = 0, HairB = 0;
  uint8_t Rank = 0, Title = 0;
  int8_t PersonalRank = 0;
  std::string Tag;
  uint32_t TagColorArgb = 0;
  int16_t TovriksSymbol = -1, PersonalSymbol = -1;  // beside the name
  uint16_t CoverTitle = 0, SkillTitle = 0;
  bool IsChicken = false, ReturnTovrik = false;
  bool HasMyInfo = false;  // the server has sent the whole character

  // What it can do.
  uint8_t Level = 1, RebirthLevel = 0;
  uint8_t BonusPoints = 0;  // stat points to spend
  uint32_t Exp = 0, ExpNext = 1;
  int64_t ExpSeal = 0;
  uint32_t Loyalty = 0, LoyaltyMonthly = 0, MannerPoint = 0;
  int32_t Hp = 100, HpMax = 100, Mp = 100, MpMax = 100;
  int32_t ServerHpMax = 100, ServerMpMax = 100;  // as sent, not limited
  int32_t BuffHpMax = 0, BuffMpMax = 0;
  uint16_t Weight = 0, WeightMax = 100;
  uint8_t Str = 50, Sta = 50, Dex = 50, Intel = 50, Cha = 50;
  uint8_t StrItem = 0, StaItem = 0, DexItem = 0, IntelItem = 0, ChaItem = 0;
  std::array<int16_t, 5> RebirthStat{};
  int16_t Attack = 0, Guard = 0;
  uint8_t ResistFire = 0, ResistCold = 0, ResistLightning = 0, ResistMagic = 0, ResistDisease = 0, ResistPoison = 0;
  std::array<uint8_t, QelInventoryLayout::SkillBucketCount> Skills{};  // free points, then those of each category
  int16_t SoulPointRemain = 0;
  std::array<uint8_t, 40> SoulPoints{};
  bool IsDead = false;
  bool RegeneSent = false;  // asked to live again, not answered yet

  // What it has.
  uint32_t Gold = 0, TovrikCash = 0, TlBalance = 0;
  uint16_t GenieHours = 0;  // of auto-hunt
  std::array<QelItemData, QelInventoryLayout::SlotMax> Equipped;
  std::array<QelItemData, QelInventoryLayout::HaveMax> Inventory;
  std::array<QelItemData, QelInventoryLayout::CospMax> Cospre;
  std::array<QelItemData, QelInventoryLayout::MbagMax * QelInventoryLayout::MbagCount> MagicBags;
  bool HideHelmet = false, HideMinerva = false;
  uint8_t PremiumType = 0, PremiumInUse = 0;
  int16_t PremiumTime = 0;
  std::vector<QelPremiumEntry> Premiums;

  // Its clan and cape.
  int16_t TovriksId = 0, AllianceId = 0;
  std::string TovriksName;
  uint8_t Fame = 0, TovrikDuty = 0;  // the same duty
  uint8_t TovriksFlag = 0, TovriksGrade = 0, TovriksRank = 0;
  int16_t MarkVersion = 0;
  uint16_t UserMarkVersion = 0;
  int32_t ClanLoyalty = 0;
  uint8_t CapeType = 0, CapeSymbolType = 0, CapeFlag = 0, CapeAnim = 0;
  int16_t CapeId = 0;
  uint32_t CapeColor = 0;  // red in the lowest byte, then green, then blue
  uint8_t CapeR = 0, CapeG = 0, CapeB = 0;
  uint8_t RizadMilitary = 0, HumanMilitary = 0, RizadVoridiMilitary = 0, HumanVoridiMilitary = 0, RezadedMilitary = 0;

  // Where it is.
  uint8_t Zone = 0;
  uint32_t Channel = 0;
  uint16_t ServerIndex = 0;
  float PosX = 0, PosY = 0, PosZ = 0;  // as the server last said

  // Its rival.
  int16_t RivalSocket = QelSocketId::None;
  std::string RivalName;
  uint16_t RivalClanId = 0;
  std::string RivalClanName;
  float RivalUntil = 0;  // real time
  uint8_t AngerGauge = 0;
  bool AngerFull = false;
};
