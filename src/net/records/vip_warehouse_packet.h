#pragma once
#include "net/records/item_data.h"

// The items that open the premium storage for some days.
namespace QelVipKeys {
constexpr uint32_t Vault30Day = 800442000, Safe1Day = 810442000, Safe7Day = 998019000;

constexpr int DaysFor(uint32_t itemId) {
  return itemId == Vault30Day ? 30 : itemId == Safe7Day ? 7 : itemId == Safe1Day ? 1 : 0;
}
constexpr bool IsVipKey(uint32_t itemId) { return DaysFor(itemId) > 0; }
}  // namespace QelVipKeys

// One cell of the premium storage.
struct QelVipItem {
  uint32_t ItemId = 0;
  uint16_t Durability = 0;
  int16_t Count = 0;
  uint8_t Flag = 0;
  uint32_t ExpirationTime = 0;
  QelItemData Data;  // all of it

  static QelVipItem From(const QelItemData& item);
};

struct QelVipWarehousePacket {
  static constexpr int SlotMax = 48;
  enum Sub : uint8_t {
    Open = 1,
    InvenToStorage,
    StorageToInven,
    StorageToStorage,
    InvenToInven,
    UseKey,
    Expired,
    SetPassword,
    CancelPassword,
    ChangePassword,
    CheckPassword,
  };

  uint8_t Opcode = 0;
  uint8_t Result = 0;
  bool PasswordSet = false;
  bool HasKey = false;
  uint32_t Expiration = 0;  // of the access, in Unix time
  uint8_t PasswordFailCount = 0;
  std::vector<QelVipItem> Items;  // all cells, or none

  bool Ok() const { return Result == 1; }
  void Fields(QelRecordIo& io);
};
