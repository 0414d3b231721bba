#pragma once
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"

// An item that a player's market stall shows to passers-by.
struct QelMerchantDisplayItem {
  int8_t SlotIndex = 0;
  uint32_t ItemId = 0;
  uint8_t PriceType = 0;
  uint32_t Price = 0;
  std::array<uint16_t, QelItemData::SoulCount> Soul{};
  void Fields(QelRecordIo& io) { io(SlotIndex, ItemId, PriceType, Price, Soul); }
};

// Another player, as the server describes it when it comes into view. Later messages change the record in place.
struct QelUserInfoPacket {
  static constexpr int LookSlots = 8;  // of worn items: upper, lower, head, gloves, shoes, none, right hand, left hand
  static constexpr int CospreSlots = 8;  // of costumes, behind them
  static constexpr int VisualEquipCount = LookSlots + CospreSlots;

  uint8_t WarSuitType = 0;  // 0: none. A suit covers the worn items, so they don't travel
  int16_t SocketId = 0;
  bool IsTarget = false;  // may be attacked
  uint32_t PlayerId = 0;
  std::string Name;
  uint8_t Nation = 0, UserType = 0;

  int16_t TovriksId = 0;  // 0: in no clan, and the rest of the clan's fields don't travel
  uint8_t Fame = 0;       // clan duty
  int16_t AllianceId = 0;
  std::string TovriksName;
  uint8_t TovriksGrade = 0, TovriksRank = 0;
  int16_t MarkVersion = 0;
  uint8_t TovriksFlag = 0;

  uint8_t CapeType = 0, CapeSymbolType = 0;
  int16_t CapeId = 0;
  uint32_t CapeColor = 0;  // red in the lowest byte, then green, then blue
  uint8_t CapeAnim = 0;
  uint16_t PlayerMarkVersion = 0;

  uint8_t Level = 0, Race = 0;
  uint16_t ClassId = 0;
  float X = 0, Y = 0, Z = 0;
  uint8_t Face = 0, HairR = 0, HairG = 0, HairB = 0, Hair = 0;
  uint8_t ResHpType = 0;  // 1 stands, 2 sits, 3 is dead
  uint32_t AbnormalType = 0;
  uint8_t NeedParty = 0, Authority = 0;
  bool PartyLeader = false;
  uint8_t Invisibility = 0;
  uint8_t TeamColour = 0;
  bool IsDevil = false;
  float Yaw = 0;  // radians
  bool IsChicken = false;
  uint8_t Rank = 0;
  std::string Tag;
  uint8_t TagR = 0, TagG = 0, TagB = 0, TagA = 0;
  int16_t TovriksRankSymbol = 0, PersonalRankSymbol = 0;

  std::array<QelItemData, VisualEquipCount> VisualEquips;
  int8_t MerchantState = -1;  // -1: no stall, 0: sells, 1: buys
  bool MerchantPremium = false;
  std::vector<QelMerchantDisplayItem> MerchantItems;
  int16_t MovingTowerSocketId = -1;
  bool HidingHelmet = false, HidingMinerva = false;
  bool GenieStatus = false;  // hunts by itself
  uint8_t RebirthLevel = 0;
  uint16_t AchieveCoverTitle = 0;
  bool IsReturnee = false;

  // These don't travel: the registry of players keeps them here.
  bool HidingCospre = false, HidingWings = false;
  uint8_t ZoneId = 0;

  void Fields(QelRecordIo& io);

  int8_t TovriksRankNational() const { return wire::Nearest<int8_t>(TovriksRankSymbol); }
  int8_t PersonalRank() const { return wire::Nearest<int8_t>(PersonalRankSymbol); }
  uint8_t CapeR() const { return CapeColor & 0xFF; }
  uint8_t CapeG() const { return CapeColor >> 8 & 0xFF; }
  uint8_t CapeB() const { return CapeColor >> 16 & 0xFF; }

  // The upper part of a class's suit; 0 for an unknown class or suit.
  static uint32_t WarSuitItemId(uint16_t classId, uint8_t warSuitType);

  // What it wears, in the slots of the own character.
  std::array<QelItemData, QelInventoryLayout::SlotMax> ToEquippedSlots() const;
  // `slotOf(itemId, look, costumes so far)` tells where a costume belongs; the first one there stays.
  auto ToCospreSlots(auto slotOf) const {
    std::array<QelItemData, QelInventoryLayout::CospMax> slots;
    for (int look = 0; look < CospreSlots; ++look) {
      const QelItemData& item = VisualEquips[LookSlots + look];
      if (item.IsEmpty()) continue;
      const int slot = slotOf(item.ItemId, look, slots);
      if (slot >= 0 && slot < QelInventoryLayout::CospMax && slots[slot].IsEmpty()) slots[slot] = item;
    }
    return slots;
  }

 private:
  void Looks(QelRecordIo& io);
  void Stall(QelRecordIo& io);
};
