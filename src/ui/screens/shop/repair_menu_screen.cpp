/*
 * Asks the player to agree to a repair and keeps the order until there is an answer. Prompt builds
 * the layout if it isn't there yet, stores the order and brings the panel to the front. Confirm
 * passes the order to the shop, which checks it again before sending, and Hide drops it, so a
 * closed prompt has nothing left to confirm.
 */
#include "ui/screens/shop/repair_menu_screen.h"

#include "kit/amount_text.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_repair_menu.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/shop/transaction_screen.h"

namespace {

constexpr int kOrder = 900;  // above the inventory, from which the item was picked

// A touch beside the panel neither closes the prompt nor ends there.
void LetTouchesThrough(Node& dim) {
  if (auto graphic = dim.Get<Graphic>()) graphic->hit = false;
  if (auto button = dim.Get<Button>()) {
    button->onClick.Clear();
    button->SetEnabled(false);
  }
}

}  // namespace

void QelRepairMenuScreen::Bind(Node& canvas) {
  // A root that lacks "image" doesn't count as built, and is fetched again.
  if (_root && _root->Find("image")) return;
  _root = QelQelmExportRepairMenu::Ensure(canvas);
  if (!_root) return;
  const auto price = _root->Find("Text (Legacy) (1)");
  _price = price ? price->Get<Text>() : nullptr;
  if (auto ok = _root->Find("Repair")) OnClick(*ok, *this, &QelRepairMenuScreen::Confirm);
  if (auto cancel = _root->Find("Cancel")) OnClick(*cancel, *this, &QelRepairMenuScreen::Hide);
  if (auto dim = _root->Find("Dim")) LetTouchesThrough(*dim);
  MarkQuestion(Box(), [this] { Hide(); });
  Hide();
}

void QelRepairMenuScreen::Prompt(const RepairOrder& order, uint32_t cost) {
  if (!_root) Bind(hudCanvas ? *hudCanvas : node());
  if (!_root) return;
  _order = order;
  if (_price) _price->Set(Grouped(cost));
  _root->SetActive(true);
  _root->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*_root->rect, kOrder);
}

void QelRepairMenuScreen::Hide() {
  _order.reset();
  if (_root) _root->SetActive(false);
}

Node& QelRepairMenuScreen::Box() const {
  // The search skips _root, as the panel wanted is one inside it. Without such a panel the whole
  // root serves as the box.
  const auto panel = FindElement(*_root, QelQelmExportRepairMenu::RootName, {.by = By::Name, .self = false});
  return panel ? *panel : *_root;
}

// Visibility is tested first because Box dereferences _root.
bool QelRepairMenuScreen::BlocksScreen(Vec2 point) const { return IsVisible() && Box().rect->Contains(point); }

void QelRepairMenuScreen::Confirm() {
  // A copy, since Hide resets _order and could be reached from within the call to the shop.
  const auto order = _order;
  if (auto* shop = QelTransactionScreen::Instance(); shop && order) shop->ConfirmRepair(*order);
  Hide();
}
