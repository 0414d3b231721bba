/*
 * Draws the labels that a camera sees as one batch of letter quads turned towards it. Draw gathers
 * and sorts them, lets crowded ones fade, places their letters from the glyph atlas and sends all
 * the vertices off together. Text layout shares one _lines, so AddLetters has to follow the Set in
 * Write whose letters it places. What must last from frame to frame, such as opacity, sight and
 * measured width, is kept in the labels themselves.
 */
#include "engine/render/label_painter.h"

#include <ranges>

#include "engine/base/clock.h"
#include "engine/gpu/quad_mesh.h"
#include "engine/physics/queries.h"
#include "engine/render/render.h"
#include "engine/scene/node.h"
#include "engine/ui/font.h"
#include "engine/ui/glyph_atlas.h"

namespace engine {

namespace {

// Letters are drawn in few sizes, each a little too large for where it is used.
float SizeFor(float pixels) {
  // The steps are 12, 16, 21, 28, 37, 49, 64, 84 and 110, so 30 pixels use 37. Fewer sizes mean
  // fewer copies of a letter in the atlas.
  float size = 12;
  while (size < pixels && size < 96) size = std::ceil(size * 1.3f);
  return size;
}

const Font* FontOf(const Label3d& label) {
  static std::shared_ptr<Font> standard;
  if (label.font) return label.font.get();
  // Asked for at each call; the static keeps the font alive behind the plain pointer. Null is
  // possible, and Gather then skips the label.
  standard = Font::standard ? Font::standard(FontStyle::Plain) : nullptr;
  return standard.get();
}

}  // namespace

bool LabelPainter::InSight(Label3d& label, const Camera& camera) {
  constexpr int kFramesBetweenTests = 6;
  if (label.hiddenBy == 0) return true;
  if (const int frame = Scene3d::DrawnFrames(); frame >= label._nextSightTest) {
    const Vec3 eye = camera.node().WorldPos(), way = label.node().WorldPos() - eye;
    const float length = glm::length(way);
    std::array<Hit, 64> buffer;  // a wall that gives way may have another behind it
    const auto hits = Physics::RayAll(eye, way / length, length, {.layers = label.hiddenBy}, buffer);
    // One hit that the camera doesn't see through is enough to hide the label; no hits leave it
    // visible. The answer holds for the next six frames to save rays.
    label._hidden = !std::ranges::all_of(hits, [&](const Hit& hit) { return camera.SeesThrough(hit); });
    label._nextSightTest = frame + kFramesBetweenTests;
  }
  return !label._hidden;
}

void LabelPainter::Gather(const Camera& camera) {
  _seen.clear();
  // At 1080 pixels and a field of view of 60 degrees this is about 935, so a metre that is 10
  // metres away covers 93.5 pixels.
  const float pixelsAtOneMetre = camera.TargetSize().y / (2 * std::tan(glm::radians(camera.fov) / 2));
  Vec3 eye = camera.node().WorldPos(), forward = camera.node().Forward();
  // 0 without a subject, which leaves labels in front of the camera at their full height.
  const float subject = camera.subject ? glm::dot(camera.subject->WorldPos() - eye, forward) : 0;
  for (Component* c : ClassOf<Label3d>().live) {
    auto& label = static_cast<Label3d&>(*c);
    if (!c->Running() || label.text.empty() || !(camera.layers >> c->node().layer & 1)) continue;
    // Depth along the view, not the straight distance, because that is what perspective divides
    // by.
    float distance = glm::dot(c->node().WorldPos() - eye, forward);
    // InSight comes last, as it may cast a ray.
    if (distance <= camera.nearClip || distance >= camera.farClip || !FontOf(label) || !InSight(label, camera))
      continue;
    const float pixels = pixelsAtOneMetre / distance;
    // One before the subject is as large on the screen as if it stood beside him.
    const float height = label.height * (distance < subject ? distance / subject : 1);
    // At 50 pixels a metre, 0.18 m would be 9 pixels; a least size of 11 raises it to 0.22 m.
    _seen.push_back({&label, distance, std::max(height, label.leastPixels / pixels), pixels});
  }
  // From far to near, so that nearer labels blend over farther ones. Being stable, it keeps equal
  // distances in the same order.
  std::ranges::stable_sort(_seen, std::greater(), &Seen::distance);
}

// Those that give way less take their places first, and among them the nearest. One that is covered needs a little more
// room to come back than it needed to stay, or it would flicker in a crowd that moves.
void LabelPainter::MakeRoom(const Camera& camera) {
  using GivesWay = Label3d::GivesWay;
  constexpr float kRoomToStay = 0.75f, kRoomToReturn = 1.1f, kFadeSeconds = 0.2f;
  struct Place {
    Vec2 middle, half;
  };
  std::vector<Place> taken;
  const auto settle = [&](const Seen& seen) {
    Label3d& label = *seen.label;
    // Both in pixels: WidthOf is for a height of 1, so it scales with the label's height.
    const Place place{Vec2(camera.WorldToScreen(label.node().WorldPos())),
                      Vec2(WidthOf(label), 1) * seen.height * seen.pixels / 2.f};
    // If two half widths make 80 pixels, a label stays until the middles are closer than 60, but
    // needs 88 to return. Being apart on one axis is enough.
    const float room = label._covered ? kRoomToReturn : kRoomToStay;
    label._covered = label.givesWay != GivesWay::Never && std::ranges::any_of(taken, [&](const Place& other) {
                       const Vec2 apart = glm::abs(place.middle - other.middle);
                       return glm::all(glm::lessThan(apart, (place.half + other.half) * room));
                     });
    // A covered label takes no place, so it can't push out others.
    if (!label._covered) taken.push_back(place);
    // The share of a full fade since the label was last settled: 0.016 s gives 0.08. After 0.2 s
    // or more out of view it is at least 1, so the label appears at its final opacity at once.
    const float step = float(Clock::Real() - std::exchange(label._drawnAt, Clock::Real())) / kFadeSeconds;
    label._opacity = std::clamp(label._opacity + (label._covered ? -step : step), 0.f, 1.f);
  };
  for (const GivesWay givesWay : {GivesWay::Never, GivesWay::ToNearer, GivesWay::ToAll})
    for (const Seen& seen : _seen | std::views::reverse)
      if (seen.label->givesWay == givesWay) settle(seen);
}

float LabelPainter::WidthOf(Label3d& label) {
  // The layout is repeated only when the text has changed.
  if (label._measured == label.text) return label._width;
  _lines.Set(label.text, {.font = FontOf(label), .size = 1, .wrap = false, .rich = false}, 1e9f);
  label._measured = label.text;
  return label._width = _lines.size.x;
}

void LabelPainter::Write(const Seen& seen) {
  const Label3d& label = *seen.label;
  const float pixels = SizeFor(seen.height * seen.pixels);
  const Color color = label.color.WithAlpha(label.color.a * label._opacity);
  // Laid out in metres, while `pixels` only picks the size of the letters in the atlas.
  _lines.Set(label.text, {.font = FontOf(label), .size = seen.height, .wrap = false, .rich = false}, 1e9f);
  Vec3 start = label.node().WorldPos() + _up * (_lines.size.y / 2);
  // The rim goes first so that the letters lie on top of it. It is at least one pixel wide, 2 at a
  // size of 28, and takes on the text's alpha to fade along with it.
  AddLetters(start, seen.height, pixels, std::max(1.f, pixels / 14), label.rim.WithAlpha(label.rim.a * color.a));
  AddLetters(start, seen.height, pixels, 0, color);
}

void LabelPainter::AddLetters(Vec3 start, float size, float pixels, float rim, Color color) {
  // A faded label asks the atlas for nothing.
  if (color.a <= 0) return;
  auto& atlas = GlyphAtlas::Get();
  // Metres for one pixel of the letter's picture.
  float pixel = size / pixels, texel = atlas.Texel();
  Pixel tint = ToPixel(color);
  for (const TextLine& line : _lines.lines)
    for (uint32_t i = line.first; i < line.last; ++i) {
      const TextLetter& letter = _lines.letters[i];
      if (letter.blank) continue;
      auto place = atlas.Find(*letter.font, letter.glyph->index, pixels, rim);
      // x is counted from the middle of the line, which centres each line by itself; y goes down
      // from the top of the text to the baseline.
      Vec2 from(letter.x - line.width / 2 + float(place.left) * pixel,
                float(place.bottom) * pixel - line.top - line.ascent);
      // Four corners in a row round each quad; Draw counts on it when it divides by 4.
      for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
        Vec2 reach = corner * Vec2(place.width, place.height), at = from + reach * pixel;
        _vertices.push_back({start + _right * at.x + _up * at.y, (Vec2(place.x, place.y) + reach) * texel, tint});
      }
    }
}

