// A screen for windows. With SAMPLE=folder they look as in that sample world, and with SCREENSHOTS=folder they can be
// looked at there.
#pragma once
#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/base/clock.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "support/frame.h"
#include "support/ui_stage.h"
#include "ui/core/kit/code_window.h"

class Screen : public Stage {
 public:
  explicit Screen(Vec2 size = {1920, 1080}) : Stage(size) {
    if (const char* folder = getenv("SAMPLE")) {
      Files::SetFolders({.data = folder});
      SetBuiltIn(PackFile::Open(std::string(folder) + "/app/application.pack"));
      QelUiFonts::Boot();
    }
    hudCanvas = root;
    canvas.fitScreen = true;
    canvas.reference = {1024, 768};
    canvas.match = 0.5f;
    canvas.order = 100;
  }
  ~Screen() {
    Destroy(scene);
    Text::restyle = nullptr;
    SetBuiltIn(nullptr);
  }

  Node& scene = Node::Create("Scene");

  void Frame() {
    ::Frame();
    ui::Paint();
  }
  // A finger goes down on the first element and on to each of the others; then it is lifted.
  void Touch(std::initializer_list<Node*> way, const char* screenshot = nullptr) {
    static int finger = 0;
    ++finger;
    TouchPhase phase = TouchPhase::Began;
    Vec2 at(0);
    for (Node* element : way) {
      at = element ? element->rect->ToScreen(element->rect->Local().Center()) : Vec2(5);
      PostTouch(finger, at, std::exchange(phase, TouchPhase::Moved));
      Frame();
    }
    if (screenshot) Save(screenshot);
    PostTouch(finger, at, TouchPhase::Ended);
    Frame();
    Frame();
  }
  void Save(std::string_view name) {
    const char* folder = getenv("SCREENSHOTS");
    if (!folder) return;
    Frame();
    Frame();
    Frame();
    Vec2 size = Device::ScreenSize();
    WritePng(fmt::format("{}/{}_{}x{}.png", folder, name, size.x, size.y), int(size.x), int(size.y), Screenshot());
  }
};
