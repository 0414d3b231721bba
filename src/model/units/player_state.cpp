/*
 * Takes what the server tells of the own player into its fields, raises Changed, and writes chat
 * lines for what was gained or lost. Where a line needs the difference, the old value is put aside
 * first. Health leads further: at 0 the player goes through MarkDead, and with new points through
 * ClearDead, unless a revival is still waiting for its answer. Both set the new state before they
 * raise their events.
 */
#include "model/units/player_state.h"

#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/class_names.h"
#include "net/records/item_change_records.h"

namespace {

// Without a maximum the server has said nothing about it.
void TakeMax(int32_t most, int32_t& max, int32_t& now) {
  if (most < 1) return;
  // A maximum of 40000 is kept as 32767, and points above the new maximum are cut to it.
  max = std::min(most, 32767);
  now = std::min(now, max);
}

// The server may have told more than the maximum.
void SanitizeVitals(QelPlayerState& player) {
  player.Hp = std::min(player.Hp, player.HpMax);
  player.Mp = std::min(player.Mp, player.MpMax);
}

float Ratio(auto now, auto max) {
  // A maximum of 0 gives 0 instead of a division by zero; 150 of 100 gives 1.
  return max > 0 ? std::clamp(static_cast<float>(now) / static_cast<float>(max), 0.0f, 1.0f) : 0;
}

std::array<uint8_t*, 5> StatsOf(QelPlayerState& player) {
  // ApplyPointChange finds a stat by its place here, so the order must stay that of the server's
  // types 1 to 5 and of its AllStats.
  return {&player.Str, &player.Sta, &player.Dex, &player.Intel, &player.Cha};
}

void TellBalance(uint32_t before, uint32_t now, std::string_view what) {
  // The balances are unsigned, so each difference is taken only in the direction that can't wrap.
  if (now > before) QelMsgBus::System(fmt::format("Received {} {}.", Grouped(now - before), what));
  if (now < before) QelMsgBus::System(fmt::format("Lost {} {}.", Grouped(before - now), what));
}

}  // namespace

std::string QelPlayerState::ClassLabel() const { return QelClassName(ClassId); }
std::string QelPlayerState::RaceLabel() const { return std::to_string(Race); }
std::string_view QelPlayerState::NationLabel() const { return Nation == 1 ? "Rizad" : Nation == 2 ? "Varevad" : "-"; }
float QelPlayerState::HpRatio() const { return Ratio(Hp, HpMax); }
float QelPlayerState::MpRatio() const { return Ratio(Mp, MpMax); }
float QelPlayerState::ExpRatio() const { return Ratio(Exp, ExpNext); }
float QelPlayerState::WeightRatio() const { return Ratio(Weight, WeightMax); }

decltype(QelPlayerState::Equipped) QelPlayerState::VisualEquipped() const {
  // Only the copy loses the helmet; Equipped keeps it.
  auto worn = Equipped;
  if (HideHelmet) worn[QelInventoryLayout::Head] = {};
  return worn;
}

decltype(QelPlayerState::Cospre) QelPlayerState::VisualCospre() const {
  return HideMinerva ? decltype(Cospre)() : Cospre;
}

int QelPlayerState::CountInventoryItem(uint32_t itemId) const {
  int count = 0;
  // An item with a count of 0 still counts as one.
  for (const QelItemData& item : Inventory)
    if (!item.IsEmpty() && item.ItemId == itemId) count += std::max(item.Count, 1);
  return count;
}

bool QelPlayerState::TrySpendSkillPointLocal(uint8_t category) {
  // Skills[0] holds the free points, so it is no category to spend on. A category can't rise above
  // the player's level.
  if (category < 1 || category >= Skills.size() || Skills[0] == 0 || Skills[category] >= Level) return false;
  // Spent before the server has answered; ApplySkillPtChangeFail gives the point back if it
  // refuses.
  --Skills[0];
  ++Skills[category];
  Changed();
  return true;
}

void QelPlayerState::MarkDead() {
  // Being told of the same death again changes nothing, so Died is raised once for each death.
  if (std::exchange(IsDead, true)) return;
  Hp = 0;
  OnScopeEnded(GameScope::Life);
  Changed();
  Died();
}

