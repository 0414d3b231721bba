/*
 * Switches between up to two alternative layout groups. Show activates one root and deactivates
 * the other, while SetText writes into both, so a later switch finds its texts up to date. Bind
 * has to come first, since everything else works on the roots it stores.
 */
#include "ui/core/kit/layout_screen.h"

#include "ui/core/kit/window_frame.h"

bool LayoutScreen::Bind(const QelUifBuilder::BuildResult& ui, std::string_view group, std::string_view groupOfNation2) {
  _roots = {ui.Element(group), ui.Element(groupOfNation2)};
  return Root();
}

void LayoutScreen::Show(int nation) {
  // Nation 2 gets the second root if there is one; other values get the first, or the second when
  // it stands alone.
  Node* shown = !_roots[0] || (nation == 2 && _roots[1]) ? _roots[1].get() : _roots[0].get();
  Each([&](Node& root) { root.SetActive(&root == shown); });
}

void LayoutScreen::Hide() {
  Each([](Node& root) { root.SetActive(false); });
}

bool LayoutScreen::IsVisible() const {
  return std::ranges::any_of(_roots, [](auto& root) { return root && root->ActiveSelf(); });
}

bool LayoutScreen::IsSeen() const { return WindowFrame::IsSeen(Root()); }

Node* LayoutScreen::Root() const {
  // With both roots hidden this falls through to the first.
  if (_roots[1] && (_roots[1]->ActiveSelf() || !_roots[0])) return _roots[1].get();
  return _roots[0].get();
}

void LayoutScreen::SetText(std::string_view id, std::string_view text) {
  Each([&](Node& root) {
    EachElement(root, id, [&](Node& element) {
      element.Each<Text>([&](Text& label) {
        label.Set(text);
        QelUifBuilder::EnsureTextOutline(label);
      });
    });
  });
}
