// The session in the sample world, against the stand-in servers.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/step.h"
#include "model/autohunt/genie_options.h"
#include "model/chat/channel_state.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "model/units/zone_ability_state.h"
#include "net/game_client/game_client.h"
#include "net/login/password_hash.h"
#include "net/records/item_change_records.h"
#include "net/records/loot_records.h"
#include "net/records/magic_packet.h"
#include "net/records/my_info_packet.h"
#include "net/records/npc_info_packet.h"
#include "net/records/target_hp_packet.h"
#include "net/records/user_info_packet.h"
#include "net/records/worn_cape.h"
#include "net/records/zone_records.h"
#include "net/session/net_session.h"
#include "net/wire/opcodes.h"
#include "net/wire/socket.h"
#include "net/wire/sub_opcodes.h"
#include "support/frame.h"
#include "support/game_tables.h"
#include "support/standin.h"

using namespace std::chrono_literals;

namespace {

// Item ids that the loot and item rows name. Bag changes of kDagger are never noted, so a row that
// brings daggers can't expect them in its text.
constexpr uint32_t kCoins = 900000000, kPotion = 140020000, kGem = 140080000, kSword = 110010007, kDagger = 110050000,
                   kOwlet = 135010000, kLootPermit = 700012000;
constexpr uint32_t kCleave = 105001, kWarShout = 105002;

// Sleeps at least 500 µs between up to 60000 polls, so it gives up after 30 seconds or more. FAIL
// throws and ends the test case. done runs on each poll and may do work itself: PlayUntil plays a
// frame there and Ask empties the line.
void WaitFor(const std::function<bool()>& done) {
  for (int i = 0; i < 60000; ++i) {
    if (done()) return;
    std::this_thread::sleep_for(500us);
  }
  FAIL("the server doesn't answer");
}

// Another player, who sends whatever it is given.
struct Stranger {
  // Goes straight to the game server and sends login, selection and start without waiting for
  // their replies. The wait at the end of Ask covers all three, as the server handles requests in
  // order.
  void Enter(const Standin& standin) {
    line.Connect("127.0.0.1", standin.ports.game);
    WaitFor([this] { return line.IsConnected(); });
    line.Send(QelPacket(Opcode::GameServerLogin, "eli", QelPasswordHash::Hash("sample")));
    line.Send(QelPacket(Opcode::CharacterSelect, true, "eli", "Tavin", false));
    Ask(QelPacket(Opcode::GameStart, uint8_t{2}));
  }
  // Returns when the server is done with it.
  void Ask(const QelPacket& request) {
    // The index request serves as a marker behind the real one: once its answer is back, the
    // server has dealt with both.
    line.Send(request);
    line.Send(QelPacket(Opcode::ServerIndex));
    bool answered = false;
    // The inner loop drains the whole queue even after the marker is found, so leftovers can't
    // pile up for the next call. Other messages are thrown away; what the stranger causes is seen
    // only through Brann's session.
    WaitFor([&] {
      while (const auto message = line.TryDequeue()) answered |= Opcode{message->Opcode} == Opcode::ServerIndex;
      return answered;
    });
  }
  QelSocket line;
};

// Plays Brann, answers the server as the world would, and notes in a few words what it hears.
struct Visitor {
  Visitor() {
    Files::SetFolders({folder.Path()});
    SetBuiltIn(PackFile::Open(standin.Tables()));
    // HearLog picks the opcodes out of the traced packet lines, and the closing check of the first
    // case needs them.
    Config().packetTrace = true;
    HearOwnCharacter();
    HearUnits();
    HearTravel();
    HearFights();
    HearItems();
    session.OnLoginSuccess.Set(session, [this] { session.SelectServerAndEnterGame(session.ServerList().at(0), 0); });
    session.OnCharactersReady.Set(session, [this] {
      // 21 is the zone that the "where" rows report back.
      session.EnterSelectedCharacter("Brann", 21,
                                     [this](const QelSelCharResult&) { session.SendGameStart(1, "Brann"); });
    });
  }
  // The session, the player state and several statics live outside the fixture, so what a case
  // left in them must be undone for the next one. Loading stops first, then the session goes; the
  // lines after that touch only statics and the player state, never the session or its events.
  ~Visitor() {
    Steps::StopEverything();  // a reconnect has begun to load the world
    Destroy(session.node());
    Lifecycle::FreeDestroyed();
    // A case can end early between the rows that switch hunting on and off, because a failed wait
    // throws. The flags are therefore cleared here too.
    QelSocket::TraceEnabled = QelGameClient::ServerGenieActive = QelGenieOptions::Running = false;
    Prefs::Close();
    QelChannelState::Count = 1;
    QelZoneAbilityState::Current = {};
    me.ApplyMyInfo({.SocketId = QelSocketId::None});
    me.IsDead = false;
  }

