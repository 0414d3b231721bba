#pragma once
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "support/pack_maker.h"

/// The game's tables for a test, as long as it lives: those given as JSON texts, all others empty. What the code under
/// test makes from tables is dropped before and after, by the Invalidate functions given. Other files of the
/// application's package may stand beside them.
struct GameTables {
  using Drops = std::vector<void (*)()>;

  using Files = std::vector<std::pair<std::string, std::string>>;

  explicit GameTables(const std::map<std::string, std::string>& tables = {}, Drops drops = {}, Files files = {})
      : drops(std::move(drops)) {
    for (const std::string& table : CGameDatabase::LoadOrder()) {
      auto given = tables.find(table);
      files.emplace_back("Data/Zarn/" + table + ".json", given == tables.end() ? "[]" : given->second);
    }
    Use(files);
  }
  ~GameTables() { Use({}); }

 private:
  void Use(const Files& files) {
    for (auto drop : drops) drop();
    QelGameDatabaseLoader::Reset();
    engine::SetBuiltIn(OpenPack(files));
  }

  Drops drops;
};
