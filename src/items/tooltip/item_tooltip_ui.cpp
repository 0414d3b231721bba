/*
 * Shows item details in one shared panel that is filled anew for each item. Ensure builds it
 * hidden; the Show variants differ in the lines, place and action they hand to ShowLines, which
 * stores that state, fills the rows, rebuilds the layout and then places the panel. A stored
 * action is what pins the tooltip and brings up its buttons, so Hide has to drop it. LateUpdate
 * keeps a docked panel beside its window and closes the tooltip on Escape or, when it is not
 * pinned, on a new press.
 */
#include "items/tooltip/item_tooltip_ui.h"

#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/base/clock.h"
#include "engine/platform/input.h"
#include "kit/amount_text.h"
#include "model/texts/zarn_tables.h"
#include "ui/core/kit/escape_key.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/hotkeys/hotkey_hud.h"

namespace {

constexpr int kOrder = 8000;
constexpr float kWidth = 320;
constexpr float kMargin = 8;      // to the edges of the screen
constexpr float kDockGap = 12;    // to the window
constexpr float kHotkeyGap = 10;  // pixels to the skill buttons
constexpr Vec2 kBesideTouch{16, 8};

constexpr Color kGround{0.16f, 0.12f, 0.08f};
constexpr Color kBuyColor{0.22f, 0.45f, 0.22f, 0.95f}, kCancelColor{0.45f, 0.18f, 0.16f, 0.95f};
constexpr Color kMerchantPrice{1, 0.86f, 0.28f};

// Content that has the classic interface's textures shows a part of them instead of the kit's frames.
struct ClassicArt {
  std::initializer_list<const char*> paths;
  Rect uv;
};
const ClassicArt kClassicGround{.paths = {"UI/CoItemInfo/textures/ui_message", "UI/KaStateBar/textures/ui_message",
                                          "UI/ElStateBar/textures/ui_message", "UI/KaInventory/textures/ui_message"},
                                .uv = {.pos = {0.775390625f, 0.875f}, .size = {0.09765625f, 0.099609375f}}};
const ClassicArt kClassicButton{
    .paths = {"UI/KaPersonalTradeEdit/textures/ui_ka_statebar", "UI/KaStateBar/textures/ui_ka_statebar",
              "UI/KaMsgOutput/textures/ui_ka_statebar", "UI/ElPersonalTradeEdit/textures/ui_el_statebar",
              "UI/ElStateBar/textures/ui_el_statebar"},
    .uv = {.pos = {0.646484375f, 0.681640625f}, .size = {0.189453125f, 0.056640625f}}};

// Takes the first path that loads; when none does, the box keeps the frame it was built with.
void UseClassicArt(Node& box, const ClassicArt& art) {
  for (const char* path : art.paths) {
    const auto texture = QelPack::Load<Texture>(path);
    if (!texture) continue;
    const Vec2 size(texture->Width(), texture->Height());
    Image& image = *box.Get<Image>();
    // Turns fractions into texels: on a texture 1024 wide the ground's x is 794 and its width 100,
    // which gives 794.25 and 99.5. The quarter texel left out on each side keeps filtering from
    // drawing in neighbouring art.
    image.sprite = Sprite::Make(texture, Rect{.pos = art.uv.pos * size + 0.25f, .size = art.uv.size * size - 0.5f});
    image.kind = Image::Kind::Simple;
    image.color = kWhite;
    return;
  }
}

Stack& AddRowLayout(Node& node, float spacing) {
  auto& stack = node.Add<Stack>();
  stack.vertical = false;
  stack.spacing = spacing;
  stack.align = {0, 0.5f};
  stack.controlWidth = true;
  stack.controlHeight = true;
  return stack;
}

Rect ScreenRectOf(const UiRect& rect) {
  const auto corners = rect.Corners();
  const Vec2 low = glm::min(corners[0], corners[2]);
  return {.pos = low, .size = glm::max(corners[0], corners[2]) - low};
}

bool PressBegan() {
  return Input::MousePressed(0) ||
         std::ranges::any_of(Input::Touches(), [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
}

}  // namespace

QelItemTooltipUi& QelItemTooltipUi::Ensure(Node* canvasRoot) {
  if (auto* there = Instance()) {
    // An instance without a panel cannot be filled, so its node is destroyed and a new host built.
    if (there->_panel) return *there;
    Destroy(there->node());
  }
  Node& host = Node::Create("ItemTooltipHost", canvasRoot);
  host.Add<UiRect>();
  auto& made = Singleton::Ensure(&host);
  made.Build();
  made.Hide();
  return made;
}

void QelItemTooltipUi::Build() {
  _panel = Panel(node(), *this).AddBox("Base_Iteminfo", Centred(kWidth, 40), look::Framed(kGround));
  UseClassicArt(_panel.node(), kClassicGround);
  // The rim is a child of the panel too; without this the stack would lay it out like a row.
  _panel.node().Child("Rim")->Add<LayoutItem>().ignore = true;
  _panel.node().Add<HearsEscape>();
  auto& stack = _panel.node().Add<Stack>();
  stack.padding = {.left = 12, .bottom = 10, .right = 12, .top = 10};
  stack.spacing = 1;
  stack.controlWidth = true;
  stack.expandWidth = true;
  stack.controlHeight = true;
  _panel.node().Add<Fitter>().height = true;
  BuildActions();
}

void QelItemTooltipUi::BuildActions() {
  _actions = _panel.AddGroup("ShopActions", Tall(32));
  Stack& stack = AddRowLayout(_actions.node(), 8);
  stack.expandWidth = true;
  stack.padding.top = 4;
  const auto addButton = [this](std::string_view caption, Color color, Action action) -> Node& {
    Node& button =
        _actions.AddButton(caption, Tall(29), caption, look::Framed(color, {.text = kWhite, .size = 12}), action)
            .node();
    UseClassicArt(button, kClassicButton);
    auto& item = button.Add<LayoutItem>();
    item.minimum = {90, 28};
    item.preferred = {90, 29};
    item.flexible.x = 1;
    return button;
  };
  // Kept because ShowLines sets this caption on each call. Cancel hides the tooltip without
  // running the action.
  _buyLabel = addButton("Buy", kBuyColor, [this] { RunAction(); }).Below<Text>();
  addButton("Cancel", kCancelColor, [this] { Hide(); });
}

QelItemTooltipUi::Row QelItemTooltipUi::BuildRow(size_t index) {
  const bool title = index == 0;
  const Panel row = _panel.AddGroup(fmt::format("string_{}", index), Tall(16));
  AddRowLayout(row.node(), 4);
  row.node().Add<LayoutItem>().minimum.y = title ? 18 : 16;
  // Rows are made after the buttons, so the button group is moved back to the end to stay below
  // them.
  _actions.node().SetIndex(-1);

  TexImage& icon = row.AddImage("icon", At(0, 0, 16, 16));
  auto& iconSize = icon.node().Add<LayoutItem>();
  iconSize.minimum = Vec2(16);
  iconSize.preferred = Vec2(16);

  Text& label = row.AddParagraph("label", Tall(14), "", {.size = title ? 13.f : 11.f});
  label.cut = false;
  auto& labelSize = label.node().Add<LayoutItem>();
  labelSize.minimum.y = title ? 18 : 14;
  labelSize.flexible.x = 1;
  return {.node = row.node(), .icon = icon, .label = label};
}

// Rows are made once and reused: 10 lines after 14 leave the last 4 rows hidden. Lines past
// MaxLines get no row and are not shown.
void QelItemTooltipUi::Fill(const TooltipLines& lines) {
  while (_rows.size() < std::min(lines.size(), MaxLines)) _rows.push_back(BuildRow(_rows.size()));
  for (size_t i = 0; i < _rows.size(); ++i) {
    const Row& row = _rows[i];
    row.node->SetActive(i < lines.size());
    if (i >= lines.size()) continue;
    const QelTooltipLine& line = lines[i];
    row.label->Set(line.Text);
    row.label->color = line.Color;
    row.label->rich = line.RichText || QelZarnTables::UsesEngineRichText(line.Text);
    row.label->align = line.Center && !line.Icon ? Align::Center : Align::Left;
    QelUiFonts::WarmForText(line.Text, FontStyle::Plain);
    row.icon->node().SetActive(bool(line.Icon));
    QelUiIcons::Put(*row.icon, line.Icon);
  }
}

// ---- Showing

void QelItemTooltipUi::Show(const TooltipItem& item, Vec2 screenPos, bool dock) {
  ShowLines(QelItemTooltipBuilder::Build(item), screenPos, dock);
}

void QelItemTooltipUi::ShowShop(uint32_t itemId, Vec2 screenPos, Action onBuy) {
  ShowLines(QelItemTooltipBuilder::BuildShop(itemId), screenPos, true, std::move(onBuy));
}

void QelItemTooltipUi::ShowAction(uint32_t itemId, Vec2 screenPos, std::string_view actionLabel, Action onAction) {
  ShowLines(QelItemTooltipBuilder::Build({.itemId = itemId}), screenPos, false, std::move(onAction), actionLabel);
}

void QelItemTooltipUi::ShowMerchant(uint32_t itemId, uint32_t price, std::string_view currency, Vec2 screenPos,
                                    Action onBuy) {
  // Durability is given as 0 because the default of -1 would mean that it is not known.
  TooltipLines lines = QelItemTooltipBuilder::Build({.itemId = itemId, .durability = 0});
  if (price) {
    lines.push_back({.Text = fmt::format("Price : {} {}", Grouped(price), currency.empty() ? "Vuvi" : currency),
                     .Color = kMerchantPrice});
  }
  ShowLines(lines, screenPos, true, std::move(onBuy));
}

void QelItemTooltipUi::ShowLines(const TooltipLines& lines, Vec2 screenPos, bool dock, Action onBuy,
                                 std::string_view actionLabel) {
  // A plain tooltip must not push aside a pinned one, while a new action may replace the old.
  if (!_panel || (IsPinned() && !onBuy)) return;
  _onBuy = std::move(onBuy);
  _screenPos = screenPos;
  _docked = dock;
  _shownFrame = Clock::Frame();
  _buyLabel->Set(actionLabel.empty() ? "Buy" : actionLabel);
  _actions.node().SetActive(IsPinned());
  Fill(lines);
  node().SetActive(true);
  PrepareHost();
  // Place needs the panel's size, which is settled only once the new rows have been laid out.
  ui::Rebuild(*_panel.node().rect);
  Place();
}

void QelItemTooltipUi::HideAny() {
  if (auto* there = Instance()) there->Hide();
}

void QelItemTooltipUi::Hide() {
  _onBuy = nullptr;
  _docked = false;
  node().SetActive(false);
}

void QelItemTooltipUi::RunAction() {
  // Taken out first because Hide clears _onBuy. Hiding before the call lets the action open
  // another tooltip without it being closed straight after.
  const Action action = std::move(_onBuy);
  Hide();
  if (action) action();
}

void QelItemTooltipUi::LateUpdate() {
  if (!_panel) return;
  if (_docked) Place();
  // The press that opened the tooltip can still count as new in the same frame, so that frame is
  // left out. Escape closes a pinned one as well.
  if (Input::Pressed(Key::Escape) || (!IsPinned() && Clock::Frame() != _shownFrame && PressBegan())) Hide();
}

// ---- Placing

// The host covers the whole root canvas and lies above all its windows.
void QelItemTooltipUi::PrepareHost() {
  const auto canvas = node().Parent() ? node().Parent()->Above<Canvas>() : nullptr;
  if (canvas && node().Parent() != &canvas->Root()->node()) node().SetParent(&canvas->Root()->node());
  // MoveInside counts from the middle of the host, so the pivot has to stay centred.
  node().rect->Stretch().SetPivot(Vec2(0.5f)).SetScale(Vec2(1));
  node().SetIndex(-1);
  auto& layer = node().Need<Canvas>();
  layer.ownOrder = true;
  layer.order = kOrder;
}

void QelItemTooltipUi::Place() {
  const UiRect& host = *node().rect;
  if (_docked && _dockAnchor && _dockAnchor->node().Active()) {
    const Vec2 windowTopLeft = host.ToLocal(_dockAnchor->Corners()[1]);
    // Pivot {1, 1} puts the tooltip's top right corner 12 to the left of the window's top left
    // corner.
    MoveInside({1, 1}, NudgeOffHotkeys(windowTopLeft - Vec2(kDockGap, 0)));
  } else {
    MoveInside({0, 1}, host.ToLocal(_screenPos + kBesideTouch));
  }
}

// A tooltip that is larger than the screen keeps its top in view.
void QelItemTooltipUi::MoveInside(Vec2 pivot, Vec2 position) {
  UiRect& panel = *_panel.node().rect;
  const Vec2 limit = node().rect->Local().size / 2.f - kMargin;
  const Vec2 size = panel.Size();
  // With a host of 1280 x 720 the limit is (632, 352). A panel of 320 x 200 with pivot {0, 1} at
  // (500, 0) has its low corner at (500, -200); x is cut to 632 - 320 = 312, so the right edge
  // ends at the margin. The upper bound is applied last, which is why the top wins when the panel
  // is too tall.
  const Vec2 low = glm::min(glm::max(position - size * pivot, -limit), limit - size);
  panel.SetPivot(pivot).SetPos(low + size * pivot);
}

// Above the skill buttons when there is room, else to their left.
Vec2 QelItemTooltipUi::NudgeOffHotkeys(Vec2 position) {
  const auto* hotkeys = QelHotkeyHud::Instance();
  const Ref<UiRect> cluster = hotkeys ? hotkeys->SkillCluster() : nullptr;
  if (!cluster || !cluster->node().Active()) return position;
  const UiRect& host = *node().rect;
  // The panel is moved to the wanted place just to measure it on the screen; MoveInside sets the
  // final position afterwards.
  const Rect tip = ScreenRectOf(_panel.node().rect->SetPivot({1, 1}).SetPos(position));
  const Rect keys = ScreenRectOf(*cluster);
  if (!glm::all(glm::lessThan(keys.pos, tip.Max())) || !glm::all(glm::lessThan(tip.pos, keys.Max()))) return position;

  // Both shifts are in screen pixels. A tip from y 100 to 300 over keys that end at 250 needs 250
  // + 10 - 100 = 160 upwards. Dividing by the host's scale turns that into its own units. If
  // neither direction has room, the overlap stays.
  const float up = keys.Max().y + kHotkeyGap - tip.pos.y;
  const float left = tip.Max().x + kHotkeyGap - keys.pos.x;
  if (tip.Max().y + up <= ScreenRectOf(host).Max().y - kMargin) return position + Vec2(0, up) / host.WorldScale();
  if (tip.pos.x - left >= kMargin) return position - Vec2(left, 0) / host.WorldScale();
  return position;
}
