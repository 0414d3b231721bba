// SystemLog: the panel beside the chat that tells of blows, loot and refusals. Without a text it keeps nothing.
//
//   log.Bind(text);
//   QelMsgBus::OnMsgOutput.Set(log, &SystemLog::Append);
#pragma once
#include "engine/ui/text.h"
#include "model/chat/msg_bus.h"

class SystemLog : public Component {
 public:
  static constexpr int kLateOrder = -1;  // before the list is scrolled, which has grown by then
  static constexpr size_t MsgOutputMaxLines = 60;

  void Bind(Text&);
  void Append(const QelMsgBus::Line&);
  void Clear();
  bool IsSeen() const;  // not while a window, or the player, has hidden it

  void LateUpdate();

 private:
  Ref<Text> _text;
  std::deque<std::string> _lines;
  bool _dirty = false;
};
