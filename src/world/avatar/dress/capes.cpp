/*
 * Decides which cape a player shows and builds it on the body. The choice weighs the cape in the
 * clan look against those of the nation and the zone, then against the clan's grade. Building
 * reads the cape's table row, turns it into a mesh stem and texture names, hangs the model on a
 * joint, gives it a material and tries to add cloth. Chaos capes skip the table and the grade and
 * share the building steps.
 */
#include "world/avatar/dress/capes.h"

#include "boot/content.h"
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "data/rows/zone_rows.h"
#include "data/tovriks_cape_table.h"
#include "engine/gpu/texture.h"
#include "kit/guarded.h"
#include "kit/pick.h"
#include "model/items/item_glb.h"
#include "net/session/new_char_stats.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/cape_cloth.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace Dress {

namespace {

constexpr uint8_t kVaRevad = 2;
constexpr int kUsualCapeJoint = 13;
constexpr int kChaosFamily = 2;

// The cape for low levels comes before the one of the zone. It needs cape type 0 and a level other
// than 0, whereas the zone's cape replaces personal ones as well.
int16_t ResolveDisplayedCapeId(const ClanLook& look, int zoneId) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  if (look.capeId == kNoCape || !db) return look.capeId;
  const GAME_SETTINGS* settings = db->m_pGameSettings.get();
  if (settings && look.level != 0 && look.level <= settings->m_bVuviTovrikLevel && look.capeType == 0)
    return look.nation == kVaRevad ? settings->m_bVaRevadCapeID : settings->m_bRizadCapeID;
  const TABLE_ZONES* zone = zoneId >= 1 ? db->m_ZonesArray.Find(uint32_t(zoneId)) : nullptr;
  if (!zone) return look.capeId;
  const int16_t ofZone = look.nation == kVaRevad ? zone->sCustomVaRevadCapeID : zone->sCustomRizadCapeID;
  // -1 in the zone's row means that the zone has no cape of its own.
  return ofZone == -1 ? look.capeId : ofZone;
}

// All that makes one cape.
struct Cloak {
  std::string stem;
  std::string cloth;  // this and the next two: names of textures, empty for none
  std::string overlay;
  std::string emission;
  CapeColor color;
  bool gravity = true;
};

// An empty name gives null without a load, which is how a cape goes without an overlay or
// emission.
std::shared_ptr<Texture> LoadCloakPng(std::string_view folder, std::string_view file) {
  if (file.empty()) return nullptr;
  return QelContent::Load<Texture>(fmt::format("{}Cloak/{}/{}.png", QelItemGlb::Folder, folder, file));
}

// Made anew for each cape, because the tint belongs to the wearer. The two flags are set only once
// their texture has loaded, so a missing file costs the cape that layer and not the rest.
std::shared_ptr<Material> MakeCloakMaterial(const Cloak& cloak) {
  auto material = Material::Make("Custom/QEL_Cloak");
  material->Set("_MainTex", LoadCloakPng("Texture", cloak.cloth));
  material->Set("_Color", cloak.color.Tint());
  if (auto overlay = LoadCloakPng("OverlayTexture", cloak.overlay)) {
    material->Set("_Overlay", std::move(overlay));
    material->Set("_HasOverlay", 1.f);
  }
  if (auto emission = LoadCloakPng("Texture/emissive", cloak.emission)) {
    material->Set("_EmissionTex", std::move(emission));
    material->Set("_HasEmission", 1.f);
  }
  return material;
}

void TintCape(Node& cape, const std::shared_ptr<Material>& material) {
  cape.Each<Renderer>([&](Renderer& renderer) {
    // Renderers without a first material are left alone, neither tinted nor hidden.
    if (renderer.shared.empty() || !renderer.shared.front()) return;
    const bool shown = !ContainsAny(renderer.node().Name(), {"collision_skin", "_fx"});
    if (shown) renderer.shared.front() = material;
    SetShown(renderer, shown);
  });
}

// The joint named by the model comes first, then the usual one, then the chest. The last lookup
// ends at the body itself, so there is a node in every case.
Node& CapeJoint(Node& body, const Bones& bones, const Template& model) {
  for (int index : {QelItemGlb::WeaponJoint(model.Source()), kUsualCapeJoint})
    if (const auto joint = QelChrBody::FindJoint(body, index)) return *joint;
  return FindChestTransform(body, bones);
}

bool AttachCapeMesh(Node& body, const Bones& bones, const Cloak& cloak) {
  const auto model = bones.empty() ? nullptr : QelItemGlb::TryLoad(cloak.stem);
  if (!model) return false;
  Node& cape = Attach(*model, CapeJoint(body, bones, *model), fmt::format("{}{}", kCapePrefix, cloak.stem));
  Place(cape, body, Vec3(0));
  HideCollisionSkin(cape);
  const auto material = MakeCloakMaterial(cloak);
  TintCape(cape, material);
  const auto nameOf = [&](PropertyId slot) {
    return material->GetTexture(slot) ? material->GetTexture(slot)->name : "-";
  };
  LogInfo("[Cape] stem='{}' tex='{}' overlay={} emissive={} gravity={} color={},{},{} hit", cloak.stem, cloak.cloth,
          nameOf("_Overlay"), nameOf("_EmissionTex"), Truth(cloak.gravity), cloak.color.r, cloak.color.g,
          cloak.color.b);
  // Cloth is an extra: the cape is already in place, and the result is true whether or not it
  // could be added.
  Guarded("[Cape] Cloth skipped", [&] { AddCapeCloth(cape, cloak.gravity); });
  return true;
}

