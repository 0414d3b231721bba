/*
 * Loads, stores and resets the settings through one table that ties each preference name to its
 * static variable. Load first lets RepairStored correct what is stored, then has every row read
 * itself; Save writes every row and flushes. The rows also carry the defaults, copied from the
 * variables when the table is built, so nothing may change a setting before that. FingerCamera is
 * handled apart from the table.
 */
#include "boot/settings.h"

#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/prefs.h"

namespace {

using S = QelSettings;

// "Music" is stored as "QelSet_Music". A change to the prefix would cut players off from their
// stored choices.
std::string Key(std::string_view name) { return fmt::format("QelSet_{}", name); }

// A setting with its name. The value it has when the program starts is the default.
struct Setting {
  std::string_view name;
  std::variant<bool*, int*, float*> value;
  // Copies the variable through its pointer while the row is being built. The settings are
  // initialised with constants, so they already hold their header values by then, whatever the
  // order of the other static objects.
  std::variant<bool, int, float> standard =
      std::visit([](auto* v) { return std::variant<bool, int, float>(*v); }, value);

  void Reset() const {
    // The pointer's type selects the alternative: an int* fetches the int. It always fits, as
    // `standard` was made from the same pointer.
    std::visit([this](auto* v) { *v = std::get<std::remove_pointer_t<decltype(v)>>(standard); }, value);
  }
  void Read() const {
    const std::string key = Key(name);
    // A preference that was never stored thus falls back to the default and not to the variable's
    // present value. GuiScale set to 1.2 without a Save returns to 1 on the next Load.
    Reset();
    // Flags are stored as whole numbers; anything but 0 reads as true.
    if (auto* flag = std::get_if<bool*>(&value)) **flag = Prefs::Int(key, **flag) != 0;
    if (auto* number = std::get_if<int*>(&value)) **number = Prefs::Int(key, **number);
    if (auto* amount = std::get_if<float*>(&value)) **amount = Prefs::Float(key, **amount);
  }
  void Write() const {
    const std::string key = Key(name);
    if (auto* flag = std::get_if<bool*>(&value)) Prefs::SetInt(key, **flag);
    if (auto* number = std::get_if<int*>(&value)) Prefs::SetInt(key, **number);
    if (auto* amount = std::get_if<float*>(&value)) Prefs::SetFloat(key, **amount);
  }
};

// ROW(Music) becomes { "Music", &S::Music }. The field's name is therefore also its storage name,
// and renaming a field loses what players have stored for it.
#define ROW(name) \
  { #name, &S::name }
// A setting without a row here is not reached by the loops that load, save and reset.
const Setting kSettings[] = {ROW(ShiningEffects),
                             ROW(GeneralQuality),
                             ROW(Music),
                             ROW(AllSounds),
                             ROW(NotchSafe),
                             ROW(HealthBar),
                             ROW(GraphicEffects),
                             ROW(CrowdFit),
                             ROW(TargetFps),
                             ROW(GuiScale),
                             ROW(TextureQuality),
                             ROW(ShadowQuality),
                             ROW(ResolutionBias),
                             ROW(ControlsScale),
                             ROW(AreaSkillsSensitivity),
                             ROW(PartyScale),
                             ROW(GeniePanelScale),
                             ROW(ZurPanelScale),
                             ROW(MerchantUiScale),
                             ROW(PazarSectionScale),
                             ROW(LimitPazarSections),
                             ROW(LimitView),
                             ROW(LimitPazarView),
                             ROW(Fog),
                             ROW(FogDistance),
                             ROW(ShowPazarCharacters),
                             ROW(AreaSkillsCameraRotateSensitivity),
                             ROW(HideMyWings),
                             ROW(HideMyPathos),
                             ROW(HideMyFairy),
                             ROW(HideOthersWings),
                             ROW(HideOthersPathos),
                             ROW(HideOthersFairy),
                             ROW(HideEnemyMark),
                             ROW(HideLeaderMark),
                             ROW(HideMinorFX),
                             ROW(HideHealFX),
                             ROW(HideNovaFX),
                             ROW(HideWeaponFX),
                             ROW(RKeySelectPlayersFirst),
                             ROW(RKeySelectMonsterFirst),
                             ROW(ZKeyFix),
                             ROW(ComboHelper),
                             ROW(ComboHelper2),
                             ROW(ShowLowClassItems),
                             ROW(ShowMidClassItems),
                             ROW(ShowHighClassItems),
                             ROW(LootMinPrice),
                             ROW(ShowOtherPlayerNames),
                             ROW(ShowFriendNames),
                             ROW(ShowPartyNames),
                             ROW(ShowEnemyNames),
                             ROW(ShowNpcNames)};
#undef ROW

// Older versions stored choices that nobody had made. Each of these is put right once.
struct Repair {
  // The full key of the mark that this repair has run. The names in `on` and `off` still get their
  // prefix from Key.
  const char* done;
  std::initializer_list<const char*> on, off;
  bool logged = false;
};
const Repair kRepairs[] = {
    {"QelSet_RepairHideFx_1", {"GraphicEffects"}, {"HideWeaponFX"}},
    {"QelSet_RepairHideCosmetic_1",
     {},
     {"HideMyWings", "HideMyPathos", "HideMyFairy", "HideOthersWings", "HideOthersPathos", "HideOthersFairy"}},
    {"QelSet_RepairAudio_1", {"Music", "AllSounds", "GraphicEffects"}, {}, true},
};

void RepairStored() {
  for (const Repair& repair : kRepairs) {
    if (Prefs::Int(repair.done)) continue;
    for (auto name : repair.on) Prefs::SetInt(Key(name), 1);
    for (auto name : repair.off) Prefs::SetInt(Key(name), 0);
    // The mark is set after the values and saved with them. From then on the player's own choice
    // stands, as the repair is skipped at the next start.
    Prefs::SetInt(repair.done, 1);
    Prefs::Save();
    if (repair.logged) LogInfo("[Settings] {} forced on", fmt::join(repair.on, ", "));
  }
}

}  // namespace

void QelSettings::Load() {
  RepairStored();
  for (const Setting& setting : kSettings) setting.Read();
  // Without a stored value the device decides. That is why it has no row, whose default would be
  // fixed before Load runs.
  FingerCamera = Prefs::Int(Key("FingerCamera"), Device::Mobile()) != 0;
}

void QelSettings::Save() {
  for (const Setting& setting : kSettings) setting.Write();
  Prefs::SetInt(Key("FingerCamera"), FingerCamera);
  // A second copy under a key of its own; Load reads only the prefixed one.
  Prefs::SetFloat("QelControlsScale", ControlsScale);  // the hotkey bar's own
  Prefs::Save();
}

void QelSettings::ResetDisplay() {
  // Addresses as plain pointers let one list hold flags, whole numbers and floats. A row is reset
  // when its variable's address is in the list. Nothing is stored or applied here; that takes Save
  // and ApplyAll.
  const void* display[] = {&ShiningEffects,  &NotchSafe,      &HealthBar,       &GraphicEffects,   &CrowdFit,
                           &TargetFps,       &GeneralQuality, &TextureQuality,  &ShadowQuality,    &ResolutionBias,
                           &GeniePanelScale, &ZurPanelScale,  &MerchantUiScale, &PazarSectionScale};
  for (const Setting& setting : kSettings)
    if (std::ranges::count(display, std::visit([](auto* v) -> const void* { return v; }, setting.value)))
      setting.Reset();
}
