// QelSettingsHud: the settings window, with a tab for each of its eight pages. Every change is saved and applied at
// once.
//
//   QelSettingsHud::Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/code_window.h"

// Defined in the source file beside the tables. The class needs only pointers and references to
// them.
struct SettingsPage;
struct SettingsSlider;
struct SettingsSwitch;

class QelSettingsHud : public CodeWindow, public Singleton<QelSettingsHud> {
 public:
  using Base = CodeWindow;
  QelSettingsHud();

  static void Toggle() { Ensure().ToggleOpen(); }
  static void Show() { Ensure().Open(); }
  static void Hide();
  void ShowPage(size_t index);
  void BeginScreenLayout();

  void Created();

 private:
  // The parts that ShowPage switches or recolours. A tab's index in _tabs is also the index of its
  // page.
  struct Tab {
    Ref<Image> face;
    Ref<Node> mark, page;
    Ref<Text> label;
  };
  struct SwitchRow {
    // Points into a constant table that outlives the window, so the row does not own it.
    const SettingsSwitch* setting;
    Ref<Text> caption;
  };
  struct SliderRow {
    const SettingsSlider* setting;
    Ref<Slider> slider;
    Ref<Text> readout;
  };

  void Build(Panel window) override;
  void Opened() override;
  void AddCloseButton(const Panel& window);
  Panel AddPage(const Panel& window, std::string_view title);
  void FillPage(const Panel& page, const SettingsPage&);
  void AddSwitch(const Panel& page, Vec2 at, const SettingsSwitch&);
  void AddSliderRow(const Panel& page, float y, const SettingsSlider&);
  // Call it after the field has been written. With reequip the player's equipment is refreshed
  // too, which a change of looks needs.
  void Commit(bool reequip);
  void RefreshAll();

  std::vector<Tab> _tabs;
  std::vector<SwitchRow> _switches;
  std::vector<SliderRow> _sliders;
};
