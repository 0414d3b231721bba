// LiveRanking: a zone's standings in an older exported layout, which has a holder of rows for each nation.
//
//   panel.Get<LiveRanking>()->Apply(&list);
#pragma once
#include "engine/ui/graphic.h"
#include "kit/engine.h"

struct QelRankList;

class LiveRanking : public Component {
 public:
  Ref<Node> ElvenContent, OrcContent;  // of the second nation and of the first
  Ref<Node> loading;
  std::vector<std::shared_ptr<Sprite>> classIcons;

  void PreparePanel();
  void Apply(const QelRankList* list);  // none: the rows stay
  void SetLoading(bool on);
  void ShowRanking(const std::string&) {}  // an action that layouts store

  void Enabled() { PreparePanel(); }
  static void Fields(FieldList&);

 private:
  bool _prepared = false;
};
