// StallWindow: the twelve slots of another player's stall above the own bag and wallet, and a box that confirms a deal.
//
//   void QelBuyingViewHud::Build(Panel window) { BuildStall(window, {.slotPrefix = "w", .verb = "Sell", ...}); }
//   OpenConfirm(slot, most, [this](int amount) { Sell(amount); });
#pragma once
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/slot_cell.h"

struct QelMerchantListItem;

class StallWindow : public CodeWindow, public SlotHost {
 public:
  using Base = CodeWindow;
  StallWindow(const char* name, int order);
  ~StallWindow() override;

  static std::string PriceText(const QelMerchantListItem& ware, int pieces = 1);  // "12,345 VUVI"
  static bool IsStack(uint32_t itemId);

  void Update();

 protected:
  enum SlotKind : int { kWare, kBag, kDropArea };
  struct Captions {
    const char* slotPrefix;
    Place title;
    const char* verb;  // on the button that confirms
  };
  using CodeWindow::Open;  // only with a stall to show

  void BuildStall(Panel window, const Captions&);
  void AddDropArea(std::string_view name, const Place&, int index);  // unseen, behind the slots
  void ApplyScale();
  void SetTitle(std::string_view title) const;
  void Closed() override;

  const QelMerchantListItem* Filled(int slot) const;          // none for an empty slot
  void Remember(std::span<const QelMerchantListItem> wares);  // the question stays as long as its offer does
  static bool SameOffer(const QelMerchantListItem& one, const QelMerchantListItem& other);
  void SetWareCount(int slot, int32_t count);
  void Paint();
  void PaintBag();

  static void HideTip();
  static void ShowBagTip(int bagSlot, Vec2 at);
  static void ShowWareTip(const QelMerchantListItem&, std::string_view priceLabel, Vec2 at,
                          std::function<void()> onBuy = {});

  // Names the sum for what is typed. `confirmed` gets an amount from 1 to `most`, with each tap on the button while the
  // box is shown.
  void OpenConfirm(int slot, int most, std::function<void(int)> confirmed);
  void HideConfirm();

 private:
  static constexpr size_t kCurrencies = 3;
  void BuildWallet(Panel window);
  void BuildConfirm(Panel window, const char* verb);
  void PaintWallet();
  int TypedAmount() const;
  void PaintQuestion();
  void Confirm();

  std::vector<QelMerchantListItem> _wares;
  std::vector<Ref<Node>> _wareSlots;
  std::vector<Ref<Node>> _bagSlots;
  Ref<Text> _title;
  std::array<Ref<Text>, kCurrencies> _walletTexts;
  std::optional<std::array<uint32_t, kCurrencies>> _walletShown;
  const char* _verb = "";
  Ref<Node> _confirm;
  Ref<Text> _confirmText;
  Ref<InputField> _confirmCount;
  int _askedSlot = -1;
  int _most = 1;
  std::function<void(int)> _confirmed;
};
