// QelGameUi: the root of the game's interface. It outlives scenes and carries the HUD canvas with all windows.
//
//   QelGameUi::Ensure().ShowForEnterGame(context, character);
//   popup.SetParent(&QelGameUi::Ensure().HudRoot());
//
// A window joins by one row in game_ui_screens.cpp, and is then reached by its own Instance().
#pragma once
#include "engine/scene/node.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/core/uif/uif_builder.h"

struct GameScreen;
struct Hud;
struct QelCharSelectInfo;
struct QelEnterGameContext;

class QelGameUi : public Component, public Singleton<QelGameUi> {
 public:
  void ShowForEnterGame(const QelEnterGameContext& context, const QelCharSelectInfo& character);
  void Hide();  // only the canvas

  // Calls it as soon as the HUD shows the character, which is at once when it does already. So what the server says
  // while the world loads isn't lost. What still waits when the connection ends is dropped.
  static void OnceShown(std::function<void()> call);
  void HideForCharacterSelect();

  Node& HudRoot() const { return _canvas ? *_canvas : node(); }
  const QelUifBuilder::BuildResult& Index() const { return _index; }  // the HUD's elements by id

  static std::vector<GameScreen>& Screens();  // in the order in which they are bound

  // A window that opens closes those in its way. One that isn't there is skipped.
  void ToggleInventory();
  void ToggleCharacterSheet();
  void ToggleSkillTree();
  void ToggleMiniMap();  // the world's map
  void ToggleCmdList();
  void TogglePartyBoard();

  // The pages of the character frame.
  void NestPageQuestIntoFrame();
  void NestPageTovriksIntoFrame();
  void NestPageFriendsIntoFrame();
  void ShowQuestPage();  // in place of the sheet
  void ToggleQuestPage();
  void OpenCharacterQuestTab();
  void ShowQuestPageInSheet();
  void ShowTovriksPageInSheet();
  void ShowFriendsPageInSheet();
  void HideQuestPage();
  void HideTovriksPage();
  void HideFriendsPage();
  void RefreshFriendsPage();

  // Trade and party.
  void ShowExchangeInvite();
  void ShowExchangeWaiting();
  void ShowExchangePanel();
  void HideExchange();  // not while the player sets up a stall
  void OnExchangeStateChanged();
  void EnsureExchangeBound();
  void OpenInventoryForTrade();
  void ShowPartyInvite();

 private:
  bool EnsureHud();
  Ref<Node> LoadCanvas();
  void ApplyNationVisibility();
  void SetGroupActive(std::string_view id, bool active);
  static void CloseWindows(GameScope ended);
  static void PrepareWindowsForEntry();
  void MakeRoomForNextCharacter();
  static void RefreshAll();

  Ref<Node> _canvas;
  QelUifBuilder::BuildResult _index;
  int _nation = 1;
  bool _ready = false;
  EndsWith _windows{GameScope::Body, [](GameScope ended) { CloseWindows(ended); }};
  EndsWith _character{GameScope::Character, [this] { MakeRoomForNextCharacter(); }};
};
