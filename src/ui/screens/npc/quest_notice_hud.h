// QelQuestNoticeHud: a banner that shows a quest's counts for a moment after each kill that counts.
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/quest_packet.h"

class QelQuestNoticeHud : public Component, public Singleton<QelQuestNoticeHud> {
 public:
  static constexpr double ShowSeconds = 4;

  void Bind(Node& canvas);
  void ShowProgress(uint16_t questId, const QelQuestPacket::Kills& kills);

  void Update();

 private:
  void OnQuestChanged();

  Ref<Node> _root;
  Ref<Text> _text;
  Countdown _shown;
  std::map<uint16_t, QelQuestPacket::Kills> _lastKills;
};
