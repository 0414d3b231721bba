// The one network session: the flow from the login form into the game and back, and whatever belongs to the connection.
//
//   auto& session = QelNetSession::Ensure();
//   session.OnServerList.Set(*this, [this](const std::vector<QelServerInfo>& servers) { _liveServers = servers; });
//   session.BeginLogin(account, password);
//
//   if (auto* game = GameClient(Gate::Gameplay)) game->SendHome();   // ask for the client each time
//   GameEvents().OnChat.Set(*this, &QelChatHud::Accept);             // once: the events outlive the client
#pragma once
#include "engine/base/threads.h"
#include "engine/scene/step.h"
#include "kit/pending.h"
#include "kit/singleton.h"
#include "net/game_client/game_events.h"
#include "net/records/account_session.h"

class QelGameClient;
class QelLoginClient;
struct QelEnterGameContext;

// The flow into the game: one step is on at a time, and only its own answer counts. Without the answer in time, or when
// the connection is lost, the step ends and whoever began it is told, once. A connection lost in a step that awaits no
// answer brings the prompt. A flow that is given up closes its game connection, so that the server's own close is no
// second failure. An entry is EnterSelectedCharacter or BeginReconnect: it begins with Select on a new connection, else
// with GameConnect; a second one meanwhile does nothing. A nation, the characters and a new one are asked for in the
// step Player only. A hall without a connection begins with GameConnect, too.
enum class NetStep : uint8_t {
  Player,
  LoginConnect,
  Account,
  Otp,
  PasswordReset,
  ServerList,
  GameConnect,
  Version,
  GameLogin,
  Nation,
  Characters,
  NewCharacter,
  Select,
  Start,
  Load,
  Playing
};
enum class NetPeer : uint8_t { None, Login, Game };

struct NetStepRow {
  NetStep step;
  NetPeer awaited;           // whose answer
  int seconds;               // at most; 0: as long as the connection holds. The login screen gives up after 32
  std::string_view tooLate;  // what the player is told without it; "": the step's own words
};

// clang-format off
inline constexpr NetStepRow kNetSteps[] = {
    //                                                                         begun by                         then                                                the same press again
    {NetStep::Player,        NetPeer::None,   0, ""},                       //                                  what the player wants
    {NetStep::LoginConnect,  NetPeer::None,   0, ""},                       // BeginLogin, SubmitOtp            Account, Otp                                        starts over
    {NetStep::Account,       NetPeer::Login,  0, ""},                       // LoginConnect                     ServerList, or Player: code or new password wanted  starts over
    {NetStep::Otp,           NetPeer::Login,  0, ""},                       // LoginConnect                     ServerList                                          starts over
    {NetStep::PasswordReset, NetPeer::Login,  0, ""},                       // SubmitPasswordReset              Player, to sign in again                            starts over
    {NetStep::ServerList,    NetPeer::Login,  0, ""},                       // Account, Otp                     Player                                              starts over
    {NetStep::GameConnect,   NetPeer::None,   0, ""},                       // SelectServerAndEnterGame, entry  Version                                             starts over
    {NetStep::Version,       NetPeer::Game,  10, "Version check timeout"},  // GameConnect                      GameLogin                                           starts over
    {NetStep::GameLogin,     NetPeer::Game,  10, "Game login timeout"},     // Version                          Characters, or Player: nation wanted                starts over
    {NetStep::Nation,        NetPeer::Game,  10, "Nation select failed"},   // SubmitNation                     Characters                                          nothing
    {NetStep::Characters,    NetPeer::Game,  10, "Character list timeout"}, // GameLogin, Nation, NewCharacter  Player, or Select in an entry                       nothing
    {NetStep::NewCharacter,  NetPeer::Game,  10, ""},                       // CreateCharacter                  Characters                                          nothing
    {NetStep::Select,        NetPeer::Game,  10, ""},                       // entry, Characters                Player, who starts the game                         nothing
    {NetStep::Start,         NetPeer::None,   0, ""},                       // SendGameStart                    Load
    {NetStep::Load,          NetPeer::None,   0, ""},                       // Start                            Playing
    {NetStep::Playing,       NetPeer::None,   0, ""},                       // Load                             Player: the connection is lost, or they leave
};
// clang-format on

