// ShopWindow: what the two windows of an NPC's shop share: the pages of wares, and what taps and drags between the
// wares and the bag mean. One trade is under way at a time. It outlives the window, so that its answer reaches the bag.
//
//   class QelNpcTradingScreen : public ShopWindow { ... };      // says how a purchase and a sale begin
//   AddPointer(slot, {ShopSlot::Bag, 7});
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/drag_ghost.h"
#include "ui/screens/shop/transaction_screen_apply.h"

class QelItemTooltipUi;

struct ShopSlot {
  enum Kind : uint8_t { Ware, Bag, Background };
  Kind kind = Background;
  int index = 0;
  bool operator==(const ShopSlot&) const = default;
};

class ShopWindow : public Component {
 public:
  static constexpr int ShopSlots = 24;
  static constexpr int BagSlots = 28;
  static constexpr int MaxBuyStack = 9999;

  bool IsVisible() const;
  bool IsSeen() const;  // not when it is behind a later window
  bool ContainsScreenPoint(Vec2 point) const;
  bool AwaitsTrade() const { return _trade.Peek() != nullptr; }

 protected:
  // A ware is known by its item from the moment it is chosen: the page may turn before it is bought.
  struct Ware {
    uint32_t itemId = 0;
    int index = 0;
  };
  struct Habits {
    bool tipOnHover = false;
    bool dragsAtOnce = false;   // without a threshold
    bool dropsThrough = false;  // onto a slot that something else covers
  };
  explicit ShopWindow(Habits habits) : _habits(habits) {}

  virtual Node* Root() const = 0;
  virtual void BeginBuy(Ware ware, int preferredBag) = 0;  // -1: any slot
  virtual void BeginSell(int bag) = 0;
  virtual bool MayDrag(ShopSlot) const { return true; }
  virtual bool MarksBagSlots() const { return false; }  // then a tap there counts also right after a drag

  void AddPointer(Node& element, ShopSlot slot);
  void CancelDrag();
  void IgnoreTapsFor(double seconds);
  static void HideTooltip();

  void OpenCatalog();
  void TurnPage(int by);
  int Page() const { return _page; }
  static int PageCount();  // at least 1
  uint32_t WareAt(int index) const;

  static std::optional<int> ChooseBagSlot(uint32_t itemId, bool stackable, int preferred);
  static bool MerchantTakes(uint32_t itemId);  // tells the player when not

  InFlight<ShopTrade> _trade;

 private:
  friend class ShopSlotPointer;
  struct Drag {
    ShopSlot from;
    uint32_t itemId = 0;
    int pointer = 0;
  };

  uint32_t ItemIn(ShopSlot slot) const;
  QelItemTooltipUi& DockedTooltip() const;
  void OnHover(ShopSlot slot, const PointerEvent& event);
  void OnLeave(ShopSlot slot);
  void OnTap(ShopSlot slot, const PointerEvent& event);
  void Choose(ShopSlot slot, Vec2 point);
  void OnPrepareDrag(ShopSlot slot, PointerEvent& event) const;
  void OnBeginDrag(ShopSlot slot, const PointerEvent& event);
  void OnMoveDrag(const PointerEvent& event);
  void OnEndDrag(const PointerEvent& event);
  std::optional<ShopSlot> SlotUnder(Vec2 point) const;

  Habits _habits;
  int _page = 0;
  std::optional<Drag> _drag;
  DragGhost _ghost;
  double _ignoreSlotClickUntil = 0;
};
