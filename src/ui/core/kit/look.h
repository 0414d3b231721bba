// The look of the windows that are built in code. Sprites are parts of the kit image; making the content checks that
// they exist. What stretches has a twin for canvases with a 1920x1080 reference, where a unit is smaller: "big_" + its
// name.
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"

// A frame, a text or both: what a row of a window's table looks like.
struct Look {
  const char* sprite = nullptr;   // none: a plain box
  const char* pressed = nullptr;  // instead, while a button is held
  const char* rim = nullptr;      // over it
  Color color = kWhite;           // of the image or the box
  Color text = Rgb(0xEDE0B8);
  float size = 14;
  FontStyle style = FontStyle::Plain;
  Align align = Align::Center;
};

namespace look {

inline constexpr const char* kSprites = "UI/Login/textures/kit";

inline constexpr Color kPanelColor = Rgb(0x120E0A, 0.96f), kInnerColor = Rgb(0x1F1712), kRimColor = Rgb(0xB89447);
inline constexpr Color kBrightRim = Rgb(0xDBB861), kTextColor = Rgb(0xEDE0B8), kCaptionColor = Rgb(0xF2DB8C);
// Of the dark windows, whose titles are golden.
inline constexpr Color kDarkGround{0.07f, 0.055f, 0.04f, 0.96f}, kGold{0.86f, 0.72f, 0.38f};
inline constexpr Color kMutedText = Rgb(0xA3977C), kGood = Rgb(0x6FA84A), kDanger = Rgb(0xBF1F24),
                       kDim = Rgb(0x000000, 0.55f);
inline constexpr Color kLocked = Rgb(0x5C5854);  // tints controls that can't be used
inline constexpr Color kHp = Rgb(0xB5382E), kMp = Rgb(0x2F6FB3), kExperience = Rgb(0xC9982F);
inline constexpr Color kNation1 = Rgb(0xC2502E), kNation2 = Rgb(0x3C78B8);
inline constexpr Color kMagic = Rgb(0x5B9BE6), kUnique = Rgb(0xE6B84A), kUpgraded = Rgb(0x8FD14F),
                       kReverse = Rgb(0xB861E6);

// Frames
inline constexpr Look kWindow{.sprite = "panel"};  // with scrollwork, from 130x130
inline constexpr Look kFrame{.sprite = "frame"};   // without it, for what reaches into its corners
inline constexpr Look kPlate{.sprite = "plate"};   // small windows, parts of large ones
inline constexpr Look kTip{.sprite = "tooltip", .align = Align::UpperLeft};
inline constexpr Look kList{.sprite = "inset", .align = Align::UpperLeft};        // sunk: lists, logs, images
inline constexpr Look kSlot{.sprite = "slot"}, kWornSlot{.sprite = "slot_worn"};  // 44x44 and about
inline constexpr Look kChosen{.sprite = "glow"};  // over a slot or an image, 4 units wider
inline constexpr Look kTrough{.sprite = "trough"}, kFilling{.sprite = "bar_exp"};  // of bars
inline constexpr Look kBox{.color = kInnerColor}, kDimmer{.color = kDim};

// The kit's frame round a colour of one's own: for panels and buttons
constexpr Look Framed(Color color, Look look = {}) {
  look.sprite = "face";
  look.rim = "rim";
  look.color = color;
  return look;
}

// Texts
inline constexpr Look kTitlePlate{.sprite = "caption", .text = kCaptionColor, .size = 16, .style = FontStyle::Bold};
inline constexpr Look kCaption{.color = kClear, .text = kCaptionColor, .size = 16, .style = FontStyle::Bold};
inline constexpr Look kTitle{
    .color = kClear, .text = kCaptionColor, .size = 16, .style = FontStyle::Bold, .align = Align::Left};
inline constexpr Look kLabel{.color = kClear, .align = Align::Left};
inline constexpr Look kValue{.color = kClear, .text = kCaptionColor, .style = FontStyle::Bold, .align = Align::Right};
inline constexpr Look kLines{.color = kClear, .align = Align::UpperLeft};
inline constexpr Look kNote{.color = kClear, .text = kMutedText, .align = Align::UpperLeft};

// Controls
inline constexpr Look kButton{.sprite = "button_normal", .pressed = "button_down", .style = FontStyle::Bold};
inline constexpr Look kMainButton{
    .sprite = "main_normal", .pressed = "main_down", .size = 15, .style = FontStyle::Bold};
inline constexpr Look kRow{.sprite = "row_normal", .pressed = "row_on", .align = Align::Left};
inline constexpr Look kTab{.sprite = "tab_normal", .pressed = "tab_on"};
inline constexpr Look kField{.sprite = "field", .align = Align::Left};
inline constexpr Look kClose{.sprite = "close32_normal", .pressed = "close32_down"};  // 32x32
inline constexpr Look kCheck{.sprite = "check_normal"}, kTick{.sprite = "check_on"};  // 28x28
inline constexpr Look kThumb{.sprite = "thumb"};                                      // of scroll bars, 14 wide

}  // namespace look
