// UiPainter: one pass down each canvas writes the frame's quads, in drawing order, and the list of what pointers can
// hit.
#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/quads.h"

namespace engine {

struct UiHit {
  Ref<Graphic> graphic;
  Plane square;  // the unit square, on the screen
  const UiClip* clip;
  bool Contains(Vec2 pixels) const;
};

class UiPainter {
 public:
  static UiPainter& Get();
  void Paint();  // all canvases

  const UiQuads& Quads() const { return _quads; }
  std::span<const UiHit> Hits() const { return _hits; }

  // What graphics call to show themselves, in units of the element at hand.
  const UiPlace& Place() const { return _place; }
  void Textured(const Texture*, const Rect&, const Rect& uv);  // none: a plain box
  // Nine pieces between four steps right and up.
  void Sliced(const Texture&, const std::array<UiQuads::Vertex, 4>& steps);
  void Piece(const Texture*, std::span<const UiQuads::Vertex> convex);
  void Letters(std::span<const UiLetter>, std::span<const UiLetterLine>, std::span<const Color> tints, float scale);
  void CutRound();                    // the rest of this element, to the ellipse inside it
  void Again(Graphic&, Vec2 offset);  // the element once more, elsewhere

 private:
  struct Area {  // what an element hands down
    UiPlace place;
    const UiClip* clip;
    float alpha = 1;
    bool hits = true;
  };
  void PaintCanvas(Canvas&);
  void Walk(Node&, const Area& above);
  void Visit(Node&, Area&);
  void Show(Graphic&, const Area&);
  const UiClip* Narrow(const UiClip&, const UiPlace&, bool round);
  UiQuads::Ink InkFor(const Texture*, Vec2 uvMin, Vec2 uvMax) const;

  UiQuads _quads;
  std::vector<UiHit> _hits;
  std::deque<UiClip> _clips;

  // The element at hand.
  UiPlace _place;
  const UiClip* _clip = nullptr;
  Color _color, _white;  // its own colour, and what white becomes
  std::vector<uint32_t> _tints;
};

}  // namespace engine
