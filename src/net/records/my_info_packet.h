#pragma once
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"

// The whole own character, as the server sends it when the game starts.
struct QelMyInfoPacket {
  int16_t SocketId = 0;
  uint32_t PlayerId = 0;
  std::string Name;
  float X = 0, Y = 0, Z = 0;
  uint8_t Nation = 0, Race = 0;
  uint16_t ClassId = 0;
  uint8_t Face = 0, HairR = 0, HairG = 0, HairB = 0, Hair = 0;
  uint8_t Rank = 0;
  std::string Tag;
  uint8_t TagR = 0, TagG = 0, TagB = 0, TagA = 0;
  uint8_t Level = 0;
  int16_t BonusPoints = 0;
  int64_t ExpNext = 0, Exp = 0;
  int32_t Loyalty = 0, LoyaltyMonthly = 0;

  uint16_t TovriksId = 0;  // 0: in no clan, and the rest of the clan's fields don't travel
  uint8_t TovrikDuty = 0;
  uint16_t AllianceId = 0;
  std::string TovriksName;
  uint8_t TovriksGrade = 0, TovriksRank = 0;
  uint16_t MarkVersion = 0;
  uint8_t TovriksFlag = 0;
  int32_t ClanLoyalty = 0;

  uint8_t CapeType = 0, CapeSymbolType = 0;
  int16_t CapeId = 0;
  uint32_t CapeColor = 0;  // red in the lowest byte, then green, then blue
  uint8_t CapeAnim = 0;
  uint16_t UserMarkVersion = 0;

  int32_t HpMax = 0, Hp = 0, MpMax = 0, Mp = 0, WeightMax = 0, Weight = 0;
  std::array<int16_t, 5> Stat{};  // strength, stamina, dexterity, intelligence, charisma
  int32_t Gold = 0;
  uint8_t Authority = 0;  // QelAuthorityType
  int16_t TovriksSymbol = 0, PersonalSymbol = 0;
  std::array<uint8_t, QelInventoryLayout::SkillBucketCount> Skills{};  // free points, then those of each category

  std::array<QelItemData, QelInventoryLayout::SlotMax> Equipped;
  std::array<QelItemData, QelInventoryLayout::HaveMax> Inventory;
  std::array<QelItemData, QelInventoryLayout::CospMax> Cospre;
  std::array<QelItemData, QelInventoryLayout::MbagMax * QelInventoryLayout::MbagCount> MagicBags;

  bool IsChicken = false;
  int32_t MannerPoint = 0;
  uint16_t GenieHours = 0;
  uint8_t RebirthLevel = 0;
  std::array<int16_t, 5> RebirthStat{};
  int64_t ExpSeal = 0;
  uint16_t CoverTitle = 0, SkillTitle = 0;
  bool ReturnTovrik = false;
  int32_t ZarnBalance = 0, GameCash = 0;
  int16_t SoulPointRemain = 0;
  std::array<uint8_t, 40> SoulPoints{};

  void Fields(QelRecordIo& io);
};
