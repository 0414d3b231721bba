/*
 * Gives the cells of several differently built inventory windows one common form. BindDesktop,
 * BindExport and BindPage each empty the table, find their nodes by name, number or order, and
 * hand them with a SlotRef to Bind, which equips the node and files its view under container and
 * index. Find, At and Each read that table, in which an index without a cell stays null. Binding a
 * slot twice keeps the later cell, so fallbacks run only after the preferred cells were looked
 * for. Afterwards Paint brings a slot's item into its cell, and pointer events go on to the
 * inventory screen.
 */
#include "ui/screens/inventory/inventory_slots.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "net/records/inventory_layout.h"
#include "ui/core/item_cover.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/ui_icons.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "ui/screens/inventory/inventory_screen.h"

using namespace QelInventoryLayout;
using enum SlotRef::Container;

namespace {

// The position is the index within Equipped, and the spelling is what the layouts are searched
// for, so neither order nor spelling may be tidied up.
constexpr std::string_view kEquipNames[SlotMax] = {"earright", "helmet",   "earleft", "neackle", "upper",
                                                   "shoulder", "sword",    "belt",    "shield",  "ringRight",
                                                   "lower",    "ringleft", "hand",    "feet"};
// Here too the position is the slot's index, within Costume.
constexpr std::string_view kCostumeNames[CospMax] = {"Cosp_Wings",  "Cosp_Helmet",   "Cosp_Gloves", "Cosp_Gloves2",
                                                     "Cosp_Breast", "Cosp_Fairy",    "Cosp_Tattoo", "Cosp_Bag1",
                                                     "Cosp_Bag2",   "Cosp_Talisman", "Cosp_Extra"};
constexpr std::string_view kMagicGrids[MbagCount] = {"MagicInventory1", "MagicInventory2"};
// The premium window numbers its cells in one run: "14" is costume 0, and "28" is the first cell
// of the first magic bag.
constexpr int kFirstPremiumCostume = 14;
constexpr int kFirstPremiumMagic = 28;

constexpr Color kLockedIcon{0.55f, 0.55f, 0.58f};
constexpr Color kPlainCell{0.12f, 0.1f, 0.08f};
// MakeOnlyTarget keeps a cell's own graphic at least this opaque.
constexpr float kLeastAlpha = 0.01f;

// Takes a null root and treats a node without a rect as missing, so callers can go through hosts
// that may not exist.
Ref<Node> FindRect(Node* root, std::string_view name) {
  const auto found = root ? FindNamed(*root, name) : nullptr;
  return found && found->rect ? found : nullptr;
}

// Falls back on the root, so that the search for cells goes on in the whole window when the named
// part is missing.
Node& NamedOrSelf(Node& root, std::string_view name) {
  const auto found = FindNamed(root, name);
  return found ? *found : root;
}

// Those that have an image of either kind, in the tree's order.
std::vector<Ref<Node>> Pictured(Node& host) {
  // Gathered into a list first, because Bind adds images to the tree while the callers go through
  // the cells.
  std::vector<Ref<Node>> found;
  host.Each<UiRect>([&](UiRect& rect) {
    if (rect.node().Get<Image>() || rect.node().Get<TexImage>()) found.push_back(rect.node());
  });
  return found;
}

// ---- Making a cell

Node& ResolveHitArea(Node& area) {
  // Some cells wrap the part to be touched in a direct child called "0". Where there is none, the
  // cell itself is the area.
  const auto inner =
      std::ranges::find_if(area.Children(), [](Node* child) { return child->Named("0") && child->rect; });
  return inner == area.Children().end() ? area : **inner;
}

// From the surest to the vaguest: a direct child called Icon, a deeper one of that name, the first
// picture below any child. Only if all fail is an icon made.
TexImage& ResolveIcon(Node& area) {
  if (const auto child = area.Child("Icon"); child && child->Get<TexImage>()) return *child->Get<TexImage>();
  if (const auto named = FindElement<TexImage>(area, "Icon", {.by = By::Name, .fold = Case::Exact})) return *named;
  for (Node* child : area.Children())
    if (const auto first = child->Below<TexImage>()) return *first;
  return QelUiSlotIcon::EnsureIcon(area);
}

Ref<Text> ResolveLabel(Node& area, std::string_view name, Align align, Color color, float size) {
  Text* label = QelInvSlotView::EnsureLabel(area, name, align, color);
  if (!label) return nullptr;
  label->size = size;
  label->node().rect->SetPivot(Vec2(0.5f)).Stretch(2, 1, 2, 1);
  if (auto canvas = label->node().Get<Canvas>()) Destroy(*canvas);
  return label;
}

// Both steps are for a layout's own count, which would otherwise appear next to the QelStack label
// that Bind adds.
void HideText(const Node& node) {
  if (auto text = node.Get<Text>()) {
    text->Set("");
    text->SetEnabled(false);
  }
}

// Layouts write a count into a text beside the area that has its id.
void HideUifCount(Node& area) {
  // The type is compared because an area and its text share the id. An area with an empty id is
  // passed over, as it would match siblings that have none either.
  if (const auto tag = area.Get<QelUiElement>(); tag && !tag->id.empty() && area.Parent()) {
    for (const Node* sibling : area.Parent()->Children()) {
      const auto other = sibling->Get<QelUiElement>();
      if (other && EqualFold(other->id, tag->id) && EqualFold(other->uiType, "string")) HideText(*sibling);
    }
  }
  if (const auto count = area.Child("Count")) HideText(*count);
}

// Takes hits away from every graphic below the area, so that icon and labels don't catch the
// pointer in its place. Graphics added later aren't covered, so Bind calls this after it has made
// them.
void MakeOnlyTarget(Node& area) {
  if (!area.Get<Graphic>()) area.Add<Image>().color = kBlack.WithAlpha(kLeastAlpha);
  area.Each<Graphic>([&](Graphic& graphic) { graphic.hit = &graphic.node() == &area; });
  Color& color = area.Get<Graphic>()->color;
  color.a = std::max(color.a, kLeastAlpha);
}

// ---- Cells that a layout lacks

Node& AddPlainCell(Node& parent, std::string_view name, const Place& place, float alpha) {
  auto& image = Node::Create(name, &parent).Add<Image>();
  image.color = kPlainCell.WithAlpha(alpha);
  place.Put(*image.node().rect);
  return image.node();
}

// The number ends up on the node that BindNumberedBag shall find. From the template, number 20
// gives an outer "Slot_20" whose child "0" becomes "20"; without it, the plain cell itself is
// called "20".
void AddBagCell(Node& content, const std::string& number, const std::shared_ptr<Template>& source) {
  Node& cell = source ? source->Make(&content) : AddPlainCell(content, number, Centred(72, 72), 0.85f);
  if (cell.rect) cell.rect->SetScale(Vec2(1));
  if (!source) return;
  cell.SetName("Slot_" + number);
  if (auto inner = cell.Child("0")) inner->SetName(number);
}

void EnsureExportBagGrid(Node& panel) {
  const auto bag = FindNamed(panel, "InventoryPanel");
  if (!bag) return;
  auto content = QelQelmExportHudWindow::FindPath(*bag, "Scroll View/Viewport/Content");
  if (!content) content = FindNamed(*bag, "Content");
  if (!content) return;
  // The comparison keeps the grid from being hidden if both names lead to one node.
  if (auto ground = FindNamed(*bag, "ContentBacground"); ground && ground != content) ground->SetActive(false);
  const auto source = QelPack::Load<Template>("UI/QelmExport/Equipment/art/SlotEquipment");
  // Bag cells are numbered after the equipment, so bag index 0 is called SlotMax. Only missing
  // numbers are added, and a second call finds them all there.
  for (int number = SlotMax; number < Total; ++number)
    if (const std::string name = std::to_string(number); !content->Find(name)) AddBagCell(*content, name, source);
}

Ref<Node> EnsureCostumeHost(int index, const InventorySlots::Surroundings& around) {
  Node* parent = around.premium ? &NamedOrSelf(*around.premium, "EquipmentSlots") : around.canvas.get();
  if (!parent) return nullptr;
  // A cell made by an earlier call is found here and used again.
  if (auto there = parent->Child(kCostumeNames[index])) return there;
  // Three to a row, 80 apart across and 56 down. Index 4 is in column 1 of row 1, which gives x =
  // 80 - 80 = 0 and y = 40 - 56 = -16.
  const Vec2 pos(index % 3 * 80 - 80, 40 - index / 3 * 56);
  return AddPlainCell(*parent, kCostumeNames[index], Centred(48, 48, pos), 0.55f);
}

}  // namespace

