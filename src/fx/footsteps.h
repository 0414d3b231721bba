// The sounds of a character's steps. Each character has a cursor of its own:
//
//   audio.PlayOnce(QelFootsteps::Next(avatarId, running, _steps), node().WorldPos());
#pragma once

namespace QelFootsteps {
int32_t WalkBase(std::string_view avatarId);
int32_t Next(std::string_view avatarId, bool run, uint32_t& cursor);
}  // namespace QelFootsteps
