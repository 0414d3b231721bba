// QelMerchantStall: the counter that stands before a stall's keeper, and the display of wares over his head.
//
//   QelMerchantStall::AttachLocal(body, itemIds, offline, buying);
//   if (auto stall = body.Below<QelMerchantStall>()) stall->RefreshIcons(itemIds);
//   QelMerchantStall::DetachLocal(body);
//
// In a crowded market only the nearest eight stalls of others show their displays.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "world/units/character_ground_snap.h"

enum class QelPlayerLodTier : uint8_t;

// Marks a display with the body that it belongs to.
class QelMerchantDisplayTag : public Component {
 public:
  Ref<Node> Owner;
};

class QelMerchantStall : public QelStallPart {
 public:
  using Base = QelStallPart;
  static constexpr size_t DisplaySlots = 4;

  // A stall of the same kind and variant stays, and takes the ids if there are any.
  static QelMerchantStall& AttachLocal(Node& body, std::span<const uint32_t> itemIds, bool slaveVariant, bool buying);
  static void DetachLocal(Node& body);
  static void RefreshViewLimits();
  static void TickCrowdBudget(bool force);
  static void ApplySectionScale();

  bool IsSlaveVariant() const { return _slaveVariant; }
  bool IsBuying() const { return _buying; }
  void SetLod(QelPlayerLodTier);
  void RefreshIcons(std::span<const uint32_t> itemIds);  // shows the first four that aren't 0
  void OpenSellerStall() const;
  void ShowSlotToolTip(uint32_t itemId);

  void LateUpdate();
  void Disabled() { HideDisplay(); }
  void Destroyed();

 private:
  struct Wanted {
    bool prop = false;
    bool display = false;
  };

  Wanted WantedParts() const;
  bool CompetesForDisplay() const;
  void WantDisplay(bool wanted);
  void EnsureDisplay();
  bool BuildSection(Node& canvas);
  void WireSection(Node& section);
  void ApplyDisplayIcons();
  void HideDisplay();
  void FollowKeeper();
  void RefreshHeadHeight();
  int16_t SellerSid() const;

  Ref<Node> _follow;
  bool _isLocalOwner = false;
  bool _slaveVariant = false;
  bool _buying = false;
  QelPlayerLodTier _lod{};
  Ref<Node> _prop;
  Ref<Node> _display;
  bool _displayWanted = false;
  std::array<Ref<Node>, DisplaySlots> _slots;
  std::array<uint32_t, DisplaySlots> _itemIds{};
  float _headWorldY = 1.8f;
  double _refreshHeadAt = 0;
};
