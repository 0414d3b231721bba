/*
 * Checks that device facts can be overridden, that the id lasts and that a file address isn't
 * opened. Edit gives access to shared facts, so the case keeps a copy and puts it back at the end.
 */
#include "engine/platform/device.h"

#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "engine/platform/prefs.h"
#include "support/temp_folder.h"

using namespace engine;

TEST_CASE("Device: facts can be tried out, its id stays, other programs' addresses are refused") {
  TempFolder folder;
  Files::SetFolders({folder.Path()});
  const Device::Facts before = Device::Edit();
  Device::Edit().memoryMb = 2048;
  CHECK(Device::MemoryMb() == 2048);

  const std::string id = Device::Id();
  CHECK(id.size() == 32);
  // With the preferences closed and the old facts back, the id has to come from what was stored in
  // the folder.
  Prefs::Close();
  Device::Edit() = before;  // as after a restart
  CHECK(Device::Id() == id);

  std::string heard;
  LogListener listener([&](LogLevel, std::string_view text) { heard = text; });
  Device::OpenUrl("file:///etc/passwd");
  CHECK(heard == "Address not opened: file:///etc/passwd");
  CHECK_THROWS(AppInstaller::Instance().InstalledCode());
  Device::Edit() = before;
  Prefs::Close();
}
