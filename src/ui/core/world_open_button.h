// QelWorldOpenButton: the button that floats over something in the world: "Open" at a shopkeeper, at a gate, at a
// stall.
//
//   Node& open = QelWorldOpenButton::Create(canvas, "Open", *this, [this] { Talk(); });
//   if (QelWorldOpenButton::Held()) return;      // it stays where it is while a finger is on one
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "kit/engine.h"
#include "ui/core/kit/pixel_box.h"

class QelWorldOpenButton : public PointerComponent {
 public:
  enum class Tone : uint8_t { Blue, Red };
  static constexpr Vec2 kSize{108, 34};

  static Node& Create(Node& parent, std::string_view label, Component& owner, std::function<void()> onClick,
                      Tone = Tone::Blue, Vec2 size = kSize);
  static void StyleExisting(Node& root, std::string_view label, Tone);  // of the first button there
  static int Held() { return _allHeld; }                                // how many are pressed right now
  // They give way to all else of the interface, which they would lie on, and to the screen's edge, which would cut
  // them. So does what they are a part of, like a stall's display, whose elements are `own`.
  using Own = bool (*)(const Node& hit);
  static bool HasRoomFor(const PixelBox&, Own = nullptr);
  static std::shared_ptr<Sprite> SpriteFor(Tone, bool pressed);

  void OnPointerDown(PointerEvent&);
  void OnPointerUp(PointerEvent&);
  void Disabled() { Hold(false); }

 private:
  void Hold(bool held);
  bool _held = false;
  static inline int _allHeld = 0;
};
