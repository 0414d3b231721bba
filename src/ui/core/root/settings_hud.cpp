/*
 * Builds the settings window from constant tables that tie each title to the address of a
 * QelSettings field. A tap or a slide writes straight through that address, and Commit then saves,
 * applies and refreshes. The rows keep no value of their own, so RefreshAll is what brings
 * captions, sliders and readouts in line with the fields, after a change and on opening. Build
 * makes the tabs first, and pages are then reached by their index among them. The layout page
 * holds no settings but hands over to the chat and hotkey HUDs.
 */
#include "ui/core/root/settings_hud.h"

#include "boot/settings.h"
#include "engine/assets/assets.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/text_look.h"
#include "ui/mobile/hud_place.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "world/world_bootstrap.h"

// The value points to the live setting and is no copy. Rows and their callbacks keep hold of the
// table entry itself, so an entry must outlive the window, as the constant tables below do.
struct SettingsSwitch {
  enum Change : uint8_t { Plain, Looks };  // after a change of looks the own character is dressed again

  std::string_view title = "";
  bool* value = nullptr;  // none: a gap
  Change change = Plain;
};

// The bounds limit both the slider and the number shown. Whole steps are asked for on their own
// and do not follow from the field being an int.
struct SettingsSlider {
  enum Steps : uint8_t { Free, Whole };

  std::string_view title;
  std::variant<float*, int*> value;
  float min, max;
  Steps steps = Free;

  float Get() const {
    return std::visit([](auto* field) { return float(*field); }, value);
  }
  void Set(float chosen) const {
    // A slider hands over a float, so an int field gets a rounded number: 59.7 is stored as 60,
    // where a plain cast would give 59.
    if (auto* whole = std::get_if<int*>(&value))
      **whole = int(RoundEven(chosen));
    else
      *std::get<float*>(value) = chosen;
  }
};

// Its switches stand two to a row, and its sliders below them.
struct SettingsPage {
  std::string_view title;
  std::span<const SettingsSwitch> switches = {};
  std::span<const SettingsSlider> sliders = {};
};

