// Screen: the window, or the off-screen image that takes its place.
#pragma once
#include "engine/loop.h"

struct SDL_Window;
union SDL_Event;
struct SDL_TouchFingerEvent;

namespace engine {

class Screen {
 public:
  explicit Screen(const LoopOptions&);
  ~Screen();
  Screen(const Screen&) = delete;
  Screen& operator=(const Screen&) = delete;

  void TakeInput();  // posts what the player did since the last call
  void Take(const SDL_Event&);
  void Show();  // the finished frame
  void Resize(int width, int height);

 private:
  void TakeFinger(const SDL_TouchFingerEvent&, double at);
  void TakeSize();
  void TellSystem();  // whether the player types, and whether the screen may go dark

  SDL_Window* _window = nullptr;
  void* _context = nullptr;
  std::vector<int64_t> _fingers;  // the system's names of those on the screen, by ours
  double _heard = 0;              // when the last events came: the next ones are younger
};

}  // namespace engine
