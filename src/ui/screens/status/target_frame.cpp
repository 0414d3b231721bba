/*
 * Holds the elements of the target bar and paints the values it is given. Make takes one of two
 * ways: BindExport adopts the elements of a template by their names, or Build creates them in
 * code. The two ways fill different references, and the painting methods skip the elements that
 * are absent, so the caller need not know which way was taken. Presses leave through Pressed as a
 * TargetAction, and what they do is up to the listener.
 */
#include "ui/screens/status/target_frame.h"

#include "boot/ui_fonts.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"

namespace {

constexpr float kFrameWidth = 300, kBarHeight = 48, kActionsHeight = 30, kPlainBarWidth = 274;
constexpr float kBelowShortcuts = 50;
constexpr float kLowHealth = 0.35f, kSmallestName = 10;
constexpr Color kPlainFill{0.82f, 0.12f, 0.10f}, kPlainLowFill{0.95f, 0.35f, 0.10f};
constexpr Look kActionLook =
    look::Framed({0.16f, 0.14f, 0.10f, 0.95f}, {.text = {1, 0.92f, 0.70f}, .size = 12, .style = FontStyle::Bold});

TexImage& AddRectangle(const Panel& parent, std::string_view name, const Place& place, Color color) {
  TexImage& box = parent.AddImage(name, place);
  box.SetEnabled(true);
  box.color = color;
  return box;
}

}  // namespace

TargetFrame& TargetFrame::Make(Node& canvas) {
  auto older = QelSafeArea::Find(canvas, "TargetBar");
  if (!older && canvas.Parent()) older = QelSafeArea::Find(*canvas.Parent(), "TargetBar");
  const auto panel = QelQelmExportTarget::Ensure(canvas);
  // An older bar gives way only when a template takes its place, so that the two do not show
  // together.
  if (panel && older) older->SetActive(false);
  auto& frame = (panel ? *panel : Node::Create("TargetBar", &canvas)).Need<TargetFrame>();
  if (panel)
    frame.BindExport();
  else
    frame.Build();
  frame.node().SetLayerBelow(canvas.layer);
  frame.node().SetActive(false);
  return frame;
}

// ---- From the template

void TargetFrame::BindExport() {
  // This keeps ShowActionRow from resizing the template, whose layout is its own.
  _exportMode = true;
  const auto inner = FindNamed(node(), "TargetPanel");
  // Without a TargetPanel the names are looked up from the top of the template.
  Node& root = inner ? *inner : node();
  _name = FindNamed<Text>(root, "TextName");
  if (_name) {
    _name->size = 28;
    _name->smallest = kSmallestName;
    _name->style = FontStyle::Bold;
    _name->align = Align::Center;
    _name->wrap = false;
    _name->cut = false;
    // Clan names arrive in angle brackets, as in "<Clan#12>", which rich text could take for a
    // tag.
    _name->rich = false;
    if (!_name->font) _name->font = QelUiFonts::Bold();
  }
  BindHealthBar(root);
  _actions = FindNamed(root, "BUTONLAR");
  // The template's own list stays hidden, since the chest button only reports its press and leaves
  // the drops to the listener.
  if (const auto list = FindNamed(root, "DropList")) list->SetActive(false);
  // A name that the template lacks leaves an empty reference, which ShowAction passes over.
  for (const auto& [name, action] :
       {std::pair{"Whisper", TargetAction::Whisper}, std::pair{"ButtonTrade", TargetAction::Trade},
        std::pair{"ButtonPartyInvite", TargetAction::Party}, std::pair{"ButtonGuildInvite", TargetAction::Clan}}) {
    ButtonOf(action) = FindNamed(root, name);
    if (ButtonOf(action)) Wire(*ButtonOf(action), action);
  }
  // This has to follow the loop, because a missing button is copied from the clan button and
  // placed by the party button.
  EnsureAddFriend(root);
  // The chest is placed by anchors, so its parent should have a rectangle. The node itself stands
  // in if the inner panel has none.
  BuildChestButton(root.rect ? root : node());
}

