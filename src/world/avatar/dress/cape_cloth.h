// Makes a cape swing: its top fifth is pinned, three capsules keep it out of the body, and a light wind pushes it.
//
//   Dress::AddCapeCloth(cape, row.UseGravity);
#pragma once
#include "engine/render/cloth.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace Dress {

inline constexpr std::string_view kChestCapsule = "CapeColChest";

bool AddCapeCloth(Node& cape, bool gravity);  // to its largest mesh; whether that has a cloth afterwards
std::vector<Cloth::Coefficient> CapePins(const Mesh& mesh);

}  // namespace Dress

// Keeps a cape fluttering while its wearer stands still.
class QelCapeWind : public Component {
 public:
  bool Gravity = false;  // a heavy cape

  void Started();
  void Update();

 private:
  Ref<Cloth> _cloth;
  double _time = 0;
  Vec3 _lastPos{0};
};
