// QelFxPart: one visible piece of an effect, with a clock of its own. Only its bundle drives it:
//
//   Ready --Begin, at startTime--> Live --Stop, or its life is over--> Dying --faded out--> Dead
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;

enum class QelFxPartType { None, Particle, Board, Mesh, BottomBoard };
enum class QelFxPartState { Dead, Dying, Live, Ready };

class QelFxPart : public Component {
 public:
  // ---- From the template; times are seconds
  float startTime = 0;
  float fadeIn = 0;
  float life = 0;  // between the fades; 0 or less: until the bundle stops it; below 0: and never hidden
  float fadeOut = 0;
  float showLife = 0;  // above 0: shown this long, then hidden for `hideLife`, and so on
  float hideLife = 0;
  Vec3 pos{0};  // from the bundle, turned with it
  Vec3 velocity{0};
  Vec3 acceleration{0};
  Vec3 rotVelocity{0};  // radians per second
  bool onGround = false;
  int numTex = 0;
  float texFps = 30;
  int srcBlend = 2;  // the materials decide how it blends; these two are only carried
  int destBlend = 2;
  bool alpha = true;  // it is blended
  static void Fields(FieldList&);

  QelFxPartState state = QelFxPartState::Ready;
  bool TypeHidden = false;  // its clock runs, but it draws nothing

  virtual QelFxPartType Type() const = 0;
  virtual void Bind(QelFxBundle&);  // once
  virtual void Init();              // before each run
  virtual void Begin();
  virtual void Stop();
  void Kill();
  virtual void Tick(float dt) = 0;

  void MatchHeight(float y);
  float TotalLife() const { return fadeIn + life + fadeOut; }
  bool IsReady() const { return state == QelFxPartState::Ready; }
  bool IsDeadState() const { return state == QelFxPartState::Dead; }

 protected:
  virtual bool IsDead() const { return CurrLife >= TotalLife(); }  // asked while it is dying
  virtual void SetRendered(bool on) = 0;

  bool BaseTick(float dt);  // whether it is to be moved and drawn in this frame
  void Move(float dt);
  bool IsDying() const { return state == QelFxPartState::Dying; }
  bool IsShown() const { return !TypeHidden && (state == QelFxPartState::Live || IsDying()); }
  float Scale() const;
  float FadeInAlpha() const;
  float FadeOutAlpha() const;
  int FrameOf(int count, bool loop) const;  // of its texture; without a loop it runs past the last

  Ref<QelFxBundle> Bundle;
  float CurrLife = 0;
  float CurrShowOrHideLife = 0;
  bool NeedHide = false;
  Vec3 CurrVelocity{0};
  Vec3 CurrPos{0};

 private:
  void StepShowAndHide();
};
