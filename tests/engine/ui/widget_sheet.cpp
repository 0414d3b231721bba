/*
 * Builds a tree of nodes that shows the interface's elements in many states, grouped in five
 * panels. MakeWidgetSheet creates a Sheet, whose helpers place labels and boxes in units from the
 * upper left of their parent, and then lets each section fill its panel. The sections share a few
 * textures that are computed here, so no image files are needed. Later siblings are drawn over
 * earlier ones, which makes the order of creation matter in several places.
 */
#include "engine/ui/widget_sheet.h"

#include "engine/gpu/texture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

constexpr Color kPanel = Rgb(0x1D1713, 0.96f), kGold = Rgb(0xC9A24B), kCream = Rgb(0xF0E6D2), kDim = Rgb(0x9C8F78),
                kInk = Rgb(0x0E0B09);

// A frame whose corners are cut off, as a texture: a gold line round a ground that is lighter at the top.
std::shared_ptr<Sprite> Frame(Color ground, Color line) {
  constexpr int kSize = 48, kCut = 8;
  std::vector<Pixel> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      // edge is the distance to the nearest side, corner the distance to the slanted cut. At (0,
      // 0) corner is -8, so the pixel is clear; at (4, 4) it is 0 and belongs to the line; at (5,
      // 5) it is 2 and belongs to the ground.
      int edge = std::min({x, y, kSize - 1 - x, kSize - 1 - y}),
          corner = std::min(x, kSize - 1 - x) + std::min(y, kSize - 1 - y) - kCut;
      int depth = std::min(edge, corner);
      Color c = depth < 0 ? kClear : depth < 2 ? line : ground;
      // The ground goes from 0.8 at the bottom to almost 1.2 at the top, so byte has to clamp
      // before it converts. The line keeps its full colour.
      float light = depth < 2 ? 1 : 0.8f + 0.4f * float(y) / kSize;
      auto byte = [&](float v) { return uint8_t(glm::clamp(v * light, 0.f, 1.f) * 255); };
      pixels.push_back({byte(c.r), byte(c.g), byte(c.b), uint8_t(c.a * 255)});
    }
  auto sprite = Sprite::Make(Texture::Make(kSize, kSize, pixels));
  // The slanted corner with its line ends where x + y reaches 10, so a border of 12 keeps it out
  // of the parts that are stretched.
  sprite->border = Vec4(12);
  return sprite;
}

// Four coloured fields with a mark at the upper left, so that mirrored and turned images can be told.
std::shared_ptr<Texture> Fields() {
  constexpr int kSize = 32;
  constexpr Pixel kColors[] = {{60, 110, 190, 255}, {190, 70, 60, 255}, {225, 190, 90, 255}, {80, 150, 90, 255}};
  std::vector<Pixel> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      // The mark covers x from 4 to 8 and y from 23 to 27. Rows start at the bottom, which puts it
      // in the upper left field.
      bool mark = x > 3 && x < 9 && y > kSize - 10 && y < kSize - 4;
      pixels.push_back(mark ? Pixel{255, 255, 255, 255} : kColors[y / 16 * 2 + x / 16]);
    }
  // Repeat is needed by the images whose uv goes beyond 0 to 1 or runs backwards.
  return Texture::Make(kSize, kSize, pixels, Filter::Bilinear, Wrap::Repeat);
}

// Holds the root, the shared textures and the helpers while the sheet is being built. The root is
// only a reference, so the nodes stay when the Sheet itself goes out of scope.
struct Sheet {
  Node& root = Node::Create("WidgetSheet");
  std::shared_ptr<Sprite> frame = Frame(Rgb(0x2A211A), kGold), button = Frame(Rgb(0x5A4526), kGold),
                          dent = Frame(kInk, Rgb(0x5E4E35));
  std::shared_ptr<Texture> fields = Fields();

