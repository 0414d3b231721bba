#include "fx/footsteps.h"

#include "engine/base/text.h"
#include "fx/sound_ids.h"
#include "kit/engine.h"

int32_t QelFootsteps::WalkBase(std::string_view avatarId) {
  using namespace QelSoundIds;
  static constexpr std::pair<std::string_view, int32_t> kBodies[] = {
      {"el_ba", ElBigWalk},   {"el_rf", ElWomanWalk}, {"el_rm", ElManWalk},   {"ka_at", KaBigWalk},
      {"ka_wt", KaSmallWalk}, {"ka_pu", KaWomanWalk}, {"ka_pt", KaWomanWalk}, {"ka_tu", KaManWalk}};
  for (auto& [body, sound] : kBodies)
    if (BeginsFold(avatarId, body)) return sound;
  return ElManWalk;
}

// Two sounds for walking, then three for running.
int32_t QelFootsteps::Next(std::string_view avatarId, bool run, uint32_t& cursor) {
  const auto step = int32_t(cursor++ % (run ? 3 : 2));
  return WalkBase(avatarId) + (run ? 2 : 0) + step;
}
