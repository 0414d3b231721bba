/*
 * Builds and fills the two parts of the notice stack: a bar whose single line is shortened to fit,
 * and a panel that grows with the whole notice. The bar is built by its constructor, the panel by
 * its first Show. StripFor picks the background by words in the notice, and UvOf turns that choice
 * into a piece of the atlas. The panel is placed from the position and size of the bar that it is
 * shown for.
 */
#include "ui/core/notice_bar.h"

#include "engine/base/text.h"
#include "kit/pick.h"
#include "ui/core/kit/window_frame.h"

namespace {

// The room for text is 169 - 2 * 14 - 8 = 133.
constexpr float kCapWidth = 14, kTextRoom = NoticeBar::kSize.x - 2 * kCapWidth - 8;
constexpr float kDetailWidth = 300, kDetailPad = 8, kTitleWidth = 256, kBodyWidth = 272;
constexpr int kDetailOrder = 235;  // above the panels that the player moves about the HUD, and below the windows
constexpr Color kParchment{0.93f, 0.9f, 0.82f};
constexpr Look kBarText{.text = kWhite, .style = FontStyle::Bold};
constexpr Look kDetailTitle{
    .text = {0.9f, 0.76f, 0.4f}, .size = 16, .style = FontStyle::Bold, .align = Align::UpperLeft};
constexpr Look kDetailBody{.text = kParchment, .size = 15, .style = FontStyle::Bold, .align = Align::UpperLeft};

// A notice with one of these words comes from the game's masters.
constexpr std::string_view kMarkerWords[] = {"gm", "|", "admin"};

// A part of the atlas, by pixels from its upper left.
Rect AtlasPart(float left, float top, float right, float bottom) {
  // Pixels count from the top but texture coordinates from the bottom, so y starts at the lower
  // edge: a part from 10 to 62 begins at (898 - 62) / 898.
  constexpr Vec2 kAtlas{298, 898};
  return {Vec2(left, kAtlas.y - bottom) / kAtlas, Vec2(right - left, bottom - top) / kAtlas};
}

Rect UvOf(NoticeBar::Strip strip) {
  // In the order of NoticeBar::Strip, whose value is the index; a new strip needs its row here.
  constexpr float kTops[] = {10, 180, 350, 520, 692};
  const float top = kTops[size_t(strip)];
  return AtlasPart(3, top, 100, top + 52);
}

// Searches by halves for the longest beginning that still fits with its dots. If not even one
// character does, only the dots are left.
std::string FitBarText(Text& label, std::string_view text) {
  const auto fits = [&](std::string_view line) { return label.Measure(line).x <= kTextRoom; };
  if (fits(text)) return std::string(text);
  const auto shortened = [&](int length) { return TrimEnd(Left(text, length)) + "..."; };
  int low = 0, high = Units(text);
  while (low < high) {
    // Rounded up, or the search would never end: with low 3 and high 4 it would try 3 again and
    // again.
    const int middle = (low + high + 1) / 2;
    if (fits(shortened(middle)))
      low = middle;
    else
      high = middle - 1;
  }
  return shortened(low);
}

float WrappedHeight(Text& text, float width) { return std::max(text.Preferred(width).y + 2, text.size + 4); }

}  // namespace

// The first match wins, so premium words go before the masters' marks. "Double experience|Until
// Sunday" is Maroon because of its "|".
NoticeBar::Strip NoticeBar::StripFor(std::string_view title, std::string_view message) {
  const std::string words = fmt::format("{} {}", title, message);
  if (ContainsAny(words, {"premium", "platin"})) return Strip::Cyan;
  if (ContainsAny(words, kMarkerWords)) return Strip::Maroon;
  return ContainsAny(words, {"beta", "açık", "acik", "open"}) ? Strip::Green : Strip::Blue;
}

