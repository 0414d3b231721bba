#pragma once

// The screen that covers everything while the game loads. Each Show needs its Hide.
class QelLoadingOverlay {
 public:
  static void Show(std::string_view message, float minSeconds);
  static void Hide();
};
