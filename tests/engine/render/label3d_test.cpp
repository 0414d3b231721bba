/*
 * Draws labels into a small picture and judges them by the pixels that come out. Ink measures
 * where and how large the letters are; the other cases ask whether any pixel of a colour is left.
 * A label's look can depend on earlier frames, so some checks draw several frames or skip time
 * first. Each case sets the standard font and takes it back at its end.
 */
#include "engine/render/label3d.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/physics/collider.h"
#include "engine/ui/glyph_atlas.h"
#include "support/figure.h"
#include "support/stage3d.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

// What is drawn in red, or in white.
Box Ink(Stage3d& stage) {
  Box ink;
  const auto pixels = stage.Draw();
  // The picture is 64 pixels wide, so pixel 130 is column 2 of row 2.
  for (size_t i = 0; i < pixels.size(); ++i)
    if (pixels[i].r > 128) ink.Add(Vec3(i % 64, i / 64, 0));
  return ink;
}

}  // namespace

TEST_CASE("a label is centred on its object, faces the camera and is hidden by a wall") {
  Stage3d stage;
  Font::standard = TestFont;
  Node& sign = Node::Create("Sign");
  auto& label = sign.Add<Label3d>();
  label.text = "HHH";
  label.height = 0.5f;
  // Without a rim just the letters themselves count as ink.
  label.rim = kClear;
  // Turned away by 120 degrees, the label has to look the same, as it turns to the camera itself.
  sign.SetEuler({0, 120, 0});

  const Box ink = Ink(stage);
  // Halfway between the first pixel, 0, and the last, 63.
  CHECK(ink.Center().x == doctest::Approx(31.5f).epsilon(0.04));
  CHECK(ink.Center().y == doctest::Approx(31.5f).epsilon(0.08));
  // Half a metre makes 16 pixels, and capitals take 0.73 of that, about 11.7.
  CHECK(ink.Size().y == doctest::Approx(16 * 0.73f).epsilon(0.15));  // capitals, at 32 pixels a metre
  CHECK(ink.Size().x > 25);

  Node& wall = Node::Create("Wall");
  wall.SetPos({0, 0, -0.75f});
  // The wall has a collider but no renderer, so the label vanishes because it is hidden, not
  // because something is painted over it.
  wall.Add<BoxCollider>().size = {1, 1, 0.1f};
  label.hiddenBy = 1u << wall.layer;
  CHECK(std::ranges::none_of(stage.Draw(), [](Pixel p) { return p.r > 128; }));
  Node& body = Node::Create("Body");  // to which the wall gives way
  body.SetPos({0, -1, 1});
  First<Camera>()->subject = body;
  // Gives the label a few frames to come back; one frame need not be enough.
  for (int frame = 0; frame < 6; ++frame) stage.Draw();
  CHECK(std::ranges::any_of(stage.Draw(), [](Pixel p) { return p.r > 128; }));
  // The body now stands between the walls at -0.75 and -0.25. The first still gives way, but the
  // second is behind the body and has to hide the label.
  body.SetPos({0, -1, -0.6f});
  Node& next = Node::Create("Next wall");  // behind the body
  next.SetPos({0, 0, -0.25f});
  next.Add<BoxCollider>().size = {1, 1, 0.1f};
  for (int frame = 0; frame < 6; ++frame) stage.Draw();
  CHECK(std::ranges::none_of(stage.Draw(), [](Pixel p) { return p.r > 128; }));
  Font::standard = nullptr;
}

TEST_CASE("a label before the camera's subject is no larger than one beside him") {
  Stage3d stage;
  Font::standard = TestFont;
  Node& sign = Node::Create("Sign");
  auto& label = sign.Add<Label3d>();
  label.text = "H";
  label.height = 1.6f;
  Node& body = Node::Create("Body");
  First<Camera>()->subject = body;
  body.SetPos({0, 0, 1});
  sign.SetPos({0, 0, 1});
  const float beside = Ink(stage).Size().y;
  // Nearer to the camera the letters would grow, but they have to keep the size they had beside
  // the body.
  sign.SetPos({0, 0, -0.5f});
  CHECK(Ink(stage).Size().y == doctest::Approx(beside).epsilon(0.1));
  body.SetPos({0, 0, -2});  // behind the camera, which flies freely
  CHECK(Ink(stage).Size().y > 1.5f * beside);
  Font::standard = nullptr;
}

TEST_CASE("a frame ends although its labels have more letters than the glyph atlas holds") {
  Stage3d stage;
  Font::standard = TestFont;
  auto& label = Node::Create("Sign").Add<Label3d>();
  label.height = 4;
  // 0x100 to 0x52F makes 1072 different letters, each written as two bytes of UTF-8: 0x100 becomes
  // C4 80.
  for (int letter = 0x100; letter < 0x530; ++letter)
    label.text += {char(0xC0 | letter >> 6), char(0x80 | (letter & 63))};
  const uint32_t before = GlyphAtlas::Get().Version();
  stage.Draw();
  // More than one step means that the atlas changed its version at least twice within this single
  // frame, and Draw still came to an end.
  CHECK(GlyphAtlas::Get().Version() > before + 1);
  Font::standard = nullptr;
}

TEST_CASE("of two labels that cover each other the nearer one is seen, unless it gives way to all or the other never") {
  Stage3d stage;
  Font::standard = TestFont;
  const auto sign = [](float z, Color color) -> Label3d& {
    Node& node = Node::Create("Sign");
    node.SetPos({0, 0, z});
    auto& label = node.Add<Label3d>();
    label.text = "HHH";
    label.height = 0.5f;
    label.color = color;
    label.rim = kClear;
    label.givesWay = Label3d::GivesWay::ToNearer;
    return label;
  };
  // Takes a pointer to the colour channel, so one function can look for the red label and for the
  // green one.
  const auto isSeen = [&](auto channel) {
    Clock::Skip(1);  // past the fading
    return std::ranges::any_of(stage.Draw(), [&](Pixel p) { return p.*channel > 128; });
  };
  Label3d& near = sign(0, {1, 0, 0, 1});
  Label3d& far = sign(0.2f, {0, 1, 0, 1});
  CHECK(isSeen(&Pixel::r));
  CHECK_FALSE(isSeen(&Pixel::g));
  // Giving way to all, the red label yields even to one farther off.
  near.givesWay = Label3d::GivesWay::ToAll;
  CHECK_FALSE(isSeen(&Pixel::r));
  CHECK(isSeen(&Pixel::g));
  near.givesWay = Label3d::GivesWay::ToNearer;
  CHECK(isSeen(&Pixel::r));
  // The far label no longer yields, so the near one has to, although it is in front.
  far.givesWay = Label3d::GivesWay::Never;
  CHECK_FALSE(isSeen(&Pixel::r));
  CHECK(isSeen(&Pixel::g));
  Font::standard = nullptr;
}
