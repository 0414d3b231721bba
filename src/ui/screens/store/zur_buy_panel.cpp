/*
 * Builds the card that offers one ware for sale and turns its buttons into requests. Open copies
 * the offer and resets the gift name and quantity before the panel is shown. SetQty then
 * recomputes the price line from the catalogue on each change. Confirming marks the order shared
 * with the screen as begun, sends a purchase or a gift, and hides the panel, while adding to the
 * basket leaves it open.
 */
#include "ui/screens/store/zur_buy_panel.h"

#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/texts/zarn_tables.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/store/zur_look.h"

using namespace zur_look;

namespace {

constexpr double kDoubleTapSeconds = 0.35;

}  // namespace

ZurBuyPanel& ZurBuyPanel::Build(const Panel& window, ZurOrder& order) {
  Node& backdrop = window.AddBox("Buy", Stretched(), {.color = kBlack.WithAlpha(0.72f)}).node();
  auto& panel = backdrop.Add<ZurBuyPanel>();
  panel._order = &order;
  MarkQuestion(backdrop, [&panel] { panel.Hide(); });
  panel.BuildCard(Panel(backdrop, panel).AddBox("Card", Centred(520, 360), look::kFrame));
  panel.Hide();
  return panel;
}

void ZurBuyPanel::BuildCard(const Panel& card) {
  _icon = AddIcon(card, At(28, 24, 72 + 2 * kIconRim, 72 + 2 * kIconRim), 0);
  _name = AddRichText(card, "Name", At(122, 24, 370, 80), "", Words(kCream, 18, Align::Left, FontStyle::Bold));
  _description = AddRichText(card, "Desc", At(28, 110, 464, 56), "", Words(kCream, 16, Align::UpperLeft));

  const Panel till = card.AddBox("Till", At(28, 168, 464, 58), look::kList);
  _price = till.AddParagraph("Price", At(12, 2, 282, 54), "", Price(16));
  // Both steps are worked out in 64 bits, since one more than INT32_MAX would overflow an int32_t
  // before SetQty could clamp it.
  till.AddButton("Minus", At(298, 6, 48, 46), "-", look::Sized(look::kButton, 22),
                 [this] { SetQty(int64_t{_qty} - 1); });
  _quantity = till.AddLabel("Qty", At(346, 6, 64, 46), "1", Words(kCream, 16, Align::Center, FontStyle::Bold));
  till.AddButton("Plus", At(410, 6, 48, 46), "+", look::Sized(look::kButton, 22),
                 [this] { SetQty(int64_t{_qty} + 1); });

  _gift = card.AddInput("Gift", At(28, 234, 288, 46), "Gift name (optional)", kInput);
  card.AddButton("Confirm", At(326, 234, 166, 46), "Buy", kMainButton, [this] { ConfirmBuy(); });
  card.AddButton("Add", At(28, 288, 288, 46), "Add to basket", kButton, [this] { AddCurrentToBasket(); });
  card.AddButton("Back", At(326, 288, 166, 46), "Back", kButton, [this] { Hide(); });
}

void ZurBuyPanel::Open(uint32_t storeId) {
  const QelZurItemInfo* offer = ZurWares::TryItem(storeId);
  if (!offer) return;
  // A copy, not the pointer, so that FollowCatalog can compare what the player was shown with what
  // a later catalogue holds.
  _shown = *offer;
  const ItemLabel label(_shown.ItemId);
  _name->Set(label.name);
  _description->Set(QelZarnTables::ToRichText(_shown.Description.empty() ? label.remark : _shown.Description));
  QelUiIcons::Put(*_icon, QelUiIcons::OfItem(_shown.ItemId));
  _gift->Set("");
  SetQty(1);
  _justOpened.Start(kDoubleTapSeconds);
  node().SetActive(true);
}

void ZurBuyPanel::FollowCatalog() {
  const QelZurItemInfo* offer = ZurWares::TryItem(_shown.Id);
  // The player must not confirm a deal other than the one that was read, so a changed one closes
  // the panel.
  if (offer && !ZurWares::SameDeal(*offer, _shown)) Hide();
}

void ZurBuyPanel::SetQty(int64_t quantity) {
  const QelZurItemInfo* offer = ZurWares::TryItem(_shown.Id);
  if (!offer) return;
  // Minus at 1 asks for 0 and stays at 1.
  _qty = int32_t(std::clamp<int64_t>(quantity, 1, INT32_MAX));
  const std::string total = ZurWares::Money(ZurWares::Total(offer->Price, _qty), offer->WirePriceType);
  _price->Set(fmt::format("{}    x{}  =  {}", ZurWares::PriceLine(*offer), Grouped(_qty), total));
  _quantity->Set(Grouped(_qty));
}

void ZurBuyPanel::ConfirmBuy() {
  if (_justOpened.Running() || _order->Busy()) return;
  auto* game = GameClient(Gate::Connected);
  if (!game || !ZurWares::TryItem(_shown.Id)) return QelMsgBus::System("Not connected.");
  // The order begins before the request goes out, and only after the checks above, so that a
  // refused tap leaves nothing waiting for an answer.
  _order->Begin(QelStoreOpcode::Buy);
  // The name is trimmed first, so one of spaces alone counts as empty and the player buys for
  // himself.
  if (const std::string receiver = Trim(_gift->Value()); receiver.empty())
    game->SendZurPurchase(_shown.Id, _qty);
  else
    game->SendZurGift(_shown.Id, receiver, _qty);
  Hide();
}

void ZurBuyPanel::AddCurrentToBasket() {
  if (!ZurWares::TryItem(_shown.Id)) return;
  QelZurStore::AddBasket(_shown.Id, _shown.ItemId, _qty);
  QelMsgBus::System("Added to basket.");
}
