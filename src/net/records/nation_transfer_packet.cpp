#include "net/records/nation_transfer_packet.h"

void QelNationCharInfo::Fields(QelRecordIo& io) {
  io(Slot, Name, Nation, Race, ClassId, Face, HairR, HairG, HairB);
  io.As<uint8_t>(Hair);
}

void QelNationTransferPacket::Fields(QelRecordIo& io) {
  io.Opt(Opcode, Error);
  if (Opcode == QelNationTransferOpcode::AllCharacterInfo && Error == 1 && io.Has(1)) io.List<uint8_t>(Chars, 2);
}
