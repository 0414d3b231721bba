/*
 * Keeps a single tooltip that is built from its layout when first shown and then reused. Show
 * writes the texts, sets the action, fits the panel to the body and only then makes it visible.
 * The shared state in tip holds the parts, and a part that the layout lacks stays null and is
 * passed over. Hide merely deactivates the parts, so the next Show needs no new build unless the
 * root is gone.
 */
#include "ui/screens/market/pazar_tool_tip_hud.h"

#include "items/tooltip/item_tooltip_builder.h"
#include "kit/amount_text.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/line_text.h"
#include "ui/core/kit/panel.h"
#include "ui/mobile/export_popup.h"
#include "ui/screens/market/pazar_util.h"

namespace {

constexpr std::string_view kPath = "UI/QelmExport/PazarToolTip/PazarToolTip";
constexpr std::string_view kViewButton = "PazardaGör";
constexpr std::string_view kViewCaption = "Pazarı Gör";
constexpr Layer kLayer{.order = 9100};
constexpr float kPanelScale = 0.78f;
constexpr float kPanelWidth = 600;
constexpr float kPad = 26;
constexpr float kTitleHeight = 44;
constexpr float kGap = 8;
constexpr float kActionHeight = 96;
constexpr float kLeastBodyHeight = 24;
constexpr float kTextSize = 22;
constexpr float kTextWidth = kPanelWidth - 2 * kPad;
// The body starts below the title: 26 + 44 + 8 = 78.
constexpr float kBodyTop = kPad + kTitleHeight + kGap;
constexpr Vec2 kTop{0.5f, 1};
constexpr Vec2 kBottom{0.5f, 0};

struct Parts {
  Ref<Node> root;
  Ref<Node> blocker;
  Ref<Node> panel;
  Ref<Text> title;
  Ref<Text> body;
  Ref<Node> actionBand;
  Ref<Button> action;
  Ref<Text> caption;
} tip;

// The part, no longer sized by the layout.
Ref<Node> FreePart(std::string_view name) {
  const auto part = tip.root->Find(name);
  if (!part || !part->rect) return nullptr;
  // These components arrange and size nodes by themselves and would work against the fixed places
  // and the sizes set in LayoutPanel.
  if (const auto stack = part->Get<Stack>()) stack->SetEnabled(false);
  if (const auto fitter = part->Get<Fitter>()) fitter->SetEnabled(false);
  if (const auto item = part->Get<LayoutItem>()) item->SetEnabled(false);
  return part;
}

void PrepareTitle(Node& title) {
  Pinned(kTop, {0, -kPad}, kTextWidth, kTitleHeight).Put(*title.rect);
  tip.title = title.Get<Text>();
  if (tip.title) tip.title->align = Align::Center;
}

void PrepareBody(Node& body) {
  // The height of 0 lasts until LayoutPanel has measured the text.
  Pinned(kTop, {0, -kBodyTop}, kTextWidth, 0).Put(*body.rect);
  tip.body = body.Get<Text>();
  if (tip.body) return;
  tip.body = body.Add<Text>();
  // Needs tip.title, so Build prepares the title before the body.
  if (tip.title) tip.body->font = tip.title->font;
  tip.body->size = kTextSize;
  tip.body->align = Align::Upper;
  tip.body->rich = true;
  tip.body->hit = false;
}

Button& CreateViewButton(Node& band) {
  constexpr Look kLook = look::Framed({0.45f, 0.12f, 0.08f, 0.95f},
                                      {.text = {0.95f, 0.9f, 0.78f}, .size = kTextSize, .style = FontStyle::Bold});
  // The empty action is a placeholder that SetAction replaces.
  return Panel(band, *band.rect).AddButton(kViewButton, Stretched(8, 8, 8, 8), kViewCaption, kLook, [] {});
}

// Tries the button of the known name, then the first one in the action band, then makes one there.
// Without a band the last two are skipped and tip.action may stay null. A caption that the layout
// already has is kept.
void FindAction() {
  if (const auto named = tip.root->Find(kViewButton)) tip.action = named->Get<Button>();
  if (!tip.action && tip.actionBand) tip.action = tip.actionBand->Below<Button>();
  if (!tip.action && tip.actionBand) tip.action = CreateViewButton(*tip.actionBand);
  if (!tip.action) return;
  tip.caption = tip.action->node().Below<Text>();
  if (tip.caption && tip.caption->Get().empty()) tip.caption->Set(kViewCaption);
}

void Build() {
  // Assigning the whole struct also drops the parts of an earlier root.
  tip = {.root = QelQelmUiUtil::Mount(kPath, "PazarToolTip")};
  if (!tip.root) return;
  tip.root->rect->Stretch();
  tip.blocker = tip.root->Find("Koruyucu");
  if (tip.blocker) OnClick(*tip.blocker, *tip.root->rect, QelPazarToolTipHud::Hide);
  tip.panel = FreePart("Panel");
  if (tip.panel) tip.panel->rect->SetScale(Vec2(kPanelScale));
  if (const auto title = FreePart("title")) PrepareTitle(*title);
  if (const auto body = FreePart("context")) PrepareBody(*body);
  tip.actionBand = FreePart("Alt");
  if (tip.actionBand) Pinned(kBottom, {0, kPad / 2}, kTextWidth, kActionHeight).Put(*tip.actionBand->rect);
  FindAction();
  QelQelmUiUtil::WireButton(*tip.root, "Button (Legacy)", QelPazarToolTipHud::Hide);
}

void SetAction(std::string_view label, std::function<void()> action) {
  if (tip.actionBand) tip.actionBand->SetActive(bool(action));
  if (!action || !tip.action) return;
  if (tip.caption && !label.empty()) tip.caption->Set(label);
  OnClick(tip.action->node(), *tip.action, [action = std::move(action)] {
    const auto run = action;  // it may show the tooltip again, which replaces this handler
    // Hidden before the action runs, since a tooltip that the action shows would otherwise be
    // closed at once.
    QelPazarToolTipHud::Hide();
    run();
  });
}

// Measures the text that the body holds now, so Show sets it beforehand. A body 200 high gives a
// panel of 78 + 200 + 26 = 304, and an action adds 96 + 8 for 408. A shorter text than
// kLeastBodyHeight still gets that height.
void LayoutPanel(bool hasAction) {
  if (!tip.panel || !tip.body) return;
  const float bodyHeight = std::max(tip.body->Preferred(kTextWidth).y, kLeastBodyHeight);
  tip.body->node().rect->SetSize({kTextWidth, bodyHeight});
  tip.panel->rect->SetSize({kPanelWidth, kBodyTop + bodyHeight + kPad + (hasAction ? kActionHeight + kGap : 0)});
}

void SetShown(bool shown) {
  for (const Ref<Node>& part : {tip.panel, tip.blocker, tip.root})
    if (part) part->SetActive(shown);
}

}  // namespace

