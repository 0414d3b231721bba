/*
 * Keeps a record for each other player and gives a body to those the interest manager wants shown.
 * Messages change the records, and each frame Update evaluates anew when that is due, turns the
 * outcome into queue entries, works the queues off within a time budget and then moves the bodies.
 * What a player does while he has no body is gathered in his record and put on the body when one
 * is spawned. The spawn and release queues hold plain pointers into _states, so a record must
 * leave both before it is erased.
 */
#include "world/units/user_world.h"

#include <ranges>

#include "boot/mobile_perf.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/mesh_buffers.h"
#include "engine/render/renderer.h"
#include "model/social/party_state.h"
#include "model/trade/merchant_registry.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/user_info_packet.h"
#include "net/session/new_char_stats.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/remote_player_visual_pool.h"

using enum QelPlayerLodTier;

namespace {

constexpr uint8_t kBlinkState = 3;

// Counts the jobs of one frame. The first one always runs, so that the queues drain on any device.
class JobBudget {
 public:
  // After a frame longer than 0.05 s the limit drops to 1.5 ms at most; a budget that is smaller
  // already stays as it is.
  JobBudget() {
    const bool lastFrameWasSlow = Clock::RealDelta() > 0.05;
    if (lastFrameWasSlow) _limitMs = std::min(_limitMs, 1.5f);
  }
  // Asked before each job, so the last one may overrun the limit. Stale queue entries add nothing
  // to jobs, so they do not use up the one job that is granted whatever the time.
  bool AllowsMore() const { return jobs == 0 || ElapsedMs() < _limitMs; }
  float ElapsedMs() const { return float((Clock::Real() - _start) * 1000); }

  int jobs = 0;

 private:
  double _start = Clock::Real();
  float _limitMs = QelMobilePerf::VisualJobBudgetMs();
};

// The interest manager calls this for its evaluation. The selected target counts only while it has
// a body; the stall's owner and party members count by their id, with a body or without.
bool IsForced(const QelRemotePlayerState& record) {
  if (record.Visual && QelTargetable::Current && QelTargetable::Current == record.Visual->Targetable()) return true;
  if (QelUserWorld::BrowsedStallOwner > 0 && QelUserWorld::BrowsedStallOwner == record.Sid) return true;
  return QelPartyState::Current().FindIndex(record.Sid) >= 0;
}

void ApplyMerchantInfo(const QelUserInfoPacket& info) {
  // Must come before the cast below, which would turn -1 into the state 255.
  if (info.MerchantState == -1) return QelMerchantRegistry::Clear(info.SocketId);
  std::vector<uint32_t> itemIds;
  for (const auto& item : info.MerchantItems) itemIds.push_back(item.ItemId);
  QelMerchantRegistry::Set(info.SocketId, uint8_t(info.MerchantState), info.MerchantPremium, {}, itemIds);
}

// Needs a record with a body. The exchange empties PendingBlink, so a blink that was kept is
// applied once and not again at the next spawn.
void ApplyPendingState(QelRemotePlayerState& record) {
  if (const auto blink = std::exchange(record.PendingBlink, {})) record.Visual->ApplyStateChange(kBlinkState, *blink);
}

void LogSpawn(const QelRemotePlayerState& record) {
  // Indexed by the tier's value, so the names must stay in the order of the enumerators.
  constexpr const char* kTierNames[] = {"None", "Far", "Mid", "Near"};
  const QelUserInfoPacket& info = *record.Info;
  LogInfo("[UserWorld] Spawn sid={} '{}' tier={} nation={} clan={}/'{}' stance={} @({:.1f},{:.1f})", record.Sid,
          info.Name, kTierNames[size_t(record.Tier)], info.Nation, info.TovriksId, info.TovriksName, info.ResHpType,
          info.X, info.Z);
}

}  // namespace

