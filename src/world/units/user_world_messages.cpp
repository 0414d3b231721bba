// The server's messages about other players. Each changes the record, and the body when there is one.
#include "boot/mobile_perf.h"
#include "engine/base/clock.h"
#include "kit/guarded.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/user_info_packet.h"
#include "net/records/worn_cape.h"
#include "world/avatar/remote/other_player.h"
#include "world/avatar/remote/stealth_visual.h"
#include "world/npc/npc_unit.h"
#include "world/units/user_world.h"

namespace {

// On the ground. A record without a body that has farther to go is put at the goal at once.
constexpr float kLongestHeadlessWalk = 50;

bool IsOtherPlayer(int16_t socketId) {
  // The local player has no record here, so what the server says of him must not create one.
  return QelSocketId::IsValid(socketId) && socketId != QelPlayerState::Current().SocketId;
}

// No message tells that another player lives again: it shows by moving.
bool MoveRevives(const QelRemotePlayerState& dead, Vec3 target, float speed) {
  // Measured from the corpse if there is one, else from the record. A target 7 away revives at
  // once; one 3 away does so only at a speed above 0.2 and once the corpse has settled; one 0.3
  // away never does, so small corrections do not raise the dead.
  const QelOtherPlayer* corpse = dead.Visual.get();
  const float distance = GroundDistance(corpse ? corpse->node().WorldPos() : dead.Position, target);
  return distance > 6 || (distance > 0.5f && speed > 0.2f && (!corpse || corpse->DeathSettled()));
}

// Cape and alliance go with the clan. Fame holds the duty in it, as HandleDuty shows.
void LeaveClan(QelUserInfoPacket& info) {
  info.TovriksId = 0;
  info.TovriksName.clear();
  info.TovriksGrade = 0;
  info.Fame = 0;
  info.CapeId = 0;
  info.AllianceId = 0;
  info.MarkVersion = 0;  // of that clan's mark
}

}  // namespace

// ---- Coming and leaving

void QelUserWorld::HandleUserInOut(QelByteBuffer& body) {
  constexpr uint8_t kIn = 1, kOut = 2, kLastKind = 5;
  const auto kind = body.Opt<uint8_t>();
  if (kind == kOut) return Remove(body.Opt<int16_t>(QelSocketId::None));
  // Kinds 1 and 3 to 5 all bring a player in and are read alike.
  if (kind < kIn || kind > kLastKind) return;
  Guarded(fmt::format("[UserWorld] UserIn parse failed type={}", kind), [&] {
    // Upsert is reached only after the info has been read, so a broken one leaves the records
    // untouched.
    if (auto info = body.Get<QelUserInfoPacket>(); IsOtherPlayer(info.SocketId)) Upsert(std::move(info));
  });
}

void QelUserWorld::HandleReqUserInBatch(QelByteBuffer& body) {
  // A body too short for the count is passed over quietly, without a parse failure in the log.
  if (!body.Has(sizeof(uint32_t))) return;
  Guarded("[UserWorld] ReqUserIn batch parse failed", [&] {
    const uint32_t count = _region.ReadBatch<QelUserInfoPacket>(body, [&](QelUserInfoPacket info) {
      if (IsOtherPlayer(info.SocketId)) Upsert(std::move(info));
    });
    if (QelMobilePerf::VerboseLog)
      LogInfo("[UserWorld] ReqUserIn batch count={} states={} visuals={}", count, _states.size(), _visualList.size());
  });
}

void QelUserWorld::HandleRegionChange(QelByteBuffer& body) {
  // Without a list nobody is removed, whereas a list that is there but empty clears the world.
  if (auto listed = _region.Read(body)) KeepOnly(std::move(*listed));
}

void QelUserWorld::KeepOnly(RegionSync::Ids listed) {
  std::erase_if(listed, std::not_fn(IsOtherPlayer));
  if (listed.empty()) return Clear();
  std::vector<int16_t> gone;
  // Erasing a known id from the list also tells whether it was listed, and leaves only the unknown
  // ones to ask for. With records 3 and 5 and the list 5 and 8, player 3 goes, 5 stays and 8 is
  // asked for.
  for (const auto& [socketId, record] : _states)
    if (!listed.erase(socketId)) gone.push_back(socketId);
  // In a loop of its own, because Remove erases from _states, which must not happen while that is
  // being walked.
  for (int16_t socketId : gone) Remove(socketId);
  _region.Ask(listed);
}

// ---- Moving and acting

