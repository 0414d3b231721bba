// QelItemCrashHud: breaks one item down. What it may yield rolls through nine slots until the server has answered.
//
//   if (auto* window = QelItemCrashHud::Instance()) window->Open(npcSid);
#pragma once
#include "engine/base/random.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/screens/craft/craft_window.h"

struct QelItemUpgradePacket;

class QelItemCrashHud : public CraftWindow, public Singleton<QelItemCrashHud> {
 public:
  using Base = CraftWindow;
  static constexpr int OutSlots = 9;
  static constexpr double RollStep = 0.05;

  QelItemCrashHud() : CraftWindow("ItemDissassembling", 472) {}

  void OnCrashResult(const QelItemUpgradePacket& answer);  // changes the bag, also when the window is closed
  bool TryDropFromInventory(Vec2 screen, int bagIndex);    // true when the point is over the source slot

  void Update();

 private:
  enum : int { KindSource = 1, KindOut };
  enum class Roll : uint8_t { Still, Rolling, Sent, Revealing };

  void Build(Panel window) override;
  void Reset() override;
  void Closed() override;
  void PaintOwnSlots() override;
  bool IsPlaced(int bag) const override { return _source.Is(bag); }
  int BagOf(const SlotCell& cell) const override;
  void OnTap(SlotCell& cell, PointerEvent& event) override;
  GhostLook Ghost() const override { return {.size = 46}; }
  void OnPut(SlotCell& from, SlotCell* to) override;

  bool IsRequestOut() const { return _roll == Roll::Sent || _roll == Roll::Revealing; }
  void PlaceSource(int bag);
  void RemoveSource();
  void BuildPreview();
  void StartRoll();
  void AskToStop();
  void StopRoll();
  void StopRolling();
  void AbortRoll(std::string_view why);
  void PaintRoll();
  void Reveal();
  void ApplyToBag(const QelItemUpgradePacket& answer, const BagRef& sent);  // which it may not name

  Ref<Node> _sourceView;
  std::array<Ref<Node>, OutSlots> _outViews;
  BagRef _source;
  InFlight<BagRef> _sent;  // goes on when the window is closed: its answer takes the item out of the bag
  std::vector<uint32_t> _pool;
  std::array<QelItemData, OutSlots> _outs;
  bool _preview = false;
  Roll _roll = Roll::Still;
  Every _rollFrame{RollStep};
  Countdown _reveal;
  Random _random;
};
