/*
 * Runs FitToRecipe over a small recipe list and checks its three results: the index of the chosen
 * recipe, the too-few flag, and the materials themselves, whose counts the call cuts down to what
 * the recipe takes.
 */
#include "model/items/mix_fit.h"

#include <doctest/doctest.h>

using QelItemCraftTables::CraftStack;
using QelItemCraftTables::MixRecipe;

TEST_CASE("materials are fitted to the recipe that leaves the least over") {
  const MixRecipe recipes[] = {
      {.Origins = {{1000, 5}}},
      {.Origins = {{1000, 6}}},
      {.Origins = {{1001, 6}}},
      {.Origins = {{2001, 1}, {3000, 2}}},
  };
  struct Row {
    const char* what;
    std::vector<CraftStack> materials;
    std::optional<size_t> recipe;
    bool tooFew;
    int32_t firstCount;
  };
  const Row rows[] = {
      {"the smaller excess, and of equal ones the first", {{1001, 7}}, 1, false, 6},
      {"a short recipe doesn't hide one that fits", {{1999, 5}}, 0, false, 5},
      {"too few", {{1000, 3}}, std::nullopt, true, 3},
      {"two stacks are two materials", {{1000, 5}, {1000, 5}}, std::nullopt, false, 5},
      {"in any order", {{3004, 9}, {2001, 1}}, 3, false, 2},
      {"only an id that ends in 000 takes variants", {{3000, 9}, {2002, 1}}, std::nullopt, false, 9},
  };
  // A copy, since the fit writes to the materials: 1001 x7 leaves 2 over recipe 0 and 1 over
  // recipes 1 and 2, so recipe 1 wins and the count becomes 6.
  for (Row row : rows) {
    INFO(row.what);
    const MixFit fit = FitToRecipe(row.materials, recipes);
    CHECK(fit.recipe.value_or(99) == row.recipe.value_or(99));
    CHECK(fit.tooFew == row.tooFew);
    CHECK(row.materials.front().Count == row.firstCount);
  }
}
