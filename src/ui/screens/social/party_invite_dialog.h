// QelPartyInviteDialog: asks whether the player joins the party that invites, and sends the answer. It asks by the
// invitation popup; without that by the HUD's own dialog; without either it can only tell of the invitation.
//
//   if (auto* dialog = QelPartyInviteDialog::Instance()) dialog->ShowPendingDirect();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"

class QelPartyInviteDialog : public Component, public Singleton<QelPartyInviteDialog> {
 public:
  void Bind(const QelUifBuilder::BuildResult&);
  void ShowPending();  // twice for one invitation is as once
  void ShowPendingDirect() { ShowPending(); }
  void Hide() { _dialog.Hide(); }

  void Answer(bool accept);
  static void AnswerStatic(bool accept);  // leaves the dialog as it is

 private:
  LayoutScreen _dialog;
};
