/*
 * Opens an SDL window with an OpenGL ES 3.0 context, or an off-screen target when headless, and
 * turns SDL's events into the engine's own input. TakeInput empties the queue through Take, which
 * posts input events, and TellSystem then tells SDL whether text is wanted and whether the screen
 * must stay awake. TakeSize keeps Gpu and Device at the same size, at the start and after each
 * change. A missing _window means headless, and the methods test for it.
 */
#include "engine/platform/screen.h"

#include <SDL.h>

#include "engine/gpu/gpu.h"
#include "engine/platform/device.h"
#include "engine/platform/event_age.h"
#include "engine/platform/input.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/node.h"
#include "engine/ui/input_field.h"

namespace engine {
namespace {

// Marks a free place in _fingers.
constexpr int64_t kNoFinger = std::numeric_limits<int64_t>::min();

// The ranges work only while Key lists its letters, digits and function keys in SDL's order:
// SDLK_c becomes Key::A + 2. Codes outside a range give None there, so at most one range answers.
Key KeyOf(SDL_Keycode code) {
  auto in = [&](SDL_Keycode first, SDL_Keycode last, Key key) {
    return code >= first && code <= last ? Key(int(key) + code - first) : Key::None;
  };
  for (Key key : {in(SDLK_a, SDLK_z, Key::A), in(SDLK_0, SDLK_9, Key::D0), in(SDLK_F1, SDLK_F12, Key::F1),
                  in(SDLK_KP_1, SDLK_KP_9, Key::Keypad1)})
    if (key != Key::None) return key;
  // Several codes may share a key: both Return keys, the left and right modifiers, and Android's
  // back button, which acts as Escape.
  constexpr std::pair<SDL_Keycode, Key> kOthers[] = {{SDLK_RETURN, Key::Return}, {SDLK_KP_ENTER, Key::Return},
                                                     {SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape},
                                                     {SDLK_SPACE, Key::Space},   {SDLK_TAB, Key::Tab},
                                                     {SDLK_DELETE, Key::Delete}, {SDLK_BACKSPACE, Key::Backspace},
                                                     {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},
                                                     {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},
                                                     {SDLK_HOME, Key::Home},     {SDLK_END, Key::End},
                                                     {SDLK_LSHIFT, Key::Shift},  {SDLK_RSHIFT, Key::Shift},
                                                     {SDLK_LCTRL, Key::Control}, {SDLK_RCTRL, Key::Control},
                                                     {SDLK_LALT, Key::Alt},      {SDLK_RALT, Key::Alt},
                                                     {SDLK_COLON, Key::Colon},   {SDLK_KP_PERIOD, Key::KeypadPeriod},
                                                     {SDLK_EQUALS, Key::Equals}, {SDLK_PLUS, Key::Plus},
                                                     {SDLK_MINUS, Key::Minus}};
  auto found = std::ranges::find(kOthers, code, &std::pair<SDL_Keycode, Key>::first);
  return found == std::end(kOthers) ? Key::None : found->second;
}

// SDL counts left, middle, right; here the right button is 1 and the middle one 2. Further buttons
// all become 3.
int ButtonOf(uint8_t button) {
  return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : 3;
}

// The system stops the program soon after it says so, so this is told at once and not with the other events.
int OnSystemEvent(void*, SDL_Event* event) {
  if (event->type == SDL_APP_WILLENTERBACKGROUND) Loop::Pause(true);
  if (event->type == SDL_APP_DIDENTERFOREGROUND) Loop::Pause(false);
  // SDL ignores what an event watch returns; the events still reach the queue.
  return 0;
}

// Ctrl+V or Shift+Insert, and only while a field is being typed in. The whole clipboard goes out
// as a single Text event, as if it had been typed.
void PasteAt(const SDL_Keysym& key) {
  const bool asked = (key.sym == SDLK_v && (key.mod & KMOD_CTRL)) || (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT));
  if (!asked || !ui::Typing()) return;
  // SDL hands over the memory, which must go back through SDL_free.
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  if (text) PostInput({.kind = InputEvent::Kind::Text, .text = text.get()});
}

// What is typed while the system isn't asked for text is lost, and in a long frame the first letters come together with
// the click that gives a field the focus. So text always comes, unless a keyboard on the screen would come with it.
bool WantsText() { return ui::Typing() || !SDL_HasScreenKeyboardSupport(); }

// A window that is larger than the first display, on which it opens, gets the largest size of its shape that has room
// there with a title bar.
glm::ivec2 FitDisplay(glm::ivec2 wanted) {
  constexpr int kTitleBar = 40;
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0 || (wanted.x <= room.w && wanted.y <= room.h)) return wanted;
  // The tighter side decides. For 2560x1440 in a room of 1920x1040 the shares are 0.75 and 1000 /
  // 1440 = 0.694, so the window becomes 1777x1000. When the room can't be found out, the wanted
  // size stays.
  const double share = std::min(double(room.w) / wanted.x, double(room.h - kTitleBar) / wanted.y);
  return glm::dvec2(wanted) * share;
}

