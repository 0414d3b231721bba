/*
 * Finds the gold and weight labels of a window by their ids and gives them a shared font, size and
 * alignment. Ids that a window lacks are skipped, so the same list serves different windows.
 */
#include "ui/core/ui_gold_labels.h"

#include "boot/ui_fonts.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/uif/uif_builder.h"

void QelUiGoldLabels::Apply(Node& root) {
  for (std::string_view id : {"text_gold", "PanelGold", "string_item_name", "string_wareitem_name"})
    StyleId(root, id, GoldFontSize, Align::Right);
  for (std::string_view id : {"text_weight", "PanelWeight"}) StyleId(root, id, WeightFontSize, Align::Left);
}

void QelUiGoldLabels::StyleId(Node& root, std::string_view id, float size, Align align) {
  if (auto element = FindElement(root, id)) element->Each<Text>([&](Text& text) { StyleText(text, size, align); });
}

void QelUiGoldLabels::StyleText(Text& text, float size, Align align) {
  constexpr float kLeastHeight = 20;
  constexpr Vec2 kGrown{90, 22};
  QelUiFonts::Apply(text);
  text.font = QelUiFonts::Bold();
  text.size = size;
  text.style = FontStyle::Bold;
  text.align = align;
  // Neither wrapped nor cut, a long number runs past its box instead of losing digits.
  text.wrap = text.cut = false;
  UiRect& rect = *text.node().rect;
  // Only boxes lower than 20 grow: 60 x 18 becomes 90 x 22, while 140 x 18 keeps its width and
  // becomes 140 x 22.
  if (const Vec2 room = rect.Local().size; room.y < kLeastHeight)
    rect.SetLength(Axis::X, std::max(room.x, kGrown.x)).SetLength(Axis::Y, kGrown.y);
  QelUifBuilder::EnsureTextOutline(text);
}
