// QelUpgradeSelectScreen: asks at the anvil which kind of upgrade is wanted, where no dialogue offers them.
//
//   choice->Open(npcSid, [](uint8_t pick) { ... });      // 0 items, 1 accessories, 2 reverse
#pragma once
#include "kit/pending.h"
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"

class QelUpgradeSelectScreen : public Component, public Singleton<QelUpgradeSelectScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& build);
  void Open(int16_t npcSid, std::function<void(uint8_t)> onPick);  // without its layout it picks 0 at once
  void Hide();
  bool IsVisible() const { return _window.IsVisible(); }
  void Pick(uint8_t index);

 private:
  void Wire();
  void EnsureReverseButton(Node& root);

  const QelUifBuilder::BuildResult* _build = nullptr;
  LayoutScreen _window;
  Pending<uint8_t> _onPick;
};
