/*
 * Supplies the interface fonts and corrects the font and size of texts. The three cuts are loaded
 * on first use and then shared; bold and italic fall back to the regular one, and that to a font
 * made in code. Boot installs FontFor and Apply as the hooks for texts.
 */
#include "boot/ui_fonts.h"

#include "boot/built_in_font.h"
#include "boot/content.h"
#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

namespace {

constexpr int kLargestReadable = 40;

struct Cut {
  const char *project, *builtIn;
  std::shared_ptr<Font> font;
};
Cut regular{"Assets/Art/Fonts/VERDANA.TTF", "Fonts/VERDANA"};
Cut bold{"Assets/Art/Fonts/VERDANAB.TTF", "Fonts/VERDANAB"};
Cut italic{"Assets/Art/Fonts/VERDANAI.TTF", "Fonts/VERDANAI"};
bool loggedMiss = false;

// Looks in the content first, then among the built-in assets. A miss is not remembered, so the
// next call searches again, but the warning comes once for all cuts together.
const std::shared_ptr<Font>& Load(Cut& cut) {
  if (!cut.font) cut.font = QelContent::Load<Font>(cut.project);
  if (!cut.font) cut.font = BuiltIn().Find<Font>(cut.builtIn);
  if (!cut.font && !std::exchange(loggedMiss, true)) LogWarning("[Font] Verdana bulunamadı: {}", cut.project);
  return cut.font;
}

std::shared_ptr<Font> FontFor(FontStyle style) {
  if (style == FontStyle::Bold || style == FontStyle::BoldItalic) return QelUiFonts::Bold();
  return style == FontStyle::Italic ? QelUiFonts::Italic() : QelUiFonts::Default();
}

void ApplyFontOnly(Text& text) {
  auto chosen = FontFor(text.style);
  if (chosen && (!text.font || !ContainsFold(text.font->name, "verdana"))) text.font = chosen;
}

// A size outside 14 to 40 becomes 14 and not the nearer limit: 12 and 48 both give 14, while 20
// stays.
void NormalizeSize(Text& text) {
  if (text.size < QelUiFonts::kMinReadable || text.size > kLargestReadable) text.size = QelUiFonts::kMinReadable;
}

}  // namespace

void QelUiFontScope::Fields(FieldList& f) {
  f("MinSize", &QelUiFontScope::MinSize)("MaxSize", &QelUiFontScope::MaxSize);
}

std::shared_ptr<Font> QelUiFonts::Default() {
  // The made font is stored in the cut, so later calls return it without a search, until
  // LookInPacks finds the real one.
  if (!Load(regular)) regular.font = MakeBuiltInFont();
  return regular.font;
}

std::shared_ptr<Font> QelUiFonts::Bold() {
  auto font = Load(bold);
  return font ? font : Default();
}

std::shared_ptr<Font> QelUiFonts::Italic() {
  auto font = Load(italic);
  return font ? font : Default();
}

void QelUiFonts::WarmForText(std::string_view text, FontStyle style) {
  auto font = FontFor(style);
  // Glyphs are kept by pixel size, here that of size 14 on a layout 1080 high: a screen 2160 high
  // gives 28.
  float pixels = kMinReadable * Device::ScreenSize().y / 1080;
  while (font && !text.empty()) GlyphAtlas::Get().Find(*font, font->Find(TakeChar(text)).index, pixels);
}

// A scope replaces the usual limits, so sizes below 14 are possible there: with 9 to 11, a 14
// becomes 11 and an 8 becomes 9. If the limits cross, the smallest wins.
void QelUiFonts::Apply(Text& text) {
  ApplyFontOnly(text);
  if (auto scope = text.node().Above<QelUiFontScope>())
    text.size = std::max(std::min(text.size, float(scope->MaxSize)), float(std::max(scope->MinSize, 1)));
  else
    NormalizeSize(text);
}

void QelUiFonts::PolishRoot(Node* root, int smallest, int largest) {
  if (!root) return;
  float least = float(smallest < 0 ? kMinReadable : smallest), most = float(largest < 0 ? 22 : largest);
  root->Each<Text>([&](Text& text) {
    if (!text.managed) return;
    Apply(text);
    // Comes after Apply and so has the last word, even over a scope. With the defaults 30 becomes
    // 22, but 48 was already made 14.
    text.size = std::min(std::max(text.size, least), most);
  });
}

QelUiFontScope* QelUiFonts::EnsureScope(Node* root, int smallest, int largest) {
  if (!root) return nullptr;
  auto& scope = root->Need<QelUiFontScope>();
  // The limits must be in place before the walk below, as Apply reads them from the scope. Sizes
  // are overwritten, so widening a scope later does not bring back the earlier ones.
  scope.MinSize = smallest;
  scope.MaxSize = largest;
  root->Each<Text>([](Text& text) {
    if (text.managed) Apply(text);
  });
  return &scope;
}

// Heights 9, 11 and 14 give 14, 15 and 16; 15 gives 19, and from 18 on it is 22.
int QelUiFonts::FromQelmHeight(int height) {
  if (height < 10) return 14;
  if (height < 12) return 15;
  return height < 15 ? 16 : std::min(height + 4, 22);
}

// Replaces even a cut that is already loaded, such as the made font; one that is not found keeps
// what it has.
void QelUiFonts::LookInPacks() {
  for (Cut* cut : {&regular, &bold, &italic})
    if (auto font = QelContent::Load<Font>(cut->project)) cut->font = std::move(font);
}

void QelUiFonts::Boot() {
  Font::standard = FontFor;
  Text::restyle = Apply;
}
