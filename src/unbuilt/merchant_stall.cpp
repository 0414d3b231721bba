// Stands in for src/ui/screens/trade/merchant_stall.h until it is built.
#include "ui/screens/trade/merchant_stall.h"

#include "kit/unbuilt.h"

// Stall calls use neither the node nor the item ids and only pass their names to Unbuilt. The span
// is not stored, so the caller's array need not outlive the call.
void QelMerchantStall::AttachLocal(Node&, std::span<const uint32_t>, bool, bool) {
  Unbuilt("QelMerchantStall::AttachLocal");
}
void QelMerchantStall::DetachLocal(Node&) { Unbuilt("QelMerchantStall::DetachLocal"); }
void QelMerchantStall::RefreshViewLimits() { Unbuilt("QelMerchantStall::RefreshViewLimits"); }
void QelMerchantStall::SetLod(QelPlayerLodTier) { Unbuilt("QelMerchantStall::SetLod"); }
