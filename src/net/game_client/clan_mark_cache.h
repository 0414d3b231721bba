#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/clan_records.h"
#include "net/records/game_scope.h"

class QelGameClient;
namespace engine {
struct Sprite;
}

// The marks of clans and players: each is asked for once, kept as it came, and made into a picture once. Main thread
// only.
class QelClanMarkCache {
 public:
  using MarkBlob = QelTovriksPackets::MarkBlob;

  static QelClanMarkCache& Current();
  QelClanMarkCache();

  Event<> Changed;  // a new picture is there

  void Store(const MarkBlob& blob);
  const MarkBlob* TryGetClan(uint16_t clanId) const { return _clans.Find(clanId); }
  const MarkBlob* TryGetPlayer(uint32_t playerId) const { return _players.Find(playerId); }
  // None unless the mark has come in just this version.
  std::shared_ptr<Sprite> TryGetClanSprite(uint16_t clanId, uint16_t markVersion) const {
    return _clans.Picture(clanId, markVersion);
  }
  std::shared_ptr<Sprite> TryGetPlayerSprite(uint32_t playerId, uint16_t markVersion) const {
    return _players.Picture(playerId, markVersion);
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
    std::unordered_set<uint32_t> asked;
    std::unordered_map<uint64_t, std::shared_ptr<Sprite>> pictures;  // by id and version

    const MarkBlob* Find(uint32_t id) const;
    std::shared_ptr<Sprite> Picture(uint32_t id, uint16_t version) const;
    bool Store(uint32_t id, const MarkBlob& blob);  // whether it is a picture
    bool ShouldAsk(uint32_t id, uint16_t version);  // and remembers that it was asked for
  };

  Marks _clans, _players;
  Token _scope;
};
