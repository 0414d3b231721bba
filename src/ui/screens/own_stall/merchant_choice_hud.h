// QelMerchantChoiceHud: asks whether the player's stall is to sell or to buy.
//
//   QelMerchantChoiceHud::Ensure().Present();
#pragma once
#include "kit/singleton.h"
#include "ui/screens/own_stall/own_stall_window.h"

class QelMerchantChoiceHud : public OwnStallWindow, public Singleton<QelMerchantChoiceHud> {
 public:
  using Base = OwnStallWindow;
  QelMerchantChoiceHud();
  static void ApplyVisualScale();

  void Present() { Open(); }
  void Hide() { Close(); }

 private:
  void Build(Panel window) override;
  void OnSelling();
  void OnBuying();
};