void QelUserWorld::Created() {
  // Both hooks are static and ask for the instance at each call instead of holding this, so they
  // answer with null or "" while there is no world.
  QelTargetable::findPlayer = [](int16_t sid) { return Instance() ? Instance()->FindTargetable(sid) : nullptr; };
  QelTargetable::nameOfPlayer = [](int16_t sid) { return Instance() ? Instance()->NameOf(sid) : ""; };
  QelMerchantRegistry::OnChanged.Set(*this, &QelUserWorld::ShowStall);
  QelMobilePerf::EnsureWatch();
}

// ---- Questions

QelRemotePlayerState* QelUserWorld::TryGetState(int16_t socketId) {
  // The pointer holds until this record is erased: an unordered_map does not move its elements
  // when it grows.
  const auto found = _states.find(socketId);
  return found == _states.end() ? nullptr : &found->second;
}

// Null means either a stranger or a player who has a record but no body.
QelOtherPlayer* QelUserWorld::TryGet(int16_t socketId) const {
  const auto found = _states.find(socketId);
  return found == _states.end() ? nullptr : found->second.Visual.get();
}

QelOtherPlayer* QelUserWorld::TryGetByName(std::string_view name) const {
  // An entry may be null here, as bodies that are gone are swept out only in TickBodies. An empty
  // name finds nobody.
  for (const auto& body : _visualList)
    if (body && !name.empty() && EqualFold(body->DisplayName, name)) return body.get();
  return nullptr;
}

QelTargetable* QelUserWorld::FindTargetable(int16_t socketId) const {
  const QelOtherPlayer* body = TryGet(socketId);
  return body ? body->Targetable() : nullptr;
}

std::string QelUserWorld::NameOf(int16_t socketId) const {
  const auto found = _states.find(socketId);
  // Info can be read unasked, since Upsert fills it for each record that it makes.
  return found == _states.end() ? "" : found->second.Info->Name;
}

// ---- Records

void QelUserWorld::Upsert(QelUserInfoPacket info) {
  if (info.Name.empty()) return;
  info.HidingCospre = info.HidingMinerva;
  const std::string_view avatarId = QelNewCharStats::ResolveAvatarId(info.Race, info.ClassId);
  // Makes a record for a newcomer and finds the old one for a known player, whose queue entries
  // therefore stay valid.
  Record& record = _states[info.SocketId];
  // A body is made for one avatar and cannot turn into another. This must be compared before
  // AvatarId is overwritten below.
  if (record.Visual && record.AvatarId != avatarId) {
    ReleaseVisual(record);
    record.WantTier = None;  // so that the next evaluation wants a body again
  }
  record.Sid = info.SocketId;
  record.AvatarId = avatarId;
  record.GenieActive = info.GenieStatus;
  // The place from the server replaces what ReleaseVisual may just have captured, and a way or
  // turn from before no longer belongs to it.
  record.Position = {info.X, info.Y, info.Z};
  record.MoveTarget.reset();
  record.YawDegrees.reset();
  // From here on info is moved out, so the lines below read record.Info.
  record.Info = std::make_shared<QelUserInfoPacket>(std::move(info));
  _interest.Touch(record);

  if (record.Visual) record.Visual->ApplyInfoDeferred(record.Info);
  ApplyMerchantInfo(*record.Info);
  if (record.Visual) ApplyPendingState(record);
}

// The order matters: the release still needs the record, and the queues compare its address, so
// the erase comes last.
void QelUserWorld::Remove(int16_t socketId) {
  Record* record = TryGetState(socketId);
  if (!record) return;
  ReleaseVisual(*record);
  _interest.Remove(*record);
  std::erase(_spawnQueue, record);
  std::erase(_releaseQueue, record);
  _states.erase(socketId);
}

