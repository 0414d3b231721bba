// QelQuestion: asks before something that can't be taken back. It lies above all windows.
//
//   QelQuestion::Ask("This ends the clan. Leave it?", [] { Social::Request(&QelGameClient::SendTovriksWithdraw); });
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
  EndsWith _connection{GameScope::Connection, [this] { Close(); }};
};
