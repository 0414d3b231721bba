/*
 * Keeps a short list of the log's newest answers and draws them on one plate at the top middle of
 * the screen. The message bus feeds Add, which fills _lines; LateUpdate drops what has expired or
 * can be read elsewhere, builds the plate when a line first needs it, and then rewrites it each
 * frame. The plate is placed last, as its way round the windows' corners depends on the size its
 * text gave it.
 */
#include "ui/screens/chat/log_toast.h"

#include "ui/core/kit/code_window.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/notify.h"
#include "ui/mobile/hud_room.h"
#include "ui/screens/chat/chat_text.h"

namespace {

constexpr double kSeconds = 4;
constexpr size_t kMostLines = 3;
constexpr float kWidest = 500;
constexpr Vec2 kInset{14, 7};
constexpr Layer kLayer{.order = kAboveWindows - 2};  // below the loading screen, too
constexpr Place kPlace{.min = {0.5f, 1}, .max = {0.5f, 1}, .pivot = {0.5f, 1}, .pos = {0, -5}};
constexpr Look kLook = look::Framed(look::kPanelColor);
constexpr Look kText{.size = 15, .style = FontStyle::Bold};

bool IsNoticeOpen() {
  const auto* box = QelNotify::Instance();
  return box && box->IsOpen();
}

bool IsHudDimmed() {
  bool dimmed = false;
  // Covered windows and questions don't count, nor does a window without a dimmer.
  All<WindowFrame>([&](const WindowFrame& frame) {
    dimmed = dimmed || (frame.dimmer && frame.node().Active() && !frame.covered && !frame.isQuestion);
  });
  return dimmed;
}

// By a box or by the window itself.
bool IsSaidInWindow(const std::string& line) {
  // The markup goes first, as a window may show the same words in other colours.
  const std::string words = QelChatText::StripRich(line);
  bool said = false;
  All<WindowFrame>([&](const WindowFrame& frame) {
    if (!frame.node().Active() || frame.covered) return;
    frame.node().Each<Text>([&](const Text& text) {
      if (text.Running() && text.Get().find(words) != std::string::npos) said = true;
    });
  });
  return said;
}

}  // namespace

void LogToast::Created() { QelMsgBus::OnMessage.Set(*this, &LogToast::Add); }

// What is told again has been asked again: it stays longer instead of standing there twice.
void LogToast::Add(const QelMsgBus::Line& line) {
  if (line.Report) return;
  std::string text = QelChatText::RichLine(line);
  // With A, B, C showing, a second A gives B, C, A, and A gets its full four seconds again. A new
  // D would then push out B.
  std::erase_if(_lines, [&](const Line& known) { return known.text == text; });
  _lines.push_back({.text = std::move(text)});
  _lines.back().shown.Start(kSeconds);
  if (_lines.size() > kMostLines) _lines.pop_front();
}

void LogToast::LateUpdate() {
  // Once the plate exists this goes on with an empty list too, since Write is what hides it.
  if (_lines.empty() && !_plate) return;
  // A notice that comes with a line says the same.
  if (IsNoticeOpen() || (node().Get<SystemLog>()->IsSeen() && !IsHudDimmed())) _lines.clear();
  std::erase_if(_lines, [](const Line& line) { return !line.shown.Running() || IsSaidInWindow(line.text); });
  if (!_plate && !_lines.empty()) Build();
  if (_plate) Write();
}

void LogToast::Build() {
  // Without a canvas _plate stays unset, and LateUpdate tries again next frame while a line is
  // left.
  if (!hudCanvas) return;
  Node& layer = AddLayer(*hudCanvas, "LogToast", kLayer);
  layer.Get<Canvas>()->takesHits = false;
  _plate = Panel(layer, *this).AddBox("Plate", kPlace, kLook);
  _text = _plate.AddParagraph("Text", Stretched(kInset.x, kInset.y, kInset.x, kInset.y), "", kText);
  _text->rich = true;
}

void LogToast::Write() {
  _plate.node().SetActive(!_lines.empty());
  if (_lines.empty()) return;
  std::string text;
  for (const Line& line : _lines) text += (text.empty() ? "" : "\n") + line.text;
  _text->Set(text);
  // A text of 300 by 40 makes a plate of 328 by 54.
  _plate.node().rect->SetSize(_text->Preferred(kWidest) + 2.f * kInset);
  KeepOffCloseButtons();
}

// They are in the windows' upper right corners. It goes to the nearer side of each.
void LogToast::KeepOffCloseButtons() {
  constexpr float kButton = 56;
  const auto* room = QelHudRoom::Instance();
  if (!room) return;
  UiRect& plate = *_plate.node().rect;
  // Starting from the home place each frame lets the plate return when a window closes.
  plate.SetPos(kPlace.pos);
  const float unit = plate.WorldScale().x;
  for (const PixelBox& window : room->Windows()) {
    // Measured anew for each window, as the one before may have moved the plate.
    const PixelBox box = PixelBox::Of(plate);
    const PixelBox button{window.max - kButton * unit, window.max};
    if (!box.Overlaps(button)) continue;
    // Say the plate spans 400 to 800 at scale 1. A window ending at 500 ends left of its middle,
    // so the plate moves right by 100; one ending at 700 has its button from 644 on, so it moves
    // left by 156.
    const bool toRight = window.max.x < (box.min.x + box.max.x) / 2;
    const float way = toRight ? button.max.x - box.min.x : button.min.x - box.max.x;
    plate.SetPos(plate.Pos() + Vec2(way / unit, 0));
  }
}
