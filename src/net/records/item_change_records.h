// What changes in the own bags: items, gold and weight.
#pragma once
#include "net/records/item_data.h"

struct QelGoldChangePacket {
  uint8_t SubOpcode = 0;
  uint8_t PriceType = 0;  // 1: TL balance, 2: cash, else gold
  int32_t Amount = 0, Total = 0;

  uint32_t Offset() const { return std::max(Amount, 0); }
  uint32_t Gold() const { return std::max(Total, 0); }
  void Fields(QelRecordIo& io) { io(SubOpcode, PriceType, Amount, Total); }
};

struct QelWeightChangePacket {
  int32_t WeightInt = 0;
  int16_t Weight() const { return wire::Nearest<int16_t>(std::max(WeightInt, 0)); }
  void Fields(QelRecordIo& io) { io(WeightInt); }
};

// The new content of one slot.
struct QelItemCountChangeEntry {
  uint8_t District = 0;  // 0 worn, 1 bag, 3 costumes, 4 magic bags
  uint8_t Index = 0;
  uint32_t ItemId = 0;  // 0: the slot is empty now
  bool NewItem = false;
  QelItemData Item;

  // None for an entry that would empty an empty slot: such an entry only fills its place in the message.
  static std::optional<QelItemCountChangeEntry> Read(
      QelByteBuffer& body, const std::function<bool(uint8_t district, uint8_t index)>& occupied);
  void Fields(QelRecordIo& io);
};

// The answer to moving an item, or to having the bag put in order.
struct QelItemMoveResult {
  enum Kind : uint8_t { Move = 1, Arrange = 2 };
  uint8_t Op = 0;
  uint8_t Result = 0;

  bool HasStats = false;  // the next ones came too
  int32_t HpMaxInt = 0, MpMaxInt = 0, AttackInt = 0, GuardInt = 0;
  float HitRate = 0, EvasionRate = 0;
  std::array<int32_t, 7> AntiDefence{};
  std::array<int32_t, 8> ItemBonus{};
  std::array<uint32_t, 5> StatDelta{};  // strength, stamina, dexterity, intelligence, charisma
  std::array<int32_t, 6> Resistance{};  // fire, cold, lightning, magic, disease, poison
  int32_t MaxWeight = 0;
  bool GetItemTargetId = false;

  bool ArrangeOk = false;
  std::vector<QelItemData> Arranged;  // the whole bag, or none

  int16_t Attack() const { return wire::Nearest<int16_t>(AttackInt); }
  int16_t Guard() const { return wire::Nearest<int16_t>(GuardInt); }
  int32_t HpMax() const { return std::max(HpMaxInt, 0); }
  int32_t MpMax() const { return std::max(MpMaxInt, 0); }
  int32_t WeightMax() const { return std::max(MaxWeight, 0); }
  void Fields(QelRecordIo& io);
};
