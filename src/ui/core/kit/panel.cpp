/*
 * Builds window elements from a Place, which says where they lie, and a Look, which says how they
 * are drawn. Make creates a node with its rectangle, Draw puts an image on it, and the Add methods
 * combine the two with texts and controls. A Panel is a light handle of a node and of the
 * component that callbacks are bound to; groups, boxes and lists return a Panel for a child with
 * the same owner, so nested parts are built in the same way.
 */
#include "ui/core/kit/panel.h"

#include "engine/scene/step.h"
#include "ui/core/uif/uif_builder.h"

namespace {

// On a canvas with small units images with finer borders are needed.
std::shared_ptr<Sprite> SpriteFor(const Node& node, const char* name) {
  if (!name) return nullptr;
  auto canvas = node.Above<Canvas>();
  // The root canvas decides, so a nested canvas doesn't change the choice: a reference height of
  // 1080 asks for the "big_" image, one of 720 doesn't.
  bool small = canvas && canvas->Root()->reference.y >= 1000;
  auto find = [&](std::string_view prefix) {
    return LoadAsset<Sprite>(fmt::format("{}#{}{}", look::kSprites, prefix, name));
  };
  auto sprite = small ? find("big_") : nullptr;
  // Not every sprite has a twin, so a missing one falls back on the plain name.
  return sprite ? sprite : find("");
}

Text& AddText(Node& node, const Look& look, std::string_view words) {
  auto& text = node.Add<Text>();
  text.size = look.size;
  text.style = look.style;
  text.align = look.align;
  text.color = look.text;
  // Labels stay on one line and let touches through; AddParagraph turns wrapping and cutting on
  // afterwards.
  text.hit = text.wrap = text.cut = false;
  text.Set(words);
  QelUifBuilder::EnsureTextOutline(text);
  return text;
}

constexpr float kTextInset = 10;  // of texts that don't stand in the middle

Place InsetFor(Align align) { return align == Align::Center ? Stretched() : Stretched(kTextInset, 0, kTextInset, 0); }

}  // namespace

Place Place::Of(const UiRect& rect) {
  return {rect.AnchorMin(), rect.AnchorMax(), rect.Pivot(), rect.Pos(), rect.Size()};
}

void Place::Put(UiRect& rect) const { rect.SetAnchors(min, max).SetPivot(pivot).SetPos(pos).SetSize(size); }

Node& AddLayer(Node& parent, std::string_view name, const Layer& layer) {
  Node& made = Node::Create(name, &parent);
  made.Add<UiRect>().Stretch();
  MakeLayer(made, layer);
  return made;
}

Canvas& MakeLayer(Node& node, const Layer& layer) {
  auto& canvas = node.Need<Canvas>();
  canvas.order = layer.order;
  canvas.ownOrder = canvas.fitScreen = true;
  canvas.reference = layer.reference;
  canvas.match = layer.match;
  return canvas;
}

Node& Panel::Make(std::string_view name, const Place& place) const {
  Node& made = Node::Create(name, &*_node);
  place.Put(made.Add<UiRect>());
  return made;
}

Image& Panel::Draw(Node& node, const Look& look) const {
  auto& image = node.Add<Image>();
  image.sprite = SpriteFor(node, look.sprite);
  image.kind = Image::Kind::Sliced;
  // A named sprite that wasn't found would leave a glaring white box, so the dark inner colour
  // replaces white. A colour that the look sets itself is kept.
  image.color = look.sprite && !image.sprite && look.color == kWhite ? look::kInnerColor : look.color;
  // The rim is a child box whose look has no rim of its own, which ends the recursion through
  // AddBox after one step.
  if (look.rim) Panel(node, *_owner).AddBox("Rim", Stretched(), {.sprite = look.rim}).node().Get<Image>()->hit = false;
  return image;
}

// The loop relies on Destroy taking the child out of the list at once; otherwise it would not end.
void Panel::Clear() const {
  while (!node().Children().empty()) Destroy(*node().Children().back());
}

Panel Panel::AddGroup(std::string_view name, const Place& place) const { return {Make(name, place), *_owner}; }

Panel Panel::AddBox(std::string_view name, const Place& place, const Look& look) const {
  return {Draw(Make(name, place), look).node(), *_owner};
}

// The box holds the scroll view and the bar, View clips inside the padding, and Content grows with
// its rows. Content is what is returned, so a later Clear or Fill replaces the rows and leaves the
// frame and the bar alone.
Panel Panel::AddList(std::string_view name, const Place& place, float spacing, float padding, const Look& look) const {
  Panel list = AddBox(name, place, look);
  auto& scroll = list.node().Add<ScrollView>();
  Panel view = list.AddGroup("View", Stretched(padding, padding, padding, padding));
  view.node().Add<ClipRect>();
  // Anchored along the top edge with its pivot there, so it has the view's width and grows
  // downwards from a height of 0.
  Panel content = view.AddGroup("Content", {.max = {1, 1}});
  auto& stack = content.node().Add<Stack>();
  stack.spacing = spacing;
  stack.controlWidth = stack.expandWidth = true;
  content.node().Add<Fitter>().height = true;
  scroll.content = *content.node().rect;
  scroll.bar = list.Bar(padding);
  return content;
}