// Adding 100 keeps the result between 0 and 99 for negative ids too: 512 gives 12 and -1 gives 99.
int CapeMod100(int capeId) { return (capeId % 100 + 100) % 100; }

std::string EmissionOf(const ClanLook& look) {
  const bool personal = look.capeType == kPersonalCape;
  const auto* animation = QelTovriksCapeTable::TryAnim(look.capeAnim, personal);
  // A NoiseId of 0 stands for no emission; any other is, as a decimal number, the name of the
  // texture.
  if (!animation || animation->NoiseId == 0) return "";
  // Too low a grade takes away the glow of a clan's cape but not the cape.
  const bool allowed = personal || QelTovriksCapeTable::GradeAllows(look.clanGrade, animation->ClanGrade);
  return allowed ? std::to_string(animation->NoiseId) : "";
}

}  // namespace

int16_t PickWornCapeId(const ClanLook& look, int zoneId, bool inClan) {
  const auto gradeOk = [&](int16_t capeId) {
    return QelTovriksCapeTable::TryActive(capeId, look.clanGrade) != nullptr;
  };
  const int16_t shown = ResolveDisplayedCapeId(look, zoneId);
  // Personal capes and players outside a clan skip the grade check. For the others it also covers
  // a cape put in by nation or zone; if that one fails, the player's own cape gets a try before
  // none is shown.
  if (look.capeType == kPersonalCape || shown == kNoCape || !inClan || gradeOk(shown)) return shown;
  if (gradeOk(look.capeId)) return look.capeId;
  LogInfo("[Cape] grade={} shown={} packet={} hidden", look.clanGrade, shown, look.capeId);
  return kNoCape;
}

std::string ResolveCloakStem(int modelFamily, std::string_view avatarId) {
  constexpr std::string_view kFamilies[] = {"vuvi_cloak_0", "cloak_0", "cloak_1", "cloak_2"};
  const uint8_t race = QelNewCharStats::InferRaceFromAvatarId(avatarId);
  if (race == 0 || modelFamily < 0 || modelFamily >= int(std::size(kFamilies))) return "";
  // The race follows as two digits, so family 2 and race 3 give "cloak_103", and family 0 gives
  // "vuvi_cloak_003".
  return fmt::format("{}{:02}", kFamilies[modelFamily], race);
}

// The last two digits of a cape's id name its cloth, those before them its pattern.
void AttachTableCape(Node& body, const Bones& bones, std::string_view avatarId, const ClanLook& look, bool gradeCheck) {
  const bool personal = look.capeType == kPersonalCape;
  const auto* cape = QelTovriksCapeTable::TryGet(look.capeId, personal);
  if (!cape) {
    // Id 0 is passed over silently; other ids that the table lacks are logged.
    if (look.capeId != 0) LogInfo("[Cape] id={} type={} table miss", look.capeId, look.capeType);
    return;
  }
  if (!personal && gradeCheck && !QelTovriksCapeTable::GradeAllows(look.clanGrade, cape->ClanGrade))
    return LogInfo("[Cape] id={} grade={} need<={} hidden", look.capeId, look.clanGrade, cape->ClanGrade);
  // Id 512 gives cloth "cloak_c_12" and overlay "cloak_m_05". Up to 99 there is no overlay, so id
  // 7 is just "cloak_c_07".
  const Cloak cloak{.stem = ResolveCloakStem(cape->CapeType, avatarId),
                    .cloth = fmt::format("cloak_c_{:02}", CapeMod100(cape->Id)),
                    .overlay = cape->Id > 99 ? fmt::format("cloak_m_{:02}", cape->Id / 100) : "",
                    .emission = EmissionOf(look),
                    .color = look.capeColor,
                    .gravity = cape->UseGravity};
  if (!AttachCapeMesh(body, bones, cloak))
    LogInfo("[Cape] id={} %100={} /100={} sell={} stem='{}' miss", cape->Id, CapeMod100(cape->Id), cape->Id / 100,
            cape->CapeType, cloak.stem);
}

void AttachChaosCape(Node& body, const Bones& bones, std::string_view avatarId, CapeColor color) {
  // Emission stays empty and gravity keeps its default, true.
  const Cloak cloak{
      .stem = ResolveCloakStem(kChaosFamily, avatarId),
      .cloth = "cloak_c_01",
      .overlay = "cloak_m_04",
      .color = color,
  };
  if (!AttachCapeMesh(body, bones, cloak))
    LogInfo("[Cape] chaos stem='{}' tex='{}' overlay='{}' miss", cloak.stem, cloak.cloth, cloak.overlay);
}

// Relies on the name that AttachCapeMesh gives the cape, prefix first, so the two must change
// together.
bool BelongsToCape(const Node& node) { return node.Name().starts_with(kCapePrefix) || node.Name() == kChestCapsule; }

}  // namespace Dress
