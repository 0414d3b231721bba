// QelItemService: what the player does with items, and what the server makes of it.
//
//   if (!QelItemService::TryEquipFromBag(bagIndex)) return;      // refused here, maybe with a text
//   QelPlayerState::Current().Changed.Set(*this, &QelChaoticExchangeScreen::Repaint);
//
// An item changes its place only when the server has accepted the move. Answers carry no id: each belongs to the
// oldest move that still waits. An operation is true when it has asked the server.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "model/items/item_resolved.h"
#include "net/records/item_data.h"

struct QelItemCountChangeEntry;
struct QelItemGetPacket;
struct QelItemUpgradePacket;
struct QelSkillRow;
namespace engine {
class Texture;
}

enum class QelItemMoveDir : uint8_t {
  InvenToSlot = 1,
  SlotToInven,
  InvenToInven,
  SlotToSlot,
  InvenToZone,
  ZoneToInven,
  InvenToCosp,
  CospToInven,
  InvenToMbag,
  MbagToInven,
  MbagToMbag,
  InvenToPet,
  PetToInven,
};

// One of the own character's slots.
struct SlotRef {
  enum Container : uint8_t { Equipped, Bag, Costume, MagicBag, Pet };
  Container container = Bag;
  int index = 0;

  bool operator==(const SlotRef&) const = default;
  QelItemData* Slot() const;  // none outside the container
  QelItemData* Item() const;  // also none for an empty slot
};

class QelItemService {
 public:
  static constexpr uint32_t PersonalCapeVoucherId = 800550000, UnlimitedArrowItemId = 870006000;
  static constexpr uint32_t HotkeySkillIdMin = 100000, HotkeySkillIdMax = 999999;

  // ---- Moves to a place that the service chooses
  static bool TryEquipFromBag(int bagIndex);
  static bool TryEquipCospFromBag(int bagIndex);
  static bool TryUnequipToBag(int equipSlot);
  static bool TryUnequipCospToBag(int cospIndex);
  static bool TryUnequipMbagToBag(int mbagIndex);
  static bool TryUnequipPetToBag();

  // ---- Moves to a given place. What lies there goes the other way.
  static bool TryMoveBag(int src, int dst);
  static bool TryMoveBagToEquip(int bagIndex, int equipSlot);
  static bool TryMoveEquipToBag(int equipSlot, int bagIndex);
  static bool TryMoveEquipToEquip(int srcSlot, int dstSlot);
  static bool TryMoveBagToCosp(int bagIndex, int cospIndex);
  static bool TryMoveCospToBag(int cospIndex, int bagIndex);
  static bool TryMoveBagToMbag(int bagIndex, int mbagIndex);
  static bool TryMoveMbagToBag(int mbagIndex, int bagIndex);
  static bool TryMoveMbagToMbag(int src, int dst);
  static bool TryMoveBagToPet(int bagIndex);
  static bool TryMovePetToBag(int bagIndex);

  static bool TryDestroyBag(int bagIndex);  // gone at once, whatever the server answers
  static void RequestArrange();
  static bool MoveBusy();              // places change: a request that names one would mean another item
  static bool IsDestroying();          // the server hasn't answered yet
  static bool BlocksMadClassChange();  // the class-pick event locks all gear; tells the player
  static void ResetPendingMoves();     // their answers won't come any more

  // The player has moved or destroyed what lay in this slot of the bag.
  static inline Event<int> OnBagSlotCleared;

  // ---- Using. A consumable leaves the bag when its skill is sent, and comes back when the server rejects or ignores
  // that. What the server says of its slot meanwhile settles the matter.
  static bool TryUseBag(int bagIndex);
  static bool TryUseConsumable(const QelItemResolved&, int bagIndex);
  static void ConsumeUsedItem(const QelSkillRow&);
  static void AcceptUsedItem(uint32_t skillId);
  static void RestoreUsedItem(uint32_t skillId);
  static int FindConsumableBag(const QelSkillRow&, int hint = -1);
  static bool BagMatches(const QelItemData&, const QelSkillRow&);

  // ---- The server's messages
  static void HandleMoveResult(uint8_t result);
  static void HandleArranged(bool done);
  static void HandleDestroyed(uint8_t result);
  static void ApplyCountChange(const QelItemCountChangeEntry&);
  static void ApplyDurability(uint8_t slot, int32_t durability);
  static void ApplyRepairedDurability(uint8_t pos, uint8_t slot, uint32_t itemId);  // pos: 1 worn, 2 in the bag
  static void ApplyLootGet(const QelItemGetPacket&);
  static void ApplyUpgradeResult(const QelItemUpgradePacket&);

  // ---- Questions. A place is -1 when there is none.
  static int FindEmptyBagSlot(int skip = -1);
  static bool HasMagicBagFor(int mbagIndex);
  static bool IsCospreItem(const QelItemResolved&);
  static bool IsMagicBagItem(const QelItemResolved&);
  static constexpr bool IsHotkeySkillId(uint32_t id) { return id >= HotkeySkillIdMin && id <= HotkeySkillIdMax; }
  static uint32_t ResolveHotkeySkillId(const QelItemResolved&);
  static bool IsUnlimitedArrow(uint32_t itemId);
  static bool HoldsUnlimitedArrow(std::span<const QelItemData> slots);
  static bool HasUnlimitedArrow();
  static bool IsGenieSpiritItem(uint32_t itemId, std::string_view displayName);
  static int TryFindGenieSpirit();  // its place in the bag
  static bool IsPersonalCapeVoucher(uint32_t itemId, std::string_view name);

  static std::shared_ptr<engine::Texture> Icon(uint32_t itemId);
  static void PlayInvSound(uint32_t itemId);
  static void RefreshAppearance();  // dresses the own character in what it wears
};
