/*
 * Shows what a package holds, lets the player pick rewards where the package asks for it, and
 * exchanges it at the server. TryOpenFromBag sorts out the item, and Open paints a local preview
 * and requests the server's list, which OnStorePackageList merges in. An exchange then passes from
 * the button through the confirmation layer to OnConfirmClicked, and ends in OnStoreResult.
 * _listing and _opening each track one request, and an answer that they do not accept is ignored.
 * Picks are kept by place in the grid, so they are cleared whenever the rewards change.
 */
#include "ui/screens/store/package_exchange_screen.h"

#include "items/service/item_service.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/inventory/inventory_screen.h"
#include "ui/screens/status/change_screen.h"

namespace {

constexpr int kOrder = 380;
constexpr uint8_t kExchanged = 1;
// These results close the window without the failure message.
constexpr uint8_t kResultsForOtherWindows[] = {22, 23, 24, 25, 26, 31, 32};

constexpr float kSlotSize = 72, kSlotPitch = kSlotSize + 6, kIconInset = kSlotSize * 0.08f;
constexpr Color kSlotColor{0.12f, 0.11f, 0.1f, 0.95f}, kPickedColor{0.72f, 0.48f, 0.12f, 0.98f};
constexpr Color kHintGreen{0.35f, 0.95f, 0.45f};

constexpr std::string_view kNoContents = "Please select the Package for contents.";
constexpr std::string_view kChooseFirst = "Please select the Item for Exchange!";

}  // namespace

QelPackageExchangeScreen::QelPackageExchangeScreen()
    : CodeWindow({.name = "PackageExchange", .place = Centred(520, 480), .layer = {.order = kOrder}, .inHud = true}) {}

bool QelPackageExchangeScreen::IsStorePackageItem(uint32_t itemId) {
  if (itemId == 0) return false;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // The attribute decides first, so an item marked as a package passes whatever the tests below
  // would say.
  if (item.Ext && item.Ext->ByMagicOrRare == QelItemAttrib::Package) return true;
  // This must come before the word test, which accepts any name with "voucher" in it.
  if (itemId == QelItemService::PersonalCapeVoucherId) return false;
  // This goes by the id alone and stands before the Ok check, so it also admits an item that the
  // database cannot resolve.
  if (QelChangeScreen::IsBreakableExchangeItem(itemId)) return true;
  if (!item.Ok()) return false;
  return ContainsAny(item.DisplayName(), {"package", "voucher"}) ||
         ContainsAny(item.Basic->SzRemark, {"right click", "you can break", "break the"});
}

bool QelPackageExchangeScreen::TryOpenFromBag(int bagSlot, uint32_t itemId) {
  if (QelItemService::BlocksMadClassChange()) return false;
  // Gender and nation items belong to another screen and are sent there before the package test
  // can claim them.
  if (QelChangeScreen::IsGenderChangeItem(itemId)) return QelChangeScreen::BeginGender(bagSlot, itemId);
  if (QelChangeScreen::IsNationTransferItem(itemId)) return QelChangeScreen::BeginNation();
  // The screen is created only for an item that passes the test. The result tells the bag whether
  // a window opened.
  auto* screen = IsStorePackageItem(itemId) ? Ensure() : nullptr;
  return screen && screen->Open(bagSlot, itemId);
}

QelPackageExchangeScreen* QelPackageExchangeScreen::Ensure() {
  auto* ui = QelGameUi::Instance();
  // Without the game's UI there is no parent to create the screen under, so only an existing one
  // is returned, or null.
  return ui ? &Singleton::Ensure(&ui->node()) : Instance();
}

void QelPackageExchangeScreen::Created() {
  // The answers may arrive while the window is closed, so both handlers check IsVisible before
  // they touch the widgets.
  GameEvents().OnStorePackageExchangeList.Set(*this, &QelPackageExchangeScreen::OnStorePackageList);
  GameEvents().OnStoreResult.Set(*this, &QelPackageExchangeScreen::OnStoreResult);
}

// ---- Building

