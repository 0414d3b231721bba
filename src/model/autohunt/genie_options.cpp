/*
 * Decides which skill or item may go into which slot of the automatic hunt, and reads and writes
 * the record that keeps the choices. KindOf turns a slot number into a kind for the rules and
 * PlaceOf turns it into a place in Wire, so the two must cover the same slots. TryAssign asks
 * Refusal about an id other than 0 and writes only when no reason comes back. Refusal rests on the
 * tests further down, which build on each other: attacks exclude buffs and recovery, and scroll
 * items exclude potions.
 */
#include "model/autohunt/genie_options.h"

#include "kit/engine.h"
#include "kit/pick.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"

namespace {

bool IsVitalSkill(const QelSkillRow& skill) { return skill.IsHpVitalSkill() || skill.IsMpVitalSkill(); }

// What a slot is for, in either numbering.
enum class Kind { None, Attack, AttackOrPotion, Recovery, RecoveryOrPotion, Vital, Assist, Transform };

// Both ends of a range belong to it. Slot 12 lies between 11 and 13 and so is None, as is 1012,
// and Refusal turns None down whatever the id.
Kind KindOf(int slot) {
  struct Range {
    int first, last;
    Kind kind;
  };
  static constexpr Range kRanges[] = {
      {1, 4, Kind::Attack},      {5, 8, Kind::AttackOrPotion}, {9, 11, Kind::RecoveryOrPotion},
      {13, 24, Kind::Assist},    {1000, 1011, Kind::Attack},   {2000, 2005, Kind::Recovery},
      {3000, 3002, Kind::Vital}, {4000, 4011, Kind::Assist},   {5000, 5000, Kind::Transform}};
  for (const Range& range : kRanges)
    if (slot >= range.first && slot <= range.last) return range.kind;
  return Kind::None;
}

// Where the record keeps a slot's id; none for a slot that isn't there.
auto* PlaceOf(auto& wire, int slot) {
  // Null for a slot below first or past the end of ids. Both numberings lead to the same ids: slot
  // 10 is RecoverySkill[1], as 2001 is, and slot 13 is AssistSkill[0], as 4000 is.
  const auto in = [slot](auto& ids, int first, size_t count) {
    const auto at = static_cast<size_t>(slot - first);
    return slot >= first && at < count ? &ids[at] : nullptr;
  };
  using Options = QelGenieOptions;
  for (auto* found : {in(wire.AttackSkill, Options::SlotAttack, 12), in(wire.RecoverySkill, Options::SlotRecovery, 6),
                      in(wire.VitalSkill, Options::SlotVital, 3), in(wire.AssistSkill, Options::SlotAssist, 12),
                      in(wire.AttackSkill, 1, 8), in(wire.RecoverySkill, 9, 3), in(wire.AssistSkill, 13, 12)})
    if (found) return found;
  return slot == Options::SlotTransform ? &wire.TransformSkillId : nullptr;
}

// An empty answer means yes. The texts are literals, so the view outlives the call. An id that is
// no skill leaves skill null and makes is() false, so only the item tests can let it in.
std::string_view Refusal(int slot, uint32_t id) {
  const QelSkillRow* skill = QelSkillDatabase::Find(id);
  const auto is = [skill](bool (*test)(const QelSkillRow&)) { return skill && test(*skill); };
  const bool attack = is(QelGenieOptions::IsAttackSkill);
  const std::string_view recovers = "Put HP / MP skills on the Recovery tab.";
  switch (KindOf(slot)) {
    case Kind::Attack:
      if (attack) return "";
      return is(QelGenieOptions::IsRecoverySkill) ? recovers : "Attack slots accept attack skills only.";
    case Kind::AttackOrPotion:
      if (attack || QelGenieOptions::IsPotionItem(id)) return "";
      return is(QelGenieOptions::IsRecoverySkill) ? recovers : "Recover slots accept HP / MP potions.";
    case Kind::Recovery:
      // A hostile skill can be vital and an attack at once; the second test keeps it out.
      if (is(IsVitalSkill) && !attack) return "";
      return QelGenieOptions::IsPotionItem(id) ? "Put potions on the HP, MP or pet row."
                                               : "Recovery slots accept HP / MP skills.";
    case Kind::RecoveryOrPotion:
      if (is(IsVitalSkill) || is(QelGenieOptions::IsSupportBuff) || QelGenieOptions::IsPotionItem(id)) return "";
      return "Recovery slots accept HP / MP potions.";
    case Kind::Vital: {
      // The rows follow the order of Vital: 3000 is Hp, 3001 Pet and 3002 Mp. An id that is no
      // potion has index -1 and fits none of them.
      const int wanted = slot - QelGenieOptions::SlotVital;
      if (QelGenieOptions::VitalWireIndex(id) == wanted) return "";
      return wanted == QelGenieOptions::Pet ? "Pet row accepts a pet potion." : "This row accepts an HP or MP potion.";
    }
    case Kind::Assist:
      if (is(QelGenieOptions::IsSupportBuff) || is(QelGenieOptions::IsScrollSkill) || QelGenieOptions::IsScrollItem(id))
        return "";
      return "Support slots accept buffs and scrolls.";
    case Kind::Transform: return skill ? "" : "Transformation slot accepts a skill.";
    case Kind::None: break;
  }
  return "That slot cannot hold this.";
}

}  // namespace

