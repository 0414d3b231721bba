// Merges the skinned parts of a distant player's body into one renderer.
//
//   auto& skin = avatar.Need<QelCrowdSkin>();
//   skin.TryCombine(parts);   // when the player has gone far away
//   skin.Restore();           // when he is near again, and before his parts change
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

class QelCrowdSkin : public Component {
 public:
  bool TryCombine(std::span<const Ref<SkinnedRenderer>> sources);  // true when a combined skin is in place afterwards
  void Restore();
  bool Active() const { return _active; }

 private:
  bool _active = false;
  Ref<Node> _host;
  std::vector<Ref<SkinnedRenderer>> _hidden;
};
