// The client of the game server: one request an operation, one event a kind of message.
//
//   if (auto* game = GameClient(Gate::Gameplay)) game->SendChat(QelChatType::General, "hello");
//
// The session makes a new one for every connect. Requests are fire-and-forget: answers come back as events.
#pragma once
#include "engine/base/math.h"
#include "engine/base/random.h"
#include "kit/pending.h"
#include "kit/timing.h"
#include "net/game_client/game_events.h"
#include "net/records/cr_event_data.h"
#include "net/records/in_flight.h"
#include "net/records/skill_hotkey_message.h"

enum class Opcode : uint8_t;
template <class T>
class EarlyQueue;
class QelSocket;
struct QelBuyingMerchantEntry;
struct QelCharSelectInfo;
struct QelMerchantRestoreEntry;
struct QelNationCharInfo;
struct QelNewCharRequest;
struct QelPacket;
struct QelSelCharResult;
struct QelZurBasketLine;

// An item of an upgrade, trade or mix request: where it lies in the bag.
struct QelItemPick {
  uint32_t ItemId = 0;
  int8_t BagPos = -1;
  int32_t Count = 1;
};

// Owns the socket and turns messages into events. The socket's callback for a loss only sets
// _lost; the other fields have no guard, so they belong to the thread that calls Update. A request
// builds its message through Send, and the answer arrives in an Update through the route of its
// opcode. Requests that take a callback have a Pending member of the same argument type below.
class QelGameClient {
 public:
  // The events are kept by reference and must outlive the client.
  explicit QelGameClient(QelGameEvents& events);
  // Defined in the source, where QelSocket and EarlyQueue are complete, as their unique_ptr
  // members need.
  ~QelGameClient();

  // Ends an earlier connection first and raises OnConnectionReset; the timers then stand still
  // until StartTimers runs. How it went shows in IsConnecting, IsConnected and ConnectError.
  void Connect(const std::string& host, int port);  // begins to
  bool IsConnecting() const;
  const std::string& ConnectError() const;
  void Disconnect();  // silent: nothing more is handled or raised
  bool IsConnected() const;
  bool IsOver() const;  // and all that came was handled
  // Once a frame: handles all that has come, then runs the timers. A listener may disconnect the client meanwhile, but
  // whoever destroys it waits until the update is over.
  void Update();
  // Public beside Update: it runs one message through its route at once. The packet isn't const
  // because handlers read on in its body, and a Magic message may be pushed into a queue instead.
  void Handle(QelPacket& message);

  QelGameEvents& Events;

  // What it was last told.
  bool PeriodicEnabled = false;  // the two timers run
  // Read again each time the next ping or save is scheduled, so a change counts from the one
  // after. TickPeriodic keeps them to at least 0.2 s and 30 s.
  float PingIntervalSec = 1, AllSaveIntervalSec = 600;
  int32_t PingMs = 0;
  // Of these three, Connect sets back only ServerIndex.
  uint16_t ServerIndex = 0, ServerVersion = 0, ConcurrentUsers = 0;
  uint8_t LastVozezu = 0;
  int16_t PartyLeaderTargetSid = -1;
  // Emptied by Connect, so one server's profiles don't reach the next.
  QelHotkeyProfileStore HotkeyProfiles;
  std::optional<QelCrEventData> LastCrEvent;  // the running collection race
  Countdown LastCrTime;                       // runs from when it was told
  int16_t LastTempleEventId = 0;
  uint16_t LastTempleRemain = 0, LastTempleRizad = 0, LastTempleVarevad = 0;
  double LastTempleAtTime = 0;                   // real time
  // Static, so it outlasts the client; both Connect and a loss clear it through ForgetConnection.
  static inline bool ServerGenieActive = false;  // the server hunts for the own character

