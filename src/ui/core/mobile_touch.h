// Makes buttons that were laid out for a mouse large enough for a finger.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Button;
}

// On a button that has been enlarged: once is enough.
class QelMobileTouchMark : public Component {};

namespace QelMobileTouch {

inline constexpr float ButtonScale = 1.3f;

void EnlargeButtons(Node& root, float scale = ButtonScale);  // each around its middle
void CenterButtonTexts(Node& root);
void CenterOwnLabels(Button&);  // its texts fill it, those of buttons inside it don't

}  // namespace QelMobileTouch
