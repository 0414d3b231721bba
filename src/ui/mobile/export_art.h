// The images that the code-built exported windows are made of.
//
//   ExportSprite button{[] { return ExportArt::Whole("UI/QelmExport/TeleportGate/ButtonNew"); }};
//   ExportArt::AddImage(panel, "ok", Centred(231, 62), button.Get());
#pragma once
#include "ui/core/kit/panel.h"

// Loads a sprite when it is first wanted, and tries again as long as that fails.
class ExportSprite {
 public:
  explicit ExportSprite(std::shared_ptr<Sprite> (*load)()) : _load(load) {}
  std::shared_ptr<Sprite> Get() { return _sprite ? _sprite : _sprite = _load(); }

 private:
  std::shared_ptr<Sprite> (*_load)();
  std::shared_ptr<Sprite> _sprite;
};

// Rectangles are pixels from the lower left; borders are left, bottom, right and top.
namespace ExportArt {

std::shared_ptr<Sprite> Named(std::string_view folder, std::string_view name);  // a file there, or a part of one
std::shared_ptr<Sprite> Whole(std::string_view texture, Vec4 border = Vec4(0));
std::shared_ptr<Sprite> Part(std::string_view texture, Rect, Vec4 border = Vec4(0));  // cut to the texture's edges
std::shared_ptr<Sprite> PartOfAtlas(std::string_view atlas, Rect);  // whose name may end in ".DXT" or not

Image& AddImage(const Panel& parent, std::string_view name, const Place&, std::shared_ptr<Sprite>);
Image& AddColor(const Panel& parent, std::string_view name, const Place&, Color);
Button& MakeButton(Image& face, std::shared_ptr<Sprite> pressed = nullptr);  // without that one a press tints it
Panel AddRoot(Node& canvas, std::string_view name, const Place&);            // hidden
Panel Inside(Component& element);
Panel Inside(Node& element);

}  // namespace ExportArt