void QelUserWorld::HandleMove(int16_t socketId, float x, float y, float z, float speed, std::optional<bool> isTarget) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  const Vec3 target(x, y, z);
  QelOtherPlayer* body = record->Visual.get();
  // An empty isTarget means that the message does not say, so the old value stays.
  if (isTarget) record->Info->IsTarget = *isTarget;
  if (isTarget && body) body->ApplyServerIsTarget(*isTarget, "UserMove");
  if (record->IsDead()) {
    // Returns before the target is stored, so that a corpse does not start to walk.
    if (!MoveRevives(*record, target, speed)) return;
    SetStance(*record, Record::StanceStanding);
  }

  record->MoveTarget = target;
  // The record needs a speed to walk with, so 0.05 or less becomes the default; the body is given
  // the speed as it came.
  record->MoveSpeed = speed > 0.05f ? speed : Record::DefaultSpeed;
  if (body) {
    body->MoveTo(target, speed);
    // Where the body stands now, not where it is going, so that distances are judged by what is
    // seen.
    record->Position = body->node().WorldPos();
  } else if (GroundDistance(record->Position, target) > kLongestHeadlessWalk) {
    record->Position = target;
    record->MoveTarget.reset();
  }
  _interest.Touch(*record);
}

void QelUserWorld::HandleRotate(int16_t socketId, float degrees) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  // Kept for SpawnNow, which turns a later body by it.
  record->YawDegrees = degrees;
  if (record->Visual) record->Visual->SetYaw(degrees);
}

void QelUserWorld::HandleStateChange(int16_t socketId, uint8_t type, uint32_t value) {
  constexpr uint8_t kStance = 1, kBlink = 3, kPartyLeader = 6, kInvisibility = 7;
  // Comes before the lookup, which would find no record for the local player and drop the message.
  if (type == kInvisibility && socketId == QelPlayerState::Current().SocketId)
    return QelStealthVisual::SetLocalWireInvis(uint8_t(value));
  Record* record = TryGetState(socketId);
  if (!record) return;
  if (type == kInvisibility) record->Info->Invisibility = uint8_t(value);
  if (type == kPartyLeader) record->Info->PartyLeader = value != 0;
  // Returns, so that the body hears of the stance through SetStance alone and not a second time
  // below.
  if (type == kStance) return SetStance(*record, uint8_t(value));
  if (record->Visual)
    record->Visual->ApplyStateChange(type, value);
  else if (type == kBlink)
    record->PendingBlink = value;
}

// The dead stay where they fell, whatever way they were on.
void QelUserWorld::SetStance(Record& record, uint8_t stance) {
  record.Info->ResHpType = stance;
  if (record.Visual) record.Visual->ChangeStance(stance);
  if (!record.IsDead()) return;
  // A body falls where it is. Without one the way is taken as finished: a record walking from 10
  // to 14 dies at 14, and one that stood dies at its place.
  record.Position = record.Visual ? record.Visual->node().WorldPos() : record.MoveTarget.value_or(record.Position);
  record.MoveTarget.reset();
}

void QelUserWorld::HandleLife(int16_t socketId, bool lives) {
  Record* record = TryGetState(socketId);
  // Equal values mean a change: dead and now alive, or alive and now dead. A repeated message is
  // dropped, so no second death touches the time of combat.
  if (!record || record->IsDead() != lives) return;
  if (!lives) record->LastCombatAt = Clock::Real();
  SetStance(*record, lives ? Record::StanceStanding : Record::StanceDead);
}

void QelUserWorld::HandleAttack(int16_t socketId, int16_t targetId) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  // Noted without a body too, as the fight goes on whether it is shown or not.
  record->LastCombatAt = Clock::Real();
  record->LastAttackTarget = targetId;
  if (record->Visual) record->Visual->PlayAttack(targetId);
}

void QelUserWorld::HandleGenie(int16_t socketId, bool running) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  // Two copies: SpawnNow reads GenieActive, while Info goes to the body as a whole.
  record->GenieActive = running;
  record->Info->GenieStatus = running;
  if (record->Visual) record->Visual->SetGenieVisible(running);
}

// ---- Looks

