#pragma once
#include "net/wire/byte_buffer.h"

namespace QelMerchantCurrency {
constexpr std::string_view Label(uint8_t priceType) {
  return priceType == 1 ? "Balance" : priceType == 2 ? "TC" : "Vuvi";
}
}  // namespace QelMerchantCurrency

struct QelMerchantListItem {  // a row of a stall; item 0: empty
  uint32_t ItemId = 0;
  uint16_t Count = 0, Duration = 0;
  uint32_t Price = 0;
  uint8_t PriceType = 0;
  bool IsTc = false;
  std::string_view CurrencyLabel() const { return QelMerchantCurrency::Label(PriceType); }
  bool operator==(const QelMerchantListItem&) const = default;
};

struct QelMerchantOfficialEntry {  // a stall that the merchant search found
  int16_t Sid = 0;
  std::string Name;
  uint8_t State = 0;
  std::array<uint32_t, 12> ItemIds{}, Prices{};
  std::array<uint8_t, 12> PriceTypes{};
};

struct QelMerchantBuyResult {
  int16_t Code = 0;
  uint32_t ItemId = 0;
  int32_t Count = 0, MerchLeft = 0;  // bought, and left on the stall
  uint8_t MerchSlot = 0, InvPos = 0;
  bool Ok() const { return Code == 1; }
};

struct QelBuyingSoldResult {
  uint8_t Result = 0, Slot = 0;
  int32_t Count = 0;
  uint8_t InvSlot = 0;
  int32_t InvLeft = 0;
  bool Ok() const { return Result == 1; }
};

struct QelBuyingMerchantEntry {  // what the own buying stall wants
  uint32_t ItemId = 0;
  int32_t Count = 0;
  uint8_t PriceType = 0;
  uint32_t Price = 0;
  void Fields(QelRecordIo& io) { io(ItemId, Count, PriceType, Price); }
};

struct QelMerchantRestoreEntry {  // a row of the own stall, to be made again
  int8_t Slot = 0;
  uint32_t ItemId = 0;
  int32_t Count = 0, Duration = 0;
  uint8_t PriceType = 0;
  uint32_t Price = 0;
  void Fields(QelRecordIo& io) { io(Slot, ItemId, Count, Duration, PriceType, Price); }
};
