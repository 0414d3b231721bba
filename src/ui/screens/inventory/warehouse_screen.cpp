/*
 * Shows the warehouse pages above the player's bag and turns taps and drags on their slots into
 * transfers. Bind comes first: it collects the slots and hooks Refresh to the player's changes.
 * Open then copies a packet into _items, and Refresh repaints from _items, the player's inventory
 * and the waiting deposit, so a change to one of these has to end in a Refresh. Gestures identify
 * a slot through Touch, which counts cells across pages just as ShownIn does, and end in
 * WithdrawSlot or DepositBagSlot.
 */
#include "ui/screens/inventory/warehouse_screen.h"

#include "boot/ui_fonts.h"
#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/stack_rules.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/warehouse_packet.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_groups.h"
#include "ui/core/ui_icons.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "ui/screens/inventory/stored_stacks.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/npc/npc_ui_controller.h"

namespace {

using QelUiSlotIcon::Band;

constexpr double kSecondTapSeconds = 0.7, kAfterDragSeconds = 0.25;
constexpr int kFirstCellText = 100;  // the id of a layout's own text in the first cell

Text* AsStackLabel(Text* label) {
  if (!label) return nullptr;
  label->font = QelUiFonts::Default();
  label->size = 13;
  label->style = FontStyle::Bold;
  label->hit = false;
  return label;
}

void PaintStack(Node& area, const QelItemData& item) {
  QelUiSlotIcon::Set(area, item.ItemId);
  WriteStackLabels(AsStackLabel(QelUiSlotIcon::EnsureCount(area)), AsStackLabel(QelUiSlotIcon::EnsurePlus(area)), item);
}

}  // namespace

void QelWarehouseScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  _build = &hud;
  _window.Bind(hud, QelUiGroups::Warehouse.Ka, QelUiGroups::Warehouse.El);
  _window.OnClick("btn_close", *this, &QelWarehouseScreen::Hide);
  _window.OnClick("btn_page_up", *this, [this] { TurnPage(-1); });
  _window.OnClick("btn_page_down", *this, [this] { TurnPage(1); });
  _window.OnClick("btn_gold", *this, &QelWarehouseScreen::PromptDepositGold);
  _window.OnClick("btn_gold_warehouse", *this, &QelWarehouseScreen::PromptWithdrawGold);
  // Blanks the layout's own texts, with 24 cells a page the ids 100 to 123, so that they don't
  // show beside the counts painted later.
  for (int cell = 0; cell < SlotsPerPage; ++cell) _window.SetText(std::to_string(kFirstCellText + cell), "");
  _slots.clear();
  _window.Each([this](Node& group) {
    EnsureVipButton(group);
    WireSlots(group);
    QelUiGoldLabels::Apply(group);
  });
  // This also repaints the window after an accepted item transfer, because Apply ends in the
  // player's Changed.
  QelPlayerState::Current().Changed.Set(*this, &QelWarehouseScreen::Refresh);
  _window.Hide();
}

// Cells and bag slots share their ids; the cells lie higher.
void QelWarehouseScreen::WireSlots(Node& group) {
  const auto wire = [&](SlotKind kind, int count, Band band) {
    // An index without an area in this group gets no slot, so _slots must not be indexed by cell.
    // Each slot carries its own kind and index instead.
    for (int index = 0; index < count; ++index)
      if (auto area = QelUiSlotIcon::FindArea(group, std::to_string(index), band))
        _slots.emplace_back(MakeSlot(*area, *this, kind, index));
  };
  wire(kWare, SlotsPerPage, Band::Upper);
  wire(kBag, BagSlots, Band::Lower);
}

void QelWarehouseScreen::EnsureVipButton(Node& group) {
  // Binding again finds the button in place and adds no second one.
  if (QelSafeArea::Find(group, "Btn_Vip")) return;
  Look face = look::kButton;
  face.text = {1, 0.92f, 0.7f};
  face.size = 16;
  Panel(group, *this).AddButton("Btn_Vip", Pinned({1, 1}, {-64, -12}, 76, 40), "VIP", face, [this] {
    OpenVipWarehouse();
  });
}

