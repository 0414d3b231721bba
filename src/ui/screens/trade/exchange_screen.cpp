/*
 * Shows a trade and turns taps into actions. Changes of the shared trade state come in through
 * Refresh, which picks what to show by phase, and Repaint fills in both offers, the gold and the
 * bag. Taps go the other way: they lead to QelExchangeActions or a packet, and the picture follows
 * when the state changes. Bind must come first, since it finds the window and the invitation; the
 * slot areas are looked up only once the window is shown. The confirmation box is made at its
 * first use.
 */
#include "ui/screens/trade/exchange_screen.h"

#include "engine/base/log.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input_field.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/trade/exchange_state.h"
#include "model/trade/own_stall.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/line_text.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/cmd_actions.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/ui_groups.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/export_window.h"
#include "ui/mobile/invite_hud.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "ui/screens/own_stall/merchant_screen.h"
#include "ui/screens/trade/exchange_actions.h"

using QelExchangeActions::IsOfferOpen;

namespace {

using Offers = std::span<const QelExchangeOffer>;

constexpr int kConfirmOrder = 900;

QelExchangeState& Trade() { return QelExchangeState::Current(); }

bool IsPreparingStall() { return QelOwnStall::Preparing; }

// The first text of that id, or the first field: some layouts have their texts in fields. False without either.
bool Write(Node& root, std::string_view id, std::string_view text, By by = By::Id) {
  for (const auto& element : FindElements(root, id, {.by = by})) {
    if (auto label = element->Get<Text>()) {
      label->Set(text);
      return true;
    }
    // A field serves as a label here, so it is locked against typing before the text goes in.
    if (auto field = element->Get<InputField>()) {
      field->lines = field->readOnly = true;
      field->limit = 0;
      field->Set(text);
      return true;
    }
  }
  return false;
}

void SetShown(Node& root, std::string_view id, bool shown) {
  EachElement(root, id, [=](Node& element) { element.SetActive(shown); });
}

void Wire(Node& element, Component& owner, std::function<void()> action) {
  OnClick(element, owner, std::move(action), Tap::Make);
  element.Get<Button>()->look.kind = ButtonLook::Kind::None;
}

void WireAll(Node& root, std::string_view id, Component& owner, const std::function<void()>& action) {
  EachElement(root, id, [&](Node& element) { Wire(element, owner, action); });
}

uint32_t GoldIn(Offers offers) {
  // Only the first gold entry counts; without one the amount is 0.
  const auto gold = std::ranges::find_if(offers, &QelExchangeOffer::IsGold);
  return gold == offers.end() ? 0 : gold->Count;
}

QelItemData ItemAt(Offers offers, size_t slot) {
  for (const QelExchangeOffer& offer : offers)
    if (!offer.IsGold() && slot-- == 0) return offer.Item;
  return {};
}

void PaintSlot(const Ref<Node>& area, const QelItemData& item) {
  if (area) QelInvSlotView::Paint(*area, item);
}

void PaintOffers(std::span<const Ref<Node>> areas, Offers offers) {
  // Slots beyond the offers are painted too, with an empty item.
  for (size_t slot = 0; slot < areas.size(); ++slot) PaintSlot(areas[slot], ItemAt(offers, slot));
}

void ClearGoldArea(Node& root) {
  const auto area = QelUiSlotIcon::FindArea(root, "area_gold", QelUiSlotIcon::Band::Any);
  if (!area) return;
  if (auto icon = area->Child("Icon"); icon && icon->Get<TexImage>()) {
    icon->Get<TexImage>()->texture = nullptr;
    icon->Get<TexImage>()->SetEnabled(false);
  }
  if (auto count = area->Child("Count"); count && count->Get<Text>()) count->Get<Text>()->Set("");
}

}  // namespace

void QelExchangeScreen::Created() {
  Trade().Changed.Set(*this, &QelExchangeScreen::Refresh);
  Trade().InvitePrompt.Set(*this, &QelExchangeScreen::ShowInvite);
  // A change in the player's bag or gold needs only a repaint, while a change of the trade may
  // also open the window or take away a question.
  QelPlayerState::Current().Changed.Set(*this, &QelExchangeScreen::Repaint);
}

