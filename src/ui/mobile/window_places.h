// WindowPlaces: windows that are open together lie beside each other. Where there is no room for both, the one that was
// opened later is shown, and the other comes back after it.
#pragma once
#include "engine/scene/node.h"
#include "ui/core/kit/window_frame.h"

class WindowPlaces {
 public:
  void Update();

 private:
  struct Window {
    Ref<WindowFrame> frame;
    Vec2 size{0};  // in pixels
    Vec2 pos{0};
    std::optional<Vec2> home;  // of one that has moved aside
    bool operator==(const Window& other) const {
      return frame == other.frame && size == other.size && pos == other.pos;
    }
    UiRect& Place() const { return *frame->node().rect; }
    PixelBox Box() const { return frame->Bounds(); }
  };

  void GoHome();
  void Arrange();
  static bool FindRoom(Window&, std::span<Window* const> shown);
  static bool MoveAside(Window&, std::span<const PixelBox> others);

  std::vector<Window> _open;  // in the order in which they were opened
  Vec2 _screen{0};
};
