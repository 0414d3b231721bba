/*
 * Reads the answers of the crafts: the sub opcode picks the layout, and longer parts are read only
 * when enough bytes are left.
 */
#include "net/records/item_upgrade_packet.h"

void QelItemUpgradePacket::Fields(QelRecordIo& io) {
  io.Opt(SubOpcode);
  switch (SubOpcode) {
    case OpenAnvil:
    case 15: io.Opt(NpcSid); break;
    case Upgrade:
    case UpgradeAccessory:
    case UpgradeReverse:
    case 14: UpgradeFields(io); break;
    case OpenRadozoz:
      io.Opt(DropSelect);
      Result = DropSelect;
      break;
    case PieceChange:
      io.Opt(PieceChangeOp);
      if ((PieceChangeOp == 5 || PieceChangeOp == 6) && io.Has(4)) io.As<int32_t>(ReqCoins);
      break;
    case PieceChangeList:
      io.Opt(Result);
      if (Result == 1 && io.Has(2)) io.List<uint16_t>(PieceList, 12);
      break;
    case Mix:
      io.Opt(Result);
      if (Result == 1) io.Opt(MixItemId);
      if (Result == 3 && io.Has(4)) io.As<int32_t>(ReqCoins);
      break;
    case Crash: CrashFields(io); break;
  }
}

void QelItemUpgradePacket::UpgradeFields(QelRecordIo& io) {
  if (!io.Has(2)) return;
  io(UpgradeType, Result);
  // Only type 3 brings a chance and a price, 2 + 4 bytes. The other types bring items of 5 bytes,
  // an id and a position.
  if (UpgradeType != 3) return io.Rest(Items, 5);
  if (io.Has(6)) io(Rate, ReqCoins);
}

void QelItemUpgradePacket::CrashFields(QelRecordIo& io) {
  io.Opt(CrashResult);
  Result = wire::Nearest<uint8_t>(CrashResult);
  // Tests the 16-bit value, since Result is only its narrowed copy.
  if (CrashResult != 1 || !io.Has(5)) return;
  io(CrashSrcItemId, CrashSrcPos);
  if (io.Has(2)) io.List<uint16_t>(CrashItems, 9);
}
