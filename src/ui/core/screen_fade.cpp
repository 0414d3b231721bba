/*
 * Draws a black image on a canvas of high order and moves its alpha towards a target each frame.
 * Show changes only what is seen, so a fade must also set the target, as Set and FadeTo do.
 */
#include "ui/core/screen_fade.h"

#include "engine/base/clock.h"
#include "engine/ui/canvas.h"

void QelScreenFade::Created() {
  auto& canvas = node().Add<Canvas>();
  canvas.order = 5000;
  canvas.takesHits = false;
  _black = Node::Create("Fade", &node()).Add<Image>();
  _black->hit = false;
  _black->node().rect->Stretch();
  Show(0);
}

void QelScreenFade::FadeToBlack(float seconds) { FadeTo(1, seconds); }

void QelScreenFade::FadeFromBlack(float seconds) {
  if (_alpha < 0.05f) Show(1);
  FadeTo(0, seconds);
}

void QelScreenFade::Set(float alpha) {
  _target = alpha;
  Show(alpha);
}

void QelScreenFade::FadeTo(float alpha, float seconds) {
  _target = alpha;
  // The speed comes from the distance left: 0.4 to 1 in 2 seconds is 0.3 per second.
  _perSecond = std::abs(_target - _alpha) / std::max(seconds, 0.05f);
}

void QelScreenFade::Update() {
  if (_alpha == _target) return;
  const float step = _perSecond * float(Clock::Delta());
  // The clamp keeps a long frame from overshooting.
  Show(_alpha + std::clamp(_target - _alpha, -step, step));
}

void QelScreenFade::Show(float alpha) {
  _alpha = alpha;
  _black->color = kBlack.WithAlpha(alpha);
  _black->SetEnabled(alpha > 0);
}