// ---- One cell

void InventorySlotView::Paint(bool locked) {
  const QelItemData* item = slot.Slot();
  // Without a slot to read, the cell keeps what it last showed.
  if (!item) return;
  const bool same = item->ItemId == Item.ItemId && item->Count == Item.Count && item->Durability == Item.Durability;
  // Taken over even if nothing needs drawing, as fields that aren't compared, such as the serial,
  // may differ.
  Item = *item;
  // The exchange stands before the && so that the lock state is noted in either case. After
  // Invalidate the old state is none, which equals neither true nor false, so the cell is drawn
  // anew.
  if (std::exchange(_paintedLocked, locked) == locked && same) return;
  const bool filled = !Item.IsEmpty();
  if (Icon) {
    QelUiIcons::Put(*Icon, filled ? QelItemService::Icon(Item.ItemId) : nullptr);
    if (filled && locked) Icon->color = kLockedIcon;
  }
  WriteStackLabels(Count.get(), Plus.get(), Item);
  QelItemCover::Apply(node(), Item.ItemId);
  QelInvSlotView::ApplySpent(node(), Item);
  QelInvSlotView::ApplyMadLock(node(), filled && locked);
}

void InventorySlotView::OnPointerDown(PointerEvent&) {
  if (auto* screen = QelInventoryScreen::Instance()) screen->OnSlotPress(*this);
}

