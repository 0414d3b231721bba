#pragma once

// Asks the player whether to accept an invitation. False when the question can't be shown; then nobody is called.
namespace QelQelmInviteHud {
using Answer = std::function<void(bool accept)>;
bool TryShowGuild(const std::string& clan, Answer answer);
bool TryShowAlliance(const std::string& clan, Answer answer);
bool TryShowFriend(const std::string& name, Answer answer);
}  // namespace QelQelmInviteHud
