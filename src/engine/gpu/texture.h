// Textures. Row 0 is the bottom row, v points up. Colours are used as given, alpha is straight; what cameras draw into
// a render texture is multiplied by its alpha already.
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"

namespace engine {

enum class Wrap : uint8_t { Clamp, Repeat, Mirror };
enum class Filter : uint8_t { Nearest, Bilinear };

struct Pixel {
  uint8_t r = 0, g = 0, b = 0, a = 255;
  bool operator==(const Pixel&) const = default;
};
Pixel ToPixel(Color);

class ImageDecoding;

class Texture : public Asset {
 public:
  static constexpr std::string_view kEndings = ".png .jpg .jpeg .tga";
  // The size is known at once; the pixels are decoded in the background, and whoever needs them sooner waits.
  static std::shared_ptr<Texture> Load(const AssetSource&);
  static std::shared_ptr<Texture> Make(int width, int height, std::span<const Pixel> = {}, Filter = Filter::Bilinear,
                                       Wrap = Wrap::Clamp);
  ~Texture() override;

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool Decoded() const;                   // using it now would not wait
  std::span<const Pixel> Pixels() const;  // none of a render texture: Read() it
  void SetPixels(std::span<const Pixel>);
  void SetPart(int x, int y, int width, int height, std::span<const Pixel>);
  virtual bool IsTarget() const { return false; }
  int LayerCount() const { return _height % _width ? 1 : _height / _width; }  // of squares, stacked

  // OpenGL's names for it, uploaded as needed. The limit leaves out the largest mip levels of large textures.
  uint32_t Gl(int mipLimit = 0) const;
  // As a texture array of its layers, bottom one first, as they were at the first call.
  uint32_t GlLayers(int mipLimit = 0) const;

  // May be changed at any time.
  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Clamp;    // loaded ones repeat
  std::optional<Wrap> wrapV;  // when v wraps otherwise than u
  bool mipmaps = false;       // loaded ones have them

 protected:
  int _width = 0, _height = 0;
  mutable uint32_t _gl = 0;

 private:
  struct Sampling {
    Filter filter;
    Wrap wrapU;
    Wrap wrapV;
    bool mipmaps;
    int firstLevel;
    bool operator==(const Sampling&) const = default;
  };
  std::span<const Pixel> Decode() const;
  void Upload() const;
  void UploadLayers() const;
  void DropPixels() const;
  static void Apply(uint32_t glTarget, const Sampling&);
  mutable uint32_t _glLayers = 0;
  mutable bool _mipmapsMade = false;
  mutable std::vector<Pixel> _pixels;
  mutable std::shared_ptr<ImageDecoding> _decoding;
  // The file, until somebody reads or changes the pixels. So long they are not kept beside the GPU's copy.
  mutable std::optional<AssetSource> _file;
  mutable int _staleFrom = 0, _staleTo = 0;  // rows that the GPU doesn't have yet
  mutable std::optional<Sampling> _sampling;
  mutable std::optional<Sampling> _layerSampling;
};

// A texture that cameras and the video player draw into.
class RenderTexture : public Texture {
 public:
  enum class Kind {
    Multisampled,  // with smooth edges
    Plain,
    Depth,  // holds no colours; shaders compare depths with it
  };
  static std::shared_ptr<RenderTexture> Make(int width, int height, Kind = Kind::Multisampled);
  Kind GetKind() const { return _kind; }
  ~RenderTexture() override;
  bool IsTarget() const override { return true; }
  std::vector<Pixel> Read() const;
  uint32_t FrameBuffer() const;  // what is drawn into it shows in the texture after Finish()
  void Finish() const;

 private:
  void Create() const;
  void CreateDepthOnly() const;
  Kind _kind = Kind::Multisampled;
  mutable uint32_t _frameBuffer = 0;  // holds the texture
  mutable uint32_t _multisampleBuffer = 0;
  mutable uint32_t _color = 0;
  mutable uint32_t _depth = 0;
};

// A PNG file from pixels, bottom row first.
bool WritePng(const std::string& path, int width, int height, std::span<const Pixel>);

}  // namespace engine