// It rides on the right edge, so that the rows are as wide as they can be.
Scrollbar& Panel::Bar(float padding) const {
  // Centred on the edge, the 14 units of width lie half inside and half outside. The height leaves
  // out the padding at both ends: a list 366 high with padding 6 has a bar of 354.
  Panel track = AddGroup("Bar", {{1, 0}, {1, 1}, Vec2(0.5f), {0, 0}, {14, -2 * padding}});
  auto& bar = track.node().Add<Scrollbar>();
  bar.handle = *Draw(track.AddGroup("Thumb", Stretched()).node(), look::kThumb).node().rect;
  bar.onlyWhenNeeded = true;
  return bar;
}

Text& Panel::AddLabel(std::string_view name, const Place& place, std::string_view text, const Look& look) const {
  return AddText(Make(name, place), look, text);
}

Text& Panel::AddParagraph(std::string_view name, const Place& place, std::string_view text, const Look& look) const {
  Text& lines = AddLabel(name, place, text, look);
  lines.wrap = lines.cut = true;
  return lines;
}

TexImage& Panel::AddImage(std::string_view name, const Place& place, std::shared_ptr<Texture> texture) const {
  auto& image = Make(name, place).Add<TexImage>();
  image.hit = false;
  // The texture has to be tested before the next line moves it away and leaves the pointer null.
  image.SetEnabled(bool(texture));
  image.texture = std::move(texture);
  return image;
}

Button& Panel::AddButton(std::string_view name, const Place& place, std::string_view caption, const Look& look,
                         std::function<void()> action) const {
  Panel face = AddBox(name, place, look);
  auto& button = face.node().Add<Button>();
  button.look.pressedSprite = SpriteFor(face.node(), look.pressed);
  // Without a pressed sprite the button keeps its default way of reacting.
  if (button.look.pressedSprite) button.look.kind = ButtonLook::Kind::Sprite;
  button.look.disabled = look::kLocked;
  if (!caption.empty()) face.AddLabel("Text", InsetFor(look.align), caption, look);
  button.onClick.Add(*_owner, std::move(action));
  return button;
}

void IgnoreFirstTaps(Node& window, const Place& part) {
  constexpr double kSeconds = 0.6;
  // An invisible button with an empty action takes the taps until the timer destroys it. Call this
  // once the window is filled, so that the shield comes last among the children. The window's
  // rectangle serves as the owner, since no other component is at hand.
  Button& shield = Panel(window, *window.rect).AddButton("Shield", part, "", {.color = kClear}, [] {});
  After(shield, kSeconds, [&shield] { Destroy(shield.node()); });
}

Button& Panel::AddDimmer(std::function<void()> action) const {
  Button& dimmer = AddButton("Dim", Stretched(), "", look::kDimmer, std::move(action));
  dimmer.look.kind = ButtonLook::Kind::None;
  return dimmer;
}

Toggle& Panel::AddCheckbox(std::string_view name, const Place& place, std::function<void(bool)> action) const {
  Panel box = AddBox(name, place, look::kCheck);
  Image& tick = Draw(box.AddGroup("Tick", Stretched()).node(), look::kTick);
  tick.hit = false;
  auto& toggle = box.node().Add<Toggle>();
  toggle.check = tick;
  // The starting state is set silently and before the action is added, so making a checkbox
  // doesn't call it.
  toggle.SetSilently(false);
  toggle.onChange.Add(*_owner, std::move(action));
  return toggle;
}

Slider& Panel::AddSlider(std::string_view name, const Place& place, float min, float max,
                         std::function<void(float)> action) const {
  Panel trough = AddBox(name, place, look::kTrough);
  auto& slider = trough.node().Add<Slider>();
  // The inset of 4 units keeps the filling inside the border of the trough.
  Panel room = trough.AddGroup("Room", Stretched(4, 4, 4, 4));
  Image& fill = Draw(room.AddGroup("Fill", Stretched()).node(), look::kFilling);
  fill.hit = false;
  slider.min = min;
  slider.max = max;
  slider.fill = *fill.node().rect;
  slider.onChange.Add(*_owner, std::move(action));
  return slider;
}

InputField& Panel::AddInput(std::string_view name, const Place& place, std::string_view placeholder,
                            const Look& look) const {
  Panel ground = AddBox(name, place, look);
  auto& field = ground.node().Add<InputField>();
  Place inside = Stretched(kTextInset, 4, kTextInset, 4);
  // The placeholder has the same place and size as the typed text and differs in slant and colour
  // alone, so the words don't jump when typing starts.
  Look faint = look;
  faint.style = FontStyle::Italic;
  faint.text = look::kMutedText;
  field.text = ground.AddLabel("Text", inside, "", look);
  field.placeholder = ground.AddLabel("Placeholder", inside, placeholder, faint);
  // Typed text is shown as it stands, without reading markup in it.
  field.text->rich = false;
  return field;
}

void ShowChosen(Button& button, bool chosen) {
  constexpr const char* kName = "Chosen";
  auto mark = button.node().Child(kName);
  // The mark is made when a button is first chosen, then kept and switched on and off. A button
  // without a pressed sprite gets none.
  if (!mark && chosen && button.look.pressedSprite) {
    mark = Node::Create(kName, &button.node());
    Stretched().Put(mark->Add<UiRect>());
    auto& image = mark->Add<Image>();
    image.sprite = button.look.pressedSprite;
    image.kind = Image::Kind::Sliced;
    image.hit = false;
    // As the first child it lies beneath the caption.
    mark->SetIndex(0);
  }
  if (mark) mark->SetActive(chosen);
}
