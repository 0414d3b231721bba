/*
 * Shows what one opened loot bundle holds and requests the items that are tapped. Bind builds the
 * window from its layout, reduces it to SlotCount slots and hides it. ShowBundle then copies items
 * and id of the bundle into _items and _bundleId, on which painting and taps rely. A tap only
 * sends a request; the item stays visible until OnItemGet hears that it was handed out.
 * RefreshAfterGet then clears it and, once nothing is left, informs the loot controller and hides
 * the window.
 */
#include "ui/screens/inventory/loot_hud.h"

#include "boot/ui_fonts.h"
#include "kit/amount_text.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_icons.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"
#include "ui/screens/inventory/stored_stacks.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"

namespace {

constexpr std::string_view kLayout = "UI/CoDroppedItem/re_droppeditem";
constexpr Vec2 kSize{103, 200};
constexpr size_t kSlotsInLayout = 12;
constexpr float kIconInset = 3, kCountInset = 2;
constexpr Color kCountYellow{1, 0.92f, 0.2f};

// The id alone isn't enough, since a slot's area and its text both carry the same number.
std::vector<Ref<Node>> ElementsOfType(Node& root, std::string_view id, std::string_view type) {
  auto found = FindElements(root, id);
  std::erase_if(found,
                [&](const Ref<Node>& element) { return !EqualFold(element->Get<QelUiElement>()->uiType, type); });
  return found;
}

Ref<Node> FirstOfType(Node& root, std::string_view id, std::string_view type) {
  const auto found = ElementsOfType(root, id, type);
  return found.empty() ? nullptr : found.front();
}

// For index 3 this is the image with the id "img_3", or else a direct child called "image_img_3".
Ref<Node> FindFrame(Node& root, size_t index) {
  const std::string id = fmt::format("img_{}", index);
  const auto frame = FirstOfType(root, id, "image");
  return frame ? frame : root.Child("image_" + id);
}

// The frame stops taking hits so that the tap reaches the area, which is laid exactly over it. If
// either has no rect, the area keeps the place the layout gave it.
void FitAreaToFrame(Node& area, Node& frame) {
  if (auto image = frame.Get<TexImage>()) image->hit = false;
  if (!frame.rect || !area.rect) return;
  Place::Of(*frame.rect).Put(*area.rect);
  area.rect->SetScale(Vec2(1));
  area.SetIndex(-1);
}

template <class T>
T& StretchFill(Node& area, std::string_view name, float inset) {
  // A child left by the layout is used again rather than doubled.
  const auto found = area.Child(name);
  Node& child = found ? *found : Node::Create(name, &area);
  T& graphic = child.Need<T>();
  Stretched(inset, inset, inset, inset).Put(*child.rect);
  child.rect->SetScale(Vec2(1));
  child.SetIndex(-1);
  // Otherwise the icon or the count would catch the tap meant for the area's button.
  graphic.hit = false;
  return graphic;
}

void StyleCount(Text& count) {
  count.font = QelUiFonts::Default();
  count.size = 11;
  count.style = FontStyle::Bold;
  count.align = Align::LowerRight;
  count.color = kCountYellow;
  count.wrap = count.cut = false;
  count.Set("");
  QelUifBuilder::EnsureTextOutline(count);
}

// Has to run before the new group is appended, because that one has the same GroupId and would be
// found as well.
void DestroyOlderWindows(Node& canvas) {
  if (auto old = QelSafeArea::Find(canvas, "LootHud")) Destroy(*old);
  auto group = FindElement(canvas, QelLootHud::GroupId, {.by = By::Name});
  if (!group) group = FindElement(canvas, QelLootHud::GroupId);
  if (group) Destroy(*group);
}

}  // namespace

void QelLootHud::Bind(Node& canvas) {
  if (_root) Destroy(*_root);
  DestroyOlderWindows(canvas);
  auto file = QelUifJson::Load(kLayout, fmt::format("[Loot] Missing {}", kLayout), "[Loot] Broken layout: ");
  if (!file || !file->root) return;
  file->root->type = "root";
  QelUifBuilder::BuildResult built;  // the layout's own textures are among the default ones
  const auto group = QelUifBuilder::AppendScreenGroup(*file, canvas, built, GroupId, true);
  if (!group) return;
  _root = group->node();
  group->SetScale(Vec2(1));
  TrimToTwoByFour();
  for (size_t index = 0; index < SlotCount; ++index) WireSlot(index);
  EnsureCloseButton();
  // The window stays hidden until ShowBundle has something to put into it.
  Hide();
}

void QelLootHud::TrimToTwoByFour() {
  // Slots count from 0, so these are SlotCount up to 11. Frame, area and text are separate
  // elements and have to be hidden one by one.
  for (size_t index = SlotCount; index < kSlotsInLayout; ++index) {
    EachElement(*_root, fmt::format("img_{}", index), [](Node& frame) { frame.SetActive(false); });
    for (std::string_view type : {"area", "string"})
      for (auto& element : ElementsOfType(*_root, std::to_string(index), type)) element->SetActive(false);
  }
  _root->rect->SetSize(kSize);
}

