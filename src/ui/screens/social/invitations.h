// Invitations to a clan, to an alliance and to a friendship, which share one popup. Those of different kinds wait there
// for each other; of one kind the server knows only the last, which replaces the one before.
//
//   Invitations::Ask({.show = QelQelmInviteHud::TryShowFriend, .name = "Tove", .answer = SendAnswer});
#pragma once
#include "ui/mobile/invite_hud.h"

namespace Invitations {

struct Invitation {
  bool (*show)(const std::string& name, QelQelmInviteHud::Answer) = nullptr;
  std::string name;
  std::string_view wish;  // for the log, when it can't be shown and so is declined
  QelQelmInviteHud::Answer answer;
};
void Ask(Invitation);

}  // namespace Invitations