  // The way into the game.
  void SendVersionCheck(uint16_t clientVersion, uint8_t clientType);
  void SendComputerInfo();
  // The answer comes in an Update, so whatever onResult captures must still be alive then. The
  // same goes for the other requests here with a callback.
  void Login(const std::string& account, const std::string& hashedPassword, uint64_t hwid, uint32_t checksum,
             std::function<void(uint8_t)> onResult, bool reconnect);
  void SelectNation(uint8_t nation, std::function<void(uint8_t)> onResult);
  void RequestAllCharInfo(std::function<void(const std::vector<QelCharSelectInfo>&)> onDone, bool chooseCharacter);
  void SendClientDataLoad(uint8_t type);
  void CreateCharacter(const QelNewCharRequest& character, std::function<void(uint8_t)> onResult);
  void SelectCharacter(const std::string& account, const std::string& charName,
                       std::function<void(const QelSelCharResult&)> onResult, bool chooseCharacter, bool reconnect);
  void SendRequestServerIndex();
  void SendGameStart(uint8_t phase, const std::string& charName, uint32_t checksum);
  void SendSecondPassword(const std::string& password);
  void ContinueAfterSecondPassword();
  void ClearAfterSecondPassword();

  // Changes of a character.
  void SendChangeHair(const std::string& userName, uint8_t face, uint8_t hairR, uint8_t hairG, uint8_t hairB,
                      uint8_t hair);
  void SendClanNameChange(const std::string& newName);
  void SendTagChange(const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a);
  void SendArrangeDialog();
  void SendArrangeChange(const std::array<int8_t, 4>& slots);
  void SendNameChangeRequest();
  void SendNameChange(const std::string& newName);
  void SendSelectNameChange(const std::string& currentName, const std::string& newName);
  void SendNationTransferDialog();
  void SendNationTransferConfirm(std::span<const QelNationCharInfo> chars);
  void SendJobChangeConfirm(std::span<const QelNationCharInfo> chars);
  void SendNationTransferCancel();
  void SendJobChangeCancel();
  void SendGenderChange(uint8_t race, uint8_t face, uint8_t hairR, uint8_t hairG, uint8_t hairB, uint8_t hair);

  // The world around.
  void SendMove(bool moving, bool continuous, engine::Vec3 pos, engine::Vec3 dir, float speed, float yawRadians,
                uint8_t moveState, float moveDelta, float attackDelta);
  // Degrees here, while SendMove takes its yaw in radians: a value can't be passed from one to the
  // other unconverted.
  void SendRotate(float yawDegrees);
  void SendStateChange(uint8_t type, uint32_t value);
  void SendReqUserIn(std::span<const int16_t> socketIds);
  void SendReqNpcIn(std::span<const int16_t> serverIds);
  void SendObjectEvent(int16_t eventIndex, int16_t npcServerId);
  void SendWarpListSelect(uint16_t eventIndex, uint32_t warpId);
  void SendZoneChange(uint8_t opcode);
  void SendChannelChange(uint32_t channelIndex);
  void SendHelmet(bool hideHelmet, bool hideMinerva);
  void SendHome();
  void SendPetAutoLoot();

  // Fighting, points.
  void SendAttack(int16_t targetId);
  // Left out, data is nine zeros; the array has no shorter form, so a caller fills in what it
  // needs and leaves the rest 0.
  void SendMagicProcess(uint8_t magicOpcode, uint32_t skillId, int16_t casterId, int16_t targetId,
                        const std::array<int32_t, 9>& data = {});
  void SendRegene(uint8_t type);
  void SendTargetHp(int16_t targetId, bool echo);
  void SendChallengePvp(std::string_view characterName);
  void SendChallengeReply(uint8_t op);
  void SendClassChangeReq();
  void SendAllPointChange();
  void SendAllSkillPtChange();
  void SendAllRebirthPointChange();
  void SendPointChange(uint8_t type, int16_t delta);
  void SendPointChangeBulk(int16_t str, int16_t sta, int16_t dex, int16_t intel, int16_t cha);
  void SendSkillPtChange(uint8_t category);
  void SendDataSave();

