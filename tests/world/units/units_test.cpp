/*
 * Drives the worlds of players and NPCs as the server would: Send packs fields into a buffer and
 * hands it to a handler, Region sends a list of ids in three parts, and Pass moves the clock
 * before a single frame. The results are then looked for in states, units, nodes and nameplates.
 * EmptyWorld clears the scene and sets the zone for the tests that need a stage; those of tiers,
 * drops and ranks do without it.
 */
#include <doctest/doctest.h>

#include "boot/settings.h"
#include "data/game_database_loader.h"
#include "engine/render/camera.h"
#include "model/social/party_state.h"
#include "model/units/drop_catalog.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/user_info_packet.h"
#include "support/frame.h"
#include "support/game_tables.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/avatar/remote/other_player.h"
#include "world/map_object_marker.h"
#include "world/nameplates/name_symbols.h"
#include "world/nameplates/nameplate.h"
#include "world/npc/npc_avatar_factory.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_spawner.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_symbol_fx.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_wander.h"
#include "world/npc/npc_world.h"
#include "world/units/user_world.h"

using enum QelPlayerLodTier;

namespace {

struct EmptyWorld {
  // The tables are up before this body runs, and still there while the destructor's body tears the
  // scene down, since members are destroyed after it.
  explicit EmptyWorld(GameTables::Files files = {}) : tables({}, {QelNpcCatalog::Invalidate}, std::move(files)) {
    Lifecycle::DestroyEverything();
    QelPlayerState::Current().Zone = 21;
    Node& eye = Node::Create("Eye");
    eye.mainCamera = true;
    eye.Add<Camera>();
  }
  ~EmptyWorld() {
    Lifecycle::DestroyEverything();
    QelPlayerState::Current().Zone = 0;
  }
  GameTables tables;
};

// Fields go out in the order and with the types given, which is why the callers cast: an id sent
// as uint8_t makes a record that is cut short.
template <class World>
void Send(void (World::*handler)(QelByteBuffer&), auto... fields) {
  QelByteBuffer body;
  body.Put(fields...);
  (World::Ensure().*handler)(body);
}

void NpcIn(QelNpcInfoPacket record) { Send(&QelNpcWorld::HandleNpcInOut, uint8_t(1), record); }

// 0 opens the list, 1 brings the ids behind a 32-bit count, and 2 closes it.
template <class World>
void Region(void (World::*handler)(QelByteBuffer&), std::vector<int16_t> ids) {
  Send(handler, uint8_t(0));
  Send(handler, uint8_t(1), ListOf<uint32_t>(ids));
  Send(handler, uint8_t(2));
}

void Pass(double seconds) {
  Clock::Skip(seconds);
  Frame();
}

}  // namespace

TEST_CASE("a player's tier follows its distance, and holds a little longer than it takes") {
  // Near is taken at 25 but not at 26, and kept up to 28; Far is kept at 72.9 and lost at 73.1.
  // The gap stops a player on the border from switching back and forth.
  struct {
    float distance;
    QelPlayerLodTier has, wanted;
  } cases[] = {{25, None, Near}, {26, None, Mid},  {28, Near, Near},  {28.1f, Near, Mid},
               {43, Mid, Mid},   {71, None, None}, {72.9f, Far, Far}, {73.1f, Far, None}};
  for (const auto& c : cases) {
    CAPTURE(c.distance);
    QelPlayerInterestManager interest;
    QelRemotePlayerState record{.Position = {-c.distance, 0, 0}, .Tier = c.has, .WantTier = c.has};
    interest.Touch(record);
    interest.Track(record);
    CHECK(interest.Evaluate({0, 0}, 0).size() == (c.has != c.wanted));
    CHECK(record.WantTier == c.wanted);
  }
}

TEST_CASE("the nearest of a crowd get the bodies, and those who matter get one anyway") {
  QelPlayerInterestManager interest;
  // Sized at once, because the manager keeps hold of the records and writes WantTier into them; a
  // vector that grew would move them away.
  std::vector<QelRemotePlayerState> crowd(71);
  for (int16_t i = 0; auto& record : crowd) {
    record.Sid = i;
    // Sid 0 stands at 0.1 and Sid 69 at 7. By distance they would all be Near, so the counts
    // decide: 20 get Near and the next 40 get Mid.
    record.Position.z = ++i * 0.1f;
    interest.Touch(record);
  }
  crowd[70].Position.x = 200;
  crowd[70].Tier = Far;
  interest.Touch(crowd[70]);
  interest.Track(crowd[70]);
  // The callback names 69 and 70 as those who matter. 69 becomes Near on top of the 20, and 70
  // gets Mid from 200 away, where distance alone would give None.
  interest.Evaluate({0, 0}, 0, [](const QelRemotePlayerState& record) { return record.Sid >= 69; });
  for (const auto& record : crowd) {
    CAPTURE(record.Sid);
    CHECK(record.WantTier == (record.Sid < 20 || record.Sid == 69   ? Near
                              : record.Sid < 60 || record.Sid == 70 ? Mid
                                                                    : None));
  }
}

