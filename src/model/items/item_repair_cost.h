#pragma once

struct QelItemResolved;

// What it costs to repair an item, in gold.
namespace QelItemRepairCost {
bool CanRepair(const QelItemResolved& item);
uint32_t Calculate(const QelItemResolved& item, int32_t currentDurability);
uint32_t Calculate(int32_t buyPrice, int32_t maxDurability, int32_t currentDurability);
}  // namespace QelItemRepairCost
