// QelWarehouseScreen: the inn's warehouse, with its pages of cells and its gold, above the player's bag.
//
//   if (auto* warehouse = QelWarehouseScreen::Instance()) warehouse->Open(packet, npcSid);
//
// The window and its gestures are in warehouse_screen.cpp, the transfers in warehouse_screen_transfers.cpp. One
// transfer at a time waits for its result. A deposit shows in its cell meanwhile, but nothing changes until the server
// accepts it.
#pragma once
#include "kit/singleton.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/kit/storage_request.h"

class QelCountableQtyPopup;
struct QelWarehousePacket;

class QelWarehouseScreen : public Component, public Singleton<QelWarehouseScreen>, public SlotHost {
 public:
  static constexpr int SlotsPerPage = 24, MaxPages = 8, BagSlots = QelInventoryLayout::HaveMax;
  static constexpr int kAnywhere = -1;  // leaves the choice of a cell or a bag slot to the warehouse

  void Bind(const QelUifBuilder::BuildResult& hud);  // which has to outlive the window
  void Open(const QelWarehousePacket& packet, int16_t npcSid);
  void Refresh();
  void Hide();
  bool IsVisible() const { return _window.IsVisible(); }
  bool IsSeen() const { return _window.IsSeen(); }

  std::span<const QelItemData> Items() const { return _items; }
  uint32_t InnCoins() const { return _innCoins; }

  // Asked for and on their way. Who closes the window meanwhile doesn't want them any more.
  InFlight<> Contents;

  // ---- Transfers. A cell is counted through all pages.
  void PromptDepositGold();
  void PromptWithdrawGold();
  void DepositBagSlot(int bagIndex, int cell = kAnywhere);
  bool TryDepositFromBag(int bagIndex, const QelItemData& item, int cell = kAnywhere);  // false: it takes none now
  void WithdrawSlot(int cell, int bagIndex = kAnywhere);
  void OnMoveResult(uint8_t result);

  void Update();

 private:
  enum SlotKind { kWare, kBag };
  enum class PendingOp : uint8_t { Deposit, Withdraw, DepositGold, WithdrawGold };
  struct Transfer {
    PendingOp op;
    QelItemData item;  // as it was when it was asked for
    int bagIndex = 0;
    int cell = 0;
    int count = 0;  // pieces or gold
  };
  // A slot and what it held when a finger came to it.
  struct Touched {
    int kind = kWare;
    int place = -1;  // the cell or the bag slot
    uint32_t itemId = 0;
    bool operator==(const Touched&) const = default;
  };

  // ---- The window
  void WireSlots(Node& group);
  void EnsureVipButton(Node& group);
  void OpenVipWarehouse() const;
  void TurnPage(int by);
  QelItemData ShownIn(const SlotCell&) const;
  Touched Touch(const SlotCell&) const;
  bool InspectSlot(const SlotCell&);  // false for the second tap, which moves the item
  QelCountableQtyPopup* EnsureQtyPopup() const;

  void OnTap(SlotCell&, PointerEvent&) override;
  std::shared_ptr<Texture> IconOf(const SlotCell&) override;
  void OnLift(SlotCell&) override;
  void OnPut(SlotCell& from, SlotCell* to) override;
  void OnDragOver() override;

  // ---- Transfers
  bool TransferBusy() const;  // tells the player
  void AskAmount(std::string_view title, int most, std::function<void(int)> send);
  std::optional<int> ResolveDepositCell(uint32_t itemId, int wanted) const;
  void SendGold(PendingOp op, int amount);
  void SendDepositItem(int bagIndex, const QelItemData& item, int cell, int count);
  void Send(const Transfer&);
  void Apply(const Transfer&);

  const QelUifBuilder::BuildResult* _build = nullptr;
  LayoutScreen _window;
  std::vector<Ref<SlotCell>> _slots;  // of both nations' groups

  std::array<QelItemData, SlotsPerPage * MaxPages> _items;
  int _page = 0;
  int16_t _npcSid = 0;
  uint32_t _innCoins = 0;
  StorageRequest<Transfer> _pending;

  std::optional<Touched> _dragged;
  Countdown _ignoreClicks;
  Touched _seen;
  Countdown _secondTap;
};
