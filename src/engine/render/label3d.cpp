/*
 * Names the label's fields for the field list; hiddenBy and givesWay aren't among them.
 */
#include "engine/render/label3d.h"

#include "engine/assets/fields.h"
#include "engine/ui/font.h"

namespace engine {

void Label3d::Fields(FieldList& f) {
  f("text", &Label3d::text)("font", &Label3d::font)("height", &Label3d::height)("leastPixels", &Label3d::leastPixels);
  f("color", &Label3d::color)("rim", &Label3d::rim);
}

}  // namespace engine
