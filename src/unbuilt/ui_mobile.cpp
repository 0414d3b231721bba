// Stands in for src/ui/mobile until it is built.
#include "kit/unbuilt.h"
#include "ui/mobile/invite_hud.h"

// Invites are neither displayed nor queued: each method ignores its name and Answer and offers
// false. invite_hud.cpp defines the same three methods, so link one file only.
bool QelQelmInviteHud::TryShowGuild(const std::string&, Answer) {
  return Unbuilt("QelQelmInviteHud::TryShowGuild", false);
}
bool QelQelmInviteHud::TryShowAlliance(const std::string&, Answer) {
  return Unbuilt("QelQelmInviteHud::TryShowAlliance", false);
}
bool QelQelmInviteHud::TryShowFriend(const std::string&, Answer) {
  return Unbuilt("QelQelmInviteHud::TryShowFriend", false);
}