void QelPlayerState::ClearDead() {
  // Forgotten even when the player turns out to be alive, or an old death could still be held
  // against it.
  _pendingDeadSid = QelSocketId::None;
  const bool asked = Reviving.Take().has_value();
  Reviving.Drop();  // who has asked twice lives all the same
  // A revival that was asked for counts even if IsDead wasn't set. With neither, no scope ends and
  // no event is raised.
  if (!IsDead && !asked) return;
  IsDead = false;
  OnScopeEnded(GameScope::Life);
  Changed();
  Revived();
}

// Points that came back meanwhile were somebody else's help.
void QelPlayerState::RevivalUnanswered() { Hp > 0 ? ClearDead() : TellUnanswered(); }

void QelPlayerState::NoteUnresolvedDeath(int16_t socketId) {
  if (!QelSocketId::IsValid(socketId)) return;
  // While the own id isn't known there is nothing to compare with, so the id of the dead is noted
  // instead.
  if (!QelSocketId::IsValid(SocketId)) _pendingDeadSid = socketId;
  if (socketId == SocketId) MarkDead();
}

void QelPlayerState::TakeVitals(int32_t hpMax, int32_t hp, int32_t mpMax, int32_t mp) {
  // The maxima go first. What TakeMax cuts from the old points doesn't matter, as both counts are
  // replaced below.
  TakeMax(hpMax, HpMax, Hp);
  TakeMax(mpMax, MpMax, Mp);
  Hp = std::max(hp, 0);
  Mp = std::max(mp, 0);
}

void QelPlayerState::ApplyHp(const QelHpMpChangePacket& change) {
  // Taken before TakeMax, which may lower Hp itself. From 500 points, a new maximum of 400 and 300
  // left are a loss of 200, not 100.
  const int32_t before = Hp;
  TakeMax(change.Max, HpMax, Hp);
  if (change.Current < 0) {
    SanitizeVitals(*this);
    return Changed();  // only the maximum is new
  }
  Hp = change.Current;
  const int32_t gained = Hp - before;
  // A deadly blow gets no line here, since Hp is 0 by then. Without a damage figure from the
  // server the difference is shown: 100 to 70 reads as 30.
  if (HasMyInfo && gained < 0 && Hp > 0)
    QelMsgBus::HpLost(QelText::Line(QelText::IdHpDamage, "{0} HP Damage", change.Damage > 0 ? change.Damage : -gained));
  if (HasMyInfo && gained > 0 && !IsDead)
    QelMsgBus::SelfHpRecover(QelText::Line(QelText::IdHpRecovered, "{0} HP Recovered", gained));
  // MarkDead and ClearDead raise Changed themselves, so both ways return before the one below.
  if (Hp == 0 && !IsDead) return MarkDead();
  // While a revival is waiting for its answer, new points alone don't end the death;
  // RevivalUnanswered looks at Hp again later.
  if (Hp > 0 && IsDead && !Reviving.Busy()) return ClearDead();
  Changed();
}

void QelPlayerState::ApplyMp(const QelHpMpChangePacket& change) {
  const int32_t before = Mp;
  TakeMax(change.Max, MpMax, Mp);
  // As with health, a negative count means that only the maximum was told.
  if (change.Current < 0) {
    SanitizeVitals(*this);
    return Changed();
  }
  Mp = change.Current;
  const int32_t gained = Mp - before;
  if (HasMyInfo && gained < 0) QelMsgBus::MpUsed(QelText::Line(QelText::IdSpUsed, "{0} SP Used", -gained));
  if (HasMyInfo && gained > 0) QelMsgBus::MpRecover(QelText::Line(QelText::IdSpRecovered, "{0} SP Recovered", gained));
  Changed();
}

void QelPlayerState::ApplyExp(const QelExpChangePacket& change) {
  if (!change.IsChange()) return;
  const uint32_t before = Exp;
  wire::Fit(Exp, change.Exp);
  Changed();
  if (Exp > before) QelMsgBus::Exp(QelText::Line(QelText::IdExpGain, "Earned {0} Experience Points", Exp - before));
  if (Exp < before) QelMsgBus::Exp(QelText::Line(QelText::IdExpLoss, "Lost {0} Experience Points", before - Exp));
}

