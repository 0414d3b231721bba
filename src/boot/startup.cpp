/*
 * Gets settings and fonts ready before the first scene, and leaves the intro and the game database
 * until after it.
 */
#include "boot/startup.h"

#include "boot/boot_view.h"
#include "boot/keep_awake.h"
#include "boot/patcher_overlay.h"
#include "boot/settings.h"
#include "boot/splash_intro.h"
#include "boot/ui_fonts.h"
#include "data/game_database_loader.h"
#include "engine/loop.h"
#include "kit/engine.h"

void RegisterBoot() {
  Register<QelBootView, QelPatcherOverlay, QelSplashIntro, QelUiFontScope>();
  OnStartUp(Phase::BeforeFirstScene, QelSettings::Load);
  OnStartUp(Phase::BeforeFirstScene, QelKeepAwake::Install);
  OnStartUp(Phase::BeforeFirstScene, QelUiFonts::Boot);  // before anything is written
  // AutoStart asks for the active scene's name, so a scene has to be there first.
  OnStartUp(Phase::AfterFirstScene, QelSplashIntro::AutoStart);
  OnStartUp(Phase::AfterFirstScene, QelGameDatabaseLoader::AutoBegin);
}