void QelPackageExchangeScreen::Build(Panel window) {
  window.AddLabel("Title", At(0, 2, 520, 46), "Package Exchange", look::Bold(20, look::kCaptionColor));
  window.AddButton("Btn_X", At(476, 7, 36, 36), "", look::kClose, [this] { Hide(); });
  const Panel grid = window.AddGroup("Grid", At(29, 47, GridColumns * kSlotPitch, GridRows * kSlotPitch));
  for (size_t index = 0; index < GridSlots; ++index) _slots[index] = BuildSlot(grid, index);
  _hint = window.AddParagraph("Hint", At(29, 434, 334, 40), "", look::Bold(14, kHintGreen, Align::Left));
  window.AddButton("Btn_Exchange", At(371, 436, 120, 36), "Exchange", look::kMainButton,
                   [this] { OnExchangeClicked(); });
  // The confirmation comes last so that it lies over the grid and the buttons.
  BuildConfirmation(window);
}

QelPackageExchangeScreen::Slot QelPackageExchangeScreen::BuildSlot(const Panel& grid, size_t index) {
  // Slots run row by row: the slot with index GridColumns opens the second row at (0, 78).
  const Vec2 at = Vec2(index % GridColumns, index / GridColumns) * kSlotPitch;
  const Panel cell =
      grid.AddBox(fmt::format("Slot_{}", index), At(at.x, at.y, kSlotSize, kSlotSize), look::Framed(kSlotColor));
  auto& click = cell.node().Add<RewardSlotClick>();
  click.Owner = *this;
  click.Index = index;
  return {.ground = cell.node().Get<Image>(),
          .icon = cell.AddImage("Icon", Stretched(kIconInset, kIconInset, kIconInset, kIconInset)),
          .count = cell.AddLabel("Count", Stretched(9, 0, 0, 7), "", look::Bold(13, kWhite, Align::LowerLeft)),
          .glow = cell.AddBox("Glow", Stretched(-3, -3, -3, -3), look::kChosen).node()};
}

void QelPackageExchangeScreen::BuildConfirmation(const Panel& window) {
  // The layer covers the whole window, which keeps the grid and the Exchange button out of reach
  // while the question stands.
  const Panel layer = window.AddBox("Confirm", Stretched(), {.color = kBlack.WithAlpha(0.62f)});
  _confirmLayer = layer.node();
  MarkQuestion(*_confirmLayer, [this] { _confirmLayer->SetActive(false); });
  const Panel card = layer.AddBox("Card", Centred(400, 168), look::kWindow);
  card.AddParagraph("Question", At(36, 22, 328, 70), "Do you want to exchange this package?",
                    look::Bold(18, look::kTextColor));
  card.AddButton("Btn_Confirm", At(52, 102, 140, 42), "Confirm", look::kMainButton, [this] { OnConfirmClicked(); });
  card.AddButton("Btn_Cancel", At(208, 102, 140, 42), "Cancel", [this] { _confirmLayer->SetActive(false); });
}

// ---- Opening and closing

bool QelPackageExchangeScreen::Open(int bagSlot, uint32_t itemId) {
  // The preview further down is read from these tables, so they must be loaded first.
  QelItemCraftTables::EnsureLoaded();
  if (!CodeWindow::Open()) return false;
  _bagSlot = bagSlot;
  _itemId = itemId;
  // The screen is reused for each package. Dropping the old request keeps a late answer about the
  // last package from being taken for this one.
  _opening.Drop();
  // Zero lasts until the server's list arrives, and OnConfirmClicked sends nothing before that.
  _maxSelected = 0;
  _exchangeItemIds.clear();
  _picked.reset();
  _rewards = QelItemCraftTables::TryGetPackagePreviewByItem(itemId);
  Paint();
  _confirmLayer->SetActive(false);
  _hint->Set(kNoContents);
  QelMobilePanelLayout::RaiseOverlay(*Window().node().rect, kOrder);
  // Without a connection the local preview simply stays, and no request is left pending.
  if (auto* game = GameClient(Gate::Connected)) {
    _listing.Begin();
    game->SendStoreItemExchangeList(bagSlot, itemId, true);
  }
  return true;
}

