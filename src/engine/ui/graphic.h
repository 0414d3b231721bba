// What is drawn on a canvas: images. (Texts: text.h.) Fields may be written at any time; a change shows in the next
// frame.
#pragma once
#include "engine/ui/rect.h"

namespace engine {

class Outline;
class Texture;
class UiPainter;

// A part of a texture, by pixels from its bottom left.
struct Sprite : Asset {
  static constexpr std::string_view kEndings = ".png .jpg .jpeg .tga";
  static std::shared_ptr<Sprite> Load(const AssetSource&);
  static std::vector<std::shared_ptr<Sprite>> LoadAll(const AssetSource&);  // the named parts of its side file
  static std::shared_ptr<Sprite> Make(std::shared_ptr<Texture>, std::optional<Rect> = {});  // none: the whole texture

  std::shared_ptr<Texture> texture;
  Rect rect;
  Vec2 pivot{0.5f};
  Vec4 border{0};           // left, bottom, right, top: keep their size when a sliced image is stretched
  float pixelsPerUnit = 1;  // how much finer than the canvas it is drawn: sizes the border
};

// An object shows one of them.
class Graphic : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kGraphic;
  Graphic();

  Color color = kWhite;
  bool hit = true;  // takes pointers; how transparent it is never matters
  static void Fields(FieldList&);

  double HitSince() const { return _hitSince; }  // since when pointers could hit it, without a break

 private:
  friend class UiPainter;
  friend class Control;
  virtual void Draw(UiPainter&) = 0;
  virtual void DrawRim(UiPainter&, const Outline&);
  Color _tint = kWhite;  // of the control it belongs to
  double _hitSince = 0;
  int _lastHit = 0;  // frame
};

class Image : public Graphic {
 public:
  using Base = Graphic;
  enum class Kind { Simple, Sliced, Filled };
  enum class FillFrom { Left, Around };  // Around: from the top, counter-clockwise

  std::shared_ptr<Sprite> sprite;  // none: a plain box
  Kind kind = Kind::Simple;
  bool keepAspect = false;
  FillFrom fillFrom = FillFrom::Left;
  float fill = 1;  // shown share of a filled one
  static void Fields(FieldList&);

 private:
  friend class Control;
  void Draw(UiPainter&) override;
  void DrawSliced(UiPainter&, const Sprite&, const Rect&);
  std::shared_ptr<Sprite> _pressed;  // shown instead while its button is held
};

// Any texture, a render target too, with a part of it that may repeat (sizes above 1) or mirror (negative sizes).
class TexImage : public Graphic {
 public:
  using Base = Graphic;
  std::shared_ptr<Texture> texture;  // none: a white box
  Rect uv{{0, 0}, {1, 1}};
  bool round = false;  // cut to the ellipse inside
  static void Fields(FieldList&);

 private:
  void Draw(UiPainter&) override;
};

// A rim round an image or a text; an object may have several.
class Outline : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kOutline;
  Outline() : UiPart(kSlot) {}

  Color color = kBlack.WithAlpha(0.5f);
  Vec2 offset{1, -1};
  bool followAlpha = true;
  static void Fields(FieldList&);
};

}  // namespace engine
