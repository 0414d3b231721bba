// The way to the game's tables, and their loading beside the game.
#pragma once
#include "kit/engine.h"

class CGameDatabase;
namespace engine {
class Step;
}

/// Owns the published tables and loads them on a thread of its own, from the start of the program on. They lie in the
/// application package, in a folder for each game server; tables that it lacks come from the folder above.
///
/// Everything here belongs to the main thread, except Db and the questions about the state.
class QelGameDatabaseLoader {
 public:
  enum class State : int32_t { NotStarted, Loading, Done, Failed };

  /// The tables, or none. The main thread starts the first load and waits for a running one; others get what there is.
  static const CGameDatabase* Db();
  static bool IsLoaded();
  static bool IsLoading();
  static bool HasFailed();
  static float Progress();                                         // 0 to 1
  static Step CoLoad(std::function<void(float)> onProgress = {});  // waits for the tables without holding up the game

  /// Changes to the tables of the server at this place of the server list. Rows of the former tables stay valid.
  static void UseServer(uint16_t listIndex);
  static uint16_t ServerId();  // the number of its folder; 0 = the common one
  /// The text of any table, also of one that the database doesn't know. None when it doesn't exist.
  static std::optional<std::string> ReadTableBytes(const std::string& table);

  /// The published tables, or a new database without rows, to be filled by ReadTable.
  static std::shared_ptr<CGameDatabase> OpenPartial();

  static void AutoBegin();          // at start-up: makes the object that loads the tables
  static void ApplyQueuedSwitch();  // each frame: a change of servers during a load waits for its end
  static void Stop();               // at the end of the program, also in the middle of a load
  static void Reset();              // for tests: as if the program had just started

  /// Called in this order when the tables change: whoever keeps something made from them drops it.
  static inline std::vector<void (*)()> tablesChanged;
};
