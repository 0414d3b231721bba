/*
 * Builds the floating button, draws its pictures and tells whether a place on the screen is free
 * for it. Create makes a new button and StyleExisting takes one that is there; both then pass
 * through Style and Label. Style also adds the QelWorldOpenButton component, which makes presses
 * count in _allHeld and by which HasRoomFor tells these buttons from the rest of the interface.
 */
#include "ui/core/world_open_button.h"

#include "engine/gpu/texture.h"
#include "engine/platform/device.h"
#include "engine/ui/painter.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"

namespace {

constexpr int kWidth = 128, kHeight = 48, kFrame = 2;
constexpr Color kFrameColor{0.78f, 0.62f, 0.22f}, kShine{0.95f, 0.88f, 0.55f, 0.65f}, kCaption{1, 0.96f, 0.82f};

struct Tones {
  Color bottom, top;
};
// Indexed by Tone and then by pressed, so the order has to follow the enum.
constexpr Tones kTones[2][2] = {
    {{{0.12f, 0.18f, 0.32f}, {0.22f, 0.34f, 0.56f}},
     {{0.08f, 0.12f, 0.22f}, {0.14f, 0.22f, 0.38f}}},  // blue, and pressed
    {{{0.46f, 0.07f, 0.06f}, {0.78f, 0.14f, 0.12f}}, {{0.28f, 0.04f, 0.04f}, {0.55f, 0.10f, 0.10f}}},  // red
};

Color Mix(Color a, Color b, float t) {
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

// A gradient in a golden frame, with a line of light inside it unless pressed.
std::shared_ptr<Sprite> Draw(const Tones& tones, bool pressed) {
  std::vector<Pixel> pixels;
  for (int y = 0; y < kHeight; ++y)
    for (int x = 0; x < kWidth; ++x) {
      // Steps to the nearest edge: 0 and 1 are the frame, 2 is the line of light, more is the
      // plain gradient. Row 0 gets the bottom tone and row 47 the top one.
      const int rim = std::min({x, y, kWidth - 1 - x, kHeight - 1 - y});
      const Color row = Mix(tones.bottom, tones.top, float(y) / (kHeight - 1));
      pixels.push_back(ToPixel(rim < kFrame ? kFrameColor : rim == kFrame && !pressed ? Mix(row, kShine, 0.55f) : row));
    }
  return Sprite::Make(Texture::Make(kWidth, kHeight, pixels));
}

void Label(Button& button, std::string_view words, const Place& place) {
  // A label that is there already keeps its place, font and outline; `place` only counts for a new
  // one.
  auto text = button.node().Below<Text>();
  if (!text) {
    text = Panel(button.node(), button).AddLabel("Label", place, "", {.size = 15, .style = FontStyle::Bold});
    auto& outline = text->node().Need<Outline>();
    outline.color = {0.05f, 0.08f, 0.14f, 0.95f};
    outline.offset = {1, -1};
  }
  text->color = kCaption;
  text->Set(words.empty() ? "Open" : words);
}

void Style(Button& button, QelWorldOpenButton::Tone tone) {
  if (auto old = button.node().Get<TexImage>()) Destroy(*old);
  auto& image = button.node().Need<Image>();
  image.sprite = QelWorldOpenButton::SpriteFor(tone, false);
  image.kind = Image::Kind::Simple;
  image.color = kWhite;
  button.target = image;
  button.look.kind = ButtonLook::Kind::Sprite;
  button.look.pressedSprite = QelWorldOpenButton::SpriteFor(tone, true);
  button.node().Need<QelWorldOpenButton>();
}

}  // namespace

// The result is the root, not the button stretched inside it.
Node& QelWorldOpenButton::Create(Node& parent, std::string_view label, Component& owner, std::function<void()> onClick,
                                 Tone tone, Vec2 size) {
  Panel root = Panel(parent, owner).AddGroup("OpenBtnRoot", Centred(size.x, size.y));
  auto& button = root.AddGroup("OpenBtn", Stretched()).node().Add<Button>();
  Style(button, tone);
  Label(button, label, Stretched(4, 2, 4, 2));
  if (onClick) button.onClick.Add(owner, std::move(onClick));
  return root.node();
}

void QelWorldOpenButton::StyleExisting(Node& root, std::string_view label, Tone tone) {
  auto button = root.Below<Button>();
  if (!button) return;
  Style(*button, tone);
  Label(*button, label, Stretched());
}

std::shared_ptr<Sprite> QelWorldOpenButton::SpriteFor(Tone tone, bool pressed) {
  // Four pictures at most, drawn when first wanted and shared by the buttons for the rest of the
  // run.
  static std::shared_ptr<Sprite> sprites[2][2];
  auto& sprite = sprites[size_t(tone)][pressed];
  if (!sprite) sprite = Draw(kTones[size_t(tone)][pressed], pressed);
  return sprite;
}

bool QelWorldOpenButton::HasRoomFor(const PixelBox& place, Own own) {
  const Vec2 screen = Device::ScreenSize();
  bool free = place.min.x >= 0 && place.min.y >= 0 && place.max.x <= screen.x && place.max.y <= screen.y;
  // Some parts of the HUD let touches through.
  All<HudPart>(
      [&](HudPart& part) { free &= !part.node().Active() || !PixelBox::Of(*part.node().rect).Overlaps(place); });
  return free && std::ranges::none_of(UiPainter::Get().Hits(), [&](const UiHit& hit) {
           // An element may be mirrored, so min and max sort its corners before the clip cuts
           // them: corners at 300 and 100 with a clip up to 250 give 100 to 250.
           const Vec2 one = hit.square({0, 0}), other = hit.square({1, 1});
           const PixelBox drawn{glm::max(glm::min(one, other), hit.clip->min),
                                glm::min(glm::max(one, other), hit.clip->max)};
           if (drawn.Empty() || !drawn.Overlaps(place) || !hit.graphic || !hit.graphic->Running()) return false;
           const Node& element = hit.graphic->node();
           // What takes touches needn't be seen.
           return !element.Get<QelWorldOpenButton>() && !(own && own(element)) && place.Touches(element);
         });
}

void QelWorldOpenButton::OnPointerDown(PointerEvent&) { Hold(true); }
void QelWorldOpenButton::OnPointerUp(PointerEvent&) { Hold(false); }

void QelWorldOpenButton::Hold(bool held) {
  // Counts changes, not calls. Down gives 1, up 0, and a Disabled after that changes nothing; a
  // button disabled while pressed is still taken off the count.
  if (std::exchange(_held, held) != held) _allHeld += held ? 1 : -1;
}
