// How a character shows itself: stance, title, helmet and personal cape.
#include "data/rows/cape_rows.h"
#include "data/tovriks_cape_table.h"
#include "model/units/person_text.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

// Takes what a player changes about its looks, keeps it in the Hero and tells the whole zone.
// Stance and title share one message, told apart by its type; a type that is neither is not kept
// but still passed on as it came. The cape is the only change that costs something, so OnCape can
// refuse it, and the hero's cape fields change only after payment.
void OnState(World& world, Hero& hero, QelByteBuffer& in) {
  const auto type = in.Get<uint8_t>();
  const auto value = in.Get<uint32_t>();
  constexpr uint8_t kTitleChange = 14;
  if (type == Hero::kStanceChange) hero.sits = value == Hero::Sits;
  if (type == kTitleChange) wire::Fit(hero.CoverTitle, value);
  world.TellZone(hero.zone, QelPacket(Opcode::StateChange, hero.SocketId, type, value));
}

void OnHelmet(World& world, Hero& hero, QelByteBuffer& in) {
  // The message holds two flags, helmet first and costume second; as a tuple they can be assigned
  // in one go.
  std::tie(hero.hideHelmet, hero.hideCostume) = std::tuple_cat(in.Get<std::array<bool, 2>>());
  world.TellZone(hero.zone, QelPacket(Opcode::Helmet, hero.hideHelmet, hero.hideCostume, hero.SocketId));
}

// ---- Capes. The first costs what its row asks, and another costs the row's change items on top.

constexpr uint8_t kChange = 1, kState = 3, kWorn = 0, kPersonal = 1;

enum Result : uint8_t { Bought = 1, Rejected = 4, NoVoucher = 9, ItemMissing = 13 };

void OnCape(World& world, Hero& hero, QelByteBuffer& in) {
  const auto type = in.Get<uint8_t>();
  const auto id = in.Get<int16_t>();
  const auto colour = in.Get<uint32_t>();
  const auto answer = [&](auto... fields) { world.Tell(hero, QelPacket(Opcode::Cape, kChange, type, fields...)); };
  const auto* cape = QelTovriksCapeTable::TryGet(id, true);
  if (type != kPersonal || !cape) return answer(Rejected);

  const TABLE_CLOAK& row = *cape->Table;
  const bool wearsOne = hero.CapeType == kPersonal;
  // The same cape in another colour passes this test and is paid for as a change.
  if (wearsOne && hero.CapeId == id && hero.CapeColor == colour) {
    TellNotice(world, hero, "You wear this cape already.");
    return answer(Rejected);
  }
  // Only counted here and taken last, so that a player without the change items keeps its
  // vouchers.
  if (CountInBag(hero, row.iReqItemID) < row.iReqItemCount) return answer(NoVoucher);
  if (wearsOne && !TakeFromBag(world, hero, row.iReqCapeChangeItemID, row.iReqCapeChangeItemCount))
    return answer(ItemMissing, row.iReqCapeChangeItemID, row.iReqCapeChangeItemCount);
  TakeFromBag(world, hero, row.iReqItemID, row.iReqItemCount);

  // These come before the message to the zone, which reads them from the hero.
  hero.CapeType = kPersonal;
  hero.CapeId = id;
  hero.CapeColor = colour;
  answer(Bought);
  world.TellZone(hero.zone, QelPacket(Opcode::Cape, kState, kWorn, hero.SocketId, hero.CapeType, hero.CapeSymbolType,
                                      hero.CapeId, hero.CapeColor, hero.CapeAnim, hero.UserMarkVersion));
}

std::string Person(Server& server, Words) { return PersonText(server.Subject()); }

const FeatureRegistration kLooks({
    .routes =
        {
            {Opcode::StateChange, OnState},
            {Opcode::Helmet, OnHelmet},
            {Opcode::Cape, kChange, OnCape},
        },
    .commands = {{"person", "", "who it is, what it looks like and how it feels", Person}},
});

}  // namespace
