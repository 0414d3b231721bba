// Draws what one camera sees of all labels.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/render/camera.h"
#include "engine/render/label3d.h"
#include "engine/ui/text_lines.h"

namespace engine {

class LabelPainter {
 public:
  void Draw(const Camera&);  // into the target that is set

 private:
  struct Seen {
    Label3d* label;
    float distance;
    float height;  // of a line, in metres
    float pixels;  // a metre
  };
  struct Vertex {
    Vec3 at;
    Vec2 uv;
    Pixel color;
  };
  static bool InSight(Label3d&, const Camera&);
  void Gather(const Camera&);
  void MakeRoom(const Camera&);
  float WidthOf(Label3d&);  // for a line of height 1
  void Write(const Seen&);
  void AddLetters(Vec3 start, float size, float pixels, float rim, Color);

  std::vector<Seen> _seen;
  std::vector<Vertex> _vertices;
  TextLines _lines;
  Vec3 _right{0}, _up{0};
};

}  // namespace engine
