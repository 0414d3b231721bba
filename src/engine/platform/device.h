// The device that the program runs on. Main thread.
#pragma once

#include "engine/base/math.h"

namespace engine {

namespace Device {

inline constexpr int kNeverSleep = -1, kSystemSleep = -2;

struct Facts {
  bool mobile = false;        // a phone or tablet
  int memoryMb = 0;           // 0 = unknown
  std::string id;             // the same on every run here, different elsewhere
  std::string version = "1";  // of the program
  Vec2 screenSize{0};         // in pixels; the loop keeps these two up to date
  Rect safeArea;              // the part of the screen without notches and round corners
  float dpi = 160;            // pixels an inch
};

bool Mobile();
int MemoryMb();
const std::string& Id();
const std::string& Version();
Vec2 ScreenSize();
Rect SafeArea();
float Dpi();

/// What the functions above answer from. Write here what you want to try: Device::Edit().memoryMb = 2048;
Facts& Edit();

int SleepTimeout();  // seconds without input until the screen goes dark, kNeverSleep or kSystemSleep
void SetSleepTimeout(int seconds);

void ReturnFreeMemory();  // to the system. The allocator keeps it otherwise, and the system ends the greediest program

void OpenUrl(const std::string& address);  // in the browser; web addresses only
void Quit();                               // ends the program after this frame
bool QuitAsked();                          // for the loop: tells it once

}  // namespace Device

/// Hands a downloaded version of the program to the system's installer. Without one for this system every call throws.
struct AppInstaller {
  virtual ~AppInstaller() = default;
  virtual int InstalledCode();                         // version code of the installed program
  virtual std::string ApkPath();                       // where the download belongs
  virtual std::string BeginInstall(std::string path);  // "permission": the player has to allow it first

  static AppInstaller& Instance();
  static void Set(std::unique_ptr<AppInstaller> installer);  // none: back to the default
};

}  // namespace engine
