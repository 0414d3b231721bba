// A text in the world that always faces the camera, centred on its object. All of them together are one draw,
// over the finished image and at the screen's own resolution, so that they are sharp at any render scale.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Font;

class Label3d : public Component {
 public:
  std::string text;            // as it stands, without tags
  std::shared_ptr<Font> font;  // none: the standard one
  float height = 0.18f;        // of a line, in metres
  float leastPixels = 11;      // from afar it stays so large on the screen that it can be read
  Color color = kWhite, rim = kBlack.WithAlpha(0.8f);
  uint32_t hiddenBy = 0;  // layers of colliders: it is not drawn while one of them stands before it
  enum class GivesWay : uint8_t { Never, ToNearer, ToAll };
  GivesWay givesWay = GivesWay::Never;  // it fades away while such a label, or one that gives way less, covers it
  static void Fields(FieldList&);

 private:
  friend class LabelPainter;
  bool _hidden = false;
  int _nextSightTest = 0;  // a frame
  std::string _measured;   // the text of that width
  float _width = 0;
  bool _covered = false;
  float _opacity = 1;
  double _drawnAt = 0;
};

}  // namespace engine
