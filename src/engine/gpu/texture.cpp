/*
 * Keeps textures as pixels, as a file to decode, or both, and sends them to GL when Gl or GlLayers
 * first asks for a name. Changes go to the pixels and widen a range of stale rows, which the next
 * Gl uploads; sampling settings are compared with those last applied and sent only when they
 * differ. Pixels that a file can bring back are dropped after an upload. Render textures build
 * framebuffers around the same GL texture, and Finish resolves what was drawn into it.
 */
#include "engine/gpu/texture.h"

#include <GLES3/gl3.h>

#include "engine/base/log.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/image_decoding.h"
#include "engine/gpu/image_file.h"

namespace engine {

namespace {

constexpr GLenum kMaxAnisotropy = 0x84FE;  // of GL_EXT_texture_filter_anisotropic
constexpr int kSamples = 4;                // what OpenGL ES 3 guarantees

// Each step of the limit halves large textures, but makes none smaller than 256, 128 and at last 64 pixels.
int FirstLevel(int size, int mipLimit) {
  // With a size of 1024, limits 1, 2 and 3 give levels 1, 2 and 3, so 512, 256 and 128 pixels; a
  // size of 256 stays whole at limit 1 and becomes 128 at limit 2. At limit 0 the loop ends before
  // the shift by mipLimit - 1.
  constexpr int kSmallest = 256;
  int level = 0;
  while (level < mipLimit && size >> (level + 1) >= kSmallest >> (mipLimit - 1)) ++level;
  return level;
}

GLenum ToGl(Wrap wrap) {
  return wrap == Wrap::Repeat ? GL_REPEAT : wrap == Wrap::Mirror ? GL_MIRRORED_REPEAT : GL_CLAMP_TO_EDGE;
}

}  // namespace

// Clamps and then rounds, so 0.5 becomes 128 and anything above 1 becomes 255.
Pixel ToPixel(Color color) {
  const auto byte = [](float part) { return uint8_t(std::lrint(glm::clamp(part, 0.f, 1.f) * 255)); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

// Reads only the size here, so a file that is no image throws at once, while damaged pixels show
// up later in Decode.
std::shared_ptr<Texture> Texture::Load(const AssetSource& source) {
  auto size = ImageSize(source.bytes);
  auto made = std::make_shared<Texture>();
  made->_width = size.x;
  made->_height = size.y;
  made->wrap = Wrap::Repeat;
  made->mipmaps = true;
  made->_staleTo = size.y;
  made->_file = source;
  // Only an archive keeps the bytes alive for a decoding that outlasts its texture.
  if (source.archive) made->_decoding = ImageDecoding::Start(source);
  return made;
}

std::shared_ptr<Texture> Texture::Make(int width, int height, std::span<const Pixel> pixels, Filter filter, Wrap wrap) {
  auto made = std::make_shared<Texture>();
  made->_width = std::max(width, 1);
  made->_height = std::max(height, 1);
  made->filter = filter;
  made->wrap = wrap;
  made->_pixels.resize(size_t(made->_width) * size_t(made->_height));
  made->_staleTo = made->_height;
  // Pixels of the wrong number are ignored, which leaves the texture as resize made it.
  made->SetPixels(pixels);
  return made;
}

Texture::~Texture() {
  if (!Gpu::IsOpen()) return;
  if (_gl) glDeleteTextures(1, &_gl);
  if (_glLayers) glDeleteTextures(1, &_glLayers);
}

// Also true where nothing decodes in the background; the first Decode then does the work in place.
bool Texture::Decoded() const { return !_decoding || _decoding->Done(); }

// Without a file _pixels is all there is, even if empty. A background decoding can be taken once,
// so it is given up here; after DropPixels the file is decoded again directly.
std::span<const Pixel> Texture::Decode() const {
  if (!_file || !_pixels.empty()) return _pixels;
  try {
    _pixels = _decoding ? std::exchange(_decoding, nullptr)->Take() : DecodeImage(_file->bytes);
  } catch (const ImageError& e) {
    LogWarning("[Texture] {}: {}", _file->path, e.what());
    // A broken file turns into transparent pixels of the announced size. Forgetting the file
    // prevents further attempts and keeps DropPixels from discarding them.
    _pixels.assign(size_t(_width) * size_t(_height), Pixel{0, 0, 0, 0});
    _file.reset();
  }
  return _pixels;
}

void Texture::DropPixels() const {
  // Assigning a new vector frees the memory, which clear() would keep.
  if (_file) _pixels = std::vector<Pixel>();
}

std::span<const Pixel> Texture::Pixels() const {
  Decode();
  // From here on the pixels are the only source, so they stay in memory. SetPart relies on this: a
  // later decoding from the file would undo its changes.
  _file.reset();
  return _pixels;
}

void Texture::SetPixels(std::span<const Pixel> pixels) {
  if (pixels.size() == size_t(_width) * size_t(_height)) SetPart(0, 0, _width, _height, pixels);
}

void Texture::SetPart(int x, int y, int width, int height, std::span<const Pixel> pixels) {
  if (x < 0 || y < 0 || width <= 0 || height <= 0 || x + width > _width || y + height > _height) return;
  if (pixels.size() < size_t(width) * size_t(height)) return;
  // What a render target shows lives on the GPU, so the part is written straight there.
  if (IsTarget()) {
    glBindTexture(GL_TEXTURE_2D, Gl());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return;
  }
  Pixels();
  for (int row = 0; row < height; ++row)
    std::ranges::copy(pixels.subspan(size_t(row * width), size_t(width)), &_pixels[size_t((y + row) * _width + x)]);
  // Equal ends mean that nothing is stale; their values must then not enter the minimum, or rows
  // 40 to 50 after an upload would become 0 to 50. Stale rows 10 to 20 and 40 to 50 join to 10 to
  // 50.
  bool clean = _staleFrom == _staleTo;
  _staleFrom = clean ? y : std::min(_staleFrom, y);
  _staleTo = clean ? y + height : std::max(_staleTo, y + height);
}

// Brings content and sampling up to date and returns the name. When nothing has changed it binds
// nothing, so callers bind the result themselves.
uint32_t Texture::Gl(int mipLimit) const {
  if (!_gl || _staleFrom != _staleTo) Upload();
  const int firstLevel = mipmaps ? FirstLevel(std::max(_width, _height), mipLimit) : 0;
  const Sampling wanted{filter, wrap, wrapV.value_or(wrap), mipmaps, firstLevel};
  if (_sampling == wanted) return _gl;
  glBindTexture(GL_TEXTURE_2D, _gl);
  if (mipmaps && !std::exchange(_mipmapsMade, true)) {
    // Mipmaps are made from the base level down. One left over from an earlier mip limit would
    // leave the levels above it with old content.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    glGenerateMipmap(GL_TEXTURE_2D);
  }
  Apply(GL_TEXTURE_2D, wanted);
  _sampling = wanted;
  return _gl;
}

uint32_t Texture::GlLayers(int mipLimit) const {
  if (!_glLayers) UploadLayers();
  const Sampling wanted{.filter = filter,
                        .wrapU = Wrap::Repeat,
                        .wrapV = Wrap::Repeat,
                        .mipmaps = true,
                        .firstLevel = FirstLevel(_width, mipLimit)};
  if (_layerSampling == wanted) return _glLayers;
  glBindTexture(GL_TEXTURE_2D_ARRAY, _glLayers);
  Apply(GL_TEXTURE_2D_ARRAY, wanted);
  _layerSampling = wanted;
  return _glLayers;
}

void Texture::UploadLayers() const {
  auto pixels = Decode();
  glGenTextures(1, &_glLayers);
  glBindTexture(GL_TEXTURE_2D_ARRAY, _glLayers);
  // The layers lie above one another in the image: 256 x 1024 with a LayerCount of 4 becomes four
  // layers of 256 x 256, the first from the bottom rows.
  glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, _width, _height / LayerCount(), LayerCount(), 0, GL_RGBA,
               GL_UNSIGNED_BYTE, pixels.empty() ? nullptr : pixels.data());
  // GL has copied the pixels by now; the span is not to be used after this.
  DropPixels();
  glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

void Texture::Upload() const {
  auto pixels = Decode();
  bool fresh = !_gl;
  if (fresh) glGenTextures(1, &_gl);
  glBindTexture(GL_TEXTURE_2D, _gl);
  // The first upload sends everything, or just reserves storage if there are no pixels, as for
  // render textures. Later ones send the stale rows alone.
  if (fresh)
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.empty() ? nullptr : pixels.data());
  else
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _staleFrom, _width, _staleTo - _staleFrom, GL_RGBA, GL_UNSIGNED_BYTE,
                    &pixels[size_t(_staleFrom * _width)]);
  DropPixels();
  _staleFrom = _staleTo = 0;
  // Makes the comparison in Gl fail, so that it rebuilds the mipmaps.
  _sampling.reset();
  _mipmapsMade = false;
}

// Works on the texture bound to glTarget. Anisotropy is set back to 1 for unsmoothed or
// unmipmapped sampling, as the texture may have had more before.
void Texture::Apply(uint32_t glTarget, const Sampling& sampling) {
  auto set = [&](GLenum what, GLenum value) { glTexParameteri(glTarget, what, GLint(value)); };
  bool smooth = sampling.filter == Filter::Bilinear;
  if (Gpu::Anisotropy() > 1)
    glTexParameterf(glTarget, kMaxAnisotropy, sampling.mipmaps && smooth ? Gpu::Anisotropy() : 1);
  set(GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
  set(GL_TEXTURE_MIN_FILTER, sampling.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth ? GL_LINEAR : GL_NEAREST);
  set(GL_TEXTURE_WRAP_S, ToGl(sampling.wrapU));
  set(GL_TEXTURE_WRAP_T, ToGl(sampling.wrapV));
  set(GL_TEXTURE_BASE_LEVEL, GLenum(sampling.firstLevel));
}

std::shared_ptr<RenderTexture> RenderTexture::Make(int width, int height, Kind kind) {
  auto made = std::make_shared<RenderTexture>();
  made->_width = std::max(width, 1);
  made->_height = std::max(height, 1);
  made->_kind = kind;
  return made;
}

RenderTexture::~RenderTexture() {
  // _frameBuffer is made first and so stands for all. GL ignores the zero names of parts that a
  // kind lacks.
  if (!_frameBuffer || !Gpu::IsOpen()) return;
  glDeleteFramebuffers(1, &_frameBuffer);
  glDeleteFramebuffers(1, &_multisampleBuffer);
  glDeleteRenderbuffers(1, &_color);
  glDeleteRenderbuffers(1, &_depth);
}

void RenderTexture::Create() const {
  glGenFramebuffers(1, &_frameBuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
  if (_kind == Kind::Depth) return CreateDepthOnly();
  // Attaches to whichever framebuffer is bound, so the order below matters: once the multisampled
  // one exists, colour and depth both go to it, and _frameBuffer keeps just the texture to resolve
  // into. Zero samples mean an ordinary buffer.
  auto attach = [&](uint32_t& buffer, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, _multisampleBuffer ? kSamples : 0, format, _width, _height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Gl(), 0);
  if (_kind == Kind::Multisampled) {
    glGenFramebuffers(1, &_multisampleBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _multisampleBuffer);
    attach(_color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  }
  attach(_depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

void RenderTexture::CreateDepthOnly() const {
  glBindTexture(GL_TEXTURE_2D, Gl());
  // Gl has already given the texture colour storage, which this replaces with depth. Reads through
  // a shadow sampler then return the result of a comparison.
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, _width, _height, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT,
               nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _gl, 0);
}

uint32_t RenderTexture::FrameBuffer() const {
  if (!_frameBuffer) Create();
  return _multisampleBuffer ? _multisampleBuffer : _frameBuffer;
}

// Buffers that are invalidated need not be written back to memory, which saves phones much time.
void RenderTexture::Finish() const {
  // In a depth texture the depth is the result, so it must not be invalidated.
  if (_kind == Kind::Depth || !Gpu::rasterizes) return;
  // Depth comes first, so a count of 1 spares the colour, which is the texture itself without
  // multisampling. With it the colour samples can go too, once the blit has resolved them.
  const GLenum spent[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
  glBindFramebuffer(GL_READ_FRAMEBUFFER, FrameBuffer());
  if (_multisampleBuffer) {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _frameBuffer);
    glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, _multisampleBuffer ? 2 : 1, spent);
}

// Reads the single-sampled framebuffer, because glReadPixels can't read multisampled ones.
// Multisampled drawing therefore shows up here only after Finish.
std::vector<Pixel> RenderTexture::Read() const {
  std::vector<Pixel> pixels(size_t(_width) * size_t(_height));
  if (!_frameBuffer) Create();
  glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace engine
