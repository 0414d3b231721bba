// The graphics device, a thin layer over OpenGL ES 3. Main thread only; GL's own headers stay in the sources.
//
//   GpuProgram program("ui", kVertexSource, kFragmentSource);       // compiled on first use
//   GpuMesh quads(sizeof(Vertex), {{0, 2, offsetof(Vertex, pos)}, {1, 4, offsetof(Vertex, color), GpuType::Byte}});
//   quads.SetVertices<Vertex>(vertices);                             // cheap enough for every frame
//   quads.SetIndices(indices);
//   Gpu::SetTarget(nullptr);                                         // the screen
//   Gpu::SetState(kPremultiplied);
//   program.Use();
//   program.Set("uScreen", Vec2(Gpu::ScreenSize()));
//   Gpu::SetTexture(0, sprite.texture.get());
//   quads.Draw(0, indices.size());
#pragma once
#include "engine/base/math.h"

namespace engine {

class Texture;
class RenderTexture;
struct Pixel;

struct GpuError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The numbers are those that materials carry.
enum class BlendFactor : uint8_t { Zero = 0, One = 1, SourceAlpha = 5, OneMinusSourceAlpha = 10 };
enum class Cull : uint8_t { None = 0, Front = 1, Back = 2 };

// How triangles meet what is already there. The target's alpha always becomes a + b - a*b, so that a render target
// can be blended over other things.
struct GpuState {
  BlendFactor source = BlendFactor::One, target = BlendFactor::Zero;
  bool depthTest = false, depthWrite = false;
  Cull cull = Cull::None;
  bool mirrored = false;  // front sides turn counter-clockwise
  bool operator==(const GpuState&) const = default;
};
inline constexpr GpuState kPremultiplied{BlendFactor::One, BlendFactor::OneMinusSourceAlpha};

// What a draw call shows. Weapons are things, as houses are.
enum class DrawKind : uint8_t { Shadows, Ground, Things, Bodies, Capes, Effects, Names, Interface, Other, Count };

namespace Gpu {

void OpenHeadless(int width, int height);  // an off-screen device and screen; later calls only change the size
void Adopt(int width, int height);         // the current context, made by whoever opened the window
void Close();                              // before an adopted context goes
void EndFrame();  // off screen, in place of the swap: until then the driver holds on to all that the frame has used
bool IsOpen();
float Anisotropy();  // what filtered textures get; 1 on software renderers, where more stalls for seconds
inline std::array<size_t, size_t(DrawKind::Count)> drawCalls{};  // counted up; whoever reads them sets them back
inline DrawKind drawKind = DrawKind::Other;                      // of those that come now
inline bool rasterizes = true;  // scripts switch it off between screenshots: no call then touches a pixel

glm::ivec2 ScreenSize();
void SetScreenSize(int width, int height);
std::vector<Pixel> ReadScreen();  // bottom row first

void SetTarget(const RenderTexture*);  // none: the screen. The viewport becomes the whole of it
void SetClip(std::optional<Rect>);     // in pixels of the target from its bottom left; lasts until the next SetTarget
void Clear(Color, bool color = true);  // depth always
void SetState(const GpuState&);
void SetTexture(int unit, const Texture*, int mipLimit = 0);        // none: white
void SetTextureLayers(int unit, const Texture*, int mipLimit = 0);  // as a texture array; none: white

}  // namespace Gpu

// A vertex and a fragment shader. "#version" and precision lines are put before the sources, so they begin with their
// own.
class GpuProgram {
 public:
  GpuProgram(std::string name, std::string vertex, std::string fragment);
  ~GpuProgram();
  GpuProgram(const GpuProgram&) = delete;
  GpuProgram& operator=(const GpuProgram&) = delete;

  void Use();  // throws GpuError with the compiler's message
  // For the program in use. Samplers take their unit, blocks their binding; names it doesn't have do nothing.
  void Set(std::string_view name, int);
  void Set(std::string_view name, float);
  void Set(std::string_view name, Vec2);
  void Set(std::string_view name, Vec4);
  void Set(std::string_view name, const Mat4&);
  void SetBlock(const char* name, int binding);

 private:
  int Where(std::string_view name);
  std::string _name, _vertex, _fragment;
  uint32_t _gl = 0;
  std::vector<std::pair<std::string, int>> _places;
};

// Shaders read bytes as 0..1, shorts as -1..1, and the last as whole numbers.
enum class GpuType : uint8_t { Float, Byte, Short, Integer16 };

struct VertexPart {
  int location, count;
  size_t offset;
  GpuType type = GpuType::Float;
};

// Vertices of one layout, with triangles that index them.
class GpuMesh {
 public:
  GpuMesh(size_t stride, std::vector<VertexPart> parts);
  ~GpuMesh();
  GpuMesh(const GpuMesh&) = delete;
  GpuMesh& operator=(const GpuMesh&) = delete;

  void SetVertices(std::span<const std::byte>);
  template <class V>
  void SetVertices(std::span<const V> vertices) {
    SetVertices(std::as_bytes(vertices));
  }
  void SetIndices(std::span<const uint16_t>);
  void SetIndices(std::span<const uint32_t>);
  void Draw(size_t first, size_t count, size_t instances = 1) const;  // indices

 private:
  struct Buffer {
    uint32_t gl = 0;
    size_t capacity = 0;
    void Set(uint32_t kind, std::span<const std::byte>);
  };
  void Create();
  void SetIndexBytes(std::span<const std::byte>);
  size_t _stride;
  std::vector<VertexPart> _parts;
  uint32_t _array = 0;
  Buffer _vertices, _indices;
  bool _wide = false;
};

// Data for the uniform blocks of programs, written once a frame and shown to draws piece by piece.
class GpuBuffer {
 public:
  static constexpr size_t kAlign = 256;  // where a piece may begin
  GpuBuffer() = default;
  ~GpuBuffer();
  GpuBuffer(const GpuBuffer&) = delete;
  GpuBuffer& operator=(const GpuBuffer&) = delete;
  void Set(std::span<const std::byte>);
  void Bind(int binding, size_t offset, size_t size) const;

 private:
  // The GPU may still read what the last frames wrote, so a few buffers take turns and none is allocated anew.
  struct Copy {
    uint32_t gl = 0;
    size_t capacity = 0;
    void* lastRead = nullptr;  // a fence behind the draws that use it
  };
  Copy TakeFreeCopy();
  std::vector<Copy> _copies;  // the oldest first
};

}  // namespace engine
