#include "engine/platform/event_age.h"

#include <SDL.h>
#include <SDL_syswm.h>  // apart from the other sources, since it may bring X11's macros along

namespace engine {

namespace {

double Seconds(uint32_t milliseconds) { return milliseconds / 1000.0; }

#ifdef SDL_VIDEO_DRIVER_X11
// The X server counts from a start of its own: the event that came soonest tells from when. It shares this clock, from
// which SDL's drifts away within hours.
double AgeByServer(uint32_t time) {
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  const uint32_t behind = uint32_t(std::chrono::duration_cast<std::chrono::milliseconds>(now).count()) - time;
  static uint32_t least = behind;
  if (int32_t(behind - least) < 0) least = behind;
  return Seconds(behind - least);
}
#endif

}  // namespace

// SDL stamps an event when it hears of it. On a phone that is at once; under X11 it is after the long frame, so there
// the server's own time counts, which comes in a message before each event.
double AgeOf(const SDL_Event& event) {
  static double serverAge = 0;
#ifdef SDL_VIDEO_DRIVER_X11
  if (event.type == SDL_SYSWMEVENT && event.syswm.msg->subsystem == SDL_SYSWM_X11) {
    const XEvent& x = event.syswm.msg->msg.x11.event;
    if (x.type >= KeyPress && x.type <= LeaveNotify) serverAge = AgeByServer(uint32_t(x.xbutton.time));
  }
#endif
  const double age = Seconds(SDL_GetTicks() - event.common.timestamp);
  const bool isButton = event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP;
  return isButton ? std::max(age, serverAge) : age;
}

}  // namespace engine
