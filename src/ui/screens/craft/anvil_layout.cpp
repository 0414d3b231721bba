/*
 * Connects an upgrade window to its slots, buttons and texts, and paints them from an
 * UpgradeSlots. WireGroup serves a group of the HUD and WireAnvil an exported layout; both fill
 * the same item, material, bag and gold members, so Paint works for either once one of them has
 * run. Slots are made through Slot, which also adds the hover component. Buttons and hovering
 * report through the Actions given to the constructor.
 */
#include "ui/screens/craft/anvil_layout.h"

#include "boot/ui_fonts.h"
#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/uif/uif_builder.h"

// Tells when a mouse rests on a slot. A finger taps instead, except on the result, where a tap closes the box.
class AnvilSlotHover : public PointerComponent {
 public:
  AnvilLayout::Actions actions;
  Ref<Component> owner;

  void OnPointerEnter(PointerEvent& event) {
    // Needs a SlotCell on the same node, as Counts does for a finger; Slot calls MakeSlot before
    // it adds this component.
    if (Counts(event)) actions.pointAt(*node().Get<SlotCell>());
  }
  void OnPointerExit(PointerEvent& event) {
    if (Counts(event)) actions.pointAway();
  }

 private:
  bool Counts(const PointerEvent& event) const {
    // Ids below 0 belong to the mouse, so a finger, with 0 or more, counts on the result slot
    // only. A drag never counts, and nothing is reported once the owner is gone.
    return owner && !event.dragging && (event.id < 0 || node().Get<SlotCell>()->kind == AnvilLayout::Result);
  }
};

namespace {

constexpr FindOptions kByName{.by = By::Name, .fold = Case::Exact};
// A pitch of 47 with cells of 44 leaves gaps of 3 units.
constexpr float kBagCell = 44, kBagPitch = 47;
constexpr Vec2 kBagMargin{2, 4};
constexpr float kAnvilGoldSize = 15, kAnvilGoldScale = 0.62f, kCaptionSize = 12;
constexpr Look kCountLabel{.text = kWhite, .size = 11, .style = FontStyle::Bold, .align = Align::Right};

// An image without a sprite only marks a place.
Ref<Node> WithoutPlaceholder(Ref<Node> area) {
  if (const auto image = PartOf<Image>(area); image && !image->sprite) image->color = kClear;
  return area;
}

void StyleCaption(Text& text) {
  text.font = QelUiFonts::Bold();
  text.size = kCaptionSize;
  text.style = FontStyle::Bold;
  text.align = Align::Center;
  text.color = kWhite;
  text.wrap = text.cut = text.hit = false;
  text.node().rect->SetScale(Vec2(1));
  QelUifBuilder::EnsureTextOutline(text);
}

void StyleAnvilChrome(Node& root) {
  for (std::string_view name : {"Upgrade", "Previe", "cancel", "Confirm"})
    for (const auto& button : FindElements(root, name, kByName)) button->Each<Text>(StyleCaption);
}

}  // namespace

AnvilLayout::AnvilLayout(SlotHost& host, Component& owner, Actions actions)
    : _host(&host), _owner(owner), _actions(std::move(actions)) {}

LayoutSlot AnvilLayout::Slot(Ref<Node> area, SlotKind kind, int index, Ref<Text> count) const {
  const LayoutSlot slot(area, count);
  // A layout may lack the area; the empty slot is returned before anything dereferences it.
  if (!slot) return slot;
  MakeSlot(*area, *_host, *_owner, kind, index);
  auto& hover = area->Need<AnvilSlotHover>();
  hover.actions = _actions;
  hover.owner = _owner;
  return slot;
}

// ---- A group of the HUD's layout

void AnvilLayout::WireGroup(Node& root) {
  WireButton(FindElement(root, "btn_ok"), *_owner, _actions.upgrade);
  for (std::string_view id : {"btn_close", "btn_cancel"}) WireButton(FindElement(root, id), *_owner, _actions.close);
  _gold = FindElement<Text>(root, "text_gold");
  QelUiGoldLabels::Apply(root);
  _item = Slot(FindElement(root, "a_upgrade"), Upgrade, 0);
  // This one is not kept in _result, so ShowResult doesn't reach it. It is painted empty once, and
  // index -1 ties it to no place in the bag.
  Slot(FindElement(root, "a_result"), Bag, -1).Paint(0);
  for (int i = 0; i < UpgradeSlots::ReqSlots; ++i)
    _materials[size_t(i)] = Slot(FindElement(root, fmt::format("a_m_{}", i)), Mat, i);
  for (int i = 0; i < kBagSlots; ++i)
    _bag[size_t(i)] = Slot(FindElement(root, fmt::format("a_slot_{}", i)), Bag, i,
                           FindElement<Text>(root, fmt::format("s_count_{}", i)));
}

// ---- An exported layout

void AnvilLayout::WireAnvil(Node& root) {
  // Found before the buttons are wired, because WireAnvilButtons hands it to their actions and
  // tells by it which "cancel" belongs to the question.
  _areYouSure = root.Find("AreYouSure");
  HideAreYouSure();
  SetActive(root.Find("UpgradeRate"), false);
  WireAnvilSlots(root);
  _gold = PartBelow<Text>(root.Find("TextGoldValue"));
  if (_gold) {
    QelUiGoldLabels::StyleText(*_gold, kAnvilGoldSize, Align::Right);
    _gold->node().rect->SetScale(Vec2(kAnvilGoldScale));
  }
  QelUiGoldLabels::Apply(root);
  _needCoins = PartBelow<Text>(root.Find("NeedCoins"));
  WireAnvilButtons(root);
  StyleAnvilChrome(root);
}