  // Items, shops, storage.
  void SendItemMove(uint8_t dir, uint32_t itemId, uint8_t srcPos, uint8_t destPos);
  void SendItemArrange();
  void SendItemRemove(uint8_t district, uint8_t index, uint32_t itemId);
  void SendBundleOpen(uint32_t bundleId);
  void SendItemGet(uint32_t bundleId, uint32_t itemId, uint16_t slotId);
  // The count is an int16_t, so one call buys 32767 at most.
  void SendItemTradeBuy(int16_t npcServerId, uint32_t itemId, uint8_t invPos, int16_t count);
  // invPos is signed here and unsigned in SendItemTradeBuy; only 0 to 127 means the same in both.
  void SendItemTradeSell(int16_t npcServerId, uint32_t itemId, int8_t invPos, int16_t count);
  void SendItemTradeSellMany(int16_t npcServerId, std::span<const QelItemPick> lines);
  void SendItemRepair(uint8_t pos, uint8_t slot, int16_t npcServerId, uint32_t itemId);
  void SendWarehouseOpen(int16_t npcSid);
  void SendWarehouseInput(int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t startPos, uint8_t destPos,
                          uint32_t count);
  void SendWarehouseOutput(int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t startPos, uint8_t destPos,
                           uint32_t count);
  void SendWarehouseMove(uint8_t op, int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t srcPos,
                         uint8_t destPos);
  void SendVipOpen(int16_t npcServerId, const std::string& password);
  void SendVipPassword(uint8_t opcode, const std::string& password);
  void SendVipUseVault(int16_t npcServerId, uint32_t keyItemId, uint8_t bagPos);
  // A count above 65535 is cut by the conversion: 65536 arrives as 0. SendWarehouseInput and
  // SendWarehouseOutput take 32 bits.
  void SendVipMove(uint8_t opcode, int16_t npcServerId, uint32_t itemId, uint8_t page, uint8_t srcPos, uint8_t destPos,
                   uint16_t count);
  void SendVipCancelPassword();
  void SendItemUpgrade(uint8_t subOpcode, uint8_t upgradeType, int16_t npcSid, std::span<const QelItemPick> slots);
  void SendPieceChange(int16_t npcSid, uint32_t itemId, uint8_t bagSlot, uint8_t destType, uint16_t exchangeCount,
                       std::span<const uint32_t> selected);
  void SendRadozozExchange(int16_t npcSid, uint32_t itemId, int bagPos);  // the whole stack
  void SendPieceChangeItemList(uint32_t itemId);
  void SendItemMix(int16_t npcSid, uint32_t shadowItemId, uint8_t shadowSlot, std::span<const QelItemPick> materials);
  void SendItemCrash(uint32_t itemId, uint8_t bagPos, int16_t npcSid);

  // Chat, friends, letters, trade.
  void SendChat(uint8_t chatType, std::string_view message);
  void SendChatTarget(std::string_view characterName);
  void SendRecommendUser(std::string_view characterName);
  void SendFriendRequest();
  void SendFriendReport(std::span<const std::string> names);
  void SendFriendRemove(std::string_view name);
  void SendFriendAdd(std::string_view name);
  void SendFriendAddAnswer(bool accept);
  void SendLetterNotification();
  void SendLetterList(bool account);
  void SendLetterHistory(bool account);
  void SendLetterGetItem(uint32_t letterId);
  void SendLetterRead(uint32_t letterId);
  void SendLetterSend(const std::string& to, const std::string& subject, const std::string& message);
  void SendLetterDelete(std::span<const uint32_t> ids);
  void SendExchangeReq(int16_t targetSid);
  void SendExchangeAgree(bool accept);
  void SendExchangeAdd(uint8_t bagPos, uint32_t itemId, uint32_t count);
  void SendExchangeDecide();
  void SendExchangeCancel();

  // Party.
  void SendPartyInvite(const std::string& name, bool create);
  void SendPartyPermit(bool accept);
  void SendPartyRemove(int16_t socketId);
  void SendPartyDelete();
  void SendPartyPromote(int16_t socketId);
  void SendPartyBbsRegister(const std::string& note);
  void SendPartyBbsDelete();
  void SendPartyBbsList(uint16_t page, uint8_t typeFilter, uint8_t locationFilter, uint8_t levelFilter);