  // Places are counted from the upper left, downwards.
  template <class T>
  T& Add(Node& parent, float x, float y, float width, float height) {
    T& made = Node::Create("Element", &parent).Add<T>();
    // T has to bring a rect with it, as the node is created without one. Anchor and pivot both lie
    // at the upper left and y is negated: y = 48 means 48 units below the parent's upper edge.
    made.node().rect->SetAnchors({0, 1}, {0, 1}).SetPivot({0, 1}).SetPos({x, -y}).SetSize({width, height});
    return made;
  }
  Text& Label(Node& parent, float x, float y, float width, float height, const char* text, float size = 16,
              Color color = kCream) {
    auto& label = Add<Text>(parent, x, y, width, height);
    label.size = size;
    label.color = color;
    label.hit = false;
    label.Set(text);
    return label;
  }
  // A box starts as Sliced; callers that want it Filled or Simple change the kind afterwards.
  // Plain fields such as bars and stripes pass no sprite and only a colour.
  Image& Box(Node& parent, float x, float y, float width, float height, std::shared_ptr<Sprite> sprite,
             Color color = kWhite) {
    auto& box = Add<Image>(parent, x, y, width, height);
    box.sprite = std::move(sprite);
    box.kind = Image::Kind::Sliced;
    box.color = color;
    return box;
  }
  // Returns the panel's node, so what a section adds to it is placed from the panel's corner and
  // not from the screen's. The title keeps 20 units free on either side.
  Node& Panel(float x, float y, float width, float height, const char* title) {
    Node& panel = Box(root, x, y, width, height, frame).node();
    auto& label = Label(panel, 20, 12, width - 40, 26, title, 18, kGold);
    label.style = FontStyle::Bold;
    return panel;
  }

  void Texts();
  void Images();
  void Controls();
  void Lists();
  void Layers();
};

void Sheet::Texts() {
  Node& p = Panel(20, 20, 900, 500, "Texts");
  const char* const kNames[] = {"Upper left", "Upper",      "Upper right", "Left",       "Center",
                                "Right",      "Lower left", "Lower",       "Lower right"};
  // Three columns and three rows: i = 5 gives column 2 and row 1, at (304, 110). The names must
  // stand in the order of Align, since the index is cast to it.
  for (int i = 0; i < 9; ++i) {
    Node& box = Box(p, 20 + float(i % 3) * 142, 48 + float(i / 3) * 62, 136, 56, dent).node();
    auto& label = Label(box, 6, 6, 124, 44, kNames[i], 14);
    label.align = Align(i);
    label.wrap = false;
  }
  Label(p, 20, 240, 420, 20, "Wrapped and cut to whole lines:", 14, kDim);
  auto& wrapped =
      Label(Box(p, 20, 262, 208, 70, dent).node(), 8, 8, 192, 54,
            "The smith of the harbour mends what others throw away, and asks for little more than a good story.", 14);
  // The other nodes made by Add are called "Element"; this one can be told by its name.
  wrapped.node().SetName("Wrapped");
  auto& over = Label(Box(p, 236, 262, 208, 70, dent).node(), 8, 8, 192, 54, "A line that runs over both edges", 14);
  over.align = Align::Center;
  over.wrap = false;
  Label(p, 20, 344, 420, 20, "Centred by line and by ink:", 14, kDim);
  // The same number twice: centred by its line on the left, and by the ink of its digits on the
  // right.
  for (bool ink : {false, true}) {
    auto& label = Label(Box(p, ink ? 236 : 20, 366, 208, 48, dent).node(), 4, 4, 200, 40, "12,500", 26, kGold);
    label.align = Align::Center;
    label.byShape = ink;
  }
  auto& spaced = Label(p, 20, 426, 424, 60, "Line spacing 1.3 over\nseveral lines of one\nparagraph", 14);
  spaced.lineSpacing = 1.3f;
  // With cut off, the last line is drawn even if the wider spacing pushes it beyond the 60 units
  // of the box.
  spaced.cut = false;

  float y = 48;
  for (float size : {12.f, 14.f, 16.f, 20.f, 28.f, 40.f}) {
    // Unmanaged texts are left out of Text::restyle, so the sizes shown are the ones written here,
    // even the small ones.
    Label(p, 470, y, 420, size * 1.3f, "Iğdır, Şövalye 1234", size).managed = false;
    // The step for size 12 is 17 units and the box is 15.6 high. Up to size 40 the step is no
    // smaller than the box, so the lines don't overlap.
    y += size * 1.25f + 2;
  }
  auto& tags = Label(
      p, 470, 246, 420, 90,
      "<b>Bold</b>, <i>slanted</i>, <u>underlined</u>, <color=#8FD36A>+12 attack</color>, <size=22>large</size> and "
      "<size=11>small</size>, a <tag> that is none, and signs: → ↘ ★ ▼ ▾ ▸ ◉ ◎ ☑ ☐ ✓ ✕ ⚙ ♦",
      16);
  tags.cut = false;
  for (int i = 0; i < 3; ++i) {
    auto& rimmed =
        Label(p, 470, 344 + float(i) * 44, 420, 40, "Rimmed against any ground", i == 2 ? 30 : 18, i ? kGold : kWhite);
    rimmed.style = FontStyle::Bold;
    Node& ground = Box(p, 690, 344 + float(i) * 44, 90, 36, nullptr, i == 1 ? kCream : Rgb(0x5B7FA6)).node();
    // The ground is created after its text and would cover it. Taking over the text's index moves
    // it in front of the text among the siblings, and so behind it on the screen.
    ground.SetIndex(rimmed.node().Index());
    auto& rim = rimmed.node().Add<Outline>();
    rim.color = kBlack.WithAlpha(0.9f);
    rim.offset = Vec2(i == 2 ? 2 : 1.25f);
  }
}