void QelExchangeScreen::Update() { QelExchangeActions::GoOn(); }

// ---- Binding

void QelExchangeScreen::Bind(const QelUifBuilder::BuildResult& index) {
  _build = &index;
  _window.Bind(index, QelUiGroups::PersonalTrade.Ka, QelUiGroups::PersonalTrade.El);
  _invite = index.Root ? QelQelmExportTradeMessage::Ensure(index.Root->node()) : nullptr;
  if (!_invite) _invite = index.Element(QelUiGroups::TradeMessage);
  WireWindow();
  WireInvite();
  Hide();
}

// The game's interface is asked first, and Bind is called directly only without one. The window
// may still be missing afterwards, so callers check again.
void QelExchangeScreen::EnsureBound() {
  if (_window.Root()) return;
  if (auto* ui = QelGameUi::Instance())
    ui->EnsureExchangeBound();
  else if (_build)
    Bind(*_build);
}

void QelExchangeScreen::WireWindow() {
  _window.Each([this](Node& root) {
    WireAll(root, "btn_close", *this, [this] { Close(); });
    WireAll(root, "btn_trade_my", *this, [this] { AskToDecide(); });
    for (std::string_view id : {"btn_gold", "btn_gold2"}) WireAll(root, id, *this, [this] { AskForGold(); });
    SetShown(root, "btn_trade_other", false);
  });
}

void QelExchangeScreen::WireInvite() {
  if (!_invite) return;
  for (const bool accept : {true, false}) {
    const std::string id = accept ? "btn_ok" : "btn_cancel";
    const auto answer = [accept] { QelExchangeActions::AnswerInvite(accept); };
    WireAll(*_invite, id, *this, answer);
    if (auto named = _invite->Find("button_" + id)) Wire(*named, *this, answer);
  }
}

void QelExchangeScreen::FindAreas(Node& root) {
  using namespace QelUiSlotIcon;
  // The ids are plain numbers that repeat: "0" is looked for in the left offer, the right offer
  // and the bag, so band and side tell them apart. An area that is not found stays empty and is
  // skipped in painting. Kind and index come back with the cell in OnTap and OnHold.
  const auto find = [&](std::span<Ref<Node>> areas, SlotKind kind, Band band, Side side = Side::Any) {
    for (int i = 0; i < std::ssize(areas); ++i) {
      areas[i] = FindArea(root, std::to_string(i), band, side);
      if (areas[i]) MakeSlot(*areas[i], *this, kind, i);
    }
  };
  find(_mine, kMine, Band::Upper, Side::Left);
  find(_theirs, kTheirs, Band::Upper, Side::Right);
  find(_bag, kBag, Band::Lower);
}

// ---- Showing

void QelExchangeScreen::ShowInvite() {
  if (Trade().Phase != QelExchangePhase::IncomingInvite) return;
  if (QelCmdActions::TradeBlocked()) return QelExchangeActions::AnswerInvite(false);
  const std::string name = Trade().PartnerName;
  // The mobile prompt is tried first, then the message box of the layout, and last a line in the
  // chat, so that the player hears of the request even without a box.
  if (QelQelmInviteHud::TryShowTrade(name, QelExchangeActions::AnswerInvite)) return;
  EnsureBound();
  if (!_invite && _build && _build->Root) {
    _invite = QelQelmExportTradeMessage::Ensure(_build->Root->node());
    WireInvite();
  }
  if (!_invite)
    return QelMsgBus::System(name.empty() ? "Trade request — use /trade accept" : name + " wants to trade.");
  const std::string message = name.empty() ? "Trade request. Accept?" : Escaped(name) + " wants to trade.\nAccept?";
  if (!Write(*_invite, "edit_message", message) && !Write(*_invite, "string_message", message))
    Write(*_invite, "edit_edit_message", message, By::Name);
  _invite->SetActive(true);
  QelMobilePanelLayout::RaiseInvitation(*_invite->rect);
}

void QelExchangeScreen::ShowTrading() {
  EnsureTradePanelVisible();
  Refresh();
}

