// Textures. Row 0 is the bottom row, v points up. Colours are used as given, alpha is straight; what cameras draw into
// a render texture is multiplied by its alpha already.
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"

namespace engine {

enum class Wrap : uint8_t { Clamp, Repeat };
enum class Filter : uint8_t { Nearest, Bilinear };

struct Pixel {
  uint8_t r = 0, g = 0, b = 0, a = 255;
  bool operator==(const Pixel&) const = default;
};

class Texture : public Asset {
 public:
  static constexpr std::string_view kEndings = ".png .jpg .jpeg .tga";
  static std::shared_ptr<Texture> Load(
      const AssetSource&);  // the size is known at once, pixels are decoded on first use
  static std::shared_ptr<Texture> Make(int width, int height, std::span<const Pixel> = {}, Filter = Filter::Bilinear,
                                       Wrap = Wrap::Clamp);
  ~Texture() override;

  int Width() const { return _width; }
  int Height() const { return _height; }
  std::span<const Pixel> Pixels() const;  // none of a render texture: Read() it
  void SetPixels(std::span<const Pixel>);
  void SetPart(int x, int y, int width, int height, std::span<const Pixel>);
  virtual bool IsTarget() const { return false; }
  uint32_t Gl() const;  // the drawing code's name for it, up to date

  // May be changed at any time.
  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Clamp;    // loaded ones repeat
  bool smallerSizes = false;  // also kept at half, quarter... size, so that it stays calm far away; loaded ones are

 protected:
  int _width = 0, _height = 0;
  mutable uint32_t _gl = 0;

 private:
  void Upload() const;
  void SetSampling() const;
  mutable std::vector<Pixel> _pixels;
  mutable std::function<std::vector<Pixel>()> _decode;
  mutable int _staleFrom = 0, _staleTo = 0;  // rows that the GPU doesn't have yet
  mutable std::optional<std::tuple<Filter, Wrap, bool>> _sampling;
};

// A texture that cameras and the video player draw into. Edges are smoothed.
class RenderTexture : public Texture {
 public:
  static std::shared_ptr<RenderTexture> Make(int width, int height);
  ~RenderTexture() override;
  bool IsTarget() const override { return true; }
  std::vector<Pixel> Read() const;
  uint32_t FrameBuffer() const;  // what is drawn into it shows in the texture after Finish()
  void Finish() const;

 private:
  void Create() const;
  mutable uint32_t _frameBuffer = 0, _smoothBuffer = 0, _color = 0, _depth = 0;
};

// A picture file from pixels, bottom row first.
bool WritePng(const std::string& path, int width, int height, std::span<const Pixel>);

}  // namespace engine
