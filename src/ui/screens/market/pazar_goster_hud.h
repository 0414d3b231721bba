// QelPazarGosterHud: another player's selling stall. A tap on a ware, or dragging it to the bag, leads to buying it.
//
//   if (QelPazarGosterHud::LayoutAvailable()) QelPazarGosterHud::Ensure().RequestOpen(ownerId);
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/screens/market/stall_visit.h"
#include "ui/screens/market/stall_window.h"

struct QelMerchantBuyResult;

class QelPazarGosterHud : public StallWindow, public Singleton<QelPazarGosterHud> {
 public:
  using Base = StallWindow;
  QelPazarGosterHud() : StallWindow("PazarGoster", 5040) {}

  static bool LayoutAvailable();                      // else the older window serves
  static std::string ResolvePlayerName(int16_t sid);  // empty when nobody of that id is around
  static void WhisperTo(const std::string& owner);
  static void ApplyVisualScale();

  void RequestOpen(int16_t merchantSid);  // the window opens with the server's answer
  void RequestBuy(uint32_t itemId, uint16_t count, uint8_t merchSlot);
  void Close(bool sendCancel);
  void Hide() { Close(false); }
  void HandleMerchantGone(int16_t sid);
  std::string OwnerName() const { return ResolvePlayerName(_merchantSid); }

  void Created();

 private:
  struct Purchase {
    uint32_t itemId;
    uint8_t slot;
    bool operator==(const Purchase&) const = default;
  };
  enum class List : uint8_t { Opens, Refreshes };
  struct Listing {
    int16_t owner = 0;
    List list = List::Opens;
    bool operator==(const Listing& other) const { return owner == other.owner; }  // all that the answer names
  };

  void Build(Panel window) override;
  void Dismiss() override { Close(true); }
  void OnTap(SlotCell&, PointerEvent&) override;
  std::shared_ptr<Texture> IconOf(const SlotCell&) override;
  void OnLift(SlotCell&) override;
  void OnPut(SlotCell& from, SlotCell* to) override;

  void SetMerchant(int16_t sid);
  void RequestList(List);
  void HandleList(int16_t result, int16_t owner, const std::vector<QelMerchantListItem>& wares,
                  const std::string& busyName);
  void ShowList(std::span<const QelMerchantListItem> wares, List);
  void HandleRegionUpdate(int16_t sid);
  void AskToBuy(int slot);
  void HandleBuy(const QelMerchantBuyResult&);

  int16_t _merchantSid = 0;
  int16_t _listedSid = 0;  // whose wares are shown
  InFlight<Listing> _list{StallVisit::kListTimeoutSec, [this] {
                            if (_list.Peek()->list == List::Opens) TellUnanswered(StallVisit::kSilent);
                          }};
  InFlight<Purchase> _purchase{3, "Purchase timed out."};
};
