/*
 * Gathers references to bag items with their quantities, fits them to a recipe and sends them as
 * one mix request. Taps, drags inside the window and drops from the inventory all lead to
 * PlaceShadow or PlaceMaterial, which first take the item out of where it was placed, so that a
 * bag slot is never used twice. Combine gets its picks from FittedMaterials and keeps _mix busy
 * until OnMixResult or closing. The items stay in the bag meanwhile, so PaintOwnSlots lets go of
 * those that have left their slots.
 */
#include "ui/screens/craft/item_combination_hud.h"

#include "fx/fx_mgr.h"
#include "kit/amount_text.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/mix_fit.h"
#include "model/items/stack_rules.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/screens/craft/layout_slot.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "world/units/local_player.h"

namespace {

// The values count on from 1, so kFailed is 2 and kBagFull is 4; ResultText tells any other value
// as wrong materials.
enum MixResult : uint8_t { kSucceeded = 1, kFailed, kTooPoor, kBagFull };

constexpr float kCell = 42, kPitch = 45;
constexpr int kLargestCount = 9999;

std::string NameOf(uint32_t itemId) { return QelItemDatabase::Resolve(itemId).DisplayName(); }

// Case is folded for plain letters only, so the one with dots is listed in both forms.
bool IsShadowPiece(uint32_t itemId) {
  return ContainsAny(NameOf(itemId), {"shadow piece", "gölge par", "gÖlge par", "golge par"});
}

std::string ResultText(uint8_t result, uint32_t itemId, uint32_t reqCoins) {
  switch (result) {
    case kSucceeded:
      return NameOf(itemId).empty() ? "Combination succeeded." : "Combination succeeded: " + NameOf(itemId);
    case kFailed: return "Combination failed.";
    case kTooPoor: return reqCoins ? fmt::format("Not enough coins. Need {}.", Grouped(reqCoins)) : "Not enough coins.";
    case kBagFull: return "Inventory is full.";
    default: return "Wrong materials.";
  }
}

void PlaySuccessEffect(uint32_t itemId) {
  // An item without an effect gives 0, which the test below leaves unplayed.
  const auto effect = int32_t(QelItemCraftTables::TryMixEffect(itemId).value_or(0));
  if (QelLocalPlayer* player = QelLocalPlayer::Find(); player && effect >= 1)
    QelFxMgr::Ensure().Trigger(effect, player->node(), player->node());
}

}  // namespace

int QelItemCombinationHud::Material::Count() const {
  // With 50 chosen and only 30 left in the stack this gives 30. An empty Material has quantity 0
  // and gives 0, although the clamp never goes below 1.
  return std::min(quantity, std::clamp(StackRules::StackQty(item.Item()), 1, kLargestCount));
}

// ---- The window

void QelItemCombinationHud::Build(Panel) {
  AddHeader("Item Combination");
  for (int i = 0; i < CraftSlots; ++i) {
    // Material 7 is in column 2 of row 1, at x = 75 + 90 and y = 46 + 45.
    const Vec2 at = Vec2(75, 46) + kPitch * Vec2(i % CraftCols, i / CraftCols);
    _craft[size_t(i)] = AddSlot(fmt::format("Material{}", i), at, kCell, KindCraft, i);
  }
  _shadowView = AddSlot("Shadow", {313, 68.5f}, kCell, KindShadow, 0);
  AddTextButton("Combination", At(80, 143, 130, 30), [this] { Combine(); });
  AddTextButton("Cancel", At(220, 143, 120, 30), [this] { Close(); });
  AddBag(175);
}

void QelItemCombinationHud::Reset() {
  _materials = {};
  _shadow = {};
}

void QelItemCombinationHud::Closed() {
  // An answer that comes after closing is then still told, but can't empty the slots of a later
  // opening or play the effect.
  _mix.Drop();
  CraftWindow::Closed();
}

void QelItemCombinationHud::PaintOwnSlots() {
  for (size_t i = 0; i < _materials.size(); ++i) {
    _materials[i].item.DropIfChanged();
    QelItemData shown = _materials[i].item.Item();
    // `shown` is a copy, so the bag keeps its own count: 30 chosen out of 100 shows as 30 here and
    // as 100 in the bag.
    if (StackRules::StackQty(shown) > 1) shown.Count = shown.Durability = _materials[i].Count();
    QelInvSlotView::Paint(*_craft[i], shown);
  }
  _shadow.DropIfChanged();
  QelInvSlotView::Paint(*_shadowView, _shadow.Item());
}

// ---- Placing

int QelItemCombinationHud::BagOf(const SlotCell& cell) const {
  if (cell.kind == KindBag) return cell.index;
  return cell.kind == KindShadow ? _shadow.Slot() : _materials[size_t(cell.index)].item.Slot();
}

bool QelItemCombinationHud::IsMaterial(int bag) const {
  return std::ranges::any_of(_materials, [=](const Material& material) { return material.item.Is(bag); });
}

void QelItemCombinationHud::OnTap(SlotCell& cell, PointerEvent& event) {
  if (IgnoresTaps()) return;
  if (cell.kind == KindBag) return PlaceByTap(cell.index);
  if (event.button != PointerButton::Right) return ShowTip(ItemAtBag(BagOf(cell)));
  TakeOut(BagOf(cell));
  HideItemTip();
  Repaint();
}