void TargetFrame::BindHealthBar(Node& root) {
  if (const auto bar = FindNamed(root, "HealthBar")) {
    _slider = bar->Get<Slider>();
    _hpText = FindNamed<Text>(*bar, "Text");
    if (!_hpText) _hpText = bar->Below<Text>();
  }
  _fillImage = FindNamed<Image>(root, "Fill");
  _fillRect = FindNamed<UiRect>(root, "Fill");
  if (_slider) {
    _slider->min = 0;
    _slider->max = 1;
    _slider->whole = false;
    // A slider knows its own filling, which serves when no image is called "Fill".
    if (!_fillImage && _slider->fill) {
      _fillRect = _slider->fill;
      _fillImage = _fillRect->node().Get<Image>();
    }
  }
  // SetFill already changes the length of the bar. An image of the Filled kind would be cut a
  // second time: at 0.5, half of a half-long bar would leave a quarter.
  if (_fillImage && _fillImage->kind == Image::Kind::Filled) _fillImage->kind = Image::Kind::Simple;
  _ghostImage = FindNamed<Image>(root, "FillBackground");
  if (_ghostImage) {
    // The ghost is the opposite case: SetGhost changes only its fill and not its length, so it
    // must be of the Filled kind, shrinking towards the left.
    _ghostImage->kind = Image::Kind::Filled;
    _ghostImage->fillFrom = Image::FillFrom::Left;
  }
}

// A template without this button gets one more step in its row.
void TargetFrame::EnsureAddFriend(Node& root) {
  if (const auto own = FindNamed(root, "ButtonAddFriend")) return Wire(*own, TargetAction::AddFriend);
  const auto clan = ButtonOf(TargetAction::Clan);
  const auto party = ButtonOf(TargetAction::Party);
  if (!clan || !clan->rect) return;
  Node& copy = Copy(*clan, clan->Parent());
  copy.SetName("ButtonAddFriend");
  // The new button goes as far beyond the clan button as that one is from the party button. With
  // party at 100 and clan at 160 it lands at 220.
  if (party && party->rect) copy.rect->SetPos(2.0f * clan->rect->Pos() - party->rect->Pos());
  if (const auto label = copy.Below<Text>()) label->Set("Add Friend");
  Wire(copy, TargetAction::AddFriend);
  ButtonOf(TargetAction::AddFriend) = copy;
}

void TargetFrame::Wire(Node& button, TargetAction action) {
  const auto press = [this, action] { Pressed(action); };
  OnClick(button, *this, press, Tap::Make);
}

// ---- In code

void TargetFrame::Build() {
  constexpr int kAboveStallSigns = 201;
  // Need gives the node its rectangle, which the next line uses without a check.
  Pinned({0.5f, 1}, {0, -kBelowShortcuts}, kFrameWidth, kBarHeight).Put(node().Need<UiRect>());
  QelMobilePanelLayout::RaiseOverlay(*node().rect, kAboveStallSigns);
  const Panel frame(node(), *this);
  // The ground takes no hits, so it does not catch taps meant for what lies behind.
  frame.AddBox("Ground", Stretched(), look::Framed({0.08f, 0.06f, 0.04f, 0.88f})).node().Get<Image>()->hit = false;
  // The name keeps to the top, so that it stays above the bar when the frame grows.
  _name = frame.AddLabel("Name", Pinned({0.5f, 1}, {0, -3}, kFrameWidth - 20, 20), "",
                         {.text = {1, 0.9f, 0.55f}, .size = 22, .style = FontStyle::Bold});
  _name->smallest = kSmallestName;
  // SetFill and SetGhost multiply the ratio by this width, so it must equal the width of the
  // trough: 0.5 gives 137 of 274.
  _barFullWidth = kPlainBarWidth;
  const Place troughPlace = Pinned({0.5f, 1}, {0, -26}, kPlainBarWidth, 16);
  const Panel trough(AddRectangle(frame, "HpBg", troughPlace, {0.18f, 0.05f, 0.05f}).node(), *this);
  // Anchor and pivot sit at the left edge, so a change of length moves only the right end.
  constexpr Place kFromLeft{.min = {0, 0}, .max = {0, 1}, .pivot = {0, 0.5f}, .size = {kPlainBarWidth, 0}};
  // The ghost is added before the filling and so lies under it. Only the part that the filling has
  // lost shows.
  _plainGhost = AddRectangle(trough, "HpGhost", kFromLeft, {0.92f, 0.72f, 0.18f});
  _plainFill = AddRectangle(trough, "HpFill", kFromLeft, kPlainFill);
  _fillRect = _plainFill->node().rect;
  _hpText = trough.AddLabel("HpText", Stretched(), "", {.text = kWhite, .style = FontStyle::Bold});
  BuildActionRow();
  BuildChestButton(node());
}

