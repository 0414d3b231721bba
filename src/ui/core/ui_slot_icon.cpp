/*
 * Finds the slot that an id, a band and a side point to and fills it with an item's icon, cover
 * and marks. FindArea narrows the areas sharing an id to one, and the Set that takes an id passes
 * it on to the Set that takes an area. The child nodes of a slot are looked up by name and made at
 * first need, so repeated calls reuse them.
 */
#include "ui/core/ui_slot_icon.h"

#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "model/items/stack_rules.h"
#include "ui/core/item_cover.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_icons.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/uif_builder.h"

namespace QelUiSlotIcon {
namespace {

// With areas at heights 300, 260 and 100 the upper band reaches down to 220 and keeps the first
// two.
constexpr float kBandHeight = 80;
constexpr float kIconInset = 0.08f;

struct Mark {
  const char* name;
  Place place;
  Align align;
  Color color;
};
constexpr Mark kPlus{"Plus", Stretched(1, 1, 1, 1), Align::UpperRight, {1, 0.92f, 0.2f}};
constexpr Mark kCount{"Count", Stretched(2, 1, 2, 1), Align::LowerRight, {1, 0.95f, 0.55f}};

// The look is set only when the mark is made; one that is found comes back unchanged.
Text* EnsureMark(Node& area, const Mark& mark) {
  if (auto there = QelSafeArea::Find(area, mark.name)) return there->Get<Text>().get();
  auto& text = Node::Create(mark.name, &area).Add<Text>();
  mark.place.Put(*text.node().rect);
  text.size = 12;
  text.style = FontStyle::Bold;
  text.align = mark.align;
  text.color = mark.color;
  text.hit = text.wrap = false;
  QelUifBuilder::EnsureTextOutline(text);
  return &text;
}

float Height(const Ref<Node>& area) { return area->rect->Pos().y; }

// Of the areas in the band the one with the lowest rank is meant.
float Rank(const Node& area, Band band, Side side) {
  const Vec2 pos = area.rect->Pos();
  // A side outranks the band. Right negates x, so of areas at 40 and 200 the one at 200 has the
  // lowest rank.
  if (side != Side::Any) return side == Side::Left ? pos.x : -pos.x;
  if (band != Band::Any) return band == Band::Lower ? pos.y : -pos.y;
  return 0;
}

}  // namespace

Ref<Node> FindArea(Node& root, std::string_view id, Band band, Side side) {
  auto areas = FindElements(root, id);
  // Height and Rank read the rect unchecked, so areas without one must go first.
  std::erase_if(
      areas, [](auto& area) { return !area->rect || !EqualFold(area->template Get<QelUiElement>()->uiType, "area"); });
  if (areas.empty()) return nullptr;
  // Both limits are taken before the list is cut, from all areas left.
  const float top = Height(std::ranges::max(areas, {}, Height));
  const float bottom = Height(std::ranges::min(areas, {}, Height));
  std::erase_if(areas, [&](const Ref<Node>& area) {
    if (band == Band::Upper) return Height(area) < top - kBandHeight;
    return band == Band::Lower && Height(area) > bottom + kBandHeight;
  });
  return *std::ranges::min_element(areas, {}, [&](const Ref<Node>& area) { return Rank(*area, band, side); });
}

void Set(Node& root, std::string_view id, uint32_t itemId, Band band, Side side) {
  if (auto area = FindArea(root, id, band, side)) Set(*area, itemId);
}

void Set(Node& area, uint32_t itemId) {
  QelUiIcons::Put(EnsureIcon(area), itemId ? QelUiIcons::OfItem(itemId) : nullptr);
  QelItemCover::Apply(area, itemId);
}

TexImage& EnsureIcon(Node& area) {
  Ref<TexImage> icon = area.Below<TexImage>();
  if (!icon || !icon->node().Named("Icon")) {
    // Another picture below the slot is not taken for the icon; the name decides.
    const auto child = QelSafeArea::Find(area, "Icon");
    icon = (child ? *child : Node::Create("Icon", &area)).Need<TexImage>();
    if (!child) icon->node().rect->SetAnchors(Vec2(kIconInset), Vec2(1 - kIconInset)).SetOffsets({0, 0}, {0, 0});
    if (!child) icon->SetEnabled(false);
  }
  icon->hit = false;
  return *icon;
}

Text* EnsurePlus(Node& area) { return EnsureMark(area, kPlus); }
Text* EnsureCount(Node& area) { return EnsureMark(area, kCount); }

int MarkCount(uint32_t itemId, int count, int durability) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!itemId || !item.IsStackable()) return 0;
  // A single item may show its durability instead: count 1, durability 50, a maximum of 1 and no
  // plus label give 50. With count 5 the result stays 5.
  if (count < 2 && item.MaxDurability() <= 1 && StackRules::ResolvePlusLabel(itemId).empty()) count = durability;
  return count < 2 ? 0 : count;
}

void WriteMarks(Node& area, uint32_t itemId, int stackCount) {
  WriteSlotLabel(EnsurePlus(area), StackRules::ResolvePlusLabel(itemId));
  WriteSlotLabel(EnsureCount(area), itemId ? StackSize(stackCount) : "");
}

}  // namespace QelUiSlotIcon
