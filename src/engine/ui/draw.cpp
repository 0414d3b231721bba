/*
 * Sends the interface to the graphics card. Draw first lets the painter build its quads, uploads
 * all vertices at once, then issues one draw call per batch, each with its own set of textures.
 * Letters, plain boxes and pictures go through one shader, which tells them apart by the channel
 * attribute of each vertex.
 */
#include "engine/gpu/quad_mesh.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/painter.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

// Places are quarters of a pixel in 16 bits: 400 arrives as 400/32767 and becomes 100 pixels,
// which on a screen 800 wide lies at -0.75. The largest place is about 8191 pixels.
constexpr const char* kVertexShader = R"(
layout(location = 0) in vec4 aPlace;   // whole numbers as shares of 32767
layout(location = 1) in vec4 aColor;
layout(location = 2) in vec4 aChannel;
layout(location = 3) in vec2 aUv;
uniform vec2 uScreen;
out vec2 vUv, vRound;
out vec4 vColor, vChannel;
void main() {
  vec2 pixels = aPlace.xy * 32767.0 / 4.0;
  gl_Position = vec4(pixels / uScreen * 2.0 - 1.0, 0.0, 1.0);
  vUv = aUv;
  vRound = aPlace.zw;
  vColor = aColor;
  vChannel = aChannel;
}
)";

// A channel sum of 0.5 or more is a mask that picks one channel of the letter atlas. Below that it
// describes a picture: red above zero keeps reads off the rim, green is the texture's number in
// 255ths, blue marks colours multiplied already. For round shapes a length of 1 is the edge,
// softened over about a pixel.
constexpr const char* kFragmentShader = R"(
uniform sampler2D uLetters, uTexture0, uTexture1, uTexture2, uTexture3, uTexture4, uTexture5, uTexture6, uTexture7;
in vec2 vUv, vRound;
in vec4 vColor, vChannel;
out vec4 oColor;

vec4 Read(sampler2D image) {
  vec2 rim = vChannel.r > 0.0 ? 0.5 / vec2(textureSize(image, 0)) : vec2(-1e9);   // else it repeats
  return texture(image, clamp(vUv, rim, 1.0 - rim));
}

// The neighbours of a pixel that decide about its mip level lie in the same quad, and so in the same texture.
vec4 ReadNumbered(int number) {
  switch (number) {
    case 1: return Read(uTexture1);
    case 2: return Read(uTexture2);
    case 3: return Read(uTexture3);
    case 4: return Read(uTexture4);
    case 5: return Read(uTexture5);
    case 6: return Read(uTexture6);
    case 7: return Read(uTexture7);
    default: return Read(uTexture0);
  }
}

void main() {
  vec4 c = vec4(1.0);
  if (dot(vChannel, vec4(1.0)) < 0.5) {
    c = ReadNumbered(int(vChannel.g * 255.0 + 0.5));
    if (vChannel.b == 0.0) c.rgb *= c.a;   // render targets are multiplied already
  } else {
    c *= dot(texture(uLetters, vUv), vChannel);
  }
  float edge = length(vRound);
  if (edge > 0.0) c *= clamp((1.0 - edge) / fwidth(edge) + 0.5, 0.0, 1.0);
  oColor = c * vec4(vColor.rgb * vColor.a, vColor.a);
}
)";

constexpr std::string_view kTextures[UiBatch::kMostTextures] = {"uTexture0", "uTexture1", "uTexture2", "uTexture3",
                                                                "uTexture4", "uTexture5", "uTexture6", "uTexture7"};

// The locations must match those in the vertex shader. The first entry reads four shorts from x
// on, so the order of members in UiVertex matters.
struct Device {
  GpuProgram program{"ui", kVertexShader, kFragmentShader};
  QuadMesh mesh{sizeof(UiVertex),
                {{0, 4, offsetof(UiVertex, x), GpuType::Short},
                 {1, 4, offsetof(UiVertex, color), GpuType::Byte},
                 {2, 4, offsetof(UiVertex, channel), GpuType::Byte},
                 {3, 2, offsetof(UiVertex, uv)}}};
};

}  // namespace

void ui::Paint() { UiPainter::Get().Paint(); }

void ui::Draw(int width, int height) {
  Paint();
  // Made at the first draw with something to show or not, and never deleted, so its destructor
  // doesn't run at exit.
  static auto& device = *new Device;
  const UiQuads& quads = UiPainter::Get().Quads();
  if (quads.Batches().empty()) return;
  device.mesh.SetVertices(quads.Vertices());
  Gpu::drawKind = DrawKind::Interface;
  // The shader puts out colours multiplied by their alpha, and the blending has to match.
  Gpu::SetState(kPremultiplied);
  device.program.Use();
  device.program.Set("uScreen", Vec2(width, height));
  device.program.Set("uLetters", 0);
  // Unit 0 belongs to the letters, so picture i sits in unit i + 1, here and in the loop over
  // batches.
  for (size_t i = 0; i < std::size(kTextures); ++i) device.program.Set(kTextures[i], int(i) + 1);
  Gpu::SetTexture(0, &GlyphAtlas::Get().GetTexture());
  for (const UiBatch& batch : quads.Batches()) {
    for (size_t i = 0; i < batch.textureCount; ++i) Gpu::SetTexture(int(i) + 1, batch.textures[i]);
    device.mesh.Draw(batch.first, batch.count);
  }
}

}  // namespace engine
