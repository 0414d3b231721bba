/*
 * Drives the cache of clan and player marks by hand and counts its requests by log lines, since
 * the client has no connection. Ensure asks for a mark, Store takes the answer and tells Changed,
 * and the ends of the connection and server scopes clear pending requests and stored marks. The
 * steps build on one another.
 */
#include "net/game_client/clan_mark_cache.h"

#include <doctest/doctest.h>

#include "support/game_fixture.h"

TEST_CASE("a mark is asked for once, kept apart from a player's, and forgotten with its server") {
  Offline line;
  QelClanMarkCache cache;
  int changes = 0;
  const Token token = cache.Changed.Listen([&] { ++changes; });
  // Without a connection every request leaves a line in the log.
  auto asked = [&] { return line.log.Take().size(); };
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
  // Taken just to empty the log, so that the next count starts at nothing.
  asked();
  cache.EnsureClan(&line.client, 5, 0);
  CHECK(asked() == 0);
  cache.EnsureClan(&line.client, 5, 4);
  CHECK(asked() == 1);
  cache.Store(mark(0, 3, 1024));  // the server has no other
  asked();
  cache.EnsureClan(&line.client, 5, 4);
  // Version 3 came in answer to the request for 4, which settles it: no second request.
  CHECK(asked() == 0);

  const std::weak_ptr older = cache.TryGetClanSprite(5, 3);
  cache.Store(mark(0, 4, 7));  // no image, but it has come
  CHECK(older.expired());
  // Storing version 3 a second time told nothing, so the third change is version 4.
  CHECK(changes == 3);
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

  size_t kept = 0;
  for (uint32_t id = 1; id <= 5000; ++id) cache.Store({1, 1, 0, id, 1, std::vector<uint8_t>(7)});
  for (uint32_t id = 1; id <= 5000; ++id) kept += cache.TryGetPlayer(id) != nullptr;
  CHECK((kept == QelClanMarkCache::kMostMarks && cache.TryGetPlayer(5000)));
}