TEST_CASE("players without a body keep up with the server") {
  EmptyWorld stage;
  auto& world = QelUserWorld::Ensure();
  // The repeated 5 must not make a third state, and neither must the move of the unknown 9 below.
  for (int16_t id : {5, 6, 5})
    Send(&QelUserWorld::HandleUserInOut, uint8_t(1), QelUserInfoPacket{.SocketId = id, .Name = "A", .X = 500});
  Send(&QelUserWorld::HandleUserInOut, uint8_t(1), uint8_t(0), int16_t(7));  // cut short
  Send(&QelUserWorld::HandleUserInOut, uint8_t(2), uint8_t(5));
  world.HandleMove(9, 1, 0, 1, 3, {});
  REQUIRE(world.StateCount() == 2);

  // Both start at x = 500. A move of 10 is walked, 3.5 of it in the second that counts, while its
  // height applies at once. A move of 60 is made in one leap.
  world.HandleMove(5, 510, 2, 0, 0, {});
  world.HandleMove(6, 560, 0, 0, 0, {});
  Frame();
  Pass(5);  // counts as one second
  CHECK(world.TryGetState(5)->Position == Vec3(503.5f, 2, 0));
  CHECK(world.TryGetState(6)->Position.x == 560);
  world.HandleLookChange(5, QelInventoryLayout::HandRight, 110010000, 10);
  CHECK(world.TryGetState(5)->Info->ToEquippedSlots()[QelInventoryLayout::HandRight].ItemId == 110010000);

  Region(&QelUserWorld::HandleRegionChange, {6, -1});
  CHECK((!world.TryGetState(5) && world.TryGetState(6)));
  Region(&QelUserWorld::HandleRegionChange, {-1});
  CHECK(world.StateCount() == 0);
}

TEST_CASE("NPCs come three a frame, lie dead for a while, and go with the region") {
  EmptyWorld stage;
  auto& world = QelNpcWorld::Ensure();
  // Five NPCs wait after this, as 5 comes twice, and the removal of 10 leaves four: three are
  // built in the first frame and one in the second. The move of 5 arrives while it still waits and
  // isn't lost, so it appears at 12.
  for (int16_t id : {5, 5, 7, 8, 9, 10}) NpcIn({.ServerId = id, .IsTarget = true, .ProtoId = 4001, .ScaleId = 150});
  world.HandleNpcMove({.ServerId = 5, .X = 12, .Speed = 3});
  world.HandleNpcMove({.ServerId = 99});
  Send(&QelNpcWorld::HandleNpcInOut, uint8_t(2), int16_t(10));
  Frame();
  CHECK(world.Units().size() == 3);
  Frame();
  CHECK(world.Units().size() == 4);
  const Ref<QelNpcUnit> five = world.TryGet(5), eight = world.TryGet(8);
  CHECK(five->node().WorldPos().x == 12);
  CHECK(five->node().Scale().x == 1.5f);
  CHECK(QelTargetable::FindByServerId(5)->DisplayName == "Mob_4001");

  QelTargetable::Select(eight->Targetable());
  eight->SetHp(-5, 0);
  CHECK(!QelTargetable::Current);
  five->MarkDead();
  // The same id coming in again revives the unit that is there instead of building another.
  NpcIn({.ServerId = 5, .IsTarget = true, .ProtoId = 4001});
  CHECK(five->Targetable()->IsAlive());
  // 7 and 9 aren't listed and go at once. 8 isn't listed either, but it is dead and lies there
  // until some time between 17 and 18.1 seconds. Its Ref turns empty when the unit is destroyed.
  Region(&QelNpcWorld::HandleNpcRegion, {5, 6});
  CHECK(world.Units() == std::vector{five, eight});
  Pass(17);
  CHECK(eight);
  Pass(1.1);
  CHECK(world.Units() == std::vector{five});
  CHECK(!eight);
}

