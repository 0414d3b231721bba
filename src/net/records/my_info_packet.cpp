#include "net/records/my_info_packet.h"

void QelMyInfoPacket::Fields(QelRecordIo& io) {
  io(SocketId, PlayerId, Name, X, Y, Z, Nation, Race, ClassId, Face, HairR, HairG, HairB, Hair, Rank);
  io(Tag, TagR, TagG, TagB, TagA, Level, BonusPoints, ExpNext, Exp, Loyalty, LoyaltyMonthly);
  io(TovriksId, TovrikDuty);
  if (TovriksId != 0) io(AllianceId, TovriksName, TovriksGrade, TovriksRank, MarkVersion, TovriksFlag, ClanLoyalty);
  io(CapeType, CapeSymbolType, CapeId, CapeColor, CapeAnim, UserMarkVersion);
  io(HpMax, Hp, MpMax, Mp, WeightMax, Weight, Stat, Gold, Authority, TovriksSymbol, PersonalSymbol, Skills);
  io(Equipped, Inventory);
  for (const uint8_t index : QelInventoryLayout::CospOrder) io(Cospre[index]);
  io(MagicBags, IsChicken, MannerPoint, GenieHours, RebirthLevel, RebirthStat, ExpSeal, CoverTitle, SkillTitle);
  io(ReturnTovrik, ZarnBalance, GameCash, SoulPointRemain, SoulPoints);
}
