// Stands in for src/ui/screens/hotkeys/plain_hotkey_bar.h until it is built.
#include "ui/screens/skills/plain_hotkey_bar.h"

#include "kit/unbuilt.h"
#include "ui/screens/skills/hotkey_slot_view.h"

Ref<PlainHotkeyBar> PlainHotkeyBar::Mount(Node&, QelHotkeyHud&) {
  return Unbuilt("PlainHotkeyBar::Mount", Ref<PlainHotkeyBar>());
}
std::vector<Ref<HotkeySlotView>> PlainHotkeyBar::VisibleSlots() const { return {}; }
void PlainHotkeyBar::Arrange() {}