void LabelPainter::Draw(const Camera& camera) {
  Gather(camera);
  if (_seen.empty()) return;
  MakeRoom(camera);
  // Write places letters along these two axes, so they must be set before it runs.
  _right = camera.node().WorldRot() * Vec3(1, 0, 0);
  _up = camera.node().WorldRot() * Vec3(0, 1, 0);
  auto& atlas = GlyphAtlas::Get();
  // A full atlas starts anew, which voids the letters placed so far. If they never fit, the frame must still end.
  constexpr int kMostRounds = 3;
  for (int round = 0; round < kMostRounds; ++round) {
    const uint32_t version = atlas.Version();
    _vertices.clear();
    for (const Seen& seen : _seen) Write(seen);
    if (version == atlas.Version()) break;
  }

  // Made at the first draw and kept. The atlas's red channel says how much of a pixel the letter
  // covers and scales the alpha.
  static GpuProgram program(
      "labels",
      "uniform mat4 viewProjection; layout(location = 0) in vec3 inAt; layout(location = 1) in vec2 inUv;"
      "layout(location = 2) in vec4 inColor; out vec2 uv; out vec4 color;"
      "void main() { uv = inUv; color = inColor; gl_Position = viewProjection * vec4(inAt, 1.0); }",
      "uniform sampler2D letters; in vec2 uv; in vec4 color; out vec4 result;"
      "void main() { result = vec4(color.rgb, color.a * texture(letters, uv).r); }");
  // Numbers and sizes must match Vertex and the locations in the shader.
  static QuadMesh quads(
      sizeof(Vertex),
      {{0, 3, offsetof(Vertex, at)}, {1, 2, offsetof(Vertex, uv)}, {2, 4, offsetof(Vertex, color), GpuType::Byte}});
  quads.SetVertices<Vertex>(_vertices);
  Gpu::drawKind = DrawKind::Names;
  Gpu::SetState({.source = BlendFactor::SourceAlpha, .target = BlendFactor::OneMinusSourceAlpha});
  program.Use();
  program.Set("viewProjection", camera.Projection() * camera.View());
  Gpu::SetTexture(0, &atlas.GetTexture());
  quads.Draw(0, _vertices.size() / 4);
}

}  // namespace engine
