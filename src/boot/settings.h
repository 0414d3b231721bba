// What the player has set: plain values that everybody reads. Their names are also those of the stored preferences.
//
//   if (QelSettings::HealthBar) ...
//   QelSettings::GuiScale = 1.2f, QelSettings::Save(), QelSettings::ApplyAll();
//   QelSettings::Changed.Set(*this, &QelMobileVisuals::Apply);
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"

namespace engine {
class Node;
}

struct QelSettings {
  // ---- Display
  static inline bool ShiningEffects = true, GraphicEffects = true, HealthBar = true;
  static inline bool NotchSafe = true;  // keeps the interface off the notch
  static inline bool CrowdFit = true;   // simpler looks where many players stand
  static inline int GeneralQuality = 2, TextureQuality = 2, ShadowQuality = 2;
  static inline float TargetFps = 60;
  static inline float ResolutionBias = 0;  // -200 to 800
  static inline float GeniePanelScale = 1.2f, ZurPanelScale = 1.3f, MerchantUiScale = 1.3f, PazarSectionScale = 0.8f;

  // ---- Sound
  static inline bool Music = true, AllSounds = true;

  // ---- The world
  static inline bool LimitView = false, LimitPazarView = false, LimitPazarSections = false;
  static inline bool ShowPazarCharacters = true;  // who stands behind a stall
  static inline bool Fog = true;
  static inline float FogDistance = 140;  // metres

  // ---- Characters
  static inline bool HideMyWings = false, HideMyPathos = false, HideMyFairy = false;
  static inline bool HideOthersWings = false, HideOthersPathos = false, HideOthersFairy = false;
  static inline bool HideEnemyMark = false, HideLeaderMark = false;
  static inline bool HideMinorFX = false, HideHealFX = false, HideNovaFX = false, HideWeaponFX = false;
  static inline bool ShowOtherPlayerNames = true, ShowFriendNames = true, ShowPartyNames = true, ShowEnemyNames = true,
                     ShowNpcNames = true;

  // ---- Controls
  static inline float GuiScale = 1, ControlsScale = 1, PartyScale = 1;
  static inline float AreaSkillsSensitivity = 1, AreaSkillsCameraRotateSensitivity = 1;
  static inline bool FingerCamera = false;  // on a phone: true
  static inline bool RKeySelectPlayersFirst = false, RKeySelectMonsterFirst = false, ZKeyFix = false;
  static inline bool ComboHelper = false, ComboHelper2 = false;

  // ---- Loot
  static inline bool ShowLowClassItems = true, ShowMidClassItems = true, ShowHighClassItems = true;
  static inline int LootMinPrice = 0;

  static void Load();
  static void Save();
  static void ResetDisplay();  // those of the display

  // Everything takes its settings; values out of range come back into it. Windows have their steps in `windows`, in
  // their order.
  static void ApplyAll();
  static int FrameRate();  // TargetFps as it is applied
  static inline std::vector<void (*)()> windows;
  static inline Event<> Changed;  // at the end of ApplyAll

  // What the player wants to see and to pick up.
  static bool AllowFx(int32_t fxId);
  static bool AllowLoot(uint32_t itemId);
  static bool AllowNameplate(bool isNpc, bool isLocal, bool isEnemy, bool inParty);
  static bool HideCosmetic(bool self, std::string_view kind);  // "wing", "pathos" or "fairy"
  static void HideNamedCosmetics(Node& body, bool self);
};