void QelWarehouseScreen::OpenVipWarehouse() const {
  if (_npcSid >= 1)
    QelVipWarehouseScreen::RequestOpen(_npcSid);
  else
    QelVipWarehouseScreen::RequestOpenSmart();
}

void QelWarehouseScreen::Open(const QelWarehousePacket& packet, int16_t npcSid) {
  // Comes before both early returns, so that dropped and refused contents are reported to _pending
  // too.
  _pending.OnContents();
  // Has to be read before the take below, because the refusal branch still needs to know whether
  // this window had asked.
  const bool awaited = Contents.Peek();  // not so when the book has asked for a clan's bank
  if (!Contents.TakeUnlessDropped()) return;
  if (packet.Result != 1) {
    if (awaited) Hide();  // the clan whose bank it shows may have dismissed the player
    Refresh();
    return QelMsgBus::System("Warehouse access denied");
  }
  QelAudioMgr::Ensure().PlayUi(QelSoundIds::StorageOn);
  QelItemDatabase::EnsureLoaded();
  // Without an id from the caller the current target counts, and without a target the last id
  // stays.
  if (npcSid > 0)
    _npcSid = npcSid;
  else if (QelTargetable::Current)
    _npcSid = QelTargetable::Current->ServerId;
  _innCoins = packet.InnCoins;
  // Cells past the end of the packet are emptied, so nothing of the former contents stays behind.
  // Items beyond the 192 cells are left out.
  for (size_t cell = 0; cell < _items.size(); ++cell)
    _items[cell] = cell < packet.Items.size() ? StoredStacks::AsItem(packet.Items[cell]) : QelItemData();
  if (!IsVisible()) _page = 0;  // new contents leave the player on his page
  _window.Show(QelPlayerState::Current().Nation);
  // The window may not have come up, and the root is dereferenced below.
  if (!IsVisible()) return;
  Refresh();
  QelMobilePanelLayout::PinRight(*_window.Root()->rect);
}

void QelWarehouseScreen::Hide() {
  if (IsVisible()) QelItemTooltipUi::HideAny();
  if (auto* popup = QelCountableQtyPopup::Instance()) popup->Hide();
  // Only closing a visible window drops the contents. Hide on a hidden one leaves a request on its
  // way, so its answer can still open the window. The test therefore has to come before
  // _window.Hide.
  if (IsVisible()) Contents.Drop();
  _window.Hide();
}

void QelWarehouseScreen::Update() {
  if (IsVisible() && _pending.DueForCheck()) QelNpcUiController::RequestWarehouseOpen(_npcSid);
}

void QelWarehouseScreen::TurnPage(int by) {
  // The ends hold: back from page 0 stays on 0, forward from page 7 stays on 7.
  _page = std::clamp(_page + by, 0, MaxPages - 1);
  Refresh();
}

void QelWarehouseScreen::Refresh() {
  if (!IsVisible()) return;
  _window.SetText("string_page", fmt::format("{}/{}", _page + 1, MaxPages));
  for (std::string_view id : {"string_item_name", "btn_gold"})
    _window.SetText(id, Grouped(QelPlayerState::Current().Gold));
  for (std::string_view id : {"string_wareitem_name", "btn_gold_warehouse"}) _window.SetText(id, Grouped(_innCoins));
  // Slots of a group that isn't active are skipped, since _slots holds those of both nations.
  for (const auto& slot : _slots)
    if (slot && slot->node().Active()) PaintStack(slot->node(), ShownIn(*slot));
}