  // Dereferences the session's client afresh on each call, so it may be used only while the
  // session has one.
  QelGameClient& Game() { return *session.Game(); }
  // Plays one frame before each look at done, so the session gets its turn on this thread while
  // the test waits. At least one frame is played even if done already holds.
  void PlayUntil(const std::function<bool()>& done) {
    WaitFor([&] {
      Frame();
      return done();
    });
  }
  void Enter() {
    session.BeginLogin("ada", "sample");
    PlayUntil([this] { return session.IsInGame(); });
  }
  // The server answers in order, so an answer to a last request means that all is there. A zone change takes the most
  // turns.
  std::string Heard() {
    // One marker isn't enough, because handlers send requests of their own while the frames play.
    // A teleport sends step 1, the loaded message sends step 2, and a finished region list asks
    // for its units; the answer to each can come after the marker of that turn. With too few
    // turns, late notes would spill into the next row.
    for (int turn = 0; turn < 4; ++turn) {
      // Zero stands for "not answered yet", so it must be set before the request goes out.
      Game().ServerIndex = 0;
      Game().SendRequestServerIndex();
      PlayUntil([this] { return Game().ServerIndex != 0; });
    }
    // Takes the notes and leaves the list empty, so each call returns only what came since the
    // last one, and "" if nothing did.
    return fmt::format("{}", fmt::join(std::exchange(heard, {}), "; "));
  }

  template <class... A>
  void Note(fmt::format_string<A...> words, A&&... values) {
    heard.push_back(fmt::format(words, std::forward<A>(values)...));
  }
  // Players go by their names, NPCs by their kind.
  std::string Who(int16_t id) { return id == me.SocketId ? "me" : names[id]; }
  // Throws for a name that hasn't been met, whereas Who gives an empty name for an unknown id.
  int16_t Id(const std::string& name) { return ids.at(name); }  // of the last that came
  std::string Meet(int16_t id, const std::string& name, bool foe, float x, float z) {
    // Many NPCs share a kind, so ids keeps the newest holder of a name while names keeps every id.
    // After "spawn 1101 1", Id("1101") is the spawned one, and the older ones still read as 1101.
    ids[names[id] = name] = id;
    return fmt::format("{}{} {},{}", name, foe ? "!" : "", x, z);
  }
  std::string Meet(const QelNpcInfoPacket& npc) {
    return Meet(npc.ServerId, std::to_string(npc.ProtoId), npc.IsTarget, npc.X, npc.Z);
  }
  std::string Meet(const QelUserInfoPacket& other) {
    // An empty right hand has item 0 and adds nothing to the text; otherwise the note ends as in
    // "Tavin 352,400 with 110040000".
    const uint32_t weapon = other.ToEquippedSlots()[QelInventoryLayout::HandRight].ItemId;
    return Meet(other.SocketId, other.Name, other.IsTarget, other.X, other.Z) +
           (weapon ? fmt::format(" with {}", weapon) : "");
  }

