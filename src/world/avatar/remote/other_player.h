// QelOtherPlayer: the body of another player. It shows what that player's record says: looks, name, place and stance.
// QelUserWorld makes it, passes the server's messages on to it and ticks it; it has no update of its own.
//
//   auto& player = body.Need<QelOtherPlayer>();
//   player.Bind(socketId, "el_rm", record);
//   player.SetLod(QelPlayerLodTier::Near);
//   player.MoveTo({x, y, z}, speed);
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "world/avatar/remote/anim_throttle.h"

class QelPlayerAnimDriver;
class QelTargetable;
enum class QelPlayerLodTier : uint8_t;
struct QelUserInfoPacket;
struct QelWornCape;
namespace engine {
class Cloth;
class SkinnedRenderer;
}  // namespace engine

class QelOtherPlayer : public Component {
 public:
  using Record = std::shared_ptr<QelUserInfoPacket>;  // shared with the registry: both write into it

  // For the stalls: a body has got a record or another tier, or goes back to the pool with the tier None.
  static inline Event<QelOtherPlayer&> OnBodyView;

  int16_t ServerId = 0;
  std::string AvatarId, DisplayName;
  uint8_t Nation = 0, UserType = 0, Level = 1;
  uint32_t PlayerId = 0;
  uint16_t PlayerMarkVersion = 0;

  int16_t TovriksId = 0;  // below 1: in no clan
  std::string TovriksName;
  int16_t ClanMarkVersion = 0;
  uint8_t Fame = 0;  // clan duty

  uint8_t Rank = 0;
  int8_t PersonalRank = 0;
  int16_t TovriksRankSymbol = 0, PersonalRankSymbol = 0;
  std::string Tag;
  uint8_t TagA = 0, TagR = 0, TagG = 0, TagB = 0;
  uint8_t NeedParty = 1;
  bool PartyLeader = false, IsChicken = false, GenieActive = false;

  bool IsMerchant = false;
  uint8_t MerchantState = 0;  // 0 sells, 1 buys
  std::string MerchantAdvert;

  bool DressQueued = false;  // set by the registry

  QelTargetable* Targetable() const;
  const Record& Info() const { return _info; }  // none while the body is pooled
  float YawDegrees() const { return _yaw; }
  bool DressPending() const { return _dressPending; }
  QelPlayerLodTier LodTier() const { return _lodTier; }
  uint8_t CapeType() const;
  uint8_t TovriksRank() const;
  std::string ClanLabel() const;  // as the nameplate shows it; empty without a clan

  // ---- The record
  void Bind(int16_t serverId, std::string_view avatarId, Record);
  void ApplyInfo(Record, bool deferDress = false);
  void ApplyInfoDeferred(Record info) { ApplyInfo(std::move(info), true); }
  void SetClan(int16_t clanId, std::string_view clanName, uint8_t grade, uint8_t fame);
  void SetClanMark(uint16_t version);
  void SetRankSymbols(int16_t clan, int16_t personal);
  void SetFame(uint8_t fame);
  void SetTag(std::string_view tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a);
  void ApplyNeedParty(uint8_t needParty);
  void SetMerchant(bool active, uint8_t state, std::optional<std::string> advert);  // no advert: the last one stays
  void SetGenieVisible(bool on);
  void ApplyServerIsTarget(bool isTarget, std::string_view source);
  void RefreshNameplate();
  bool PrepareForPool();

  // ---- Looks
  void ApplyDeferredDress();
  void RequestRedress();
  void ApplyLookChange(uint8_t pos, uint32_t itemId, uint16_t durability);
  static int SlotToVisualIndex(uint8_t pos);  // -1: nothing there can be seen
  void ApplyHelmetToggle(bool hideHelmet, bool hideCospre);
  void SetWornCape(const QelWornCape&);
  void SetLod(QelPlayerLodTier);
  bool MergeParts();  // into one; whether that was work
  void RefreshViewOptions();
  void SetInvisibility(uint8_t type);
  void RefreshStealthLook();
  struct HeldItems {
    uint32_t right = 0, left = 0;
  };
  std::optional<HeldItems> TryVisualHands() const;

  // ---- Motion and actions
  void MoveTo(Vec3 serverPosition, float speed);
  void SetYaw(float degrees);
  void FaceToward(Vec3 point);
  void TickMotion(float dt, int frameCount);
  void TickAnim(int frameCount, float dt);
  void ResnapGround();
  void PlayAttack(int16_t targetId);
  void ApplyStateChange(uint8_t type, uint32_t buff);
  void ChangeStance(uint8_t stance);  // whoever stands or sits lives
  bool DeathSettled() const;
  QelPlayerAnimDriver& EnsureAnimDriver();

 private:
  void StripSelectOnlyComponents();
  void ApplyIdentity(const QelUserInfoPacket&);
  void ApplyPlace(const QelUserInfoPacket&);
  void ApplyStall();
  void ApplyStance(uint8_t stance);
  void SetDead(bool dead);

  void ApplyDress();
  void ApplyEquipVisuals();
  void RedressClan(std::string_view step);
  int PlateTier() const;
  void QueueDressIfNear();
  void ApplyLodVisuals();
  bool WantsMerging() const;
  void CollectLodParts();
  void ApplyTierToAttachments();
  void ApplyMerchantBody();

  void StepTowardTarget(float dt);
  void Halt();
  Vec3 ResolveAttackLook(int16_t targetId) const;

  Record _info;
  Ref<QelTargetable> _targetable;
  Ref<QelPlayerAnimDriver> _anim;
  AnimThrottle _throttle;
  uint8_t _invisibility = 0;
  bool _dressPending = false;
  std::optional<Vec3> _baseScale;  // from the first time that this body was bound

  Vec3 _targetPos{0}, _lastPos{0};
  bool _hasTarget = false;
  float _authoredY = 0;  // the server's height, which tells one floor from another
  float _yaw = 0, _moveSpeed = 3.5f, _planarSpeed = 0;
  float _pivotAboveFeet = 0;  // measured now and then, as clothes change it
  double _measureFeetAt = 0;

  QelPlayerLodTier _lodTier{};
  bool _lodDirty = true;  // the lists below must be gathered again
  std::vector<Ref<SkinnedRenderer>> _smrs;
  std::vector<Ref<Cloth>> _cloths;
  std::vector<Ref<Node>> _cosmetics, _fxNodes;
};