  // Clan.
  void SendTovriksCreate(const std::string& clanName);
  void SendTovriksJoin(int16_t targetSid);
  void SendTovriksWithdraw();
  void SendTovriksRemove(const std::string& name);
  void SendTovriksAppointViceChief(const std::string& name);
  void SendTovriksMemberReq();
  // The inviter and the clan id are those that came with OnTovriksInviteReq; both are uint16_t, so
  // mind their order.
  void SendTovriksJoinResponse(uint8_t accept, uint16_t inviterSid, uint16_t clanId);
  void SendTovriksMarkVersion(uint8_t type);
  void SendTovriksAllianceAnswer(uint8_t join);
  void SendTovriksAllianceInsert(int16_t targetSid);
  void SendTovriksAllianceLeave();
  void SendTovriksAlliancePunish(uint16_t clanId);
  void SendTovriksAllianceList();
  // Sends each time it is called. QelClanMarkCache comes through here only when its ShouldAsk
  // finds the mark neither known, awaited nor asked for before.
  void SendTovriksMarkReq(uint16_t clanId);
  void SendTovriksPersonalMarkReq(uint32_t playerId);
  void SendTovriksPointsReq();
  void SendTovriksPointMethod(uint8_t method);
  void SendTovriksDonate(int32_t amount);
  void SendTovriksHandoverList();
  void SendTovriksHandover(const std::string& name);
  void SendTovriksPointsList();
  void SendTovriksNotice(const std::string& notice);
  // The answer to a successful read fills MyMemo in the clan state; one to a write only has its
  // result reported.
  void SendTovriksMemo(bool write, const std::string& memo);
  void SendTovriksWarBoard();
  void SendTovriksBankOpen();
  void SendTovriksTop10();

  // Market stalls.
  void SendMerchantOpen();
  void SendMerchantClose();
  void SendMerchantItemAdd(uint32_t itemId, uint16_t count, uint32_t gold, int8_t bagPos, int8_t merchPos,
                           uint8_t mode = 0, bool isTc = false);
  void SendMerchantItemCancel(int8_t merchSlot);
  void SendMerchantItemList(int16_t merchantSid);
  void SendMerchantItemBuy(uint32_t itemId, uint16_t count, int8_t merchSlot, int8_t bagDest);
  void SendMerchantInsert(std::string_view advertMessage, bool slave);
  void SendMerchantTradeCancel();
  void SendBuyingMerchantOpen();
  void SendBuyingMerchantInsert(std::span<const QelBuyingMerchantEntry> entries, bool slave);
  void SendBuyingMerchantItemList(int16_t merchantSid);
  void SendBuyingMerchantSell(int8_t invIdx, int8_t merchantIdx, int32_t count);
  void SendBuyingMerchantClose();
  void SendMerchantSearchOpen(uint32_t skillId, bool reload);
  void SendMerchantSearchMove(int16_t targetSid);
  void SendSlaveFlag(bool slave);
  void SendSlaveClose();
  void SendMerchantRestore(int8_t state, std::span<const QelMerchantRestoreEntry> entries);

  // Cash shop, capes, rewards.
  void SendZurCatalogRequest();
  void SendZurPurchase(uint32_t zurId, int32_t count);
  void SendZurGift(uint32_t zurId, const std::string& targetName, int32_t count);
  void SendZurRefundList();
  void SendZurRefundReturn(uint64_t serial);
  void SendStoreBalanceRequest();
  void SendBalanceExchange(int32_t id, int32_t zarnBalance, int32_t gameCash);
  void SendStoreWheel(uint8_t action);
  void SendPromotionCheck(const std::string& key);
  void SendZurBasket(const std::string& promoKey, std::span<const QelZurBasketLine> lines);
  void SendPpCard(uint32_t firstFour, const std::string& restSixteen);
  void SendStoreItemExchangeList(int bagIndex, uint32_t itemId, bool rawBagIndex);
  void SendStoreItemExchange(int bagIndex, uint32_t itemId, uint8_t maxSelected,
                             std::span<const uint32_t> selectedItemIds, bool rawBagIndex);
  void SendPersonalCape(int16_t capeId, uint32_t rgba);
  void SendDailyRewardOpen();
  void SendDailyRewardClaim(uint8_t day);

