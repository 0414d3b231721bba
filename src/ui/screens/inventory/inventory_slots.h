// The inventory's cells. Each of its roots has another maker and other names for them; InventorySlots finds them and
// makes each an InventorySlotView.
//
//   _slots.BindDesktop(*_desktop, {.canvas = hudCanvas, .costumePanel = costumes.Root()});
//   _slots.Each([](InventorySlotView& view) { view.Paint(false); });
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "items/service/item_service.h"
#include "kit/engine.h"

class QelInventoryScreen;

// One cell. It shows its slot of the own character, and tells the inventory what is done to it.
class InventorySlotView : public PointerComponent {
 public:
  SlotRef slot;
  Ref<TexImage> Icon;
  Ref<Text> Count;
  Ref<Text> Plus;
  QelItemData Item;  // as it was last painted

  void Paint(bool locked);  // does nothing while all is as it was
  void Invalidate() { _paintedLocked.reset(); }

  void OnPointerDown(PointerEvent&);
  void OnPointerClick(PointerEvent&);
  void OnInitializePotentialDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);

 private:
  std::optional<bool> _paintedLocked;
};

class InventorySlots {
 public:
  // Where costumes and magic bags are looked for. Each may be none.
  struct Surroundings {
    Ref<Node> premium;
    Ref<Node> exported;
    Ref<Node> canvas;
    Ref<Node> hudRoot;
    Ref<Node> costumePanel;
  };

  void BindDesktop(Node& window, const Surroundings&);
  void BindExport(Node& panel, const Surroundings&);
  void BindPage(Node& page, const Surroundings&);  // a nation's layout
  void Clear();

  InventorySlotView* Find(SlotRef) const;
  InventorySlotView* At(Vec2 screen) const;  // of those that are shown

  template <class F>
  void Each(F f) const {
    for (const auto& views : _views)
      for (const auto& view : views)
        if (view) f(*view);
  }

 private:
  void Bind(Node& area, SlotRef);
  void BindNamedEquip(Node& root);
  void BindNumberedBag(Node& host);
  void BindAnonymousBag(Node& host);
  void BindNamedCostumes(Node& root, const Surroundings&);
  void BindPremiumCells(Node& premium);
  void BindPremiumRun(Node& premium, std::string_view host, int firstNumber, SlotRef first, int count);
  void BindCosplayMagic(Node& panel);
  bool HasBound(SlotRef::Container) const;

  std::array<std::vector<Ref<InventorySlotView>>, SlotRef::MagicBag + 1> _views;  // by container, then by index
};