class QelNetSession : public engine::Component, public Singleton<QelNetSession> {
 public:
  template <class... A>
  using Event = engine::Event<A...>;
  using OnSelected = std::function<void(const QelSelCharResult&)>;

  // Settings.
  bool useNetwork = true;
  uint16_t clientVersion = 3001;
  uint8_t clientType = 1;
  bool sendComputerInfo = true;
  float pingIntervalSec = 1, allSaveIntervalSec = 600;

  // Signing in. A failure anywhere in this flow comes as OnLoginFailed with a text for the player.
  void BeginLogin(const std::string& account, const std::string& password);
  void SubmitOtp(const std::string& otp);
  void SubmitPasswordReset(const std::string& newPassword, const std::string& newPasswordAgain);
  void ProbePatchServer();  // tells the log whether it answers
  Event<const std::vector<QelServerInfo>&> OnServerList;
  Event<> OnLoginSuccess, OnLoginNeedOtp, OnLoginNeedPasswordReset;
  Event<const std::string&> OnLoginFailed;
  Event<const std::string&> OnStatus;
  const std::vector<QelServerInfo>& ServerList() const { return _servers; }
  std::vector<QelLoginNewsItem> LastNews;
  uint8_t LastAuthCode = 0;  // of the last login; 255: no connection
  QelAccountSession Account;

  // From a server to its characters, and into the game.
  void SelectServerAndEnterGame(const QelServerInfo& server, int listIndex);
  void SubmitNation(uint8_t nation);
  void RequestCharacters();
  void ConnectAgain();  // for what the hall is about to ask: does nothing when there is a connection
  void CreateCharacter(const QelNewCharRequest& character,
                       std::function<void(uint8_t)> onDone);  // 0: created, 255: not sent
  void EnterSelectedCharacter(const std::string& charName, uint8_t zone, OnSelected onDone);
  void SendGameStartNextFrame(uint8_t phase, const std::string& charName);
  void SendGameStart(uint8_t phase, const std::string& charName);
  Event<uint8_t> OnNeedNationSelect;
  Event<const std::vector<QelCharSelectInfo>&> OnCharactersReady;
  Event<const QelSelCharResult&> OnSelCharResult;
  Event<const QelMyInfoPacket&> OnMyInfo;       // after the player's state took it
  Event<> OnEnteredGame, OnLeftGame;            // ask again and repaint; nobody has to subscribe anew
  Event<const QelEnterGameContext&> OnReentry;  // the way back after a lost connection: the world is to be made again

  // Back out of the game, and back in after the connection was lost.
  void LeaveServer();                     // the player gives up entering: nothing is awaited, nothing told
  void MarkLeftGame();                    // the player returns to the characters
  bool SuppressNextDisconnectUi = false;  // for the connection that is open now
  bool ReconnectSupported = false;        // the server said so
  bool CanOfferReconnect() const;
  bool BeginReconnect();  // the prompt's button; false: there is nothing to restore, or it is under way
  Event<> OnGameGone;     // the server doesn't restore the lost game: the player signs in again
  bool ShouldRestoreSession(std::string_view charName) const;
  // Before anything else learns the new name: moves what is kept under the old one.
  void CharacterRenamed(const std::string& from, const std::string& to);

  // Saving on the server. The windows that have something to save add themselves in the program's wiring.
  void SaveAllData(std::string_view reason);
  bool SaveHotkeysToServer(std::string_view reason);
  static inline std::vector<bool (*)(std::string_view reason)> saveSources;
  static inline std::optional<std::vector<uint32_t>> (*exportHotkeys)() =
      nullptr;  // the hotkey bar's, when there is one

  QelGameEvents Events;
  QelGameClient* Game() const { return _game.get(); }  // also without a connection; GameClient() asks for one
  bool IsInGame() const { return _step == NetStep::Playing; }
  NetStep CurrentStep() const { return _step; }
  // On the way to the characters, when the hall asks for nothing else: the connection may have to be made again.
  bool IsSigningIn() const { return _step >= NetStep::GameConnect && _step <= NetStep::Characters; }
  uint64_t Hwid() const;  // of this device