void QelPazarToolTipHud::Show(uint32_t itemId, uint32_t price, int32_t count, std::string_view actionLabel,
                              std::function<void()> action) {
  if (itemId == 0) return;
  if (!tip.root) Build();
  if (!tip.root) return;
  if (tip.title) tip.title->Set(QelmPazarUtil::ItemName(itemId));
  if (tip.body) tip.body->Set(BuildBody(itemId, price, count));
  // Read before the move below, after which the action can no longer be asked.
  const bool hasAction = bool(action);
  SetAction(actionLabel, std::move(action));
  LayoutPanel(hasAction);
  SetShown(true);
  tip.root->SetIndex(-1);
  MakeLayer(*tip.root, kLayer);
}

void QelPazarToolTipHud::Hide() { SetShown(false); }

std::string QelPazarToolTipHud::BuildBody(uint32_t itemId, uint32_t price, int32_t count) {
  const std::string name = QelmPazarUtil::ItemName(itemId);
  std::vector<std::string> lines;
  // The title already shows the name, so a line equal to it is left out. A count below 1 is
  // described as 1.
  for (const QelTooltipLine& line : QelItemTooltipBuilder::Build({.itemId = itemId, .count = std::max(count, 1)}))
    if (!line.Text.empty() && line.Text != name) lines.push_back(Coloured(line.Text, line.Color));
  if (price != 0) lines.push_back(Coloured(fmt::format("Fiyat: {} Vuvi", Grouped(price)), QelItemTooltipBuilder::Gold));
  return fmt::format("{}", fmt::join(lines, "\n"));
}
