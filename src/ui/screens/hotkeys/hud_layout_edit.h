// The places and sizes that the player has given the parts of the HUD, kept for each character. Several widgets write
// to the one file, so each loads it afresh before it changes it.
//
//   QelHudLayoutFile file = QelHudLayout::Load();
//   QelHudLayout::Capture(file, QelHudLayout::Chat, _root->rect);
//   QelHudLayout::Save(file);
//
//   QelHudLayout::Apply(QelHudLayout::Load(), QelHudLayout::Chat, _root->rect);
#pragma once
#include "kit/engine.h"

namespace engine {
class FieldList;
class UiRect;
}  // namespace engine

struct QelHudWidgetPos {
  std::string id;
  float x = 0, y = 0;  // from the widget's anchor
  static void Fields(FieldList&);
};

struct QelHudLayoutFile {
  int slotCount = 5;  // of the plain hotkey bar
  float joystickScale = 1, hotkeyScale = 1, attackScale = 1;
  std::vector<QelHudWidgetPos> widgets;
  static void Fields(FieldList&);
};

namespace QelHudLayout {

// The ids of the widgets.
inline constexpr std::string_view Joystick = "joystick", Cluster = "cluster", Channel = "channel", Target = "target",
                                  Settings = "settings", CmdStrip = "cmdstrip", BuffList = "buffs",
                                  GenieBar = "geniebar", Chat = "chat", StateBar = "statebar", CmdBar = "cmdbar",
                                  TopRight = "topright";

inline constexpr int MinSlots = 5, MaxSlots = 8;
inline constexpr float MinScale = 0.65f, MaxScale = 1.6f;

inline bool Editing = false;  // the controls are being arranged, and don't act

std::string PrefsKey();
QelHudLayoutFile Load();       // the defaults when there is none, or one that can't be read
void Save(QelHudLayoutFile&);  // brings its values into their ranges first

// Both do nothing without a widget.
void Capture(QelHudLayoutFile&, std::string_view id, const UiRect* widget);
void Apply(const QelHudLayoutFile&, std::string_view id, UiRect* widget);

}  // namespace QelHudLayout
