/*
 * Reads scalable fonts through FreeType, for measuring and for drawing. Find takes measures in
 * font units and caches them at size 1; Draw sets a pixel size on the same face and renders the
 * outline once per colour channel. Loaded fonts stand in a list that doesn't own them, where With
 * looks for other cuts of a family. The const methods change caches and the face without a lock,
 * so calls must not overlap.
 */
#include "engine/ui/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_BBOX_H

namespace engine {

namespace {

// Marks a cache entry not looked up yet. Zero can't serve, as FreeType returns it for letters the
// font lacks.
constexpr uint32_t kUnknown = ~0u;
constexpr int kLargestGlyph = 1024;  // pixels a side; only a damaged font has a larger one

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType doesn't start");
    return made;
  }();
  return library;
}

// Load adds a font and its destructor removes it, so these plain pointers keep nothing alive. The
// list itself is never deleted, so fonts that die late at exit still find it.
std::vector<const Font*>& Loaded() {
  static auto& fonts = *new std::vector<const Font*>;
  return fonts;
}

// Middle tones of white text on dark ground look thinner than they are: half a pixel of light is seen as a fifth.
constexpr float kGamma = 1.25f;
// Half coverage, 128, becomes 147; 0 and 255 stay as they are.
uint8_t Strengthened(uint8_t coverage) {
  static const auto table = [] {
    std::array<uint8_t, 256> t;
    for (int i = 0; i < 256; ++i) t[size_t(i)] = uint8_t(std::lround(255 * std::pow(float(i) / 255, 1 / kGamma)));
    return t;
  }();
  return table[coverage];
}

// Adds one channel: the outline drawn so far right.
void DrawChannel(FT_Outline& outline, int channel, GlyphBitmap& drawn) {
  std::vector<uint8_t> gray(size_t(drawn.width) * size_t(drawn.height));
  FT_Bitmap bitmap{};
  bitmap.rows = unsigned(drawn.height);
  bitmap.width = unsigned(drawn.width);
  // A negative pitch makes FreeType write the bottom row first, as GlyphBitmap promises.
  bitmap.pitch = -drawn.width;
  bitmap.buffer = gray.data();
  bitmap.num_grays = 256;
  bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  // FreeType counts in 64ths of a pixel, so 16 is a quarter: channel 2 lies half a pixel further
  // right. The move is undone after rendering because the next channel uses the same outline.
  FT_Outline_Translate(&outline, -drawn.left * 64 + channel * 16, -drawn.bottom * 64);
  FT_Outline_Get_Bitmap(Library(), &outline, &bitmap);
  FT_Outline_Translate(&outline, drawn.left * 64 - channel * 16, drawn.bottom * 64);
  for (size_t i = 0; i < gray.size(); ++i) (&drawn.pixels[i].r)[channel] = Strengthened(gray[i]);
}

}  // namespace

struct Font::Face {
  FT_Face face = nullptr;
  std::shared_ptr<const Archive> archive;  // holds the bytes, or they are
  std::vector<std::byte> bytes;            // here
  float pixels = 0;                        // the size set at present
  ~Face() {
    // Runs before the members go, which matters: FreeType reads the font's bytes for as long as
    // the face is open.
    if (face) FT_Done_Face(face);
  }
};

std::shared_ptr<Font> Font::Load(const AssetSource& source) {
  std::shared_ptr<Font> font(new Font);
  font->_face = std::make_unique<Face>();
  Face& f = *font->_face;
  f.archive = source.archive;
  auto bytes = source.bytes;
  // FreeType doesn't copy the bytes. An archive is kept alive by its pointer; bytes from elsewhere
  // are copied.
  if (!f.archive) {
    f.bytes.assign(bytes.begin(), bytes.end());
    bytes = f.bytes;
  }
  if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(bytes.data()), FT_Long(bytes.size()), 0,
                         &f.face) ||
      !FT_IS_SCALABLE(f.face) || !f.face->units_per_EM)
    throw std::runtime_error("no usable font");
  font->_ascent = float(f.face->ascender) / float(f.face->units_per_EM);
  // FreeType gives depths below the baseline as negative. With an em of 1000, 800 and -200 become
  // 0.8 and 0.2, so a line of size 20 is 20 high.
  font->_descent = -float(f.face->descender) / float(f.face->units_per_EM);
  // The bits follow FontStyle, where bold and italic together make 3; With depends on that when it
  // joins styles.
  font->_style = FontStyle((f.face->style_flags & FT_STYLE_FLAG_BOLD ? 1 : 0) |
                           (f.face->style_flags & FT_STYLE_FLAG_ITALIC ? 2 : 0));
  font->_common.fill({kUnknown, 0, {}});
  Loaded().push_back(font.get());
  return font;
}

