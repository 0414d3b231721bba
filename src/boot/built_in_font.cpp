#include "boot/built_in_font.h"

#include "engine/ui/font.h"
#include "kit/engine.h"

// The build makes the file a part of the program, since a phone has no folder of fonts to rely on.
asm(R"(
  .pushsection .rodata
  .global built_in_font, built_in_font_end
  built_in_font: .incbin "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"
  built_in_font_end:
  .popsection
)");
extern "C" const std::byte built_in_font[], built_in_font_end[];

std::shared_ptr<Font> MakeBuiltInFont() {
  return Font::Load({.path = "built in", .bytes = {built_in_font, built_in_font_end}});
}
