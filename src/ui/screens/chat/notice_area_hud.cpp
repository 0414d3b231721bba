/*
 * Runs queued notices through a strip, one at a time, from right to left. Push fills the queue,
 * and Update moves a small state machine: StartNext takes a line, PlaceAtRightEdge waits for a
 * usable width, and Scroll moves the text until it has left.
 */
#include "ui/screens/chat/notice_area_hud.h"

#include "engine/base/clock.h"
#include "model/texts/notice_table.h"
#include "ui/core/kit/panel.h"
#include "ui/mobile/export_popup.h"

namespace {

constexpr std::string_view Path = "UI/QelmExport/NoticeArea/NoticeArea";
constexpr float Speed = 220;  // units a second
constexpr float kHeight = 40, kNarrowest = 8, kRunOut = 40;
constexpr Place kStrip{.max = {1, 1}, .pivot = {0.5f, 1}, .pos = {0, -92}, .size = {0, kHeight}};
constexpr size_t kMostQueued = 12;

void StyleText(Text& text) {
  text.size = 12;
  text.wrap = text.cut = false;
  text.align = Align::Left;
  if (!text.node().Get<Outline>()) {
    auto& rim = text.node().Add<Outline>();
    rim.color = kBlack;
    rim.offset = {1.2f, -1.2f};
  }
  Pinned({0, 0.5f}, {0, 0}, 600, kHeight).Put(*text.node().rect);
}

}  // namespace

void QelNoticeAreaHud::Push(const std::string& line) {
  if (line.empty() || QelNoticeTable::IsAreaBonus(line)) return;
  auto* banner = Instance();
  // Lines that come before Bind has mounted the strip, or while twelve wait, are dropped.
  if (banner && banner->_root && banner->_queue.size() < kMostQueued) banner->_queue.push_back(line);
}

void QelNoticeAreaHud::Bind(Node&) {
  if (_root) return;
  _root = QelQelmUiUtil::Mount(Path, "NoticeArea", 1);
  if (!_root) return;
  kStrip.Put(*_root->rect);
  _root->Need<ClipRect>();
  if (auto label = _root->Find("Text")) _text = label->Get<Text>();
  if (_text) StyleText(*_text);
}

void QelNoticeAreaHud::Update() {
  if (!_root || !_text) return;
  if (!_running)
    StartNext();
  else if (!_placed)
    PlaceAtRightEdge();
  else
    Scroll();
}

void QelNoticeAreaHud::StartNext() {
  // With nothing queued this hides the strip, also after the queue was cleared in the middle of a
  // run.
  _running = !_queue.empty();
  if (_root->ActiveSelf() != _running) _root->SetActive(_running);
  if (!_running) return;
  _text->Set(_queue.front());
  _queue.pop_front();
  _root->SetIndex(-1);
  PlaceAtRightEdge();
}

void QelNoticeAreaHud::PlaceAtRightEdge() {
  const float width = _root->rect->Local().size.x;
  // A strip just switched on may have no width yet. Update then tries again each frame, and
  // scrolling waits for it.
  _placed = width >= kNarrowest;
  if (_placed) _text->node().rect->SetPos({width, 0});
}

void QelNoticeAreaHud::Scroll() {
  UiRect& rect = *_text->node().rect;
  rect.SetPos(rect.Pos() - Vec2(Speed * float(Clock::RealDelta()), 0));
  // A text 200 wide is done once its left edge passes -240, which is its own width and 40 more.
  _running = rect.Pos().x >= -kRunOut - _text->Preferred().x;
}
