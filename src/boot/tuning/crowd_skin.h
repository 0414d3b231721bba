// Merges the skinned parts of another player's body into one renderer.
//
//   auto& skin = avatar.Need<QelCrowdSkin>();
//   skin.TryCombine(parts);
//   skin.SetNear(true);   // while the player is near
//   skin.Restore();       // before his parts change
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

class QelCrowdSkin : public Component {
 public:
  bool TryCombine(std::span<const Ref<SkinnedRenderer>> sources);  // true when a combined skin is in place afterwards
  void SetNear(bool);                                              // then it has shadows as its parts do
  void Restore();
  bool Active() const { return _active; }
  bool Near() const { return _near; }
  Ref<SkinnedRenderer> Merged() const { return _merged; }
  std::span<const Ref<SkinnedRenderer>> Parts() const { return _hidden; }  // that are merged now

 private:
  bool _active = false;
  bool _near = false;
  Ref<SkinnedRenderer> _merged;
  std::vector<Ref<SkinnedRenderer>> _hidden;
};