  void HearOwnCharacter() {
    on.OnMyInfo.Set(session, [this](const QelMyInfoPacket& info) {
      // The player state must be filled before other notes are made, since Who compares ids with
      // me.SocketId to write "me".
      me.ApplyMyInfo(info);
      Note("I am {}", me.Name);
    });
    on.OnHpChange.Set(session, [this](const QelHpMpChangePacket& hp) { Note("hp {}/{}", hp.Current, hp.Max); });
    on.OnMpChange.Set(session, [this](const QelHpMpChangePacket& mp) { Note("mp {}/{}", mp.Current, mp.Max); });
    on.OnExpChange.Set(session, [this](const QelExpChangePacket& exp) { Note("exp {}", exp.Exp); });
    on.OnLoyaltyChange.Set(session,
                           [this](const QelLoyaltyChangePacket& points) { Note("loyalty {}", points.Loyalty); });
    on.OnLevelChange.Set(session, [this](const QelLevelChangePacket& c) {
      Note("{} level {} points {}+{}", Who(c.SocketId), c.Level, c.BonusPoints, c.FreeSkillPoints);
    });
    // A single change reports its new value in NewStat and a bulk change in AllStats, so the note
    // shows both: "stat 1: 193 0" for the first kind and "stat 1: 0 128" for the second.
    on.OnPointChange.Set(
        session, [this](const QelPointChangePacket& c) { Note("stat {}: {} {}", c.Result, c.NewStat, c.AllStats[1]); });
    on.OnSkillPtChange.Set(session, [this](const QelSkillPtChangePacket& c) { Note("skill point {}", c.Result); });
    on.OnGoldChange.Set(session, [this](uint32_t gold) { Note("gold {}", gold); });
    on.OnLogout.Set(session, [this](bool back) { Note("logout {}", back); });
  }
  // NPCs and players arrive by the same exchange and differ only in the record. The server lists
  // the ids in a region, the client asks for them, and the batch brings one record for each. Later
  // comings and goings are told one by one through inOut.
  template <class Record>
  void HearUnitsOf(Event<QelByteBuffer&>& region, Event<QelByteBuffer&>& batch, Event<QelByteBuffer&>& inOut,
                   void (QelGameClient::*ask)(std::span<const int16_t>)) {
    // Shared by the region and batch handlers, which outlive this call. Each call makes its own
    // list, so NPC ids and player ids don't mix.
    const auto listed = std::make_shared<std::vector<int16_t>>();
    region.Set(session, [=, this](QelByteBuffer& body) {
      const auto sub = body.Get<uint8_t>();
      // Sub 0 starts a new list, sub 1 reads ids into it and sub 2 ends it, which is when the
      // units are asked for.
      if (sub == 0) listed->clear();
      if (sub == 1) QelRecordIo(body, QelRecordIo::kRead).List<uint32_t>(*listed);
      if (sub == 2) (Game().*ask)(*listed);
    });
    batch.Set(session, [=, this](QelByteBuffer& body) {
      // The count comes first and sizes the vector, then the loop reads that many records in
      // order. Matching the listed ids and ending with no bytes left shows that the record is read
      // at its exact length.
      std::vector<std::string> met(body.Get<uint32_t>());
      for (std::string& unit : met) unit = Meet(body.Get<Record>());
      CHECK(met.size() == listed->size());
      CHECK(body.Remaining() == 0);
      // Only the first and last are noted, to keep the rows short. A lone unit appears twice, as
      // in "Marn 10,10 to Marn 10,10", and a batch must hold at least one.
      Note("{} to {}", met.at(0), met.back());
    });
    inOut.Set(session, [this](QelByteBuffer& body) {
      // Sub 2 carries only an id, and its name is still known because names are never erased. Any
      // other sub carries a full record.
      body.Get<uint8_t>() == 2 ? Note("out {}", Who(body.Get<int16_t>())) : Note("in {}", Meet(body.Get<Record>()));
    });
  }
  void HearUnits() {
    HearUnitsOf<QelNpcInfoPacket>(on.OnNpcRegion, on.OnNpcReqIn, on.OnNpcInOut, &QelGameClient::SendReqNpcIn);
    HearUnitsOf<QelUserInfoPacket>(on.OnRegionChange, on.OnReqUserIn, on.OnUserInOut, &QelGameClient::SendReqUserIn);
    on.OnNpcMove.Set(
        session, [this](const QelNpcMovePacket& m) { Note("{} to {},{} at {}", Who(m.ServerId), m.X, m.Z, m.Speed); });
    on.OnUserMove.Set(session, [this](int16_t id, float x, float, float z, float speed, std::optional<bool>) {
      Note("{} to {},{} at {}", Who(id), x, z, speed);
    });
    on.OnUserRotate.Set(session, [this](int16_t id, float degrees) { Note("{} faces {:.0f}", Who(id), degrees); });
    on.OnUserStateChange.Set(
        session, [this](int16_t id, uint8_t type, uint32_t value) { Note("{} state {}={}", Who(id), type, value); });
  }
  void HearTravel() {
    on.OnServerTime.Set(
        session, [this](uint16_t, uint8_t, uint8_t, uint8_t hour, uint8_t, uint8_t) { Note("{} o'clock", hour); });
    on.OnWeather.Set(session, [this](uint8_t kind, uint16_t amount) { Note("weather {} {}", kind, amount); });
    on.OnWarp.Set(session, [this](float x, float z) { Note("warp {},{}", x, z); });
    on.OnObjectEvent.Set(session, [this](uint8_t, uint8_t result, int16_t) { Note("gate {}", result); });
    on.OnWarpList.Set(session, [this](const std::vector<QelWarpInfo>& places) {
      for (const QelWarpInfo& place : places) Note("{}", place.Name);
    });
    on.OnWarpListResult.Set(session, [this](uint8_t result, uint8_t level) { Note("travel {} {}", result, level); });
    // Stands in for the world during a zone change: step 1 goes out at once, as there is nothing
    // to load here, and step 2 when the loaded message comes. The zone rows expect the clock,
    // weather and units after that.
    on.OnZoneChangeTeleport.Set(session, [this](const QelZoneChangeTeleportPacket& to) {
      Note("zone {} {},{}", to.ZoneId, to.X, to.Z);
      Game().SendZoneChange(1);
    });
    on.OnZoneChangeLoaded.Set(session, [this] { Game().SendZoneChange(2); });
    on.OnChannelInfo.Set(session,
                         [this](uint8_t count, uint32_t channel) { Note("channel {} of {}", channel, count); });
  }
  void HearFights() {
    // The result is the index into the words: 0 misses, 1 hits, 2 kills. Any other value throws.
    on.OnAttack.Set(session, [this](const QelAttackPacket& a) {
      Note("{} {} {}", Who(a.AttackerId), std::array{"misses", "hits", "kills"}.at(static_cast<size_t>(a.Result)),
           Who(a.TargetId));
    });
    // Hp is what remains after the blow. From 240, a hit of 148 leaves 92, and the next is
    // reported as 92, not 148, because no more was left to take.
    on.OnTargetHp.Set(session, [this](const QelTargetHpPacket& t) {
      Note("{} {}/{} by {}", Who(t.TargetId), t.Hp, t.HpMax, t.Damage());
    });
    on.OnDead.Set(session, [this](int16_t id) { Note("{} dead", Who(id)); });
    // Casts and failures share one wording and are told apart by the step. With 7 mp, one short of
    // the 8 that kCleave took before (1990 to 1982), the row expects step 4 with -103 instead of
    // step 3.
    const auto magic = [this](const QelMagicPacket& m) {
      Note("{} skill {} step {}: {}", Who(m.CasterId), m.SkillId, m.Sub, m.Data[3]);
    };
    on.OnMagic.Set(session, magic);
    on.OnMagicFail.Set(session, magic);
    on.OnBuffCancelled.Set(session, [this](uint32_t skill) { Note("skill {} ends", skill); });
    on.OnEffect.Set(session, [this](int16_t id, uint32_t skill) { Note("{} shows {}", Who(id), skill); });
    on.OnRegene.Set(session, [this](const QelRegenePacket& at) { Note("alive {},{}", at.X, at.Z); });
  }
  void HearItems() {
    // Keeps the id of the newest chest for the rows that open it or take from it; it is 0 until
    // something has dropped.
    on.OnItemDrop.Set(session, [this](const QelItemDropPacket& drop) {
      chest = drop.BundleId;
      Note("chest at {}", Who(drop.NpcServerId));
    });
    on.OnBundleOpen.Set(session, [this](const QelBundleOpenPacket& open) {
      if (!open.Ok) Note("no chest");
      for (const QelBundleItem& item : open.Items)
        if (!item.IsEmpty()) Note("{}: {} x{}", item.SlotId, item.ItemId, item.CountInt);
    });
    // In the rows, result 2 is coins, which go to no bag slot (-1), 1 is an item put in the bag, 0
    // means it was no longer there and 7 that the bag was full.
    on.OnItemGet.Set(session, [this](const QelItemGetPacket& g) {
      Note("took {}: bag {} x{} gold {}", g.Result, g.BagPos, g.Count(), g.Gold());
    });
    on.OnItemCountChange.Set(session, [this](const QelItemCountChangeEntry& e) {
      if (e.ItemId != kDagger) Note("bag {}: {} x{}", e.Index, e.ItemId, e.Item.Count);
    });
    on.OnItemMoveResult.Set(session, [this](uint8_t result) { Note("moved {}", result); });
    on.OnItemMoveStats.Set(session, [this](const QelItemMoveResult& stats) { Note("attack {}", stats.Attack()); });
    on.OnItemDestroyResult.Set(session, [this](uint8_t result) { Note("destroyed {}", result); });
    on.OnDurabilityChange.Set(session, [this](uint8_t slot, int32_t left) { Note("worn {}: {}", slot, left); });
    on.OnUserLook.Set(session, [this](int16_t id, uint8_t slot, uint32_t item, uint16_t) {
      Note("{} wears {}: {}", Who(id), slot, item);
    });
    on.OnUserCape.Set(session,
                      [this](const QelWornCape& cape) { Note("{} cape {}", Who(cape.SocketId), cape.CapeId); });
    // The permit among the familiar's items triggers the request for collecting. Its answer is the
    // "familiar collects true" noted when the owlet is put on.
    on.OnPetItem.Set(session, [this](const QelItemData& item) {
      if (item.ItemId == kLootPermit) Game().SendPetAutoLoot();
    });
    on.OnPetAutoLoot.Set(session, [this](bool on) { Note("familiar collects {}", on); });
    on.OnWeightChange.Set(session, [this](int16_t weight) { Note("weight {}", weight); });
  }
  // On any thread.
  void HearLog(LogLevel level, std::string_view line) {
    // Log lines can come from other threads while the test reads, so both the warnings and the
    // opcodes are touched only under this lock.
    const std::lock_guard lock(logLock);
    // Must come before the line below, or each missing sound would count as a warning and fail the
    // closing check.
    if (line.starts_with("[Sound] missing")) return;  // this rig has no sounds
    if (level != LogLevel::Info) warnings.append(line) += '\n';
    // The opcode's two digits follow the first 7 characters, the length of "SEND : ", in both
    // kinds of line. The set keeps each opcode once.
    if (line.starts_with("SEND : ") || line.starts_with("RECV")) opcodes.emplace(line.substr(7, 2));
  }