void QelPackageExchangeScreen::Closed() {
  _listing.Drop();
  _opening.Drop();
  // The widgets exist only once the window has been built.
  if (!Window()) return;
  HideTooltip();
  _confirmLayer->SetActive(false);
}

// ---- The contents

void QelPackageExchangeScreen::Paint() {
  // The loop covers the whole grid and not just the rewards, so that slots filled by a longer list
  // are emptied. Rewards beyond the last slot are not shown.
  for (size_t index = 0; index < GridSlots; ++index) {
    const Slot& slot = _slots[index];
    const bool picked = NeedsPick() && _picked[index];
    slot.ground->color = picked ? kPickedColor : kSlotColor;
    slot.glow->SetActive(picked);
    if (index >= _rewards.size()) {
      QelUiIcons::Put(*slot.icon, nullptr);
      WriteSlotLabel(slot.count.get(), "");
      continue;
    }
    const QelStorePackageReward& reward = _rewards[index];
    QelUiIcons::Put(*slot.icon, QelItemService::Icon(reward.ItemId));
    // A short text for the item, if there is one, takes the place of the count.
    WriteSlotLabel(slot.count.get(),
                   QelPathosTip::TryShort(reward.ItemId).value_or(QelStorePackageRewards::FormatCount(reward.Count)));
  }
}

void QelPackageExchangeScreen::UpdateHint(size_t shown) {
  if (NeedsPick())
    _hint->Set(
        fmt::format("Select {0} {1} ({2}/{0}).", _maxSelected, _maxSelected == 1 ? "item" : "items", _picked.count()));
  else if (shown < 1)
    _hint->Set(kNoContents);
  else
    _hint->Set(fmt::format("Package contents ({} items).", shown));
}

void QelPackageExchangeScreen::RewardSlotClick::OnPointerDown(PointerEvent&) {
  // The state is noted at the press because the tooltip may already be closed when the click
  // arrives. A second tap on the slot would then open it again instead of closing it.
  _tipWasOpen = Owner && Owner->ShowsTipOf(Index);
}

void QelPackageExchangeScreen::RewardSlotClick::OnPointerClick(PointerEvent& event) {
  if (Owner && event.button == PointerButton::Left) Owner->TapSlot(Index, _tipWasOpen);
}

void QelPackageExchangeScreen::TapSlot(size_t index, bool tipWasOpen) {
  // Empty slots hold no reward and ignore taps, as does the whole grid while the question is open.
  if (_confirmLayer->ActiveSelf() || index >= _rewards.size()) return;
  if (NeedsPick()) TogglePick(index);
  if (tipWasOpen)
    HideTooltip();
  else
    ShowRewardTooltip(index);
}

void QelPackageExchangeScreen::TogglePick(size_t index) {
  // With a single choice a tap moves the pick, and a tap on the picked slot keeps it. With more, a
  // picked slot can always be released, but a new one needs room: at 3 of 3 a fourth only brings
  // the message.
  if (_maxSelected == 1)
    _picked.reset().set(index);
  else if (_picked[index] || _picked.count() < _maxSelected)
    _picked.flip(index);
  else
    return QelMsgBus::System(fmt::format("You can select {} items.", _maxSelected));
  Paint();
  UpdateHint(_rewards.size());
}

std::vector<uint32_t> QelPackageExchangeScreen::PickedIds() const {
  std::vector<uint32_t> ids;
  // Both limits are needed: there may be fewer rewards than slots, or more. A reward without an id
  // is left out, and the check on the number in OnConfirmClicked then stops the exchange.
  for (size_t index = 0; index < std::min(_rewards.size(), GridSlots); ++index)
    if (_picked[index] && _rewards[index].ItemId != 0) ids.push_back(_rewards[index].ItemId);
  return ids;
}

bool QelPackageExchangeScreen::ShowsTipOf(size_t index) const {
  const auto* tooltip = QelItemTooltipUi::Instance();
  // The tooltip can be closed from elsewhere while _tipIndex still names a slot, so both are
  // tested.
  return tooltip && tooltip->IsOpen() && _tipIndex == index;
}

