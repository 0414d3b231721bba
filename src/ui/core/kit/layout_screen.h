// LayoutScreen: a window that is a group of the HUD's layout. Most look different for each nation: then it is two
// groups of which one is shown, and what is said about an element holds for both. Where the packs have only one of the
// two, both nations see that.
//
//   _window.Bind(hud, "Group_Ka_Warehouse", "Group_El_Warehouse");
//   _window.OnClick("btn_close", *this, &QelWarehouseScreen::Hide);
//   _window.SetText("string_page", "1/8");
//   _window.Show(nation);
#pragma once
#include "ui/core/kit/find_element.h"
#include "ui/core/uif/uif_builder.h"

class LayoutScreen {
 public:
  // The group of nation 1 and that of nation 2, or one for both. False without any; then nothing below does anything.
  bool Bind(const QelUifBuilder::BuildResult&, std::string_view group, std::string_view groupOfNation2 = "");
  void Show(int nation);
  void Hide();
  bool IsVisible() const;
  bool IsSeen() const;  // not when it is behind a later window
  Node* Root() const;   // the one that is shown; else the first; else none

  template <class O, class F>
  void OnClick(std::string_view id, O& owner, F handler) {
    Each([&](Node& root) {
      EachElement(root, id, [&](Node& element) { ::OnClick(element, owner, handler, Tap::Make); });
    });
  }
  void SetText(std::string_view id, std::string_view text);

  template <class F>
  void Each(F f) const {
    for (auto& root : _roots)
      if (root) f(*root);
  }

 private:
  std::array<Ref<Node>, 2> _roots;
};
