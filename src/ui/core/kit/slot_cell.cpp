/*
 * Turns elements into slots that pass taps, holds and drags on to a SlotHost, which decides what
 * they mean. A drag goes from OnInitializePotentialDrag through OnBeginDrag and OnDrag to OnDrop
 * on the slot beneath, then to OnEndDrag on the slot it came from, and EndLift closes it. The
 * slots share one lifted cell, one dragged cell, one pointer id and one ghost, so a new drag ends
 * the one before.
 */
#include "ui/core/kit/slot_cell.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"
#include "kit/amount_text.h"
#include "model/items/stack_rules.h"
#include "ui/core/uif/ui_element.h"

namespace {

// There is one drag at a time.
Ref<SlotCell> lifted;
Ref<SlotCell> dragged;  // the same, until it is dropped
int dragPointer = 0;    // other fingers neither move nor drop it
DragGhost ghost;

}  // namespace

SlotCell& MakeSlot(Node& area, SlotHost& host, Component& owner, int kind, int index) {
  if (auto graphic = area.Get<Graphic>()) graphic->hit = true;
  if (auto button = area.Get<Button>()) Destroy(*button);
  auto& cell = area.Need<SlotCell>();
  cell._host = &host;
  cell._owner = owner;
  cell.kind = kind;
  cell.index = index;
  return cell;
}

void AddSlots(const Panel& panel, const SlotGrid& grid, SlotHost& host, Component& owner, int kind, const Look& look) {
  for (int i = 0; i < grid.count; ++i) {
    // With 6 columns and a pitch of {54, 64}, slot 8 is in column 2 of row 1: 108 across and 64
    // down from the first.
    Vec2 at = grid.at + grid.pitch * Vec2(i % grid.columns, i / grid.columns);
    std::string name = grid.prefix + std::to_string(i);
    Panel slot = panel.AddBox(name, At(at.x, at.y, grid.size, grid.size), look);
    slot.node().Add<QelUiElement>().Set(name, "area");
    slot.AddImage("Icon", Stretched(4, 4, 4, 4));
    MakeSlot(slot.node(), host, owner, kind, i);
  }
}

void WriteStackLabels(Text* count, Text* plus, const QelItemData& item) {
  const std::string level = StackRules::ResolvePlusLabel(item.ItemId);
  const int amount = StackRules::VisibleStack(item, level);
  WriteSlotLabel(count, StackSize(amount));
  WriteSlotLabel(plus, level);
}

void WriteSlotLabel(Text* label, std::string_view text) {
  if (!label) return;
  label->Set(text);
  label->SetEnabled(!text.empty());
  label->node().SetIndex(-1);
}

void SlotCell::OnPointerDown(PointerEvent&) {
  _pressedAt = Clock::Real();
  _held = false;
}

// A finger that was lifted in a long frame has been heard of by now.
void SlotCell::LateUpdate() {
  constexpr double kHoldSeconds = 0.5;
  // While no press is pending, _pressedAt is infinite and the difference never reaches the limit;
  // setting it back below lets a press report one hold only.
  if (Clock::Real() - _pressedAt < kHoldSeconds) return;
  _pressedAt = INFINITY;
  _held = Host() && Host()->OnHold(*this);
}

void SlotCell::OnPointerClick(PointerEvent& event) {
  if (Host() && !_held) Host()->OnTap(*this, event);
}

void SlotCell::OnInitializePotentialDrag(PointerEvent& event) {
  if (!Host() || event.button != PointerButton::Left || !Host()->IconOf(*this)) event.Decline();
}

void SlotCell::OnBeginDrag(PointerEvent& event) {
  _pressedAt = INFINITY;
  if (!Host()) return;
  // A drag that is still open is closed first, so its host hears OnDragOver before OnLift comes
  // for the new one.
  if (lifted) lifted->EndLift();
  lifted = dragged = *this;
  dragPointer = event.id;
  const SlotHost::GhostLook look = Host()->Ghost();
  ghost.Show(node(), Host()->IconOf(*this), look.size, look.order);
  ghost.MoveTo(event.pos);
  Host()->OnLift(*this);
}

void SlotCell::OnDrag(PointerEvent& event) {
  if (lifted == this && event.id == dragPointer) ghost.MoveTo(event.pos);
}

void SlotCell::OnDrop(PointerEvent& event) {
  // Two slots without a host would compare as equal, hence the last check.
  if (event.id != dragPointer || !dragged || dragged->Host() != Host() || !Host()) return;
  // Cleared before the host is told, so OnEndDrag finds nothing left to put. A slot dropped on
  // itself is cleared too, but reports no put.
  auto from = std::exchange(dragged, nullptr);
  if (from != this) Host()->OnPut(*from, this);
}

// What has been dropped on a slot is no longer dragged.
void SlotCell::OnEndDrag(PointerEvent& event) {
  if (event.id != dragPointer) return;
  const Ref<SlotCell> self = *this;  // the host may rebuild its slots
  if (dragged == this && Host() && !event.cancelled) {
    dragged = nullptr;
    Host()->OnPut(*this, nullptr);
  }
  if (self) EndLift();
}

void SlotCell::EndLift() {
  // Disabled calls this on slots that have no part in the drag, and these must not end it.
  if (lifted != this) return;
  lifted = dragged = nullptr;
  ghost.Hide();
  if (Host()) Host()->OnDragOver();
}
