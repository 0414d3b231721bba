#pragma once
#include "kit/singleton.h"

// Walks the own character to where a quest goes on.
class QelQuestGoto : public engine::Component, public Singleton<QelQuestGoto> {
 public:
  void Cancel();
};
