// QelPieceExchangeHud: exchanges chaotic pieces for random items. "Start" begins a roll, "Stop" sends the request, and
// what has arrived meanwhile is revealed.
//
//   if (auto* window = QelPieceExchangeHud::Instance()) window->Open(npcSid);
#pragma once
#include "engine/base/random.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/craft/bag_ref.h"
#include "ui/screens/craft/layout_slot.h"
#include "ui/screens/craft/piece_drop_list.h"

// Only references to this record appear below, so the forward declaration is enough here.
struct QelItemCountChangeEntry;

// The window is also the SlotHost of its own cells, so taps, drags and icons come back to it
// through the overrides below. Instance() can yield null, hence the check in the usage above.
class QelPieceExchangeHud : public CodeWindow, public SlotHost, public Singleton<QelPieceExchangeHud> {
 public:
  using Base = CodeWindow;
  // Sets the size of _previews, so an index into the previews must stay within 0 to 2.
  static constexpr int PreviewSlots = 3;
  static constexpr int32_t UniqueChangeFx = 13041;
  // In seconds, as the period of _rollFrame: 0.05 gives at most twenty steps a second.
  static constexpr double RollStep = 0.05;

  QelPieceExchangeHud();

  void Open(int16_t npcSid);
  void Hide() { Close(); }
  bool IsVisible() const { return IsOpen(); }
  void OnExchangeResult(uint8_t op, uint32_t reqCoins);
  void OnPieceList(uint8_t result, std::span<const QelPieceChangeItem> list);

  void Update();

 private:
  // One value holds the whole state of a roll, so two phases can't overlap. A new window begins in
  // Still.
  enum class Roll : uint8_t { Still, Rolling, Sent, Revealing };

  void Build(Panel window) override;
  void BuildSlots(const Panel& window);
  void BuildChecks(const Panel& window);
  void Closed() override;
  void Repaint();

  void OnTap(SlotCell& cell, PointerEvent& event) override;
  std::shared_ptr<Texture> IconOf(const SlotCell& cell) override;
  // The cell's index is taken as a bag position, so a cell that can be lifted must carry one. The
  // reference is kept in _dragged.
  void OnLift(SlotCell& cell) override { _dragged = BagRef(cell.index); }
  GhostLook Ghost() const override { return {.size = 40}; }
  void OnPut(SlotCell& from, SlotCell* to) override;
  void AskCount(BagRef piece);
  void Commit(BagRef piece, int count);
  void ClearPiece();
  void ChooseDest(uint8_t dest);
  int ExchangeCount() const;

  void TryExchange();
  void StopExchange();
  void SendExchange();
  void OnCount(const QelItemCountChangeEntry& change);
  void PaintRoll();
  void FinishRoll();
  void ResetRoll();
  void PlayUniqueFx() const;

  int16_t _npcSid = 0;
  BagRef _piece;
  BagRef _dragged;
  int _exchangeCount = 1;
  uint8_t _dest = 0;
  PieceDropList _drops;

  Roll _roll = Roll::Still;
  Every _rollFrame{RollStep};
  Countdown _reveal;
  // Starts at -1, which is no valid index into _previews.
  int _rollSlot = -1;
  InFlight<> _exchange;
  Random _random;
  uint32_t _gemItemId = 0;     // as it was sent
  std::vector<uint32_t> _won;  // the last ones, as many as can be shown
  bool _wonUnique = false;

  Ref<Text> _gold;
  LayoutSlot _pieceView;
  std::array<LayoutSlot, PreviewSlots> _previews;
  std::array<LayoutSlot, kBagSlots> _bag;
  std::vector<Ref<Node>> _marks;
};
