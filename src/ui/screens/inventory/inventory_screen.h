// QelInventoryScreen: the own character's equipment, bag, costumes and magic bags, and what a finger does with them.
//
//   if (auto* inventory = QelInventoryScreen::Instance()) inventory->Show();
//
// It works in whichever of its roots is active: the window that Show opens, the exported equipment panel, or a
// nation's page. It decides what a gesture means; the item service makes every change.
#pragma once
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "items/service/item_service.h"
#include "kit/singleton.h"
#include "ui/core/kit/drag_ghost.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/core/kit/window_frame.h"

class InventorySlots;
class InventorySlotView;
struct QelPlayerState;

class QelInventoryScreen : public Component, public Singleton<QelInventoryScreen> {
 public:
  QelInventoryScreen();
  ~QelInventoryScreen() override;

  void Bind(const QelUifBuilder::BuildResult& hud);
  void AdoptFlatRoots(Node& canvas);
  static void HideDestroyDialog(Node& root);

  void Show();
  void Hide();
  bool IsVisible() const;
  bool ComeBack() const { return WindowFrame::ComeBack(ActiveRoot()); }
  void Refresh(const QelPlayerState& state);  // the root of the interface calls it on every change of the player
  void TogglePremium();
  void HidePremium();

  // From its cells.
  void OnSlotPress(const InventorySlotView&);
  void OnSlotClick(const InventorySlotView&, const PointerEvent&);
  void OnDrag(InventorySlotView&, const PointerEvent&);
  void OnEndDrag(const PointerEvent&);

  void Update();
  void LateUpdate();

 private:
  // Texts and images of the roots, which are looked up when the cells are.
  struct Labels {
    std::vector<Ref<Text>> gold;
    std::vector<Ref<Text>> weight;
    Ref<TexImage> portrait;
    std::vector<std::pair<Ref<Node>, int>> blocks;  // each with the first slot of the magic bag that it covers
  };
  struct Drag {
    Ref<InventorySlotView> source;
    uint32_t itemId = 0;
    int pointer = 0;
  };
  struct ItemTap {  // in the bag
    int bagIndex = -1;
    uint32_t itemId = 0;
    double at = 0;
  };
  struct PendingDestroy {
    int bagIndex = 0;
    uint32_t itemId = 0;
    uint64_t serial = 0;
  };

  // ---- The roots (inventory_screen.cpp)
  Node& MountPoint() const { return _canvas ? *_canvas : node(); }
  Node* ActiveRoot() const;
  UiRect* TooltipDock() const;
  void WirePage(Node& page);
  void WireExport();
  void WireDesktop();
  void WirePremium();
  void WirePremiumTabs();
  void AddVipButton();
  void HideRoots();
  void ToggleCostumes();
  void EnsureSlots();
  void FindLabels(Node& root);
  void Repaint();
  void Rebind();

  // ---- Gestures (inventory_screen_input.cpp)
  bool HandOver(const InventorySlotView&);
  bool UseOnSecondTap(const InventorySlotView&, double at);
  void ShowSlotTooltip(const InventorySlotView&);
  void StartDrag(InventorySlotView&, int pointer);
  void Drop(SlotRef from, const QelItemData&, Vec2 point);
  void CancelDrag();
  bool IsOverTrash(Vec2 point) const;
  void PromptDestroyFromBag(int bagIndex);
  void ConfirmDestroy();
  void CancelDestroy();

  LayoutScreen _pages;
  Ref<Node> _hudRoot;
  Ref<Node> _canvas;
  Ref<Node> _export;
  Ref<Node> _desktop;
  Ref<Node> _premium;

  std::unique_ptr<InventorySlots> _slots;
  Ref<Node> _boundRoot;  // the one that the cells and the labels belong to
  Labels _labels;

  int _selectedBag = -1;
  ItemTap _lastTap;
  Drag _drag;
  DragGhost _dragGhost;
  std::optional<PendingDestroy> _pendingDestroy;
  std::optional<SlotRef> _tipSlot;
  bool _pressedTipSlot = false;  // the press was on the cell whose tooltip was open, and has closed that
};
