/*
 * Drives the loader of the game's tables through a whole life: loading on demand, switching
 * servers, queueing a switch, failing and loading across frames. The loader's state is static, so
 * the Tables fixture resets it before and after a test and swaps the built-in package for one made
 * of texts. A test then picks a server and compares what Tables::Loaded reads from TEXTS, which
 * differs by server, so the string tells which set of tables is current.
 */
#include "data/game_database_loader.h"

#include <doctest/doctest.h>

#include "data/game_database.h"
#include "data/rows/character_rows.h"
#include "data/table_cache.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/node.h"
#include "engine/scene/step.h"
#include "support/locked_log.h"
#include "support/pack_maker.h"

namespace {

// A package with all tables, nearly all empty, and the log since then.
struct Tables {
  std::map<std::string, std::string> files;
  LockedLog log;

  Tables() {
    QelGameDatabaseLoader::Reset();
    for (const std::string& table : CGameDatabase::LoadOrder()) files[PathOf(table)] = "[]";
    // Server 0 reads the tables under "1/" and server 1 those under "2/". A server without a
    // folder of its own, such as 5, falls back to the common table.
    Set("TEXTS", Text("common"));
    Set("1/TEXTS", Text("one"));
    Set("2/TEXTS", Text("two"));
  }
  // The loader, the package and the callbacks are static and outlive the test, so they are put
  // back here; a callback left behind would run during later tests.
  ~Tables() {
    QelGameDatabaseLoader::Reset();
    SetBuiltIn(OpenPack({}));
    QelGameDatabaseLoader::tablesChanged = {};
  }

  static std::string PathOf(const std::string& table) { return fmt::format("Data/Zarn/{}.json", table); }
  // The package is rebuilt from the whole map, so a changed table takes effect at the next load
  // and the other tables stay as they were.
  void Set(const std::string& table, const std::string& text) {
    files[PathOf(table)] = text;
    SetBuiltIn(OpenPack({files.begin(), files.end()}));
  }
  void Remove(const std::string& table) {
    files.erase(PathOf(table));
    SetBuiltIn(OpenPack({files.begin(), files.end()}));
  }

  static std::string Text(const std::string& text) {
    return fmt::format(R"([{{"TextID":1,"TextString":"{}"}}])", text);
  }
  // Db() on the main thread finishes a load or starts one, so this call can change the loader's
  // state as well as read it.
  static std::string Loaded() {
    const CGameDatabase* db = QelGameDatabaseLoader::Db();
    return db ? db->m_TextsArray.Find(1)->strText : "none";
  }
};

// Large enough to be still loading when the next line of a test runs.
std::string Slow() {
  std::string text = "[";
  for (int i = 0; i < 200000; ++i) text += "{\"SoundID\":1,\"FileName\":\"a\"}";
  return text;
}

void Frame() {
  Clock::NextFrame();
  Lifecycle::RunStarted();
  Lifecycle::RunUpdates();
  Steps::Run();
  Lifecycle::FreeDestroyed();
}

}  // namespace

TEST_CASE("Asking for the tables on the main thread loads them; other threads never wait") {
  Tables tables;
  tables.Set("SOUND", Slow());
  // Choosing a server doesn't start a load: the other thread gets null and IsLoading is still
  // false afterwards.
  QelGameDatabaseLoader::UseServer(1);
  const CGameDatabase* elsewhere = nullptr;
  std::thread([&] { elsewhere = QelGameDatabaseLoader::Db(); }).join();
  CHECK(!elsewhere);
  CHECK(!QelGameDatabaseLoader::IsLoading());
  CHECK(Tables::Loaded() == "two");
  CHECK(QelGameDatabaseLoader::Progress() == 1);
  std::thread([&] { elsewhere = QelGameDatabaseLoader::Db(); }).join();
  CHECK(elsewhere == QelGameDatabaseLoader::Db());
}

