// A row of the table of screens (game_ui_screens.cpp), by which a window joins the game's interface.
//
//   WindowOf<QelInventoryScreen>("inventory"),                     // closes with the connection, and on leaving
//   LocalWindowOf<QelWarpScreen>("warp"),                          // belongs to a place: closes with the zone, too
//   HudOf<QelTargetBarHud>("target", Guard::Overlay),              // stays as it is
//   StepOf("genie-groups", [](const Hud& hud) { ... }),            // anything else that happens in between
//
// The first two make the singleton on the root's object and then call what it has of these:
//   Bind(...)         once, with any of the HUD's canvas, its index and the nation, in one of the orders below
//   ApplyNation(int)  each time the game is entered
#pragma once
#include "engine/scene/node.h"
#include "net/records/game_scope.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/screens/npc/npc_windows.h"

struct Hud {
  Node& canvas;
  QelUifBuilder::BuildResult& index;
  int nation;
};

// What a failing bind takes along. Without a guard it ends the bring-up, and the next entry tries again.
enum class Guard : uint8_t {
  None,
  NpcUi,        // the remaining rows of the NPC windows, the party's included
  PartyHud,     // only itself
  PartyInvite,  // the remaining rows of this guard
  Warp,         // only itself, as those below
  Overlay,
};

struct GameScreen {
  const char* name;  // for the log and for scripts
  Guard guard = Guard::None;
  void (*make)(Node& root) = nullptr;
  void (*bind)(const Hud&) = nullptr;
  void (*applyNation)(int nation) = nullptr;
  void (*hide)() = nullptr;
  void (*open)() = nullptr;  // for scripts; only of windows that open without arguments
  bool (*isOpen)() = nullptr;
  GameScope closesWith = GameScope::Connection;
  NpcWindows::Set npcWindow = 0;  // which of them it is, if a talk with an NPC leads to it
};

template <class T, class F>
void IfThere(F use) {
  if (T* window = T::Instance()) use(*window);
}

namespace screen_detail {

struct BindName {
  int Bind;
};
// The name is ambiguous here exactly when T has it too, whatever its signature.
template <class T>
struct BindProbe : T, BindName {};
template <class T>
concept HasBind = !requires {
  &BindProbe<T>::Bind;
};

template <class T>
void CallBind(T& screen, const Hud& hud) {
  if constexpr (requires { screen.Bind(hud.canvas, hud.index, hud.nation); })
    screen.Bind(hud.canvas, hud.index, hud.nation);
  else if constexpr (requires { screen.Bind(hud.index, hud.nation); })
    screen.Bind(hud.index, hud.nation);
  else if constexpr (requires { screen.Bind(hud.index, hud.canvas); })
    screen.Bind(hud.index, hud.canvas);
  else if constexpr (requires { screen.Bind(hud.index); })
    screen.Bind(hud.index);
  else if constexpr (requires { screen.Bind(hud.canvas); })
    screen.Bind(hud.canvas);
  else
    static_assert(!HasBind<T>, "Bind takes something else than the HUD offers: bind this screen with BoundBy");
}

template <class T>
constexpr GameScreen Unbound(const char* name, Guard guard) {
  GameScreen row{.name = name, .guard = guard};
  row.make = [](Node& root) {
    if constexpr (requires { T::Ensure(&root); })
      T::Ensure(&root);
    else
      T::Ensure();
  };
  if constexpr (requires(T & screen) { screen.ApplyNation(1); })
    row.applyNation = [](int nation) { IfThere<T>([=](T& screen) { screen.ApplyNation(nation); }); };
  if constexpr (requires(T & screen) { screen.Show(); })
    row.open = [] { IfThere<T>([](T& screen) { screen.Show(); }); };
  else if constexpr (requires(T & screen) { screen.Open(); })
    row.open = [] { IfThere<T>([](T& screen) { screen.Open(); }); };
  return row;
}

template <class T>
constexpr GameScreen Closing(GameScreen row) {
  row.hide = [] {
    IfThere<T>([](T& screen) {
      if constexpr (requires { screen.Hide(); })
        screen.Hide();
      else
        screen.Close();
    });
  };
  if constexpr (requires(T & screen) { screen.IsVisible(); })
    row.isOpen = [] { return T::Instance() && T::Instance()->IsVisible(); };
  else if constexpr (requires(T & screen) { screen.IsOpen(); })
    row.isOpen = [] { return T::Instance() && T::Instance()->IsOpen(); };
  return row;
}

}  // namespace screen_detail

template <class T>
constexpr GameScreen HudOf(const char* name, Guard guard = Guard::None) {
  GameScreen row = screen_detail::Unbound<T>(name, guard);
  row.bind = [](const Hud& hud) { IfThere<T>([&](T& screen) { screen_detail::CallBind(screen, hud); }); };
  return row;
}

template <class T>
constexpr GameScreen WindowOf(const char* name, Guard guard = Guard::None, NpcWindows::Set npcWindow = 0) {
  GameScreen row = screen_detail::Closing<T>(HudOf<T>(name, guard));
  row.npcWindow = npcWindow;
  return row;
}

// A window whose binding needs more than the HUD offers.
template <class T>
constexpr GameScreen BoundBy(const char* name, Guard guard, void (*bind)(const Hud&)) {
  GameScreen row = screen_detail::Closing<T>(screen_detail::Unbound<T>(name, guard));
  row.bind = bind;
  return row;
}

// A window of an NPC, of a stall or of a gate.
template <class T>
constexpr GameScreen LocalWindowOf(const char* name, Guard guard = Guard::None, NpcWindows::Set npcWindow = 0) {
  GameScreen row = WindowOf<T>(name, guard, npcWindow);
  row.closesWith = GameScope::Zone;
  return row;
}

constexpr GameScreen StepOf(const char* name, void (*step)(const Hud&), Guard guard = Guard::None) {
  return {.name = name, .guard = guard, .bind = step};
}
