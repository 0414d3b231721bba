#include "model/items/mix_fit.h"

namespace {

using QelItemCraftTables::CraftStack;
using QelItemCraftTables::MixRecipe;

// An id that ends in 000 stands for all variants of the item.
bool Matches(uint32_t wanted, uint32_t itemId) {
  return wanted == itemId || (wanted % 1000 == 0 && wanted / 1000 == itemId / 1000);
}

// How many the recipe takes of each material. Empty when it is for other items.
std::vector<int32_t> Needs(std::span<const CraftStack> materials, const MixRecipe& recipe) {
  std::vector<int32_t> needs(materials.size());
  for (const CraftStack& entry : recipe.Origins) {
    if (entry.ItemId == 0 || entry.Count < 1) continue;
    size_t i = 0;
    while (i < needs.size() && (needs[i] != 0 || !Matches(entry.ItemId, materials[i].ItemId))) ++i;
    if (i == needs.size()) return {};
    needs[i] = entry.Count;
  }
  return std::ranges::count(needs, 0) ? std::vector<int32_t>() : needs;
}

// None when one of them is short.
std::optional<int64_t> Excess(std::span<const CraftStack> materials, std::span<const int32_t> needs) {
  int64_t excess = 0;
  for (size_t i = 0; i < needs.size(); ++i) {
    if (materials[i].Count < needs[i]) return std::nullopt;
    excess += materials[i].Count - needs[i];
  }
  return excess;
}

}  // namespace

MixFit FitToRecipe(std::span<CraftStack> materials, std::span<const MixRecipe> recipes) {
  MixFit fit;
  int64_t least = INT64_MAX;
  for (size_t i = 0; i < recipes.size(); ++i) {
    const auto needs = Needs(materials, recipes[i]);
    if (needs.empty()) continue;
    const auto excess = Excess(materials, needs);
    if (!excess) fit.tooFew = true;
    if (!excess || *excess >= least) continue;
    least = *excess;
    fit.recipe = i;
  }
  if (!fit.recipe) return fit;
  const auto needs = Needs(materials, recipes[*fit.recipe]);
  for (size_t i = 0; i < needs.size(); ++i) materials[i].Count = needs[i];
  return {.recipe = fit.recipe};
}