NoticeBar::NoticeBar(const Panel& canvas, const std::shared_ptr<Texture>& atlas, std::string_view key,
                     std::function<void()> onTap) {
  const Place place = Pinned({1, 1}, {0, 0}, kSize.x, kSize.y);
  Button& button = canvas.AddButton(fmt::format("TopBar_{}", key), place, "", {.color = kClear}, std::move(onTap));
  button.look.kind = ButtonLook::Kind::None;
  _root = *button.node().rect;
  button.node().Need<HudPart>();
  const Panel bar(button.node(), button);
  // The strip ends under the middle of each cap, 7 from the edge, so that no gap shows beside
  // them.
  _body = bar.AddImage("Body", Stretched(kCapWidth / 2, 0, kCapWidth / 2, 0), atlas);
  const Rect cap = AtlasPart(123, 434, 132, 488);
  bar.AddImage("CapL", Pinned({0, 0.5f}, {0, 0}, kCapWidth, kSize.y - 2), atlas).uv = cap;
  bar.AddImage("CapR", Pinned({1, 0.5f}, {0, 0}, kCapWidth, kSize.y - 2), atlas).uv = cap;
  const Panel clip = bar.AddGroup("Clip", Stretched(kCapWidth, 1, kCapWidth, 1));
  clip.node().Add<ClipRect>();
  _label = clip.AddLabel("Text", Stretched(), "", kBarText);
  _label->cut = true;
}

void NoticeBar::Show(std::string_view text, Strip strip) {
  if (!_root) return;
  _label->Set(FitBarText(*_label, text));
  _body->uv = UvOf(strip);
}

void NoticeBar::Destroy() {
  if (_root) engine::Destroy(_root->node());
}

void NoticeDetail::Build(const Panel& canvas, std::function<void()> onClose) {
  const Panel panel =
      canvas.AddBox("TopBarDetail", Pinned({1, 1}, {0, 0}, kDetailWidth, 96), look::Framed(look::kDarkGround));
  panel.node().Add<ClipRect>();
  MakeLayer(panel.node(), {.order = kDetailOrder});
  _root = *panel.node().rect;
  _title = panel.AddParagraph("Title", {}, "", kDetailTitle);
  _body = panel.AddParagraph("Body", {}, "", kDetailBody);
  panel.AddButton("Close", Pinned({1, 1}, Vec2(-kDetailPad), 22, 22), "", look::kClose, std::move(onClose));
}

void NoticeDetail::Show(const Panel& canvas, const UiRect& bar, std::string_view title, std::string_view message,
                        std::function<void()> onClose) {
  // Only the call that builds the panel hands over its onClose; later ones change text, size and
  // place.
  if (!_root) Build(canvas, std::move(onClose));
  std::string lines = Replace(message, "|", "\n");
  // A message that merely repeats the title is not shown twice.
  if (EqualFold(title, lines)) lines.clear();
  _title->Set(title);
  _body->Set(lines);
  const float titleHeight = std::clamp(WrappedHeight(*_title, kTitleWidth), 20.f, 44.f);
  const float bodyHeight = lines.empty() ? 0 : std::clamp(WrappedHeight(*_body, kBodyWidth), 20.f, 168.f);
  At(14, 12, kTitleWidth, titleHeight).Put(*_title->node().rect);
  At(14, titleHeight + 16, kBodyWidth, std::max(bodyHeight, 20.f)).Put(*_body->node().rect);
  // The tallest notice is 44 + 16 + 168 + 8 + 14 = 250, the upper limit below. A title of 20 alone
  // makes 50 and is raised to 64.
  const float height = titleHeight + 16 + (bodyHeight > 0 ? bodyHeight + 8 : 0) + 14;
  float x = bar.Pos().x - bar.Size().x - kDetailPad;
  // Positions count leftwards from the right edge. For a bar at 0, x is -177; on a canvas 480 wide
  // the limit is 300 - 480 + 12 = -168, which keeps the panel from running out at the left.
  if (const UiRect* room = canvas.node().rect) x = std::max(x, kDetailWidth - room->Local().size.x + 12);
  _root->SetSize({kDetailWidth, std::clamp(height, 64.f, 250.f)}).SetPos({x, bar.Pos().y});
  _root->node().SetIndex(-1);
  _root->node().SetActive(true);
}

void NoticeDetail::Hide() {
  if (_root) _root->node().SetActive(false);
}

void NoticeDetail::Destroy() {
  if (_root) engine::Destroy(_root->node());
}
