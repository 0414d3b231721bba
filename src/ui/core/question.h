// QelQuestion: asks before something that can't be taken back, and names it with its price. It lies above all windows.
//
//   QelQuestion::Ask("Remove " + name + " from the clan?",
//                    [name] { Social::Request(&QelGameClient::SendTovriksRemove, name); });
//
// The answer is for what was named, so the function keeps that, and does nothing when it has changed since. A death, a
// new body or another zone take the question away.
#pragma once
#include "kit/pending.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/core/kit/code_window.h"

class QelQuestion : public CodeWindow, public Singleton<QelQuestion> {
 public:
  using Base = CodeWindow;
  QelQuestion();
  static void Ask(std::string_view question, std::function<void()> yes);

 private:
  void Build(Panel window) override;
  void Closed() override { _yes.Forget(); }

  Ref<Text> _question;
  Pending<> _yes;
  EndsWith _body{GameScope::Body, [this] { Close(); }};
};
