// QelNpcWorld: the NPCs and monsters that the server has put in view, by their server ids.
//
//   if (QelNpcUnit* attacker = QelNpcWorld::Ensure().TryGet(attack.AttackerId)) attacker->PlayAttack();
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/npc_info_packet.h"
#include "world/units/region_sync.h"

class QelNpcUnit;
class QelTargetable;
struct QelItemDropPacket;

class QelNpcWorld : public Component, public Singleton<QelNpcWorld> {
 public:
  static constexpr int SpawnsPerFrame = 3;

  std::vector<Ref<QelNpcUnit>> Units() const;  // corpses too
  template <class F>
  void EachUnit(F f) const {  // without a copy of the list: f must not add or remove any
    for (const auto& [serverId, unit] : _bySid)
      if (unit) f(*unit);
  }
  QelNpcUnit* TryGet(int16_t serverId) const;
  QelTargetable* FindTargetable(int16_t serverId) const;
  static std::string ResolveDisplayName(int32_t protoId, int32_t pictureId, bool isMonster,
                                        std::string_view current = "");

  void Clear();
  void ClearAndAskAgain();  // the server sends those again that it had sent
  void ResnapAll();         // after the ground has changed
  void DespawnCorpse(int16_t serverId, Node* corpse);

  // ---- The server's messages
  void HandleNpcInOut(QelByteBuffer& body);
  void HandleNpcReqInBatch(QelByteBuffer& body);
  void HandleNpcRegion(QelByteBuffer& body);
  void HandleNpcMove(const QelNpcMovePacket& move);
  void HandleItemDrop(const QelItemDropPacket& drop);
  void HandleDead(int16_t serverId);

  void Created();
  void Update();
  void LateUpdate();

 private:
  void Upsert(const QelNpcInfoPacket&);
  void Remove(int16_t serverId);
  void KeepOnly(RegionSync::Ids listed);
  void CommitNpc(const QelNpcInfoPacket&, Node& body);
  Node& SpawnVisual(const QelNpcInfoPacket&);
  void LetGo(QelNpcUnit&);
  QelNpcInfoPacket* Queued(int16_t serverId);

  std::map<int16_t, Ref<QelNpcUnit>> _bySid;
  std::deque<QelNpcInfoPacket> _spawnQueue;  // one record for each id
  RegionSync _region{&QelGameClient::SendReqNpcIn};
  Every _lodPass{0.2};
};
