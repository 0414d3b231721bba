// How many seconds ago the player did what an event tells. It waits while a frame takes long. Of a server on another
// computer, whose clock is not this one's, it may be anything.
//
//   const double at = std::max(lastFrame, Clock::Real() - AgeOf(event));      // of every event, in their order
#pragma once

union SDL_Event;

namespace engine {

double AgeOf(const SDL_Event&);

}  // namespace engine