void Sheet::Images() {
  Node& p = Panel(940, 20, 960, 240, "Images");
  float x = 20;
  // Each call takes the next place in the row and moves x on by 74: 64 for the image and a gap of
  // 10. The caller sees the new x as soon as the call returns.
  auto tex = [&](Rect uv, bool round = false) -> TexImage& {
    auto& image = Add<TexImage>(p, x, 50, 64, 64);
    image.texture = fields;
    image.uv = uv;
    image.round = round;
    x += 74;
    return image;
  };
  tex({{0, 0}, {1, 1}});
  // A uv rect that starts at 1 and has a width of -1 reads the texture from right to left.
  tex({{1, 0}, {-1, 1}});
  tex({{0, 0}, {2.5f, 2.5f}});
  tex({{0, 0}, {1, 1}}, true);
  // x has already moved on here, so x - 42 is the start of this place plus 32, its middle. A
  // square of 46 turned by 30 degrees is about 63 wide and still fits into the 64.
  tex({{0, 0}, {1, 1}}).node().rect->SetPivot({0.5f, 0.5f}).SetPos({x - 42, -82}).SetSize({46, 46}).SetTurn(30);
  tex({{0, 0}, {1, 1}}).node().Add<Outline>().offset = Vec2(3);
  for (bool sliced : {false, true}) {
    Box(p, x, 50, 110, 64, button).kind = sliced ? Image::Kind::Sliced : Image::Kind::Simple;
    x += 120;
  }
  auto& kept = Box(p, x, 50, 110, 64, Sprite::Make(fields));
  kept.kind = Image::Kind::Simple;
  // The picture is square and the field is 110 x 64, so it can't fill the field without being
  // distorted.
  kept.keepAspect = true;
  Label(p, 20, 118, 900, 18,
        "plain · mirrored · repeated · round · turned · rimmed · stretched and sliced · aspect kept", 13, kDim);
  for (int i = 0; i < 5; ++i) {
    float share = float(i) / 4, at = 20 + float(i) * 90;
    Box(p, at, 146, 80, 14, nullptr, kInk);
    auto& bar = Box(p, at + 2, 148, 76, 10, nullptr, Rgb(0xB8402E));
    bar.kind = Image::Kind::Filled;
    bar.fill = share;
    auto& around = Box(p, at + 16, 172, 48, 48, Sprite::Make(fields));
    around.kind = Image::Kind::Filled;
    around.fillFrom = Image::FillFrom::Around;
    // The shares run 0.1, 0.325, 0.55, 0.775 and 1, so the first round picture isn't empty as the
    // first bar is.
    around.fill = share * 0.9f + 0.1f;
  }
  Label(p, 480, 146, 440, 40, "Filled from the left, and around counter-clockwise from the top", 13, kDim);
  // Steps of 12.4 and a width of 6.2 put the edges at fractions of a unit, where careless rounding
  // would show.
  for (int i = 0; i < 12; ++i)
    Box(p, 480 + float(i) * 12.4f, 190, 6.2f, 30, nullptr, kCream);  // no bar may look thinner than its neighbour
  // The same for thin lines, one above the other: they start at 190, 192.6, 195.2 and so on.
  for (int i = 0; i < 12; ++i) Box(p, 660, 190 + float(i) * 2.6f, 120, 1, nullptr, kGold);
}

