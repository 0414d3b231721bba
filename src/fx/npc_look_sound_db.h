#pragma once

// The sounds that an NPC or monster of one look makes; 0 where it has none.
struct QelNpcLookSounds {
  int32_t Move = 0, Attack0 = 0, Attack1 = 0, Struck0 = 0, Struck1 = 0, Dead0 = 0, Dead1 = 0, Breath0 = 0, Breath1 = 0;
};

namespace QelNpcLookSoundDb {
std::optional<QelNpcLookSounds> TryGet(int32_t pictureId);
void EnsureLoaded();
void Invalidate();
}  // namespace QelNpcLookSoundDb
