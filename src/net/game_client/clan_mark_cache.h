#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/clan_records.h"
#include "net/records/game_scope.h"

class QelGameClient;
namespace engine {
struct Sprite;
}

// The marks of clans and players: each version is asked for once, kept as it came, and made into a sprite once. The
// server may answer with another version than the one that was asked for. Main thread only.
class QelClanMarkCache {
 public:
  using MarkBlob = QelTovriksPackets::MarkBlob;

  static constexpr size_t kMostMarks = 4096;  // of clans, and of players; one that is dropped is asked for again

  static QelClanMarkCache& Current();

  Event<> Changed;  // a new sprite is there

  void Store(const MarkBlob& blob);
  const MarkBlob* TryGetClan(uint16_t clanId) const { return _clans.Find(clanId); }
  const MarkBlob* TryGetPlayer(uint32_t playerId) const { return _players.Find(playerId); }
  // None unless the mark has come in just this version.
  std::shared_ptr<Sprite> TryGetClanSprite(uint16_t clanId, uint16_t markVersion) const {
    return _clans.SpriteOf(clanId, markVersion);
  }
  std::shared_ptr<Sprite> TryGetPlayerSprite(uint32_t playerId, uint16_t markVersion) const {
    return _players.SpriteOf(playerId, markVersion);
  }

  // Ask for a mark that is missing, unless that has been done. Without a client nothing happens.
  void Ensure(QelGameClient* client, uint16_t clanId, uint16_t markVersion);
  void EnsureClan(QelGameClient* client, uint16_t clanId, uint16_t markVersion);  // version 0: any version will do
  void EnsurePlayer(QelGameClient* client, uint32_t playerId, uint16_t markVersion);

  void Invalidate(uint16_t clanId);  // the clan has a new mark
  void Clear();

 private:
  // Clans and players have the same ids, so they are kept apart.
  struct Marks {
    std::unordered_map<uint32_t, MarkBlob> blobs;
    std::unordered_set<uint32_t> awaited;
    std::set<std::pair<uint32_t, uint16_t>> asked;                  // id and version
    std::unordered_map<uint32_t, std::shared_ptr<Sprite>> sprites;  // of the blobs

    const MarkBlob* Find(uint32_t id) const;
    std::shared_ptr<Sprite> SpriteOf(uint32_t id, uint16_t version) const;
    bool Store(uint32_t id, const MarkBlob& blob);  // whether it is an image
    bool ShouldAsk(uint32_t id, uint16_t version);  // and remembers that it was asked for
    void Forget(uint32_t id);                       // it may be asked for again
  };

  Marks _clans, _players;
  void AskAgain();
  EndsWith _connection{GameScope::Connection, [this] { AskAgain(); }};  // the answers were lost with it
  EndsWith _server{GameScope::Server, [this] { Clear(); }};  // another one has other clans under the same ids
};
