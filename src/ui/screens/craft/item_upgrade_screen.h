// QelItemUpgradeScreen: the anvil's window. The player places an item and its scrolls, may look at a preview, and
// watches the server's verdict.
//
//   anvil->Open(npcSid, QelItemUpgradeOpcode::Accessories);
//   anvil->OnUpgradeResult(answer);      // after the item service has applied it to the bag; also when it is closed
//
// The rules are those of UpgradeSlots, the elements AnvilLayout's, and the verdict is played by AnvilAnimation.
#pragma once
#include "engine/scene/step.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/screens/craft/anvil_layout.h"

class AnvilAnimation;

class QelItemUpgradeScreen : public Component, public SlotHost, public Singleton<QelItemUpgradeScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& build);
  void Open(int16_t npcSid, QelItemUpgradeOpcode kind);
  void Hide();
  bool IsVisible() const { return _active && _active->ActiveSelf(); }
  void OnUpgradeResult(const QelItemUpgradePacket& answer);

  void Update();

 private:
  Ref<Node> FindRoot(std::string_view groupId) const;
  Ref<Node> ChooseRoot(QelItemUpgradeOpcode kind);
  AnvilAnimation& Animation();
  void Wire();
  bool Busy() const { return _pending || _animCo.Running(); }
  void Refresh();

  void OnTap(SlotCell& cell, PointerEvent& event) override;
  std::shared_ptr<Texture> IconOf(const SlotCell& cell) override;
  void OnLift(SlotCell& cell) override;
  GhostLook Ghost() const override { return {.size = 44}; }
  void OnPut(SlotCell& from, SlotCell* to) override;
  int PlacedBagOf(const SlotCell& cell) const;
  void Edit(const std::function<UpgradeSlots::Refusal()>& change);
  void TakeOut(int bag);
  void ShowTip(const SlotCell& cell) const;

  bool SendUpgrade(bool preview);
  void StopWaiting();
  void RequestPreview();
  void OnPreviewResult(uint32_t itemId);
  void PlayVerdict(bool success, uint32_t newItemId);
  Step CoPreview();
  Step CoVerdict(bool success, uint32_t newItemId);
  void SetPreview(uint32_t itemId);
  void SetResult(uint32_t itemId);

  const QelUifBuilder::BuildResult* _build = nullptr;
  Ref<Node> _active;
  bool _anvilSkin = false;
  AnvilLayout _layout;
  StepHandle _animCo;

  int16_t _npcSid = 0;
  UpgradeSlots _slots;
  BagRef _dragged;
  bool _pending = false;  // from the request until its verdict has been played
  InFlight<> _upgrade;
  bool _awaitingPreview = false;
  uint32_t _previewItemId = 0;
  uint32_t _lastSuccessItemId = 0;
};