void QelUserWorld::HandleLookChange(int16_t socketId, uint8_t slot, uint32_t itemId, uint16_t durability) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  // With a body, the body takes the change over. Only without one is the item written into Info
  // here, from which the next body is bound.
  if (record->Visual) return record->Visual->ApplyLookChange(slot, itemId, durability);
  const int index = QelOtherPlayer::SlotToVisualIndex(slot);
  // Slots that do not show on a body have no index and change nothing.
  if (index < 0 || index >= QelUserInfoPacket::VisualEquipCount) return;
  // Emptied first, so that nothing of the former item stays behind. Item 0 leaves the slot empty,
  // with a count of 0.
  QelItemData& item = record->Info->VisualEquips[index] = {};
  item.ItemId = itemId;
  item.Durability = int16_t(durability);
  item.Count = itemId != 0;
}

void QelUserWorld::HandleHelmetToggle(int16_t socketId, bool hideHelmet, bool hideCospre) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  record->Info->HidingHelmet = hideHelmet;
  record->Info->HidingCospre = hideCospre;
  if (record->Visual) record->Visual->ApplyHelmetToggle(hideHelmet, hideCospre);
}

void QelUserWorld::HandleWornCape(const QelWornCape& cape) {
  Record* record = TryGetState(cape.SocketId);
  if (!record) return;
  QelUserInfoPacket& info = *record->Info;
  // Written even when a body is there, so that a body made later wears the same cape.
  info.CapeType = cape.CapeType;
  info.CapeSymbolType = cape.SymbolType;
  info.CapeId = cape.CapeId;
  info.CapeColor = cape.Color;
  info.CapeAnim = cape.Anim;
  if (record->Visual) record->Visual->SetWornCape(cape);
}

// ---- What stands above the head

void QelUserWorld::ApplyAuthority(int16_t socketId, uint8_t authority) {
  if (Record* record = TryGetState(socketId)) record->Info->Authority = authority;
  // Null without a body; the value in Info is then all that is kept.
  if (QelTargetable* selectable = FindTargetable(socketId)) selectable->IsGm = QelAuthorityType::IsGm(authority);
}

void QelUserWorld::HandleRankSymbols(int16_t socketId, int16_t tovriksSymbol, int16_t personalSymbol) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  record->Info->TovriksRankSymbol = tovriksSymbol;
  record->Info->PersonalRankSymbol = personalSymbol;
  if (record->Visual) record->Visual->SetRankSymbols(tovriksSymbol, personalSymbol);
}

void QelUserWorld::HandleTag(int16_t socketId, const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  QelUserInfoPacket& info = *record->Info;
  // Copies the text and the four colour values in one assignment, in this order on both sides.
  std::tie(info.Tag, info.TagR, info.TagG, info.TagB, info.TagA) = std::tie(tag, r, g, b, a);
  if (record->Visual) record->Visual->SetTag(tag, r, g, b, a);
}

void QelUserWorld::HandleNeedParty(int16_t socketId, uint8_t needParty) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  record->Info->NeedParty = needParty;
  if (record->Visual) record->Visual->ApplyNeedParty(needParty);
}

void QelUserWorld::HandleDuty(int16_t socketId, uint8_t duty) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  record->Info->Fame = duty;
  if (record->Visual) record->Visual->SetFame(duty);
}

void QelUserWorld::HandleClanChange(int16_t socketId, uint16_t clanId, const std::string& name, uint8_t grade,
                                    uint8_t duty) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  QelUserInfoPacket& info = *record->Info;
  info.TovriksId = int16_t(clanId);
  info.TovriksName = name;
  info.TovriksGrade = grade;
  info.Fame = duty;
  // After the fields are set, so that a name or grade sent along with clan 0 is wiped again.
  if (info.TovriksId < 1) LeaveClan(info);
  if (record->Visual) record->Visual->SetClan(int16_t(clanId), name, grade, duty);
}

void QelUserWorld::HandleClanDestroyed(int16_t clanId) {
  // Players without a clan have the id 0, so a lower bound is needed or they would all match.
  if (clanId < 1) return;
  // HandleClanChange changes records but neither adds nor erases any, so it may be called from
  // this loop. The body's own clan is compared too, in case it differs from the record's.
  for (auto& [socketId, record] : _states)
    if (record.Info->TovriksId == clanId || (record.Visual && record.Visual->TovriksId == clanId))
      HandleClanChange(socketId, 0, "", 0, 0);
}

void QelUserWorld::HandleClanMark(uint16_t clanId, uint16_t markVersion) {
  for (auto& [socketId, record] : _states) {
    // The record keeps the id as int16_t, so the message's id is cast the same way before they are
    // compared.
    if (record.Info->TovriksId != int16_t(clanId)) continue;
    record.Info->MarkVersion = int16_t(markVersion);
    if (record.Visual) record.Visual->SetClanMark(markVersion);
  }
}
