/*
 * Opens an OpenGL ES context without a window or takes over the current one, then directs drawing
 * through one shared device record. OpenHeadless or Adopt comes first; both go through Begin,
 * which sets the size and binds the screen. SetState remembers what it last set and skips equal
 * requests, so the same GL switches changed elsewhere would go unnoticed. SetTarget must come
 * before SetClip, which is limited to the current target and switched off by a new one.
 */
#include "engine/gpu/gpu.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl32.h>

#include "engine/base/log.h"
#include "engine/gpu/texture.h"

namespace engine {

namespace {

struct Device {
  bool open = false, own = false;
  glm::ivec2 screen{0}, target{0};
  uint32_t screenBuffer = 0, screenColor = 0, screenDepth = 0;  // of the off-screen device; a window's buffer is 0
  // Empty means that the context's state is unknown, so the next SetState sets everything.
  std::optional<GpuState> state;
  float anisotropy = 1;
  std::shared_ptr<Texture> white;
};
Device& device = *new Device;  // textures that are freed as the program ends still ask it

void Report(GLenum source, GLenum type, GLuint, GLenum, GLsizei length, const GLchar* text, const void*) {
  if (type == GL_DEBUG_TYPE_ERROR && source != GL_DEBUG_SOURCE_SHADER_COMPILER)
    LogError("[Gpu] {}", std::string_view(text, size_t(length)));
}

void MakeContext() {
  // The surfaceless platform needs no display server; where it is missing, the default display is
  // tried.
  auto getDisplay = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
  EGLDisplay display =
      getDisplay ? getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr) : EGL_NO_DISPLAY;
  if (display == EGL_NO_DISPLAY) display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
  if (!eglInitialize(display, nullptr, nullptr)) throw GpuError("no graphics device");
  eglBindAPI(EGL_OPENGL_ES_API);
  const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
  EGLConfig config = nullptr;
  EGLint found = 0;
  eglChooseConfig(display, wanted, &config, 1, &found);
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  // With no matching config the context is requested without one, which works only where EGL
  // allows it.
  EGLContext context = eglCreateContext(display, found ? config : nullptr, EGL_NO_CONTEXT, version);
  // No surface is bound, so there is no default buffer to draw into; SetScreenSize makes one.
  if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
    throw GpuError("the graphics device has no OpenGL ES 3");
}

bool IsSoftwareRenderer() {
  auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  auto named = [&](const char* part) { return strcasestr(name, part) != nullptr; };
  // glGetString may return null; `name` is tested first, so `named` never searches a null text.
  return name && std::ranges::any_of(std::array{"llvmpipe", "softpipe", "swiftshader", "software"}, named);
}

const Texture& OrWhite(const Texture* texture) {
  if (texture) return *texture;
  // Made on first use, because it needs an open context. White leaves a colour multiplied by it
  // unchanged.
  if (!device.white) device.white = Texture::Make(1, 1, std::array{Pixel{255, 255, 255, 255}}, Filter::Nearest);
  return *device.white;
}

void Begin(int width, int height) {
  device.open = true;
  device.state.reset();
  // Rows are packed without gaps. The default of 4 would expect a row of three one-byte pixels to
  // take four bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  auto* extras = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  auto hear = reinterpret_cast<PFNGLDEBUGMESSAGECALLBACKPROC>(eglGetProcAddress("glDebugMessageCallbackKHR"));
  if (hear && extras && strstr(extras, "GL_KHR_debug")) {
    glEnable(GL_DEBUG_OUTPUT);
    hear(Report, nullptr);
  }
  bool anisotropic = extras && strstr(extras, "GL_EXT_texture_filter_anisotropic") && !IsSoftwareRenderer();
  // A software renderer stays at 1, even where it offers the extension.
  device.anisotropy = anisotropic ? 4 : 1;
  Gpu::SetScreenSize(width, height);
}

}  // namespace

void Gpu::OpenHeadless(int width, int height) {
  // Already open: only the size may change, and the context and its textures stay.
  if (device.open) return SetScreenSize(width, height);
  MakeContext();
  device.own = true;
  Begin(width, height);
}

void Gpu::Adopt(int width, int height) {
  // The old names belong to another context, so they are forgotten. `own` becomes false and the
  // screen is buffer 0 again; the size returns to zero, so Begin doesn't take the new one for
  // unchanged.
  device = {};
  Begin(width, height);
}

void Gpu::Close() {
  if (!device.own) device.open = false;  // an off-screen device stays for the next one who opens it
}

void Gpu::EndFrame() {
  if (rasterizes) glFlush();
}

bool Gpu::IsOpen() { return device.open; }
float Gpu::Anisotropy() { return device.anisotropy; }
glm::ivec2 Gpu::ScreenSize() { return device.screen; }