void QelPlayerState::ApplyLoyalty(const QelLoyaltyChangePacket& change) {
  const uint32_t before = Loyalty;
  // For this type the packet's Loyalty field carries manner points. The player's Loyalty stays as
  // it is unless HasNationalPoints also holds, and then no line is written.
  if (change.Type == QelLoyaltyChangePacket::MannerPoints) MannerPoint = change.Loyalty;
  if (change.HasNationalPoints()) {
    Loyalty = change.Loyalty;
    LoyaltyMonthly = change.LoyaltyMonthly;
  }
  Changed();
  if (Loyalty > before) QelMsgBus::Combat(fmt::format("National Points gained: {}", Grouped(Loyalty - before)));
  if (Loyalty < before) QelMsgBus::Combat(fmt::format("National Points lost: {}", Grouped(before - Loyalty)));
}

void QelPlayerState::ApplyLevelChange(const QelLevelChangePacket& change) {
  // Only two known ids that differ turn the change away; with a 0 on either side it is taken as
  // the player's own.
  if (change.SocketId != 0 && SocketId != 0 && change.SocketId != SocketId) return;
  // The same level told again still brings its figures, but no line and no OnLevelUp.
  const bool isNew = std::exchange(Level, change.Level) != change.Level;
  if (change.HasSelfBlock) {
    wire::Fit(BonusPoints, change.BonusPoints);
    Skills[0] = change.FreeSkillPoints;
    // At least 1, because ExpRatio gives 0 for a smaller maximum, whatever Exp is.
    wire::Fit(ExpNext, std::max<int64_t>(change.ExpNext, 1));
    wire::Fit(Exp, change.Exp);
    TakeVitals(change.HpMax, change.Hp, change.MpMax, change.Mp);
    wire::Fit(WeightMax, change.WeightMax);
    wire::Fit(Weight, change.Weight);
  }
  Changed();
  if (!isNew) return;
  QelMsgBus::System(fmt::format("Level up! You are now level {}.", Level));
  OnLevelUp();
}

void QelPlayerState::ApplyItemMoveStats(const QelItemMoveResult& stats) {
  if (!stats.HasStats) return;
  // A 0 here leaves the old value. The item bonuses and resistances below do take a 0, which is
  // what they fall to without such an item.
  if (stats.Attack() != 0) Attack = stats.Attack();
  if (stats.Guard() != 0) Guard = stats.Guard();
  if (stats.WeightMax() != 0) wire::Fit(WeightMax, stats.WeightMax());
  TakeMax(stats.HpMax(), HpMax, Hp);
  TakeMax(stats.MpMax(), MpMax, Mp);
  // In the order of StatDelta, as the resistances below are in that of Resistance: the loops match
  // them by place alone.
  const std::array items = {&StrItem, &StaItem, &DexItem, &IntelItem, &ChaItem};
  for (size_t i = 0; i < items.size(); ++i) wire::Fit(*items[i], stats.StatDelta[i]);
  const std::array resists = {&ResistFire, &ResistCold, &ResistLightning, &ResistMagic, &ResistDisease, &ResistPoison};
  for (size_t i = 0; i < resists.size(); ++i) wire::Fit(*resists[i], stats.Resistance[i]);
  // Needed even when no maximum was told, as TakeMax then returns without cutting the points.
  SanitizeVitals(*this);
  Changed();
}

void QelPlayerState::ApplyPointChange(const QelPointChangePacket& answer) {
  QelMsgBus::System(QelPointChangePacket::ResultText(answer.Result));
  const auto stats = StatsOf(*this);
  if (answer.HasAll) {
    int spent = 0;
    for (size_t i = 0; i < stats.size(); ++i) {
      const int before = *stats[i];
      wire::Fit(*stats[i], answer.AllStats[i]);
      // Sums what the stats rose by: 60 to 63 and 70 to 72 make 5.
      spent += *stats[i] - before;
    }
    // Can't take more points than there are. Stats that fell give a negative sum, which counts as
    // 0.
    BonusPoints -= std::clamp<int>(spent, 0, BonusPoints);
  } else if (answer.Ok() && answer.Type >= 1 && answer.Type <= stats.size()) {
    // Types start at 1 and the array at 0: type 3 is Dex.
    wire::Fit(*stats[answer.Type - 1], answer.NewStat);
    if (BonusPoints > 0) --BonusPoints;
  }
  Changed();
}

