/*
 * Draws a small textured square without a window and reads the pixels back, first from a render
 * target and then from the screen, and checks one setting of texture filtering. OpenHeadless has
 * to come first, as everything after it needs its context. Pixels are read row by row from the
 * bottom, in the same order in which a texture is filled.
 */
#include "engine/gpu/gpu.h"

#include <GLES3/gl3.h>
// The extensions need the types of the header above.
#include <GLES2/gl2ext.h>
#include <doctest/doctest.h>

#include "engine/gpu/texture.h"

using namespace engine;

TEST_CASE("a program draws a textured triangle into a target and onto the screen, bottom row first") {
  Gpu::OpenHeadless(8, 4);
  // The corner positions from 0 to 1 serve as texture coordinates and are stretched to -1 to 1 for
  // the screen.
  GpuProgram program("test",
                     "layout(location=0) in vec2 at; layout(location=1) in vec4 tint; out vec2 uv; out vec4 color;"
                     "void main() { uv = at; color = tint; gl_Position = vec4(at * 2.0 - 1.0, 0, 1); }",
                     "uniform sampler2D image; in vec2 uv; in vec4 color; out vec4 result;"
                     "void main() { result = texture(image, uv) * color; }");
  struct Vertex {
    Vec2 at;
    Pixel tint;
  };
  const Pixel white{255, 255, 255, 255}, red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};
  const std::vector<Vertex> vertices{{{0, 0}, white}, {{0, 1}, white}, {{1, 1}, white}, {{1, 0}, white}};
  // Place, number of parts and offset have to match the shader's locations and the layout of
  // Vertex. White bytes arrive as 1.0, so the tint leaves the image's colours as they are.
  GpuMesh quad(sizeof(Vertex), {{0, 2, offsetof(Vertex, at)}, {1, 4, offsetof(Vertex, tint), GpuType::Byte}});
  quad.SetVertices<Vertex>(vertices);
  quad.SetIndices(std::vector<uint16_t>{0, 1, 2, 0, 2, 3});  // clockwise: the front
  auto image = Texture::Make(2, 2, std::vector<Pixel>{red, green, blue, white}, Filter::Nearest);
  auto target = RenderTexture::Make(4, 4);

  auto draw = [&](const RenderTexture* to, const Texture* what) {
    Gpu::SetTarget(to);
    Gpu::Clear(kBlack);
    // With back faces culled, a wrong winding would leave the target black.
    Gpu::SetState({.cull = Cull::Back});
    program.Use();
    Gpu::SetTexture(0, what);
    quad.Draw(0, 6);
  };
  draw(target.get(), image.get());
  target->Finish();
  auto seen = target->Read();
  // In the 4 by 4 target, 0 and 3 are the bottom corners, 12 and 15 the top ones.
  CHECK(seen[0] == red);
  CHECK(seen[3] == green);
  CHECK(seen[12] == blue);
  CHECK(seen[15] == white);

  // Replaces the lower right texel, green until now.
  image->SetPart(1, 0, 1, 1, std::vector<Pixel>{blue});
  draw(nullptr, image.get());
  seen = Gpu::ReadScreen();
  REQUIRE(seen.size() == 32);
  CHECK(seen[0] == red);
  // The screen is 8 wide, so 7 is the bottom right and 24 the first pixel of the top row.
  CHECK(seen[7] == blue);
  CHECK(seen[24] == blue);

  // Making the program doesn't compile it; the error comes with the first use.
  GpuProgram broken("broken", "void main() { nonsense }", "void main() {}");
  CHECK_THROWS_AS(broken.Use(), GpuError);
}

TEST_CASE("textures are filtered anisotropically only on real graphics hardware") {
  Gpu::OpenHeadless(4, 4);
  auto texture = Texture::Make(8, 8);
  texture->mipmaps = true;
  Gpu::SetTexture(0, texture.get());
  // llvmpipe is Mesa's software renderer. On anything else the case ends here without a check.
  if (!std::string_view(reinterpret_cast<const char*>(glGetString(GL_RENDERER))).starts_with("llvmpipe")) return;
  // Starts at 0, so a query that writes nothing can't pass for the expected 1, which means no
  // anisotropy.
  float anisotropy = 0;
  glGetTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, &anisotropy);
  CHECK(anisotropy == 1);
}
