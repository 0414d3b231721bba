/*
 * Shows the war's time and both scores in a small panel that opens and closes by itself. Update
 * polls the shared ingress state: it decides whether the panel should be open, takes over a new
 * deadline, and then calls PutInPlace and Paint, which do work only when the width or the figures
 * have changed. The close button merely sets _dismissed, and the next Update does the closing.
 */
#include "ui/screens/events/map_score_hud.h"

#include "engine/platform/prefs.h"
#include "kit/amount_text.h"
#include "net/records/ingress_state.h"
#include "ui/core/kit/drag_move.h"
#include "ui/screens/hotkeys/hud_art.h"
#include "world/nameplates/name_symbols.h"

namespace {

constexpr int SortOrder = 102;  // above the HUD, but not over the buttons of a window
constexpr std::string_view PosXKey = "qel.mapscore.x", PosYKey = "qel.mapscore.y";
constexpr Look kScore{.text = kWhite, .size = 22, .style = FontStyle::Bold};
// Between the shortcuts and the hunt's bar, or below that where the screen is narrow.
constexpr Vec2 kFirstPlace{354, -4}, kNarrowPlace{306, -70};
constexpr float kNarrow = 1900;

// Without a symbol for the nation, a disc in the given color stands in. The emblem takes no hits,
// so it doesn't get in the way of dragging the panel.
void AddEmblem(const Panel& window, int nation, float x, Color withoutSymbol) {
  const auto symbol = QelNameSymbols::RaceFrame(nation, 0);
  Image& emblem = window.AddGroup("Emblem", At(x, 40, 32, 32)).node().Add<Image>();
  emblem.sprite = symbol ? symbol : QelHudArt::Disc();
  emblem.color = symbol ? kWhite : withoutSymbol;
  emblem.hit = false;
}

}  // namespace

QelMapScoreHud::QelMapScoreHud()
    : CodeWindow({.name = "MapScoreHud",
                  .place = Pinned({0.5f, 1}, kFirstPlace, 248, 78),
                  .layer = {.order = SortOrder},
                  .frame = look::Framed({0.04f, 0.04f, 0.04f, 0.88f}),
                  .partOfHud = true}) {}

void QelMapScoreHud::Build(Panel window) {
  _timer = window.AddLabel("Timer", At(36, 6, 176, 28), "", {.text = kWhite, .size = 24, .style = FontStyle::Bold});
  window.AddButton("Close", At(26, 0, 40, 40), "", look::kClose, [this] { Hide(); });
  AddEmblem(window, 1, 10, {0.72f, 0.16f, 0.14f});
  AddEmblem(window, 2, 206, {0.20f, 0.38f, 0.78f});
  _rizad = window.AddLabel("Rizad", At(46, 40, 70, 28), "", kScore);
  _vuzi = window.AddLabel("VaRevad", At(132, 40, 70, 28), "", kScore);
  window.node().Add<DragMove>().onReleased.Add(*this, &QelMapScoreHud::SavePlace);
}

// The player may unfold or turn the phone.
void QelMapScoreHud::PutInPlace() {
  UiRect& panel = *Window().node().rect;
  const float width = panel.node().Parent()->rect->Local().size.x;
  // Going on only at a new width keeps a drag from being undone by the next Update. _screenWidth
  // starts at 0, so the first call places the panel.
  if (std::exchange(_screenWidth, width) == width) return;
  panel.SetPos(width < kNarrow ? kNarrowPlace : kFirstPlace);
  // A saved place wins over both defaults, but it may come from a wider screen, so it is pulled
  // back inside the parent.
  if (Prefs::Has(PosXKey) && Prefs::Has(PosYKey))
    KeepInParent(panel.SetPos({Prefs::Float(PosXKey), Prefs::Float(PosYKey)}));
}

void QelMapScoreHud::SavePlace() const {
  const Vec2 place = Window().node().rect->Pos();
  Prefs::SetFloat(PosXKey, place.x);
  Prefs::SetFloat(PosYKey, place.y);
  Prefs::Save();
}

// The same time sent again doesn't restart the countdown.
void QelMapScoreHud::Update() {
  const QelIngressState& war = QelIngressState::Current();
  if (!war.WarScoreOpen) _seenRemain.reset();
  // _seenRemain is empty until a war's first time is taken, so a dismissal lasts through one war
  // and is forgotten before the next.
  if (!_seenRemain) _dismissed = false;
  if (!war.WarScoreOpen || _dismissed) {
    if (IsOpen()) Close();
    return;
  }
  // If 600 was seen and 600 is there again, the deadline stays; 540 would replace it. At the start
  // of a war the empty value differs from any number, even 0, so the deadline is taken then.
  if (std::exchange(_seenRemain, war.WarScoreRemain) != war.WarScoreRemain) _deadline = war.WarScoreTime;
  // Opening may fail, and then the next Update tries again. What follows needs the built window.
  if (!IsOpen() && !Open()) return;
  PutInPlace();
  Paint({_deadline.SecondsLeft(), war.WarRizadScore, war.WarVarevadScore});
}

void QelMapScoreHud::Paint(const Figures& figures) {
  // The seconds in _shown start at -1, so even a first 0:00 with no scores differs and is painted.
  if (std::exchange(_shown, figures) == figures) return;
  _timer->Set(MinutesSeconds(figures.seconds));
  _rizad->Set(Grouped(figures.rizad));
  _vuzi->Set(Grouped(figures.vuzi));
}
