/*
 * One conversation window with two faces, a bar and an opened part, one of which shows at a time.
 * Bind finds the parts and wires them, then PlaceInRow gives the bar its place; after that the
 * owner adds lines and expands or collapses it. Taps to expand, close and send go out through
 * callbacks, since the owner has to act on the other windows too. The place is kept as that of the
 * bar plus an offset to the opened window, and GoToPlace turns these into a position whenever the
 * face changes.
 */
#include "ui/screens/chat/pm_window.h"

#include "engine/platform/prefs.h"
#include "kit/same_name.h"
#include "model/social/friend_state.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/line_text.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/hud_panel_drag.h"
#include "ui/screens/chat/chat_text.h"

namespace {

constexpr Vec2 kFirstPlace{0, -356};                // left of the stick and below a full party
constexpr float kHighestY = -240, kLeftmostX = -8;  // above lie the player's bars
// 537.6 is the same share of a parent 1280 wide.
constexpr float kWidthShare = 0.42f, kLimitWithoutWidth = 537.6f, kGap = 8, kStepWithoutHeight = 68;
constexpr float kScale = 0.7f;
constexpr size_t kMostLines = 100;
constexpr Color kOwnName = Rgb(0x7FD4FF), kFriendName = Rgb(0x66EE66), kStrangerName = Rgb(0xFFD24D);
constexpr Color kMessage = Rgb(0xFFF2A0);

Ref<Text> FindMessages(Node& window) {
  if (auto text = PartBelow<Text>(FindNamed(FindNamed(window, "ScrollRect"), "Messages"))) return text;
  for (const auto& element : FindElements(window, "Messages", {.by = By::Name}))
    if (auto text = element->Below<Text>()) return text;
  return nullptr;
}

// Asked when a line is added, so lines already in the log keep their colour when the friend list
// changes.
Color NameColor(std::string_view peer) {
  const auto isPeer = [&](const QelFriendEntry& entry) { return SameName(entry.Name, peer); };
  return std::ranges::any_of(QelFriendState::Current().Friends, isPeer) ? kFriendName : kStrangerName;
}

// The strip would lie over the buttons at its right end.
void ClearButtonsOf(UiRect& strip) {
  constexpr float kWide = 150, kButtons = 110;
  if (strip.Local().size.x > kWide)
    strip.SetSize(strip.Size() - Vec2(kButtons, 0)).SetPos(strip.Pos() - Vec2(kButtons / 2, 0));
}

void StyleInput(InputField& input) {
  if (input.text) {
    input.text->color = {1, 0.96f, 0.82f};
    input.text->size = 20;
    input.text->align = Align::Left;
    input.text->node().rect->Stretch(8, 4, 8, 4);
  }
  if (auto ground = input.node().Get<Image>()) {
    ground->sprite = nullptr;
    ground->kind = Image::Kind::Simple;
    ground->color = {0.05f, 0.04f, 0.03f, 0.92f};
  }
  // The rule also marks a field that has already been styled, so it isn't added twice.
  if (input.node().Child("WriteLine")) return;
  constexpr Place kTopEdge{.max = {1, 1}, .pivot = {0.5f, 1}, .size = {0, 2}};
  const Panel rule = Panel(input.node(), input).AddBox("WriteLine", kTopEdge, {.color = {0.72f, 0.58f, 0.28f, 0.95f}});
  rule.node().Get<Image>()->hit = false;
}

void EndLogAboveInput(UiRect& log, const UiRect& input) {
  const float overlap = input.Corners()[1].y - log.Corners()[0].y;
  const float scale = log.WorldScale().y;
  if (overlap <= 2 || scale < 0.01f) return;
  // The corners are in world units, the length in the log's own. An overlap of 14 at scale 0.7
  // makes 20, and 6 more for a gap gives 26. With the pivot in the middle, a log 200 high shrinks
  // to 174 and moves up 13, so its top stays put.
  const float lift = overlap / scale + 6;
  log.SetLength(Axis::Y, std::max(log.Local().size.y - lift, 36.f));
  log.SetPos(log.Pos() + Vec2(0, lift * log.Pivot().y));
}

// The first column is filled from above, the others from the foot, as the stick stands above it.
Vec2 InColumns(size_t row, Vec2 step, float height) {
  // A height of 300 and a step of 68 give 4 rows. Row 4 starts the second column at the foot, 204
  // down, and row 5 stands above it at 136. There is at least one row, which keeps the division
  // valid.
  const size_t rows = size_t(std::max(height / step.y, 1.f)), column = row / rows, line = row % rows;
  return {float(column) * step.x, -float(column ? rows - 1 - line : line) * step.y};
}

}  // namespace