void InventorySlotView::OnPointerClick(PointerEvent& event) {
  if (auto* screen = QelInventoryScreen::Instance()) screen->OnSlotClick(*this, event);
}

// The inventory has a threshold of its own.
void InventorySlotView::OnInitializePotentialDrag(PointerEvent& event) {
  event.NoThreshold();
  // An empty cell has nothing to lift, and the right button already has its own meaning in
  // OnSlotClick.
  if (Item.IsEmpty() || event.button != PointerButton::Left) event.Decline();
}

void InventorySlotView::OnDrag(PointerEvent& event) {
  if (auto* screen = QelInventoryScreen::Instance()) screen->OnDrag(*this, event);
}

// The cell isn't passed on, since the screen has kept the drag's source itself.
void InventorySlotView::OnEndDrag(PointerEvent& event) {
  if (auto* screen = QelInventoryScreen::Instance()) screen->OnEndDrag(event);
}

// ---- The roots

void InventorySlots::BindDesktop(Node& window, const Surroundings& around) {
  // Cells of the former root would otherwise stay in the table wherever the new one has none.
  Clear();
  BindNamedEquip(window);
  BindNumberedBag(NamedOrSelf(window, "InventoryPanel"));
  BindNamedCostumes(window, around);
  if (around.costumePanel) BindCosplayMagic(*around.costumePanel);
}

void InventorySlots::BindExport(Node& panel, const Surroundings& around) {
  Clear();
  BindNamedEquip(panel);
  // Has to come before BindNumberedBag, which finds the cells made here by their numbers.
  EnsureExportBagGrid(panel);
  const auto bag = FindNamed(panel, "InventoryPanel");
  BindNumberedBag(bag ? *bag : panel);
  // The nameless cells count only if not a single numbered one was found; otherwise they would
  // replace views already bound.
  if (const auto host = bag ? bag : FindNamed(panel, "Content"); host && !HasBound(Bag)) BindAnonymousBag(*host);
  if (around.premium) BindPremiumCells(*around.premium);
  // The premium window's costumes take precedence. One bound cell there is enough to skip the
  // search by name.
  if (!HasBound(Costume)) BindNamedCostumes(panel, around);
}

// The areas' order counts, not their numbers: first the bag, then the equipment.
void InventorySlots::BindPage(Node& page, const Surroundings& around) {
  Clear();
  int count = 0;
  page.Each<QelUiElement>([&](QelUiElement& tag) {
    // An area whose id isn't a number, or that has no rect, is passed over without using up a
    // place, so the following ones move up.
    if (count == Total || !EqualFold(tag.uiType, "area") || !Parse<int>(tag.id) || !tag.node().rect) return;
    // Counting from zero, area HaveMax is equipment 0 and area HaveMax + 3 is equipment 3.
    Bind(tag.node(), count < HaveMax ? SlotRef{Bag, count} : SlotRef{Equipped, count - HaveMax});
    ++count;
  });
  BindNamedCostumes(page, around);
}

void InventorySlots::Clear() {
  for (auto& views : _views) views.clear();
}

InventorySlotView* InventorySlots::Find(SlotRef slot) const {
  const auto& views = _views.at(slot.container);
  // A negative index becomes huge by the cast and so falls outside as well. The result may also be
  // null for a gap.
  return size_t(slot.index) < views.size() ? views[size_t(slot.index)].get() : nullptr;
}

InventorySlotView* InventorySlots::At(Vec2 screen) const {
  InventorySlotView* found = nullptr;
  Each([&](InventorySlotView& view) {
    // Each can't be left early, so the check on found keeps the first match. Where cells overlap,
    // the lower container wins, then the lower index.
    if (!found && view.node().Active() && view.node().rect->Contains(screen)) found = &view;
  });
  return found;
}

bool InventorySlots::HasBound(SlotRef::Container container) const {
  return std::ranges::any_of(_views[container], [](const auto& view) { return bool(view); });
}

// ---- Their cells