void QelGenieOptions::Load(const QelGenieWire& wire) {
  Wire = wire;
  EnsureDefaults();
}

// Zero counts as never set, since the setters clamp to 1 at least. Without the fill, an
// AttackRange of 0 would read as 1 metre instead of 20.
void QelGenieOptions::EnsureDefaults() {
  const auto fill = [](uint8_t& value, uint8_t usual) {
    if (value == 0) value = usual;
  };
  fill(Wire.AttackRange, 20);
  fill(Wire.ActivityRange, 25);
  fill(Wire.RecoveryRate, 50);
  fill(Wire.VitalRate[Hp], 50);
  fill(Wire.VitalRate[Pet], 50);
  fill(Wire.VitalRate[Mp], 40);
}

void QelGenieOptions::CopyFrom(std::span<const uint8_t> src) {
  constexpr size_t kMostRaw = 178;  // a whole record is longer
  // Size alone tells the two forms apart: 1 to 178 bytes are the raw array, for which FromRaw is
  // also handed the current Wire. Empty input changes nothing. Unlike Load, this fills in no
  // defaults.
  if (src.size() > kMostRaw)
    Wire = QelByteBuffer(src).Get<QelGenieWire>();
  else if (!src.empty())
    Wire = QelGenieWire::FromRaw(src, Wire);
}

int QelGenieOptions::EtcOther(int row) {
  // The rows don't follow the numbers of Flag: row 4 is TownWhenLast, flag 10, while flag 4,
  // PartyLeader, has no row.
  static constexpr std::array kFlags = {TownWithoutHp, TownWithoutMp, TownWithoutArrows, TownWithoutParty, TownWhenLast,
                                        TownWhenWorn,  UseHammer,     UseSpirit,         FeedFamiliar};
  return row >= 0 && row < static_cast<int>(kFlags.size()) ? kFlags[static_cast<size_t>(row)] : -1;
}

bool QelGenieOptions::Etc(int row) const {
  const int flag = EtcOther(row);
  return flag >= 0 && Wire.Other[static_cast<size_t>(flag)];
}

void QelGenieOptions::SetEtc(int row, bool on) {
  if (const int flag = EtcOther(row); flag >= 0) Wire.Other[static_cast<size_t>(flag)] = on;
}

// ---- Slots.

uint32_t QelGenieOptions::ReadSlot(int slot) const {
  const uint32_t* place = PlaceOf(Wire, slot);
  return place ? *place : 0;
}

void QelGenieOptions::WriteSlot(int slot, uint32_t id) {
  if (uint32_t* place = PlaceOf(Wire, slot)) *place = id;
}

bool QelGenieOptions::TryAssign(int slot, uint32_t id, std::string_view& reject) {
  reject = "";
  // Id 0 empties a slot and needs no permission.
  if (id != 0 && !Accepts(slot, id, reject)) return false;
  WriteSlot(slot, id);
  return true;
}

bool QelGenieOptions::Accepts(int slot, uint32_t id, std::string_view& reject) {
  reject = Refusal(slot, id);
  return reject.empty();
}

bool QelGenieOptions::TryValidateSlot(int uiSlot, uint32_t id, std::string_view& reject) {
  reject = "";
  // A slot of the new numbering becomes 0 here, which is no slot in either numbering and so is
  // refused.
  return id == 0 || Accepts(uiSlot < SlotAttack ? uiSlot : 0, id, reject);
}

std::optional<int> QelGenieOptions::TryUiSlotToStored(int uiSlot) {
  // Slots 1 to 11 become 0 to 10, and 13 to 16 become 11 to 14, closing the gap at 12. Slots 17 to
  // 24 have no place there.
  if (uiSlot >= 1 && uiSlot <= 11) return uiSlot - 1;
  return uiSlot >= 13 && uiSlot <= 16 ? std::optional(uiSlot - 2) : std::nullopt;
}

