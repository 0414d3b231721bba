// Merges the skinned parts of another player's body into one renderer.
//
//   auto& skin = avatar.Need<QelCrowdSkin>();
//   skin.TryCombine(parts);
//   skin.ShowShadows(true);   // while the player is near
//   skin.Restore();           // before his parts change
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

class QelCrowdSkin : public Component {
 public:
  bool TryCombine(std::span<const Ref<SkinnedRenderer>> sources);  // true when a combined skin is in place afterwards
  void ShowShadows(bool);                                          // as its parts do; at first it has none
  void Restore();
  bool Active() const { return _active; }

 private:
  bool _active = false;
  Ref<SkinnedRenderer> _merged;
  std::vector<Ref<SkinnedRenderer>> _hidden;
};
