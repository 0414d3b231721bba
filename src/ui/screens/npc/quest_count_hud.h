// QelQuestCountHud: a button with the number of open quests, which leads to the journal. It is mounted hidden.
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelQuestCountHud : public Component, public Singleton<QelQuestCountHud> {
 public:
  void Bind(Node& canvas);
  void Show();
  void Refresh();

 private:
  Ref<Node> _root;
  Ref<Text> _count;
};