TEST_CASE("what the server takes over from the spawner or the map is given back") {
  EmptyWorld stage(GameTables::Files{{"Maps/town/spawns.json", R"({"spawns": [
      {"npcId": 301, "chrId": "x", "name": "Sella", "actType": 1, "x": 5},
      {"npcId": 302, "x": 5},
      {"npcId": 303, "chrId": "x", "x": 90}]})"}});
  Node& map = Node::Create("Map");
  const Ref<Node> anvil = Node::Create("Event8_7_obj_co_itemup.r5shape", &map);
  anvil->SetPos({20, 0, 0});
  const Node& spawner = QelNpcSpawner::Attach(map, "Town").node();
  Frame();
  REQUIRE(spawner.Children().size() == 1);
  const Ref<Node> sella = spawner.Children()[0];

  NpcIn({.ServerId = 4, .ProtoId = 301, .X = 8.5f});  // too far away to be her
  // 3 away from Sella's place at 5 is close enough, where 3.5 was not. The spawner's own node
  // becomes the unit, and its wandering is switched off meanwhile.
  NpcIn({.ServerId = 5, .ProtoId = 301, .X = 8});
  NpcIn({.ServerId = 6, .ProtoId = 5001});
  Pass(0.3);
  auto& world = QelNpcWorld::Ensure();
  CHECK(sella == &world.TryGet(5)->node());
  CHECK(anvil == &world.TryGet(6)->node());
  CHECK(!sella->Get<QelNpcWander>()->IsEnabled());

  // Sella dies first, so giving her back has to revive her too. The anvil was no target before and
  // loses the part that made it one.
  world.HandleDead(5);
  Region(&QelNpcWorld::HandleNpcRegion, {});
  Pass(0.3);
  REQUIRE((sella && anvil));
  CHECK(!anvil->Get<QelTargetable>());
  REQUIRE(QelTargetable::Live().size() == 1);
  CHECK((sella->Get<QelTargetable>()->ServerId == 0 && sella->Get<QelTargetable>()->IsAlive()));
  CHECK(sella->Get<QelNpcWander>()->IsEnabled());
}

TEST_CASE("an NPC strikes with both its clips in turn, and then walks on") {
  EmptyWorld stage;
  auto& unit = Node::Create("Wolf").Add<QelNpcUnit>();
  QelChrClipBinder::Clips clips;
  for (const char* name : {"basic", "walk", "run", "attack0", "attack1", "Monster_Die"}) {
    clips.push_back(std::make_shared<Clip>());
    clips.back()->name = name;
    clips.back()->length = 1.2f;
  }
  auto& binder = unit.node().Add<QelChrClipBinder>();
  binder.BindNodeClips("", clips);
  const auto playing = [&] { return fmt::format("{} {:.3f}", binder.Current(), unit.node().Get<Animator>()->speed); };
  unit.Bind({.ServerId = 1});
  // A clip of 1.2 seconds that has to fit into 0.6 plays at speed 2. The move waits until the
  // strike is over; run then plays at 1.125, which is 4.5 / 4.
  unit.PlayAttack(0.6f);
  unit.MoveTo({50, 0, 0}, 4.5f);
  Pass(0.3);
  CHECK(playing() == "attack0 2.000");
  CHECK(unit.node().WorldPos().x == 0);
  Pass(0.3);
  CHECK(playing() == "run 1.125");
  CHECK(unit.node().WorldPos().x > 1);
  unit.PlayAttack();
  CHECK(playing() == "attack1 1.000");
  unit.MarkDead();
  CHECK(playing() == "Monster_Die 1.000");
  Pass(8);
  CHECK(playing() == "Monster_Die 0.000");
}

TEST_CASE("an NPC's services and sign come from its type, kind and name") {
  using enum QelNpcServiceKind;
  EmptyWorld stage;
  // Where type is 0 and proto is 1, the name has to decide. The comparison is exact, so a service
  // too many fails just like a missing one.
  struct {
    const char* name;
    uint8_t type;
    int32_t proto;
    QelNpcServiceKind services;
    int32_t sign;
  } cases[] = {
      {"Old Bram", 0, 311, None, 0},
      {"Dorrek", 77, 1, Shop | Repair, 13063},
      {"[Accessory Merchant] Oda", 0, 1, Shop, 13066},
      {"Magic ANVIL", 0, 1, AnvilItem | AnvilAccessory | AnvilReverse, 0},
      {"Tamsel", 0, 18004, StatReset | SkillReset | NationChange, 0},
      {"National Point Keeper", 0, 1881, NationalPoints, 13061},
      {"Pathos Cracker", 0, 29999, CrackPremium | CrackPathos | NameChange | ClassChange, 0},
      {"SINIF", 137, 1, ClassChange | Kirdir, 0},
  };
  for (const auto& c : cases) {
    CAPTURE(c.name);
    auto& unit = Node::Create("Npc").Add<QelNpcUnit>();
    unit.ProtoId = c.proto;
    unit.EnsureTargetable().DisplayName = c.name;
    unit.EnsureTargetable().NpcType = c.type;
    CHECK(QelNpcServiceFlags::Detect(&unit, 0, false) == c.services);
    CHECK(QelNpcSymbolFx::ResolveFxId(c.name, c.type, 0) == c.sign);
  }
  // Without a unit, the number in the second argument is enough to decide.
  CHECK(QelNpcServiceFlags::Detect(nullptr, 249000, false) == (Shop | NationalPoints));
}

