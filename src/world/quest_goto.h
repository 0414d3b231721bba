// QelQuestGoto: walks the own character to where a quest goes on: to its nearest monster, or to its NPC to talk.
//
//   if (QelQuestGoto::Ensure().GoToQuest(questId, state)) Hide();      // else the player was told why not
#pragma once
#include "kit/engine.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/game_scope.h"

class QelLocalPlayer;
class QelTargetable;

class QelQuestGoto : public Component, public Singleton<QelQuestGoto> {
 public:
  float arriveDistance = 2.35f, mobArriveDistance = 4.5f;

  bool GoToQuest(uint16_t questId, uint8_t state);
  void Cancel();
  bool Travelling() const { return _trip.has_value(); }

  void Update();

 private:
  struct Trip {
    std::set<int32_t> protoIds;  // of the quest's monsters, or of its one NPC
    bool toMonsters = false;
    int16_t npcSid = 0;
    Vec3 target{0};

    QelTargetable* NearestUnit(Vec3 from) const;
  };

  bool GoToMonsters(std::set<int32_t> protoIds);
  bool GoToNpc(uint16_t questId);
  void Begin(QelLocalPlayer&, Trip, std::string_view name);
  void Aim(QelLocalPlayer&);
  void Arrive(QelLocalPlayer&);

  std::optional<Trip> _trip;
  Every _repath{0.4};
  EndsWith _body{GameScope::Body, [this] { Cancel(); }};
};
