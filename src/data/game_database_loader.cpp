/*
 * Loads the tables of the chosen server on a worker thread and publishes the finished database
 * through an atomic pointer. UseServer picks the folder, BeginLoad starts the load or takes a
 * database kept from earlier, and RunLoad fills a new one and ends in Done or Failed. A server
 * chosen during a load waits in `queued` until Runner's Update applies it. `state` steers all
 * this: a load begins only from NotStarted.
 */
#include "data/game_database_loader.h"

#include "data/game_database.h"
#include "data/rows/character_rows.h"
#include "engine/assets/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/threads.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "engine/scene/step.h"

namespace {

using State = QelGameDatabaseLoader::State;

struct Server {
  uint16_t listIndex = 0, folder = 0;
};

Server server;                 // whose tables are loaded, or will be
std::optional<Server> queued;  // chosen during a load of other tables
double startTime = 0;
std::array<std::shared_ptr<CGameDatabase>, 3> databases;  // by folder; never freed, since the whole game holds rows

std::atomic<State> state = State::NotStarted;  // set last: who sees the end of a load sees all it did
std::atomic<const CGameDatabase*> published = nullptr;
std::atomic<size_t> tablesRead = 0;
Worker worker;

const std::string kFolder = "Data/Zarn/";
std::string FolderLabel() { return server.folder ? kFolder + std::to_string(server.folder) + "/" : kFolder; }

// A table's text where it lies in the package: finding it touches none of its bytes.
struct TableAsset : Asset {
  static constexpr std::string_view kEndings = ".json .txt .bytes";
  static std::shared_ptr<TableAsset> Load(const AssetSource& source) {
    auto table = std::make_shared<TableAsset>();
    table->source = source;
    return table;
  }
  AssetSource source;
};
using Found = std::shared_ptr<TableAsset>;

Found FindTable(const std::string& table) {
  // A server's folder needs to hold only the tables that differ. For folder 2, ITEM_ORG is looked
  // for as Data/Zarn/2/ITEM_ORG and then as Data/Zarn/ITEM_ORG.
  Found found = server.folder ? BuiltIn().Find<TableAsset>(FolderLabel() + table) : nullptr;
  return found ? found : BuiltIn().Find<TableAsset>(kFolder + table);
}

std::optional<std::string> Copy(const Found& found) {
  return found ? std::optional<std::string>(found->source.Text()) : std::nullopt;
}

void End(State end) {
  state = end;
  // Wakes a main thread that sleeps in Db().
  state.notify_all();
}

void Publish(const CGameDatabase& db) {
  published = &db;
  End(State::Done);
}

// On the worker, which alone reads from the package while the game goes on. It holds one text at a time.
void RunLoad(std::shared_ptr<CGameDatabase>& place, const std::vector<Found>& tables, std::stop_token stop) {
  auto db = std::make_shared<CGameDatabase>();
  // The name is ignored: Load asks once for each table in the order of LoadOrder, and `tables` was
  // filled in that same order. The counter also feeds Progress.
  auto next = [&](const std::string&) { return Copy(tables[tablesRead++]); };
  bool loaded = false;
  try {
    loaded = db->Load(next, stop);
  } catch (const std::exception& error) {
    LogError("[GameDB] Load exception: {}", error.what());
  }
  if (loaded) {
    // The place is filled only by a complete database, so after a failure it stays empty and the
    // next try reads everything again.
    place = std::move(db);
    Publish(*place);
    LogInfo("[GameDB] Loaded: items={} skills={} npc={} quests={} texts={}", place->m_ItemOrgArray.size(),
            place->m_SkillMagicMainArray.size(), place->m_NpcArray.size(), place->m_QuestHelperArray.size(),
            place->m_TextsArray.size());
  } else {
    if (!stop.stop_requested()) LogError("[GameDB] Load FAILED at table {}", db->m_strLastFailedTable);
    End(State::Failed);
  }
}

void BeginLoad() {
  // Makes repeated calls harmless, so Db and CoLoad can both call this. After a failure nothing is
  // loaded until SwitchNow or Reset puts the state back.
  if (state != State::NotStarted) return;
  state = State::Loading;
  startTime = Clock::Real();
  tablesRead = 0;
  LogInfo("[GameDB] listIndex={} folder={}", server.listIndex, FolderLabel());
  auto& place = databases[server.folder];
  if (place) {  // read earlier in this run
    // The settings table isn't read again for a kept database, so its interface version has to be
    // restored by hand.
    CGameBase::s_eUIVersion = static_cast<UI_VERSION>(place->m_pGameSettings->bUIVersion);
    return Publish(*place);
  }
  std::vector<Found> tables;
  // Found before the worker starts, which gets its own copy of the list and so never reads
  // `server`.
  for (const std::string& table : CGameDatabase::LoadOrder()) tables.push_back(FindTable(table));
  worker = Worker(
      "QelGameDatabase", [&place, tables](std::stop_token stop) { RunLoad(place, tables, stop); }, Priority::Low);
}

void SwitchNow() {
  // The listeners run while the old tables are still published, before the pointer is taken away.
  for (auto drop : QelGameDatabaseLoader::tablesChanged) drop();
  published = nullptr;
  LogInfo("[GameDB] switch listIndex={} folder={}", server.listIndex, FolderLabel());
  state = State::NotStarted;
  BeginLoad();
}

// The object that drives all this for the whole run.
class Runner : public Component {
 public:
  void Started() { Start(*this, CoBegin()); }
  void Update() { QelGameDatabaseLoader::ApplyQueuedSwitch(); }
  void AppQuit() { QelGameDatabaseLoader::Stop(); }

