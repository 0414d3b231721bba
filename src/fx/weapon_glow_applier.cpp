/*
 * Works out from an item's table rows which glow it has and attaches that glow to the weapon in
 * each hand. Apply removes the old glows, does the right hand and then the left, and finally
 * follows the player's setting for hiding them. Glows are found again by their node names alone,
 * so Clear and SetHidden depend on the name that AttachHand gives. The pivot functions at the end
 * are separate: they derive a place and a scale from the bounds of a mesh.
 */
#include "fx/weapon_glow_applier.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "boot/settings.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/render/renderer.h"
#include "fx/fx_bundle.h"
#include "fx/fx_table.h"
#include "fx/fx_weapon_glow.h"
#include "kit/walk.h"
#include "model/items/item_database.h"
#include "model/items/plug_catalog.h"
#include "world/avatar/body/chr_body_mark.h"

using namespace QelWeaponGlowApplier;

namespace {

// Staffs have three glows, ten ids apart: fire, ice and lightning.
std::optional<int32_t> ElementalGlow(const QelItemBasic& basic, const QelItemExt& ext) {
  if (basic.DwEffectID2 < 1000 || ext.NEffectID == 0) return std::nullopt;
  // The glow's id is the number without its last three digits: 5012345 gives 5012. A staff that
  // does mostly ice damage then gets 5022, and one that does mostly lightning 5032.
  const auto first = int32_t(basic.DwEffectID2 / 1000);
  if (basic.ByClass != ItemClassStaff) return ext.DwBaseID == 0 ? std::optional(first) : std::nullopt;
  // Lightning must beat both others and ice must beat fire, so a tie between ice and lightning
  // goes to ice, and three equal values go to fire.
  if (ext.ByDamageThuner > std::max(ext.ByDamageFire, ext.ByDamageIce)) return first + 20;
  return ext.ByDamageIce > ext.ByDamageFire ? first + 10 : first;
}

// Takes 64 bits so that adding to the largest 32-bit id can't overflow before the check.
int32_t IfInTable(int64_t fxId) { return fxId <= INT32_MAX && QelFxTable::Find(int32_t(fxId)) ? int32_t(fxId) : 0; }

std::vector<Ref<Node>> GlowsBelow(Node& root) {
  // Collected first, so that callers can destroy the nodes without disturbing the walk.
  std::vector<Ref<Node>> glows;
  EachBelow(root, [&](Node& node) {
    if (node.Name() == GlowRh || node.Name() == GlowLh) glows.push_back(node);
  });
  return glows;
}

Node* FindPlug(Node& avatar, bool right) {
  Node* found = nullptr;
  avatar.Each<QelHandPlug>([&](QelHandPlug& plug) {
    if (!found && plug.Right == right) found = &plug.node();
  });
  if (found) return found;
  const std::string_view prefix = right ? "Plug_RH_" : "Plug_LH_";
  Node* last = nullptr;
  const auto hasMesh = [&](Node& node) {
    if (!BeginsFold(node.Name(), prefix)) return false;
    // Remembered in case no node with this prefix has a mesh of its own; the last one seen then
    // serves as the plug.
    last = &node;
    return bool(node.Get<MeshRenderer>());
  };
  found = FirstBelow(avatar, hasMesh);
  return found ? found : last;
}

void AttachHand(Node& avatar, uint32_t itemId, bool right, Node* plug) {
  if (itemId == 0) return;
  if (!plug) plug = FindPlug(avatar, right);
  if (!plug) return;
  Node* plane = QelFxWeaponGlow::FindPlane(*plug);
  // This comes before the check for a usable glow, so the bare plane is hidden even on a weapon
  // that gets none.
  if (plane) plane->Each<Renderer>([](Renderer& renderer) { renderer.SetEnabled(false); });
  const WeaponFx fx = Resolve(itemId);
  const bool usable = QelFxTable::LoadPrefab(fx.File);
  if (QelMobilePerf::VerboseLog)
    LogInfo("[Glow] item={} ext={} main={} tail={} hit={} file='{}' node='{}' prefab={}", itemId, fx.Ext, fx.Main,
            fx.Tail, fx.Hit, fx.File, plane ? plane->Name() : "yok", usable ? "var" : "yok");
  if (!usable || !plane) return;
  // A missing tail doesn't stop the main glow; it is attached with 0 as its tail.
  const int32_t tail = QelFxTable::LoadPrefab(fx.Tail) ? fx.Tail : 0;
  QelFxWeaponGlow::Attach(*plane, fx.Main, tail)->node().SetName(right ? GlowRh : GlowLh);
}

}  // namespace

WeaponFx QelWeaponGlowApplier::Resolve(uint32_t itemId) {
  if (itemId == 0) return {};
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Basic || !item.Ext) return {};
  WeaponFx fx{.Ext = item.Basic->ByExtIndex,
              .Main = ElementalGlow(*item.Basic, *item.Ext).value_or(std::max(item.Ext->NEffectID, 0))};
  if (fx.Main < 1) return fx;
  if (const QelFxEffectRow* row = QelFxTable::Find(fx.Main)) fx.File = row->File;
  fx.Tail = IfInTable(int64_t(fx.Main) + 1);
  fx.Hit = IfInTable(int64_t(fx.Main) + 2);
  return fx;
}

void QelWeaponGlowApplier::Apply(Node& avatar, uint32_t rhItemId, uint32_t lhItemId, Node* rhPlug, Node* lhPlug) {
  Clear(avatar);
  AttachHand(avatar, rhItemId, true, rhPlug);
  AttachHand(avatar, lhItemId, false, lhPlug);
  // Comes last so that the glows just attached follow the setting too.
  SetHidden(avatar, QelSettings::HideWeaponFX);
}

void QelWeaponGlowApplier::Clear(Node& avatar) {
  for (const Ref<Node>& glow : GlowsBelow(avatar))
    if (glow) Destroy(*glow);
}

void QelWeaponGlowApplier::SetHidden(Node& root, bool hidden) {
  for (const Ref<Node>& glow : GlowsBelow(root)) glow->SetActive(!hidden);
}

std::string_view QelWeaponFxPivotTable::StemFromPlug(const Node& plug) {
  const std::string_view name = plug.Name();
  // The short prefix must stay last, or "Plug_RH_sword" would give "RH_sword".
  for (const std::string_view prefix : {"Plug_RH_", "Plug_LH_", "Plug_"})
    if (BeginsFold(name, prefix)) return name.substr(prefix.size());
  return name;
}

std::optional<QelWeaponFxPivot> QelWeaponFxPivotTable::TryGet(std::string_view stem) {
  if (stem.empty()) return std::nullopt;
  auto mesh = QelPlugCatalog::TryGetFxMesh(stem);
  if (!mesh) mesh = QelPack::Load<Mesh>(fmt::format("Chr/Plugs/{}/fx_mesh", stem));
  if (!mesh || mesh->bounds.Empty()) return std::nullopt;
  return FromBounds(mesh->bounds);
}

QelWeaponFxPivot QelWeaponFxPivotTable::FromBounds(const Box& bounds) {
  const Vec3 size = bounds.Size();
  const float longest = std::max({size.x, size.y, size.z});
  // A plane 1.56 long gets the scale 2, as 1.56 / 0.78. One with hardly any extent gets the
  // default.
  return {.pos = bounds.Center(),
          .scale = longest > 1e-4f ? longest / AuthoredBoxLong : QelWeaponFxPivot::DefaultScale};
}