  // Events, ranks.
  void SendTempleJoin();
  void SendTempleDisband();
  void SendMonsterStone(uint32_t itemId);
  void SendRank(int8_t rankType);
  void SendRankBulletin(uint8_t nation);
  void SendRankClan(uint8_t nation);
  void SendRankClanRace(uint8_t sub);
  void SendRankUser(uint8_t sub, uint8_t nation, uint8_t classType);

  // Auto-hunt.
  void SendGenieUseSpirit(uint32_t itemId);
  void SendGenieLoadOptions();
  void SendGenieSave(const QelGenieWire& options);
  // The same for options in the form of the options window, and back: what the server was last sent or told.
  void SendGenieSaveOptions(std::span<const uint8_t> raw, const std::function<uint32_t(int slot)>& slots = nullptr);
  void ApplyLoadedGenieTail(const std::function<void(int slot, uint32_t id)>& write,
                            const std::function<uint32_t(int slot)>& read) const;
  // The client keeps ownership: a caller tests for null and doesn't hold on to the pointer, as it
  // dies with the client at the latest.
  const QelGenieWire* GenieBaseline() const { return _genieBaseline.get(); }  // last loaded or saved; none before
  void SendGenieStart();
  void SendGenieStop();

  // Talk, quests, hotkeys.
  void SendNpcEvent(int16_t npcServerId, int32_t questId = -1, int8_t unknown = 0);
  void SendClientEvent(int16_t npcServerId);
  void SendSelectMsg(uint8_t menuIndex, const std::string& luaFilename, int8_t selectedReward);
  void SendQuest(uint8_t opcode, uint32_t questHelperId);
  void SendQuestAutoDaily();
  void SendQuestAutoSelect(uint16_t questNum);
  void SendAchieveLoad();
  void SendMadClassSelect(uint32_t charDataId);
  void SendSkillHotkeyLoad();
  void SendSkillHotkeySoul();
  void SendSkillHotkeySave(const QelHotkeyProfileStore* store = nullptr);  // none: HotkeyProfiles

 private:
  // Each family of messages has a source of its own: its routes, what they do, and its requests. They share
  // message_family.h, which defines what is only declared here.
  struct Route;
  using Routes = std::span<const Route>;
  // The table is built on the first call and then shared by all clients, so routes can't depend on
  // an instance; the client comes in as a handler's argument.
  static const Route& RouteOf(uint8_t opcode);

  // Each returns a span, so the routes it points at must have static storage, as the kRoutes array
  // in CoreRoutes has. A family added here must also be named in RouteOf, or its messages count as
  // unhandled.
  static Routes CoreRoutes();
  static Routes LoginRoutes();
  static Routes WorldRoutes();
  static Routes CombatRoutes();
  static Routes ItemRoutes();
  static Routes SocialRoutes();
  static Routes PartyRoutes();
  static Routes ClanRoutes();
  static Routes MerchantRoutes();
  static Routes StoreRoutes();
  static Routes DialogueRoutes();
  static Routes NoticeRoutes();
  static Routes WorldEventRoutes();
  static Routes RankRoutes();
  static Routes GenieRoutes();
  // Being nested gives their static handlers access to private members such as LogUnhandled and
  // RaiseParsed.
  struct EnterGame;
  struct World;
  struct Combat;
  struct Items;
  struct Social;
  struct Party;
  struct Clan;
  struct Merchant;
  struct Store;
  struct Dialogue;
  struct Notices;
  struct WorldEvents;
  struct Rank;
  struct Genie;

  // The event is a template argument, not a captured value, so each use is a plain function that
  // fits a route's handle.
  template <auto event>
  static void Raise(QelGameClient& game, QelByteBuffer& body);
  // The event's own argument picks the overload: one for a record gets the body parsed, one for a
  // QelByteBuffer& gets the body itself and leaves the reading to the listener.
  template <class Record>
  static void RaiseParsed(const engine::Event<const Record&>& event, QelByteBuffer& body);
  static void RaiseParsed(const engine::Event<QelByteBuffer&>& event, QelByteBuffer& body) { event(body); }
  // Callers give the opcode, then the sub code if there is one, then the fields, as in
  // Send(Opcode::Tovriks, QelTovriksOpcode::Join, targetSid). A source that sends must include
  // message_family.h for the template's body.
  template <class... T>
  void Send(Opcode op, T&&... fields);
  template <class Sub, class... T>
  void SendHunting(Opcode op, Sub sub, T&&... fields);
  template <class... T>
  void SendSecret(Opcode op, T&&... fields);
  static bool GenieLive();

