/*
 * Finds sprites in the packs and builds the simple elements that show them. Each loader answers
 * null when it finds nothing, and AddImage and MakeButton take a null sprite, so a window can be
 * built without some of its art. The texture loaders all end in Part, which does the cutting.
 */
#include "ui/mobile/export_art.h"

#include "boot/pack.h"
#include "engine/gpu/texture.h"

std::shared_ptr<Sprite> ExportArt::Named(std::string_view folder, std::string_view name) {
  if (auto file = QelPack::Load<Sprite>(fmt::format("{}/{}", folder, name))) return file;
  // Without a file of that name the sprites under `folder` are searched, and the first one so
  // named wins.
  for (auto& sprite : QelPack::LoadAll<Sprite>(folder))
    if (sprite->name == name) return sprite;
  return nullptr;
}

std::shared_ptr<Sprite> ExportArt::Whole(std::string_view texture, Vec4 border) {
  // Part cuts the infinite size down to the texture's own.
  return Part(texture, {Vec2(0), Vec2(INFINITY)}, border);
}

std::shared_ptr<Sprite> ExportArt::Part(std::string_view texture, Rect part, Vec4 border) {
  const auto whole = QelPack::Load<Texture>(texture);
  if (!whole) return nullptr;
  const Vec2 size(whole->Width(), whole->Height());
  // Keeps the corner at least one pixel inside: x = 600 in a texture 512 wide becomes 511, and the
  // width is then cut to 1.
  part.pos = glm::clamp(part.pos, Vec2(0), glm::max(size - 1.f, Vec2(0)));
  part.size = glm::min(part.size, size - part.pos);
  auto sprite = Sprite::Make(whole, part);
  sprite->border = border;
  return sprite;
}

std::shared_ptr<Sprite> ExportArt::PartOfAtlas(std::string_view atlas, Rect part) {
  auto sprite = Part(fmt::format("{}.DXT", atlas), part);
  return sprite ? sprite : Part(atlas, part);
}

Image& ExportArt::AddImage(const Panel& parent, std::string_view name, const Place& place,
                           std::shared_ptr<Sprite> sprite) {
  auto& image = parent.AddGroup(name, place).node().Add<Image>();
  image.sprite = std::move(sprite);
  return image;
}

Image& ExportArt::AddColor(const Panel& parent, std::string_view name, const Place& place, Color color) {
  Image& image = AddImage(parent, name, place, nullptr);
  image.color = color;
  return image;
}

Panel ExportArt::Inside(Component& element) { return {element.node(), element}; }

Panel ExportArt::Inside(Node& element) { return Inside(element.Need<UiRect>()); }

Panel ExportArt::AddRoot(Node& canvas, std::string_view name, const Place& place) {
  Node& root = Node::Create(name, &canvas);
  // Off before anything is added; the caller has to switch it on when the window is filled.
  root.SetActive(false);
  root.layer = canvas.layer;
  place.Put(root.Add<UiRect>());
  return Inside(*root.rect);
}

Button& ExportArt::MakeButton(Image& face, std::shared_ptr<Sprite> pressed) {
  auto& button = face.node().Add<Button>();
  button.target = face;
  button.look.pressedSprite = std::move(pressed);
  if (button.look.pressedSprite) button.look.kind = ButtonLook::Kind::Sprite;
  return button;
}