void QelPackageExchangeScreen::ShowRewardTooltip(size_t index) {
  const QelStorePackageReward& reward = _rewards[index];
  auto& tooltip = QelItemTooltipUi::Ensure(Window().node().Parent());
  tooltip.SetDockAnchor(*Window().node().rect);
  // The count is held between 1 and 32767: 0 shows as 1, and 40000 as 32767.
  tooltip.Show({.itemId = reward.ItemId, .durability = 0, .count = std::clamp(reward.Count, 1, int32_t{INT16_MAX})},
               _slots[index].ground->node().rect->WorldPos(), true);
  tooltip.node().SetIndex(-1);
  _tipIndex = index;
}

void QelPackageExchangeScreen::HideTooltip() {
  _tipIndex.reset();
  QelItemTooltipUi::HideAny();
}

// ---- Requests and answers

void QelPackageExchangeScreen::OnExchangeClicked() {
  if (_rewards.empty()) return QelMsgBus::System("Package contents are not loaded yet.");
  // The full number has to be picked before the question appears. Nothing is sent until it is
  // confirmed.
  if (NeedsPick() && _picked.count() != _maxSelected) return QelMsgBus::System(kChooseFirst);
  HideTooltip();
  _confirmLayer->SetActive(true);
}

void QelPackageExchangeScreen::OnConfirmClicked() {
  // A second tap on Confirm while the first request is pending must not send another.
  if (_opening.Busy() || _bagSlot < 0 || _itemId == 0) return;
  auto* game = GameClient(Gate::Connected);
  if (!game) return QelMsgBus::System("Not connected.");
  // When there is nothing to pick, the ids that came with the server's list are sent back
  // unchanged.
  const std::vector<uint32_t> ids = NeedsPick() ? PickedIds() : _exchangeItemIds;
  // The number of ids must equal _maxSelected, which also stops a confirmation made before the
  // list has arrived.
  if (_maxSelected == 0 || ids.size() != _maxSelected) return QelMsgBus::System(kChooseFirst);
  // The request is marked before it is sent, so that its answer finds it pending.
  _opening.Begin();
  game->SendStoreItemExchange(_bagSlot, _itemId, _maxSelected, ids, true);
}

void QelPackageExchangeScreen::OnStorePackageList(const QelStorePackageExchangeList& list) {
  if (!_listing.TakeUnlessDropped()) return;
  _maxSelected = list.MaxSelected;
  _exchangeItemIds = list.ItemIds;
  if (!IsVisible()) return;
  // The preview stays in place when the server sends no rewards, and the hint says so.
  if (list.Rewards.empty() && !_rewards.empty()) _hint->Set("Server list unavailable — showing local preview.");
  const auto rows = QelStorePackageRewards::NormalizePackageList(list.Rewards);
  if (rows.empty()) return;
  _rewards = QelStorePackageRewards::MergePreviewAndServer(_rewards, rows);
  // The merge may put other rewards in the slots, so the old picks could point at the wrong ones.
  _picked.reset();
  Paint();
  UpdateHint(rows.size());
}

void QelPackageExchangeScreen::OnStoreResult(uint8_t sub, uint8_t result) {
  // The kind of result is tested first, so that an answer to some other store request does not use
  // up the pending exchange.
  if (sub != QelStoreOpcode::ItemExchange || !_opening.TakeUnlessDropped() || !IsVisible()) return;
  _confirmLayer->SetActive(false);
  if (result == kExchanged) {
    Hide();
    // The exchange has changed the bag, so an inventory screen that exists is redrawn from the
    // player's state.
    if (auto* inventory = QelInventoryScreen::Instance()) inventory->Refresh(QelPlayerState::Current());
  } else if (std::ranges::count(kResultsForOtherWindows, result) > 0) {
    Hide();
  } else if (_bagSlot >= 0) {
    // The window stays open after a failure, and the player can try again.
    QelMsgBus::System("Exchange failed.");
  }
}