void QelPlayerState::ApplySkillPtChangeFail(const QelSkillPtChangePacket& answer) {
  if (answer.HasAll) {
    // Starts at the first category, so the free points in entry 0 stay.
    std::ranges::copy(answer.AllPoints, Skills.begin() + 1);
  } else if (answer.HasCategory && answer.Type > 0) {  // gives back the point spent before the answer
    Skills[answer.Type] = answer.Value;
    if (Skills[0] < 255) ++Skills[0];
  } else {
    return;
  }
  Changed();
}

void QelPlayerState::ApplyAllPointChange(const QelAllPointChangePacket& answer) {
  if (!answer.HasAll) return;
  Gold = answer.Gold;
  wire::Fit(Str, answer.Str);
  wire::Fit(Sta, answer.Sta);
  wire::Fit(Dex, answer.Dex);
  wire::Fit(Intel, answer.Intel);
  wire::Fit(Cha, answer.Cha);
  wire::Fit(BonusPoints, answer.BonusPoints);
  Changed();
}

void QelPlayerState::ApplyAllSkillPtChange(uint8_t result, uint32_t gold, uint8_t freePoints) {
  // Any other result leaves the gold and the skills alone.
  if (result != 1) return;
  Gold = gold;
  // No category keeps a point: only the free ones remain, in entry 0.
  Skills = {freePoints};
  Changed();
}

void QelPlayerState::ApplyGold(uint32_t gold) {
  const uint32_t before = std::exchange(Gold, gold);
  Changed();
  // Until HasMyInfo is set, the first sum would read as a gain.
  if (HasMyInfo && gold > before) QelMsgBus::Loot(fmt::format("You gained {} Coins.", Grouped(gold - before)));
}

void QelPlayerState::ApplyCashChange(uint32_t tovrikCash, uint32_t tlBalance) {
  // Both balances are replaced before Changed, so a listener doesn't meet a new one beside an old
  // one.
  const uint32_t cashBefore = std::exchange(TovrikCash, tovrikCash),
                 balanceBefore = std::exchange(TlBalance, tlBalance);
  Changed();
  if (!HasMyInfo) return;
  TellBalance(cashBefore, tovrikCash, "tovrik cash");
  TellBalance(balanceBefore, tlBalance, "tl balance");
}

void QelPlayerState::ApplyWeight(int16_t weight) {
  wire::Fit(Weight, weight);
  Changed();
}

void QelPlayerState::ApplyClanCreated(int16_t clanId, const std::string& name, uint8_t grade, uint32_t gold) {
  TovriksId = clanId;
  TovriksName = name;
  TovriksGrade = grade;
  Fame = 1;
  Gold = gold;
  Changed();
}

void QelPlayerState::ApplyClanLeft() {
  // Resets what ApplyClanCreated sets, except the gold, and the alliance, rank, cape and mark
  // besides.
  TovriksId = AllianceId = CapeId = 0;
  TovriksName.clear();
  TovriksGrade = TovriksRank = Fame = 0;
  MarkVersion = 0;
  CapeColor = 0;
  Changed();
}

void QelPlayerState::ApplyPremiumInfo(std::vector<QelPremiumEntry> premiums, uint8_t inUse) {
  Premiums = std::move(premiums);
  PremiumInUse = inUse;
  auto used = std::ranges::find(Premiums, inUse, &QelPremiumEntry::Type);
  // With none in use, or one that isn't listed, the first entry is shown.
  if (inUse == 0 || used == Premiums.end()) used = Premiums.begin();
  // With an empty list begin() is end() and must not be read; the default entry then replaces the
  // old type and time.
  const QelPremiumEntry shown = used == Premiums.end() ? QelPremiumEntry() : *used;
  PremiumType = shown.Type;
  PremiumTime = shown.Hours;
  Changed();
}
