// Stands in for src/ui/mobile/invite_hud.h until it is built.
#include "ui/mobile/invite_hud.h"

#include "kit/unbuilt.h"

// The three TryShow methods ignore both the name and the Answer, so an Answer is neither kept nor
// used, and each offers false as its result. ui_mobile.cpp defines the same three.
bool QelQelmInviteHud::TryShowGuild(const std::string&, Answer) {
  return Unbuilt("QelQelmInviteHud::TryShowGuild", false);
}
bool QelQelmInviteHud::TryShowAlliance(const std::string&, Answer) {
  return Unbuilt("QelQelmInviteHud::TryShowAlliance", false);
}
bool QelQelmInviteHud::TryShowFriend(const std::string&, Answer) {
  return Unbuilt("QelQelmInviteHud::TryShowFriend", false);
}