void InventorySlots::Bind(Node& cell, SlotRef slot) {
  Node& area = ResolveHitArea(cell);
  auto& view = area.Need<InventorySlotView>();
  view.slot = slot;
  view.Icon = ResolveIcon(area);
  view.Count = ResolveLabel(area, "QelStack", Align::LowerRight, QelInvSlotView::kCountColor, 14);
  view.Plus = ResolveLabel(area, "QelPlus", Align::UpperRight, QelInvSlotView::kPlusColor, 13);
  // Icon and labels may be new while the item is the same, and Paint would then leave them blank.
  view.Invalidate();
  HideUifCount(area);
  MakeOnlyTarget(area);
  auto& views = _views[slot.container];
  // Only ever grows, so cells can be bound in any order. Binding index 5 first makes six entries,
  // five of them null.
  views.resize(std::max(views.size(), size_t(slot.index) + 1));
  views[size_t(slot.index)] = view;
}

void InventorySlots::BindNamedEquip(Node& root) {
  for (int index = 0; index < SlotMax; ++index) {
    const auto cell = FindRect(&root, kEquipNames[index]);
    // A layout may lack a place; its entry just stays unbound.
    if (!cell) continue;
    if (auto petLoot = cell->Child("PetLoot"); petLoot && index == Shoulder) Destroy(*petLoot);
    Bind(*cell, {Equipped, index});
  }
}

void InventorySlots::BindNumberedBag(Node& host) {
  // A name that isn't a number counts as 0, which lies below SlotMax and is dropped with the
  // equipment's numbers. The cell called SlotMax + 3 becomes bag index 3.
  for (const auto& cell : Pictured(host))
    if (const int number = Parse<int>(cell->Name()).value_or(0); number >= SlotMax && number < Total)
      Bind(*cell, {Bag, number - SlotMax});
}

void InventorySlots::BindAnonymousBag(Node& host) {
  // All these cells are called "0", so their order in the tree gives the index. What exceeds
  // HaveMax isn't bound.
  int index = 0;
  for (const auto& cell : Pictured(host))
    if (cell->Named("0") && index < HaveMax) Bind(*cell, {Bag, index++});
}

void InventorySlots::BindNamedCostumes(Node& root, const Surroundings& around) {
  const auto find = [&](std::string_view name) -> Ref<Node> {
    // The window itself is searched first, and the first host with such a cell wins. Hosts that
    // are null are passed over by FindRect.
    for (Node* host : {&root, around.premium.get(), around.exported.get(), around.canvas.get(), around.hudRoot.get()})
      if (auto cell = FindRect(host, name)) return cell;
    return nullptr;
  };
  for (int index = 0; index < CospMax; ++index) {
    auto cell = find(kCostumeNames[index]);
    // Only costume 0 has a second name, and it is tried before a cell is built.
    if (!cell && index == 0) cell = find("Cosp_Pathos");
    if (!cell) cell = EnsureCostumeHost(index, around);
    if (cell && cell->rect) Bind(*cell, {Costume, index});
  }
}

void InventorySlots::BindPremiumCells(Node& premium) {
  BindPremiumRun(premium, "EquipmentSlots", kFirstPremiumCostume, {Costume, 0}, CospMax);
  // Both magic bags share one container, the second following the first. Its cell 0 is called 28 +
  // MbagMax and becomes MagicBag index MbagMax.
  for (int bag = 0; bag < MbagCount; ++bag)
    BindPremiumRun(premium, kMagicGrids[bag], kFirstPremiumMagic + bag * MbagMax, {MagicBag, bag * MbagMax}, MbagMax);
}

// Node numbers and slot indexes run side by side: from 14 on, the cell "17" becomes costume 3. A
// missing host or cell leaves its slots unbound.
void InventorySlots::BindPremiumRun(Node& premium, std::string_view hostName, int firstNumber, SlotRef first,
                                    int count) {
  const auto host = FindNamed(premium, hostName);
  for (int i = 0; i < count; ++i) {
    const auto cell = FindRect(host.get(), std::to_string(firstNumber + i));
    if (!cell) continue;
    for (const auto& lock : FindElements(*cell, "Lock", {.by = By::Name, .fold = Case::Exact})) lock->SetActive(false);
    Bind(*cell, {first.container, first.index + i});
  }
}

// Unlike the premium window, each grid here counts from 0 again, so "2" in the second grid is
// MagicBag index MbagMax + 2.
void InventorySlots::BindCosplayMagic(Node& panel) {
  for (int bag = 0; bag < MbagCount; ++bag) {
    const auto grid = FindNamed(panel, kMagicGrids[bag]);
    for (int i = 0; grid && i < MbagMax; ++i)
      if (const auto cell = grid->Child(std::to_string(i)); cell && cell->rect)
        Bind(*cell, {MagicBag, bag * MbagMax + i});
  }
}
