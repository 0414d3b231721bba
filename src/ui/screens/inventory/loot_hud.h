// QelLootHud: what lies in an opened chest. A tap asks for an item, and its slot empties when the server agrees.
//
//   if (auto* loot = QelLootHud::Instance()) loot->ShowBundle(bundle);
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/loot_records.h"

class QelLootHud : public Component, public Singleton<QelLootHud> {
 public:
  static constexpr std::string_view GroupId = "Group_DroppedItem";
  static constexpr size_t SlotCount = 8;

  void Bind(Node& canvas);
  void ShowBundle(const QelBundleOpenPacket& bundle);
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }

  void OnSlot(size_t index);
  void CollectAll();
  void OnItemGet(const QelItemGetPacket& taken);

 private:
  struct Slot {
    Ref<TexImage> icon;
    Ref<Text> count;
  };

  void TrimToTwoByFour();
  void WireSlot(size_t index);
  void EnsureCloseButton();
  void PaintSlot(size_t index);
  void RefreshAfterGet(uint16_t slotId);

  Ref<Node> _root;
  std::array<Slot, SlotCount> _slots;
  std::vector<QelBundleItem> _items;
  uint32_t _bundleId = 0;
};
