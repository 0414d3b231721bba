/*
 * Marks a button with a round red dot and pulses its face while the catalog reports an event
 * starting soon. Created keeps the face's colour; Update asks the catalog only when _check is due,
 * and animates in between from the stored _soon.
 */
#include "ui/screens/events/event_button_alert.h"

#include "ui/core/kit/panel.h"
#include "ui/screens/events/schedule_texts.h"

namespace {

constexpr Color kFaceColor{0.85f, 0.18f, 0.16f}, kDotColor{0.95f, 0.1f, 0.1f};

}  // namespace

void QelEventButtonAlert::Attach(Node& button) { button.Need<QelEventButtonAlert>(); }

void QelEventButtonAlert::Created() {
  _face = node().Get<Image>();
  if (_face) _base = _face->color;
  _dot = Panel(node(), *this).AddGroup("SoonDot", Pinned({1, 1}, {2, 2}, 11, 11)).node().Add<TexImage>();
  _dot->round = true;
  _dot->hit = false;
  _dot->node().SetActive(false);
}

void QelEventButtonAlert::Update() {
  if (_check.Due(Clock::Real())) {
    _soon = QelEventScheduleCatalog::IsStartingSoon(ScheduleTexts::kSoonMinutes);
    _dot->node().SetActive(_soon);
    // Without this the face would keep its last pulsed colour, since the return below skips it.
    if (_face && !_soon) _face->color = _base;
  }
  if (!_soon) return;
  if (_face) _face->color = ScheduleTexts::Pulsed(_base, kFaceColor);
  _dot->color = kDotColor.WithAlpha(0.45f + 0.55f * ScheduleTexts::Pulse());
}
