/*
 * Breaks up one bag item behind a rolling animation, with _roll as the state that the methods
 * share. PlaceSource picks the item, fills _pool with its possible pieces and goes to Rolling;
 * once the question is confirmed, StopRoll sends the request and goes to Sent. OnCrashResult
 * changes the bag, stores the pieces in _outs and goes to Revealing, and Reveal returns to Still.
 * Update draws the rolling frames and ends a roll whose request is gone or whose reveal time is
 * over.
 */
#include "ui/screens/craft/item_crash_hud.h"

#include "engine/base/log.h"
#include "items/service/item_service.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/bag_ops.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/item_upgrade_packet.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/screens/inventory/inv_slot_view.h"

namespace {

constexpr uint16_t kSucceeded = 1, kUnbreakable = 4;
constexpr CodeText kRefusals[] = {
    {2, "Inventory is full."},
    {3, "Inventory is full."},
    {kUnbreakable, "This item cannot be disassembled."},
};
constexpr std::string_view kNoSource = "Place an item first.";
constexpr double kRevealSeconds = 0.4;
constexpr int kOutColumns = 3;
constexpr float kOutCell = 42, kOutPitch = 46;

QelItemData StackOf(uint32_t itemId, int32_t count = 1) {
  return {.ItemId = itemId, .Durability = 1, .Count = std::max(count, 1)};
}

}  // namespace

// ---- The window

void QelItemCrashHud::Build(Panel) {
  AddHeader("Item Dissassembling");
  _sourceView = AddSlot("Source", {257, 79}, 68, KindSource, 0);
  for (int i = 0; i < OutSlots; ++i) {
    // Out slot 4 is in column 1 of row 1, at x = 105 + 46 and y = 46 + 46.
    const Vec2 at = Vec2(105, 46) + kOutPitch * Vec2(i % kOutColumns, i / kOutColumns);
    _outViews[size_t(i)] = AddSlot(fmt::format("Out{}", i), at, kOutCell, KindOut, i);
  }
  AddTextButton("Start", At(48, 192, 100, 30), [this] { StartRoll(); });
  AddTextButton("Stop", At(160, 192, 100, 30), [this] { AskToStop(); });
  AddTextButton("Cancel", At(272, 192, 110, 30), [this] { Close(); });
  AddBag(226);
}

void QelItemCrashHud::Reset() {
  _roll = Roll::Still;
  // The source is cleared before BuildPreview, which then leaves the pieces and the pool empty.
  _source = {};
  BuildPreview();
}

// _sent isn't dropped here, so an answer that comes after closing can still be matched and change
// the bag.
void QelItemCrashHud::Closed() {
  _roll = Roll::Still;
  CraftWindow::Closed();
}

void QelItemCrashHud::PaintOwnSlots() {
  _source.DropIfChanged();
  QelInvSlotView::Paint(*_sourceView, _source.Item());
  if (_roll != Roll::Still) return PaintRoll();
  // Faded pieces are possible ones; those really received are painted at full strength.
  for (size_t i = 0; i < _outs.size(); ++i) QelInvSlotView::Paint(*_outViews[i], _outs[i], _preview ? kFaded : 1);
}

// ---- The source

int QelItemCrashHud::BagOf(const SlotCell& cell) const {
  if (cell.kind == KindBag) return cell.index;
  return cell.kind == KindSource ? _source.Slot() : -1;
}

void QelItemCrashHud::OnTap(SlotCell& cell, PointerEvent& event) {
  if (IgnoresTaps()) return;
  if (cell.kind == KindBag) return PlaceSource(cell.index);
  if (cell.kind == KindSource && event.button == PointerButton::Right) return RemoveSource();
  if (cell.kind == KindSource) return ShowTip(_source.Item());
  // While Revealing, _outs already holds the received pieces but the slots still roll, so a tip
  // would give the result away.
  if (_roll != Roll::Revealing) ShowTip(_outs[size_t(cell.index)]);
}

void QelItemCrashHud::OnPut(SlotCell& from, SlotCell* to) {
  if (from.kind != KindSource) return;
  IgnoreTapsBriefly();
  if (!to || to->kind == KindBag) RemoveSource();
}

bool QelItemCrashHud::TryDropFromInventory(Vec2 screen, int bagIndex) {
  if (!IsSeen() || ItemAtBag(bagIndex).IsEmpty() || !_sourceView->rect->Contains(screen)) return false;
  PlaceSource(bagIndex);
  return true;
}

void QelItemCrashHud::PlaceSource(int bag) {
  if (IsRequestOut() || ItemAtBag(bag).IsEmpty()) return;
  _source = BagRef(bag);
  BuildPreview();
  // Picking an item starts the roll at once. StartRoll comes through here again for an item that
  // is already placed.
  _roll = _pool.empty() ? Roll::Still : Roll::Rolling;
  if (_pool.empty()) QelMsgBus::System(TextFor(kRefusals, kUnbreakable));
  Repaint();
}

void QelItemCrashHud::RemoveSource() {
  if (IsRequestOut()) return;
  Reset();
  Repaint();
}

