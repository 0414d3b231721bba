/*
 * Feeds made-up SDL key events to a headless screen and reads an input field afterwards. Without
 * focus, or without the modifier, the paste keys have to leave the field empty.
 */
#include "engine/platform/screen.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include "engine/ui/controls.h"
#include "support/frame.h"
#include "support/ui_stage.h"

using namespace engine;

TEST_CASE("what is in the clipboard is pasted into the field that has the focus") {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
  REQUIRE(SDL_Init(SDL_INIT_VIDEO) == 0);
  SDL_SetClipboardText("Brann");
  Screen screen({.headless = true, .width = 64, .height = 64});
  Stage stage;
  auto& field = stage.Add<InputField>({0, 0}, {200, 40});
  // Returns the field's text after the press. Nothing clears the field between presses, so the
  // second paste adds to the first.
  const auto press = [&](SDL_Keycode key, uint16_t modifiers) {
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym = {.sym = key, .mod = modifiers};
    screen.Take(event);
    event.type = SDL_KEYUP;
    screen.Take(event);
    Frame();
    Frame();  // text and keys take turns
    return field.Value();
  };
  CHECK(press(SDLK_v, KMOD_LCTRL) == "");
  field.Focus();
  Frame();
  CHECK(press(SDLK_v, KMOD_NONE) == "");
  CHECK(press(SDLK_v, KMOD_LCTRL) == "Brann");
  CHECK(press(SDLK_INSERT, KMOD_LSHIFT) == "BrannBrann");
  SDL_Quit();
}
