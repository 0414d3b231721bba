/*
 * Builds the own character's body, sets it on the ground and keeps its looks in step with the
 * player's state. SpawnPlayer has to come first, since it chooses the avatar and makes the body
 * that the other methods work on; PlaceOnTerrain can then give it the spawn place and put the
 * camera behind it. Later changes redress this body, or swap it for another when race and class
 * resolve to a different avatar. While LocalPlayer is empty, the refreshes do nothing.
 */
#include "boot/settings.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "fx/fx_mgr.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/zones/enter_game_context.h"
#include "model/zones/zone_catalog.h"
#include "net/records/game_scope.h"
#include "net/records/ingress_state.h"
#include "net/session/new_char_stats.h"
#include "skills/skill_transform.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/dress/player_equip_applier.h"
#include "world/avatar/remote/other_player.h"
#include "world/avatar/remote/stealth_visual.h"
#include "world/nameplates/nameplate.h"
#include "world/orbit_camera.h"
#include "world/units/character_ground_snap.h"
#include "world/units/local_player.h"
#include "world/world_bootstrap.h"

namespace {

QelPlayerState& Player() { return QelPlayerState::Current(); }

// Joined into one string, so that a single comparison shows whether any of these values has
// changed. Level is among them: going from 59 to 60 alters the last field only, and that already
// redresses the character.
std::string ClanVisualSig(const QelPlayerState& state) {
  return fmt::format("{}|{}|{}|{}|{}|{},{},{}|{}", state.TovriksId, state.TovriksName, state.CapeId, state.TovriksGrade,
                     state.TovriksRank, state.CapeR(), state.CapeG(), state.CapeB(), state.Level);
}

// With the body at the origin and facing (0, 0, 1), the focus is (0, 1.4, 0) and the camera goes
// to (0, 2.4, -7). The position is set first because the rotation is worked out from it.
void PlaceBehind(Node& camera, const Node& body) {
  const Vec3 focus = body.WorldPos() + Vec3(0, 1.4f, 0);
  camera.SetWorldPos(focus - body.Forward() * 7.f + Vec3(0, 1, 0));
  camera.SetWorldRot(LookRotation(focus - camera.WorldPos()));
}

// The body that the character has now, or had when it was last here. The hall's list may be older than a change of
// body.
std::string AvatarFor(const QelEnterGameContext& context) {
  if (Player().HasMyInfo) return std::string(QelNewCharStats::ResolveAvatarId(Player().Race, Player().ClassId));
  if (!context.AvatarId.empty()) return context.AvatarId;
  return context.NationId == 2 ? "el_rm_wa" : "ka_at_wa";
}

// What a new body takes over from the last one: where it stands and how, and from where the player looks at it.
class Bearing {
 public:
  // Copies plain values, so it stays usable after the last body is destroyed, but it has to be
  // made before that.
  explicit Bearing(const QelLocalPlayer& player)
      : _place(player.node().WorldPos()),
        _facing(player.node().WorldRot()),
        _runs(player.IsRunning()),
        _sits(player.IsSitting()) {
    if (const auto* camera = CameraMMO::Instance()) {
      _yaw = camera->Yaw();
      _pitch = camera->Pitch();
      _distance = camera->distance;
    }
  }

  void GiveTo(QelLocalPlayer& player) const {
    player.node().SetWorldPos(_place);
    player.node().SetWorldRot(_facing);
    player.SetRunning(_runs);
    if (_sits) player.Anim()->TakeStance(true);
    if (auto* camera = CameraMMO::Instance()) {
      // The camera is turned by a difference: with 90 saved and 30 now, it adds 60.
      camera->AddYaw(_yaw - camera->Yaw());
      camera->AddPitch(_pitch - camera->Pitch());
      camera->distance = _distance;
    }
  }

 private:
  Vec3 _place;
  Quat _facing;
  bool _runs, _sits;
  float _yaw = 0, _pitch = 0, _distance = 0;
};

// The colours of names depend on the own character's nation, clan and party.
void RefreshNameplates() {
  for (QelTargetable* unit : QelTargetable::Live()) {
    const auto plate = unit->node().Get<QelNameplate>();
    // The own plate is left out; OnLocalPlayerStateChanged syncs it separately.
    if (!plate || unit->node().Get<QelLocalPlayer>()) continue;
    if (const auto other = unit->node().Get<QelOtherPlayer>())
      plate->SetOtherPlayer(other->DisplayName, other->Nation, other->ClanLabel());
    else
      plate->SetNpc(unit->DisplayName, unit->ServerIsTarget(), unit->Nation);
  }
}

}  // namespace

