/*
 * Declares a stall that static calls attach to a character's body and take off again, while the
 * level of detail is set per stall.
 */
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "world/units/character_ground_snap.h"

enum class QelPlayerLodTier : uint8_t;

// The market stall that stands before its keeper.
class QelMerchantStall : public QelStallPart {
 public:
  using Base = QelStallPart;

  static void AttachLocal(Node& body, std::span<const uint32_t> itemIds, bool slaveVariant, bool buying);
  static void DetachLocal(Node& body);
  static void RefreshViewLimits();
  void SetLod(QelPlayerLodTier);
};
