/*
 * Parks bodies by avatar id under an inactive root and hands them out again, the latest first.
 * Release either parks a body or destroys it, so the caller must not go on using it. TryAcquire
 * takes a body off the list before returning it, so no body is handed out twice.
 */
#include "world/units/remote_player_visual_pool.h"

#include "engine/base/text.h"
#include "engine/scene/scenes.h"
#include "world/avatar/remote/other_player.h"

namespace {
TextMap<std::vector<Ref<QelOtherPlayer>>> parked;  // by avatar id
}  // namespace

Node& QelRemotePlayerVisualPool::Root() {
  static Ref<Node> root;
  if (root) return *root;
  root = Node::Create("UPC_Pool");
  root->SetActive(false);
  Scenes::Keep(*root);
  return *root;
}

QelOtherPlayer* QelRemotePlayerVisualPool::TryAcquire(std::string_view avatarId, Node* parent) {
  const auto found = parked.find(avatarId);
  if (found == parked.end()) return nullptr;
  for (auto& bodies = found->second; !bodies.empty();) {
    QelOtherPlayer* body = bodies.back().get();
    bodies.pop_back();
    // A parked body may have been destroyed meanwhile; its empty reference is dropped and the next
    // one tried.
    if (!body) continue;
    body->node().SetParent(parent);
    body->node().SetActive(true);
    return body;
  }
  return nullptr;
}

void QelRemotePlayerVisualPool::Release(QelOtherPlayer& body) {
  const std::string avatarId = body.AvatarId;
  // The order matters: a body without an avatar id is destroyed without being prepared, and the
  // room is checked last.
  if (avatarId.empty() || !body.PrepareForPool() || parked[avatarId].size() >= MaxPerAvatar)
    return Destroy(body.node());
  body.node().SetActive(false);
  body.node().SetParent(&Root());
  parked[avatarId].push_back(body);
}

void QelRemotePlayerVisualPool::Clear() {
  // The map is emptied first, so nothing can be acquired from it while the bodies are destroyed.
  for (const auto& [avatarId, bodies] : std::exchange(parked, {}))
    for (const auto& body : bodies)
      if (body) Destroy(body->node());
}

int QelRemotePlayerVisualPool::Count() {
  size_t count = 0;
  for (const auto& [avatarId, bodies] : parked) count += bodies.size();
  return int(count);
}
