// QelBuyingCreateHud: the window in which the player lists what a buying stall is to buy, and opens it.
//
//   QelBuyingCreateHud::Ensure().Present();
//   QelBuyingCreateHud::Ensure().Place(slot, {.ItemId = gem, .Count = 5, .PriceType = PriceType::Coins, .Price = 200});
//
// What the open stall still wants is booked in QelOwnStall.
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/merchant_records.h"
#include "ui/screens/own_stall/own_stall_window.h"

class QelBuyingCreateHud : public OwnStallWindow, public SlotHost, public Singleton<QelBuyingCreateHud> {
 public:
  using Base = OwnStallWindow;
  static constexpr int Slots = 12;
  static constexpr size_t MaxSend = 11;

  QelBuyingCreateHud();
  static void ApplyVisualScale();
  static void EndLocalStall();

  void Present();  // with empty slots
  void Hide();     // takes back a request that is on its way
  void Place(int slot, const QelBuyingMerchantEntry& offer);

  bool IsLive() const { return _live; }
  void RequestCloseLive();
  void Abandon();  // the server has forgotten the stall: it ends here too, without a word

  void OnTap(SlotCell&, PointerEvent&) override;

 private:
  enum class Awaited : uint8_t { Open, Insert };

  void Build(Panel window) override;
  void Closed() override;
  void Dismiss() override;
  void PaintSlots();
  std::vector<QelBuyingMerchantEntry> Entries() const;
  void OnConfirm();
  void HandleOpen(int16_t result);
  void HandleInsert(int8_t result);
  void HandleClosed();
  void EndLive();

  std::array<QelBuyingMerchantEntry, Slots> _offers;  // item 0: empty
  std::vector<QelBuyingMerchantEntry> _sent;
  std::vector<Ref<Node>> _cells;
  Ref<Toggle> _slave;
  InFlight<Awaited> _awaited;
  bool _live = false;
  bool _pendingSlave = false;  // of the stall that is being opened or runs
};
