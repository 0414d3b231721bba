// Elements of the layouts of party, friends and clan.
//
//   ShowElements(page, "btn_clan_admit", mayAdmit);
//   _rows.push_back(AddPageRow({list, *this}, "FriendRow_0", 0, name, look, [this] { Choose(0); }));
#pragma once
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"

void ShowElements(Node& root, std::string_view id, bool shown);  // all with that id
// Writes the first text of that id, which is never markup. None when there is no such text.
Ref<Text> WriteElement(Node& root, std::string_view id, std::string_view text);

// A line of a page's list that can be tapped; `row` counts from the top.
Node& AddPageRow(const Panel& list, std::string_view name, int row, std::string_view text, const Look&, bool chosen,
                 std::function<void()> onTap);

// Elements without a button are left alone.
template <class O, class F>
void WireButtons(Node& root, std::string_view id, O& owner, F handler) {
  EachElement(root, id, [&](Node& element) { OnClick(element, owner, handler); });
}

// Any element, also one that shows nothing.
template <class O, class F>
void MakeClickable(Node& element, O& owner, F handler) {
  if (!element.rect) return;
  if (!element.Get<Graphic>()) element.Add<Image>().color = kClear;
  OnClick(element, owner, std::move(handler), Tap::Make);
}
