/*
 * Builds a row of buttons over equal shares of a place and keeps the index of the chosen one; a
 * tap goes through Choose, which marks the tab before it calls back.
 */
#include "ui/core/kit/tab_strip.h"

void TabStrip::Build(const Panel& panel, const Place& place, const std::vector<std::string>& captions,
                     std::function<void(int)> onChosen, float gap, const Look& look) {
  _onChosen = std::move(onChosen);
  _tabs.clear();
  const Panel strip = panel.AddGroup("Tabs", place);
  const float share = 1.f / float(captions.size());
  for (int tab = 0; tab < int(captions.size()); ++tab) {
    // With four tabs, tab 1 spans 0.25 to 0.5 of the strip, and the negative width takes the gap
    // off that.
    const Place part{
        .min = {share * float(tab), 0}, .max = {share * float(tab + 1), 1}, .pivot = Vec2(0.5f), .size = {-gap, 0}};
    const std::string& caption = captions[size_t(tab)];
    _tabs.push_back(strip.AddButton("Tab" + caption, part, caption, look, [this, tab] { Choose(tab); }));
  }
}

void TabStrip::Choose(int tab) {
  Show(tab);
  if (_onChosen) _onChosen(tab);
}

void TabStrip::Show(int tab) {
  _chosen = tab;
  for (size_t i = 0; i < _tabs.size(); ++i)
    if (_tabs[i]) ShowChosen(*_tabs[i], int(i) == tab);
}