Font::~Font() { std::erase(Loaded(), this); }

std::shared_ptr<const Font> Font::With(FontStyle added) const {
  auto style = FontStyle(uint8_t(_style) | uint8_t(added));
  if (style == _style) return shared_from_this();
  auto family = [](const Font& f) {
    return std::string_view(f._face->face->family_name ? f._face->face->family_name : "");
  };
  for (const Font* other : Loaded())
    if (other->_style == style && family(*other) == family(*this)) return other->shared_from_this();
  auto asked = standard ? standard(style) : nullptr;
  if (asked && asked->_style == style && family(*asked) == family(*this)) return asked;
  // Without a bold italic cut, bold alone is tried. That call asks for Bold, so it can't come back
  // here again.
  return added == FontStyle::BoldItalic ? With(FontStyle::Bold) : shared_from_this();
}

const Glyph& Font::Find(char32_t letter) const {
  // References into the map stay valid when it grows, so callers may keep the result while the
  // font lives.
  Glyph& glyph =
      letter < _common.size() ? _common[letter] : _others.try_emplace(letter, Glyph{kUnknown, 0, {}}).first->second;
  if (glyph.index != kUnknown) return glyph;
  FT_Face face = _face->face;
  glyph.index = FT_Get_Char_Index(face, letter);
  // On failure the index is already set, so the letter keeps zero measures and isn't tried again.
  if (FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_SCALE)) return glyph;
  float em = face->units_per_EM;
  FT_BBox box{};
  FT_Outline_Get_BBox(&face->glyph->outline, &box);
  glyph.advance = float(face->glyph->metrics.horiAdvance) / em;
  glyph.ink = {Vec2(box.xMin, box.yMin) / em, Vec2(box.xMax - box.xMin, box.yMax - box.yMin) / em};
  return glyph;
}

// Light hinting moves only upwards and downwards: level strokes are sharp, and letters keep their unhinted distances.
GlyphBitmap Font::Draw(uint32_t glyph, float pixels, float rim) const {
  GlyphBitmap drawn;
  FT_Face face = _face->face;
  // Written this way round, the test also turns away NaN.
  if (!(pixels >= 1)) return drawn;  // too small to be seen
  // At 72 dots per inch a point is a pixel. Setting the size is skipped when the face has it
  // already.
  if (_face->pixels != pixels && FT_Set_Char_Size(face, 0, FT_F26Dot6(pixels * 64), 72, 72)) return drawn;
  _face->pixels = pixels;
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return drawn;
  FT_Glyph shape = nullptr;
  if (FT_Get_Glyph(face->glyph, &shape)) return drawn;
  if (rim > 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(Library(), &stroker);
    FT_Stroker_Set(stroker, FT_Fixed(rim * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the border on the outer side, and frees the old shape. The outline must therefore be
    // fetched only afterwards.
    FT_Glyph_StrokeBorder(&shape, stroker, false, true);
    FT_Stroker_Done(stroker);
  }
  FT_Outline& outline = reinterpret_cast<FT_OutlineGlyph>(shape)->outline;
  FT_BBox box;
  // This box includes control points, so it may be larger than the ink but never smaller.
  FT_Outline_Get_CBox(&outline, &box);
  const FT_Pos width = box.xMax - box.xMin, height = box.yMax - box.yMin;
  if (width > 0 && height > 0 && std::max(width, height) <= kLargestGlyph * 64) {
    drawn.left = int(box.xMin >> 6);
    drawn.bottom = int(box.yMin >> 6);
    // The 48 makes room for the last channel, three quarters of a pixel further right. With edges
    // at 10 and 600 the width is 11 pixels; without it 10, and the shifted letter, ending at 648,
    // would be cut.
    drawn.width = int((box.xMax + 48 + 63) >> 6) - drawn.left;
    drawn.height = int((box.yMax + 63) >> 6) - drawn.bottom;
    drawn.pixels.resize(size_t(drawn.width) * size_t(drawn.height), Pixel{0, 0, 0, 0});
    for (int channel = 0; channel < 4; ++channel) DrawChannel(outline, channel, drawn);
  }
  FT_Done_Glyph(shape);
  return drawn;
}

}  // namespace engine
