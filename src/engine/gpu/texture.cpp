#include "engine/gpu/texture.h"

#include <GLES3/gl3.h>

#include "engine/base/log.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/image_file.h"

namespace engine {

namespace {

constexpr GLenum kAnisotropy = 0x84FE;  // of an extension that every device has
constexpr int kSamples = 4;             // every device of this kind has as many
constexpr float kSharpness = 4;         // of floors and walls seen at a slant

}  // namespace

std::shared_ptr<Texture> Texture::Load(const AssetSource& source) {
  auto size = ImageSize(source.bytes);
  auto made = std::make_shared<Texture>();
  made->_width = size.x;
  made->_height = size.y;
  made->wrap = Wrap::Repeat;
  made->smallerSizes = true;
  made->_staleTo = size.y;
  made->_decode = [source, path = std::string(source.path), size] {
    try {
      return DecodeImage(source.bytes);
    } catch (const ImageError& e) {
      LogWarning("[Texture] {}: {}", path, e.what());
      return std::vector<Pixel>(size_t(size.x) * size_t(size.y), Pixel{0, 0, 0, 0});
    }
  };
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
  made->SetPixels(pixels);
  return made;
}

Texture::~Texture() {
  if (_gl && Gpu::IsOpen()) glDeleteTextures(1, &_gl);
}

std::span<const Pixel> Texture::Pixels() const {
  if (_decode) _pixels = std::exchange(_decode, nullptr)();
  return _pixels;
}

void Texture::SetPixels(std::span<const Pixel> pixels) {
  if (pixels.size() == size_t(_width) * size_t(_height)) SetPart(0, 0, _width, _height, pixels);
}

void Texture::SetPart(int x, int y, int width, int height, std::span<const Pixel> pixels) {
  if (x < 0 || y < 0 || width <= 0 || height <= 0 || x + width > _width || y + height > _height) return;
  if (pixels.size() < size_t(width) * size_t(height)) return;
  if (IsTarget()) {
    glBindTexture(GL_TEXTURE_2D, Gl());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return;
  }
  Pixels();
  for (int row = 0; row < height; ++row)
    std::ranges::copy(pixels.subspan(size_t(row * width), size_t(width)), &_pixels[size_t((y + row) * _width + x)]);
  bool clean = _staleFrom == _staleTo;
  _staleFrom = clean ? y : std::min(_staleFrom, y);
  _staleTo = clean ? y + height : std::max(_staleTo, y + height);
}

uint32_t Texture::Gl() const {
  if (!_gl || _staleFrom != _staleTo) Upload();
  if (_sampling != std::tuple(filter, wrap, smallerSizes)) SetSampling();
  return _gl;
}

void Texture::Upload() const {
  auto pixels = Pixels();
  bool fresh = !_gl;
  if (fresh) glGenTextures(1, &_gl);
  glBindTexture(GL_TEXTURE_2D, _gl);
  if (fresh)
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.empty() ? nullptr : pixels.data());
  else
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _staleFrom, _width, _staleTo - _staleFrom, GL_RGBA, GL_UNSIGNED_BYTE,
                    &pixels[size_t(_staleFrom * _width)]);
  _staleFrom = _staleTo = 0;
  _sampling.reset();
}

void Texture::SetSampling() const {
  auto set = [](GLenum what, GLenum value) { glTexParameteri(GL_TEXTURE_2D, what, GLint(value)); };
  bool smooth = filter == Filter::Bilinear;
  glBindTexture(GL_TEXTURE_2D, _gl);
  if (smallerSizes) glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameterf(GL_TEXTURE_2D, kAnisotropy, smallerSizes && smooth ? kSharpness : 1);
  set(GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
  set(GL_TEXTURE_MIN_FILTER, smallerSizes ? GL_LINEAR_MIPMAP_LINEAR : smooth ? GL_LINEAR : GL_NEAREST);
  set(GL_TEXTURE_WRAP_S, wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  set(GL_TEXTURE_WRAP_T, wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  _sampling = {filter, wrap, smallerSizes};
}

std::shared_ptr<RenderTexture> RenderTexture::Make(int width, int height) {
  auto made = std::make_shared<RenderTexture>();
  made->_width = std::max(width, 1);
  made->_height = std::max(height, 1);
  return made;
}

RenderTexture::~RenderTexture() {
  if (!_frameBuffer || !Gpu::IsOpen()) return;
  glDeleteFramebuffers(1, &_frameBuffer);
  glDeleteFramebuffers(1, &_smoothBuffer);
  glDeleteRenderbuffers(1, &_color);
  glDeleteRenderbuffers(1, &_depth);
}

void RenderTexture::Create() const {
  auto renderbuffer = [&](uint32_t& buffer, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, format, _width, _height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  uint32_t texture = Gl();
  glGenFramebuffers(1, &_frameBuffer);
  glGenFramebuffers(1, &_smoothBuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, _smoothBuffer);
  renderbuffer(_color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  renderbuffer(_depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

uint32_t RenderTexture::FrameBuffer() const {
  if (!_frameBuffer) Create();
  return _smoothBuffer;
}

void RenderTexture::Finish() const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, FrameBuffer());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _frameBuffer);
  glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  const GLenum done[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};  // phones needn't write these back to memory
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, done);
}

std::vector<Pixel> RenderTexture::Read() const {
  std::vector<Pixel> pixels(size_t(_width) * size_t(_height));
  if (!_frameBuffer) Create();
  glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace engine