void QelItemCrashHud::BuildPreview() {
  _outs = {};
  _pool.clear();
  _preview = true;
  if (!_source) return;
  const uint8_t grade = QelItemDatabase::Resolve(_source.ItemId()).Basic.value_or(QelItemBasic()).ByGrade;
  _pool = QelItemCraftTables::CrashItemsForRate(grade).ItemIds;
  if (_pool.empty()) LogInfo("[Crash] No disassemble list for item {} rate {}", _source.ItemId(), grade);
  // The preview shows only as many pieces as there are slots, while PaintRoll draws from the whole
  // pool.
  for (size_t i = 0; i < std::min(_pool.size(), _outs.size()); ++i) _outs[i] = StackOf(_pool[i]);
}

// ---- The roll

void QelItemCrashHud::StartRoll() {
  if (_roll != Roll::Still) return;
  if (!_source) return QelMsgBus::System(kNoSource);
  PlaceSource(_source.Slot());
}

void QelItemCrashHud::AskToStop() {
  if (_roll != Roll::Rolling) return;
  if (!_source) return AbortRoll(kNoSource);
  const std::string name = ItemLabel(_source.ItemId()).name;
  QelQuestion::Ask(fmt::format("Break up {}?", name), [self = Ref(*this), asked = _source] {
    // If the asked item has left its slot, asked.Slot() is -1, which Is() refuses; if another one
    // was placed meanwhile, the slots differ. Either way a late yes sends nothing.
    if (self && self->_source.Is(asked.Slot())) self->StopRoll();
  });
}

void QelItemCrashHud::StopRoll() {
  if (_roll != Roll::Rolling) return;
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return AbortRoll("Cannot disassemble right now.");
  _roll = Roll::Sent;
  _sent.Begin(_source);
  game->SendItemCrash(_source.ItemId(), uint8_t(_source.Slot()), Npc());
}

void QelItemCrashHud::StopRolling() {
  // _roll has to be Still before the Repaint, or PaintOwnSlots would paint another rolling frame
  // instead of the preview.
  _roll = Roll::Still;
  BuildPreview();
  Repaint();
}

void QelItemCrashHud::AbortRoll(std::string_view why) {
  StopRolling();
  QelMsgBus::System(why);
}

void QelItemCrashHud::PaintRoll() {
  if (_pool.empty()) return;
  for (const auto& view : _outViews)
    QelInvSlotView::Paint(*view, StackOf(_pool[size_t(_random.Below(int(_pool.size())))]));
}

void QelItemCrashHud::Update() {
  if (_roll == Roll::Still) return;
  // In an open window OnCrashResult moves on from Sent by itself, so being here with nothing in
  // flight means that the request ended without an answer.
  if (_roll == Roll::Sent && !_sent.Busy()) return StopRolling();
  if (_rollFrame.Due(Clock::Real())) PaintRoll();
  if (_roll == Roll::Revealing && !_reveal.Running()) Reveal();
}

void QelItemCrashHud::Reveal() {
  _roll = Roll::Still;
  _preview = false;
  Repaint();
}

// ---- The answer

void QelItemCrashHud::OnCrashResult(const QelItemUpgradePacket& answer) {
  const bool success = answer.CrashResult == kSucceeded;
  const BagRef named(answer.CrashSrcPos);
  // The answer's slot counts only while it still holds the item that the answer names; otherwise
  // the request is taken without a key.
  const bool isNamed = named && named.ItemId() == answer.CrashSrcItemId;
  const auto source = isNamed ? _sent.Take(named) : _sent.Take();
  // The bag is changed before the test for an open window, so closing it early doesn't cost the
  // player the pieces.
  if (success && (isNamed || source)) ApplyToBag(answer, source.value_or(BagRef()));
  if (!IsOpen()) return;
  if (!success) return AbortRoll(TextFor(kRefusals, answer.CrashResult, "Disassemble failed."));
  _outs = {};
  for (size_t i = 0; i < std::min(answer.CrashItems.size(), _outs.size()); ++i)
    _outs[i] = StackOf(answer.CrashItems[i].ItemId, answer.CrashItems[i].Count);
  QelMsgBus::System("Disassemble succeeded.");
  // With no roll on screen, as after reopening the window, there is nothing to wait for, and the
  // pieces show at once.
  if (_roll == Roll::Still) return Reveal();
  _roll = Roll::Revealing;
  _reveal.Start(kRevealSeconds);
}

// The server sends no change of the bag with its answer. Who has destroyed the item meanwhile gets its pieces too.
void QelItemCrashHud::ApplyToBag(const QelItemUpgradePacket& answer, const BagRef& sent) {
  // An answer that names no item falls back on the request's. If that is empty too, the id is 0
  // and `there` is false.
  const int slot = answer.CrashSrcItemId ? answer.CrashSrcPos : sent.Slot();
  const uint32_t itemId = answer.CrashSrcItemId ? answer.CrashSrcItemId : sent.ItemId();
  const bool there = itemId != 0 && ItemAtBag(slot).ItemId == itemId;
  if (!there && !QelItemService::IsDestroying()) return;
  QelPlayerState& player = QelPlayerState::Current();
  // The source goes first, so that a piece may land in the slot that it frees.
  if (there) BagOps::TakeFrom(player.Inventory[size_t(slot)], 1);
  // A position from kBagSlots on would index past the bag, so such a piece is skipped.
  for (const auto& gained : answer.CrashItems)
    if (gained.ItemId && gained.Count > 0 && gained.BagPos < kBagSlots)
      BagOps::AddTo(player.Inventory[gained.BagPos], StackOf(gained.ItemId), gained.Count);
  player.Changed();
}
