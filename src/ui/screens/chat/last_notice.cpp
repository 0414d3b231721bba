/*
 * Runs one line of text from right to left through a strip and hides the strip when the run ends.
 * Show starts the run at once or, while the strip has no usable width, leaves the text in _waiting
 * for Update to start. Start fixes the end points and the duration, and Update moves the text by
 * the time that has passed.
 */
#include "ui/screens/chat/last_notice.h"

#include "engine/base/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "model/texts/notice_table.h"
#include "ui/core/kit/line_text.h"
#include "ui/core/kit/window_frame.h"

namespace {

constexpr float kNarrowest = 8;
constexpr float kSpeed = 64;  // units a second
constexpr float kShortestRun = 4.5f, kLongestRun = 14;

float TextWidth(Text& text) {
  const float width = text.Preferred().x;
  // Without a usable measure the width is estimated: 20 units at size 14 give 154, and the result
  // is at least 40.
  return width >= kNarrowest ? width : std::max(float(Units(text.Get())) * text.size * 0.55f, 40.f);
}

}  // namespace

void LastNotice::Bind(Node& strip) {
  _strip = strip;
  if (auto label = strip.Find("Text (Legacy)", Case::Ignore)) _text = label->Get<Text>();
  strip.Need<ClipRect>();
  strip.Need<HudPart>();
  strip.SetActive(false);
}

void LastNotice::Show(const std::string& notice) {
  if (notice.empty() || QelNoticeTable::IsChatSuppressed(notice) || !_strip || !_text) return;
  _strip->SetActive(true);
  if (Width() < kNarrowest)
    _waiting = notice;
  else
    Start(notice);
}

void LastNotice::Start(const std::string& notice) {
  _text->rich = true;
  _text->wrap = _text->cut = _text->hit = false;
  _text->align = Align::Left;
  _text->Set(Escaped(notice));
  // Update passes _waiting itself as notice, so this may come only after the last use of it.
  _waiting.clear();
  const float width = TextWidth(*_text);
  const float height = std::max(22.f, _strip->rect->Local().size.y - 10);
  _fromX = std::max(40.f, Width() - 48);
  _toX = -8 - width;
  _elapsed = 0;
  // A strip of 300 and a text of 200 run from 252 to -208, which is 460 / 64 = 7.2 seconds.
  // Outside the two limits the speed changes instead of the time.
  _duration = std::clamp((_fromX - _toX) / kSpeed, kShortestRun, kLongestRun);
  _running = true;
  _text->node().rect->PinTo({0, 0.5f}).SetSize({width, height}).SetPos({_fromX, 0});
}

void LastNotice::Update() {
  if (!_strip || !_text) return;
  if (!_waiting.empty() && Width() >= kNarrowest) Start(_waiting);
  if (!_running) return;
  _elapsed += float(Clock::RealDelta());
  _text->node().rect->SetPos({std::lerp(_fromX, _toX, std::min(_elapsed / _duration, 1.f)), 0});
  _running = _elapsed < _duration;
  if (!_running) _strip->SetActive(false);
}