QelItemData QelWarehouseScreen::ShownIn(const SlotCell& slot) const {
  if (slot.kind == kBag) return QelPlayerState::Current().Inventory[slot.index];
  // Cell 5 on page 2 is 2 * 24 + 5 = 53. A waiting deposit for that cell is added to a copy, so
  // _items stays as the server knows it and a refused deposit needs no undoing.
  const int cell = _page * SlotsPerPage + slot.index;
  const Transfer* transfer = _pending.Waiting();
  if (!transfer || transfer->op != PendingOp::Deposit || transfer->cell != cell) return _items[cell];
  return StackRules::AddVisibleStack(_items[cell], transfer->item, transfer->count);
}

QelCountableQtyPopup* QelWarehouseScreen::EnsureQtyPopup() const {
  if (auto* popup = QelCountableQtyPopup::Instance()) return popup;
  const auto canvas = _window.Root() ? _window.Root()->Parent()->Above<Canvas>() : nullptr;
  return canvas ? &QelCountableQtyPopup::Ensure(canvas->node(), _build) : nullptr;
}

// ---- Gestures

QelWarehouseScreen::Touched QelWarehouseScreen::Touch(const SlotCell& slot) const {
  // As the place counts through all pages, a tap on the same spot of another page is a first tap
  // again.
  const int place = slot.kind == kWare ? _page * SlotsPerPage + slot.index : slot.index;
  return {.kind = slot.kind, .place = place, .itemId = ShownIn(slot).ItemId};
}

void QelWarehouseScreen::OnTap(SlotCell& slot, PointerEvent& event) {
  // InspectSlot stands last because it records the slot and restarts the timer. A click that is
  // ignored must not count as a first tap.
  if (_dragged || _ignoreClicks.Running() || event.button != PointerButton::Left || InspectSlot(slot)) return;
  if (slot.kind == kWare)
    WithdrawSlot(Touch(slot).place);
  else
    DepositBagSlot(slot.index);
}

bool QelWarehouseScreen::InspectSlot(const SlotCell& slot) {
  const Touched touched = Touch(slot);
  // An empty slot gives false like a second tap, and OnTap goes on to a transfer, which ends at
  // the empty slot.
  if (touched.itemId == 0) return false;
  // The exchange runs before the timer is asked, so _seen follows each tap on an item. Taps at 0
  // and 0.5 seconds move it, taps at 0 and 0.8 show the tip twice. The timer must be read before
  // it restarts.
  const bool second = std::exchange(_seen, touched) == touched && _secondTap.Running();
  _secondTap.Start(kSecondTapSeconds);
  if (second)
    QelItemTooltipUi::HideAny();
  else
    QelInvSlotView::ShowTip(ShownIn(slot), _window.Root()->rect);
  return !second;
}

std::shared_ptr<Texture> QelWarehouseScreen::IconOf(const SlotCell& slot) {
  const uint32_t itemId = ShownIn(slot).ItemId;
  return itemId != 0 && !_pending.Busy() ? QelUiIcons::OfItem(itemId) : nullptr;
}

void QelWarehouseScreen::OnLift(SlotCell& slot) {
  _dragged = Touch(slot);
  QelItemTooltipUi::HideAny();
}

// New contents may come under a finger. The slot then holds what wasn't picked up.
void QelWarehouseScreen::OnPut(SlotCell& from, SlotCell* to) {
  // A drop within the bag or within the warehouse does nothing. Turning the page while a cell is
  // dragged changes its place, so that drop is ignored as well.
  if (!to || to->kind == from.kind || _dragged != Touch(from)) return;
  // A deposit aims at a cell counted through all pages: dropped on cell 3 of page 1, it asks for
  // 27.
  if (from.kind == kBag)
    DepositBagSlot(from.index, Touch(*to).place);
  else
    WithdrawSlot(Touch(from).place, to->index);
}

void QelWarehouseScreen::OnDragOver() {
  _dragged.reset();
  // Keeps a click that follows the drag from being taken for a tap.
  _ignoreClicks.Start(kAfterDragSeconds);
}
