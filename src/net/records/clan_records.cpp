/*
 * Reads and writes the bodies of the clan messages. Most check a result or the bytes left before
 * going on, so a refusal or short body leaves the later fields untouched. Some values aren't on
 * the wire but are worked out once the fields they rest on are there.
 */
#include "net/records/clan_records.h"

#include "net/wire/one_line.h"

void QelTovriksMemberInfo::Fields(QelRecordIo& io) {
  io(SocketId, PlayerId, Name, Duty, Level, ClassId);
  OneLine(io, Memo);
  io(AccessTime);
  // Must follow the reads above: both values come from SocketId and AccessTime.
  Online = SocketId >= 0;
  OfflineHours = Online ? 0 : wire::Nearest<int32_t>(AccessTime);
}

void QelTovriksMemberListPacket::Fields(QelRecordIo& io) {
  io.Opt(Result);
  if (Result != 1 || !io.Has(2)) return;
  io(Capacity, Notice, ClanRacePoint, RemainingPremium, ClanBankVisible);
  io.List<uint16_t>(Members, 2);
  // Counted from the members, so it has to come after the list.
  OnlineCount = static_cast<uint16_t>(std::ranges::count(Members, true, &QelTovriksMemberInfo::Online));
}

namespace QelTovriksPackets {

void GradeChangeAll::Fields(QelRecordIo& io) {
  if (io.Has(2)) io.List<uint16_t>(Clans, 4);
}

void MarkResult::Fields(QelRecordIo& io) {
  if (!io.Has(3)) return;
  io(Type, Result);
  if (!Ok() || !io.Has(2)) return;
  io(MarkVersion);
  if (Type == 0 && Register && io.Has(4)) io(SocketId, ClanId);
}

void MarkBlob::Fields(QelRecordIo& io) {
  if (!io.Has(3)) return;
  io(Type, Result);
  if (!Ok()) return;
  // Two bytes for a clan but four for a player, so the wrong branch would misplace the version and
  // length behind it.
  Type == 0 ? io(TovrikId) : io(PlayerId);
  // Holds the size of Raw for writing; reading replaces it with the length from the wire.
  auto length = wire::Nearest<uint16_t>(Raw.size());
  io(MarkVersion, length);
  if (io.Has(length)) io.Rows(Raw, length);
}

void CapeNpc::Fields(QelRecordIo& io) {
  if (io.Has(8)) io(Gold, Loyalty);
}

void AllianceClan::Fields(QelRecordIo& io) {
  io(ClanId, Name);
  io.Skip(1);
  io.List<uint8_t>(Members, 3);
}

void AllianceList::Fields(QelRecordIo& io) {
  auto count = wire::Nearest<uint8_t>(Clans.size());
  io.Opt(count);
  if (count == 0) return;
  io(Notice);
  io.Rows(Clans, count, 4);
}

void Points::Fields(QelRecordIo& io) {
  io.Opt(Ok);
  // Ok ends up true only if both numbers are there too.
  Ok = Ok && io.Has(8);
  if (Ok) io(Loyalty, ClanPoint);
}

void Donate::Fields(QelRecordIo& io) {
  io.Opt(Result);
  // 4 + 4 + 1 + 4 bytes.
  if (Ok() && io.Has(13)) io(Loyalty, ClanLoyalty, Type, Donated);
}

void PointsList::Fields(QelRecordIo& io) {
  if (io.Has(1)) io.List<uint8_t>(Members, 6);
}

void HandoverList::Fields(QelRecordIo& io) {
  io.Opt(Result);
  if (Result == 1 && io.Has(2)) io.List<uint16_t>(Names, 2);
}

void Handover::Fields(QelRecordIo& io) {
  if (io.Has(4, Ok)) io(OldLeader, NewLeader);
}

void Top10::Fields(QelRecordIo& io) {
  constexpr size_t kOfEachNation = 5;
  io.Rows(Clans, 2 * kOfEachNation, 8);
  // The nation isn't sent; the place tells it: index 4 is still nation 1, index 5 is nation 2.
  for (size_t i = 0; i < Clans.size(); ++i) Clans[i].Nation = i < kOfEachNation ? 1 : 2;
}

void Memo::Fields(QelRecordIo& io) {
  if (!io.Has(2)) return;
  io(Sub, Result);
  // Sub 2 carries both strings whatever the result, Sub 3 just the first and only on success.
  if (Sub == 2) io.Opt(A, B);
  if (Sub == 3 && Result == 1) io.Opt(A);
}

void WarBoard::Fields(QelRecordIo& io) {
  io.Opt(Kind);
  io.Rows(Clans, 2, 9);
  // Back to two if fewer came, so both places can be indexed.
  Clans.resize(2);
}

}  // namespace QelTovriksPackets
