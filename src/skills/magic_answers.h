// What the server says of skills and blows, shown on the bodies of those who cast and are hit.
//
//   if (const Ref<Node> body = QelMagicAnswers::FindActor(magic.CasterId)) LookAt(*body);
//   QelMagicAnswers::Show(magic);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelMagicPacket;

namespace QelMagicAnswers {

Ref<Node> FindActor(int16_t serverId);   // a unit, a player or the own character
void Show(const QelMagicPacket& magic);  // what others cast
void ShowHit(Ref<Node> attacker, Ref<Node> target);

}  // namespace QelMagicAnswers
