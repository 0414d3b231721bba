#include "engine/gpu/quad_mesh.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/painter.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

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

constexpr const char* kFragmentShader = R"(
uniform sampler2D uLetters, uTexture;
uniform int uTarget;
in vec2 vUv, vRound;
in vec4 vColor, vChannel;
out vec4 oColor;
void main() {
  vec4 c = vec4(1.0);
  if (dot(vChannel, vec4(1.0)) < 0.5) {
    vec2 rim = vChannel.r > 0.0 ? 0.5 / vec2(textureSize(uTexture, 0)) : vec2(-1e9);   // else it repeats
    c = texture(uTexture, clamp(vUv, rim, 1.0 - rim));
    if (uTarget == 0) c.rgb *= c.a;   // render targets are multiplied already
  } else {
    c *= dot(texture(uLetters, vUv), vChannel);
  }
  float edge = length(vRound);
  if (edge > 0.0) c *= clamp((1.0 - edge) / fwidth(edge) + 0.5, 0.0, 1.0);
  oColor = c * vec4(vColor.rgb * vColor.a, vColor.a);
}
)";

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
  static auto& device = *new Device;
  const UiQuads& quads = UiPainter::Get().Quads();
  if (quads.Batches().empty()) return;
  device.mesh.SetVertices(quads.Vertices());
  Gpu::SetState(kPremultiplied);
  device.program.Use();
  device.program.Set("uScreen", Vec2(width, height));
  device.program.Set("uLetters", 0);
  device.program.Set("uTexture", 1);
  Gpu::SetTexture(0, &GlyphAtlas::Get().GetTexture());
  for (const UiBatch& batch : quads.Batches()) {
    Gpu::SetTexture(1, batch.texture);
    device.program.Set("uTarget", int(batch.texture && batch.texture->IsTarget()));
    device.mesh.Draw(batch.first, batch.count);
  }
}

}  // namespace engine