TEST_CASE("A change of servers brings other tables, and rows of the former ones stay") {
  Tables tables;
  tables.Set("2/CLIENT_SETTINGS", R"([{"UIVersion":2}])");
  tables.Set("1/CLIENT_SETTINGS", R"([{"UIVersion":0}])");
  // Static, so that the lambda below can count without a capture.
  static int dropped;
  dropped = 0;
  QelGameDatabaseLoader::tablesChanged = {[] { ++dropped; }};
  int built = 0;
  TableCache cache([&](const CGameDatabase&) { ++built; });

  QelGameDatabaseLoader::UseServer(0);
  CHECK(cache.Ready());
  const TABLE_TEXTS* row = QelGameDatabaseLoader::Db()->m_TextsArray.Find(1);
  QelGameDatabaseLoader::UseServer(0);
  CHECK(dropped == 0);
  QelGameDatabaseLoader::UseServer(1);
  CHECK(dropped == 1);
  CHECK(Tables::Loaded() == "two");
  CHECK(row->strText == "one");
  CHECK(CGameBase::s_eUIVersion == UI_VERSION::Thessal);
  QelGameDatabaseLoader::UseServer(5);
  CHECK(Tables::Loaded() == "common");
  // Going back to server 0 finds the very same row, so its database was kept and not read again.
  QelGameDatabaseLoader::UseServer(0);
  CHECK(QelGameDatabaseLoader::Db()->m_TextsArray.Find(1) == row);
  CHECK(CGameBase::s_eUIVersion == UI_VERSION::Default);
  CHECK(cache.Ready());
  // The cache built for server 0 is still good after the return; Invalidate is what makes Ready
  // build again.
  CHECK(built == 1);
  cache.Invalidate();
  CHECK(cache.Ready());
  CHECK(built == 2);
}

TEST_CASE("A server chosen during a load takes its turn after it, unless the first one is chosen again") {
  Tables tables;
  tables.Set("SOUND", Slow());
  auto loadThen = [](std::initializer_list<uint16_t> choices) {
    QelGameDatabaseLoader::Reset();
    QelGameDatabaseLoader::UseServer(0);
    Node& host = Node::Create("host");
    struct Waiting : Component {};
    Start(host.Add<Waiting>(), QelGameDatabaseLoader::CoLoad());
    REQUIRE(QelGameDatabaseLoader::IsLoading());
    for (uint16_t choice : choices) QelGameDatabaseLoader::UseServer(choice);
    REQUIRE(QelGameDatabaseLoader::IsLoading());
    // Asking for the tables finishes the running load for server 0. The queued choice has to wait
    // for ApplyQueuedSwitch.
    CHECK(Tables::Loaded() == "one");
    QelGameDatabaseLoader::ApplyQueuedSwitch();
    Destroy(host);
    return Tables::Loaded();
  };
  CHECK(loadThen({1}) == "two");
  CHECK(loadThen({1, 0}) == "one");
}

TEST_CASE("A missing table fails the load, and choosing a server tries again") {
  Tables tables;
  tables.Remove("ZONES");
  CHECK(Tables::Loaded() == "none");
  CHECK(QelGameDatabaseLoader::HasFailed());
  CHECK(QelGameDatabaseLoader::Progress() == 0);
  CHECK(tables.log.Text().find("[GameDB] Load FAILED at table ZONES\n") != std::string::npos);
  tables.Set("ZONES", "[]");
  // Supplying the file isn't enough, as a failed load is remembered until a server is chosen.
  CHECK(Tables::Loaded() == "none");
  QelGameDatabaseLoader::UseServer(7);
  CHECK(Tables::Loaded() == "common");
}

TEST_CASE("The tables load while frames go on, and the program can end in the middle") {
  Tables tables;
  tables.Set("SOUND", Slow());
  QelGameDatabaseLoader::AutoBegin();
  Frame();
  CHECK(QelGameDatabaseLoader::IsLoading());
  SUBCASE("to the end") {
    while (!QelGameDatabaseLoader::IsLoaded()) Frame();
    // The log line comes after IsLoaded turns true, so one more frame has to run.
    Frame();
    CHECK(tables.log.Text().find("[GameDB] Ready in ") != std::string::npos);
  }
  SUBCASE("stopped") {
    QelGameDatabaseLoader::Stop();
    CHECK(!QelGameDatabaseLoader::Db());
    CHECK(tables.log.Text().find("FAILED") == std::string::npos);
  }
  Destroy(*Node::FindActive("QelGameDatabaseLoader"));
}