 private:
  Step CoBegin() {
    co_await QelGameDatabaseLoader::CoLoad();
    if (QelGameDatabaseLoader::IsLoaded()) LogInfo("[GameDB] Ready in {:.2f}s", Clock::Real() - startTime);
  }
};

}  // namespace

const CGameDatabase* QelGameDatabaseLoader::Db() {
  // On the main thread this blocks until the load has ended. Other threads don't wait and get
  // whatever is published, null before the first load is done.
  if (state != State::Done && Main::IsThread()) {
    BeginLoad();
    state.wait(State::Loading);
  }
  return published;
}

bool QelGameDatabaseLoader::IsLoaded() { return state == State::Done; }
bool QelGameDatabaseLoader::IsLoading() { return state == State::Loading; }
bool QelGameDatabaseLoader::HasFailed() { return state == State::Failed; }
uint16_t QelGameDatabaseLoader::ServerId() { return server.folder; }

float QelGameDatabaseLoader::Progress() {
  if (IsLoaded()) return 1;
  return IsLoading() ? static_cast<float>(tablesRead) / static_cast<float>(CGameDatabase::LoadOrder().size()) : 0;
}

Step QelGameDatabaseLoader::CoLoad(std::function<void(float)> onProgress) {
  BeginLoad();
  for (; IsLoading(); co_await NextFrame())
    if (onProgress) onProgress(Progress());
  // Also reached after a failure, so 1 means that the load is over, and IsLoaded tells whether it
  // worked.
  if (onProgress) onProgress(1);
}

void QelGameDatabaseLoader::UseServer(uint16_t listIndex) {
  // Index 0 gives folder 1, index 1 gives folder 2, and any higher index the base folder.
  Server wanted{listIndex, static_cast<uint16_t>(listIndex < 2 ? listIndex + 1 : 0)};
  if (!wanted.folder) LogWarning("[GameDB] listIndex={} unknown, using {}", listIndex, kFolder);
  bool same = wanted.folder == server.folder;
  // The last choice counts: going back to the server being loaded cancels a queued switch.
  queued.reset();
  if (IsLoading()) {
    if (!same) queued = wanted;
    return;
  }
  server = wanted;
  if (state == State::NotStarted)
    LogInfo("[GameDB] listIndex={} folder={}", listIndex, FolderLabel());
  else if (!same || HasFailed())
    SwitchNow();
}

void QelGameDatabaseLoader::ApplyQueuedSwitch() {
  if (!queued || IsLoading()) return;
  // Emptied before the switch, or Update would start it again later.
  server = *std::exchange(queued, std::nullopt);
  SwitchNow();
}

std::optional<std::string> QelGameDatabaseLoader::ReadTableBytes(const std::string& table) {
  return Copy(FindTable(table));
}

std::shared_ptr<CGameDatabase> QelGameDatabaseLoader::OpenPartial() {
  // Once loaded, the caller shares the published database and gets no copy; before that it gets an
  // empty one of its own.
  return IsLoaded() ? databases[server.folder] : std::make_shared<CGameDatabase>();
}

void QelGameDatabaseLoader::AutoBegin() {
  Node& host = Node::Create("QelGameDatabaseLoader");
  Scenes::Keep(host);
  host.Add<Runner>();
}

void QelGameDatabaseLoader::Stop() {
  queued.reset();
  worker.Stop();
  // With Failed in place of NotStarted, a later Db() can't start another load.
  if (!IsLoaded()) state = State::Failed;
}

void QelGameDatabaseLoader::Reset() {
  // Comes first, since the worker writes to the database slots and the state that are cleared
  // below. Row pointers taken earlier end with their database, unless someone still shares it.
  worker.Stop();
  published = nullptr;
  databases = {};
  server = {};
  queued.reset();
  state = State::NotStarted;
}