void Sheet::Controls() {
  Node& p = Panel(940, 280, 470, 430, "Controls");
  const char* const kStates[] = {"Normal", "Held", "Off"};
  for (int i = 0; i < 3; ++i) {
    auto& image = Box(p, 20 + float(i) * 145, 50, 138, 46, button);
    auto& control = image.node().Add<Button>();
    control.interactable = i != 2;
    auto& label = Label(image.node(), 0, 0, 138, 46, kStates[i], 18);
    label.align = Align::Center;
    PointerEvent e;
    // The button gets the pointer's entry and press but no release, so it stays held for the
    // picture.
    if (i == 1) {
      control.OnPointerEnter(e);
      control.OnPointerDown(e);
    }
  }
  for (int i = 0; i < 3; ++i) {
    Node& box = Box(p, 20 + float(i) * 145, 112, 26, 26, dent).node();
    auto& toggle = box.Add<Toggle>();
    auto& check = Label(box, 0, 0, 26, 26, "✓", 20, kGold);
    check.align = Align::Center;
    check.byShape = true;
    toggle.check = check;
    toggle.interactable = i != 2;
    // The first and the last are on. The last is also not interactable, which shows a locked
    // toggle that is on.
    toggle.SetSilently(i != 1);
    Label(p, 52 + float(i) * 145, 115, 110, 22, i == 0 ? "On" : i == 1 ? "Off" : "Locked");
  }
  auto& slider = Box(p, 20, 156, 200, 10, nullptr, kInk).node().Add<Slider>();
  slider.fill = Box(slider.node(), 0, 0, 0, 10, nullptr, kGold).node().rect;
  slider.handle = Box(slider.node(), 0, 0, 18, 26, button).node().rect;
  // The fill starts at the left edge with the full height and no width, and the handle is centred
  // on that edge. The value is set last, when both parts are in their places.
  slider.fill->SetAnchors({0, 0}, {0, 1}).SetOffsets({0, 0}, {0, 0});
  slider.handle->SetAnchors({0, 0.5f}, {0, 0.5f}).SetPivot({0.5f, 0.5f}).SetPos({0, 0});
  slider.SetSilently(0.35f);

  struct Row {
    const char *value, *hint;
    InputField::Content content;
  };
  constexpr Row kRows[] = {
      {"", "Write a message…", InputField::Content::Any},
      {"Good evening, harbour!", "", InputField::Content::Any},
      {"secret", "", InputField::Content::Password},
      {"A text that is much longer than the field in which it stands, so its end shows", "", InputField::Content::Any}};
  for (int i = 0; i < 4; ++i) {
    Node& box = Box(p, 20, 190 + float(i) * 48, 430, 40, dent).node();
    auto& field = box.Add<InputField>();
    field.text = Label(box, 12, 0, 406, 40, "");
    field.placeholder = Label(box, 12, 0, 406, 40, kRows[i].hint, 16, kDim);
    field.text->align = field.placeholder->align = Align::Left;
    // The kind of content is set before the value, so the password is already known as one when
    // its text arrives.
    field.content = kRows[i].content;
    field.SetSilently(kRows[i].value);
    // Each field takes the focus from the one before it, which leaves it with the last.
    field.Focus();
  }
  Label(p, 20, 388, 430, 24, "The last field has the focus.", 13, kDim);
}

// The nesting is a box with the ScrollView, in it a clipping window, in that a stack of rows, and
// each row is itself a stack lying on its side with a number and some words. The view moves the
// stack of rows behind the window.
void Sheet::Lists() {
  Node& p = Panel(1430, 280, 470, 430, "A list");
  Node& room = Box(p, 20, 50, 400, 360, dent).node();
  auto& view = room.Add<ScrollView>();
  Node& window = Add<ClipRect>(room, 4, 4, 392, 352).node();
  // The height of 0 is only a start: the Fitter below makes the stack as high as its rows need.
  // The rows are made with a size of 0 too, as the stack controls their width and height.
  auto& rows = Add<Stack>(window, 0, 0, 392, 0);
  rows.controlWidth = rows.expandWidth = rows.controlHeight = true;
  rows.spacing = 4;
  rows.padding = {8, 8, 8, 8};
  rows.node().Add<Fitter>().height = true;
  view.content = rows.node().rect;
  for (int i = 0; i < 14; ++i) {
    auto& row = Box(rows.node(), 0, 0, 0, 0, nullptr, i % 2 ? Rgb(0x241C16) : Rgb(0x2E241B)).node().Add<Stack>();
    row.vertical = false;
    row.spacing = 8;
    row.padding = {8, 6, 8, 6};
    row.controlWidth = row.controlHeight = true;
    auto& number = Label(row.node(), 0, 0, 0, 0, fmt::format("{}", i + 1).c_str(), 14, kGold);
    // A least width of 24 for the number and a flexible width for the words let the words begin at
    // the same x in each row.
    number.node().Add<LayoutItem>().minimum.x = 24;
    auto& words = Label(
        row.node(), 0, 0, 0, 0,
        i % 3 ? "A short entry"
              : "An entry whose words need more than the one line that the others have, and which therefore is higher",
        14);
    words.node().Add<LayoutItem>().flexible.x = 1;
  }
  auto& track = Box(p, 428, 50, 18, 360, dent);
  auto& bar = track.node().Add<Scrollbar>();
  bar.handle = Box(track.node(), 0, 0, 0, 0, button).node().rect;
  bar.handle->Stretch(2, 2, 2, 2);
  view.bar = bar;
  // The layout has to run before the position is set. Until then the content has no height, and
  // 0.7 of the way down would mean nothing.
  ui::Rebuild(*rows.node().rect);
  view.SetPosition(0.7f);
}

