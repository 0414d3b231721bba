/*
 * Answers questions about the machine from one Facts record, which SDL fills at first use and
 * Edit() opens to changes. It also keeps the sleep timeout and the request to quit until they are
 * asked for, and passes on the AppInstaller that was set, or else a fallback that throws.
 */
#include "engine/platform/device.h"

#include <SDL.h>
#include <malloc.h>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/platform/prefs.h"

namespace engine {
namespace {

int sleepTimeout = Device::kSystemSleep;
bool quit = false;
std::unique_ptr<AppInstaller> appInstaller;

// Made once and kept: the systems' own identifiers are forbidden, missing or shared.
std::string KeptId() {
  constexpr std::string_view kKey = "engine.deviceId";
  std::string id = Prefs::Text(kKey);
  if (!id.empty()) return id;
  // Eight rounds of four hex digits make 32; the padding turns 10 into 000a, so that each round
  // adds its full four.
  Random random;
  while (id.size() < 32) id += fmt::format("{:04x}", random.Below(0x10000));
  Prefs::SetText(kKey, id);
  Prefs::Save();
  return id;
}

[[noreturn]] void NoInstaller() { throw std::runtime_error("This system has no installer for the program"); }

}  // namespace

// The getters read this same record, so a change made through the reference shows in all of them.
// The platform's name is checked as well because an Android phone is no tablet.
Device::Facts& Device::Edit() {
  static Facts facts{.mobile = SDL_IsTablet() || std::string_view(SDL_GetPlatform()) == "Android",
                     .memoryMb = SDL_GetSystemRAM()};
  return facts;
}

bool Device::Mobile() { return Edit().mobile; }
int Device::MemoryMb() { return Edit().memoryMb; }
const std::string& Device::Id() {
  if (Edit().id.empty()) Edit().id = KeptId();
  return Edit().id;
}
const std::string& Device::Version() { return Edit().version; }
Vec2 Device::ScreenSize() { return Edit().screenSize; }
Rect Device::SafeArea() { return Edit().safeArea; }
float Device::Dpi() { return Edit().dpi; }

int Device::SleepTimeout() { return sleepTimeout; }

void Device::SetSleepTimeout(int seconds) { sleepTimeout = seconds; }

void Device::ReturnFreeMemory() { malloc_trim(0); }

void Device::OpenUrl(const std::string& address) {
  if (!BeginsFold(address, "https://") && !BeginsFold(address, "http://")) {
    LogWarning("Address not opened: {}", address);
  } else if (SDL_OpenURL(address.c_str()) != 0) {
    LogWarning("Address not opened: {}: {}", address, SDL_GetError());
  }
}

void Device::Quit() { quit = true; }
// Reading clears the request: after one Quit(), the first call gives true and the next false.
bool Device::QuitAsked() { return std::exchange(quit, false); }

int AppInstaller::InstalledCode() { NoInstaller(); }
std::string AppInstaller::ApkPath() { NoInstaller(); }
std::string AppInstaller::BeginInstall(std::string) { NoInstaller(); }

// The reference to an installer that was set holds only until the next Set(), which destroys it.
AppInstaller& AppInstaller::Instance() {
  static AppInstaller none;
  return appInstaller ? *appInstaller : none;
}

void AppInstaller::Set(std::unique_ptr<AppInstaller> installer) { appInstaller = std::move(installer); }

}  // namespace engine
