/*
 * Stores chat lines that pass the tab and listening filters and brings them to the screen in
 * LateUpdate. The owner picks a form with ShowAsViews or ShowAsText, and each of these asks for a
 * full repaint. Append and Repaint set flags that the next LateUpdate reads, while dropping or
 * removing lines destroys their views at once. In view mode _nextPaint is the index of the first
 * line not yet visited, so it has to follow every change at the front of the queue. The filters
 * apply both when a line arrives and when it is painted.
 */
#include "ui/screens/chat/chat_log.h"

#include "boot/ui_fonts.h"
#include "engine/assets/template.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "net/records/chat_packet.h"
#include "ui/core/uif/uif_log_scroll.h"
#include "ui/screens/chat/chat_text.h"

namespace {

constexpr float kLineSize = 28, kLinePadding = 4;
constexpr float kNarrowest = 80, kWidthWithoutLayout = 360, kViewportMargin = 12, kRefitStep = 2;

bool OnTab(ChatLog::Tab tab, uint8_t type) {
  switch (tab) {
    case ChatLog::Tab::Party: return type == QelChatType::Party || type == QelChatType::Force;
    case ChatLog::Tab::Clan: return type == QelChatType::Tovriks || type == QelChatType::Alliance;
    case ChatLog::Tab::Shout: return type == QelChatType::Shout;
    case ChatLog::Tab::All: break;
  }
  return true;
}

void StyleLine(Text& text, const std::string& rich) {
  text.font = QelUiFonts::Bold();
  text.style = FontStyle::Bold;
  text.size = kLineSize;
  text.lineSpacing = 1;
  text.rich = text.wrap = text.hit = true;
  text.cut = false;
  text.Set(rich);
  // A line without a colour tag keeps the colour its text component came with.
  if (rich.find("<color=") != rich.npos) text.color = kWhite;
  // The engine draws a rim all round the letters, which also serves as their shadow.
  auto& rim = text.node().Need<Outline>();
  rim.color = kBlack.WithAlpha(0.95f);
  rim.offset = {1.6f, -1.6f};
  rim.followAlpha = true;
}

// The line is as high as its text, which may be narrower.
void FitChatLine(Node& line, Text& text, float width) {
  // The text may sit inside its line with a margin, and must be measured at its own width. A line
  // of 360 with a text of 340 has a margin of 20, so wrapping is worked out at width - 20. A text
  // wider than its line counts as margin 0.
  const float margin = std::max(line.rect->Local().size.x - text.node().rect->Local().size.x, 0.f);
  // Even an empty text gets the height of one letter size: 28 + 4 = 32.
  const float height = std::max(text.Preferred(width - margin).y, text.size) + kLinePadding;
  auto& item = line.Need<LayoutItem>();
  item.minimum.y = item.preferred.y = height;
  item.flexible = {1, 0};
  line.rect->SetLength(Axis::Y, height);
}

}  // namespace

void ChatLog::ShowAsViews(Ref<Node> content, Ref<ScrollView> scroll, std::shared_ptr<Template> line) {
  _content = content;
  _scroll = scroll;
  _lineTemplate = std::move(line);
  if (auto stack = content ? content->Get<Stack>() : nullptr; stack && stack->vertical) {
    stack->spacing = 6;
    stack->controlHeight = true;
    stack->expandHeight = false;
  }
  Repaint();
}

void ChatLog::ShowAsText(Ref<Text> text, Ref<ScrollView> scroll) {
  _text = text;
  _scroll = scroll;
  Repaint();
}

// The tab and the switch for the type must both agree. Types without a switch, such as notices,
// pass on the All tab and are stopped by the others.
bool ChatLog::IsListening(uint8_t chatType) const {
  if (!OnTab(tab, chatType)) return false;
  switch (chatType) {
    case QelChatType::Unknown:
    case QelChatType::General:
    case QelChatType::Public: return listening.normal;
    case QelChatType::Private: return listening.whispers;
    case QelChatType::Party:
    case QelChatType::Force: return listening.party;
    case QelChatType::Shout: return listening.shout;
    case QelChatType::Tovriks: return listening.clan;
    case QelChatType::Alliance: return listening.alliance;
  }
  return true;
}

void ChatLog::Append(std::string rich, uint8_t chatType) {
  // What is refused here isn't stored, so turning a channel on later doesn't bring back what was
  // said meanwhile.
  if (rich.empty() || !IsListening(chatType)) return;
  _lines.push_back({.rich = std::move(rich), .type = chatType});
  while (_lines.size() > MaxLines) DropOldestLine();
  _paintStick = _classicDirty = true;
}