void QelLootHud::WireSlot(size_t index) {
  const std::string id = std::to_string(index);
  const auto area = FirstOfType(*_root, id, "area");
  // The slot then has no icon, by which PaintSlot knows to skip it.
  if (!area) return;
  if (auto frame = FindFrame(*_root, index)) FitAreaToFrame(*area, *frame);
  area->Need<Image>().color = kWhite.WithAlpha(0);
  area->Need<Button>().look.kind = ButtonLook::Kind::None;
  const auto take = [this, index] { OnSlot(index); };
  OnClick(*area, *this, take, Tap::Make);
  // The layout's own text gives way to the Count label made below.
  if (auto text = FirstOfType(*_root, id, "string")) text->SetActive(false);
  Slot& slot = _slots[index];
  slot.icon = StretchFill<TexImage>(*area, "Icon", kIconInset);
  slot.count = StretchFill<Text>(*area, "Count", kCountInset);
  StyleCount(*slot.count);
}

void QelLootHud::EnsureCloseButton() {
  if (_root->Child("RuntimeClose")) return;
  constexpr Place kBesideCorner{.min = {1, 1}, .max = {1, 1}, .pivot = {0, 0}, .pos = {6, 6}, .size = {22, 22}};
  // Negative insets reach outwards: 22 + 9 + 9 makes a field of 40 by 40 around the button.
  constexpr float kReach = -9;  // the button is smaller than a finger
  Button& close = Panel(*_root, *this).AddButton("RuntimeClose", kBesideCorner, "", look::kClose, [this] { Hide(); });
  Panel(close.node(), *this).AddBox("Reach", Stretched(kReach, kReach, kReach, kReach), {.color = kClear});
}

void QelLootHud::ShowBundle(const QelBundleOpenPacket& bundle) {
  if (!_root) return;
  // Replaces a bundle that is still shown. All slots are painted afterwards, so nothing of the
  // former one remains.
  _items.assign(bundle.Items.begin(), bundle.Items.end());
  _bundleId = bundle.BundleId;
  _root->SetActive(true);
  _root->SetIndex(-1);
  for (size_t index = 0; index < SlotCount; ++index) PaintSlot(index);
}

void QelLootHud::Hide() {
  if (_root) _root->SetActive(false);
  _items.clear();
  // With the id at zero and the list empty, OnSlot sends nothing more.
  _bundleId = 0;
}

void QelLootHud::PaintSlot(size_t index) {
  const Slot& slot = _slots[index];
  if (!slot.icon) return;
  // Slots past the end of the list get an empty item, which clears their icon and count.
  const QelBundleItem item = index < _items.size() ? _items[index] : QelBundleItem();
  const bool gold = item.ItemId == kCoinsItemId;
  QelUiIcons::Icon icon;
  if (!item.IsEmpty()) icon = gold ? QelUiIcons::CoinIcon(item.ShownCount()) : QelUiIcons::OfItem(item.ItemId);
  QelUiIcons::Put(*slot.icon, icon);
  slot.icon->uv = {{0, 0}, {1, 1}};
  const int64_t count = item.IsEmpty() ? 0 : item.ShownCount();
  // Coins are written out in grouped digits, other items in the short form for stacks.
  WriteSlotLabel(slot.count.get(), gold ? Grouped(count) : StackSize(count));
}

void QelLootHud::OnSlot(size_t index) {
  // An emptied slot keeps its place in the list, so a tap on it has to be caught here.
  if (index >= _items.size() || _items[index].IsEmpty() || _bundleId == 0) return;
  if (auto* game = GameClient(Gate::Gameplay)) game->SendItemGet(_bundleId, _items[index].ItemId, _items[index].SlotId);
}

void QelLootHud::CollectAll() {
  // Goes by the list and not by the slots, so items beyond the visible ones are requested too.
  for (size_t index = 0; index < _items.size(); ++index) OnSlot(index);
}

// Other chests are emptied meanwhile by the button, the familiar and the party.
void QelLootHud::OnItemGet(const QelItemGetPacket& taken) {
  // A packet with bundle id 0 is taken to mean the bundle shown here.
  if (taken.BundleId != 0 && taken.BundleId != _bundleId) return;
  if (taken.WasHandedOut()) RefreshAfterGet(taken.SlotId());
}

void QelLootHud::RefreshAfterGet(uint16_t slotId) {
  if (_items.empty()) return;
  // Empty entries are left out, as their slot id says nothing about an item.
  const auto wasTaken = [=](const QelBundleItem& item) { return !item.IsEmpty() && item.SlotId == slotId; };
  // The item's own slot id comes first, the position in the list second. With slot ids 4 and 7, a
  // report for 7 clears the second entry; one for 1 matches no id and clears entry 1. Entries are
  // blanked, not erased, so the others keep their places under the player's finger.
  if (std::ranges::any_of(_items, wasTaken))
    std::ranges::replace_if(_items, wasTaken, QelBundleItem());
  else if (slotId < _items.size())
    _items[slotId] = {};
  for (size_t index = 0; index < SlotCount; ++index) PaintSlot(index);
  if (!std::ranges::all_of(_items, &QelBundleItem::IsEmpty)) return;
  // Must come before Hide, which sets _bundleId to zero.
  if (const auto* player = QelLocalPlayer::Find(); player && player->Loot()) player->Loot()->OnEmptied(_bundleId);
  Hide();
}
