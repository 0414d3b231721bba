/*
 * Puts the components on the nodes that the builder makes: pictures, texts, input fields, progress
 * bars and the state frames of buttons. Pictures named by a layout go through Show, which falls
 * back to a plain colour when the texture can't be resolved. For buttons, StateImages first
 * gathers frames from the children, then adds the image and the visual that switches between them.
 */
#include "ui/core/uif/uif_elements.h"

#include "boot/ui_fonts.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/core/uif/ui_progress.h"

namespace {

using namespace QelUifBuilder;

bool IsImage(const QelUifNode& node) { return EqualFold(node.type, "image"); }

// Portraits are shown whole.
bool IsPortrait(const QelUifNode& node) {
  // With one kind of slash a single spelling of the folder is enough; the second test is for paths
  // that begin with it.
  std::string path = Replace(node.texture, "\\", "/");
  return EqualFold(node.id, "img_npc") || ContainsFold(path, "/npcimg/") || BeginsFold(path, "npcimg/");
}

// Shows the part of a texture that a node names; else only the colour.
bool Show(TexImage& image, const QelUifNode* node, const TextureMap& textures, Color otherwise) {
  auto texture = node ? TryResolveTexture(node->texture, textures) : nullptr;
  image.color = texture ? kWhite : otherwise;
  if (!texture) return false;
  // The uv needs the texture and so comes before the move, which leaves the pointer empty.
  image.uv = IsPortrait(*node) ? Rect{{0, 0}, {1, 1}} : ToEngineUv(node->uv, texture.get());
  image.texture = std::move(texture);
  return true;
}

Node& AddChild(Node& parent, std::string_view name) {
  Node& child = Node::Create(name, &parent);
  child.Add<UiRect>().Stretch();
  return child;
}

Text& AddFieldText(Node& field, std::string_view name, Color color, FontStyle style) {
  Node& child = AddChild(field, name);
  child.rect->Stretch(10, 2, 10, 2);
  auto& text = child.Add<Text>();
  text.size = 12;
  text.align = Align::Left;
  text.color = color;
  text.style = style;
  text.hit = text.rich = false;
  return text;
}

std::string_view PlaceholderFor(std::string_view id) {
  // The order matters: "ID" may stand anywhere in an id, so chat fields are sorted out before that
  // test.
  if (ContainsFold(id, "PW")) return "Password";
  if (EqualFold(id, "edit0") || ContainsFold(id, "Chat")) return "";
  return ContainsFold(id, "ID") || ContainsFold(id, "Account") ? "Account" : "";
}

}  // namespace

TexImage& QelUifBuilder::AddImage(Node& made, const QelUifNode& node, const TextureMap& textures) {
  auto& image = made.Add<TexImage>();
  image.hit = false;
  // Without a texture the image is fully transparent, not a white block.
  Show(image, &node, textures, kWhite.WithAlpha(0));
  return image;
}

Align QelUifBuilder::ResolveStringAlignment(int32_t style) {
  constexpr int32_t kRight = 0x400000, kCenter = 0x800000, kTop = 0x1000000, kBottom = 0x2000000, kMiddle = 0x4000000;
  // Centre wins over right, and middle over top and bottom; with no bits set the text is left and
  // middle. Centre with bottom gives column 1, row 2 and so 2 * 3 + 1 = 7, which relies on Align
  // running row by row from the upper left.
  int column = style & kCenter ? 1 : style & kRight ? 2 : 0;
  int row = style & kMiddle ? 1 : style & kTop ? 0 : style & kBottom ? 2 : 1;
  return Align(row * 3 + column);
}

Text& QelUifBuilder::AddText(Node& made, const QelUifNode& node) {
  auto& text = made.Add<Text>();
  text.hit = text.wrap = text.cut = false;
  text.style = node.fontFlags & 1 ? FontStyle::Bold : FontStyle::Plain;
  text.size = float(QelUiFonts::FromQelmHeight(node.fontHeight));
  text.color = MakeReadableTextColor(QelUifColor::FromD3d(node.color));
  text.align = ResolveStringAlignment(node.style);
  text.Set(node.text);
  EnsureTextOutline(text);
  return text;
}