void Check(bool good) {
  if (!good) throw std::runtime_error(fmt::format("no window: {}", SDL_GetError()));
}

}  // namespace

Screen::Screen(const LoopOptions& options) {
  if (options.headless) {
    Gpu::OpenHeadless(options.width, options.height);
    TakeSize();
    return;
  }
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // fingers and the mouse are told apart
  // With these two left on, SDL would make mouse events out of touches or the reverse, and one tap
  // could arrive twice.
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
  Check(SDL_Init(SDL_INIT_VIDEO) == 0);
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // for AgeOf
  // The attributes count for windows and contexts made afterwards, so they come before
  // SDL_CreateWindow.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  constexpr uint32_t kHow = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  const glm::ivec2 size = FitDisplay({options.width, options.height});
  _window =
      SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, kHow);
  Check(_window);
  _context = SDL_GL_CreateContext(_window);
  Check(_context);
  // Swapping waits for the display's refresh, so Show holds the loop to its pace.
  SDL_GL_SetSwapInterval(1);
  // Creating the context has also made it current on this thread. The size here is in window
  // units; TakeSize below puts in the real pixels, which can be more on a dense display.
  Gpu::Adopt(size.x, size.y);
  SDL_AddEventWatch(OnSystemEvent, nullptr);
  TakeSize();
}

