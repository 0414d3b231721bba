/*
 * Keeps the marks of clans and of players in two like tables and has the client ask the server for
 * those that are missing. The Ensure calls send a request only if ShouldAsk lets them; the answer
 * comes back through Store, which makes the sprite, and Changed then tells listeners to look
 * again. A blob that isn't Ok leaves the tables as they were.
 */
#include "net/game_client/clan_mark_cache.h"

#include "engine/base/log.h"
#include "net/game_client/game_client.h"
#include "net/records/clan_mark_decoder.h"

QelClanMarkCache& QelClanMarkCache::Current() {
  static QelClanMarkCache cache;
  return cache;
}

void QelClanMarkCache::AskAgain() {
  // Blobs and sprites stay, so marks already here are still not asked for; only the memory of
  // requests goes.
  for (Marks* marks : {&_clans, &_players}) {
    marks->awaited.clear();
    marks->asked.clear();
  }
}

void QelClanMarkCache::Store(const MarkBlob& blob) {
  if (!blob.Ok()) return;
  const bool isClan = blob.Type == 0;
  const bool shown = isClan ? _clans.Store(blob.TovrikId, blob) : _players.Store(blob.PlayerId, blob);
  if (isClan)
    LogInfo("[ClanMark] clan={} ver={} bytes={} sprite={}", blob.TovrikId, blob.MarkVersion, blob.Raw.size(),
            int{shown});
  if (shown) Changed();
}

void QelClanMarkCache::Ensure(QelGameClient* client, uint16_t clanId, uint16_t markVersion) {
  if (client && markVersion != 0 && _clans.ShouldAsk(clanId, markVersion)) client->SendTovriksMarkReq(clanId);
}

void QelClanMarkCache::EnsureClan(QelGameClient* client, uint16_t clanId, uint16_t markVersion) {
  if (client && _clans.ShouldAsk(clanId, markVersion)) client->SendTovriksMarkReq(clanId);
}

void QelClanMarkCache::EnsurePlayer(QelGameClient* client, uint32_t playerId, uint16_t markVersion) {
  if (client && markVersion != 0 && _players.ShouldAsk(playerId, markVersion))
    client->SendTovriksPersonalMarkReq(playerId);
}

void QelClanMarkCache::Invalidate(uint16_t clanId) { _clans.Forget(clanId); }

void QelClanMarkCache::Clear() { _clans = _players = {}; }

const QelClanMarkCache::MarkBlob* QelClanMarkCache::Marks::Find(uint32_t id) const {
  const auto found = blobs.find(id);
  return found == blobs.end() ? nullptr : &found->second;
}

std::shared_ptr<Sprite> QelClanMarkCache::Marks::SpriteOf(uint32_t id, uint16_t version) const {
  const MarkBlob* blob = id != 0 && version != 0 ? Find(id) : nullptr;
  if (!blob || blob->MarkVersion != version) return nullptr;
  const auto found = sprites.find(id);
  return found == sprites.end() ? nullptr : found->second;
}

bool QelClanMarkCache::Marks::Store(uint32_t id, const MarkBlob& blob) {
  // A new id in a full table pushes out whichever entry the map lists first, not the oldest;
  // replacing a mark drops none.
  if (blobs.size() >= kMostMarks && !blobs.contains(id)) Forget(blobs.begin()->first);
  blobs[id] = blob;
  awaited.erase(id);
  sprites[id] = QelClanMarkDecoder::ToSprite(blob.Raw);
  return sprites[id] != nullptr;
}

bool QelClanMarkCache::Marks::ShouldAsk(uint32_t id, uint16_t version) {
  const MarkBlob* blob = Find(id);
  const bool known = blob && (version == 0 || blob->MarkVersion == version);
  // One request an id may be out: while clan 7 waits for version 3, version 4 is refused, and can
  // be asked for once Store has taken 7 from awaited.
  if (id == 0 || known || awaited.contains(id)) return false;
  if (asked.size() >= kMostMarks) asked.clear();
  if (awaited.size() >= kMostMarks) awaited.clear();
  // A pair that was asked for before isn't asked for twice, even if another version came.
  if (!asked.emplace(id, version).second) return false;
  awaited.insert(id);
  return true;
}

void QelClanMarkCache::Marks::Forget(uint32_t id) {
  blobs.erase(id);
  sprites.erase(id);
  awaited.erase(id);
  std::erase_if(asked, [id](const auto& mark) { return mark.first == id; });
}
