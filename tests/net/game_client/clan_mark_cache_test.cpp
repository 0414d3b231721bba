#include "net/game_client/clan_mark_cache.h"

#include <doctest/doctest.h>

#include "support/game_fixture.h"

TEST_CASE("a mark is asked for once, kept apart from a player's, and forgotten with its server") {
  Offline line;
  QelClanMarkCache cache;
  int changes = 0;
  const Token token = cache.Changed.Listen([&] { ++changes; });
  // Without a connection every request leaves a line in the log.
  auto asked = [&] { return std::exchange(line.log, {}).size(); };
  auto mark = [](uint8_t type, uint16_t version, size_t bytes) {
    return QelTovriksPackets::MarkBlob{type, 1, 5, 5, version, std::vector<uint8_t>(bytes)};
  };

  cache.Ensure(&line.client, 5, 3);
  cache.Ensure(&line.client, 5, 3);
  cache.EnsureClan(&line.client, 5, 0);
  cache.Ensure(&line.client, 5, 0);
  cache.Ensure(nullptr, 6, 3);
  CHECK(asked() == 1);
  cache.EnsurePlayer(&line.client, 5, 3);
  CHECK(asked() == 1);

  cache.Store(mark(0, 3, 1024));
  cache.Store(mark(1, 3, 512));
  CHECK(changes == 2);
  REQUIRE(cache.TryGetClanSprite(5, 3));
  CHECK(cache.TryGetClanSprite(5, 3) != cache.TryGetPlayerSprite(5, 3));
  CHECK(!cache.TryGetClanSprite(5, 4));
  asked();
  cache.EnsureClan(&line.client, 5, 0);
  CHECK(asked() == 0);
  cache.EnsureClan(&line.client, 5, 4);
  CHECK(asked() == 1);

  cache.Store(mark(0, 4, 7));  // no picture, but it has come
  CHECK(changes == 2);
  CHECK(cache.TryGetClan(5)->MarkVersion == 4);
  asked();
  cache.Invalidate(5);
  cache.Ensure(&line.client, 5, 4);
  OnScopeEnded(GameScope::Connection);  // the answer won't come any more
  cache.Ensure(&line.client, 5, 4);
  CHECK(asked() == 2);
  CHECK(cache.TryGetPlayer(5));
  OnScopeEnded(GameScope::Server);
  CHECK(!cache.TryGetPlayer(5));
}
