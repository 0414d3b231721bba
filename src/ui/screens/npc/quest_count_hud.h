// QelQuestCountHud: a button with the number of open quests, which leads to the journal. It shows while one is open.
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelQuestCountHud : public Component, public Singleton<QelQuestCountHud> {
 public:
  void Bind(Node& canvas);
  void Refresh();

 private:
  Ref<Node> _root;
  Ref<Text> _count;
};
