// Shows the character hall of a sample world (SAMPLE=folder) in pictures (PICTURES=folder), and what showing it costs.
// ONLY=a part of a name picks some.
#include <doctest/doctest.h>
#include <time.h>

#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/scene3d/camera.h"
#include "engine/scene3d/renderer.h"
#include "engine/scene3d/scene3d.h"
#include "engine/scene3d/texture.h"
#include "engine/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "kit/engine.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_find.h"
#include "ui/screens/login/character_select_screen.h"

namespace {

// Counts the processor time of the calling thread only, so waiting and work on other threads don't
// add to it. 2 s and 500,000,000 ns give 2500 ms.
double CpuMs() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

struct Shot {
  const char* name;
  int nation;
  std::vector<std::pair<uint8_t, uint16_t>> characters;  // race and class; race 0: an empty seat
  const char* tap = "";                                  // afterwards
};

// The account has three seats, and so has the table of names, so a shot may list three characters
// at the most.
std::vector<QelCharSelectInfo> Account(const Shot& shot) {
  constexpr const char* kNames[] = {"Osmond", "Ysolt Ravenmother", "Brannwulfthegreatest1"};
  std::vector<QelCharSelectInfo> account(3);
  // Name and level follow the seat, not the number of characters: the seats get levels 83, 52 and
  // 21. In ka_two the middle seat has race 0 and stays empty, and the third still gets the third
  // name and level 21.
  for (size_t i = 0; i < shot.characters.size(); ++i)
    if (const auto [race, classId] = shot.characters[i]; race)
      account[i].Name = kNames[i], account[i].Race = race, account[i].ClassId = classId, account[i].Level = uint8_t(83 - 31 * i);
  return account;
}

// Each call opens the engine anew and closes it at the end, so no shot sees the nodes of another.
// The folders, the pack and the asset lookup are set before any node that could need them.
void Take(const Shot& shot, const char* folder, const char* pictures, glm::ivec2 size, float notch) {
  Files::SetFolders({.data = folder});
  SetBuiltIn(PackFile::Open(std::string(folder) + "/app/application.pack"));
  findAsset = [](const AssetKind& kind, std::string_view path) { return QelPack::Find(kind, path); };
  RegisterUi(), RegisterScene3d();
  Loop::Open({.headless = true, .width = 160, .height = 90, .fixedStep = 1 / 30.0});
  QelUiFonts::Boot();
  Node& root = Node::Create("GameCanvas");
  auto& canvas = root.Add<Canvas>();
  canvas.fitScreen = true, canvas.reference = {1024, 768}, canvas.match = 0.5f;
  auto& screen = Node::Create("Login").Add<QelCharacterSelectScreen>();
  screen.SetNetworkCharacters(Account(shot));
  // The cost of a frame without the graphics device: up to the drawing, and the pictures that it is the first to need.
  double worst = 0, all = 0, from = 0, drawnFrom = 0;
  // Reading the pixels before the time is taken puts the loading of pictures into the frame's
  // cost, while the drawing that follows stays out. If several cameras film, the last one sets the
  // time.
  const auto listening = Camera::beforeCull.Listen([&](Camera&) {
    All<Renderer>([](Renderer& renderer) {
      for (auto& material : renderer.shared)
        if (auto& picture = material->Picture("_MainTex")) picture->Pixels();
    });
    drawnFrom = CpuMs();
  });
  const auto frame = [&](auto before) {
    // Both times start equal, which is how the check after the frame tells that no camera has
    // fired.
    from = drawnFrom = CpuMs();
    before();
    Loop::Frame();
    if (drawnFrom == from) drawnFrom = CpuMs();  // nothing films yet
    worst = std::max(worst, drawnFrom - from), all += drawnFrom - from;
    if (getenv("FRAMES")) fmt::print("{:.1f} ", drawnFrom - from);
  };
  frame([&] { REQUIRE(screen.Show(shot.nation)); });
  // Together with the frame of Show this makes 61 measured frames, about two seconds at the fixed
  // step.
  for (int i = 0; i < 60; ++i) frame([] {});
  // An empty tap begins with the terminating zero, so nothing is clicked.
  if (*shot.tap) FindElement<Button>(root, shot.tap)->Click();
  // These frames give the tap time to take effect, and are not measured.
  for (int i = 0; i < 40; ++i) Loop::Frame();
  // The large size comes only after the measured frames, which ran at 160 by 90.
  Loop::Resize(size.x, size.y);
  // The notch is taken off both sides: at 2340 wide with 90, the area starts at 90 and is 2160
  // wide.
  Device::Edit().safeArea = {{notch, 0}, {float(size.x) - 2 * notch, float(size.y)}};
  QelSafeArea::RefreshLoose(true);
  Loop::Frame();
  fmt::print("{} {}: {:.0f} ms, longest frame {:.0f} ms\n", shot.name, size.x, all, worst);
  Loop::TakePicture(fmt::format("{}/{}_{}.png", pictures, shot.name, size.x));
  Loop::Frame();
  Loop::Close();
  SetBuiltIn(nullptr);
}

}  // namespace

TEST_CASE("the character hall of the sample world") {
  const char *folder = getenv("SAMPLE"), *pictures = getenv("PICTURES"), *only = getenv("ONLY");
  // Without both folders the case ends before any check, so an ordinary run passes and writes
  // nothing.
  if (!folder || !pictures) return;
  const Shot shots[] = {{"ka_three", 1, {{1, 101}, {4, 103}, {3, 104}}},
                        {"ka_two", 1, {{2, 102}, {0, 0}, {4, 104}}},
                        {"ka_left", 1, {{1, 101}, {4, 103}, {3, 104}}, "btn_left"},
                        {"ka_none", 1, {}},
                        {"el_three", 2, {{12, 201}, {13, 203}, {11, 202}}},
                        {"el_one", 2, {{13, 204}}},
                        {"el_right", 2, {{12, 201}, {13, 203}, {11, 202}}, "btn_right"}};
  for (const Shot& shot : shots) {
    // ONLY=three, for example, picks ka_three and el_three.
    if (only && !ContainsFold(shot.name, only)) continue;
    // The width is part of the picture's file name, so the two sizes don't overwrite each other.
    Take(shot, folder, pictures, {1920, 1080}, 0);
    Take(shot, folder, pictures, {2340, 1080}, 90);
  }
}
