// QelWeaponGlowApplier: puts the glows that the item tables name onto the weapons in a body's hands.
//
//   QelWeaponGlowApplier::Apply(body, rightItem, leftItem, rightPlug, leftPlug);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelWeaponGlowApplier {

inline constexpr std::string_view GlowRh = "Glow_RH";
inline constexpr std::string_view GlowLh = "Glow_LH";
inline constexpr uint8_t ItemClassStaff = 110;

// The effects of one item; 0 where it has none.
struct WeaponFx {
  int Ext = 0;  // its table of variants
  int32_t Main = 0;
  int32_t Tail = 0;
  int32_t Hit = 0;
  std::string File;  // of the main glow
};

WeaponFx Resolve(uint32_t itemId);
inline int32_t ResolveGlowFx(uint32_t itemId) { return Resolve(itemId).Main; }
inline int32_t ResolveHitFx(uint32_t itemId) { return Resolve(itemId).Hit; }

void Apply(Node& avatar, uint32_t rhItemId, uint32_t lhItemId, Node* rhPlug, Node* lhPlug);  // none: it is looked for
void Clear(Node& avatar);
void SetHidden(Node& root, bool hidden);

}  // namespace QelWeaponGlowApplier

// Where an effect sits on a weapon, and how large.
struct QelWeaponFxPivot {
  static constexpr float DefaultScale = 0.48f;
  Vec3 pos{0};
  float scale = DefaultScale;
};

// No pivots are stored with the content: each comes from the mesh of the weapon's glow plane.
namespace QelWeaponFxPivotTable {

inline constexpr float AuthoredBoxLong = 0.78f;  // the longest side of a plane that has the scale 1

std::string_view StemFromPlug(const Node& plug);
std::optional<QelWeaponFxPivot> TryGet(std::string_view stem);
QelWeaponFxPivot FromBounds(const Box&);

}  // namespace QelWeaponFxPivotTable