namespace {

using S = QelSettings;
constexpr auto kLooks = SettingsSwitch::Looks;
constexpr auto kWhole = SettingsSlider::Whole;

constexpr SettingsSwitch kSound[] = {{"Müzik", &S::Music}, {"Sesler", &S::AllSounds}};
// The empty entry holds its place in the grid. At index 3 it is the right half of the second row,
// so "Can barı" starts the third row instead of standing beside "Kalabalık".
constexpr SettingsSwitch kDisplay[] = {
    {"Efektler", &S::GraphicEffects, kLooks},
    {"Parlama", &S::ShiningEffects},
    {"Kalabalık", &S::CrowdFit},
    {},
    {"Can barı", &S::HealthBar},
    {"Çentik payı", &S::NotchSafe},
};
constexpr SettingsSlider kDisplaySliders[] = {
    {"FPS", &S::TargetFps, 30, 120, kWhole},
    {"Kalite", &S::GeneralQuality, 0, 5, kWhole},
    {"Doku", &S::TextureQuality, 0, 3, kWhole},
    {"Gölge", &S::ShadowQuality, 0, 3, kWhole},
    {"Çözünürlük", &S::ResolutionBias, -200, 800, kWhole},
    {"Zever", &S::GeniePanelScale, 0.6f, 2},
    {"ZUR", &S::ZurPanelScale, 0.6f, 2},
    {"Pazar penceresi", &S::MerchantUiScale, 0.6f, 2},
    {"Pazar bölümü", &S::PazarSectionScale, 0.4f, 2},
};
// Only the entries marked kLooks make Commit refresh the player's equipment. The others are just
// saved and applied.
constexpr SettingsSwitch kCharacter[] = {
    {"Kanadım gizli", &S::HideMyWings, kLooks},
    {"Pathos'um gizli", &S::HideMyPathos, kLooks},
    {"Perim gizli", &S::HideMyFairy, kLooks},
    {"Başka kanat gizli", &S::HideOthersWings, kLooks},
    {"Başka pathos gizli", &S::HideOthersPathos, kLooks},
    {"Başka peri gizli", &S::HideOthersFairy, kLooks},
    {"Silah FX gizli", &S::HideWeaponFX, kLooks},
    {"Minor FX gizli", &S::HideMinorFX},
    {"Heal FX gizli", &S::HideHealFX},
    {"Nova FX gizli", &S::HideNovaFX},
    {"Düşman işareti gizli", &S::HideEnemyMark},
    {"Lider işareti gizli", &S::HideLeaderMark},
};
constexpr SettingsSwitch kNames[] = {
    {"Diğer oyuncu", &S::ShowOtherPlayerNames},
    {"Arkadaş", &S::ShowFriendNames},
    {"Parti", &S::ShowPartyNames},
    {"Düşman", &S::ShowEnemyNames},
    {"NPC", &S::ShowNpcNames},
};
constexpr SettingsSwitch kLoot[] = {
    {"Düşük item", &S::ShowLowClassItems},
    {"Orta item", &S::ShowMidClassItems},
    {"Yüksek item", &S::ShowHighClassItems},
};
constexpr SettingsSlider kLootSliders[] = {{"Alt sınır", &S::LootMinPrice, 0, 100000, kWhole}};
constexpr SettingsSwitch kControls[] = {
    {"R önce oyuncu", &S::RKeySelectPlayersFirst},
    {"R önce canavar", &S::RKeySelectMonsterFirst},
    {"Z sabitle", &S::ZKeyFix},
    {"Combo yardım", &S::ComboHelper},
    {"Combo 2", &S::ComboHelper2},
    {"Parmakla kamera", &S::FingerCamera},
};
constexpr SettingsSlider kControlSliders[] = {
    {"Arayüz", &S::GuiScale, 0.6f, 1.4f},
    {"Kontroller", &S::ControlsScale, 0.5f, 2},
    {"Parti ölçeği", &S::PartyScale, 0.5f, 2},
    {"Alan skill", &S::AreaSkillsSensitivity, 0.5f, 2},
    {"Kamera", &S::AreaSkillsCameraRotateSensitivity, 0.5f, 2},
};
constexpr SettingsSwitch kWorld[] = {
    {"Pazar bölümü kısıt", &S::LimitPazarSections},
    {"Pazar görüşü kısıt", &S::LimitPazarView},
    {"Görüş kısıt", &S::LimitView},
    {"Fog", &S::Fog},
    {"Pazar karakteri", &S::ShowPazarCharacters},
};
constexpr SettingsSlider kWorldSliders[] = {
    {"Pazar bölümü", &S::PazarSectionScale, 0.4f, 2},
    {"Fog mesafe", &S::FogDistance, 30, 140, kWhole},
};
// The order here is the order of the tabs from top to bottom, and a page's place in the list is
// its index. "Düzen" has no rows, as Build fills it by hand.
constexpr SettingsPage kPages[] = {
    {"Ses", kSound},     {"Görüntü", kDisplay, kDisplaySliders}, {"Karakter", kCharacter},
    {"İsimler", kNames}, {"Yağma", kLoot, kLootSliders},         {"Kontrol", kControls, kControlSliders},
    {"Düzen"},           {"Dünya", kWorld, kWorldSliders},
};
// These must follow the list above, where "Görüntü" is entry 1 and "Düzen" entry 6. If a page
// moved without them, the reset button or the layout help would land on another page.
constexpr size_t kDisplayPage = 1, kLayoutPage = 6;

constexpr float kPageHeight = 558;  // the display page's last slider ends at 550
constexpr float kWindowScale = 1.3f;
// The right edge lies at 230 + 712 = 942, which leaves 18 of the window's 960, the same margin as
// on the left of the rail.
constexpr Place kPagePlace = At(230, 48, 712, kPageHeight);

constexpr Color kGoldDim{0.62f, 0.5f, 0.28f}, kRowText{0.93f, 0.9f, 0.82f};
constexpr Color kInk{0.12f, 0.09f, 0.07f}, kInkOn{0.24f, 0.17f, 0.1f};
constexpr Color kOnGreen{0.55f, 0.9f, 0.55f}, kOffRed{0.9f, 0.45f, 0.4f};
constexpr Look kWell{.color = {0.04f, 0.03f, 0.025f, 0.72f}};
constexpr Look kTextButton =
    look::Framed({0.16f, 0.12f, 0.08f}, {.text = kOnGreen, .size = 15, .style = FontStyle::Bold});

constexpr Look RowText(float size, Align align = Align::Left) {
  return {.text = kRowText, .size = size, .align = align};
}

std::string RowName(std::string_view title) { return Replace(title, " ", "_"); }

// For decoration only: with hit off, a shape does not take the taps meant for what lies under it,
// such as the tab button beneath its mark.
Node& AddShape(const Panel& parent, std::string_view name, const Place& place, const Look& look) {
  Node& shape = parent.AddBox(name, place, look).node();
  shape.Get<Image>()->hit = false;
  return shape;
}

}  // namespace

