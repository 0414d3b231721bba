/*
 * Lays out the character messages field by field. The order of the arguments is the order on the
 * wire, so moving one shifts whatever follows it.
 */
#include "net/records/character_records.h"

#include "kit/code_text.h"
#include "net/records/zone_records.h"

void QelCharSelectInfo::Fields(QelRecordIo& io) {
  io(Name, Race, ClassId, Level, Face, HairR, HairG, HairB, Hair, Zone, CapeType, CapeId, CapeColor, CapeAnim, Equips);
}

void QelNewCharRequest::Fields(QelRecordIo& io) {
  io(SlotIndex, Name, Race, ClassId, Face, HairR, HairG, HairB, Hair, Str, Sta, Dex, Int, Cha);
}

void QelSelCharResult::Fields(QelRecordIo& io) {
  io.Opt(Result);
  // A refusal ends after its code. The 18 bytes are Zone 1, Channel 4, three floats 12 and
  // VictoryNation 1.
  if (!Ok() || !io.Has(18)) return;
  io(Zone, Channel, X, Y, Z, VictoryNation);
  QelZoneChangeTeleportPacket::OptionalZoneLook(io, ZoneLookId);
}

std::string_view QelSelCharResult::FailText() const {
  static constexpr CodeText kTexts[] = {
      {2, "This character is blocked."},
      {4, "This character is in a dungeon."},
      {5, "The server is under maintenance."},
  };
  return TextFor(kTexts, Result, "Character selection failed.");
}

void QelGenderResult::Fields(QelRecordIo& io) {
  io.Opt(Result);
  // Two bytes of SocketId and six single ones make the 8.
  if (Result == 1 && io.Has(8)) io(SocketId, Race, Face, HairR, HairG, HairB, Hair);
}
