// QelPackageExchangeScreen: shows what a package from the cash shop holds, lets the player choose where there is a
// choice, and has the server open it.
//
//   if (QelPackageExchangeScreen::TryOpenFromBag(bagSlot, itemId)) return;
#pragma once
#include <bitset>

#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/store_package_rewards.h"
#include "ui/core/kit/code_window.h"

class QelPackageExchangeScreen : public CodeWindow, public Singleton<QelPackageExchangeScreen> {
 public:
  using Base = CodeWindow;
  static constexpr size_t GridColumns = 6, GridRows = 5, GridSlots = GridColumns * GridRows;
  QelPackageExchangeScreen();

  static bool IsStorePackageItem(uint32_t itemId);
  static bool TryOpenFromBag(int bagSlot, uint32_t itemId);  // also the items that change gender or nation
  static QelPackageExchangeScreen* Ensure();                 // none outside the game

  bool Open(int bagSlot, uint32_t itemId);
  void Hide() { Close(); }
  bool IsVisible() const { return IsOpen(); }

  void Created();

  class RewardSlotClick : public PointerComponent {
   public:
    Ref<QelPackageExchangeScreen> Owner;
    size_t Index = 0;

    void OnPointerDown(PointerEvent&);
    void OnPointerClick(PointerEvent&);

   private:
    bool _tipWasOpen = false;  // any press closes the tooltip, before it is known to be a tap
  };

 private:
  struct Slot {
    Ref<Image> ground;
    Ref<TexImage> icon;
    Ref<Text> count;
    Ref<Node> glow;
  };

  void Build(Panel window) override;
  Slot BuildSlot(const Panel& grid, size_t index);
  void BuildConfirmation(const Panel& window);
  void Closed() override;

  bool NeedsPick() const { return _maxSelected != 0 && _maxSelected < _rewards.size(); }
  std::vector<uint32_t> PickedIds() const;
  void Paint();
  void UpdateHint(size_t shown);
  void TapSlot(size_t index, bool tipWasOpen);
  void TogglePick(size_t index);
  bool ShowsTipOf(size_t index) const;
  void ShowRewardTooltip(size_t index);
  void HideTooltip();

  void OnExchangeClicked();
  void OnConfirmClicked();
  void OnStorePackageList(const QelStorePackageExchangeList& list);
  void OnStoreResult(uint8_t sub, uint8_t result);

  std::array<Slot, GridSlots> _slots;
  Ref<Node> _confirmLayer;
  Ref<Text> _hint;
  int _bagSlot = -1;
  uint32_t _itemId = 0;
  InFlight<> _listing, _opening;  // of the package that is shown
  uint8_t _maxSelected = 0;
  std::vector<uint32_t> _exchangeItemIds;
  std::vector<QelStorePackageReward> _rewards;
  std::bitset<GridSlots> _picked;
  std::optional<size_t> _tipIndex;
};
