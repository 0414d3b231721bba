// A canvas over an off-screen device, with fonts: what interface tests play on.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/scene/lifecycle.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"

namespace engine {

// Each style is loaded at its first use and then kept for the rest of the process, so later stages
// share it.
inline std::shared_ptr<Font> TestFont(FontStyle style) {
  static std::array<std::shared_ptr<Font>, 4> fonts;
  // The order follows the values of FontStyle, which index it. The fourth style has no face of its
  // own here and uses the upright bold.
  constexpr const char* kNames[] = {"DejaVuSans", "DejaVuSans-Bold", "DejaVuSans-Oblique", "DejaVuSans-Bold"};
  auto& font = fonts[size_t(style)];
  if (!font) {
    auto bytes = Files::Read(std::string("/usr/share/fonts/truetype/dejavu/") + kNames[size_t(style)] + ".ttf");
    if (!bytes) throw std::runtime_error("install fonts-dejavu-core and fonts-dejavu-extra");
    font = Font::Load({nullptr, "", std::as_bytes(std::span(*bytes))});
  }
  return font;
}

struct Stage {
  explicit Stage(Vec2 size = {1600, 900}) {
    Device::Edit().screenSize = size;
    Font::standard = TestFont;
  }
  ~Stage() {
    Destroy(root);
    Lifecycle::FreeDestroyed();
    Device::Edit().screenSize = Vec2(0);
    Font::standard = nullptr;
  }

  // The node and its canvas are made before the constructor's body runs, and root must stay
  // declared before canvas, which is added to it.
  Node& root = Node::Create("canvas");
  Canvas& canvas = root.Add<Canvas>();

  // An element by its lower left corner on the canvas.
  template <class T>
  T& Add(Vec2 pos, Vec2 size, Node* parent = nullptr) {
    T& made = Node::Create("element", parent ? parent : &root).template Add<T>();
    // With anchors and pivot all at zero, pos is measured from the parent's lower left corner to
    // the element's own.
    made.node().rect->SetAnchors({0, 0}, {0, 0}).SetPivot({0, 0}).SetPos(pos).SetSize(size);
    return made;
  }

  std::vector<Pixel> Screenshot() {
    Vec2 size = Device::ScreenSize();
    // The device is opened here, at the present screen size, so a test that takes no picture needs
    // none from the stage.
    Gpu::OpenHeadless(int(size.x), int(size.y));
    Gpu::SetTarget(nullptr);
    Gpu::Clear(kBlack);
    ui::Draw(int(size.x), int(size.y));
    return Gpu::ReadScreen();
  }
};

}  // namespace engine
