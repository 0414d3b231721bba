// Script commands for the automatic hunt.
#include "app/script/whole_number.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "model/autohunt/genie_options.h"
#include "model/units/player_state.h"
#include "net/session/net_session.h"
#include "ui/screens/autohunt/genie_hud.h"

namespace {

// `hunt-slot`, `hunt.ready` and `hunt.slot` go through here and fail without the HUD;
// `hunt.running` reads a static flag and doesn't need it.
QelGenieHud& Hud() {
  if (auto* hud = QelGenieHud::Instance()) return *hud;
  throw ScriptError("there is no HUD");
}

void AssignSlot(Script& script, ScriptWords words) {
  Hud().TryAssignSlot(Whole(words[0].text), Whole<uint32_t>(words[1].text));
  script.Frame();
}

// Lets the time pass, and fails when the character goes too long without gaining experience.
void KeepsKilling(Script& script, ScriptWords words) {
  // This has to stay a reference: a copy would never show the experience gained while the frames
  // pass.
  const QelPlayerState& me = QelPlayerState::Current();
  const double end = Clock::Game() + words[0].Number();
  const double longestGap = words[1].Number();
  // The first gap counts from the start, so with `keeps-killing 60 10` a character that gains
  // nothing fails just after 10 seconds of game time.
  double lastKillAt = Clock::Game();
  for (uint32_t exp = me.Exp; Clock::Game() < end; script.Frame()) {
    // The exchange stores the present Exp and returns the one seen a frame earlier: with 500 held
    // and 520 now it returns 500, which differs, so the gap starts anew.
    if (std::exchange(exp, me.Exp) != me.Exp) lastKillAt = Clock::Game();
    if (Clock::Game() - lastKillAt > longestGap) throw ScriptError("the character has stopped killing");
  }
}

const ScriptCommand kCommands[] = {
    {"hunt-slot", "SLOT ID", AssignSlot},
    {"keeps-killing", "SECONDS LONGEST_GAP", KeepsKilling},
    {"save-all", "", [](Script&, ScriptWords) { QelNetSession::Ensure().SaveAllData("script"); }},
};

const ScriptValue kValues[] = {
    {"hunt.running", [] { return QelGenieOptions::Running; }},
    {"hunt.ready", [] { return Hud().OptionsReady(); }},
    {"hunt.slot", [](const std::string& slot) { return Hud().Options().ReadSlot(Whole(slot)); }},
};

}  // namespace
