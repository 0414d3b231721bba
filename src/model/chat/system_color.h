// The colour of QelMsgBus::System. By it a listener tells the answers to the player from the reports of a fight:
//
//   if (line.Color == QelMsgBus::kSystemColor) ShowMessage(line.Text);
#pragma once
#include "engine/base/math.h"

namespace QelMsgBus {

inline constexpr engine::Color kSystemColor{1, 0.85f, 0.35f};

}  // namespace QelMsgBus
