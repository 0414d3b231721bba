/*
 * Turns pointer events on the slots of a shop into purchases and sales, which the derived window
 * carries out in BeginBuy and BeginSell. AddPointer ties an element to a slot, and its events come
 * back here with that slot. A tap and a short drag both end in Choose, while a longer drag is
 * judged by the kinds of slot where it began and ended. The current page decides which item a ware
 * slot stands for, and a running drag suppresses hover tips and most taps.
 */
#include "ui/screens/shop/shop_window.h"

#include "engine/base/clock.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "model/chat/msg_bus.h"
#include "model/items/bag_ops.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "model/trade/exchange_state.h"
#include "model/trade/shop_catalog.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/trade/bag_pick.h"

namespace {

constexpr double kDeafAfterDrag = 0.15;  // seconds
constexpr float kTremble = 18;           // pixels
constexpr float kGhostSize = 52;
constexpr int kGhostOrder = 5000;
constexpr Color kGhostTint = kWhite.WithAlpha(0.92f);
constexpr Color kGhostWithoutIcon{1, 0.82f, 0.35f, 0.9f};

}  // namespace

// Sits on each wired element and forwards its events together with the slot it stands for.
// SlotUnder also reads it to tell which slot lies under a point.
class ShopSlotPointer : public PointerComponent {
 public:
  Ref<ShopWindow> owner;
  ShopSlot slot;

  void OnPointerEnter(PointerEvent& event) {
    if (owner) owner->OnHover(slot, event);
  }
  void OnPointerExit(PointerEvent&) {
    if (owner) owner->OnLeave(slot);
  }
  void OnPointerClick(PointerEvent& event) {
    if (owner) owner->OnTap(slot, event);
  }
  void OnInitializePotentialDrag(PointerEvent& event) {
    if (owner) owner->OnPrepareDrag(slot, event);
  }
  void OnBeginDrag(PointerEvent& event) {
    if (owner) owner->OnBeginDrag(slot, event);
  }
  void OnDrag(PointerEvent& event) {
    if (owner) owner->OnMoveDrag(event);
  }
  void OnEndDrag(PointerEvent& event) {
    if (owner) owner->OnEndDrag(event);
  }
};

bool ShopWindow::IsVisible() const { return Root() && Root()->ActiveSelf(); }

bool ShopWindow::IsSeen() const { return WindowFrame::IsSeen(Root()); }

bool ShopWindow::ContainsScreenPoint(Vec2 point) const { return IsSeen() && Root()->rect->Contains(point); }

void ShopWindow::AddPointer(Node& element, ShopSlot slot) {
  if (auto graphic = element.Get<Graphic>()) graphic->hit = true;
  // The slot handles its own clicks, so a button on the same element would answer them a second
  // time.
  if (auto button = element.Get<Button>()) Destroy(*button);
  auto& pointer = element.Need<ShopSlotPointer>();
  pointer.owner = *this;
  pointer.slot = slot;
}

// ---- Wares and the bag

void ShopWindow::OpenCatalog() {
  QelItemDatabase::EnsureLoaded();
  _page = 0;
}

// An empty catalog still counts as one page, which keeps the range in TurnPage valid (0 to 0).
int ShopWindow::PageCount() { return std::max(int(QelShopCatalog::GetPages().size()), 1); }

void ShopWindow::TurnPage(int by) { _page = std::clamp(_page + by, 0, PageCount() - 1); }

uint32_t ShopWindow::WareAt(int index) const {
  const auto& pages = QelShopCatalog::GetPages();
  // An empty catalog gives 0, which means no ware. The index itself isn't checked, so callers stay
  // below ShopSlots.
  return _page < std::ssize(pages) ? pages[_page][index] : 0;
}

uint32_t ShopWindow::ItemIn(ShopSlot slot) const {
  if (slot.kind == ShopSlot::Ware) return WareAt(slot.index);
  // The background holds no item, so it can be neither tapped nor dragged and serves only as a
  // place to drop.
  return slot.kind == ShopSlot::Bag ? BagPick::Of(slot.index).itemId : 0;
}

std::optional<int> ShopWindow::ChooseBagSlot(uint32_t itemId, bool stackable, int preferred) {
  // A preference of -1 turns into the largest size_t, which is no slot of the bag.
  return BagOps::FirstSlotFor(QelExchangeState::Current().BagWithOffers(), itemId, stackable, size_t(preferred));
}

bool ShopWindow::MerchantTakes(uint32_t itemId) {
  const bool takes = QelItemCraftTables::CanOfferToBuyMerchant(itemId);
  if (!takes) QelMsgBus::System("The merchant does not buy this item.");
  return takes;
}

// ---- Looking and tapping

QelItemTooltipUi& ShopWindow::DockedTooltip() const {
  // Root is used without a check, so callers make sure that the window is visible first.
  auto& tooltip = QelItemTooltipUi::Ensure(Root()->Parent());
  tooltip.SetDockAnchor(*Root()->rect);
  return tooltip;
}

void ShopWindow::HideTooltip() { QelItemTooltipUi::HideAny(); }

