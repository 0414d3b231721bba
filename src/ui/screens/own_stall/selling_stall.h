// SellingStall: the player's selling stall from the request to open it until it closes, for a window to show.
//
//   class QelMerchantScreen : public OwnStallWindow, public SellingStall { ... };
//   QelMerchantScreen::Ensure().BeginOpen();
//
// The server decides every step. The game reads the state in QelOwnStall, which this keeps up to date.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "kit/timing.h"
#include "net/records/in_flight.h"
#include "net/records/item_data.h"

class SellingStall {
 public:
  static constexpr int MerchSlots = 12;

  struct MerchSlot {
    uint32_t ItemId = 0;
    uint16_t Count = 0;
    uint32_t Price = 0;  // of one unit
    uint8_t PriceType = 0;
    uint8_t BagPos = 0;
    bool Confirmed = false;  // by the server
    bool Moved = false;      // out of its place in the bag, by the player
    bool Offered() const { return Confirmed && ItemId != 0; }
    bool operator==(const MerchSlot&) const = default;
  };
  // An item on its way from the bag to the stall.
  struct Placing {
    QelItemData item;  // as it lay in the bag when the player chose it
    MerchSlot offer;
    uint8_t slot = 0;
  };
  static constexpr double kAddSeconds = 5;

  virtual ~SellingStall();

  void BeginOpen();
  void RequestClose();
  static void CloseDraft();  // of the stall that is being set up, if there is one
  void AskToCloseDraft();    // for Escape: only prices are worth a question
  void Abandon();            // the server has forgotten the stall: it ends here too, without a word

  bool IsPreparing() const { return _phase == Phase::Preparing || _phase == Phase::Registering; }
  bool IsInsertPending() const { return _phase == Phase::Registering; }
  bool IsLive() const { return _phase == Phase::Live; }
  bool IsAdding() const { return _adding.Busy(); }

  const std::array<MerchSlot, MerchSlots>& Slots() const { return _slots; }
  int FindFreeSlot() const;  // -1 without one
  int ConfirmedCount() const;
  std::vector<uint32_t> DisplayIds() const;

  bool RequestAdd(const Placing&);  // false: nothing was sent
  void RequestCancel(uint8_t slot);
  void RequestInsert(const std::string& advert, bool offline);  // asks first when something still costs 1

 protected:
  explicit SellingStall(bool offlineLook) : _offlineLook(offlineLook) {}

  virtual void ShowSetUp() = 0;
  virtual void HideSetUp() = 0;
  virtual void SlotsChanged() = 0;
  virtual void AddRefused() = 0;
  virtual void Added([[maybe_unused]] int slot) {}
  virtual void CancelRefused([[maybe_unused]] int16_t result) {}
  virtual void WentLive() {}
  virtual void Sold(uint32_t itemId, const std::string& buyer) = 0;

 private:
  enum class Phase : uint8_t { Idle, Preparing, Registering, Live };

  void Enter(Phase);
  void Listen();
  void HandleOpenResult(int16_t code);
  void HandleItemAdd(bool accepted, uint8_t serverSlot);
  void HandleItemCancel(int16_t result, uint8_t slot);
  void HandleBagSlotCleared(int bagPos);
  bool CancelLostItems();
  bool MayInsert();
  void Insert(std::string_view advert, bool offline);
  void HandleInserted();
  void HandleItemPurchased(uint32_t itemId, const std::string& buyer);
  void HandleClosed();
  void End();

  static inline SellingStall* _listening = nullptr;  // the server's answers are for the window that asked last
  std::vector<Token> _subscriptions;
  const bool _offlineLook;
  Phase _phase = Phase::Idle;
  InFlight<> _opening, _registering;
  bool _openRetry = false;
  std::array<MerchSlot, MerchSlots> _slots;
  InFlight<Placing> _adding{kAddSeconds, "Merchant add timed out — try again."};
  uint8_t _cancelled = 0;  // the slot that was last taken back, while its answer is awaited
  Countdown _cancelling;
};
