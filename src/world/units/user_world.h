// QelUserWorld: the other players around. Each has a record, and the nearest have a body too. Bodies are made, dressed
// and released within a time budget for each frame, so that a crowd that arrives at once stalls nothing.
//
//   if (QelOtherPlayer* body = QelUserWorld::Ensure().TryGet(socketId)) body->PlayAttack(targetId);
#pragma once
#include "engine/base/text.h"
#include "engine/scene/event.h"
#include "kit/singleton.h"
#include "model/trade/merchant_registry.h"
#include "world/units/player_interest_manager.h"
#include "world/units/region_sync.h"

class QelTargetable;
struct QelWornCape;

class QelUserWorld : public Component, public Singleton<QelUserWorld> {
 public:
  static inline Event<> OnInterest;                                      // the detail tiers were evaluated anew
  static inline Event<Node&, const QelMerchantRegistry::Info*> OnStall;  // a body has this stall now, or none
  static inline int16_t BrowsedStallOwner = 0;  // set by the stall's window: that player keeps a body; 0 for none

  std::span<const Ref<QelOtherPlayer>> Players() const { return _visualList; }  // those with a body
  QelOtherPlayer* TryGet(int16_t socketId) const;
  QelOtherPlayer* TryGetByName(std::string_view name) const;
  QelTargetable* FindTargetable(int16_t socketId) const;
  QelRemotePlayerState* TryGetState(int16_t socketId);
  size_t StateCount() const { return _states.size(); }
  std::string NameOf(int16_t socketId) const;  // also of one too far away for a body; "" for a stranger

  void Upsert(QelUserInfoPacket info);
  void Remove(int16_t socketId);
  void Clear();
  void ClearAndAskAgain();  // the server sends those again that it had sent
  void EnqueueDress(QelOtherPlayer&);
  void EnqueueMerge(QelOtherPlayer&);  // of its parts into one

  void ResnapAllGround();
  void RefreshStealthLooks();
  void RefreshViewOptions();  // shows the others as the player's settings want it now

  // ---- The server's messages. Those about strangers are ignored.
  void HandleUserInOut(QelByteBuffer& body);
  void HandleReqUserInBatch(QelByteBuffer& body);
  void HandleRegionChange(QelByteBuffer& body);
  void HandleMove(int16_t socketId, float x, float y, float z, float speed, std::optional<bool> isTarget);
  void HandleRotate(int16_t socketId, float degrees);
  void HandleStateChange(int16_t socketId, uint8_t type, uint32_t value);
  void HandleLookChange(int16_t socketId, uint8_t slot, uint32_t itemId, uint16_t durability);
  void HandleHelmetToggle(int16_t socketId, bool hideHelmet, bool hideCospre);
  void HandleWornCape(const QelWornCape& cape);
  void HandleLife(int16_t socketId, bool lives);
  void HandleAttack(int16_t socketId, int16_t targetId);
  void HandleGenie(int16_t socketId, bool running);
  void HandleRankSymbols(int16_t socketId, int16_t tovriksSymbol, int16_t personalSymbol);
  void HandleTag(int16_t socketId, const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a);
  void HandleDuty(int16_t socketId, uint8_t duty);  // in its clan
  // Clan 0: in none now.
  void HandleClanChange(int16_t socketId, uint16_t clanId, const std::string& name, uint8_t grade, uint8_t duty);
  void HandleClanDestroyed(int16_t clanId);
  void HandleClanMark(uint16_t clanId, uint16_t markVersion);
  void HandleNeedParty(int16_t socketId, uint8_t needParty);
  void ApplyAuthority(int16_t socketId, uint8_t authority);

  void Created();
  void Update();

 private:
  using Record = QelRemotePlayerState;

  void Evaluate(double now);
  void ApplyWant(Record&);
  void RunJobs();
  bool ReleaseNext();  // these say whether that was work, or only a stale entry
  bool SpawnNext();
  bool DressNext();
  bool MergeNext();
  void SpawnNow(Record&);
  QelOtherPlayer* MakeBody(const Record&);
  void ReleaseVisual(Record&);
  static void Park(QelOtherPlayer&);
  void ShowStall(int16_t socketId, const QelMerchantRegistry::Info*);
  void ForEachBody(void (QelOtherPlayer::*action)()) const;
  void TickBodies();
  void PublishStats() const;
  void KeepOnly(RegionSync::Ids listed);
  static void SetStance(Record&, uint8_t stance);

  std::unordered_map<int16_t, Record> _states;
  std::vector<Ref<QelOtherPlayer>> _visualList;  // in the order of their spawning
  QelPlayerInterestManager _interest;
  std::vector<Record*> _spawnQueue;
  std::vector<Record*> _releaseQueue;
  std::deque<Ref<QelOtherPlayer>> _dressQueue;
  std::deque<Ref<QelOtherPlayer>> _mergeQueue;
  RegionSync _region{&QelGameClient::SendReqUserIn};
  TextSet _missingAvatarWarned;
  std::optional<double> _lastEvalAt;
};
