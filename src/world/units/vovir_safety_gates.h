#pragma once

namespace QelVovirSafetyGates {

// Takes the sand gates of the war map away, and all that would still bar their doorways. Call it when the map's
// collision is there.
void Open(std::string_view mapId);

}  // namespace QelVovirSafetyGates