  std::mutex logLock;  // for the next two
  std::string warnings;
  std::set<std::string> opcodes;
  // Declared after the lock and the two containers it writes to, so it is built after them and
  // destroyed before them. It stands before the servers so that it hears them from their start to
  // their end.
  LogListener log{[this](LogLevel level, std::string_view line) { HearLog(level, line); }};

  TempFolder folder;
  Standin standin;
  GameTables tables{{}, {QelItemDatabase::Invalidate, QelSkillDatabase::Invalidate}};
  Stranger stranger;
  // Not owned by the fixture, only referred to, so the destructor has to destroy it by hand.
  QelNetSession& session = QelNetSession::Ensure();
  QelGameEvents& on = session.Events;
  QelPlayerState& me = QelPlayerState::Current();
  std::vector<std::string> heard;
  std::map<int16_t, std::string> names;
  std::map<std::string, int16_t> ids;
  uint32_t chest = 0;
};

// The eight floats are the position, the direction (0,0,1), the speed and a last 0, so Walk(355,
// 401) is heard as "Tavin to 355,401 at 4".
QelPacket Walk(float x, float z) {
  return QelPacket(Opcode::Move, uint8_t{1}, std::array<float, 8>{x, 0, z, 0, 0, 1, 4, 0});
}

}  // namespace

