// Makes the elements of windows that are built in code.
//
//   void QelRankBoardHud::Build(Panel window) {
//     _title = window.AddLabel("Title", At(10, 8, 480, 22), "Ranks", look::kCaption);
//     window.AddButton("Close", At(584, 8, 28, 28), "X", [this] { Close(); });
//     _names = window.AddList("Names", At(10, 66, 600, 366));
//   }
//   _names.Fill(names, "Nobody yet.", [this](Panel list, auto& name, int i) {
//     list.AddButton(name, Tall(34), name, look::kRow, [=, this] { Show(i); });
//   });
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "ui/core/kit/look.h"

// Where an element lies in its parent.
struct Place {
  Vec2 min{0, 1}, max{0, 1}, pivot{0, 1}, pos{0}, size{0};
  static Place Of(const UiRect&);  // as another element lies
  void Put(UiRect&) const;
};
constexpr Place At(float x, float y, float width, float height) {  // from the upper left, y down
  return {.pos = {x, -y}, .size = {width, height}};
}
constexpr Place Tall(float height) { return {.size = {0, height}}; }  // in a list, which gives it its width
constexpr Place Centred(float width, float height, Vec2 pos = {0, 0}) {
  return {Vec2(0.5f), Vec2(0.5f), Vec2(0.5f), pos, {width, height}};
}
constexpr Place Pinned(Vec2 corner, Vec2 pos, float width, float height) {
  return {corner, corner, corner, pos, {width, height}};
}  // y up
constexpr Place Stretched(float left = 0, float top = 0, float right = 0, float bottom = 0) {
  return {{0, 0}, {1, 1}, Vec2(0.5f), {(left - right) / 2, (bottom - top) / 2}, {-left - right, -top - bottom}};
}

// A canvas over the whole screen, or over the canvas it is made in. Higher orders lie on top; the reference is the size
// in units that the screen has, by its width (match 0), its height (1) or both.
struct Layer {
  int order = 0;
  Vec2 reference{1920, 1080};
  float match = 1;
};

Node& AddLayer(Node& parent, std::string_view name, const Layer&);
Canvas& MakeLayer(Node&, const Layer&);  // of an element that is there already

// For a window that opens unasked: a finger that was on its way to what lay there before does nothing in it.
void IgnoreFirstTaps(Node& window, const Place& part = Stretched());

// An element to put others into. What they do is called as long as the owner lives.
class Panel {
 public:
  Panel() = default;
  Panel(Node& node, Component& owner) : _node(node), _owner(owner) {}
  Node& node() const { return *_node; }
  explicit operator bool() const { return bool(_node); }
  void Clear() const;  // destroys all that is in it
  // One element for each row, instead of what was there: make(panel, row, index). The text when there is none.
  template <class Rows, class F>
  void Fill(const Rows& rows, std::string_view none, F make) const {
    Clear();
    int index = 0;
    for (auto& row : rows) make(*this, row, index++);
    if (!index && !none.empty()) AddParagraph("None", Tall(40), none, look::kNote);
  }

  Panel AddGroup(std::string_view name, const Place&) const;  // unseen
  Panel AddBox(std::string_view name, const Place&, const Look& = look::kPlate) const;
  // Shows what is put into it one below the other, as far as there is room; the rest comes by scrolling.
  Panel AddList(std::string_view name, const Place&, float spacing = 4, float padding = 6,
                const Look& = look::kList) const;

  Text& AddLabel(std::string_view name, const Place&, std::string_view text = "",
                 const Look& = look::kLabel) const;  // may run over
  Text& AddParagraph(std::string_view name, const Place&, std::string_view text = "",
                     const Look& = look::kLines) const;  // wrapped and cut
  TexImage& AddImage(std::string_view name, const Place&,
                     std::shared_ptr<Texture> = nullptr) const;  // hidden without a texture

  Button& AddButton(std::string_view name, const Place&, std::string_view caption, const Look&,
                    std::function<void()> action) const;
  Button& AddButton(std::string_view name, const Place& place, std::string_view caption,
                    std::function<void()> action) const {
    return AddButton(name, place, caption, look::kButton, std::move(action));
  }
  Button& AddDimmer(std::function<void()> action) const;  // over everything below; a tap there does this
  Toggle& AddCheckbox(std::string_view name, const Place&, std::function<void(bool)> action) const;
  Slider& AddSlider(std::string_view name, const Place&, float min, float max, std::function<void(float)> action) const;
  InputField& AddInput(std::string_view name, const Place&, std::string_view placeholder = "",
                       const Look& = look::kField) const;

 private:
  Node& Make(std::string_view name, const Place&) const;
  Image& Draw(Node&, const Look&) const;
  Scrollbar& Bar(float padding) const;
  Ref<Node> _node;
  Ref<Component> _owner;
};

// Keeps a button looking pressed: the page that is open, the row that is chosen.
void ShowChosen(Button&, bool chosen);
