// QelExchangeScreen: the window of a trade with another player, the box that asks whether to trade, and the one that
// asks whether the offers are agreed. It follows QelExchangeState; the game's interface hides it when the trade ends.
//
//   screen->EnsureTradePanelVisible();
//   screen->Refresh();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/core/kit/slot_cell.h"

class QelExchangeScreen : public Component, public Singleton<QelExchangeScreen>, public SlotHost {
 public:
  static constexpr int TradeSlots = 9;
  static constexpr int BagSlots = 28;

  void Bind(const QelUifBuilder::BuildResult& index);  // which must outlive the window
  bool IsVisible() const { return IsTradePanelVisible() || (_invite && _invite->ActiveSelf()); }
  bool IsTradePanelVisible() const { return _window.IsVisible(); }
  bool IsTradePanelSeen() const { return _window.IsSeen(); }

  void ShowInvite();
  void ShowWaiting() { HideInviteOnly(); }
  void ShowTrading();
  void EnsureTradePanelVisible();
  void Refresh();

  void Hide();
  void HideInviteOnly();
  void HideTradeConfirm();

  // A tap on an offered item tells what it is, as holding one in the bag does.
  void OnTap(SlotCell&, PointerEvent&) override;
  bool OnHold(SlotCell&) override;

  void Created();
  void Update();

 private:
  enum SlotKind { kMine, kTheirs, kBag };

  void EnsureBound();
  void WireWindow();
  void WireInvite();
  void FindAreas(Node& root);
  void Repaint();

  void OfferFromBag(int bag);
  void ShowTip(const SlotCell&);
  void AskForGold();
  void AskToDecide();
  bool EnsureConfirm();
  void Decide();
  void Close();

  const QelUifBuilder::BuildResult* _build = nullptr;
  LayoutScreen _window;
  Ref<Node> _invite;
  Ref<Node> _confirm;

  // Of the group that is shown.
  std::array<Ref<Node>, TradeSlots> _mine;
  std::array<Ref<Node>, TradeSlots> _theirs;
  std::array<Ref<Node>, BagSlots> _bag;
};