void PmWindow::Bind(const std::string& peer, std::shared_ptr<Log> log) {
  _peer = peer;
  _log = std::move(log);
  _closed = FindNamed(node(), "PMClosed");
  _opened = FindNamed(node(), "PMAcik");
  if (!_opened) _opened = FindNamed(node(), "Open");
  _blink = FindNamed(node(), "Blink");
  _messages = FindMessages(node());
  _input = PartBelow<InputField>(FindNamed(node(), "InputField"));
  for (const Ref<Node>& part : {_closed, _opened}) {
    if (part) part->Need<HudPart>();
    // Escaped, so that a name can't be read as markup.
    if (auto name = PartBelow<Text>(FindNamed(part, "Name"))) name->Set(Escaped(peer));
  }
  WireControls();
  Collapse();
  Style();
}

void PmWindow::WireControls() {
  WireHandle(_closed, [this] { Toggle(); });
  OnTap(FindNamed(node(), "Open"), [this] { Toggle(); });
  auto strip = FindNamed(node(), "closeAlt");
  auto extras = FindNamed(node(), "extras");
  auto close = FindNamed(node(), "closePM");
  WireHandle(strip, [this] { Collapse(); });
  OnTap(extras, [this] { Collapse(); });
  OnTap(close, [this] { onRemove(); });
  if (strip && strip->rect) ClearButtonsOf(*strip->rect);
  for (const Ref<Node>& button : {extras, close})
    if (button) button->SetIndex(-1);
  if (!_input) return;
  _input->onSubmit.Set(*this, [this](const std::string& text) {
    // Blank text sends nothing and stays in the field. Other text is trimmed and cut to the
    // longest the chat takes.
    if (Blank(text)) return;
    _input->Set("");
    onSend(Left(Trim(text), QelChatText::kMostTyped));
  });
}

void PmWindow::WireHandle(Ref<Node> handle, std::function<void()> onTap) {
  if (!handle) return;
  Ref<QelHudPanelDrag> drag = handle->Need<QelHudPanelDrag>();
  // The handle drags the whole window, not just itself.
  drag->Target = *node().rect;
  drag->Released.Set(*this, &PmWindow::SavePlace);
  QelHudPanelDrag::Register(*node().rect);
  OnTap(handle, [drag, onTap] {
    // Letting go after a drag also arrives as a tap; ConsumeClick tells the two apart, so that
    // moving a window doesn't open or close it.
    if (!drag || !drag->ConsumeClick()) onTap();
  });
}

void PmWindow::OnTap(Ref<Node> element, std::function<void()> action) {
  if (!element) return;
  auto button = element->Below<Button>();
  OnClick(button ? button->node() : *element, *this, std::move(action), Tap::Make);
}

void PmWindow::Style() {
  node().rect->SetScale(Vec2(kScale));
  node().Each<Text>([](Text& text) {
    if (!text.node().Name().starts_with("Name")) return;
    text.size = 28;
    text.smallest = 14;
    text.style = FontStyle::Bold;
    text.wrap = text.cut = false;
  });
  if (!_input) return;
  StyleInput(*_input);
  // Comes after the field is found and styled, as the log is cut to end above it.
  if (auto scroll = node().Below<ScrollView>()) EndLogAboveInput(*scroll->node().rect, *_input->node().rect);
}

// ---- Its place

void PmWindow::PlaceInRow(size_t row) {
  _row = row;
  UiRect& rect = *node().rect;
  rect.PinTo({0, 1});
  const Vec2 area = node().Parent()->rect->Local().size;
  const float limit = area.x > 1 ? kWidthShare * area.x : kLimitWithoutWidth;
  const Vec2 size = rect.Local().size * rect.Scale();
  const PixelBox bar = PixelBox::Around(node());
  // The bar is measured in pixels and brought back to the parent's units. The larger step wins, so
  // that the rows keep at least the drag gap between bars.
  const float kept = (bar.max.y - bar.min.y + QelHudPanelDrag::Gap) / node().Parent()->rect->WorldScale().y;
  const Vec2 step{size.x + kGap, std::max(size.y > 1 ? size.y + kGap : kStepWithoutHeight, kept)};
  const Vec2 saved{Prefs::Float("PmBox.x." + _peer, kFirstPlace.x), Prefs::Float("PmBox.y." + _peer, kFirstPlace.y)};
  // A saved place counts if it is still in the left part of the screen and below the player's
  // bars. With a parent 1600 wide, x must lie between -8 and 672, and y at -240 or lower.
  const bool usable = Prefs::Has("PmBox.x." + _peer) && saved.x < limit && saved.x > kLeftmostX && saved.y <= kHighestY;
  // At a saved place the window opens right at its bar. Otherwise the offset stays unset, and it
  // opens at kFirstPlace whatever its row.
  if (usable) _fromBar = Vec2(0);
  rect.SetPos(usable ? saved : kFirstPlace + InColumns(row, step, area.y + kFirstPlace.y));
  QelHudPanelDrag::PlaceClear(rect);
  // Read back, because PlaceClear may have moved the bar off its neighbours.
  _barPlace = rect.Pos();
  DropBelowHp();
}