void Gpu::SetScreenSize(int width, int height) {
  // An equal size returns before SetTarget, so the current target stays bound.
  if (device.screen == glm::ivec2(width, height)) return;
  device.screen = {width, height};
  if (device.own) {
    // The names are made once; a later resize only gives the same buffers new storage.
    if (!device.screenBuffer) {
      glGenFramebuffers(1, &device.screenBuffer);
      glGenRenderbuffers(1, &device.screenColor);
      glGenRenderbuffers(1, &device.screenDepth);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, device.screenBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, device.screenColor);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, device.screenColor);
    glBindRenderbuffer(GL_RENDERBUFFER, device.screenDepth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, device.screenDepth);
  }
  // Brings the viewport and the limits for clipping to the new size.
  SetTarget(nullptr);
}

std::vector<Pixel> Gpu::ReadScreen() {
  std::vector<Pixel> pixels(size_t(device.screen.x) * size_t(device.screen.y));
  // The screen stays bound afterwards, so a caller drawing into a texture must set its target
  // again. Rows come bottom first.
  SetTarget(nullptr);
  glReadPixels(0, 0, device.screen.x, device.screen.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

void Gpu::SetTarget(const RenderTexture* target) {
  glBindFramebuffer(GL_FRAMEBUFFER, target ? target->FrameBuffer() : device.screenBuffer);
  device.target = target ? glm::ivec2(target->Width(), target->Height()) : device.screen;
  glViewport(0, 0, device.target.x, device.target.y);
  // A clip is measured in its own target's pixels and would cut the next one wrongly.
  glDisable(GL_SCISSOR_TEST);
}

void Gpu::SetClip(std::optional<Rect> clip) {
  if (!clip) return glDisable(GL_SCISSOR_TEST);
  glm::ivec2 from = glm::clamp(glm::ivec2(glm::round(clip->pos)), glm::ivec2(0), device.target);
  // `to` is never below `from`, because glScissor refuses negative sizes. On a target 100 wide, a
  // clip from -10 with width 50 becomes 0 to 40.
  glm::ivec2 to = glm::clamp(glm::ivec2(glm::round(clip->Max())), from, device.target);
  glEnable(GL_SCISSOR_TEST);
  glScissor(from.x, from.y, to.x - from.x, to.y - from.y);
}

void Gpu::Clear(Color c, bool color) {
  if (!rasterizes) return;
  // glClear obeys the depth mask, so depth writing must be on or the old depth would stay. It
  // obeys the clip as well.
  SetState({.depthWrite = true});
  glClearColor(c.r, c.g, c.b, c.a);
  glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0u));
}

void Gpu::SetState(const GpuState& state) {
  if (device.state == state) return;
  auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
  auto factor = [](BlendFactor f) -> GLenum {
    switch (f) {
      case BlendFactor::Zero: return GL_ZERO;
      case BlendFactor::SourceAlpha: return GL_SRC_ALPHA;
      case BlendFactor::OneMinusSourceAlpha: return GL_ONE_MINUS_SRC_ALPHA;
      default: return GL_ONE;
    }
  };
  set(GL_BLEND, state.source != BlendFactor::One || state.target != BlendFactor::Zero);
  // Alpha has fixed factors of its own, so coverage adds up in the target whatever the colours do:
  // 0.5 drawn over 0.5 gives 0.75.
  glBlendFuncSeparate(factor(state.source), factor(state.target), GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  set(GL_DEPTH_TEST, state.depthTest || state.depthWrite);
  // GL writes depth only while the depth test is enabled. Writing without testing therefore keeps
  // it enabled and lets everything pass.
  glDepthFunc(state.depthTest ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(state.depthWrite);
  set(GL_CULL_FACE, state.cull != Cull::None);
  glCullFace(state.cull == Cull::Front ? GL_FRONT : GL_BACK);
  // Clockwise triangles face the viewer here, against GL's default. Mirroring reverses their
  // order, so the front must change with it.
  glFrontFace(state.mirrored ? GL_CCW : GL_CW);
  device.state = state;
}

// The unit is chosen first, because uploading a texture binds it to the current one.
void Gpu::SetTexture(int unit, const Texture* texture, int mipLimit) {
  glActiveTexture(GL_TEXTURE0 + GLenum(unit));
  glBindTexture(GL_TEXTURE_2D, OrWhite(texture).Gl(mipLimit));
}

void Gpu::SetTextureLayers(int unit, const Texture* texture, int mipLimit) {
  glActiveTexture(GL_TEXTURE0 + GLenum(unit));
  // An array texture has its own binding point, so a plain texture on the same unit stays bound.
  glBindTexture(GL_TEXTURE_2D_ARRAY, OrWhite(texture).GlLayers(mipLimit));
}

}  // namespace engine