void Sheet::Layers() {
  Node& p = Panel(20, 540, 900, 520, "Clips, fading, layers");
  Node& clip = Add<ClipRect>(p, 20, 50, 260, 120).node();
  Box(clip, -20, 20, 200, 60, nullptr, Rgb(0x5B7FA6));
  Label(clip, 10, 36, 400, 30, "This text is cut at the edge", 22);
  // The inner window reaches from 180 to 380 and from 60 to 160, but the outer one ends at 260 and
  // 120. Where both clips apply, 80 x 60 units remain.
  Node& inner = Add<ClipRect>(clip, 180, 60, 200, 100).node();
  Box(inner, -30, -30, 300, 200, nullptr, Rgb(0x8A4B3A));
  auto& turned = Add<TexImage>(inner, 0, 0, 90, 90);
  turned.texture = fields;
  turned.node().rect->SetPivot({0.5f, 0.5f}).SetPos({64, -52}).SetTurn(20);

  for (int i = 0; i < 3; ++i) {
    Node& disc = Add<ClipRect>(p, 310 + float(i) * 130, 50, 120, 120).node();
    disc.Get<ClipRect>()->round = true;
    auto& image = Add<TexImage>(disc, 0, 0, 120, 120);
    image.texture = fields;
    auto& shade = Box(disc, 0, 0, 120, 120, nullptr, kBlack.WithAlpha(0.6f));
    shade.kind = Image::Kind::Filled;
    shade.fillFrom = Image::FillFrom::Around;
    // The dark shade covers 0, 0.35 and 0.7 of the discs, like a waiting time that is running out.
    shade.fill = float(i) * 0.35f;
    auto& label = Label(disc, 0, 0, 120, 120, i ? "3.5" : "Ready", 26);
    label.align = Align::Center;
  }

  for (int i = 0; i < 4; ++i) {
    Node& faded = Box(p, 20 + float(i) * 215, 200, 205, 60, button).node();
    // The alphas are 1, 0.72, 0.44 and 0.16. The group holds box and label, so both fade by the
    // same amount.
    faded.Add<CanvasGroup>().alpha = 1 - float(i) * 0.28f;
    Label(faded, 0, 0, 205, 60, "Faded together", 18).align = Align::Center;
  }

  // The second box comes later among its siblings, but the first one's canvas has a higher order.
  constexpr Color kColors[] = {Rgb(0x6E4A8E), Rgb(0x3F7F68), Rgb(0x8A5A2B)};
  constexpr int kOrders[] = {30, 10, 20};
  for (int i = 0; i < 3; ++i) {
    // Neighbours overlap by 100 x 70 units. With the orders 30, 10 and 20 the middle box must lie
    // below both of the others.
    Node& layer = Box(p, 20 + float(i) * 120, 290 + float(i) * 40, 220, 110, frame, kColors[i]).node();
    layer.Get<Image>()->sprite = nullptr;
    auto& canvas = layer.Add<Canvas>();
    canvas.ownOrder = true;
    canvas.order = kOrders[i];
    Label(layer, 12, 10, 200, 30, fmt::format("Order {}", kOrders[i]).c_str(), 18);
  }
  for (float scale : {0.5f, 0.75f, 1.f, 1.5f}) {
    // The string made by format lives until the end of the whole expression, and so through the
    // call of Label. The boxes grow from their upper left: they cover 340 to 360, 370 to 400, 400
    // to 440 and 460 to 520, and don't overlap.
    auto& label = Label(p, 520, 280 + scale * 120, 340, 40, fmt::format("Scaled by {}", scale).c_str(), 20);
    label.node().rect->SetScale(Vec2(scale));
  }
  auto& slanted = Label(p, 760, 300, 120, 30, "Turned", 22, kGold);
  // Positive angles turn to the left, so this one leans down to the right, around the label's
  // upper left.
  slanted.node().rect->SetTurn(-35);
}

}  // namespace

// The caller has to destroy the returned root; the Sheet that built it is gone by then. The ground
// is created before the panels, so that it lies behind them.
Node& MakeWidgetSheet() {
  Sheet sheet;
  auto& canvas = sheet.root.Add<Canvas>();
  canvas.fitScreen = true;
  auto& ground = Node::Create("Ground", &sheet.root).Add<Image>();
  ground.color = kPanel;
  ground.node().rect->Stretch();
  sheet.Texts();
  sheet.Images();
  sheet.Controls();
  sheet.Lists();
  sheet.Layers();
  return sheet.root;
}

}  // namespace engine
