// Script commands for the game as a whole: the way in, its windows, and the units of the world.
#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/scene/scenes.h"
#include "engine/script/script.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/root/game_screen.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/screen_fade.h"
#include "ui/screens/login/character_select_screen.h"

namespace {

constexpr double kEntrySeconds = 60;

bool Covered() { return QelLoadingOverlay::IsVisible() || QelScreenFade::Ensure().IsBlack(); }

bool Shown(std::string_view name) {
  std::string whyNot;
  return FindSpot(Target(name, false), whyNot).has_value();
}

// From the start of the program or the login form to the account's characters.
void Login(Script& script, ScriptWords words) {
  if (Scenes::Active().Name() == "Splash") script.Run("tap SkipIntro");
  if (!Scenes::Find("Login").Valid()) {
    script.Run("is Start usable");
    script.Run("tap Start");
  }
  script.Run("type Edit_ID " + words[0].Written());
  script.Run("type Edit_PW sample");
  for (const char* line : {"tap btn_ok", "tap \"Close\"", "tap Btn_Connect", "see btn_start", "no \"Loading...\""})
    script.Run(line);
}

void Select(Script& script, int slot) {
  constexpr int kSlots = 3;
  for (int turn = 0; First<QelCharacterSelectScreen>()->SelectedSlotIndex() != slot; ++turn) {
    if (turn == 2 * kSlots) throw ScriptError("there is no such slot");
    script.Run(turn < kSlots ? "tap btn_right" : "tap btn_left");
  }
}

void AwaitWorld(Script& script, ScriptWords = {}) {
  const ScriptTimeout patience(script, kEntrySeconds);
  script.Await("the loading screen is still there", [] { return !Covered(); });
  script.Run("no QelLoadingOverlay/Dim");
}

void Enter(Script& script, ScriptWords words) {
  if (!Shown("btn_start")) Login(script, words);
  Select(script, words.size() > 1 ? ToInt(words[1].Number()) : 0);
  script.Run("tap btn_start");
  const ScriptTimeout patience(script, kEntrySeconds);
  script.Run("log \"(INGAME)\"");
  AwaitWorld(script);
}

// After a lost connection or in the hall, it does the obvious thing until the character stands in the world again.
void ComeBack(Script& script, ScriptWords) {
  const auto plays = [] { return QelNetSession::Ensure().IsInGame() && !Covered() && !Shown("Connect Again"); };
  const ScriptTimeout patience(script, kEntrySeconds);
  script.Await("it is not in the game", [&] {
    if (plays()) return true;
    for (const std::string name : {"Btn_Ok", "Connect Again", "btn_start", "btn_left"}) {
      if (!Shown(name)) continue;
      script.Run(fmt::format("tap {}", Replace(name, " ", "\" \"")));
      script.Pass(1);
      return false;
    }
    return false;
  });
}

void CloseAll(Script& script, ScriptWords) {
  for (const GameScreen& row : QelGameUi::Screens())
    if (row.hide) row.hide();
  script.Frame();
}

template <auto step>
void OnScreenRow(Script& script, ScriptWords words) {
  const auto& rows = QelGameUi::Screens();
  const auto row = std::ranges::find(rows, words[0].text, [](const GameScreen& screen) { return screen.name; });
  if (row == rows.end() || !((*row).*step)) throw ScriptError("the screen table has no such window");
  Main::Post((*row).*step);  // within a frame, where its time is counted
  script.Frame();
}

// By a part of its name, by its id at the server, or by its kind's.
std::vector<Node*> FindUnits(const std::string& name) {
  const auto id = Parse<int>(name);
  std::vector<Node*> found;
  for (QelTargetable* unit : QelTargetable::Live())
    if (id ? unit->ServerId == *id || unit->ProtoId == *id : ContainsFold(unit->DisplayName, name))
      found.push_back(&unit->node());
  return found;
}

const QelPlayerState& Me() { return QelPlayerState::Current(); }

const ScriptPlace kUnit("unit", FindUnits);

const ScriptCommand kCommands[] = {
    {"login", "ACCOUNT", Login},
    {"enter", "ACCOUNT [SLOT]", Enter},
    {"come-back", "", ComeBack},
    {"close-all", "", CloseAll},
    {"loaded", "", AwaitWorld},
    {"open", "WINDOW", OnScreenRow<&GameScreen::open>},
    {"close", "WINDOW", OnScreenRow<&GameScreen::hide>},
};

const ScriptValue kValues[] = {
    {"in_game", [] { return QelNetSession::Ensure().IsInGame(); }},
    {"me.name", [] { return Me().Name; }},
    {"me.zone", [] { return Me().Zone; }},
    {"me.level", [] { return Me().Level; }},
    {"me.hp", [] { return Me().Hp; }},
    {"me.gold", [] { return Me().Gold; }},
    {"selected", [] { return QelTargetable::Current ? QelTargetable::Current->DisplayName : ""; }},
};

}  // namespace
