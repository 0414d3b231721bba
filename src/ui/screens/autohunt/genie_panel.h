// QelGeniePanel: the window of the automatic hunt's options. It edits them in place; the HUD saves them.
//
//   QelGeniePanel::Ensure(&node()).Open(*this, _options);
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/option_rows.h"
#include "ui/core/kit/tab_strip.h"

class QelGenieHud;
class QelGenieOptions;
class QelGenieSlotView;

class QelGeniePanel : public CodeWindow, public Singleton<QelGeniePanel> {
 public:
  using Base = CodeWindow;
  QelGeniePanel();

  void Open(QelGenieHud& owner, std::shared_ptr<QelGenieOptions> options);
  void Refresh();
  void ShowPage(int page);
  void SetTime(int hours);
  static std::string TimeText(int hours);
  void PaintSlot(int slot, uint32_t id);
  int HitSlot(Vec2 screen) const;  // -1: none

  // It stands where the player has dragged it, as far as the windows at the right edge leave room.
  float HomeX() const { return _homeX; }
  void SetHomeX(float x);
  void SetRightInset(float inset);
  void ApplyVisualScale();

  void Update();

 private:
  static constexpr float kTextSize = 18;  // in the small units of its canvas

  void Build(Panel window) override;
  void Opened() override;
  void Dismiss() override;
  void BuildHeader(const Panel& window);
  void BuildAttack(const Panel& page);
  void BuildRecovery(const Panel& page);
  void BuildSupport(const Panel& page);
  void BuildOther(const Panel& page);

  void AddToggle(const Panel& page, std::string_view caption, bool& flag);
  void AddToggle(const Panel& parent, const Place&, std::string_view caption, std::function<bool()> get,
                 std::function<void(bool)> set);
  void AddSlider(const Panel& page, std::string_view caption, float max, uint8_t& value);
  void AddNumber(const Panel& page, std::string_view caption, uint16_t& value);
  void AddSlots(const Panel& page, std::string_view heading, int first, int count);
  void AddSlot(const Panel& parent, const Place&, int slot);
  void ApplyPlace();

  Ref<QelGenieHud> _owner;
  std::shared_ptr<QelGenieOptions> _opt;  // the rows refer to its fields
  Ref<Text> _time;
  TabStrip _tabs;
  Panel _content;
  std::vector<Panel> _pages;
  OptionRows _rows{kTextSize};
  std::vector<Ref<QelGenieSlotView>> _slots;
  float _homeX;
  float _blockWidth = 0;
};