// The height adds 66 to that of a page: 48 above it for the title and the close button, and 18
// below.
QelSettingsHud::QelSettingsHud()
    : CodeWindow({.name = "Settings",
                  .place = Centred(960, kPageHeight + 66),
                  .layer = {8400},
                  .frame = look::Framed(look::kDarkGround)}) {}

// The stored settings take effect here already, without waiting for the window to be opened.
void QelSettingsHud::Created() {
  S::Load();
  S::ApplyAll();
}

void QelSettingsHud::Hide() {
  if (auto* window = Instance()) window->Close();
}

// The rows do not watch their fields, so a value changed elsewhere would look stale without this
// refresh.
void QelSettingsHud::Opened() {
  S::Load();
  RefreshAll();
}

void QelSettingsHud::Build(Panel window) {
  SetScale(kWindowScale);
  window.AddLabel("Title", At(48, 8, 864, 28), "AYARLAR", look::Bold(18, look::kGold));
  AddCloseButton(window);
  AddShape(window, "Rail", At(18, 48, 196, kPageHeight), kWell);
  AddShape(window, "PageWell", kPagePlace, kWell);
  AddShape(window, "Rule", At(222, 56, 1, kPageHeight - 16), {.color = look::kGold});
  // Has to come before the steps below, which look up two of the pages in _tabs.
  for (const SettingsPage& page : kPages) FillPage(AddPage(window, page.title), page);

  // The page holds a kLooks switch, so the reset commits with true and the character is dressed
  // again.
  Panel(*_tabs[kDisplayPage].page, *this).AddButton("Sıfırla", At(580, 8, 112, 28), "Sıfırla", kTextButton, [this] {
    S::ResetDisplay();
    Commit(true);
  });
  const Panel layout(*_tabs[kLayoutPage].page, *this);
  constexpr std::string_view kHelp =
      "Sohbet, alt çubuk ve can barını tutup istediğin yere taşı. Bitti deyince yerin kaydolur.";
  layout.AddParagraph("Help", At(16, 56, 664, 72), kHelp, RowText(15, Align::UpperLeft)).cut = false;
  layout.AddButton("Ekranı yerleştir", At(16, 140, 240, 40), "Ekranı yerleştir", kTextButton,
                   [this] { BeginScreenLayout(); });
  // The pages were all built in the same place, so this call is needed to leave just the first one
  // showing.
  ShowPage(0);
  LogInfo("[Settings] Panel ready");
}

void QelSettingsHud::AddCloseButton(const Panel& window) {
  const auto close = [this] { Close(); };
  // Without the skin texture a text button does the same, so the window can be closed either way.
  if (auto skin = BuiltIn().Find<Texture>("UI/InventorySkin/btn_close"))
    OnClick(window.AddImage("Close", At(920, 8, 28, 28), std::move(skin)).node(), *this, close, Tap::Make);
  else
    window.AddButton("Close", At(920, 8, 28, 26), "X", kTextButton, close);
}

Panel QelSettingsHud::AddPage(const Panel& window, std::string_view title) {
  // Read before the new tab is stored, so it equals the index the tab is about to get. The
  // callback keeps this number, so tabs may only be appended, not removed or reordered.
  const size_t index = _tabs.size();
  // The tabs stand 46 apart. The eighth, with index 7, starts at 56 + 322 = 378 and ends at 418,
  // inside the rail.
  const Place place = At(26, 56 + 46 * float(index), 180, 40);
  const auto choose = [this, index] { ShowPage(index); };
  const Panel tab(window.AddButton(fmt::format("Tab_{}", title), place, "", look::Framed(kInk), choose).node(), *this);
  const Panel page = window.AddGroup(fmt::format("Page_{}", title), kPagePlace);
  page.AddLabel("Title", At(16, 8, 680, 28), title, look::Bold(20, look::kGold, Align::Left));
  AddShape(page, "TitleLine", At(16, 38, 680, 1), {.color = look::kGold.WithAlpha(0.45f)});
  _tabs.push_back(
      {.face = tab.node().Get<Image>(),
       .mark = AddShape(tab, "Mark", At(0, 4, 3, 32), {.color = look::kGold}),
       .page = page.node(),
       .label = tab.AddLabel("Label", At(14, 0, 160, 40), title, look::Bold(16, look::kGold, Align::Left))});
  return page;
}

