/*
 * Lays open windows out beside each other. Update lists the active windows that aren't questions
 * and stops there if neither they nor the screen have changed. Otherwise the windows that were
 * moved aside go home first, and then each one, from the latest opened to the oldest, finds room
 * among those already shown or is marked as covered.
 */
#include "ui/mobile/window_places.h"

#include <ranges>

#include "engine/platform/device.h"
#include "ui/core/safe_area.h"

namespace {

constexpr float kGap = 1;  // pixels

PixelBox RoomFor(const UiRect& window) { return PixelBox::Of(QelSafeArea::Bounds(*window.node().Parent()->rect)); }

bool IsInTheMiddle(const PixelBox& window, const PixelBox& room) {
  // In a room 1000 wide the side is 50: a window with gaps of 60 and 200 is in the middle, one
  // with gaps of 40 and 200 isn't.
  constexpr float kSideShare = 0.05f;
  const float side = kSideShare * (room.max.x - room.min.x);
  return window.min.x - room.min.x > side && room.max.x - window.max.x > side;
}

}  // namespace

void WindowPlaces::Update() {
  std::vector<Window> open;
  All<WindowFrame>([&](WindowFrame& frame) {
    if (!frame.node().Active() || frame.isQuestion) return;
    const PixelBox box = frame.Bounds();
    open.push_back({.frame = frame, .size = glm::round(box.max - box.min), .pos = frame.node().rect->Pos()});
  });
  std::ranges::sort(open, {}, [](const Window& window) { return window.frame->Opened(); });
  const Vec2 screen = Device::ScreenSize();
  if (open == _open && screen == _screen) return;
  // This needs the old list with its homes, so it has to run before _open is replaced.
  GoHome();
  _open = std::move(open);
  _screen = screen;
  Arrange();
}

void WindowPlaces::GoHome() {
  for (const Window& window : _open) {
    if (!window.frame) continue;
    window.frame->covered = false;
    // A window that has been moved since Arrange placed it keeps its new place.
    if (window.home && window.Place().Pos() == window.pos) window.Place().SetPos(*window.home);
  }
}

void WindowPlaces::Arrange() {
  std::vector<Window*> shown;
  for (Window& window : _open | std::views::reverse) {
    window.frame->covered = !FindRoom(window, shown);
    if (!window.frame->covered) shown.push_back(&window);
  }
  // Taken after the whole pass, since FindRoom can still move a window that was placed earlier.
  // Stale positions would look like a change at the next Update.
  for (Window& window : _open) window.pos = window.Place().Pos();
}

// The window is older than those that are shown already. One in the middle makes room for one at a side; else the later
// one does. One that darkens the rest would darken them, too.
bool WindowPlaces::FindRoom(Window& window, std::span<Window* const> shown) {
  if (window.frame->dimmer && !shown.empty()) return false;
  const PixelBox box = window.Box();
  const auto overlaps = [&](const Window* other) { return other->Box().Overlaps(box); };
  const auto inTheWay = std::ranges::find_if(shown, overlaps);
  if (inTheWay == shown.end()) return true;
  const PixelBox room = RoomFor(window.Place());
  const bool gives = IsInTheMiddle(box, room) && !IsInTheMiddle((*inTheWay)->Box(), room);
  // Moving one shown window wouldn't be enough if several are in the way.
  if (!gives && std::ranges::count_if(shown, overlaps) > 1) return false;
  Window& moving = gives ? window : **inTheWay;
  std::vector<PixelBox> others;
  for (const Window* other : shown)
    if (other != &moving) others.push_back(other->Box());
  if (!gives) others.push_back(box);
  return MoveAside(moving, others);
}

// To the nearest place where it lies over none of these.
bool WindowPlaces::MoveAside(Window& window, std::span<const PixelBox> others) {
  const PixelBox box = window.Box(), room = RoomFor(window.Place());
  std::optional<float> nearest;
  for (const PixelBox& other : others)
    for (const float way : {other.min.x - kGap - box.max.x, other.max.x + kGap - box.min.x}) {
      // With the box at 300 to 700, another at 600 to 1000 and a room of 0 to 1280, the ways are
      // -101 and 701. The second would end at 1401, outside the room, so the window moves left to
      // 199.
      const PixelBox moved = box.Moved({way, 0});
      const bool fits = moved.min.x >= room.min.x && moved.max.x <= room.max.x &&
                        std::ranges::none_of(others, [&](const PixelBox& each) { return each.Overlaps(moved); });
      if (fits && std::abs(way) < std::abs(nearest.value_or(INFINITY))) nearest = way;
    }
  if (!nearest) return false;
  if (!window.home) window.home = window.Place().Pos();
  window.Place().SetWorldPos(window.Place().WorldPos() + Vec2(*nearest, 0));
  return true;
}
