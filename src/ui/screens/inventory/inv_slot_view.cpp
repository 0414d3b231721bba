/*
 * Draws an item into any UI element by addressing the element's children by name. Paint sets the
 * icon, then the wear tint, then the two corner labels; labels and tints that are absent are
 * created on first need and reused afterwards, so repainting does not pile up children. Tints are
 * untextured images kept directly above the icon, with the labels raised over them again.
 */
#include "ui/screens/inventory/inv_slot_view.h"

#include "engine/platform/input.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "model/items/item_database.h"
#include "ui/core/item_cover.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_slot_icon.h"

namespace {

constexpr Color kBacking{0.12f, 0.09f, 0.08f};
constexpr Color kSpentTint{0.85f, 0.05f, 0.05f, 0.45f};
constexpr Color kLockTint{0.08f, 0.08f, 0.09f, 0.5f};

// Makes the tint a sibling of the icon with the same placement, one index above it. Without a
// separate icon child it stays stretched over the whole area.
void LayOverIcon(Node& area, Node& tint) {
  const auto icon = area.Find("Icon");
  Node* parent = icon && icon != &area ? icon->Parent() : &area;
  if (tint.Parent() != parent) tint.SetParent(parent);
  tint.rect->Stretch();
  tint.SetIndex(-1);
  if (!icon || icon == &area) return;
  if (icon->rect) Place::Of(*icon->rect).Put(*tint.rect);
  // The icon's index is read only now because moving the tint can shift it: with the tint at 0 and
  // the icon at 1, the icon drops to 0 and the tint belongs at 1.
  tint.SetIndex(icon->Index() + 1);
}

void ShowTint(Node& area, std::string_view name, Color color, bool show) {
  const auto found = area.Find(name);
  // A tint that was never made is not created just to be hidden.
  if (!found && !show) return;
  auto& tint = (found ? *found : Node::Create(name, &area)).Need<TexImage>();
  tint.hit = false;
  tint.SetEnabled(show);
  if (!show) return;
  tint.texture = nullptr;
  tint.color = color;
  LayOverIcon(area, tint.node());
  QelItemCover::RaiseLabels(area);
}

Node& MakeLabel(Node& slot, std::string_view name, Align align) {
  // Any alignment other than UpperRight puts the label in the lower right corner.
  const bool upper = align == Align::UpperRight;
  auto& text = Node::Create(name, &slot).Add<Text>();
  Pinned({1, upper ? 1 : 0}, {-1, upper ? -1 : 1}, 36, 16).Put(*text.node().rect);
  text.hit = text.wrap = text.cut = false;
  text.node().Add<Outline>().color = kBlack.WithAlpha(0.9f);
  return text.node();
}

Text* CountLabel(Node& slot) {
  return QelInvSlotView::EnsureLabel(slot, "QelStack", Align::LowerRight, QelInvSlotView::kCountColor);
}

Text* PlusLabel(Node& slot) {
  return QelInvSlotView::EnsureLabel(slot, "QelPlus", Align::UpperRight, QelInvSlotView::kPlusColor);
}

}  // namespace

Node& QelInvSlotView::Create(const Panel& parent, Vec2 at, float size, std::shared_ptr<Texture> frame) {
  const Panel slot = parent.AddBox("Slot", At(at.x, at.y, size, size), {.color = kBacking});
  if (frame) slot.AddImage("Art", Stretched(), std::move(frame));
  // A slot of 48 gets an inset of 3.84 on each side, which leaves 40.32 for the icon.
  const float inset = kIconInset * size;
  slot.AddImage("Icon", Stretched(inset, inset, inset, inset));
  CountLabel(slot.node());
  PlusLabel(slot.node());
  return slot.node();
}

// The style is applied on every call, so a label that came with a layout ends up looking like one
// made here.
Text* QelInvSlotView::EnsureLabel(Node& slot, std::string_view name, Align align, Color color) {
  const auto found = QelSafeArea::Find(slot, name);
  const auto text = (found ? *found : MakeLabel(slot, name, align)).Get<Text>();
  if (!text) return nullptr;
  text->size = 13;
  text->style = FontStyle::Bold;
  text->align = align;
  text->color = color;
  return text.get();
}

void QelInvSlotView::Paint(Node& slot, const QelItemData& item, float alpha) {
  QelUiSlotIcon::Set(slot, item.ItemId);
  QelUiSlotIcon::EnsureIcon(slot).color = kWhite.WithAlpha(alpha);
  ApplySpent(slot, item);
  WriteStackLabels(CountLabel(slot), PlusLabel(slot), item);
}

// Zero durability alone proves nothing, since items that do not wear may carry it too. The
// database entry decides: a maximum of 1 or less, a stackable item or an unknown id is not spent,
// while 0 of 5000 on a single item is.
bool QelInvSlotView::IsDurabilitySpent(const QelItemData& item) {
  if (item.IsEmpty() || item.Durability > 0) return false;
  const QelItemResolved resolved = QelItemDatabase::Resolve(item.ItemId);
  return resolved.Ok() && resolved.MaxDurability() > 1 && !resolved.IsStackable();
}

void QelInvSlotView::ApplySpent(Node& area, const QelItemData& item) {
  ShowTint(area, "DurabilitySpent", kSpentTint, IsDurabilitySpent(item));
}

void QelInvSlotView::ApplyMadLock(Node& area, bool show) { ShowTint(area, "MadLock", kLockTint, show); }

void QelInvSlotView::ShowTip(const QelItemData& item, UiRect* dock) {
  if (item.IsEmpty()) return;
  auto& tooltip = QelItemTooltipUi::Ensure(dock ? &dock->node() : hudCanvas.get());
  // Checked before the dock is changed, so that a pinned tooltip also keeps its place.
  if (tooltip.IsPinned()) return;
  if (dock) tooltip.SetDockAnchor(*dock);
  const auto touches = Input::Touches();
  tooltip.Show(TooltipItem::Of(item), touches.empty() ? Input::MousePos() : touches.front().pos, true);
}
