// OptionRows: switches, sliders and numbers for settings. Each shows what `get` gives and tells `set` what the player
// chooses.
//
//   _options.AddCheckbox(page, At(16, 48, 314, 34), "Music", [] { return QelSettings::Music; }, [](bool on) {
//       QelSettings::Music = on; });
//   // After the settings have changed elsewhere.
//   _options.Refresh();
#pragma once
#include "ui/core/kit/panel.h"

class OptionRows {
 public:
  explicit OptionRows(float textSize = look::kLabel.size) : _textSize(textSize) {}

  void AddCheckbox(const Panel&, const Place&, std::string_view caption, std::function<bool()> get,
                   std::function<void(bool)> set);
  void AddNumber(const Panel&, const Place&, std::string_view caption, std::function<int()> get,
                 std::function<void(int)> set);

  struct Range {
    float min, max;
    const char* format = "0";  // of the value beside the slider; "0.00" also makes it stop between whole numbers
  };
  void AddSlider(const Panel&, const Place&, std::string_view caption, Range, std::function<float()> get,
                 std::function<void(float)> set);

  void Refresh() const;  // never calls `set`

 private:
  Look Sized(Look) const;

  float _textSize;
  std::vector<std::function<void()>> _rows;
};
