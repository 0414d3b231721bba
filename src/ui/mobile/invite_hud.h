// Asks the player whether to accept an invitation. The popups send nothing themselves.
//
//   if (!QelQelmInviteHud::TryShowParty(name, [](bool accept) { Reply(accept); })) Reply(false);
#pragma once

namespace QelQelmInviteHud {

using Answer = std::function<void(bool accept)>;  // called once, after the popup has hidden itself

// False when the question can't be shown; then nobody is called. A new question replaces one that is still open in
// the same popup, after a moment in which nothing can be tapped there; the last three share theirs.
bool TryShowParty(const std::string& inviter, Answer answer);
bool TryShowTrade(const std::string& name, Answer answer);
bool TryShowGuild(const std::string& clan, Answer answer);
bool TryShowAlliance(const std::string& clan, Answer answer);
bool TryShowFriend(const std::string& name, Answer answer);

// Without an answer.
void HideParty();
void HideTrade();
void HideGuild();
void HideAll();

}  // namespace QelQelmInviteHud
