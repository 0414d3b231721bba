// The hall behind the character select screen: its seats and its camera, and the account's characters in them.
#pragma once
#include "kit/singleton.h"

class QelChrSelectThroneRoom : public engine::Component, public Singleton<QelChrSelectThroneRoom> {
 public:
  static void HideIfPresent();
};

class QelChrSelectAvatars : public engine::Component, public Singleton<QelChrSelectAvatars> {
 public:
  // The character gets up while the screen turns black; then it calls. A second entry meanwhile does nothing.
  void BeginEnterGame(int slot, std::function<void()> onBlack);
};