// The rows run in order in one world and build on each other. The sword wears by one with each
// blow that lands, 6749, 6748, 6747, 6746, and not with a miss, so adding or moving a fight
// changes the numbers in later rows. Gold, bag slots and points carry over the same way.
TEST_CASE_FIXTURE(Visitor, "a walk through the sample world") {
  using Action = std::function<void()>;
  const auto say = [&](const std::string& command) -> Action {
    return [=, this] {
      if (const std::string answer = standin.Tell(command); answer != "ok") Note("{}", answer);
    };
  };
  const auto other = [&](const QelPacket& request) -> Action { return [=, this] { stranger.Ask(request); }; };
  // Both flags change together. While they are on, the rows expect moves, attacks and casts to
  // have the same effects as without them.
  const auto hunt = [](bool on) -> Action {
    return [=] { QelGameClient::ServerGenieActive = QelGenieOptions::Running = on; };
  };
  // The id is looked up when the row runs, not when the table is built, as no unit has been met by
  // then. It also lets "1102" mean the newest one after a spawn.
  const auto attack = [&](const std::string& name) -> Action { return [=, this] { Game().SendAttack(Id(name)); }; };
  // An empty name aims the skill at Brann himself.
  const auto cast = [&](uint8_t step, uint32_t skill, const std::string& at = "") -> Action {
    return [=, this] { Game().SendMagicProcess(step, skill, me.SocketId, at.empty() ? me.SocketId : Id(at)); };
  };
  // In the rows, way 1 puts a bag item on, 2 takes a worn one off and 3 moves within the bag. A
  // refused move answers "moved 0" and then tells what really lies in the slots concerned, so the
  // client can put them right.
  const auto move = [&](uint8_t way, uint32_t item, uint8_t from, uint8_t to) -> Action {
    return [=, this] { Game().SendItemMove(way, item, from, to); };
  };
  // A reference, so the check in the zone 30 row sees the rules of that zone and not those from
  // before the walk.
  const auto& rules = QelZoneAbilityState::Current;
  const std::string town =
      "12 o'clock; weather 1 0; moved 1; attack 156; 310 352,414 to 1104! 180,200; Tove 348,404 to Mirel "
      "337.5,396";

  // heard is the full text of all notes the action causes, so "" demands silence. then is for
  // effects that make no note, and runs after the answers are in.
  struct Row {
    Action action;
    std::string heard;
    std::function<bool()> then = [] { return true; };
  };
  // clang-format off
  const Row rows[] = {
      {[&] { standin.Tell("empty-bags");
// The bags are emptied before Brann enters, so the first gift later lands in bag 0.
Enter(); }, "I am Brann; " + town, [&] { return QelChannelState::Count == 2 && me.Authority == QelAuthorityType::User; }},

      // Walking.
      {[&] { Game().SendMove(true, false, {350, 0, 390}, {0, 0, 1}, 4, 0, 1, 0, 0);
// The server doesn't echo a player's own steps, so nothing is heard; the "where" row after it
// shows that both the move and the turn arrived.
Game().SendRotate(90); }, ""},
      {say("where"), "zone=21 x=350 z=390 yaw=90"},
      {say("at 300 310"), "warp 300,310"},
      {[&] { Game().SendHome(); }, "warp 352,400"},
      {[&] { Game().SendStateChange(4, 11); }, "me state 4=11"},
      {[&] { Game().SendHelmet(true, false); }, "", [&] { return std::exchange(me.HideHelmet, false); }},
      {say("give 800550000 1"), "bag 0: 800550000 x1"},
      {[&] { Game().SendPersonalCape(101, 0); }, "me cape 101"},
      {[&] { Game().SendChannelChange(1);
// The two requests are expected to bring a single answer.
Game().SendChannelChange(2); }, "channel 1 of 2"},

      // Others.
      {[&] { stranger.Enter(standin); }, "in Tavin 352,400 with 110040000"},
      {other(Walk(355, 401)), "Tavin to 355,401 at 4"},
      {other(QelPacket(Opcode::Rotate, glm::radians(45.0f))), "Tavin faces 45"},
      {other(QelPacket(Opcode::StateChange, uint8_t{1}, uint32_t{2})), "Tavin state 1=2"},
      {say("as Tavin give 810340000 1"), ""},
      {other(QelPacket(Opcode::ChangeHair, uint8_t{1}, "Tavin", std::array<uint8_t, 5>{0, 0, 0, 0, 2})), "out Tavin; in Tavin 355,401 with 110040000"},
      {other(QelPacket(Opcode::ItemMove, uint8_t{1}, uint8_t{2}, uint32_t{110040000}, uint8_t{6}, uint8_t{0})), "Tavin wears 6: 0"},
      {[&] { stranger.Ask(QelPacket(Opcode::Attack, me.SocketId)); }, ""},  // no foe in town
      {[&] { stranger.line.Disconnect(); }, "out Tavin"},
      {say("as Tove at 345 404"), "Tove to 345,404 at 0"},
      {say("as Vey at 380 340"), "out Vey; in Vey! 380,340 with 110050000"},  // too far for a step
      {say("as Tove level 19"), "Tove level 19 points 0+0"},
      {say("as Tove effect 105002"), "Tove shows 105002"},
      {say("as Marn zone 30"), "out Marn"},
      {say("spawn 1101 1"), "in 1101! 352,403"},
      {[&] { say(fmt::format("walk {} 360 410", Id("1101")))(); }, "1101 to 360,410 at 3"},
      {[&] { say(fmt::format("despawn {}", Id("1101")))(); }, "out 1101"},

      // A fight and its loot.
      {[&] { Game().SendTargetHp(Id("1102"), true); }, "1102 240/240 by 0"},
      {attack("301"), "me misses 301"},
      {attack("1102"), "me hits 1102; 1102 92/240 by 148; worn 6: 6749"},
      {attack("1102"), "me kills 1102; 1102 0/240 by 92; 1102 dead; chest at 1102; exp 300; worn 6: 6748"},
      {attack("1102"), "me misses 1102"},
      {[&] { Game().SendBundleOpen(chest); }, "0: 900000000 x25; 1: 140020000 x2; 2: 140080000 x1"},
      {[&] { Game().SendItemGet(chest, kCoins, 0); }, "took 2: bag -1 x0 gold 10025"},
      {[&] { Game().SendItemGet(chest, kCoins, 0); }, "took 0: bag 0 x0 gold 0"},
      {say("give 140020000 3"), "bag 0: 140020000 x3"},
      {[&] { Game().SendItemGet(chest, kPotion, 1); }, "took 1: bag 0 x5 gold 10025; weight 35"},
      {[&] { Game().SendItemGet(chest, kGem, 2); }, "took 1: bag 1 x1 gold 10025"},
      {[&] { Game().SendBundleOpen(chest); }, "no chest"},
      {say("as Vey hp 1"), ""},
      {attack("Vey"), "me kills Vey; Vey dead; Vey 0/1800 by 1; loyalty 50; worn 6: 6747"},
      {say("as Vey revive"), "Vey state 1=1; Vey to 380,340 at 0"},

      // Skills, also while it hunts by itself.
      {cast(QelMagicOpcode::Casting, kWarShout), "me skill 105002 step 1: 0"},
      {cast(QelMagicOpcode::Effecting, kWarShout), "me skill 105002 step 3: 120; mp 1990/2010"},
      {cast(QelMagicOpcode::Cancel, kWarShout), "skill 105002 ends"},
      {hunt(true), ""},
      {[&] { Game().SendMove(true, false, {370, 0, 380}, {0, 0, 1}, 4, 0, 1, 0, 0);
// The same pair as in the walking rows, now sent with the hunting flags on; again the next row
// asks the server for the result.
Game().SendRotate(30); }, ""},
      {say("where"), "zone=21 x=370 z=380 yaw=30"},
      {attack("1105"), "me hits 1105; 1105 999844/1000000 by 156; worn 6: 6746"},
      {cast(QelMagicOpcode::Effecting, kCleave, "1105"), "me skill 105001 step 3: 0; mp 1982/2010; 1105 999628/1000000 by 216",
       [&] { return standin.Tell("expect 97 -").starts_with("error: it was 0204"); }},
      {hunt(false), ""},
      {say("mp 7"), "mp 7/2010"},
      {cast(QelMagicOpcode::Effecting, kCleave, "1105"), "me skill 105001 step 4: -103"},

      // Items.
      {move(2, kSword, 6, 5), "moved 1; attack 77"},
      {move(1, kSword, 5, 1), "moved 0; bag 5: 110010007 x1; bag 1: 120030000 x1"},  // onto the head
      {move(3, kPotion, 5, 6), "moved 0; bag 5: 110010007 x1"},  // not what lies there
      {move(3, kPotion, 0, 28), "moved 0; bag 0: 140020000 x5"},
      {[&] { Game().SendItemArrange(); }, "", [&] { return me.Inventory[0].ItemId == kSword && me.Inventory[1].Count == 5; }},
      {move(1, kSword, 0, 6), "moved 1; attack 156"},
      {[&] { Game().SendItemRemove(2, 1, kPotion);
// Arranging put the potions in slot 1. The first removal takes them, so the second finds nothing
// there and is refused.
Game().SendItemRemove(2, 1, kPotion); }, "destroyed 1; weight 34; destroyed 0"},
      {say("give 700012000 1"), "bag 0: 700012000 x1"},
      {move(12, kLootPermit, 0, 3), "moved 1; attack 156"},
      {say("give 135010000 1"), "bag 0: 135010000 x1"},
      {move(1, kOwlet, 0, 5), "moved 1; attack 156; familiar collects true"},
      {say("full-bag"), "weight 74"},
      {say("spawn 1102 1"), "in 1102! 370,383"},
      {[&] { attack("1102")();
attack("1102")();
// Waits for the kill to be answered so that chest holds the new drop before it is used. The
// fight's notes are dropped here, leaving only the refused pickup for the row.
Heard();
Game().SendItemGet(chest, kPotion, 1); }, "took 7: bag 0 x0 gold 0"},

      // Level, points, life.
      {[&] { Game().SendPointChange(1, 1);
// There is no stat point to spend yet, hence "stat 3". Two skill points are free, so the first two
// requests succeed and the third is refused.
for (int i = 0; i < 3; ++i) Game().SendSkillPtChange(5); }, "stat 3: 0 0; skill point 1; skill point 1; skill point 3"},
      {say("level 63"), "me level 63 points 3+2; moved 1; attack 156"},
      {[&] { Game().SendPointChange(1, 1);
// Level 63 brought 3 stat points and 2 skill points; one of each is spent here.
Game().SendSkillPtChange(5); }, "stat 1: 193 0; moved 1; attack 156; skill point 1"},
      {[&] { Game().SendPointChangeBulk(0, 3, 0, 0, 0);
// Two stat points are left, so asking for 3 is refused as a whole and asking for 2 goes through.
Game().SendPointChangeBulk(0, 2, 0, 0, 0); }, "stat 3: 0 0; stat 1: 0 128; moved 1; attack 156"},
      {say("skill all"), "I am Brann", [&] { return me.Skills[8] == 63; }},
      {say("premium 30"), "", [&] { return me.PremiumTime == 30; }},
      {say("hp 100"), "hp 100/3124"},
      {say("kill"), "hp 0/3124; me dead"},
      {attack("1105"), "me misses 1105"},
      {[&] { Game().SendRegene(QelRegeneType::Town); }, "alive 352,400; hp 3124/3124"},

      // Gates and zones.
      {[&] { Game().SendObjectEvent(1, 0); }, "gate 1; Amber Fields; Old Ring; Border Pass"},
      {[&] { Game().SendObjectEvent(9, 0); }, "gate 0"},
      {[&] { Game().SendWarpListSelect(1, 21103); }, "travel 2 75"},
      {say("gold 499"), "gold 499"},
      {[&] { Game().SendWarpListSelect(1, 21102); }, "travel 0 0"},
      {say("gold 600"), "gold 600"},
      {[&] { Game().SendWarpListSelect(1, 21102); },
       "travel 1 0; gold 100; zone 48 128,123; 12 o'clock; weather 1 0; 1105! 112,128 to 1111! 122,139"},
      {say("zone 30"), "zone 30 10,10; 12 o'clock; weather 3 60; 332 46,24 to 1112! 71,81; Marn 10,10 to Marn 10,10",
       [&] { return !rules.TradeOtherNation && rules.Tariff == 20; }},
      {say("crowd 1"), "Marn 10,10 to Aldric 10,12 with 110010000"},
      {say("raw DF 01 01"), "logout true"},
  };
  // clang-format on
  for (const Row& row : rows) {
    // Adds the row's index to a failure message, since all rows fail at the same CHECK.
    INFO("row ", &row - rows);
    // Heard must come between the action and then, because it is what waits for the server. A
    // failed CHECK doesn't stop the loop, so later failures may only follow from the first.
    row.action();
    CHECK(Heard() == row.heard);
    CHECK(row.then());
  }

  CHECK(standin.Tell("unknown") == "");
  // Held to the end of the body, as other threads may still log while the results are read. It is
  // released before the fixture is torn down.
  const std::lock_guard lock(logLock);
  CHECK(warnings == "");
  // Each of these opcodes must have crossed the line at least once, so removing the only row that
  // uses one fails here, with the opcode as the message.
  for (const std::string& opcode :
       Split("1C 15 1D 16 06 09 1E 27 33 4B 48 5E 13 14 42 DF 07 0A 0B 08 11 12 17 18 1A 1B 22 23 29 2A 2D 31 38 "
             "3D 1F 3F 4A 54 6C 70 71 76",
             " "))
    CHECK_MESSAGE(opcodes.contains(opcode), opcode);
}

