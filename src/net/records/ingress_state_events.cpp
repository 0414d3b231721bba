/*
 * Keeps the class that the class-pick event lends and the away stall in step with the server's
 * messages. An accepted pick first saves the player's own class and race, then lays the chosen
 * ones over the player state; the message that ends the event puts the saved ones back. ApplySlave
 * sets the stall's state and slots as told, while the Note methods change a slot or the earnings
 * by one deal. The fields are written before the matching event fires, so listeners read the new
 * state.
 */
#include "engine/base/log.h"
#include "model/units/player_state.h"
#include "net/records/ingress_state.h"
#include "net/records/special_block.h"

// ---- The class-pick event

void QelIngressState::ApplyMadClass(QelByteBuffer& body) {
  if (!body.Has(2)) return;
  const auto kind = body.Get<uint8_t>();
  if (kind == 2) {
    const auto result = body.Get<uint8_t>();
    if (result == 1) RememberMadClass();
    return MadClassSelectResult(result);
  }
  if (kind != 1) return;
  const auto action = body.Get<uint8_t>();
  MadClassDead = body.Opt<bool>();
  MadClass.clear();
  if (action == 1 && body.Has(1)) ReadMadClassList(body);
  if (action != 0) return;
  // This comes before the class is put back, so that whoever listens to player.Changed finds the
  // gear unlocked.
  EndMadClass();
  auto& player = QelPlayerState::Current();
  // The exchange uses up the saved class: a second end message finds the flag down and leaves the
  // player's class alone.
  if (std::exchange(MadClassHomeSaved, false)) {
    player.ClassId = MadClassHomeClass;
    player.Race = MadClassHomeRace;
    player.Changed();
  }
  MadClassHomeClass = MadClassHomeRace = 0;
  MadClassCleared();
}

void QelIngressState::ReadMadClassList(QelByteBuffer& body) {
  std::string line;
  const auto count = body.Get<uint8_t>();
  for (int i = 0; i < count && body.Has(4); ++i) {
    QelMadClassChoice choice;
    choice.Id = body.Get<uint32_t>();
    choice.Name = body.Opt<std::string>();
    // Class 2 bytes, race 1 and ten item ids of 4 make 43. A choice cut short is dropped, and
    // those before it are still announced.
    if (!body.Has(43)) break;
    body.Fields(choice.ClassId, choice.Race, choice.Items);
    line += fmt::format(" | {} {} class={} race={}", choice.Id, choice.Name, choice.ClassId, choice.Race);
    MadClass.push_back(std::move(choice));
  }
  LogInfo("[MadClass] count={}{}", MadClass.size(), line);
  MadClassListArrived();
}

void QelIngressState::EndMadClass() {
  MadClassGearLocked = false;
  MadClassPendingId = MadClassSelectedId = 0;
  MadClassSelectedClass = MadClassSelectedRace = 0;
}

void QelIngressState::CaptureMadClassHome() {
  const auto& player = QelPlayerState::Current();
  // Once a pick is accepted, ClassId holds the lent class, so a second pick must not save it as
  // the player's own. Class 0 is nothing to come back to.
  if (MadClassHomeSaved || MadClassGearLocked || player.ClassId == 0) return;
  MadClassHomeSaved = true;
  MadClassHomeClass = player.ClassId;
  MadClassHomeRace = player.Race;
}

void QelIngressState::RememberMadClass() {
  // Must run before ClassId is overwritten below, or the lent class would be saved.
  CaptureMadClassHome();
  MadClassSelectedId = MadClassPendingId;
  const auto choice = std::ranges::find(MadClass, MadClassPendingId, &QelMadClassChoice::Id);
  // A pending id that isn't in the list gives class 0: the gear is locked all the same, but the
  // player's class stays.
  const bool known = choice != MadClass.end();
  MadClassSelectedClass = known ? choice->ClassId : 0;
  MadClassSelectedRace = known ? choice->Race : 0;
  MadClassGearLocked = true;
  if (MadClassSelectedClass == 0) return;
  auto& player = QelPlayerState::Current();
  player.ClassId = MadClassSelectedClass;
  if (MadClassSelectedRace != 0) player.Race = MadClassSelectedRace;
  player.Changed();
}

// ---- The stall that goes on while the player is away

namespace {

// Takes an item's special block off the message; false when it is cut short, or nobody can tell its length.
bool SkipSpecialBlock(QelByteBuffer& body, uint32_t itemId) try {
  // A zero word stands for no block, and then only these four bytes are taken.
  if (body.Get<uint32_t>() == 0) return true;
  std::shared_ptr<const QelItemSpecialInfo> unused;
  QelRecordIo io(body, QelRecordIo::kRead);
  return SpecialBlock(io, itemId, unused);
} catch (const QelBufferUnderrun&) {
  return false;
}

}  // namespace