void QelExchangeScreen::EnsureTradePanelVisible() {
  SellingStall::CloseDraft();  // which the player leaves for the trade
  EnsureBound();
  HideInviteOnly();
  if (!_window.Root())
    return LogWarning("[Exchange] Personal trade UI not bound — missing Ka/El personaltrade groups.");
  // Taken before Show, so that raising, wiring and the search for areas happen only when the
  // window goes from hidden to shown. An open window must not be lifted, or ignore taps anew, each
  // time this is called.
  const bool wasShown = IsTradePanelVisible();
  _window.Show(QelPlayerState::Current().Nation);
  if (!IsTradePanelVisible()) return;
  if (wasShown) return;
  QelMobilePanelLayout::RaisePanel(*_window.Root()->rect);
  // Escape closes what lies on top, and that is a private chat while one is open.
  _window.Root()->Get<WindowFrame>()->dismiss = [this] {
    if (auto* chats = QelPmAreaHud::Instance(); !chats || !chats->CollapseAll()) Close();
  };
  IgnoreFirstTaps(*_window.Root());  // an offer can't be taken back
  WireWindow();
  // The areas belong to the group that Show has just chosen for the player's nation, so the search
  // must follow it.
  FindAreas(*_window.Root());
}

// Leftover prompts go first: the invitation when none is pending, the question when no trade runs.
// Asking and WaitingReply then stop here, as this window has nothing to show for them. Once a
// trade is over, an open window is repainted but not hidden here.
void QelExchangeScreen::Refresh() {
  const QelExchangePhase phase = Trade().Phase;
  if (phase != QelExchangePhase::IncomingInvite) QelQelmInviteHud::HideTrade();
  if (phase != QelExchangePhase::Trading) HideTradeConfirm();
  if (phase == QelExchangePhase::WaitingReply || phase == QelExchangePhase::Asking) return;
  if (phase == QelExchangePhase::IncomingInvite) return ShowInvite();
  if (phase == QelExchangePhase::Trading && !IsTradePanelVisible()) EnsureTradePanelVisible();
  Repaint();
}

void QelExchangeScreen::Repaint() {
  if (!IsTradePanelVisible()) return;
  QelItemDatabase::EnsureLoaded();
  Node& root = *_window.Root();
  const auto& player = QelPlayerState::Current();
  Write(root, "string_money_inv", Grouped(player.Gold));
  Write(root, "string_money_my", Grouped(GoldIn(Trade().Mine)));
  Write(root, "string_money_other", Grouped(GoldIn(Trade().Theirs)));
  SetShown(root, "img_trade_other_normal", !Trade().TheyDecided);
  SetShown(root, "img_trade_other_down", Trade().TheyDecided);
  if (auto decide = FindElement<QelUiButtonVisual>(root, "btn_trade_my")) decide->SetOn(Trade().IDecided);
  PaintOffers(_mine, Trade().Mine);
  PaintOffers(_theirs, Trade().Theirs);
  // The gold stands in the money texts above, so the area for it is emptied.
  ClearGoldArea(root);
  for (int i = 0; i < BagSlots; ++i) PaintSlot(_bag[i], player.Inventory[i]);
}

// An amount that is still asked for must not reach the next trade.
void QelExchangeScreen::Hide() {
  // Must come before the window is hidden: other screens use the popup too, and only a visible
  // trade window tells that it may belong to this trade.
  if (auto* popup = QelCountableQtyPopup::Instance(); popup && IsTradePanelVisible()) popup->Hide();
  _window.Hide();
  HideInviteOnly();
  HideTradeConfirm();
}

void QelExchangeScreen::HideInviteOnly() {
  if (_invite) _invite->SetActive(false);
}

void QelExchangeScreen::HideTradeConfirm() {
  if (_confirm) _confirm->SetActive(false);
}

// ---- What the player does

void QelExchangeScreen::OnTap(SlotCell& cell, PointerEvent&) {
  cell.kind == kBag ? OfferFromBag(cell.index) : ShowTip(cell);
}

bool QelExchangeScreen::OnHold(SlotCell& cell) {
  ShowTip(cell);
  return true;
}