void QelItemCombinationHud::OnPut(SlotCell& from, SlotCell* to) {
  IgnoreTapsBriefly();
  const BagRef item = TakeDragged();
  // The item left its slot during the drag, so there is nothing to place.
  if (!item) return;
  if (to && to->kind == KindShadow) return PlaceShadow(item);
  if (to && to->kind == KindCraft) return PlaceMaterial(to->index, item, from.kind == KindCraft ? from.index : -1);
  // A drop on a bag cell or outside the slots takes a placed item out; one that came from the bag
  // was never placed.
  if (from.kind != KindBag) TakeOut(item.Slot());
  Repaint();
}

bool QelItemCombinationHud::TryDropFromInventory(Vec2 screen, int bagIndex) {
  if (!IsSeen() || bagIndex < 0) return false;
  const BagRef item(bagIndex);
  const bool onShadow = _shadowView->rect->Contains(screen);
  const auto slot = std::ranges::find_if(_craft, [&](const Ref<Node>& view) { return view->rect->Contains(screen); });
  if (item && onShadow) PlaceShadow(item);
  if (item && slot != _craft.end()) PlaceMaterial(int(slot - _craft.begin()), item);
  // The result tells where the point was and not whether the item was placed: a wrong item over
  // the shadow slot is refused with a message and still gives true.
  return onShadow || slot != _craft.end();
}

void QelItemCombinationHud::PlaceByTap(int bag) {
  const BagRef item(bag);
  if (!item || IsMaterial(bag)) return;
  // Once the shadow slot is filled, another shadow piece goes among the materials, and a tap on
  // the placed one moves it there.
  if (!_shadow && IsShadowPiece(item.ItemId())) return PlaceShadow(item);
  const auto free = std::ranges::find_if(_materials, [](const Material& material) { return !material.item; });
  if (free == _materials.end()) return QelMsgBus::System("Combination slots are full.");
  PlaceMaterial(int(free - _materials.begin()), item);
}

void QelItemCombinationHud::PlaceShadow(BagRef item) {
  if (!IsShadowPiece(item.ItemId())) return QelMsgBus::System("That is not a shadow piece.");
  TakeOut(item.Slot());
  _shadow = item;
  Repaint();
}

// What lay in the slot goes to the one that the item came from.
void QelItemCombinationHud::PlaceMaterial(int slot, BagRef item, int fromSlot) {
  AskQuantity(*this, "How many?", item, StackRules::StackQty(item.Item()), [=, this](int quantity) {
    // Nothing moves before a quantity is confirmed, so the slots stay as they were while the popup
    // is open.
    TakeOut(item.Slot());
    const Material displaced = std::exchange(_materials[size_t(slot)], {item, quantity});
    if (fromSlot >= 0) _materials[size_t(fromSlot)] = displaced;
    Repaint();
  });
}

void QelItemCombinationHud::TakeOut(int bag) {
  // Is() refuses negative slots, so a `bag` of -1, from an empty slot, takes nothing out.
  if (_shadow.Is(bag)) _shadow = {};
  for (Material& material : _materials)
    if (material.item.Is(bag)) material = {};
}

// ---- Combining

// None when a recipe wants more of them.
std::optional<std::vector<QelItemPick>> QelItemCombinationHud::FittedMaterials() const {
  // Both lists are filled in step, so index i means the same material in each.
  std::vector<QelItemPick> picks;
  std::vector<QelItemCraftTables::CraftStack> stacks;
  for (const Material& material : _materials) {
    if (!material.item) continue;
    picks.push_back({material.item.ItemId(), int8_t(material.item.Slot())});
    stacks.push_back({material.item.ItemId(), material.Count()});
  }
  if (FitToRecipe(stacks, QelItemCraftTables::AllRecipes()).tooFew) return std::nullopt;
  // The counts are copied only after FitToRecipe, so that the picks carry the fitted amounts and
  // not the placed ones.
  for (size_t i = 0; i < picks.size(); ++i) picks[i].Count = stacks[i].Count;
  return picks;
}

void QelItemCombinationHud::Combine() {
  if (_mix.Busy()) return;
  const auto picks = FittedMaterials();
  if (!picks) return QelMsgBus::System("Not enough of that item.");
  if (picks->empty()) return QelMsgBus::System("Place the materials first.");
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Cannot combine right now.");
  _mix.Begin();
  // Without a shadow piece Slot() is -1, which the cast alone would turn into 255; std::max makes
  // it 0.
  game->SendItemMix(Npc(), _shadow.ItemId(), uint8_t(std::max(_shadow.Slot(), 0)), *picks);
}

void QelItemCombinationHud::OnMixResult(uint8_t result, uint32_t itemId, uint32_t reqCoins) {
  // Only a success that answers a pending request empties the slots. After a refusal the materials
  // stay for another try.
  if (const bool wanted = _mix.Take().has_value(); wanted && result == kSucceeded) {
    Reset();
    PlaySuccessEffect(itemId);
  }
  QelMsgBus::System(ResultText(result, itemId, reqCoins));
  Repaint();
}
