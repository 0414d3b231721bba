/*
 * Follows the settings through Load, Save and ResetDisplay against the stored preferences. The
 * settings are static, so the test plays a restart by closing Prefs, changing values in memory and
 * loading again.
 */
#include "boot/settings.h"

#include <doctest/doctest.h>

#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/prefs.h"
#include "support/temp_folder.h"

TEST_CASE("settings survive a restart; what older versions stored is put right once") {
  const TempFolder folder, another;
  Files::SetFolders({folder.Path()});
  Prefs::SetInt("QelSet_GraphicEffects", 0);  // as an older version left it
  Prefs::SetInt("QelSet_HideEnemyMark", 5);
  Device::Edit().mobile = true;
  QelSettings::Load();
  // The stored 0 is overruled, 5 counts as true, and FingerCamera, never stored, is on for a
  // mobile device.
  CHECK((QelSettings::GraphicEffects && QelSettings::HideEnemyMark && QelSettings::FingerCamera));

  QelSettings::GraphicEffects = QelSettings::FingerCamera = false;
  QelSettings::ControlsScale = 1.5f;
  QelSettings::LootMinPrice = 300;
  QelSettings::Save();
  CHECK(Prefs::Float("QelControlsScale") == 1.5f);
  Prefs::Close();
  // Memory now disagrees with what was saved, so a Load that did nothing would fail. The saved
  // false must also survive, as the old value is put right only the first time.
  QelSettings::GraphicEffects = true;
  QelSettings::LootMinPrice = 0;
  QelSettings::Load();
  CHECK((!QelSettings::GraphicEffects && !QelSettings::FingerCamera && QelSettings::LootMinPrice == 300));

  QelSettings::TargetFps = 30;
  QelSettings::ResetDisplay();
  // Only display settings go back; the loot price isn't one.
  CHECK((QelSettings::GraphicEffects && QelSettings::TargetFps == 60 && QelSettings::LootMinPrice == 300));

  Device::Edit().mobile = false;
  // Closed before the folder changes, so the next access opens the new folder's store.
  Prefs::Close();
  Files::SetFolders({another.Path()});  // nothing is stored there: every setting has its default again
  QelSettings::Load();
  CHECK((QelSettings::LootMinPrice == 0 && QelSettings::ControlsScale == 1));
  Prefs::Close();
}
