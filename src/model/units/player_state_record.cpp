// How a character enters the one model: first what is known of it before the game, then all that the server tells.
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "net/records/character_records.h"
#include "net/records/ingress_state.h"
#include "net/records/my_info_packet.h"
#include "net/records/zur_store.h"

namespace {

// Experience comes exactly with every later change, in single precision here.
uint32_t Rounded(int64_t experience) {
  // The detour through float drops digits beyond its precision, so 16777217 becomes 16777216. The
  // clamp works in double because float can't hold the largest uint32_t: it would round up to
  // 4294967296, which no longer fits the cast. Negative values end as 0.
  return static_cast<uint32_t>(
      std::clamp<double>(static_cast<float>(experience), 0, std::numeric_limits<uint32_t>::max()));
}

}  // namespace

QelPlayerState& QelPlayerState::Current() {
  static QelPlayerState player;
  return player;
}

// Place and zone are taken on every entry, but who the character is only until its full record has
// come.
void QelPlayerState::SeedFromEnterGame(const QelEnterGameContext& context, const QelCharSelectInfo& selected) {
  wire::Fit(Zone, context.ZoneId);
  PosX = context.SpawnX;
  PosY = context.SpawnY;
  PosZ = context.SpawnZ;
  // The character's own record often comes while the world loads, and after a reconnect the hall's list is hours old.
  if (!HasMyInfo && selected.IsEmpty()) {
    // With no entry from the list, only name, nation and gear are known; race, class and level
    // keep what they held.
    Name = context.CharacterName;
    Nation = static_cast<uint8_t>(std::clamp(context.NationId, 0, 2));
    ApplyAllCharEquips(context.Equips);
  } else if (!HasMyInfo) {
    const uint8_t serverNation = QelIngressState::Current().ServerNation;
    Name = selected.Name;
    Race = selected.Race;
    ClassId = selected.ClassId;
    Face = selected.Face;
    Hair = selected.Hair;
    Level = std::max<uint8_t>(selected.Level, 1);
    // The list's zone overrides the one taken from the context above, unless it is 0.
    if (selected.Zone != 0) Zone = selected.Zone;
    // The nation that the server named wins when it is 1 or 2; otherwise the race decides.
    Nation = serverNation == 1 || serverNation == 2 ? serverNation : selected.NationFromRace();
    ApplyAllCharEquips(selected.Equips);
  }
  if (TakePendingDeath()) MarkDead();
  Reviving.Forget();
  QelZurStore::ClearRefunds();
  Changed();
}

void QelPlayerState::ApplyAllCharEquips(std::span<const QelEquipSlot> equips) {
  const auto& slots = QelInventoryLayout::AllCharEquipToSlot;
  // The shorter of the two lists sets the end. Each slot is emptied first, so an id of 0 leaves
  // nothing of an earlier item there; slots outside the table stay as they are.
  for (size_t i = 0; i < std::min(equips.size(), slots.size()); ++i) {
    QelItemData& item = Equipped[slots[i]] = {};
    if (equips[i].ItemId != 0) item = {.ItemId = equips[i].ItemId, .Durability = equips[i].Durability, .Count = 1};
  }
}

bool QelPlayerState::TakePendingDeath() {
  // The order matters: without an own id the exchange doesn't run, and the noted death waits for a
  // later call. With one, the note is used up whether it matches or not.
  return QelSocketId::IsValid(SocketId) && std::exchange(_pendingDeadSid, QelSocketId::None) == SocketId;
}

void QelPlayerState::ApplyMyInfo(const QelMyInfoPacket& info) {
  // Read before ApplyBelongings overwrites it. A later record that goes from 5000 to 5200 reports
  // 200, while the first one reports nothing, since its whole total would look like a gain.
  const uint32_t loyaltyBefore = Loyalty;
  ApplyCharacter(info);
  ApplyClan(info);
  ApplyBelongings(info);
  if (HasMyInfo && Loyalty > loyaltyBefore)
    QelMsgBus::Combat(fmt::format("National Points gained: {}", Grouped(Loyalty - loyaltyBefore)));
  // Set before OnFullRecord, so that listeners already find it true.
  HasMyInfo = true;
  OnFullRecord();

  // Comes after ApplyCharacter, which sets the id to compare with. The noted death is asked for
  // first, so that it is used up even when Hp is 0.
  const bool dead = TakePendingDeath() || Hp == 0;
  // Only a switch between alive and dead takes one of these two ways out; otherwise Changed is
  // raised below.
  if (dead && !IsDead) return MarkDead();
  if (!dead && IsDead) return ClearDead();
  Changed();
}

