/*
 * Turns an image into sprites: first one for the whole texture, then one for each part named in
 * the sheet beside it. Load takes LoadAll's first entry, so it reads the sheet too and gets its
 * scale and filter. The sprites share one texture, so the sheet's filter and wrap hold for them
 * all.
 */
#include "engine/assets/assets.h"
#include "engine/base/json.h"
#include "engine/gpu/texture.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

// "<texture>.sprites.json": the named parts of a texture.
struct Part {
  std::string name;
  Rect rect;
  Vec2 pivot{0.5f};
  Vec4 border{0};
  float pixelsPerUnit = 0;  // 0: as the whole texture
  static void Fields(FieldList& f) {
    f("name", &Part::name)("rect", &Part::rect)("pivot", &Part::pivot)("border", &Part::border);
    f("pixelsPerUnit", &Part::pixelsPerUnit);
  }
};
struct Sheet {
  float pixelsPerUnit = 1;
  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Clamp;
  std::vector<Part> sprites;
  static void Fields(FieldList& f) {
    f("pixelsPerUnit", &Sheet::pixelsPerUnit)("sprites", &Sheet::sprites);
    f.Enum("filter", &Sheet::filter, {"nearest", "bilinear"}).Enum("wrap", &Sheet::wrap, {"clamp", "repeat"});
  }
};

}  // namespace

std::shared_ptr<Sprite> Sprite::Make(std::shared_ptr<Texture> texture, std::optional<Rect> part) {
  auto made = std::make_shared<Sprite>();
  // Measured before the move below empties the pointer; without a part the texture must not be
  // null.
  made->rect = part ? *part : Rect{{0, 0}, {texture->Width(), texture->Height()}};
  made->texture = std::move(texture);
  return made;
}

std::shared_ptr<Sprite> Sprite::Load(const AssetSource& source) { return LoadAll(source).front(); }

// The whole texture first, then its parts.
std::vector<std::shared_ptr<Sprite>> Sprite::LoadAll(const AssetSource& source) {
  auto side = source.Beside(".sprites.json");
  // A missing or unreadable sheet gives the defaults: no parts, one pixel a unit.
  Sheet sheet = side ? Json::Read<Sheet>(side->Text()).value_or(Sheet()) : Sheet();
  auto texture = source.pack ? source.pack->Find<Texture>(source.path) : Texture::Load(source);
  if (!texture) throw std::runtime_error("its texture can't be read");
  // Without a sheet the texture keeps its own settings.
  if (side) {
    texture->filter = sheet.filter;
    texture->wrap = sheet.wrap;
    texture->mipmaps = false;  // sharp: hardly ever shrunk
  }
  std::vector<std::shared_ptr<Sprite>> all{Make(texture)};
  all[0]->name = source.Stem();
  // Stays above 0 whatever the sheet says.
  all[0]->pixelsPerUnit = std::max(sheet.pixelsPerUnit, 0.01f);
  for (const Part& part : sheet.sprites) {
    auto sprite = all.emplace_back(Make(texture, part.rect));
    sprite->name = part.name;
    sprite->pivot = part.pivot;
    sprite->border = part.border;
    // With 2 for the sheet, a part with 0 gets 2.
    sprite->pixelsPerUnit = part.pixelsPerUnit > 0 ? part.pixelsPerUnit : all[0]->pixelsPerUnit;
  }
  return all;
}

}  // namespace engine
