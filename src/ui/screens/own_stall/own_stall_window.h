// What the windows of the player's own stalls share: the frame, the size that the settings give them, and controls.
//
//   QelSlaveDetailHud::QelSlaveDetailHud() : OwnStallWindow("SlaveDetail", Centred(292, 328)) {}
//   _currencies.Add(window, {290, 246}, "ZB", PriceType::Balance);
#pragma once
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/slot_cell.h"

namespace PriceType {
enum : uint8_t { Balance = 1, Cash, Coins };
}
inline constexpr uint32_t kHighestPrice = 2'100'000'000;
inline constexpr std::string_view kDropPrices = "Close the stall? Its prices will be lost.";

class OwnStallWindow : public CodeWindow {
 public:
  using Base = CodeWindow;
  void ApplyScale();

 protected:
  static constexpr int kBelowPopups = 4900;
  OwnStallWindow(const char* name, const Place& place, int order = kBelowPopups);
  void Opened() override { ApplyScale(); }
};

std::vector<Ref<Node>> CellsOf(const Panel&, const SlotGrid&);  // that AddSlots has made there

// A check box, `at` from the upper left. A tap on its caption counts too.
Toggle& AddCaptionedCheckbox(
    const Panel&, std::string_view name, Vec2 at, std::string_view caption, float captionWidth,
    std::function<void(bool)> action = [](bool) {});

// Check boxes for the currencies, in one window or several. Those of the chosen currency are on.
class CurrencyToggles {
 public:
  std::function<void()> onChosen;

  void Add(const Panel&, Vec2 at, std::string_view caption, uint8_t type, float captionWidth = 44);
  uint8_t Chosen() const { return _chosen; }

 private:
  void Choose(uint8_t type);
  std::vector<std::pair<Ref<Toggle>, uint8_t>> _toggles;
  uint8_t _chosen = PriceType::Coins;
};
