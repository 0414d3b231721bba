// Sorts the items of the costume slots into armour and attachments, and puts them on in their order.
//
//   Dress::ApplyCospreItems(body, avatarId, race, player.Cospre, {.wings = true});
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelItemData;
namespace QelPlayerEquipApplier {
struct Hidden;
}

namespace Dress {

// At most one item for each place; 0 is none.
struct Costume {
  struct Plug {
    uint32_t itemId = 0;
    int slot = 0;  // where it lies
  };
  Plug wing;
  Plug fairy;
  Plug tattoo;
  Plug talisman;
  uint32_t pathos = 0;
  uint32_t emblem = 0;

  uint32_t helmet = 0;
  uint32_t upper = 0;
  uint32_t lower = 0;
  uint32_t hands = 0;
  uint32_t feet = 0;
};

// An item is what its kind says, else what its slot says.
Costume CollectCostume(std::span<const QelItemData> cospre);
void ApplyCospreItems(Node& body, std::string_view avatarId, uint8_t race, std::span<const QelItemData> cospre,
                      QelPlayerEquipApplier::Hidden hidden);
// False when an attachment or its effects have been lost since.
bool CospreStillAttached(Node& body, std::span<const QelItemData> cospre, QelPlayerEquipApplier::Hidden hidden);

}  // namespace Dress
