// QelGameUi: the root of the game's interface. It outlives scenes and carries the HUD canvas with all windows.
//
// A window joins by one row in game_ui_screens.cpp; the order of the rows is that in which they are bound:
//
//   WindowOf<QelInventoryScreen>("inventory"),     // closes when the game is entered or left
//   HudOf<QelTargetBarHud>("target"),              // stays as it is
//
// Both make the singleton on the root's object and then call what it has of these:
//   Bind(const QelUifBuilder::BuildResult&) or Bind(Node& canvas)     once, to the elements of the HUD
//   ApplyNation(int)                                                  each time the game is entered
#pragma once
#include "engine/scene/node.h"
#include "kit/singleton.h"
#include "ui/core/uif/uif_builder.h"

struct QelCharSelectInfo;
struct QelEnterGameContext;

struct GameScreen {
  const char* name;  // for the log, when one of its steps fails
  void (*make)(Node& root) = nullptr;
  void (*bind)(Node& canvas, const QelUifBuilder::BuildResult&) = nullptr;
  void (*applyNation)(int nation) = nullptr;
  void (*hide)() = nullptr;
};

class QelGameUi : public Component, public Singleton<QelGameUi> {
 public:
  void ShowForEnterGame(const QelEnterGameContext& context, const QelCharSelectInfo& character);
  void Hide();  // only the canvas
  void HideForCharacterSelect();
  const QelUifBuilder::BuildResult& Hud() const { return _hud; }  // its elements by id

  static std::vector<GameScreen>& Screens();

  // On what the server says.
  void RefreshFriendsPage();
  void ShowPartyInvite();
  void ShowExchangeInvite();
  void OnExchangeStateChanged();

 private:
  bool EnsureHud();
  Ref<Node> LoadCanvas();
  void RepairGroups();  // brings in from their files what the canvas lacks
  void ApplyNationVisibility();
  void SetGroupActive(std::string_view id, bool active);

  Ref<Node> _canvas;
  QelUifBuilder::BuildResult _hud;
  int _nation = 1;
  bool _ready = false;
};

template <class T, class F>
void IfThere(F use) {
  if (T* window = T::Instance()) use(*window);
}

template <class T>
constexpr GameScreen HudOf(const char* name) {
  using Hud = const QelUifBuilder::BuildResult&;
  GameScreen row{name, [](Node& root) { T::Ensure(&root); }};
  if constexpr (requires(T & t, Hud hud) { t.Bind(hud); })
    row.bind = [](Node&, Hud hud) { IfThere<T>([&](T& t) { t.Bind(hud); }); };
  else if constexpr (requires(T & t, Node & canvas) { t.Bind(canvas); })
    row.bind = [](Node& canvas, Hud) { IfThere<T>([&](T& t) { t.Bind(canvas); }); };
  if constexpr (requires(T & t) { t.ApplyNation(1); })
    row.applyNation = [](int nation) { IfThere<T>([=](T& t) { t.ApplyNation(nation); }); };
  return row;
}

template <class T>
constexpr GameScreen WindowOf(const char* name) {
  GameScreen row = HudOf<T>(name);
  row.hide = [] {
    IfThere<T>([](T& t) {
      if constexpr (requires { t.Hide(); })
        t.Hide();
      else
        t.Close();
    });
  };
  return row;
}