InputField& QelUifBuilder::AddEdit(Node& made, const QelUifNode& node, const TextureMap& textures) {
  // The first image child becomes the ground; the others are not built.
  auto ground = std::ranges::find_if(node.children, IsImage);
  Show(made.Add<TexImage>(), ground == node.children.end() ? nullptr : &*ground, textures, kBlack.WithAlpha(0.45f));
  auto& field = made.Add<InputField>();
  field.text = AddFieldText(made, "Text", kWhite, FontStyle::Plain);
  field.placeholder = AddFieldText(made, "Placeholder", kWhite.WithAlpha(0.35f), FontStyle::Italic);
  field.placeholder->Set(PlaceholderFor(node.id));
  field.look.highlighted = kWhite;
  field.look.pressed = {0.85f, 0.85f, 0.85f};
  if (ContainsFold(node.id, "PW")) field.content = InputField::Content::Password;
  return field;
}

StateImages::StateImages(const QelUifNode& button, const TextureMap& textures) {
  std::array<bool, 4> filled{};
  for (const QelUifNode& child : button.children) {
    // The value in reserved is the index of the frame, in the order of QelUiButtonVisual::Frame.
    // The first image that resolves takes a state; later ones for it are not counted as used.
    if (!IsImage(child) || child.reserved < 0 || child.reserved > 3 || filled[size_t(child.reserved)]) continue;
    auto texture = TryResolveTexture(child.texture, textures);
    if (!texture) continue;
    _frames[size_t(child.reserved)] = ToEngineUv(child.uv, texture.get());
    filled[size_t(child.reserved)] = true;
    // The first texture found serves all four frames.
    if (!_texture) _texture = std::move(texture);
    // Points into the layout, which must therefore outlive this object.
    _used.push_back(&child);
  }
  if (!_texture) return;
  // Missing states copy the normal one, and a missing normal one shows the whole texture. With
  // just 0 and 1 given, hovering changes nothing visible.
  if (!filled[0]) _frames[0] = {{0, 0}, {1, 1}};
  for (size_t i : {1, 2, 3})
    if (!filled[i]) _frames[i] = _frames[0];
}

void StateImages::Show(Node& button, bool toggle) const {
  auto& image = button.Add<TexImage>();
  if (!_texture) image.color = {0.2f, 0.2f, 0.2f, 0.8f};
  button.Add<QelUiButtonVisual>().Setup(image, _texture, _frames, toggle);
}

QelUiProgress& QelUifBuilder::AddProgress(Node& made, const QelUifNode& node, const TextureMap& textures) {
  const QelUifNode *ground = nullptr, *filling = nullptr;
  // The first image with reserved 0 is the ground. Any other image is the filling, the last one
  // counting.
  for (const QelUifNode& child : node.children)
    if (IsImage(child)) (child.reserved || ground ? filling : ground) = &child;
  // With no second image the last child stands in, whatever its type.
  if (!filling && node.children.size() > 1) filling = &node.children.back();
  if (ground) AddImage(AddChild(made, "bg"), *ground, textures);

  float width = node.region ? std::max(float(node.region->width), 1.f) : 1;
  auto& fill = AddChild(made, "fill").Add<TexImage>();
  // Held at the left edge over the full height, so that when SetAmount shortens it, the right end
  // moves.
  fill.node().rect->SetAnchors({0, 0}, {0, 1}).SetPivot({0, 0.5f}).SetPos({0, 0}).SetSize({width, 0});
  fill.hit = false;
  Show(fill, filling ? filling : ground, textures, {0.85f, 0.2f, 0.2f, 0.9f});
  auto& progress = made.Add<QelUiProgress>();
  // Takes the uv that Show has just set as that of the full bar, so Show has to run first.
  progress.Setup(fill, width, fill.uv);
  return progress;
}
