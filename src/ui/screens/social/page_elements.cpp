/*
 * Helpers that the social pages share to show, write and add elements of a layout.
 */
#include "ui/screens/social/page_elements.h"

#include "ui/core/uif/uif_builder.h"

void ShowElements(Node& root, std::string_view id, bool shown) {
  EachElement(root, id, [=](Node& element) { element.SetActive(shown); });
}

// Markup is switched off before writing, so a player's name with tags in it appears as it was
// typed.
Ref<Text> WriteElement(Node& root, std::string_view id, std::string_view text) {
  const auto label = FindElement<Text>(root, id);
  if (!label) return nullptr;
  label->rich = false;
  label->Set(text);
  QelUifBuilder::EnsureTextOutline(*label);
  return label;
}

// Rows hang from the list's top edge and are 16 high, so row 2 lies at -32. The button itself
// carries only the ground, faintly coloured when chosen; the text is a label on top of it.
Node& AddPageRow(const Panel& list, std::string_view name, int row, std::string_view text, const Look& look,
                 bool chosen, std::function<void()> onTap) {
  constexpr float kHeight = 16;
  const Place place{.max = {1, 1}, .pivot = {0.5f, 1}, .pos = {0, -kHeight * float(row)}, .size = {0, kHeight}};
  const Look ground{.color = chosen ? look::kRimColor.WithAlpha(0.2f) : kClear};
  Node& made = list.AddButton(name, place, "", ground, std::move(onTap)).node();
  Panel(made, *made.rect).AddLabel("Text", Stretched(), text, look).smallest = 8;
  return made;
}
