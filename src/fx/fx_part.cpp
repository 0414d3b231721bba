/*
 * Runs the clock and the states that the kinds of effect part share. BaseTick moves the clock on,
 * turns Live into Dying when the life is over and Dying into Dead when IsDead agrees, and tells
 * the subclass whether to move and draw. Fades and texture frames are read from that same clock.
 */
#include "fx/fx_part.h"

#include "engine/assets/fields.h"
#include "engine/base/text.h"
#include "fx/fx_bundle.h"
#include "fx/fx_math.h"

void QelFxPart::Fields(FieldList& f) {
  using P = QelFxPart;
  f("startTime", &P::startTime)("fadeIn", &P::fadeIn)("life", &P::life)("fadeOut", &P::fadeOut);
  f("showLife", &P::showLife)("hideLife", &P::hideLife);
  f("pos", &P::pos)("velocity", &P::velocity)("acceleration", &P::acceleration)("rotVelocity", &P::rotVelocity);
  f("onGround", &P::onGround)("numTex", &P::numTex)("texFps", &P::texFps);
  f("srcBlend", &P::srcBlend)("destBlend", &P::destBlend)("alpha", &P::alpha);
}

void QelFxPart::Bind(QelFxBundle& bundle) { Bundle = bundle; }

void QelFxPart::Init() {
  CurrLife = 0;
  CurrShowOrHideLife = 0;
  NeedHide = false;
  CurrVelocity = velocity;
  CurrPos = pos;
  SetRendered(false);
}

void QelFxPart::Begin() {
  state = QelFxPartState::Live;
  CurrShowOrHideLife = 0;
  NeedHide = false;
}

// The clock jumps to where the fade-out begins, so that this always takes its whole time.
void QelFxPart::Stop() {
  state = QelFxPartState::Dying;
  // With `fadeIn` 0.2, `life` 1 and `fadeOut` 0.4, a stop at 0.5 seconds sets the clock to 1.2,
  // and the remaining 0.4 fade out in full.
  CurrLife = life + fadeIn;
  CurrShowOrHideLife = 0;
  NeedHide = false;
}

void QelFxPart::Kill() {
  state = QelFxPartState::Dead;
  // Init rewinds and hides the part but leaves the state Dead.
  Init();
}

// Both are set, since Init copies `pos` over `CurrPos`.
void QelFxPart::MatchHeight(float y) { pos.y = CurrPos.y = y; }

bool QelFxPart::BaseTick(float dt) {
  if (IsDeadState() || IsReady()) return false;
  CurrLife += dt;
  CurrShowOrHideLife += dt;
  if (state == QelFxPartState::Live && life >= 0) {
    if (life > 0 && CurrLife > life + fadeIn) Stop();
    StepShowAndHide();
  }
  if (IsDying() && IsDead()) Kill();
  return !IsDeadState();
}

void QelFxPart::StepShowAndHide() {
  const float phase = NeedHide ? hideLife : showLife;
  if (!(phase > 0) || CurrShowOrHideLife < phase) return;
  CurrShowOrHideLife = 0;
  NeedHide = !NeedHide;
}

void QelFxPart::Move(float dt) {
  CurrVelocity += acceleration * dt;
  CurrPos += CurrVelocity * dt;
}

float QelFxPart::Scale() const { return Bundle ? Bundle->FxScale() : 1; }

float QelFxPart::FadeInAlpha() const {
  return fadeIn > 0 && CurrLife <= fadeIn ? QelFxMath::Alpha255(CurrLife / fadeIn) : 1;
}

float QelFxPart::FadeOutAlpha() const {
  return fadeOut > 0 ? QelFxMath::Alpha255((TotalLife() - CurrLife) / fadeOut) : 0;
}

int QelFxPart::FrameOf(int count, bool loop) const {
  const int frame = ToInt(std::floor(CurrLife * texFps));
  // At 0.5 seconds and 30 frames per second this is frame 15, or 3 in a loop of 4.
  return loop && count > 0 ? frame % count : frame;
}