void QelUserWorld::Clear() {
  // Parks the bodies directly, because ReleaseVisual would erase from the list that is being
  // walked, and capturing into records that are about to go has no use.
  for (const auto& body : _visualList | std::views::reverse)
    if (body) Park(*body);
  _visualList.clear();
  _spawnQueue.clear();
  _releaseQueue.clear();
  _dressQueue.clear();
  _mergeQueue.clear();
  _interest.Clear();
  _states.clear();
  QelMerchantRegistry::ClearAll();
  PublishStats();
}

void QelUserWorld::ClearAndAskAgain() {
  // The ids are gathered before Clear empties the records. KeepOnly then finds none of them known,
  // and so asks the server for all.
  RegionSync::Ids known;
  for (const auto& [socketId, record] : _states) known.insert(socketId);
  Clear();
  KeepOnly(std::move(known));
}

void QelUserWorld::ShowStall(int16_t socketId, const QelMerchantRegistry::Info* stall) {
  QelOtherPlayer* body = TryGet(socketId);
  // Nothing is lost without a body: SpawnNow asks the registry again once there is one.
  if (!body) return;
  // A stall in a state beyond Buying counts as closed: the body still gets the state, but
  // listeners get null.
  const bool open = stall && stall->State <= QelMerchantRegistry::Buying;
  body->SetMerchant(open, stall ? stall->State : 0, stall ? std::optional(stall->Advert) : std::nullopt);
  OnStall(body->node(), open ? stall : nullptr);
}

// ---- All bodies

void QelUserWorld::ForEachBody(void (QelOtherPlayer::*action)()) const {
  for (const auto& body : _visualList)
    if (body) (*body.*action)();
}

void QelUserWorld::ResnapAllGround() { ForEachBody(&QelOtherPlayer::ResnapGround); }
void QelUserWorld::RefreshStealthLooks() { ForEachBody(&QelOtherPlayer::RefreshStealthLook); }
void QelUserWorld::RefreshViewOptions() { ForEachBody(&QelOtherPlayer::RefreshViewOptions); }

// ---- Each frame

void QelUserWorld::Update() {
  // Evaluating first lets this frame's jobs serve the new wishes, and a body spawned by them is
  // ticked in the same frame.
  if (const double now = Clock::Real(); _interest.Due(now)) Evaluate(now);
  RunJobs();
  TickBodies();
}

void QelUserWorld::Evaluate(double now) {
  // The first evaluation has no predecessor and yields 0, so nobody walks; a gap of 3 s counts as
  // 1 s.
  const float seconds = float(std::min(now - _lastEvalAt.value_or(now), 1.0));
  _lastEvalAt = now;
  for (auto& [socketId, record] : _states) {
    // Only records without a body are walked on here. A body moves by itself in TickBodies, and
    // its state is captured at its release.
    if (record.Visual || !record.MoveTarget || seconds <= 0) continue;
    record.AdvanceHeadless(seconds);
    _interest.Touch(record);
  }
  const auto& player = QelPlayerState::Current();
  const auto& changed = _interest.Evaluate({player.PosX, player.PosZ}, now, IsForced);
  // Raised before the wishes are carried out, so listeners still find the bodies as they were.
  OnInterest();
  for (Record* record : changed) ApplyWant(*record);
  PublishStats();
}

// A change of tier on an existing body takes effect at once, while making or releasing one only
// joins a queue. A release entry is not withdrawn when the player is wanted again; ReleaseNext
// drops it then.
void QelUserWorld::ApplyWant(Record& record) {
  if (record.WantTier != None && record.Visual) {
    record.Tier = record.WantTier;
    record.Visual->SetLod(record.Tier);
  } else if (record.WantTier != None) {
    // The flag stands for membership in the queue and saves a search. SpawnNext must clear it, or
    // the record could never be queued again.
    if (!std::exchange(record.SpawnQueued, true)) _spawnQueue.push_back(&record);
    _interest.Track(record);
  } else if (!record.Visual) {
    if (std::exchange(record.SpawnQueued, false)) std::erase(_spawnQueue, &record);
    record.Tier = None;
    _interest.Untrack(record);
  } else if (std::ranges::find(_releaseQueue, &record) == _releaseQueue.end()) {
    _releaseQueue.push_back(&record);
  }
}

