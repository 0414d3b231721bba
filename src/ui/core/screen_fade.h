// QelScreenFade: darkens the whole screen, slowly or at once. Touches go through it.
#pragma once
#include "engine/ui/graphic.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelScreenFade : public Component, public Singleton<QelScreenFade> {
 public:
  void FadeToBlack(float seconds);
  void FadeFromBlack(float seconds);  // from a clear screen too: it is black first
  void SnapBlack() { Set(1); }
  void Clear() { Set(0); }
  bool IsBlack() const { return _alpha >= 0.99f; }

  void Created();
  void Update();

 private:
  void Set(float alpha);
  void FadeTo(float alpha, float seconds);
  void Show(float alpha);

  Ref<Image> _black;
  float _alpha = 0, _target = 0, _perSecond = 0;
};
