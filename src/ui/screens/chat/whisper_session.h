// WhisperSession: one conversation of the whisper windows. It shows as an open window, as a tab that counts what is
// unread, or not at all. It sits on the open window.
//
//   auto& session = window.Add<WhisperSession>();
//   session.Bind("Tove", tab);
//   session.Add("Tove", "Hello", false);
#pragma once
#include "engine/scene/event.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class InputField;
class Text;
}  // namespace engine

class WhisperSession : public Component {
 public:
  static constexpr size_t MaxLines = 40;
  Event<> onShown;  // its window or its tab has come or gone
  Event<> onClose;
  Event<const std::string&> onSend;

  void Bind(const std::string& peer, Node& tab);
  void Add(std::string_view speaker, std::string_view message, bool fromSelf);
  void Expand();
  void Minimize();
  void Blink(float seconds);  // so many have passed

  const std::string& PeerName() const { return _peer; }
  bool IsExpanded() const { return node().ActiveSelf(); }
  Ref<Node> Tab() const { return _tab; }

 private:
  void BindInput();
  void BindButtons();
  void OnSubmit(const std::string& text);
  void FocusInput();
  void NotifyUnread();
  void ClearUnread();
  void ShowBlink(bool lit);

  std::string _peer;
  Ref<Node> _tab;
  Ref<Text> _chatLog, _msgCount;
  Ref<InputField> _input;
  std::array<Ref<Node>, 2> _litBars, _normalBars;
  std::deque<std::string> _log;
  int _unread = 0;
  bool _blinkPhase = false;
  float _blinkTimer = 0;
};