void PmWindow::DropBelowHp() {
  if (_barPlace.y <= kHighestY) return;
  // The height alone is reset; x stays as it was.
  _barPlace.y = kFirstPlace.y;
  GoToPlace();
}

void PmWindow::GoToPlace() {
  const Vec2 opened = _fromBar ? _barPlace + *_fromBar : kFirstPlace;
  node().rect->SetPos(IsExpanded() ? opened : _barPlace);
}

// It expands beyond its bar, which may lie at the edge, and the screen may change at any time. Only the glow of a bar
// that blinks may reach over the edge.
void PmWindow::LateUpdate() {
  const Vec2 room = node().Parent()->rect->Local().size;
  if (std::exchange(_room, room) != room) GoToPlace();
  // This moves the node but not _barPlace, so the wanted place comes back when the screen grows
  // again.
  if (!_blink || !_blink->ActiveSelf()) QelHudPanelDrag::ClampInside(*node().rect);
}

void PmWindow::TakeRoomOfBarOnly(bool only) {
  if (!_opened || !_opened->rect) return;
  // Calls must come in pairs, true before false. A second true in a row would store the zero scale
  // and leave the opened part invisible.
  if (only) _openedScale = _opened->rect->Scale();
  _opened->rect->SetScale(only ? Vec2(0) : _openedScale);
}

void PmWindow::SavePlace() {
  const Vec2 place = node().rect->Pos();
  // An opened window takes its bar along. Bar at (0, -432), window opened at (0, -356): dragged to
  // (100, -400), it leaves the bar at (100, -476). A dragged bar is itself the place.
  _barPlace = IsExpanded() ? place - _fromBar.value_or(kFirstPlace - _barPlace) : place;
  _barPlace.x = std::max(_barPlace.x, 0.f);  // that of an open chat at the left edge would lie beyond it
  // Worked out after x was limited, so that the window stays where it was dropped even if the bar
  // could not follow.
  _fromBar = place - _barPlace;
  Prefs::SetFloat("PmBox.x." + _peer, _barPlace.x);
  Prefs::SetFloat("PmBox.y." + _peer, _barPlace.y);
  Prefs::Save();
}

// ---- Its lines

void PmWindow::Add(std::string_view message, bool fromSelf) {
  const std::string name = Escaped(fromSelf ? QelPlayerState::Current().Name : _peer);
  std::string line = fmt::format("{} : {}", Coloured(name, fromSelf ? kOwnName : NameColor(_peer)),
                                 Coloured(Escaped(message), kMessage));
  // An own line comes by several ways: from the field, from the chat, and back from the server.
  if (fromSelf && !_log->empty() && _log->back() == line) return;
  _log->push_back(std::move(line));
  if (_log->size() > kMostLines) _log->pop_front();
  ShowLog();
  // An own line also ends the alert, since whoever answers has read what came before.
  _alert = !fromSelf && !IsExpanded();
  ShowBlink(_alert);
}

void PmWindow::ShowLog() {
  if (!_messages) return;
  Node& label = _messages->node();
  label.SetActive(true);
  // The opened part is left alone: switching it on here would expand the window with every new
  // line.
  if (Node* parent = label.Parent(); parent != _opened.get()) parent->SetActive(true);
  _messages->rich = _messages->wrap = true;
  _messages->cut = false;
  _messages->color = kWhite;
  _messages->Set(QelChatText::JoinLogsWithinBudget(*_log));
  auto scroll = label.Above<ScrollView>();
  if (!scroll || !IsExpanded()) return;  // else when it is expanded
  // The layout must know the new text's height before the scroll position is set.
  ui::Rebuild(*scroll->node().rect);
  scroll->SetPosition(0);
}

void PmWindow::ShowBlink(bool lit) {
  if (_blink) _blink->SetActive(lit && _alert && !IsExpanded());
}

void PmWindow::Toggle() {
  if (IsExpanded())
    Collapse();
  else
    onExpand();
}

void PmWindow::Expand() {
  const bool wasExpanded = IsExpanded();
  if (_closed) _closed->SetActive(false);
  if (_opened) _opened->SetActive(true);
  // Follows the switch of the two parts, as GoToPlace asks which one shows. A window that was
  // already expanded is not moved.
  if (!wasExpanded) GoToPlace();
  _alert = false;
  ShowBlink(false);
  // Needed again here, because lines added while collapsed were not scrolled to.
  ShowLog();
  node().SetIndex(-1);
  if (_input) _input->Focus();
}

void PmWindow::Collapse() {
  if (_opened) _opened->SetActive(false);
  if (_closed) _closed->SetActive(true);
  // Brings the bar back to its own place. The alert is left as it is.
  GoToPlace();
}
