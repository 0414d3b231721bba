#include "engine/platform/event_age.h"

#include <SDL.h>
#include <SDL_syswm.h>  // apart from the other sources, since it may bring X11's macros along

#include "engine/base/clock.h"

namespace engine {

namespace {

double Between(uint32_t then, uint32_t now) { return std::max(0, int32_t(now - then)) / 1000.0; }

}  // namespace

// SDL stamps an event when it hears of it. On a phone that is at once; under X11 it is after the long frame, so there
// the server's own time counts, which comes in a message before each event.
double AgeOf(const SDL_Event& event) {
  static double serverAge = 0;
#ifdef SDL_VIDEO_DRIVER_X11
  if (event.type == SDL_SYSWMEVENT && event.syswm.msg->subsystem == SDL_SYSWM_X11) {
    const XEvent& x = event.syswm.msg->msg.x11.event;
    if (x.type >= KeyPress && x.type <= LeaveNotify) serverAge = Between(uint32_t(x.xbutton.time), Clock::TickMs());
  }
#endif
  const double age = Between(event.common.timestamp, SDL_GetTicks());
  const bool isButton = event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP;
  return isButton ? std::max(age, serverAge) : age;
}

}  // namespace engine
