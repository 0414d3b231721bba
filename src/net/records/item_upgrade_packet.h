#pragma once
#include "net/wire/byte_buffer.h"

// What could come of a piece.
struct QelPieceChangeItem {
  uint32_t ItemId = 0;
  uint16_t Flag = 0, Percent = 0;
  uint32_t Price = 0;
  void Fields(QelRecordIo& io) { io(ItemId, Flag, Percent, Price); }
};

// The answers of the anvil and the other crafts, told apart by SubOpcode.
struct QelItemUpgradePacket {
  enum Sub : uint8_t {
    OpenAnvil = 1,
    Upgrade = 2,
    UpgradeAccessory = 3,
    OpenRadozoz = 4,
    PieceChange = 5,
    UpgradeReverse = 7,
    PieceChangeList = 8,
    Mix = 11,
    Crash = 13
  };
  struct Placed {  // an upgraded item or a material
    uint32_t ItemId = 0;
    int8_t BagPos = 0;
    void Fields(QelRecordIo& io) { io(ItemId, BagPos); }
  };
  struct Gained {  // from an item taken apart
    uint32_t ItemId = 0;
    uint8_t BagPos = 0;
    int32_t Count = 0;
    void Fields(QelRecordIo& io) { io(ItemId, BagPos, Count); }
  };

  uint8_t SubOpcode = 0;
  int16_t NpcSid = 0;
  uint8_t UpgradeType = 0;  // 2: a preview, 3: the chance and the price
  uint8_t Result = 0;
  bool HasLogosRecover = false;  // never sent
  std::vector<Placed> Items;     // the item first, then the materials
  uint16_t Rate = 0;
  uint32_t ReqCoins = 0;

  bool DropSelect = false;
  uint8_t PieceChangeOp = 0;
  std::vector<QelPieceChangeItem> PieceList;
  uint32_t MixItemId = 0;

  uint16_t CrashResult = 0;
  uint32_t CrashSrcItemId = 0;
  uint8_t CrashSrcPos = 0;
  std::vector<Gained> CrashItems;

  void Fields(QelRecordIo& io);

 private:
  void UpgradeFields(QelRecordIo& io);
  void CrashFields(QelRecordIo& io);
};
