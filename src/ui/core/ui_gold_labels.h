// One look for the gold and the weight in all item windows.
//
//   QelUiGoldLabels::Apply(window);      // once, when it is bound
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

namespace QelUiGoldLabels {

inline constexpr float GoldFontSize = 16;
inline constexpr float WeightFontSize = 15;

void Apply(Node& root);                                            // to the labels with the usual ids
void StyleId(Node& root, std::string_view id, float size, Align);  // the first element of that id, and all in it
void StyleText(Text&, float size, Align);
inline void ApplyGoldText(Text& text) { StyleText(text, GoldFontSize, Align::Right); }
inline void ApplyWeightText(Text& text) { StyleText(text, WeightFontSize, Align::Left); }

}  // namespace QelUiGoldLabels
