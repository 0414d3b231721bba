// QelRemotePlayerVisualPool: keeps the bodies of players who have left for the next ones of the same avatar.
//
//   QelRemotePlayerVisualPool::Release(body);
//   QelOtherPlayer* again = QelRemotePlayerVisualPool::TryAcquire("el_rm", &parent);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelOtherPlayer;

namespace QelRemotePlayerVisualPool {

inline constexpr size_t MaxPerAvatar = 12;

QelOtherPlayer* TryAcquire(std::string_view avatarId, Node* parent);  // the one parked last
void Release(QelOtherPlayer&);                                        // destroys it when there is no room
void Clear();
int Count();
Node& Root();

}  // namespace QelRemotePlayerVisualPool