Screen::~Screen() {
  // Comes first, while the context still exists; the rest is undone in the reverse order of the
  // constructor.
  Gpu::Close();
  if (!_window) return;
  SDL_DelEventWatch(OnSystemEvent, nullptr);
  SDL_GL_DeleteContext(_context);
  SDL_DestroyWindow(_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::TakeSize() {
  // Without a window this is the answer; with one, the drawable size in pixels replaces it.
  glm::ivec2 size = Gpu::ScreenSize();
  if (_window) SDL_GL_GetDrawableSize(_window, &size.x, &size.y);
  Gpu::SetScreenSize(size.x, size.y);
  Device::Edit().screenSize = size;
  Device::Edit().safeArea = {{0, 0}, size};
  // When the display can't tell its density, Device keeps the value it had.
  float dpi = 0;
  if (_window && SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(_window), &dpi, nullptr, nullptr) == 0)
    Device::Edit().dpi = dpi;
}

void Screen::TakeInput() {
  if (!_window) return;
  SDL_Event event;
  while (SDL_PollEvent(&event)) Take(event);
  // Set once the queue is empty: whatever comes later can't have happened before this moment,
  // which Take relies on.
  _heard = Clock::Real();
  TellSystem();
}

void Screen::Show() { _window ? SDL_GL_SwapWindow(_window) : Gpu::EndFrame(); }

void Screen::Resize(int width, int height) {
  if (_window) SDL_SetWindowSize(_window, width, height);
  // Without a window, TakeSize reads this size back from Gpu. With one, it puts the drawable size
  // in its place.
  Gpu::SetScreenSize(width, height);
  TakeSize();
}

// Compares with SDL's present state first, so that the calls are made only when something changes.
void Screen::TellSystem() {
  const bool text = WantsText();
  if (text != bool(SDL_IsTextInputActive())) text ? SDL_StartTextInput() : SDL_StopTextInput();
  bool awake = Device::SleepTimeout() == Device::kNeverSleep;
  // The screen saver should be on exactly when `awake` is false, so equal values mean that it has
  // to be switched.
  if (awake == bool(SDL_IsScreenSaverEnabled())) awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

// Fingers are numbered from 0, the lowest free number first.
void Screen::TakeFinger(const SDL_TouchFingerEvent& e, double at) {
  // A finger already known keeps its number; a new one takes the first free place, or a new place
  // at the end. When fingers 0 and 1 are down and 0 is lifted, the next touch becomes 0 and the
  // other stays 1. Lifting frees the place, but the event still carries its number.
  auto known = std::ranges::find(_fingers, e.fingerId);
  if (known == _fingers.end()) known = std::ranges::find(_fingers, kNoFinger);
  if (known == _fingers.end()) known = _fingers.insert(known, kNoFinger);
  *known = e.type == SDL_FINGERUP ? kNoFinger : e.fingerId;
  TouchPhase phase = e.type == SDL_FINGERDOWN ? TouchPhase::Began
                     : e.type == SDL_FINGERUP ? TouchPhase::Ended
                                              : TouchPhase::Moved;
  // SDL gives positions from 0 to 1, counted from the top; here they are pixels from the bottom.
  // On a screen 1000 high, a y of 0.25 becomes 750.
  PostInput({.kind = InputEvent::Kind::Touch,
             .touch = {.finger = int(known - _fingers.begin()),
                       .pos = Vec2(e.x, 1 - e.y) * Device::ScreenSize(),
                       .phase = phase,
                       .at = at}});
}

void Screen::Take(const SDL_Event& e) {
  // The time of the event itself, not of its frame: now less its age, but never before the queue
  // was last emptied.
  const double at = std::max(_heard, Clock::Real() - AgeOf(e));
  // From window units, counted from the top, to screen pixels from the bottom. In an 800x600
  // window with 1600x1200 pixels, (200, 150) becomes (400, 900).
  auto mouse = [&](int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    PostInput({.kind = InputEvent::Kind::MouseMove,
               .touch = {.pos = Vec2(x, height - y) * Device::ScreenSize() / Vec2(width, height)}});
  };
  switch (e.type) {
    case SDL_QUIT: return Device::Quit();
    case SDL_WINDOWEVENT:
      if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) TakeSize();
      if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Lifecycle::TellAll(Callback::AppFocus, true);
      if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Lifecycle::TellAll(Callback::AppFocus, false);
      return;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return TakeFinger(e.tfinger, at);
    case SDL_MOUSEMOTION: return mouse(e.motion.x, e.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // The button event carries no position, so the position is posted just before it.
      mouse(e.button.x, e.button.y);
      return PostInput({.kind = InputEvent::Kind::MouseButton,
                        .touch = {.at = at},
                        .button = ButtonOf(e.button.button),
                        .down = e.type == SDL_MOUSEBUTTONDOWN});
    case SDL_MOUSEWHEEL: return PostInput({.kind = InputEvent::Kind::Wheel, .wheel = e.wheel.preciseY});
    case SDL_TEXTINPUT: return PostInput({.kind = InputEvent::Kind::Text, .text = e.text.text});
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      // The pasted text is posted ahead of the key event itself.
      if (e.type == SDL_KEYDOWN) PasteAt(e.key.keysym);
      // On a phone Return also ends the typing; the key is posted as well, after Done.
      if (e.type == SDL_KEYDOWN && Device::Mobile() && e.key.keysym.sym == SDLK_RETURN)
        PostInput({.kind = InputEvent::Kind::Done});
      // Repeats of a held key are posted as further presses, and unknown keys go out as Key::None.
      return PostInput({.kind = InputEvent::Kind::Key, .down = e.type == SDL_KEYDOWN, .key = KeyOf(e.key.keysym.sym)});
  }
}

}  // namespace engine