// ---- What skills and items are good for.

bool QelGenieOptions::IsRecoverySkill(const QelSkillRow& skill) {
  return IsVitalSkill(skill) && !IsHostileSkill(skill);
}

bool QelGenieOptions::IsSupportBuff(const QelSkillRow& skill) {
  // A self buff counts even when it is hostile; only the two table types ask about that.
  return skill.IsSelfBuffSkill() || ((skill.IsTableType(4) || skill.IsTableType(5)) && !IsHostileSkill(skill));
}

bool QelGenieOptions::IsAttackSkill(const QelSkillRow& skill) {
  // This goes first, as a healing skill of table type 1 would otherwise pass for an attack. Table
  // type 3 needs either a hostile skill or damage above 0.
  if (IsSupportBuff(skill) || IsRecoverySkill(skill)) return false;
  if (skill.IsTableType(1) || skill.IsTableType(2)) return true;
  return IsHostileSkill(skill) || (skill.IsTableType(3) && skill.iStartDamage > 0);
}

bool QelGenieOptions::IsScrollSkill(const QelSkillRow& skill) {
  return IsItemSkill(skill) && !IsAttackSkill(skill) && !IsVitalSkill(skill);
}

int QelGenieOptions::PotionKind(uint32_t itemId) {
  using namespace QelConsumables;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (itemId == 0 || !item.Ok()) return None;
  // The surest evidence comes first: the item's own data, then its name, then the skill it casts.
  if (const auto kind = InferConsumableVitalKind(item); kind != None) return kind;
  const std::string name = item.DisplayName();
  // Mana words go before health words, so a name with both "HP" and "MP" is Mp. The results are
  // qualified because a bare Hp or Mp would be this class's Vital, not the kind from
  // QelConsumables.
  if (ContainsAny(name, {"MP", "Mana", "soul", "ruh iksir"})) return QelConsumables::Mp;
  if (ContainsAny(name, {"HP", "Health", "Healing", "bless", "can iksir", "kırmızı", "kirmizi"}))
    return QelConsumables::Hp;
  const QelSkillRow* skill = QelSkillDatabase::Find(ResolveConsumableSkillId(item));
  if (skill && skill->IsMpVitalSkill()) return QelConsumables::Mp;
  if (skill && skill->IsHpVitalSkill()) return QelConsumables::Hp;
  // With no other sign, a plain "Red Potion" is taken for health.
  return ContainsAny(name, {"Potion", "iksir"}) ? QelConsumables::Hp : None;
}

bool QelGenieOptions::IsHpPotion(uint32_t itemId) { return PotionKind(itemId) == QelConsumables::Hp; }
bool QelGenieOptions::IsMpPotion(uint32_t itemId) { return PotionKind(itemId) == QelConsumables::Mp; }

bool QelGenieOptions::IsPetPotion(uint32_t itemId) {
  constexpr uint8_t kPetFood = 97;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  const std::string name = item.DisplayName();
  // Ok() stands before the use of Basic, which is then read only for an item that was found.
  return item.Ok() && ContainsAny(name, {"pet", "familiar"}) &&
         (item.Basic->ByClass == kPetFood || ContainsAny(name, {"potion", "iksir"}));
}

bool QelGenieOptions::IsPotionItem(uint32_t itemId) {
  return PotionKind(itemId) != QelConsumables::None || IsPetPotion(itemId);
}

int QelGenieOptions::VitalWireIndex(uint32_t itemId) {
  // Pet goes first, because PotionKind may also know the item by its name: a "Familiar HP Potion"
  // has to give Pet, not Hp.
  if (IsPetPotion(itemId)) return Pet;
  switch (PotionKind(itemId)) {
    case QelConsumables::Hp: return Hp;
    case QelConsumables::Mp: return Mp;
  }
  return -1;
}

bool QelGenieOptions::IsScrollItem(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // Potions are ruled out before the name is looked at, so one with "scroll" in its name stays a
  // potion.
  if (!item.Ok() || IsPotionItem(itemId)) return false;
  const QelSkillRow* skill = QelSkillDatabase::Find(QelConsumables::ResolveConsumableSkillId(item));
  return ContainsAny(item.DisplayName(), {"scroll", "parşömen", "parsomen"}) || (skill && IsScrollSkill(*skill));
}