TEST_CASE_FIXTURE(Visitor, "a request that is cut short costs only itself") {
  Enter();
  stranger.Enter(standin);
  // Clears the notes of both entries, so the last check covers the cut requests alone.
  Heard();
  // Typed constants, because the type of each argument sets its width in the packet. A plain
  // literal would be an int and shift where the cuts fall.
  constexpr uint8_t k1 = 1, k2 = 2, k3 = 3, k4 = 4, k5 = 5, kHand = 6, k11 = 11;
  constexpr uint32_t kStaff = 110040000, kOne = 1;
  // Known only now that Brann has met the units around him.
  const int16_t toad = Id("1101");
  const QelPacket requests[] = {
      Walk(1, 1),
      QelPacket(Opcode::Rotate, 1.0f),
      QelPacket(Opcode::Zever, k2, k2, 1.0f),
      QelPacket(Opcode::RequestNpcIn, kOne, toad),
      QelPacket(Opcode::WarpList, uint16_t{1}, uint32_t{21101}),
      QelPacket(Opcode::ZoneChange, k4, kOne),
      QelPacket(Opcode::StateChange, k4, kOne),
      QelPacket(Opcode::Cape, k1, k1, int16_t{101}, kOne),
      QelPacket(Opcode::Attack, toad),
      QelPacket(Opcode::Magic, k3, kCleave, toad, toad),
      QelPacket(Opcode::ClassChange, k11, k1, k1, int16_t{1}),
      QelPacket(Opcode::ItemMove, k1, k2, kStaff, kHand, k5),
      QelPacket(Opcode::ItemDestroy, k1, kHand, kStaff),
      QelPacket(Opcode::ItemBundleDrop, k3, kOne, kCoins, uint16_t{0}),
      QelPacket(Opcode::CharacterSelect, true, "eli", "Nera", false),
  };
  // Sends every proper beginning of each body, never the whole: a body of 4 bytes goes out cut to
  // 0, 1, 2 and 3. Ask waits for an index answer on the same connection after each, so a server
  // that drops the line or stops answering fails the test.
  for (const QelPacket& request : requests)
    for (size_t size = 0; size < request.Body.Size(); ++size)
      stranger.Ask(QelPacket::FromBody(request.Opcode, request.Body.Bytes().first(size)));
  // Brann stands nearby, so a cut request that had any visible effect would have left a note.
  CHECK(Heard() == "");
  // Tavin is still where he came in, so neither the cut walk nor the cut turn was applied in part.
  CHECK(standin.Tell("as Tavin where") == "zone=21 x=352 z=400 yaw=0");
}

TEST_CASE_FIXTURE(Visitor, "a lost player comes back where it was, unless the server refuses") {
  Enter();
  // Away from the town's 352,400, so coming back to the same place can't be mistaken for a fresh
  // arrival.
  standin.Tell("at 300 310");
  const auto reconnect = [&] {
    std::optional<QelSelCharResult> answer;
    // Writes to the local answer, so the listening must not outlast this call; the token is kept
    // for just that long.
    const Token listens = session.OnSelCharResult.Listen([&](const QelSelCharResult& result) { answer = result; });
    standin.Tell("drop");
    // Asked again on each frame until the session agrees to begin.
    PlayUntil([&] { return session.BeginReconnect(); });
    // A refusal ends the wait by itself, since entry may never follow it. An accepted answer must
    // also bring the player into the game, so the next drop hits a session that is fully back.
    PlayUntil([&] { return answer && (!answer->Ok() || session.IsInGame()); });
    return fmt::format("{} at {},{}", answer->Result, answer->X, answer->Z);
  };
  CHECK(reconnect() == "1 at 300,310");
  CHECK(standin.Tell("no-restore") == "ok");
  // A refusal carries result 0 and no place, so the position reads 0,0.
  CHECK(reconnect() == "0 at 0,0");
}
