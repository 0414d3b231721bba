#pragma once
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "engine/pack_maker.h"

/// The game's tables for a test, as long as it lives: those given as JSON texts, all others empty. What was made from the tables of an
/// earlier test is for the test to invalidate.
struct GameTables {
  explicit GameTables(const std::map<std::string, std::string>& tables) {
    std::vector<std::pair<std::string, std::string>> files;
    for (const std::string& table : CGameDatabase::LoadOrder()) {
      auto given = tables.find(table);
      files.emplace_back("Data/Zarn/" + table + ".json", given == tables.end() ? "[]" : given->second);
    }
    QelGameDatabaseLoader::Reset();
    engine::SetBuiltIn(OpenPack(files));
  }
  ~GameTables() {
    QelGameDatabaseLoader::Reset();
    engine::SetBuiltIn(OpenPack({}));
  }
};