void QelIngressState::ApplySlave(QelByteBuffer& body) {
  const auto sub = body.Opt<uint8_t>();
  if (sub == 1 && body.Has(4)) {
    SlaveDuration = body.Get<uint32_t>();
    // With duration 0 the stall is off, and the flag behind it isn't read.
    const bool online = SlaveDuration != 0 && body.Opt<bool>();
    // Earnings start from 0 when the stall closes or newly opens; a repeated message for a running
    // stall keeps them.
    if (!online || !SlaveOnline) EndSlaveEarnings();
    if (!online) SlaveSlots.clear();
    SlaveOnline = online;
  } else if (sub == 2 && body.Has(2)) {
    ReadSlaveSlots(body);
  } else if (sub == 3 && body.Has(4)) {
    SlaveDuration = body.Get<uint32_t>();
  } else if (sub == 4 && body.Has(1)) {
    SlaveOnline = body.Get<bool>();
    SlaveSlots.clear();
    if (!SlaveOnline) EndSlaveEarnings();
  } else {
    return;
  }
  SlaveChanged();
}

void QelIngressState::ReadSlaveSlots(QelByteBuffer& body) {
  // A list means that the stall is running. If it wasn't known to be, the earnings belong to an
  // earlier one and go.
  if (!std::exchange(SlaveOnline, true)) EndSlaveEarnings();
  SlaveSlots.clear();
  SlaveMerchantType = body.Get<uint8_t>();
  const auto count = body.Get<uint8_t>();
  // The fields of QelSlaveSlot take 1 + 4 + 4 + 4 + 2 + 1 + 4 = 20 bytes. Slots read before a
  // broken one stay.
  while (SlaveSlots.size() < count && body.Has(20)) {
    const auto slot = body.Get<QelSlaveSlot>();
    if (SlaveMerchantType == 0 && !SkipSpecialBlock(body, slot.ItemId)) return;
    if (!body.Has(19)) return;
    body.Skip(19);  // what else an item record holds
    SlaveSlots.push_back(slot);
  }
  // Behind a slot that can't be read lies no money but the rest of that slot.
  if (SlaveSlots.size() < count || !body.Has(12)) return;
  // A told total can raise the earnings but not lower what payouts have already added: with 500
  // here, 300 leaves 500 and 800 makes it 800.
  SlaveBalance = std::max(SlaveBalance, body.Get<int32_t>());
  SlaveCash = std::max(SlaveCash, body.Get<int32_t>());
  SlaveGold = std::max(SlaveGold, body.Get<int32_t>());
}

void QelIngressState::NoteSlaveSale(uint32_t itemId) {
  const auto slot = std::ranges::find(SlaveSlots, itemId, &QelSlaveSlot::ItemId);
  if (itemId == 0 || slot == SlaveSlots.end()) return;
  if (slot->Count > 1)
    --slot->Count;
  else
    SlaveSlots.erase(slot);
  SlaveChanged();
}

QelIngressState::Brought QelIngressState::NoteBuyingBrought(uint8_t number, int32_t wantedLeft) {
  const auto slot =
      std::ranges::find_if(SlaveSlots, [&](const QelSlaveSlot& s) { return s.Slot == number && s.ItemId != 0; });
  if (slot == SlaveSlots.end()) return {};
  // With 10 wanted and 7 left, 3 were brought. If more is left than the slot held, the negative
  // difference ends as 0 below. 64 bits keep the subtraction from overflowing.
  const int64_t sold = int64_t{slot->Count} - std::max(wantedLeft, 0);
  // A slot whose count was already 0 or less, with nothing left to want, still counts as one piece
  // brought.
  const int64_t atLeast = slot->Count <= 0 && wantedLeft <= 0 ? 1 : 0;
  // Copied out now, for the erase below makes the iterator invalid.
  const Brought brought{slot->ItemId, static_cast<int32_t>(std::max(sold, atLeast))};
  if (wantedLeft > 0)
    slot->Count = wantedLeft;
  else
    SlaveSlots.erase(slot);
  SlaveChanged();
  return brought;
}

void QelIngressState::NoteSlavePayout(uint8_t priceType, int32_t amount) {
  if (amount <= 0 || !SlaveOnline) return;
  int32_t& earned = priceType == 1 ? SlaveBalance : priceType == 2 ? SlaveCash : SlaveGold;
  // The sum is formed in 64 bits, so it can't overflow before it is narrowed.
  earned = wire::Nearest<int32_t>(int64_t{earned} + amount);
  SlaveChanged();
}