void AnvilLayout::WireAnvilSlots(Node& root) {
  if (const auto slots = root.Find("Slots")) {
    // Child "0" holds the item to upgrade and the materials follow from "1", so material i lies in
    // area i + 1.
    const auto area = [&](int number) { return WithoutPlaceholder(QelSafeArea::Find(*slots, std::to_string(number))); };
    _item = Slot(area(0), Upgrade, 0);
    for (int i = 0; i < UpgradeSlots::ReqSlots; ++i) _materials[size_t(i)] = Slot(area(i + 1), Mat, i);
  }
  _preview = Slot(root.Find("AnvilItemOutPreviev"), Preview, -1);
  _outHint = root.Find("AnvilisOut?");
  _result = Slot(root.Find("GecenItem"), Result, -1);
  if (const auto box = _result ? _result.node().Get<Image>() : nullptr) box->color = kClear;
  if (const auto items = root.Find("Items")) EnsureAnvilBagSlots(*items);
}

void AnvilLayout::EnsureAnvilBagSlots(Node& items) {
  WithoutPlaceholder(items);
  WithoutPlaceholder(items.Parent());
  // An active grid would arrange the children itself and undo the positions set below.
  if (const auto grid = items.Get<Grid>()) grid->SetEnabled(false);
  for (int i = 0; i < kBagSlots; ++i) {
    const std::string name = fmt::format("a_slot_{}", i);
    const std::string countName = fmt::format("s_count_{}", i);
    // Cells that the layout brings along are used; only the missing ones are made, with the same
    // names for cell and count label, so that the code below treats both alike.
    Ref<Node> area = QelSafeArea::Find(items, name);
    if (!area) {
      const Panel made = Panel(items, *_owner).AddBox(name, {}, {.color = kClear});
      QelUifBuilder::EnsureTextOutline(made.AddLabel(countName, Pinned({1, 0}, {-2, 1}, 28, 14), "", kCountLabel));
      area = made.node();
    }
    // The remainder gives the column and the whole division the row. The cell in column 2 of row 1
    // lies at (2 + 2 * 47, 4 + 47) = (96, 51).
    const Vec2 at = kBagMargin + kBagPitch * Vec2(i % kBagColumns, i / kBagColumns);
    At(at.x, at.y, kBagCell, kBagCell).Put(area->Need<UiRect>());
    _bag[size_t(i)] = Slot(WithoutPlaceholder(area), Bag, i, PartBelow<Text>(QelSafeArea::Find(*area, countName)));
  }
}

// The layout's own "Upgrade" button shows the question.
void AnvilLayout::WireAnvilButtons(Node& root) {
  // The action holds its own Ref to the question and not this, so it doesn't depend on the
  // AnvilLayout staying where it is.
  const auto hideQuestion = [question = _areYouSure] { SetActive(question, false); };
  if (_areYouSure) MarkQuestion(*_areYouSure, hideQuestion);
  WireButton(root.Find("Previe"), *_owner, _actions.preview);
  WireButton(root.Find("ButtonClose"), *_owner, _actions.close);
  WireButton(root.Find("Confirm"), *_owner, [hideQuestion, upgrade = _actions.upgrade] {
    // The question goes first, so that it doesn't stand over whatever the upgrade starts.
    hideQuestion();
    upgrade();
  });
  // Several nodes share this name. One inside the question only hides the question, and the others
  // close the window.
  for (const auto& cancel : FindElements(root, "cancel", kByName)) {
    const bool ofQuestion = _areYouSure && cancel->IsWithin(*_areYouSure);
    WireButton(cancel, *_owner, ofQuestion ? hideQuestion : _actions.close);
  }
}

void AnvilLayout::HideAreYouSure() const { SetActive(_areYouSure, false); }

// ---- Painting

UpgradeSlots::Present AnvilLayout::MaterialSlots() const {
  // Each flag tells whether this layout has a slot for that material, not whether an item lies in
  // it.
  UpgradeSlots::Present present;
  std::ranges::transform(_materials, present.begin(), [](const LayoutSlot& slot) { return bool(slot); });
  return present;
}

void AnvilLayout::Paint(const UpgradeSlots& slots) const {
  _item.Paint(slots.Item().ItemId());
  for (int i = 0; i < UpgradeSlots::ReqSlots; ++i) _materials[size_t(i)].Paint(slots.Material(i).ItemId());
  // The stacks come from the player's bag itself; the second argument marks those already placed
  // in the upgrade slots.
  for (int i = 0; i < kBagSlots; ++i) _bag[size_t(i)].PaintStack(ItemAtBag(i), slots.IsPlaced(i));
  // Gold is read only at this moment, so a change of it shows after the next Paint.
  if (_gold) _gold->Set(Grouped(QelPlayerState::Current().Gold));
  const uint32_t price = slots.EstimateNeedCoins();
  // A price of 0 leaves the text blank instead of showing a zero.
  if (_needCoins) _needCoins->Set(price ? Grouped(price) : "");
}

void AnvilLayout::ShowPreview(uint32_t itemId) const {
  _preview.Paint(itemId);
  // Item 0 means there is nothing to preview: the slot is hidden and the hint shows, so one of the
  // two is visible at a time.
  if (_preview) _preview.node().SetActive(itemId != 0);
  SetActive(_outHint, itemId == 0);
}

void AnvilLayout::ShowResult(uint32_t itemId) const {
  _result.Paint(itemId);
  if (_result) _result.node().SetActive(itemId != 0);
}
