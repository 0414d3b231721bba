// TabStrip: a row of buttons of which one is chosen.
//
//   _tabs.Build(window, At(16, 48, 420, 36), {"Hunt", "Support", "Other"}, [this](int tab) { ShowPage(tab); });
//   _tabs.Choose(0);
#pragma once
#include "ui/core/kit/panel.h"

class TabStrip {
 public:
  // The tabs share the place evenly; each is named "Tab" and its caption.
  void Build(const Panel&, const Place&, const std::vector<std::string>& captions, std::function<void(int)> onChosen,
             float gap = 4, const Look& = look::kTab);
  void Choose(int tab);  // as a tap does
  void Show(int tab);    // only the look
  int Chosen() const { return _chosen; }

 private:
  std::vector<Ref<Button>> _tabs;
  std::function<void(int)> _onChosen;
  int _chosen = -1;
};
