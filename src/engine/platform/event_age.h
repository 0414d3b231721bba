// How many seconds ago the player did what an event tells. It waits while a frame takes long.
//
//   const double at = Clock::Real() - AgeOf(event);      // of every event, in their order
#pragma once

union SDL_Event;

namespace engine {

double AgeOf(const SDL_Event&);

}  // namespace engine