void QelWorldBootstrap::SpawnPlayer(const QelEnterGameContext& context) {
  // The last body goes before the new one is made, so a failure below leaves the character without
  // any.
  if (LocalPlayer) Destroy(*LocalPlayer);
  _avatarId = AvatarFor(context);
  LocalPlayer = QelChrBody::Instantiate(_avatarId, nullptr);
  if (!LocalPlayer) return LogError("[World] Node character missing for '{}'", _avatarId);
  Node& body = *LocalPlayer;
  body.SetName("Player_" + context.CharacterName);
  Scenes::Keep(body);
  if (auto hallAvatar = body.Get<QelChrSelectAvatar>()) Destroy(*hallAvatar);
  QelNameplate::Ensure(body).SetLocalPlayer(Player().Name.empty() ? context.CharacterName : Player().Name,
                                            Player().TovriksId >= 1 ? Player().TovriksName : "");
  RefreshLocalAppearance();  // an emblem hangs above the name
  body.Need<QelLocalPlayer>().Bind(WorldCamera.get(), QelZoneCatalog::AnimSetForAvatar(_avatarId));
  QelSkillTransform::ShowLocal();
}

void QelWorldBootstrap::PlaceOnTerrain(const QelEnterGameContext& context) {
  if (!LocalPlayer) return;
  Node& body = *LocalPlayer;
  body.SetWorldPos({context.SpawnX, 0, context.SpawnZ});
  body.SetWorldRot(Yaw(180));
  QelCharacterGroundSnap::PlaceOnGround(body, context.SpawnX, context.SpawnZ, context.SpawnY);
  if (auto player = body.Get<QelLocalPlayer>()) {
    player->ResnapToGround();
    // Comes after the snap to the spawn place, so a pending respawn wins over it, and before the
    // camera, which thus stands behind the final position.
    if (auto respawn = QelIngressState::Current().TryTakeRegene()) player->ApplyRegeneTeleport(*respawn);
  }
  if (WorldCamera) PlaceBehind(WorldCamera->node(), body);
}

void QelWorldBootstrap::RefreshLocalAppearance() {
  if (!LocalPlayer) return;
  // The hide settings are read anew at each call, so a change to one shows only after the next
  // refresh.
  QelPlayerEquipApplier::ApplyFromPlayer(
      *LocalPlayer, _avatarId, Player().Race, Player().Equipped, true, Player().Cospre,
      {.wings = QelSettings::HideMyWings, .pathos = QelSettings::HideMyPathos, .fairy = QelSettings::HideMyFairy});
  QelPlayerEquipApplier::ApplyFaceHair(*LocalPlayer, _avatarId, Player().Face, Player().Hair);
}

void QelWorldBootstrap::RefreshPlayerEquipment() {
  RefreshLocalAppearance();
  QelStealthVisual::SyncLocal();
}

void QelWorldBootstrap::RefreshWornCape() {
  if (LocalPlayer) QelPlayerEquipApplier::ApplyClanVisuals(*LocalPlayer, _avatarId, Player());
}

void QelWorldBootstrap::RefreshLocalBody() {
  if (!LocalPlayer) return;
  // The same avatar only needs dressing again; the body, its place and its stance stay as they
  // are.
  if (QelNewCharStats::ResolveAvatarId(Player().Race, Player().ClassId) == _avatarId) return RefreshPlayerEquipment();
  const auto* last = QelLocalPlayer::Find();
  if (!last) return;
  const Bearing bearing(*last);
  OnScopeEnded(GameScope::Body);
  // The context holds no spawn place, as PlaceOnTerrain isn't called here: the bearing, read
  // before the last body went, supplies it.
  SpawnPlayer({.NationId = Player().Nation, .CharacterName = Player().Name});
  if (auto* player = QelLocalPlayer::Find()) bearing.GiveTo(*player);
  QelStealthVisual::SyncLocal();
}

void QelWorldBootstrap::OnLocalPlayerStateChanged() {
  if (!LocalPlayer) return;
  // The signature is stored only while there is a body, so a clan change that comes without one
  // still differs at the next state change with one.
  if (std::string signature = ClanVisualSig(Player()); signature != _clanVisualSig) {
    _clanVisualSig = std::move(signature);
    RefreshPlayerEquipment();
  }
  if (auto plate = LocalPlayer->Get<QelNameplate>()) plate->SyncFromPlayerState();
  RefreshNameplates();
}

void QelWorldBootstrap::OnLevelUp() {
  if (LocalPlayer) QelFxMgr::Ensure().TriggerLevelUp(*LocalPlayer, Player().Nation);
}