void QelUserWorld::RunJobs() {
  // One budget for all four queues. Releases go first, so that the pool can hand their bodies to
  // the spawns after them; dressing and merging get what time is left, and the rest waits for the
  // next frame.
  JobBudget budget;
  while (!_releaseQueue.empty() && budget.AllowsMore()) budget.jobs += ReleaseNext();
  while (!_spawnQueue.empty() && budget.AllowsMore()) budget.jobs += SpawnNext();
  while (!_dressQueue.empty() && budget.AllowsMore()) budget.jobs += DressNext();
  while (!_mergeQueue.empty() && budget.AllowsMore()) budget.jobs += MergeNext();
  QelMobilePerf::StatJobsThisFrame = budget.jobs;
  // Keeps the time of the last frame that had work, instead of falling to 0 in idle ones.
  if (budget.jobs > 0) QelMobilePerf::StatLastJobMs = budget.ElapsedMs();
  QelMobilePerf::StatJobQueue =
      int(_releaseQueue.size() + _spawnQueue.size() + _dressQueue.size() + _mergeQueue.size());
}

bool QelUserWorld::ReleaseNext() {
  Record& record = *_releaseQueue.back();
  _releaseQueue.pop_back();
  // Since it was queued, the body may have been released by another path, or the player may be
  // wanted again.
  if (!record.Visual || record.WantTier != None) return false;
  ReleaseVisual(record);
  _interest.Untrack(record);
  return true;
}

bool QelUserWorld::SpawnNext() {
  // Takes the nearest out without shifting the others: the last entry fills its slot and the tail
  // is dropped. From A, B, C with B nearest, A, C remain. The queue must not be empty.
  Record*& nearest = *std::ranges::min_element(_spawnQueue, {}, &Record::DistSqr);
  Record& record = *std::exchange(nearest, _spawnQueue.back());
  _spawnQueue.pop_back();
  record.SpawnQueued = false;
  if (record.WantTier == None || record.Visual) return false;
  SpawnNow(record);
  return true;
}

void QelUserWorld::EnqueueDress(QelOtherPlayer& body) {
  // The flag lives on the body and keeps it from being queued twice; DressNext clears it.
  if (!std::exchange(body.DressQueued, true)) _dressQueue.push_back(body);
}

bool QelUserWorld::DressNext() {
  QelOtherPlayer* body = _dressQueue.front().get();
  _dressQueue.pop_front();
  if (!body) return false;
  body->DressQueued = false;
  // A body below Mid stays undressed and its entry is gone, so it needs another EnqueueDress
  // later.
  if (!body->DressPending() || body->LodTier() < Mid) return false;
  body->ApplyDeferredDress();
  // Else the next draw sends the new parts to the GPU, beyond this frame's budget.
  body->node().Each<Renderer>([](const Renderer& part) {
    if (const Mesh* mesh = part.Running() ? part.GetMesh() : nullptr) BuffersOf(*mesh);
  });
  return true;
}

void QelUserWorld::EnqueueMerge(QelOtherPlayer& body) {
  if (std::ranges::find(_mergeQueue, &body) == _mergeQueue.end()) _mergeQueue.push_back(body);
}

bool QelUserWorld::MergeNext() {
  QelOtherPlayer* body = _mergeQueue.front().get();
  _mergeQueue.pop_front();
  return body && body->MergeParts();
}