void QelSettingsHud::FillPage(const Panel& page, const SettingsPage& content) {
  constexpr float kTop = 48, kSwitchPitch = 44, kSliderPitch = 42;
  for (size_t index = 0; index < content.switches.size(); ++index) {
    // Even indexes go to the left and odd ones to the right. Index 5 gives x = 360 and y = 48 + 2
    // * 44 = 136.
    const Vec2 at{index % 2 ? 360 : 16, kTop + kSwitchPitch * float(index / 2)};
    // A gap makes no row, yet its index still counts, so the switches after it keep their places.
    if (content.switches[index].value) AddSwitch(page, at, content.switches[index]);
  }
  // The number of rows is rounded up, so a half-filled row still pushes the sliders down. The loot
  // page has three switches, hence two rows, and its slider starts at 48 + 88 = 136.
  float y = kTop + kSwitchPitch * float((content.switches.size() + 1) / 2);
  for (const SettingsSlider& slider : content.sliders) {
    AddSliderRow(page, y, slider);
    y += kSliderPitch;
  }
}

void QelSettingsHud::AddSwitch(const Panel& page, Vec2 at, const SettingsSwitch& setting) {
  const Panel row = page.AddGroup(RowName(setting.title), At(at.x, at.y, 314, 34));
  row.AddLabel("Label", At(0, 0, 198, 34), setting.title, RowText(15));
  // The callback refers to the table entry and not to a copy. The caption given here stands in
  // until RefreshAll writes the real state.
  Button& button = row.AddButton("Switch", At(206, 1, 108, 32), "Açık", kTextButton, [this, &setting] {
    *setting.value = !*setting.value;
    Commit(setting.change == kLooks);
  });
  _switches.push_back({.setting = &setting, .caption = button.node().Below<Text>()});
}

void QelSettingsHud::AddSliderRow(const Panel& page, float y, const SettingsSlider& setting) {
  const Panel row = page.AddGroup(RowName(setting.title), At(0, y, 712, 34));
  row.AddLabel("Label", At(16, 0, 180, 34), setting.title, RowText(16));
  // Commit runs for each value the slider reports, and with false, as no slider is tied to the
  // character's looks.
  Slider& slider =
      row.AddSlider("Slider", At(210, 6, 390, 22), setting.min, setting.max, [this, &setting](float value) {
        setting.Set(value);
        Commit(false);
      });
  slider.whole = setting.steps == kWhole;
  Text& readout = row.AddLabel("Value", At(604, 0, 88, 34), "0", look::Bold(16, look::kGold, Align::Right));
  _sliders.push_back({.setting = &setting, .slider = slider, .readout = readout});
}

void QelSettingsHud::ShowPage(size_t index) {
  // An index past the last tab would leave every page hidden.
  for (size_t each = 0; each < _tabs.size(); ++each) {
    const Tab& tab = _tabs[each];
    const bool chosen = each == index;
    tab.page->SetActive(chosen);
    tab.mark->SetActive(chosen);
    tab.face->color = chosen ? kInkOn : kInk;
    tab.label->color = chosen ? look::kGold : kGoldDim;
  }
}

// The new values are applied before the equipment is refreshed, so that the refresh works with
// them. Without a world that step is skipped and the others still run.
void QelSettingsHud::Commit(bool reequip) {
  S::Save();
  S::ApplyAll();
  if (auto* world = QelWorldBootstrap::Instance(); world && reequip) world->RefreshPlayerEquipment();
  RefreshAll();
}

// Goes through all rows and not just the changed one, as a field can have two: PazarSectionScale
// has a slider on both the display page and the world page.
void QelSettingsHud::RefreshAll() {
  for (const SwitchRow& row : _switches) {
    const bool on = *row.setting->value;
    row.caption->Set(on ? "Açık" : "Kapalı");
    row.caption->color = on ? kOnGreen : kOffRed;
  }
  for (const SliderRow& row : _sliders) {
    // Only what is shown gets clamped. A stored LootMinPrice of 250000 shows as 100000, while the
    // field keeps its value until the slider is moved.
    const float value = std::clamp(row.setting->Get(), row.setting->min, row.setting->max);
    // The silent form matters: a slider that reported this change would call Commit, which comes
    // back here.
    row.slider->SetSilently(value);
    row.readout->Set(row.setting->steps == kWhole ? ToText(ToInt(RoundEven(value))) : ToText(value, "0.00"));
  }
}

// The window closes first, as it would cover the parts of the HUD that are to be dragged.
void QelSettingsHud::BeginScreenLayout() {
  Close();
  if (auto* chat = QelChatHud::Instance()) chat->PrepareForLayoutEdit();
  auto* bar = QelHotkeyHud::Instance();
  if (!bar) return;
  // The toggle would end an edit that is already under way, so in that case only the raycasts are
  // refreshed.
  if (QelHudLayout::Editing)
    QelHudWidgetDrag::RefreshRaycasts();
  else
    bar->ToggleLayoutEdit();
}
