// QelChaoticExchangeScreen: the chaotic exchange on a group of the HUD's layout, for when QelPieceExchangeHud isn't
// there. A whole stack is exchanged at once, into the bag.
//
//   if (auto* screen = QelChaoticExchangeScreen::Instance()) screen->Open(npcSid);
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/screens/craft/bag_ref.h"
#include "ui/screens/craft/layout_slot.h"

struct QelPieceChangeItem;

class QelChaoticExchangeScreen : public Component, public SlotHost, public Singleton<QelChaoticExchangeScreen> {
 public:
  static constexpr int MatSlots = 3;

  void Bind(const QelUifBuilder::BuildResult& build);
  void Open(int16_t npcSid);
  void Hide();
  bool IsVisible() const { return _window.IsVisible(); }
  void OnExchangeResult(uint8_t op, uint32_t reqCoins);  // also when it is closed
  void OnPieceList(uint8_t result, const std::vector<QelPieceChangeItem>& list);

 private:
  void WireButtons(Node& root);
  void WireSlots(Node& root);
  void Repaint();
  void OnTap(SlotCell& cell, PointerEvent& event) override;
  void OnBagClick(int bag);
  void SetPiece(BagRef piece);
  void TryExchange();

  const QelUifBuilder::BuildResult* _build = nullptr;
  LayoutScreen _window;
  Ref<Text> _gold;
  LayoutSlot _pieceView;
  std::array<LayoutSlot, kBagSlots> _bag;

  int16_t _npcSid = 0;
  BagRef _piece;
  InFlight<> _exchange;
};
