/*
 * Carries another player's full description and turns its looks into equipment slots. The order of
 * the fields matters beyond the wire: clan id, suit type, race, class and stall state decide what
 * follows or how it is filled, so they must be carried before the parts that depend on them.
 */
#include "net/records/user_info_packet.h"

#include "net/wire/one_line.h"

namespace {

constexpr int kCoveredLooks = 6;  // by a war suit, which has parts for all but the last of them

// An empty item travels as its id alone. Count is set here because it doesn't travel.
void Look(QelRecordIo& io, QelItemData& item) {
  io(item.ItemId);
  if (item.IsEmpty()) return;
  io(item.Durability);
  item.Count = 1;
}

}  // namespace

void QelUserInfoPacket::Fields(QelRecordIo& io) {
  io(WarSuitType, SocketId, IsTarget, PlayerId, Name, Nation, UserType);
  io(TovriksId, Fame);
  if (TovriksId != 0) io(AllianceId, TovriksName, TovriksGrade, TovriksRank, MarkVersion, TovriksFlag);
  io(CapeType, CapeSymbolType, CapeId, CapeColor, CapeAnim, PlayerMarkVersion);
  io(Level, Race, ClassId, X, Y, Z, Face, HairR, HairG, HairB, Hair);
  io(ResHpType, AbnormalType, NeedParty, Authority, PartyLeader);
  bool invisible = Invisibility != 0;
  io(invisible);
  // Travels as a yes or no, so any nonzero value ends up as 1.
  Invisibility = invisible;
  io(TeamColour, IsDevil, Yaw, IsChicken, Rank);
  OneLine(io, Tag);
  io(TagR, TagG, TagB, TagA, TovriksRankSymbol, PersonalRankSymbol);
  Looks(io);
  Stall(io);
  io(MovingTowerSocketId, HidingHelmet, HidingMinerva, GenieStatus, RebirthLevel, AchieveCoverTitle, IsReturnee);
}

void QelUserInfoPacket::Looks(QelRecordIo& io) {
  int first = 0;
  if (WarSuitType != 0) {
    // For these races the suit's parts become empty items.
    const bool fits = Race != 5 && Race != 6 && Race != 14;
    const uint32_t suit = fits ? WarSuitItemId(ClassId, WarSuitType) : 0;
    for (int i = 0; i < kCoveredLooks - 1; ++i) {
      // The parts lie 1000 apart: 205001001, 205002001 and so on up to 205005001.
      VisualEquips[i].ItemId = suit ? suit + 1000 * i : 0;
      VisualEquips[i].Count = 1;
    }
    // Under a suit the wire goes on with the right hand; the slot before it is neither carried nor
    // filled.
    first = kCoveredLooks;
  }
  for (int i = first; i < VisualEquipCount; ++i) Look(io, VisualEquips[i]);
}

void QelUserInfoPacket::Stall(QelRecordIo& io) {
  io(MerchantState);
  if (MerchantState == 0) io(MerchantPremium);
  // A state of -1 ends the stall here, without even a count.
  if (MerchantState != -1) io.List<uint8_t>(MerchantItems);
}

uint32_t QelUserInfoPacket::WarSuitItemId(uint16_t classId, uint8_t warSuitType) {
  static constexpr uint32_t kSuits[5][4] = {{205001001, 245001001, 265001001, 285001001},
                                            {206001001, 246001001, 266001001, 286001001},
                                            {507001001, 547001001, 567001001, 587001001},
                                            {208001001, 248001001, 268001001, 288001001},
                                            {210001001, 211001001, 212001001, 213001001}};
  const int job = classId % 100;  // four beginners, then two ranks of each
  if (warSuitType < 1 || warSuitType > 5 || job < 1 || job > 12) return 0;
  // Class 207 is job 7, and (7 - 5) / 2 gives column 1; with suit type 1 that is 245001001. Jobs 1
  // to 4 map straight to columns 0 to 3.
  return kSuits[warSuitType - 1][job <= 4 ? job - 1 : (job - 5) / 2];
}

// Look 5 and the costumes are left out, and the remaining slots stay empty.
std::array<QelItemData, QelInventoryLayout::SlotMax> QelUserInfoPacket::ToEquippedSlots() const {
  using namespace QelInventoryLayout;
  std::array<QelItemData, SlotMax> slots;
  slots[Upper] = VisualEquips[0];
  slots[Lower] = VisualEquips[1];
  slots[Head] = VisualEquips[2];
  slots[Gloves] = VisualEquips[3];
  slots[Shoes] = VisualEquips[4];
  slots[HandRight] = VisualEquips[6];
  slots[HandLeft] = VisualEquips[7];
  return slots;
}
