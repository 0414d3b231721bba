#include "net/records/party_records.h"

#include "net/wire/one_line.h"

void QelPartyMemberPacket::Fields(QelRecordIo& io) {
  io(SocketId);
  if (SocketId >= 0) Details(io);
}

void QelPartyMemberPacket::Details(QelRecordIo& io) {
  io(IsLeader, Name, HpMax, Hp, Level, ClassId, MpMax, Mp, Nation, TovriksSymbol, PersonalSymbol, MicMuted);
  io.List<uint8_t>(Skills, 4);
  for (bool& step : Progress) io.Opt(step);
}

void QelPartyListedMember::Fields(QelRecordIo& io) {
  io(SocketId);
  Details(io);
}

void QelPartyHpChangePacket::Fields(QelRecordIo& io) {
  io(SocketId);
  io.Opt(HpMax, Hp, MpMax, Mp);
}

void QelPartyStatusPacket::Fields(QelRecordIo& io) {
  io(SocketId);
  io.Opt(Status, Suffer);
}

void QelPartyHpTextPacket::Fields(QelRecordIo& io) {
  if (!io.Has(2)) return;
  io.Skip(1);
  io(PartyIndex);
  io.Opt(Damage, Name);
}

void QelPartyBbsEntry::Fields(QelRecordIo& io) {
  io(Name);
  io.As<uint32_t>(ClassId);
  io.As<uint8_t>(Level);
  io.Skip(1);
  io(SeekKind);
  OneLine(io, Note);
  io(Zone, Members, Nation);
  if (io.Has(1)) io.Skip(1);
}

void QelPartyBbsList::Fields(QelRecordIo& io) {
  io.Opt(SeekType, Sub, Result);
  const bool lists = Sub == 3 || Sub == 11;
  if (!lists || Result == 0 || !io.Has(6)) return;
  auto count = wire::Nearest<uint16_t>(Entries.size());
  io(Page, count, PageCount);
  io.Rows(Entries, count, 2);
  std::erase_if(Entries, [](const QelPartyBbsEntry& entry) { return entry.Name.empty(); });
  for (QelPartyBbsEntry& entry : Entries) entry.SeekType = SeekType;
}
