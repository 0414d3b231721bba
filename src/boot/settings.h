// What the player has set. Values are kept as chosen; whoever uses one brings it into its range.
#pragma once

struct QelSettings {
  static inline bool ShiningEffects = true;
  static inline int GeneralQuality = 2;
  static inline bool Music = true, AllSounds = true, NotchSafe = true, HealthBar = true, GraphicEffects = true, CrowdFit = true;
  static inline float TargetFps = 60, GuiScale = 1;
  static inline int TextureQuality = 2, ShadowQuality = 2;
  static inline float ResolutionBias = 0, ControlsScale = 1, AreaSkillsSensitivity = 1, PartyScale = 1, GeniePanelScale = 1.2f,
                      ZurPanelScale = 1.3f, MerchantUiScale = 1.3f, PazarSectionScale = 0.8f;
  static inline bool LimitPazarSections = false, LimitView = false, LimitPazarView = false, Fog = true;
  static inline float FogDistance = 140;
  static inline bool ShowPazarCharacters = true;
  static inline float AreaSkillsCameraRotateSensitivity = 1;
  static inline bool HideMyWings = false, HideMyPathos = false, HideMyFairy = false, HideOthersWings = false, HideOthersPathos = false,
                     HideOthersFairy = false, HideEnemyMark = false, HideLeaderMark = false, HideMinorFX = false, HideHealFX = false,
                     HideNovaFX = false, HideWeaponFX = false, RKeySelectPlayersFirst = false, RKeySelectMonsterFirst = false,
                     ZKeyFix = false, ComboHelper = false, ComboHelper2 = false, FingerCamera = false, ShowLowClassItems = true,
                     ShowMidClassItems = true, ShowHighClassItems = true;
  static inline int LootMinPrice = 0;
  static inline bool ShowOtherPlayerNames = true, ShowFriendNames = true, ShowPartyNames = true, ShowEnemyNames = true, ShowNpcNames = true;
};
