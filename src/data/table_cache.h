// For everything that is made from the game's tables.
#pragma once
#include "data/game_database_loader.h"

/// Content built from the tables on its first use, and again after they changed:
///
///   TableCache cache([](const CGameDatabase& db) { prices.clear(); ... });
///   int PriceOf(int item) { return cache.Ready() ? prices[item] : 0; }
///
/// Its owner's Invalidate stands in QelGameDatabaseLoader::tablesChanged.
class TableCache {
 public:
  explicit TableCache(std::function<void(const CGameDatabase&)> build) : _build(std::move(build)) {}

  /// False without tables; then nothing is built and the next call tries again.
  bool Ready() {
    if (_built) return true;
    const CGameDatabase* db = QelGameDatabaseLoader::Db();
    if (db) _build(*db);
    return _built = db;
  }
  const CGameDatabase* Tables() { return Ready() ? QelGameDatabaseLoader::Db() : nullptr; }
  void Invalidate() { _built = false; }

 private:
  std::function<void(const CGameDatabase&)> _build;
  bool _built = false;
};