void TargetFrame::BuildActionRow() {
  // The row is tied to the foot of the frame and moves down with it when ShowActionRow makes the
  // frame taller.
  constexpr Place kRow{.min = {0, 0}, .max = {1, 0}, .pivot = {0.5f, 0}, .pos = {0, 3}, .size = {0, 26}};
  const Panel row = Panel(node(), *this).AddGroup("Actions", kRow);
  QelUiFonts::EnsureScope(&row.node(), 12, 12);  // all four captions fit
  // The buttons start at 6, 82, 144 and 206, and the last ends at 294, inside the frame's 300. A
  // wider caption or a fifth button has to fit that sum.
  float x = 6;
  const auto add = [&](const std::string& label, float width, TargetAction action) {
    row.AddButton("Btn_" + label, At(x, 0, width, 26), label, kActionLook, [this, action] { Pressed(action); });
    x += width + 2;
  };
  add("Whisper", 74, TargetAction::Whisper);
  add("Trade", 60, TargetAction::Trade);
  add("Party", 60, TargetAction::Party);
  add("Add Friend", 88, TargetAction::AddFriend);
  _actions = row.node();
  _actions->SetActive(false);
}

void TargetFrame::BuildChestButton(Node& parent) {
  // The button hangs 10 units outside the right edge at half height, apart from the action row, so
  // it can show while the row is hidden.
  constexpr Place kBeside{.min = {1, 0.5f}, .max = {1, 0.5f}, .pivot = {0, 0.5f}, .pos = {10, 0}, .size = {52, 52}};
  constexpr Color kGold{0.96f, 0.82f, 0.40f};
  const auto press = [this] { Pressed(TargetAction::Chest); };
  const Panel chest(Panel(parent, *this).AddButton("Btn_Chest", kBeside, "", kActionLook, press).node(), *this);
  AddRectangle(chest, "Lid", Centred(28, 10, {0, 9}), kGold);
  AddRectangle(chest, "Body", Centred(28, 16, {0, -5}), kGold);
  AddRectangle(chest, "Gap", Centred(28, 2.4f, {0, 3}), {0.16f, 0.14f, 0.10f});
  AddRectangle(chest, "Latch", Centred(6, 8, {0, 1.5f}), {0.45f, 0.30f, 0.12f});
  chest.node().SetActive(false);
  // ShowAction finds the button through this reference, and without it the chest would stay
  // hidden.
  ButtonOf(TargetAction::Chest) = chest.node();
}

// ---- Painting

void TargetFrame::SetName(std::string_view name, Color color) {
  if (!_name) return;
  _name->Set(name);
  _name->color = color;
}

void TargetFrame::SetHpText(std::string_view text) {
  if (_hpText) _hpText->Set(text);
}

void TargetFrame::SetFill(float ratio) {
  // The template's slider sets the length of the filling. Without one the rectangle is resized
  // here.
  if (_slider)
    _slider->SetSilently(ratio);
  else if (_fillRect)
    _fillRect->SetLength(Axis::X, ratio * _barFullWidth);
  if (_fillImage) _fillImage->fill = ratio;
}

void TargetFrame::SetGhost(float ratio) {
  if (_ghostImage) _ghostImage->fill = ratio;
  if (_plainGhost) _plainGhost->node().rect->SetLength(Axis::X, ratio * _barFullWidth);
}

void TargetFrame::ShowBar() {
  // Without a slider, the parent of the filling stands for the whole bar.
  if (_slider)
    _slider->node().SetActive(true);
  else if (_fillRect && _fillRect->node().Parent())
    _fillRect->node().Parent()->SetActive(true);
}

void TargetFrame::TintFill(Color color) {
  if (_fillImage) _fillImage->color = color;
}

void TargetFrame::TintPlainFill(float ratio) {
  // The low color begins at exactly 0.35. Only a bar built in code has this filling, so the call
  // changes nothing on a template.
  if (_plainFill) _plainFill->color = ratio > kLowHealth ? kPlainFill : kPlainLowFill;
}

void TargetFrame::ShowActionRow(bool shown) {
  if (_actions) _actions->SetActive(shown);
  // The frame is 48 high without the row and 78 with it.
  if (!_exportMode) node().rect->SetSize({kFrameWidth, kBarHeight + (shown ? kActionsHeight : 0)});
}

void TargetFrame::ShowAction(TargetAction action, bool shown) {
  // The target bar calls this for each action on every repaint, so the node is touched only when
  // its state differs.
  if (const auto& button = ButtonOf(action); button && button->ActiveSelf() != shown) button->SetActive(shown);
}
