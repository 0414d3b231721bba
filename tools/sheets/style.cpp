// What windows are made of, drawn by the client's own kit.
#include "engine/gpu/texture.h"
#include "sheets.h"
#include "ui/core/kit/option_rows.h"

namespace {

// Three windows fill a page of 1280: they start at 14, 434 and 854, with 8 between them, and the
// last ends at 1266, which leaves 14 on the right as on the left. The plate is centred, as (412 -
// 220) / 2 is 96, and stands 16 above the window's upper edge.
Panel Window(const Panel& page, int column, std::string_view title) {
  Panel window = page.AddBox(title, At(14 + 420 * float(column), 30, 412, 676), look::kWindow);
  window.AddBox("Title", At(96, -16, 220, 38), look::kTitlePlate).AddLabel("Text", Stretched(), title, look::kCaption);
  return window;
}

// Shows the palette as named swatches, with the styles of text below them. Everything is placed by
// fixed numbers, so a longer palette has to be checked against the texts.
void Colours(const Panel& window) {
  using namespace look;
  constexpr std::pair<const char*, Color> kColours[] = {{"Panel", kPanelColor},
                                                        {"Inner", kInnerColor},
                                                        {"Rim", kRimColor},
                                                        {"Bright rim", kBrightRim},
                                                        {"Text", kTextColor},
                                                        {"Caption", kCaptionColor},
                                                        {"Muted", kMutedText},
                                                        {"Locked", kLocked},
                                                        {"HP", kHp},
                                                        {"MP", kMp},
                                                        {"Exp.", kExperience},
                                                        {"Good", kGood},
                                                        {"Danger", kDanger},
                                                        {"Nation 1", kNation1},
                                                        {"Nation 2", kNation2},
                                                        {"Magic", kMagic},
                                                        {"Unique", kUnique},
                                                        {"Upgraded", kUpgraded},
                                                        {"Reverse", kReverse}};
  int n = 0;
  for (const auto& [name, colour] : kColours) {
    // Four swatches in a row, so the 19 colours take five rows. The last row starts at 46 + 76 * 4
    // = 350 and ends at 420, just above the title at 440; a sixth row would run into the texts.
    const Panel cell = window.AddGroup(name, At(32 + 88 * float(n % 4), 46 + 76 * float(n / 4), 84, 70));
    cell.AddBox("Colour", At(4, 0, 76, 46), Framed(colour));
    cell.AddLabel("Name", At(0, 48, 84, 20), name, {.color = kClear});
    ++n;
  }
  window.AddLabel("Title", At(36, 440, 340, 24), "A title", kTitle);
  window.AddLabel("Label", At(36, 470, 340, 22), "A label", kLabel);
  // Label and value share one rectangle, the way a name and its number stand on one line in a
  // window.
  window.AddLabel("Value", At(36, 470, 340, 22), "1,250,000", kValue);
  window.AddParagraph("Lines", At(36, 502, 340, 72),
                      "Ships of both nations meet in the harbour. Whoever comes by sea pays no toll until dusk.");
  // The letters at the end lie outside ASCII, so a font that lacks them is noticed here.
  window.AddParagraph("Note", At(36, 580, 340, 40), "A note, and the letters Çç Ğğ İı Öö Şş Üü.", kNote);
}

// Shows each control in the states it can have. None of them does anything: the buttons share an
// empty handler, and the options read constants and drop what they are given.
void Controls(const Panel& window) {
  const auto nothing = [] {};
  float y = 50;
  // One row for each kind of button, at 50, 100 and 150, with its normal, chosen and locked state
  // side by side. The last row ends at 188, above the inputs at 208.
  for (const Look& look : {look::kButton, look::kMainButton, look::kTab}) {
    window.AddButton("Normal", At(34, y, 108, 38), "Normal", look, nothing);
    ShowChosen(window.AddButton("Chosen", At(152, y, 108, 38), "Chosen", look, nothing), true);
    window.AddButton("Locked", At(270, y, 108, 38), "Locked", look, nothing).interactable = false;
    y += 50;
  }
  // Two inputs side by side, one left empty and one with a text set, so both looks can be
  // compared.
  window.AddInput("Empty", At(34, 208, 167, 38), "Your name");
  window.AddInput("Filled", At(211, 208, 167, 38)).Set("Brann");
  // Each option asks a function for its value, so the constants decide what is seen: one box
  // checked, one not, the slider at 70 of 100 and the number at 25.
  OptionRows options;
  options.AddCheckbox(
      window, At(34, 260, 150, 34), "Music", [] { return true; }, [](bool) {});
  options.AddCheckbox(
      window, At(190, 260, 150, 34), "Shadows", [] { return false; }, [](bool) {});
  window.AddButton("Close", At(346, 261, 32, 32), "", look::kClose, nothing);
  options.AddSlider(
      window, At(34, 304, 344, 34), "Volume", {0, 100}, [] { return 70.f; }, [](float) {});
  options.AddNumber(
      window, At(34, 346, 344, 34), "Potions", [] { return 25; }, [](int) {});
  // Seven rows of 36 need 252, more than the list's height of 236, so the list is seen with more
  // rows than fit.
  constexpr const char* kPlaces[] = {"Amber Haven", "Amber Fields", "Old Ring",  "Border Pass",
                                     "Iron Court",  "Free March",   "Dusk Vault"};
  window.AddList("List", At(34, 396, 344, 236)).Fill(kPlaces, "", [&](Panel list, const char* name, int row) {
    // The row with number 1 is marked, which puts a chosen row between ordinary ones.
    ShowChosen(list.AddButton(name, Tall(36), name, look::kRow, nothing), row == 1);
  });
}

// Shows the frames, the bars and the slots for items from top to bottom. `n` is the position
// within each group and starts again at 0 for the next.
void Frames(const Panel& window) {
  int n = 0;
  for (const auto& [name, look] : {std::pair{"Plate", look::kPlate}, {"Tip", look::kTip}, {"Inset", look::kList}})
    window.AddBox(name, At(34 + 118 * float(n++), 50, 108, 84), look)
        .AddLabel("Name", Stretched(), name, look::kCaption);
  n = 0;
  // The sprite's name serves as the name of the box too. The third inset grows from 60 to 130 and
  // 200, so each bar is filled less than the one above it and the trough shows behind it.
  for (const char* bar : {"bar_hp", "bar_mp", "bar_exp"}) {
    const float place = float(n++);
    window.AddBox(bar, At(34, 150 + 30 * place, 344, 22), look::kTrough)
        .AddBox("Fill", Stretched(4, 4, 60 + 70 * place, 4), {.sprite = bar});
  }
  n = 0;
  // The icons come from the pack itself, so a pack with fewer of them gives fewer slots.
  for (const auto& icon : OpenUiPack()->All<Texture>("Assets/Resources/Icons")) {
    // 42 icons make seven rows of six. The last row starts at 248 + 56 * 6 = 584 and ends at 638,
    // within the window's height of 676.
    if (n == 42) break;
    // The first six slots have the look of worn items, the others that of the bag.
    const Panel slot = window.AddBox("Slot", At(34 + 58 * float(n % 6), 248 + 56 * float(n / 6), 54, 54),
                                     n < 6 ? look::kWornSlot : look::kSlot);
    slot.AddImage("Icon", Stretched(5, 5, 5, 5), icon);
    // The counter grows here, after its last use for this slot. Number 8, the third slot of the
    // second row, also gets the chosen frame, which reaches 4 beyond the slot on each side.
    if (n++ == 8) slot.AddBox("Chosen", Stretched(-4, -4, -4, -4), look::kChosen);
  }
}

}  // namespace

// Lays everything out for 1280 by 720. The ground stretches over the whole screen, while the page
// keeps that size in the centre, so a screen of another shape gets margins and the windows stay as
// they are. There is no FilmFromAfar here, as the sheet holds only interface.
void ShowStyle() {
  Sheet sheet;
  Node& layer = AddLayer(sheet.root, "Style", {.reference = {1280, 720}});
  const Panel screen(layer, *layer.rect);
  screen.AddBox("Ground", Stretched(), {.color = Rgb(0x2B3138)});
  const Panel page = screen.AddGroup("Page", Centred(1280, 720));
  Colours(Window(page, 0, "Colours and texts"));
  Controls(Window(page, 1, "Controls"));
  Frames(Window(page, 2, "Frames and icons"));
  sheet.Save("style");
}
