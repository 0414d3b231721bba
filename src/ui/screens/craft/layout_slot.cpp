/*
 * Lets an area of a window show an item, using the picture the layout already has and making what
 * it lacks. Paint() sets the icon and the upgrade label, and PaintStack() writes the stack's
 * labels after it. A slot made without an area has no icon, and Paint() returns at once.
 */
#include "ui/screens/craft/layout_slot.h"

#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/items/stack_rules.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/inventory/inv_slot_view.h"

namespace {

constexpr float kIconInset = 2;
constexpr float kPlacedAlpha = 0.35f;

TexImage& AddIcon(Node& area) {
  auto& icon = Node::Create("Icon", &area).Add<TexImage>();
  icon.node().rect->Stretch(kIconInset, kIconInset, kIconInset, kIconInset);
  icon.hit = false;
  return icon;
}

}  // namespace

LayoutSlot::LayoutSlot(Ref<Node> area, Ref<Text> count, float emptyAlpha)
    : _area(area), _count(count), _emptyAlpha(emptyAlpha) {
  using namespace QelInvSlotView;
  if (!area) return;
  // Touches need a Graphic to land on, so a bare area gets an invisible one.
  if (!area->Get<Graphic>()) area->Add<Image>().color = kClear;
  area->Get<Graphic>()->hit = true;
  _icon = area->Below<TexImage>();
  if (!_icon) _icon = AddIcon(*area);
  // Hides an icon that has no texture until the first Paint().
  if (!_icon->texture) _icon->color = kClear;
  if (!_count) _count = EnsureLabel(*area, "QelStack", Align::LowerRight, kCountColor);
  _plus = EnsureLabel(*area, "QelPlus", Align::UpperRight, kPlusColor);
}

void LayoutSlot::Paint(uint32_t itemId, float alpha) const {
  if (!_icon) return;
  QelUiIcons::Put(*_icon, itemId ? QelUiIcons::OfItem(itemId) : nullptr);
  _icon->SetEnabled(true);  // it may be the area's own picture, which takes the touches
  // An empty slot falls back to its own alpha: at 0.08 a faint square remains, at the default 0
  // nothing.
  _icon->color = kWhite.WithAlpha(_icon->texture ? alpha : _emptyAlpha);
  WriteSlotLabel(_plus.get(), StackRules::ResolvePlusLabel(itemId));
}

void LayoutSlot::PaintStack(const QelItemData& item, bool placed) const {
  // What is placed in the window stays visible in the bag, but faded.
  Paint(item.ItemId, placed ? kPlacedAlpha : 1);
  WriteStackLabels(_count.get(), _plus.get(), item);
}

void LayoutSlot::WriteCount(int count) const { WriteSlotLabel(_count.get(), StackSize(count)); }

void WireButton(Ref<Node> element, Component& owner, std::function<void()> action) {
  if (element) OnClick(*element, owner, std::move(action), Tap::Make);
}

void HideItemTip() {
  if (auto* tooltip = QelItemTooltipUi::Instance(); tooltip && !tooltip->IsPinned()) tooltip->Hide();
}