TEST_CASE("a skeleton whose bones are each other's parents still gives bind poses") {
  // Bones 2 and 3 name each other as parent, so a walk up the parents has to end without reaching
  // a root. Bone 2 also has a bindPos that is cut short.
  EmptyWorld stage(
      GameTables::Files{{"Chr/Anims/knot/skeleton.json", R"({"bones": [{"parent": -1, "bindPos": [0, 1, 0]},
      {"parent": 0, "bindPos": [0, 2, 0]}, {"parent": 3}, {"parent": 2, "bindPos": [1]}]})"}});
  const auto poses = QelNpcAvatarFactory::GetSkeletonBindposes("knot");
  REQUIRE(poses.size() == 4);
  // Bone 1 stands at 1 + 2 = 3 in the skeleton's space, and the bind pose is the inverse of that,
  // a shift of -3.
  CHECK(poses[1][3].y == -3);
}

TEST_CASE("drops are listed by chance, with groups shared out") {
  QelDropCatalog catalog;
  // 5000 means 50 percent. 3 is a group whose random members come before its plain ones, so 11 and
  // 12 get 25 each and 9 isn't listed. 4 names no group and 140020000 has no chance, so both are
  // left out.
  catalog.Fill({.monsters = {.protos = {{1, {.drop = 7}}, {2, {.money = 5}}},
                             .drops = {{7, {{3, 5000}, {140010000, 5000}, {4, 100}, {140020000, 0}}}}},
                .groups = {{3, {9}}},
                .randomGroups = {{3, {11, 12}}}});
  std::string listed;
  for (const auto& drop : catalog.TryGetDrops(1, true)->Entries)
    listed += fmt::format("{}:{} ", drop.ItemId, drop.EffectivePercent());
  CHECK(listed == "140010000:50 11:25 12:25 ");
  CHECK(catalog.HasDrops(2, true));
  CHECK(!catalog.HasDrops(1, false));
}

TEST_CASE("ranks become symbols, the clan's before the own") {
  // A clan rank without a symbol, such as 300, falls back to the own rank, where 3 gives 31. The
  // same number can differ by side: 22 gives 33 as the own rank and 22 as the clan's.
  struct {
    int16_t personal, clan, art;
  } cases[] = {{0, 0, 0},   {3, 1, 20},  {3, 300, 31}, {101, 0, 101}, {0, 150, 25}, {27, 0, 33},
               {22, 0, 33}, {0, 22, 22}, {36, 0, 36},  {0, 36, 23},   {41, -1, 34}, {201, 0, 0}};
  for (const auto& c : cases) CHECK(QelNameplateRenderFont::GetLoyaltySymbolRank(c.personal, c.clan) == c.art);
}

TEST_CASE("what a nameplate shows of a clan leader in the party") {
  EmptyWorld stage;
  auto& body = Node::Create("Body").Add<QelOtherPlayer>();
  body.ServerId = 7;
  body.TovriksId = 3;
  body.Fame = 1;
  body.Tag = "Hero";
  auto& party = QelPartyState::Current();
  party.Members = {{.SocketId = 7, .PersonalSymbol = 3, .IsLeader = true}};
  auto& plate = QelNameplate::Ensure(body.node());
  const QelNameplateContent& shown = plate.Content();
  const auto bind = [&](const char* clan) { plate.SetOtherPlayer("Marn", 1, clan); };

  bind("Watch");
  CHECK(shown.name.color == QelNameplate::ColorParty);
  CHECK(shown.clan.text == "<Watch>");
  CHECK(shown.tag.color == kBlack);
  CHECK((shown.leaderLine == QelNameplate::LeaderLineColor && shown.partyLeader));
  CHECK(shown.loyaltySymbol == 31);

  body.IsChicken = true;
  QelSettings::HideLeaderMark = true;
  bind("[Watch]");
  CHECK(shown.name.color == QelNameplate::ColorChicken);
  // A bare clan name is put in angle brackets, while one that brings its own brackets is shown as
  // it is.
  CHECK(shown.clan.text == "[Watch]");
  CHECK((!shown.leaderLine && !shown.partyLeader));

  plate.SetLodTier(QelNameplate::TierReduced);
  Frame();
  CHECK(shown.name.text == "Marn");
  CHECK((shown.clan.text.empty() && shown.tag.text.empty() && !shown.novice && !shown.loyaltySymbol));
  // The setting and the party are shared with other tests, so both are put back.
  QelSettings::HideLeaderMark = false;
  party.Members.clear();
}