void ChatLog::DropOldestLine() {
  if (auto view = _lines.front().view) Destroy(*view);
  _lines.pop_front();
  // Keeps the index on the same line: when it is 50 and the front goes, that line is now number
  // 49. Without this one line would be left unpainted.
  if (_nextPaint > 0) --_nextPaint;
}

void ChatLog::RemoveIf(bool (*test)(std::string_view)) {
  const auto goes = [=](const Line& line) { return test(line.rich); };
  if (std::ranges::none_of(_lines, goes)) return;
  // Views go first, for erasing a line loses the reference to its view and would leave the node in
  // the list.
  ClearLineViews();
  std::erase_if(_lines, goes);
  Repaint();
}

void ChatLog::Repaint(bool stickBottom) {
  _paintStick = stickBottom;
  _paintReset = _classicDirty = true;
}

void ChatLog::ClearLineViews() {
  for (Line& line : _lines)
    if (line.view) Destroy(*line.view);
  _nextPaint = 0;
}

// However many lines came in this frame, they are laid out once.
void ChatLog::LateUpdate() {
  if (std::exchange(_paintReset, false)) ClearLineViews();
  if (!_content) return PaintText();
  const bool refitted = RefitChatLines();
  const bool painted = PaintNewLines();
  if ((refitted || painted) && _scroll && _scroll->content) {
    ui::Rebuild(*_scroll->content);
    // Position 0 is the bottom. A refit changes the heights, so it goes there even if the player
    // has turned auto-scroll off.
    if (_paintStick || autoScroll || refitted) _scroll->SetPosition(0);
  }
  // Views are made over several frames: 120 lines at 8 a frame take 15. Cleared earlier, the flag
  // would leave the list short of its end.
  if (_nextPaint == _lines.size()) _paintStick = false;
}

void ChatLog::PaintText() {
  if (!_text || !std::exchange(_classicDirty, false)) return;
  std::vector<std::string> shown;
  for (const Line& line : _lines)
    if (IsListening(line.type)) shown.push_back(QelChatText::ClampMeshLine(line.rich));
  // When the text is too long its beginning is cut, so the newest lines remain.
  _text->Set(QelChatText::Tail(fmt::format("{}", fmt::join(shown, "\n")), QelChatText::LogsMeshCharBudget));
  if (_scroll) QelUifLogScroll::RefreshContentHeight(*_text, *_scroll, _paintStick || autoScroll);
  _paintStick = false;
}

bool ChatLog::PaintNewLines() {
  int created = 0;
  while (_nextPaint < _lines.size() && created < PaintPerFrame) {
    Line& line = _lines[_nextPaint++];
    // Lines that are skipped don't count towards the limit of the frame.
    if (line.view || !IsListening(line.type)) continue;
    line.view = CreateLineView(QelChatText::ClampMeshLine(line.rich));
    ++created;
  }
  return created > 0;
}

bool ChatLog::RefitChatLines() {
  const Vec2 room(ChatLineWidth(), _scroll && _scroll->node().rect ? _scroll->node().rect->Local().size.y : 0);
  // Small jitter of the layout doesn't refit: a width that changes by 1 is ignored, by 3 it isn't.
  // Height counts as well, so a resized window returns to the bottom.
  if (glm::distance(room, _fittedRoom) <= kRefitStep) return false;
  _fittedRoom = room;
  for (Node* view : _content->Children())
    if (auto text = view->Below<Text>()) FitChatLine(*view, *text, room.x);
  return !_content->Children().empty();
}

Node& ChatLog::CreateLineView(const std::string& rich) {
  Node& view = _lineTemplate ? _lineTemplate->Make(_content.get()) : Node::Create("", _content.get());
  view.SetName("SlotChat");
  if (!_lineTemplate) view.Add<Text>();
  if (auto text = view.Below<Text>()) {
    StyleLine(*text, rich);
    view.Need<UiRect>().SetAnchors({0, 1}, {1, 1}).SetPivot({0, 1}).SetOffsets({0, 0}, {0, 0});
    FitChatLine(view, *text, ChatLineWidth());
  }
  auto& button = view.Need<Button>();
  // Drops handlers that came with the template, so a click does one thing.
  button.onClick.Clear();
  button.onClick.Add(*this, [this, rich] { onLineClicked(rich); });
  return view;
}

// Before the first layout the content may have no width. Below 80 the viewport less its margin is
// used, so 300 gives 288; if that is too narrow or missing, 360 stands in.
float ChatLog::ChatLineWidth() const {
  float width = _content->rect ? _content->rect->Local().size.x : 0;
  const Node* viewport = _scroll && _scroll->content ? _scroll->content->node().Parent() : nullptr;
  if (width < kNarrowest && viewport && viewport->rect) width = viewport->rect->Local().size.x - kViewportMargin;
  return width < kNarrowest ? kWidthWithoutLayout : width;
}