  static std::string WithRandomLastOctet(const std::string& host);
  static std::string OtpResultText(uint8_t result);
  static std::string PasswordResetText(uint8_t result);
  static std::string GameLoginFailText(uint8_t result);

  void Created();
  void Update();
  void AppPaused(bool paused);
  void AppQuit();

 private:
  static constexpr uint8_t kNoConnection = 255, kNotSent = 255;

  // A character on its way into the game.
  struct Entry {
    std::string name;
    uint8_t zone = 0;
    OnSelected onDone;
    bool fromPrompt = false;  // which comes back on a failure: no other window then
  };
  struct Entered {
    std::string account, name;
    uint16_t server = 0;
  };

  bool Idle() const { return _game && _step == NetStep::Player; }
  void Await(NetStep step);
  void Unanswered(bool lost);
  void GiveUp(const std::string& why, bool refused = false);
  void Fail(const std::string& why);
  void Status(const std::string& message);
  // The answer to a request, as long as its step is on.
  template <class... A>
  auto In(NetStep step, void (QelNetSession::*handle)(A...)) {
    return [=, this](A... a) {
      if (_step == step) (this->*handle)(a...);
    };
  }

  void ConnectLogin(std::function<void()> then);
  engine::Step CoConnectLogin(std::function<void()> then);
  void HandleAccount(bool ok, uint8_t code, const std::string& message);
  void RequestServerListAndFinish();
  void HandleServerList(const std::vector<QelServerInfo>& servers);
  void HandleOtp(uint8_t result);
  void HandlePasswordReset(uint8_t result);

  int GamePort() const;
  void CloseGameConnection();  // without a word to the player
  void ConnectGame();
  engine::Step CoConnectGame();
  void BindGameEvents(QelGameClient& game);
  void HandleVersion(uint16_t serverVersion);
  void HandleGameLogin(uint8_t result);
  void HandleNation(uint8_t nation);
  void AskForCharacters();
  void HandleCharacters(const std::vector<QelCharSelectInfo>& characters);
  void HandleNewCharacter(uint8_t result);
  void SelectCharacter();
  void HandleSelected(const QelSelCharResult& result);
  void EndEntry(const QelSelCharResult& result);
  void CharacterEntered(const std::string& name);
  engine::Step CoGameStart(uint8_t phase, std::string charName);
  void HandleGameStartAck();
  void HandleGameLoaded();

  void HandleLogout(bool reconnect);
  void HandleDisconnected();
  void TellLoss();
  void FlushGameDisconnectUi();
  void Reconnect();
  void FinishDisconnectReconnect(const QelSelCharResult& result);

  NetStep _step = NetStep::Player;
  double _until = 0;
  std::shared_ptr<QelLoginClient> _login;  // shared: an answer may replace the client that is handling it
  std::shared_ptr<QelGameClient> _game;
  engine::StepHandle _connecting;
  engine::Worker _patchProbe;
  std::string _activeLoginHost;
  std::vector<QelServerInfo> _servers;

  std::optional<Entry> _entry;
  Pending<uint8_t> _created;
  std::string _liveCharName;  // the character selected on this connection
  Entered _lastEntered;

  std::string _restoreCharName;          // a session that the server keeps for a lost player
  bool _explicitReturnToSelect = false;  // the player left the game on this connection
  bool _disconnectPromptDue = false;
  double _lastHotkeySaveAt = -10;
};

// The current client, or none: with a connection, or once the character is in the game.
enum class Gate { Connected, Gameplay };
QelGameClient* GameClient(Gate gate);
QelGameEvents& GameEvents();

// Hands what the server says to whom it concerns. Defined by the program above all windows, called when the session is
// made.
void SetGameRoutes(QelNetSession& session);
// The prompt about a lost connection, defined by its window.
void ShowDisconnect(bool canReconnect);
void HideDisconnect();