  // Clears first and raises OnDisconnected last, so a listener that connects again from there
  // isn't undone by the clearing.
  void HandleLoss();
  void HandleSilence();
  void ForgetConnection();
  void HandleCompressed(QelByteBuffer& body);
  void HandlePong();
  void LogUnhandled(uint8_t opcode, const QelByteBuffer& body);
  void StartTimers();
  void TickPeriodic();
  void FlushKillLine();
  bool ClaimUpgradeLine(int32_t textId, const std::string& name);
  void CloseStall(uint8_t sub);

  // Update takes and clears it in one exchange, so a loss set in between isn't wiped unseen, and
  // two before one Update are handled as one.
  std::atomic<bool> _lost = false;  // set on the receive thread
  std::unique_ptr<QelSocket> _socket;
  int _inflating = 0;  // compressed messages within each other
  // An opcode's first unhandled message is dumped in bytes, later ones are logged only by length.
  // Connect doesn't empty the set, so that holds for the client's life.
  std::set<uint8_t> _unhandledDumped;
  double _nextPingAt = 0, _nextAllSaveAt = 0;
  // When the ping being timed went out; empty when none is. After 5 s without an answer a new ping
  // takes its place, and the older one lives on in _pingsOut.
  std::optional<double> _pingSentAt;
  // Oldest first: new ones go in at the back and a pong takes the front. With 10 and 15 in it, the
  // first pong is counted for 10. Those over 20 s old go when the next ping is sent.
  std::deque<double> _pingsOut;  // when those were sent that may still be answered
  // Set by the first pong to a timed ping and cleared by Connect. Until then TickPeriodic begins
  // no wait, so a server that never answers pings isn't dropped for it.
  bool _answersPings = false;    // not every server does
  // What the server has to say, or the connection counts as lost: anything while a ping is out, if it answers those,
  // and while pings rest, the word that begins the game or the new zone.
  static constexpr double kMostSilentSec = 20;
  // TickPeriodic begins the wait if none runs, and Update forgets it after each message while the
  // timers run. So with a ping out at 100 s and nothing coming, HandleSilence follows at about 120
  // s.
  InFlight<> _word{kMostSilentSec, [this] { HandleSilence(); }};

  Pending<uint8_t> _loginPending, _nationPending, _newCharPending;
  Pending<const std::vector<QelCharSelectInfo>&> _allCharPending;
  Pending<const QelSelCharResult&> _selCharPending;
  Pending<> _afterSecondPassword;  // a request to repeat once the password is accepted
  std::string _gameStartName;
  uint32_t _gameStartChecksum = 0;
  engine::Random _attackRng;
  struct StallPurchase {
    uint32_t itemId = 0;
    int32_t count = 0;
  };
  InFlight<StallPurchase> _purchases{3, ""};  // the windows tell the player
  // The lambda reads the sub code out of _closingStall itself, so the entry must still be in there
  // when the 10 s are over.
  InFlight<uint8_t> _closingStall{10, [this] { CloseStall(*_closingStall.Peek()); }};
  std::vector<QelMerchantOfficialEntry> _merchantSearch;  // the pages that have come
  std::unique_ptr<QelGenieWire> _genieBaseline;
  // Holds Magic messages for as long as the own SocketId isn't valid; Handle pushes them before it
  // looks for a route.
  std::unique_ptr<EarlyQueue<QelPacket>> _beforeMyInfo;
  // Not empty means that a line is begun: Handle flushes it before a message other than a notice,
  // and Update once the queue is empty, so it doesn't wait for the next frame.
  std::vector<std::string> _killParts;  // a line about a kill that comes in pieces
  int32_t _upgradeEchoId = 0;           // the last upgrade that was announced
  std::string _upgradeEchoName;
  double _upgradeEchoUntil = 0;
};
