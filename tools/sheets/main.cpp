// qel_sheets SAMPLE_WORLD SCREENSHOTS WIDTH HEIGHT NOTCH [SHEETS]
#include "app/wiring.h"
#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/base/background.h"
#include "engine/base/log.h"
#include "engine/loop.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "sheets.h"

void Sheet::FilmFromAfar(float metresHigh) {
  constexpr float kDistance = 60;
  Node& eye = Node::Create("Camera", &root);
  eye.SetPos({0, 0, kDistance});
  eye.SetRot(Yaw(180));
  auto& camera = eye.Add<Camera>();
  // The angle is worked out so that `metresHigh` just fills the picture at the origin: 5.17 at a
  // distance of 60 gives about 4.9 degrees. So narrow a view has hardly any perspective, and
  // figures at the edge are seen from nearly the same side as those in the middle.
  camera.fov = glm::degrees(2 * std::atan(metresHigh / 2 / kDistance));
  // Only what lies within 10 metres before or behind the origin is drawn.
  camera.nearClip = kDistance - 10;
  camera.farClip = kDistance + 10;
  camera.background = Rgb(0x59626B);
  Node& sun = Node::Create("Sun", &root);
  sun.SetEuler({30, 200, 0});
  sun.Add<Light>();
}

// The world is drawn without the textures that are still being decoded.
void Sheet::Save(std::string_view name, int afterFrames) const {
  constexpr double kLongestWait = 60;
  for (int i = 0; i < afterFrames; ++i) Loop::Frame();
  if (!Background::WaitUntilIdle(kLongestWait)) throw std::runtime_error("its textures are still being decoded");
  Loop::TakeScreenshot(fmt::format("{}/{}.png", folder, name));
  // One more frame follows the screenshot, so even with `afterFrames` 0 a call moves the world on.
  Loop::Frame();
}

std::shared_ptr<PackFile> OpenUiPack() {
  auto pack = PackFile::Open(fmt::format("{}/packs/{}", Config().dataFolder, QelPack::kUiBundleName));
  if (!pack) throw std::runtime_error("there is no sample world");
  return pack;
}

// The count includes the program's own name, so 6 means all sheets and 7 means that one is named.
// Whatever is thrown ends the run: the message is logged, the remaining sheets aren't made and the
// exit code is 1.
int main(int count, char** words) try {
  if (count != 6 && count != 7)
    throw std::runtime_error("qel_sheets SAMPLE_WORLD SCREENSHOTS WIDTH HEIGHT NOTCH [SHEETS]");
  const std::string world = words[1];
  // Set before any sheet is made, as every picture's path begins with it.
  Sheet::folder = words[2];
  Wire({.dataFolder = world, .applicationFolder = world + "/app"});
  Loop::Open({.headless = true, .width = std::stoi(words[3]), .height = std::stoi(words[4]), .fixedStep = 0.1});
  const Vec2 notch(std::stof(words[5]), 0);
  // The notch is taken off on both sides: with a width of 1280 and a notch of 40, the safe area
  // starts at 40 and is 1200 wide.
  Device::Edit().safeArea = {notch, Device::ScreenSize() - 2.f * notch};
  QelUiFonts::Boot();
  const std::pair<std::string_view, void (*)()> sheets[] = {
      {"style", ShowStyle},       {"bodies", ShowBodies},   {"looks", ShowLooks},     {"movements", ShowHeroMovements},
      {"dressing", ShowDressing}, {"effects", ShowEffects}, {"layouts", ShowLayouts}, {"notices", ShowNotices}};
  for (const auto& [name, show] : sheets)
    if (count == 6 || name == words[6]) show();
  Loop::Close();
} catch (const std::exception& error) {
  LogError(error.what());
  return 1;
}
