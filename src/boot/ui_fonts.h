// The interface's one font family, and sizes that can be read on a phone.
//
//   label.font = QelUiFonts::Bold();
//   QelUiFonts::EnsureScope(&bar, 9, 11);     // small letters are wanted below this object
//
// After Boot() every text follows the rules by itself, before it is first measured or drawn.
#pragma once
#include "engine/scene/component.h"

namespace engine {
class Font;
class Text;
enum class FontStyle : uint8_t;
}  // namespace engine

class QelUiFontScope : public engine::Component {
 public:
  int MinSize = 10, MaxSize = 11;
  static void Fields(engine::FieldList&);
};

namespace QelUiFonts {

inline constexpr int kMinReadable = 14;

std::shared_ptr<engine::Font> Default();
std::shared_ptr<engine::Font> Bold();
std::shared_ptr<engine::Font> Italic();
void WarmForText(std::string_view text, engine::FontStyle);  // its letters are drawn now, not when it is first shown

void Apply(engine::Text&);
void PolishRoot(engine::Node* root, int smallest = -1, int largest = -1);  // below 0: 14 and 22
QelUiFontScope* EnsureScope(engine::Node* root, int smallest, int largest);
int FromQelmHeight(int height);  // the size for a font height of an exported layout

void Boot();         // at start-up
void LookInPacks();  // which were closed when the first text was written

}  // namespace QelUiFonts