QelOtherPlayer* QelUserWorld::MakeBody(const Record& record) {
  if (QelOtherPlayer* pooled = QelRemotePlayerVisualPool::TryAcquire(record.AvatarId, &node())) return pooled;
  const Ref<Node> body = QelChrBody::Instantiate(record.AvatarId, &node());
  if (!body) {
    // The insert succeeds only the first time, so each missing avatar is logged once, however many
    // players wear it.
    if (_missingAvatarWarned.insert(record.AvatarId).second)
      LogWarning("[UserWorld] Missing node character '{}' for {}", record.AvatarId, record.Info->Name);
    return nullptr;
  }
  body->Each<QelChrSelectAvatar>([](QelChrSelectAvatar& ofHall) { Destroy(ofHall); });
  return &body->Add<QelOtherPlayer>();
}

void QelUserWorld::SpawnNow(Record& record) {
  // Bind gets only Info, whose place dates from the last Upsert; the record may have walked on
  // since.
  record.WritePositionToInfo();
  QelOtherPlayer* body = MakeBody(record);
  if (!body) {
    // Without a body both tiers go back to None, so that the record does not pass for one that has
    // a body.
    record.Tier = None;
    record.WantTier = None;
    return _interest.Untrack(record);
  }
  body->node().SetName(fmt::format("UPC_{}_{}", record.Sid, record.Info->Name));
  body->Bind(record.Sid, record.AvatarId, record.Info);
  // Takes up the turn and the walk that came while there was no body.
  if (record.YawDegrees) body->SetYaw(*record.YawDegrees);
  if (record.MoveTarget) body->MoveTo(*record.MoveTarget, record.MoveSpeed);

  // Must be set before TryAttach, because ShowStall finds the body through the record.
  record.Visual = body;
  record.Tier = record.WantTier;
  _visualList.push_back(body);
  body->SetLod(record.Tier);
  if (record.GenieActive) body->SetGenieVisible(true);
  // The registry knows of stalls that were opened or closed since the player's record came.
  QelMerchantRegistry::TryAttach(record.Sid);
  ApplyPendingState(record);
  _interest.Track(record);
  if (QelMobilePerf::VerboseLog) LogSpawn(record);
}

// Does nothing without a body. Captures while the body is still bound to the record, and leaves
// WantTier to the caller.
void QelUserWorld::ReleaseVisual(Record& record) {
  QelOtherPlayer* body = record.Visual.get();
  if (!body) return;
  record.CaptureFromVisual();
  _interest.Touch(record);
  record.Visual = nullptr;
  record.Tier = None;
  std::erase(_visualList, body);
  Park(*body);
}

// A target that stayed selected would turn into whoever gets the body next.
void QelUserWorld::Park(QelOtherPlayer& body) {
  if (QelTargetable::Current && QelTargetable::Current == body.Targetable()) QelTargetable::Clear();
  body.SetGenieVisible(false);
  // Last, since from here on the pool may hand the body to another player.
  QelRemotePlayerVisualPool::Release(body);
}

void QelUserWorld::TickBodies() {
  // With the empty entries gone, the loop below needs no check.
  std::erase(_visualList, nullptr);
  const float seconds = float(Clock::Delta());
  const int frame = Clock::Frame();
  for (const auto& body : _visualList | std::views::reverse) {
    body->TickMotion(seconds, frame);
    body->TickAnim(frame, seconds);
  }
}

void QelUserWorld::PublishStats() const {
  const auto bodiesAt = [&](QelPlayerLodTier tier) {
    return int(std::ranges::count_if(_visualList, [&](const auto& body) { return body && body->LodTier() == tier; }));
  };
  using Perf = QelMobilePerf;
  Perf::StatPlayerStates = int(_states.size());
  Perf::StatPlayerVisuals = int(_visualList.size());
  Perf::StatTierNear = bodiesAt(Near);
  Perf::StatTierMid = bodiesAt(Mid);
  // The remainder, so that the three tiers add up to the number of visuals: of 10 with 2 near and
  // 3 mid, 5 are far.
  Perf::StatTierFar = Perf::StatPlayerVisuals - Perf::StatTierNear - Perf::StatTierMid;
  Perf::StatPooled = QelRemotePlayerVisualPool::Count();
}
