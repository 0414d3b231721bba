/*
 * Ties controls to settings through a getter and a setter. Each Add method builds a row, stores a
 * closure in _rows that copies the getter's value into the control, and runs it once to fill the
 * row. Refresh runs the same closures again. They set controls silently, so that showing a value
 * isn't taken for a choice by the player.
 */
#include "ui/core/kit/option_rows.h"

#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/scene/node.h"

void OptionRows::Refresh() const {
  for (auto& show : _rows) show();
}

Look OptionRows::Sized(Look look) const {
  look.size = _textSize;
  return look;
}

void OptionRows::AddCheckbox(const Panel& panel, const Place& place, std::string_view caption,
                             std::function<bool()> get, std::function<void(bool)> set) {
  Panel row = panel.AddGroup(caption, place);
  Ref<Toggle> box = row.AddCheckbox("Switch", Pinned({0, 0.5f}, {0, 0}, 28, 28), std::move(set));
  row.AddLabel("Caption", Stretched(38), caption, Sized(look::kLabel));
  // The closure can outlive the control, hence the test of the reference.
  _rows.push_back([box, get = std::move(get)] {
    if (box) box->SetSilently(get());
  });
  _rows.back()();
}

void OptionRows::AddNumber(const Panel& panel, const Place& place, std::string_view caption, std::function<int()> get,
                           std::function<void(int)> set) {
  Panel row = panel.AddGroup(caption, place);
  row.AddLabel("Caption", Stretched(0, 0, 100), caption, Sized(look::kLabel));
  Ref<InputField> field = row.AddInput("Number", Pinned({1, 0.5f}, {0, 0}, 90, 32), "", Sized(look::kField));
  field->content = InputField::Content::Whole;
  // The getter is copied here, because the refresh closure below still needs it.
  field->onEndEdit.Add(*field, [field, get, set = std::move(set)](const std::string& text) {
    set(Parse<int>(text).value_or(0));
    // Reading back shows what the setter kept, for example after clamping. Text that isn't a
    // number arrives there as 0.
    if (field) field->SetSilently(std::to_string(get()));  // what was made of it
  });
  _rows.push_back([field, get = std::move(get)] {
    // A field with the focus is left alone, or a refresh would overwrite what is being typed.
    if (field && !field->Focused()) field->SetSilently(std::to_string(get()));
  });
  _rows.back()();
}

void OptionRows::AddSlider(const Panel& panel, const Place& place, std::string_view caption, Range range,
                           std::function<float()> get, std::function<void(float)> set) {
  Panel row = panel.AddGroup(caption, place);
  row.AddLabel("Caption", {{0, 0}, {0.35f, 1}, {0, 0.5f}}, caption, Sized(look::kLabel));
  Ref<Text> readout = row.AddLabel("Value", {{0.85f, 0}, {1, 1}, {1, 0.5f}}, "", Sized(look::kValue));
  auto show = [readout, format = range.format](float value) {
    if (readout) readout->Set(ToText(value, format));
  };
  auto chosen = [set = std::move(set), show](float value) {
    set(value);
    // This is the slider's own value, not the getter's; if the setter alters it, the difference
    // shows at the next Refresh.
    show(value);
  };
  Ref<Slider> slider =
      row.AddSlider("Slider", {{0.35f, 0.5f}, {0.84f, 0.5f}, {0, 0.5f}, {0, 0}, {0, 22}}, range.min, range.max, chosen);
  // Only the exact format "0" gives whole steps.
  slider->whole = std::string_view(range.format) == "0";
  _rows.push_back([slider, show, get = std::move(get)] {
    float value = get();
    if (slider) slider->SetSilently(value);
    show(value);
  });
  _rows.back()();
}