void QelExchangeScreen::ShowTip(const SlotCell& cell) {
  // The index means a bag slot for the bag, but for the two offers it is the place among the items
  // without gold.
  const QelItemData item = cell.kind == kBag ? QelPlayerState::Current().Inventory[cell.index]
                                             : ItemAt(cell.kind == kMine ? Trade().Mine : Trade().Theirs, cell.index);
  QelInvSlotView::ShowTip(item, _window.Root()->rect);
}

void QelExchangeScreen::OfferFromBag(int bag) {
  // While a stall is being prepared, a tap on the bag fills the stall and never reaches the trade.
  if (auto* stall = QelMerchantScreen::Instance(); stall && IsPreparingStall()) {
    stall->TryAddFromBag(bag);
    return;
  }
  const QelItemData item = QelPlayerState::Current().Inventory[bag];
  if (IsOfferOpen() && !item.IsEmpty()) QelExchangeActions::TryOfferFromBag(bag, item);
}

void QelExchangeScreen::AskForGold() {
  // The popup counts in int, so 3,000,000,000 gold allows at most 2,147,483,647 in one offer.
  const int most = int(std::min<uint32_t>(QelPlayerState::Current().Gold, INT32_MAX));
  auto* popup = QelCountableQtyPopup::Instance();
  if (!popup || !IsOfferOpen() || most == 0) return;
  popup->Show("Offer gold", most, QelExchangeActions::OfferGold);
}

void QelExchangeScreen::AskToDecide() {
  if (!IsOfferOpen()) return;
  if (!EnsureConfirm()) return LogWarning("[Exchange] Message box missing; trade confirm was not shown.");
  Write(*_confirm, "Text_title", "Trade");
  Write(*_confirm, "Text_Message", "Do you agree to this trade?");
  _confirm->SetActive(true);
  _confirm->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*_confirm->rect, kConfirmOrder);
}

bool QelExchangeScreen::EnsureConfirm() {
  if (_confirm) return true;
  // The box of the player's nation is preferred; when it is missing, the Ka and then the El box
  // stands in.
  auto box = _build->Element(QelUiGroups::MessageBox(QelPlayerState::Current().Nation));
  for (std::string_view other : {QelUiGroups::MessageBox.Ka, QelUiGroups::MessageBox.El})
    if (!box) box = _build->Element(other);
  if (!box) return false;
  // A copy, made once and kept, so that the changed buttons and handlers don't touch the message
  // box itself. It starts inactive, and AskToDecide shows it.
  _confirm = Copy(*box, _build->Root ? &_build->Root->node() : _window.Root(), CopyAs::Inactive);
  _confirm->SetName("TradeConfirm");
  MarkQuestion(*_confirm, [this] { HideTradeConfirm(); });
  if (auto tag = _confirm->Get<QelUiElement>()) tag->id = "TradeConfirm";  // nobody must take it for the message box
  _confirm->rect->PinTo(Vec2(0.5f)).SetPos({0, 0}).SetScale(Vec2(1));
  for (std::string_view id : {"btn_ok", "btn_cancel", "Edit_Common"}) SetShown(*_confirm, id, false);
  for (std::string_view id : {"btn_yes", "btn_no"}) SetShown(*_confirm, id, true);
  WireAll(*_confirm, "btn_yes", *this, [this] { Decide(); });
  WireAll(*_confirm, "btn_no", *this, [this] { HideTradeConfirm(); });
  return true;
}

void QelExchangeScreen::Decide() {
  HideTradeConfirm();
  // The box may have stood open while the trade moved on, so the state is asked again. An offer in
  // doubt holds the decision back, since the player would agree without knowing whether it counts.
  if (!IsOfferOpen()) return;
  if (Trade().PendingAdd.InDoubt()) return QelMsgBus::System("The server has not answered your offer yet.");
  if (auto* game = GameClient(Gate::Connected)) game->SendExchangeDecide();
  Trade().MarkIDecided();
}

// The server ends the trade, and with that the window closes.
void QelExchangeScreen::Close() {
  // With no trade there is nothing for the server to end, so the window closes at once. While an
  // end is already awaited, no second cancel is sent.
  if (!Trade().IsActive()) return Hide();
  if (Trade().Ending.Awaited()) return;
  if (auto* game = GameClient(Gate::Connected)) game->SendExchangeCancel();
}
