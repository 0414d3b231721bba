// What a slot shows of an item: icon, cover, tints, count and upgrade level. The slot is any element; what a finger
// does with it is the matter of its SlotHost (ui/core/kit/slot_cell.h).
//
//   Node& slot = QelInvSlotView::Create(window, {20, 60}, 48, QelDesktopInventory::SlotBagArt());
//   MakeSlot(slot, *this, kStored, 7);
//   QelInvSlotView::Paint(slot, item);
//
//   void QelVaultScreen::OnTap(SlotCell& cell, PointerEvent&) { QelInvSlotView::ShowTip(_items[cell.index], _dock); }
#pragma once
#include "net/records/item_data.h"
#include "ui/core/kit/panel.h"

namespace QelInvSlotView {

inline constexpr float kIconInset = 0.08f;  // of a slot's side; icons bring a margin of their own
inline constexpr Color kCountColor{1, 0.95f, 0.35f};
inline constexpr Color kPlusColor{1, 0.92f, 0.2f};

// An empty slot, `at` from the upper left. It may go without a frame.
Node& Create(const Panel& parent, Vec2 at, float size, std::shared_ptr<Texture> frame);
Text* EnsureLabel(Node& slot, std::string_view name, Align, Color);  // none when that child is no text

// The parts that the slot lacks are made.
void Paint(Node& slot, const QelItemData&, float alpha = 1);

bool IsDurabilitySpent(const QelItemData&);
void ApplySpent(Node& area, const QelItemData&);  // red over what is worn out
void ApplyMadLock(Node& area, bool show);         // dark over what the class-pick event has locked

// Beside `dock`; without one beside the window that had it last, else at the pointer. A pinned tooltip stays.
void ShowTip(const QelItemData&, UiRect* dock);

}  // namespace QelInvSlotView
