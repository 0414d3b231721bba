// The parts of the stack of notices at the top right: a narrow bar with one line, and the panel with a whole notice.
//
//   NoticeBar bar(canvas, atlas, "Event", [this] { ... });
//   bar.Show("Double experience", NoticeBar::StripFor("Event", "Double experience"));
//   _detail.Show(canvas, *bar.Root(), "Event", "Double experience|Until Sunday", [this] { HideDetail(); });
#pragma once
#include "ui/core/kit/panel.h"

class NoticeBar {
 public:
  static constexpr Vec2 kSize{169, 22};
  enum class Strip : uint8_t { Green, Gold, Cyan, Maroon, Blue };
  static Strip StripFor(std::string_view title, std::string_view message);

  NoticeBar() = default;
  NoticeBar(const Panel& canvas, const std::shared_ptr<Texture>& atlas, std::string_view key,
            std::function<void()> onTap);
  void Show(std::string_view text, Strip);  // a text that is too long ends in dots
  void Destroy();
  UiRect* Root() const { return _root.get(); }

 private:
  Ref<UiRect> _root;
  Ref<Text> _label;
  Ref<TexImage> _body;
};

class NoticeDetail {
 public:
  // To the left of the bar. A "|" in the message begins a new line.
  void Show(const Panel& canvas, const UiRect& bar, std::string_view title, std::string_view message,
            std::function<void()> onClose);
  void Hide();
  void Destroy();

 private:
  void Build(const Panel& canvas, std::function<void()> onClose);

  Ref<UiRect> _root;
  Ref<Text> _title, _body;
};