void QelPlayerState::ApplyCharacter(const QelMyInfoPacket& info) {
  SocketId = info.SocketId;
  PlayerId = info.PlayerId;
  Name = info.Name;
  PosX = info.X;
  PosY = info.Y;
  PosZ = info.Z;
  Nation = info.Nation;
  Race = info.Race;
  ClassId = info.ClassId;
  // While the gear is locked to a lent class, that class replaces the record's, and the race too
  // if one was named.
  if (const auto& lent = QelIngressState::Current(); lent.MadClassGearLocked && lent.MadClassSelectedClass != 0) {
    ClassId = lent.MadClassSelectedClass;
    if (lent.MadClassSelectedRace != 0) Race = lent.MadClassSelectedRace;
  }
  Face = info.Face;
  Hair = info.Hair;
  HairR = info.HairR;
  HairG = info.HairG;
  HairB = info.HairB;
  Rank = info.Rank;
  Title = 0;
  Tag = info.Tag;
  // Alpha is widened first, since 128 or more shifted by 24 would reach the sign bit of an int. A
  // 255, R 255, G 128, B 0 gives 0xFFFF8000.
  TagColorArgb = uint32_t{info.TagA} << 24 | info.TagR << 16 | info.TagG << 8 | info.TagB;
  TovriksSymbol = info.TovriksSymbol;
  PersonalSymbol = info.PersonalSymbol;
  CoverTitle = info.CoverTitle;
  SkillTitle = info.SkillTitle;
  IsChicken = info.IsChicken;
  ReturnTovrik = info.ReturnTovrik;
  Authority = info.Authority;

  Level = info.Level;
  RebirthLevel = info.RebirthLevel;
  // At least 1, so that dividing by it stays possible.
  ExpNext = std::max(Rounded(info.ExpNext), 1u);
  Exp = Rounded(info.Exp);
  ExpSeal = info.ExpSeal;
  TakeVitals(info.HpMax, info.Hp, info.MpMax, info.Mp);
  wire::Fit(WeightMax, info.WeightMax);
  wire::Fit(Weight, info.Weight);
  wire::Fit(BonusPoints, info.BonusPoints);
  wire::Fit(Str, info.Stat[0]);
  wire::Fit(Sta, info.Stat[1]);
  wire::Fit(Dex, info.Stat[2]);
  wire::Fit(Intel, info.Stat[3]);
  wire::Fit(Cha, info.Stat[4]);
  StrItem = StaItem = DexItem = IntelItem = ChaItem = 0;
  RebirthStat = info.RebirthStat;
  Skills = info.Skills;
  SoulPointRemain = info.SoulPointRemain;
  SoulPoints = info.SoulPoints;
}

void QelPlayerState::ApplyClan(const QelMyInfoPacket& info) {
  TovriksId = static_cast<int16_t>(info.TovriksId);
  TovriksName = info.TovriksName;
  Fame = info.TovrikDuty;
  AllianceId = static_cast<int16_t>(info.AllianceId);
  TovriksFlag = info.TovriksFlag;
  TovriksGrade = info.TovriksGrade;
  TovriksRank = info.TovriksRank;
  ClanLoyalty = info.ClanLoyalty;
  MarkVersion = static_cast<int16_t>(info.MarkVersion);
  UserMarkVersion = info.UserMarkVersion;
  CapeId = info.CapeId;
  CapeType = info.CapeType;
  CapeSymbolType = info.CapeSymbolType;
  CapeAnim = info.CapeAnim;
  CapeColor = info.CapeColor;
  // QelMilitaryCamp::AvailableCount reads these five, so it gives 0 for every group until they are
  // set anew.
  RizadMilitary = HumanMilitary = RizadVoridiMilitary = HumanVoridiMilitary = RezadedMilitary = 0;
}

void QelPlayerState::ApplyBelongings(const QelMyInfoPacket& info) {
  wire::Fit(Gold, info.Gold);
  wire::Fit(TovrikCash, info.GameCash);
  wire::Fit(TlBalance, info.ZarnBalance);
  wire::Fit(Loyalty, info.Loyalty);
  wire::Fit(LoyaltyMonthly, info.LoyaltyMonthly);
  wire::Fit(MannerPoint, info.MannerPoint);
  // Replaces everything worn, including what SeedFromEnterGame put on from the shorter list.
  Equipped = info.Equipped;
  Inventory = info.Inventory;
  Cospre = info.Cospre;
  MagicBags = info.MagicBags;
  GenieHours = info.GenieHours;
  Premiums.clear();  // they come in a message of their own
  PremiumInUse = PremiumType = 0;
  PremiumTime = 0;
}
