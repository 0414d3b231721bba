/*
 * Gives the market windows shared ways to find parts, wire buttons, copy templates and draw items.
 * To draw a slot, FillSlotVisual picks the icon area, PaintItemIcon puts the texture there, and
 * the label and badge follow. Textures are looked up by an icon key taken from the item database,
 * and ItemSprite caches the sprites it makes from them. Spawn records its copies in the caller's
 * list so that the next rebuild can destroy them.
 */
#include "ui/screens/market/pazar_util.h"

#include "engine/base/log.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "net/records/merchant_records.h"
#include "ui/core/item_cover.h"
#include "ui/core/ui_icons.h"

namespace QelmPazarUtil {
namespace {

// The item's own id stands in when the item is unknown or has no icon id: item 7 with icon 3 gives
// 3, with icon 0 it gives 7.
uint32_t IconKey(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && item.IconId() != 0 ? item.IconId() : itemId;
}

QelUiIcons::Icon IconOf(uint32_t itemId) {
  const uint32_t key = IconKey(itemId);
  const auto icon = QelUiIcons::GetItemIcon(key);
  // A second lookup by item id makes sense only if the key was a different number.
  return icon || key == itemId ? icon : QelUiIcons::GetItemIcon(itemId);
}

// A share of 0.08 puts the anchors at 0.08 and 0.92, so the rect fills 84% of its parent each way
// and follows its size.
void Inset(UiRect& rect, float share) { rect.SetAnchors(Vec2(share), Vec2(1 - share)).SetOffsets(Vec2(0), Vec2(0)); }

Ref<Node> IconArea(Node& slot) {
  if (const auto area = slot.Find("0")) return area;
  if (const auto area = slot.Find("itemIcon")) return area;
  return slot.Get<Image>() || slot.Get<TexImage>() ? &slot : nullptr;
}

// An existing icon is reused before a new one is made. The new node is named "Icon", so the next
// call finds it and repainting doesn't pile up nodes.
TexImage& RawIconOf(Node& area) {
  constexpr float kNewIconInset = 0.08f;
  if (const auto child = area.Child("Icon")) return child->Need<TexImage>();
  if (const auto own = area.Get<TexImage>()) return *own;
  Node& made = Node::Create("Icon", &area);
  Inset(made.Add<UiRect>(), kNewIconInset);
  return made.Add<TexImage>();
}

}  // namespace

Ref<Node> FindNamed(Ref<Node> root, std::string_view name) { return root ? root->Find(name) : nullptr; }

Ref<Button> FindButton(Ref<Node> root, std::string_view name) {
  Ref<Button> found;
  if (!root) return found;
  root->Each<Button>([&](Button& button) {
    // The walk goes on after a match, so the check of found keeps the first one.
    if (!found && button.node().Named(name)) found = button;
  });
  return found;
}

Ref<Button> SlotButton(Ref<Node> slot) {
  if (!slot) return nullptr;
  if (const auto area = slot->Child("0"); area && area->Get<Button>()) return area->Get<Button>();
  return slot->Below<Button>();
}

bool WireButton(Ref<Node> root, std::string_view name, std::function<void()> action, bool optional) {
  const auto button = FindButton(root, name);
  if (!button) {
    if (!optional) LogWarning("[Pazar] Button '{}' not found under '{}'", name, root ? root->Name() : "null");
    return false;
  }
  // Both are cleared, so neither a click stored with the button nor an earlier handler runs beside
  // the new action. An empty action leaves the button doing nothing.
  button->storedClick.clear();
  button->onClick.Clear();
  if (action) button->onClick.Add(*button, std::move(action));
  return true;
}

void SetTextUnder(Ref<Node> root, std::string_view name, std::string_view text) {
  const auto child = FindNamed(root, name);
  if (const auto label = child ? child->Get<Text>() : nullptr) label->Set(text);
}

Node& Spawn(Node& original, Node& parent, std::string_view name, std::vector<Ref<Node>>& spawned) {
  // The copy stays inactive until it is renamed, so whatever runs on activation sees the new name.
  // The caller's own setup comes after activation.
  Ref<Node> copy = Copy(original, &parent, CopyAs::Inactive);
  copy->SetName(name);
  copy->SetActive(true);
  return *spawned.emplace_back(copy);
}

std::string ItemName(uint32_t itemId) {
  std::string name = QelItemDatabase::Resolve(itemId).DisplayName();
  return name.empty() ? std::to_string(itemId) : name;
}

int ItemPlus(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return itemId != 0 && item.Ok() ? item.ResolvePlus() : 0;
}

std::shared_ptr<Sprite> ItemSprite(uint32_t itemId) {
  // Keyed by icon, so items with the same icon share a sprite. A missing icon isn't stored and is
  // looked up again at the next call.
  static std::map<uint32_t, std::shared_ptr<Sprite>> iconCache;
  if (itemId == 0) return nullptr;
  const uint32_t key = IconKey(itemId);
  if (const auto known = iconCache.find(key); known != iconCache.end()) return known->second;
  const auto icon = IconOf(itemId);
  if (!icon) return nullptr;
  const Rect uv = QelUiIcons::UvFor(icon);
  const Vec2 pixels(icon->Width(), icon->Height());
  // Turns shares of the texture into pixels: on a width of 512, a position of 0.5 and a size of
  // 0.25 become 256 and 128.
  return iconCache[key] = Sprite::Make(icon, Rect{.pos = uv.pos * pixels, .size = uv.size * pixels});
}

std::string PriceText(int64_t price, uint8_t priceType) {
  return fmt::format("{} {}", Grouped(price), QelMerchantCurrency::Label(priceType));
}

void FillSlotVisual(Ref<Node> slot, uint32_t itemId, std::string_view countText) {
  if (!slot) return;
  if (const auto area = IconArea(*slot)) {
    if (area != slot) StretchIconToSlot(area);  // a slot that is its own icon keeps its place in the window
    PaintItemIcon(area, itemId);
    QelItemCover::Apply(*area, itemId);
  }
  std::string label(countText);
  // A count text wins over the upgrade level. Without one, an item at level 7 shows "+7", and at
  // level 0 the label is empty and the badge is hidden.
  if (const int plus = label.empty() ? ItemPlus(itemId) : 0; plus > 0) label = fmt::format("+{}", plus);
  SetTextUnder(slot, "value", label);
  if (const auto badge = slot->Find("Arti_amount")) badge->SetActive(!label.empty());
}

void PaintItemIcon(Ref<Node> area, uint32_t itemId) {
  TexImage* icon = EnsureSlotRawIcon(area);
  if (!icon) return;
  if (&icon->node() != area.get()) StretchIconToSlot(icon->node());
  // Item 0 clears the icon and leaves the ground as it is.
  if (itemId == 0) return QelUiIcons::Put(*icon, nullptr);
  QelUiIcons::Put(*icon, IconOf(itemId));
  // The area's own picture is made transparent so that it doesn't show behind the icon.
  if (const auto ground = area->Get<Image>()) {
    ground->sprite = nullptr;
    ground->color = kWhite.WithAlpha(0);
  }
}

TexImage* EnsureSlotRawIcon(Ref<Node> area) {
  if (!area) return nullptr;
  TexImage& icon = RawIconOf(*area);
  // Lets taps pass through the icon to what lies below it.
  icon.hit = false;
  return &icon;
}

void StretchIconToSlot(Ref<Node> node) {
  constexpr float kInset = 0.04f;
  if (node && node->rect) Inset(*node->rect, kInset);
}

}  // namespace QelmPazarUtil
