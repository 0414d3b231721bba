// QelNoticeAreaHud: the strip at the top of the screen through which the server's notices run, one after another.
//
//   QelNoticeAreaHud::Push("The war begins in ten minutes.");
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"

class QelNoticeAreaHud : public Component, public Singleton<QelNoticeAreaHud> {
 public:
  static void Push(const std::string& line);

  void Bind(Node& canvas);
  void Update();

 private:
  void StartNext();
  void PlaceAtRightEdge();
  void Scroll();

  Ref<Node> _root;
  Ref<Text> _text;
  std::deque<std::string> _queue;
  bool _running = false, _placed = false;
  EndsWith _server{GameScope::Server, [this] {
                     _queue.clear();
                     _running = false;
                   }};
};
