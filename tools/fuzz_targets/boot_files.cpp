// sources: src/boot/*.cpp src/net/wire/*.cpp src/data/**/*.cpp src/kit/*.cpp src/engine/**/*.cpp
// Any text as what the start reads: the preferences, the patch server's list of packs and its version file.
#include <SDL_log.h>

#include "boot/android_update.h"
#include "boot/pack.h"
#include "boot/patcher_overlay.h"
#include "engine/base/json.h"
#include "engine/platform/files.h"
#include "engine/platform/prefs.h"
#include "kit/engine.h"
#include "support/temp_folder.h"

namespace {

void ReadPreferences(std::string_view text) {
  Files::Write(Files::Join(Files::DataFolder(), "preferences.txt"), text);
  Prefs::Int("whole");
  Prefs::Float("number");
  const std::string words = Prefs::Text("words");
  Prefs::SetText("words", words + "\t\n\\");
  Prefs::Close();
  if (Prefs::Text("words") != words + "\t\n\\") __builtin_trap();
  Prefs::Close();
}

void ReadManifest(std::string_view text) {
  QelPack::SaveManifest(text);
  const auto manifest = QelPack::LoadLocalManifest();
  if (!manifest) return;
  const std::vector<std::string> names = PackNames(*manifest);
  for (const std::string& name : names)
    if (name.find('/') != name.npos) __builtin_trap();
  QelPack::LocalPackMatches(names.front());
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  setenv("TMPDIR", "/dev/shm", 1);  // a disk would make each run wait
  static const TempFolder folder;
  Files::SetFolders({folder.Path(), ".", ""});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  const std::string_view text(bytes, size);
  ReadPreferences(text);
  ReadManifest(text);
  try {
    Json::Read<QelAndroidUpdate::Release>(text);
  } catch (const JsonError&) {
  }
  return 0;
}
