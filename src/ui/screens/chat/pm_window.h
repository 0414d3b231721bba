// PmWindow: one conversation in the area of private messages. Collapsed it is a bar with the partner's name, expanded a
// log with a line to write in.
//
//   auto& window = slot.Add<PmWindow>();
//   window.Bind("Tove", log);
//   window.Add("Hello", false);
#pragma once
#include "engine/scene/event.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class InputField;
class Text;
}  // namespace engine

class PmWindow : public Component {
 public:
  using Log = std::deque<std::string>;
  Event<> onExpand, onRemove;
  Event<const std::string&> onSend;

  void Bind(const std::string& peer, std::shared_ptr<Log>);  // leaves it collapsed
  void PlaceInRow(size_t row);                               // or where the player left it
  size_t Row() const { return _row; }
  void DropBelowHp();
  void TakeRoomOfBarOnly(bool only);  // while another window looks for its place

  void Add(std::string_view message, bool fromSelf);
  void Expand();
  void Collapse();
  bool IsExpanded() const { return _opened && _opened->ActiveSelf(); }
  void LateUpdate();

  const std::string& Peer() const { return _peer; }
  bool Alert() const { return _alert; }  // it has unread lines
  void ShowBlink(bool lit);

 private:
  void WireControls();
  void WireHandle(Ref<Node> handle, std::function<void()> onTap);
  void OnTap(Ref<Node> element, std::function<void()> action);
  void Toggle();
  void GoToPlace();
  void SavePlace();
  void Style();
  void ShowLog();

  std::string _peer;
  std::shared_ptr<Log> _log;
  Ref<Node> _closed, _opened, _blink;
  Ref<Text> _messages;
  Ref<InputField> _input;
  Vec2 _openedScale{1};
  Vec2 _barPlace{0};  // the screen may be too small for it at present
  Vec2 _room{0};
  size_t _row = 0;
  std::optional<Vec2> _fromBar;  // how far it opens from its bar; until it is dragged, where the first one does
  bool _alert = false;
};
