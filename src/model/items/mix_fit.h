// Fits the materials of a combination to the recipes, so that no more is spent than a recipe takes.
//
//   if (FitToRecipe(materials, QelItemCraftTables::AllRecipes()).tooFew) return Tell("Not enough of that item.");
#pragma once
#include "model/items/item_craft_tables.h"

struct MixFit {
  std::optional<size_t> recipe;  // the one that leaves the least over, and of those the first
  bool tooFew = false;           // there is none, but there would be with more of these items
};

// With a recipe the counts become the recipe's; else they stay.
MixFit FitToRecipe(std::span<QelItemCraftTables::CraftStack> materials,
                   std::span<const QelItemCraftTables::MixRecipe> recipes);
