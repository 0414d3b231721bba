/*
 * Shows the battle's score line and counts its remaining time down. Each score event opens the
 * window, stores the values, restarts the countdown and paints. Update then repaints from those
 * stored values and closes the window at zero.
 */
#include "ui/screens/events/battle_score_hud.h"

#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "net/game_client/game_events.h"
#include "net/session/net_session.h"

namespace {

constexpr int kJustAboveHud = 101;
constexpr Vec2 kPlace{-12, -48};  // between the shortcuts and the target's bar, and beside the war's panel
constexpr CodeText kNations[] = {{1, "Rizad"}, {2, "Va Revad"}};

}  // namespace

QelBattleScoreHud::QelBattleScoreHud()
    : CodeWindow({.name = "BattleScoreHud",
                  .place = Pinned({0.5f, 1}, kPlace, 280, 30),
                  .layer = {.order = kJustAboveHud},
                  .frame = look::Framed({0.10f, 0.08f, 0.06f, 0.86f}),
                  .inHud = true,
                  .partOfHud = true}) {}

void QelBattleScoreHud::Created() { GameEvents().OnBattleEventScore.Set(*this, &QelBattleScoreHud::OnScore); }

void QelBattleScoreHud::Build(Panel window) {
  _body = window.AddParagraph("Body", Stretched(), "", {.text = kWhite, .size = 12});
  _body->managed = false;
}

void QelBattleScoreHud::OnScore(uint16_t rizad, uint16_t vuzi, uint32_t remaining, uint8_t nation) {
  // When the window can't open, the score is dropped before the text is touched.
  if (!Open()) return;
  _rizad = rizad;
  _vuzi = vuzi;
  _nation = nation;
  // Zero remaining seconds means no time limit, and Update then leaves the window open.
  _timed = remaining != 0;
  _deadline.Start(remaining);
  Paint(remaining);
}

void QelBattleScoreHud::Paint(int64_t left) {
  _shownSeconds = left;
  _body->Set(fmt::format("Rizad {}   Va Revad {}   {}   ({})", Grouped(_rizad), Grouped(_vuzi), MinutesSeconds(left),
                         TextFor(kNations, _nation, "-")));
}

void QelBattleScoreHud::Update() {
  if (!IsOpen() || !_timed) return;
  const int64_t left = _deadline.SecondsLeft();
  // Called far more often than the seconds change, so the text is rebuilt only when the shown
  // number differs.
  if (left != _shownSeconds) Paint(left);
  if (left == 0) Close();
}
