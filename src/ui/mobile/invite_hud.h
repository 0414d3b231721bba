// Asks the player whether to accept an invitation. The popups send nothing themselves.
//
//   if (!QelQelmInviteHud::TryShowParty(name, [](bool accept) { Reply(accept); })) Reply(false);
//
// Those to a clan, to an alliance and to a friendship share a popup and wait there for each other. Of one kind the
// server knows only the last, which replaces the one before.
#pragma once

namespace QelQelmInviteHud {

using Answer = std::function<void(bool accept)>;  // called once, after the popup has hidden itself

// False when the question can't be shown; then nobody is called.
bool TryShowParty(const std::string& inviter, Answer answer);
bool TryShowTrade(const std::string& name, Answer answer);
bool TryShowGuild(const std::string& clan, Answer answer);
bool TryShowAlliance(const std::string& clan, Answer answer);
bool TryShowFriend(const std::string& name, Answer answer);

// Without an answer.
void HideTrade();
void HideAll();

}  // namespace QelQelmInviteHud