void ShopWindow::OnHover(ShopSlot slot, const PointerEvent& event) {
  if (!_habits.tipOnHover || slot.kind != ShopSlot::Ware || _drag || !IsVisible() || !ItemIn(slot)) return;
  auto& tooltip = DockedTooltip();
  // A pinned tooltip was opened by a choice and stays, whatever the pointer passes over.
  if (!tooltip.IsPinned()) tooltip.ShowLines(QelItemTooltipBuilder::BuildShop(ItemIn(slot)), event.pos, true);
}

void ShopWindow::OnLeave(ShopSlot slot) {
  const auto* tooltip = QelItemTooltipUi::Instance();
  if (_habits.tipOnHover && slot.kind == ShopSlot::Ware && tooltip && !tooltip->IsPinned()) HideTooltip();
}

void ShopWindow::OnTap(ShopSlot slot, const PointerEvent& event) {
  // Releasing a drag can also count as a click, which the short deaf time swallows. Bag slots are
  // exempt while they are being marked, or quick taps on one after another would get lost.
  const bool deaf = _drag || Clock::Real() < _ignoreSlotClickUntil;
  if (event.button != PointerButton::Left || (deaf && !(slot.kind == ShopSlot::Bag && MarksBagSlots()))) return;
  Choose(slot, event.pos);
}

void ShopWindow::IgnoreTapsFor(double seconds) { _ignoreSlotClickUntil = Clock::Real() + seconds; }

void ShopWindow::Choose(ShopSlot slot, Vec2 point) {
  const uint32_t itemId = ItemIn(slot);
  if (!itemId || !IsVisible()) return;
  if (slot.kind == ShopSlot::Bag) return BeginSell(slot.index);
  // A ware is only shown here, and the purchase starts from the tooltip. That may happen after the
  // window has closed or gone, so both are checked again.
  DockedTooltip().ShowShop(itemId, point, [self = Ref(*this), ware = Ware{itemId, slot.index}] {
    if (self && self->IsVisible()) self->BeginBuy(ware, -1);
  });
}

// ---- Dragging

void ShopWindow::OnPrepareDrag(ShopSlot slot, PointerEvent& event) const {
  // Declining at the press keeps empty slots, and those the window won't let go of, from starting
  // a drag at all.
  if (event.button != PointerButton::Left || !ItemIn(slot) || !MayDrag(slot)) return event.Decline();
  if (_habits.dragsAtOnce) event.NoThreshold();
}

void ShopWindow::OnBeginDrag(ShopSlot slot, const PointerEvent& event) {
  if (_drag || !IsVisible() || !ItemIn(slot) || !MayDrag(slot)) return;
  // The item is remembered with the slot, because the page may turn or the bag may change before
  // the drop.
  _drag = Drag{.from = slot, .itemId = ItemIn(slot), .pointer = event.id};
  HideTooltip();
  const auto icon = QelUiIcons::OfItem(_drag->itemId);
  _ghost.Show(*Root(), icon, kGhostSize, kGhostOrder, icon ? kGhostTint : kGhostWithoutIcon);
  _ghost.MoveTo(event.pos);
}

void ShopWindow::OnMoveDrag(const PointerEvent& event) {
  // Only the pointer that began the drag moves it, so a second finger has no effect.
  if (_drag && _drag->pointer == event.id) _ghost.MoveTo(event.pos);
}

std::optional<ShopSlot> ShopWindow::SlotUnder(Vec2 point) const {
  for (const auto& hit : ui::HitAll(point)) {
    // Climbs from the element that was hit to the nearest one with a pointer of this window, so a
    // hit on an icon counts for its slot. Unless drops go through, only the topmost hit is
    // considered.
    for (Node* node = hit.get(); node; node = node->Parent())
      if (auto pointer = node->Get<ShopSlotPointer>(); pointer && pointer->owner.get() == this) return pointer->slot;
    if (!_habits.dropsThrough) break;
  }
  return std::nullopt;
}

void ShopWindow::OnEndDrag(const PointerEvent& event) {
  if (!_drag || _drag->pointer != event.id) return;
  // Copied because CancelDrag clears _drag. Cancelling comes before the search and the trade, so
  // the ghost is gone and no drag is running when they start.
  const Drag drag = *_drag;
  CancelDrag();
  const auto target = event.cancelled ? std::nullopt : SlotUnder(event.pos);
  if (!target) return;
  // Without a threshold, a finger that trembles would never tap.
  const bool trembled = _habits.dragsAtOnce && glm::distance(event.pos, event.pressPos) < kTremble;
  // Released 10 pixels from the press on the same slot, it was a tap; at 25 pixels it was a drag
  // that led nowhere. Choose is called directly, since OnTap is deaf right after CancelDrag.
  if (trembled && target == drag.from) return Choose(drag.from, event.pos);
  // Moving within the wares or within the bag means nothing. A ware is bought when dropped on the
  // bag or the background, and a bag item is sold when dropped on the wares or the background,
  // provided it still lies in its slot.
  if (target->kind == drag.from.kind) return;
  if (drag.from.kind == ShopSlot::Ware)
    BeginBuy({drag.itemId, drag.from.index}, target->kind == ShopSlot::Bag ? target->index : -1);
  else if (ItemIn(drag.from) == drag.itemId)
    BeginSell(drag.from.index);
}

void ShopWindow::CancelDrag() {
  // The deaf time starts only if a drag was really under way, so this can be called at any time.
  if (std::exchange(_drag, std::nullopt)) IgnoreTapsFor(kDeafAfterDrag);
  _ghost.Hide();
}
