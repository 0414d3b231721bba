// QelAuthFlow: leads from the server list into the world, and back to the characters.
//
//   shown             what happens                     then
//   server list       a server is chosen               wait box
//   wait box          the account has no nation yet    nation choice
//   wait box          its characters come              character select
//   wait box          the server refuses, is silent    server list, under the reason
//   nation choice     a nation is chosen               wait box
//   nation choice     back                             server list
//   character select  start                            loading screen
//   character select  start or create, empty place     character creation
//   character select  back, exit                       login form
//   creation          back, or the character is made   character select
//   creation          the server refuses               creation, under the reason
//   any of these      the connection is lost           login form. A creation goes on from there
//   loading screen    the server lets them in          world
//   loading screen    it wants another name            character select, with the question for one
//   loading screen    it refuses                       character select, under the reason
//   world             exit to the characters           character select
//   world             the lost game isn't restored     login form, under a word about it
//
// Without a network the server list leads to the nation choice, that to character select, and that into the world.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelCharacterCreateScreen;
class QelCharacterSelectScreen;
class QelLoginScreen;
class QelNationSelectScreen;
struct QelCharSelectInfo;
struct QelEnterGameContext;
struct QelNewCharRequest;
struct QelSelCharResult;

class QelAuthFlow : public Component {
 public:
  std::string gameSceneName = "Game";
  bool loadGameSceneOnEnter = false;  // else the world comes into this scene
  bool hideAuthRootOnEnter = true;
  int defaultZoneId = 21;                            // for a character that doesn't say where it is
  static inline bool ResumeCharacterSelect = false;  // the next one begins with the characters

  void BeginServerEnterWait();
  void OpenNationSelect(bool fromNetwork = false);
  void OpenCharacterSelect(int nation);
  void OpenCharacterCreate(int nation, int slot);
  void ReturnToCharacterSelect();  // from the game
  void ReturnToLogin();            // from anywhere

  void Created();
  void Started();
  static void Fields(FieldList&);

 private:
  bool Online() const;
  void SignOut();

  void HandleNeedNation();
  void HandleCharactersReady(const std::vector<QelCharSelectInfo>& characters);
  void HandleNetFail(const std::string& why);
  void HandleGameGone();
  void ChooseNation(int nation);
  void LeaveNationSelect();
  void ShowKnownCharacters();
  void LeaveCharacterSelect();

  void CreateCharacter(const QelNewCharRequest& request);
  void HandleCreated(uint8_t code);

  void StartOrCreate();
  void EnterGame();
  QelEnterGameContext ChosenCharacter() const;
  void HideScreens();
  void HandleEntered(const QelSelCharResult& result, QelEnterGameContext context);
  void FinishEnterWorld(const QelEnterGameContext& context);
  void AskForNewName();
  void HandleSelectRename(uint8_t answer, const std::string& name);

  Ref<QelLoginScreen> _login;
  Ref<QelNationSelectScreen> _nation;
  Ref<QelCharacterSelectScreen> _select;
  Ref<QelCharacterCreateScreen> _create;
  int _nationId = 0;  // 1 or 2 once it is known
  int _slotIndex = 0;
  std::string _characterName;       // on its way into the game
  std::string _renamedFrom;         // whose new name the prompt asks for
  bool _charactersPending = false;  // the wait box is shown
  bool _justCreated = false;        // only the hall is shown until the new list comes
  bool _entering = false;           // from the tap on start until the characters are shown again
  bool _nationForServer = false;    // which waits for the choice
};
