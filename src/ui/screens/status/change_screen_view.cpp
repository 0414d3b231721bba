// The window of the change screen, and the choices that are made in it.
#include "boot/ui_fonts.h"
#include "model/units/change_rules.h"
#include "ui/core/kit/text_look.h"
#include "ui/screens/status/change_screen.h"

namespace {

struct HairColor {
  uint8_t r, g, b;
};
// A colour's index here is also that of its button and of its mark in _swatchMarks: BuildStyle,
// Paint and PickColor all go by this order.
constexpr HairColor kHairColors[] = {{20, 20, 20},  {96, 54, 24},    {186, 150, 64},
                                     {168, 36, 36}, {220, 220, 220}, {48, 72, 148}};

constexpr Color kTitleColor{1, 0.92f, 0.65f, 1}, kBodyColor{0.93f, 0.88f, 0.72f, 1};
constexpr Color kButtonColor{0.15f, 0.14f, 0.12f, 0.98f}, kChosenColor{0.28f, 0.22f, 0.1f, 0.98f};
constexpr Look kLeftArrow{.sprite = "left36_normal", .pressed = "left36_down"};
constexpr Look kRightArrow{.sprite = "right36_normal", .pressed = "right36_down"};

// These two are in shares of the window, from its lower left.
constexpr Place Between(Vec2 min, Vec2 max) { return {.min = min, .max = max, .pivot = Vec2(0.5f)}; }
// Both anchors are the same point, so only the position follows the window's size; width and
// height stay fixed.
constexpr Place Around(Vec2 point, float width, float height) {
  return {.min = point, .max = point, .pivot = Vec2(0.5f), .size = {width, height}};
}

// One of `count` buttons in a row. A long caption is made smaller until it fits.
void AddChoice(const Panel& row, size_t index, size_t count, std::string_view caption, bool chosen,
               std::function<void()> action) {
  constexpr float kGap = 8, kSmallest = 11;
  // A lone button gets double width. In a longer row each takes 100 and a gap of 8, so index 2
  // begins at 216.
  const float width = count < 2 ? 200 : 100;
  const Place place = Pinned({0, 0.5f}, {(width + kGap) * float(index), 0}, width, 34);
  const Look look =
      look::Framed(chosen ? kChosenColor : kButtonColor, look::Bold(16, chosen ? kTitleColor : kBodyColor));
  Button& button = row.AddButton(fmt::format("Btn_{}", index), place, caption, look, std::move(action));
  if (chosen) Panel(button.node(), button).AddBox("Chosen", Stretched(-4, -4, -4, -4), look::kChosen);
  // The caption is inset by half a gap on each side, may wrap, and shrinks no further than
  // kSmallest.
  Text& text = *button.node().Below<Text>();
  text.node().rect->Stretch(kGap / 2, 0, kGap / 2);
  text.smallest = kSmallest;
  text.wrap = true;
}

// The remainder of a negative number is negative in C++, so count is added before the second
// remainder: -1 of 4 gives -1, then 3. The count must not be zero.
uint8_t Wrapped(int index, int count) { return uint8_t((index % count + count) % count); }

}  // namespace

QelChangeScreen::QelChangeScreen()
    : CodeWindow({.name = "ChangeScreen",
                  .place = Centred(460, 520),
                  .layer = {.order = 390},
                  .frame = look::kWindow,
                  .inHud = true}) {}

// Texts and rows are only laid out here, still empty; Paint fills the rows and the style line from
// the state. Closing by the cross is the same as Cancel.
void QelChangeScreen::Build(Panel window) {
  QelUiFonts::EnsureScope(&window.node(), 11, 22);  // its captions are fitted to their buttons
  _title = window.AddLabel("Title", Between({0.14f, 0.9f}, {0.86f, 0.98f}), "", look::Bold(22, kTitleColor));
  _info = window.AddParagraph("Info", Between({0.06f, 0.74f}, {0.94f, 0.88f}), "",
                              look::Bold(15, kBodyColor, Align::UpperLeft));
  _info->cut = false;
  _charRow = window.AddGroup("Chars", Between({0.04f, 0.68f}, {0.96f, 0.76f}));
  _raceRow = window.AddGroup("Races", Between({0.04f, 0.58f}, {0.96f, 0.66f}));
  BuildStyle(window);
  window.AddButton("Btn_Confirm", Around({0.32f, 0.1f}, 140, 40), "Confirm", look::kMainButton, [this] { Confirm(); });
  window.AddButton("Btn_Cancel", Around({0.68f, 0.1f}, 140, 40), "Cancel", [this] { Cancel(); });
  window.AddButton("Btn_X", Around({0.93f, 0.94f}, 36, 36), "", look::kClose, [this] { Cancel(); });
}

void QelChangeScreen::BuildStyle(const Panel& window) {
  constexpr float kArrow = 40, kSwatch = 36;
  // The backdrop takes no hits; it is there only to be seen behind the controls.
  window.AddBox("Looks", Between({0.04f, 0.22f}, {0.96f, 0.56f}), look::kList).node().Get<Image>()->hit = false;
  _style = window.AddLabel("Style", Between({0.22f, 0.46f}, {0.78f, 0.54f}), "", look::Bold(16, kTitleColor));
  window.AddButton("Face-", Around({0.16f, 0.5f}, kArrow, kArrow), "", kLeftArrow, [this] { StepFace(-1); });
  window.AddButton("Face+", Around({0.84f, 0.5f}, kArrow, kArrow), "", kRightArrow, [this] { StepFace(1); });
  window.AddButton("Hair-", Around({0.16f, 0.4f}, kArrow, kArrow), "", kLeftArrow, [this] { StepHair(-1); });
  window.AddButton("Hair+", Around({0.84f, 0.4f}, kArrow, kArrow), "", kRightArrow, [this] { StepHair(1); });
  window.AddLabel("HairLabel", Between({0.22f, 0.36f}, {0.78f, 0.44f}), "Hair", look::Bold(14, kBodyColor));
  // Paint uses an index into this list for kHairColors as well, so marks left from an earlier
  // build would lead it past the end of the table.
  _swatchMarks.clear();
  for (size_t index = 0; index < std::size(kHairColors); ++index) {
    const auto [r, g, b] = kHairColors[index];
    // Six swatches in steps of 0.1 run from 0.25 to 0.75, which centres the row in the window.
    const Place place = Around({0.25f + 0.1f * float(index), 0.3f}, kSwatch, kSwatch);
    const Look look = look::Framed({r / 255.f, g / 255.f, b / 255.f, 1});
    Button& swatch = window.AddButton(fmt::format("Color{}", index), place, "", look, [=, this] { PickColor(index); });
    _swatchMarks.push_back(
        Panel(swatch.node(), *this).AddBox("Chosen", Stretched(-4, -4, -4, -4), look::kChosen).node());
  }
}

// Draws everything anew from _chars, _races and the edited character, so each method that changes
// one of these ends by calling it. Without a window it does nothing, and the state is kept for a
// later call.
void QelChangeScreen::Paint() {
  if (!Window()) return;
  const QelNationCharInfo& edited = Edited();
  _charRow.Fill(_chars, "", [&](const Panel& row, const QelNationCharInfo& character, size_t index) {
    // Slots count from zero, so a nameless character in slot 0 is shown as "Slot 1".
    const std::string name = character.Name.empty() ? fmt::format("Slot {}", character.Slot + 1) : character.Name;
    AddChoice(row, index, _chars.size(), name, index == _charIndex, [=, this] { SelectChar(index); });
  });
  _raceRow.Fill(_races, "", [&](const Panel& row, uint8_t race, size_t index) {
    AddChoice(row, index, _races.size(), ChangeRules::RaceName(race), race == edited.Race,
              [=, this] { SelectRace(race); });
  });
  // The match is exact in all three parts. A character whose colour is not in the table has no
  // swatch marked until one is picked.
  for (size_t index = 0; index < _swatchMarks.size(); ++index) {
    const auto [r, g, b] = kHairColors[index];
    _swatchMarks[index]->SetActive(r == edited.HairR && g == edited.HairG && b == edited.HairB);
  }
  // Face and Hair are stored from zero but shown from one: face 0 of 4 reads "Face 1/4".
  _style->Set(fmt::format("Face {}/{}    Hair {}/{}", edited.Face + 1, ChangeRules::FaceCount(edited.Race),
                          edited.Hair + 1, ChangeRules::HairCount(edited.Race)));
}

// Returns a reference, so the choices are written straight into the roster entry or _own. An empty
// roster always leads to _own.
QelNationCharInfo& QelChangeScreen::Edited() { return _charIndex < _chars.size() ? _chars[_charIndex] : _own; }

// The race list belongs to the chosen character and must be rebuilt before painting. With an index
// outside the roster it stays empty, and no race buttons are shown.
void QelChangeScreen::SelectChar(size_t index) {
  _charIndex = index;
  const QelNationCharInfo& edited = Edited();
  _races.clear();
  if (index < _chars.size()) _races = ChangeRules::RacesFor(edited.Nation, edited.ClassId, edited.Race);
  Paint();
}

// The new race may have fewer faces or hairs than the old one, so both are brought into its range:
// face 5 with a count of 4 becomes 1.
void QelChangeScreen::SelectRace(uint8_t race) {
  QelNationCharInfo& edited = Edited();
  edited.Race = race;
  edited.Face = Wrapped(edited.Face, ChangeRules::FaceCount(race));
  edited.Hair = Wrapped(uint8_t(edited.Hair), ChangeRules::HairCount(race));
  Paint();
}

// Steps round at both ends: from face 0 of 4, a step of -1 gives 3. With one face or none there is
// nothing to step to, and the check also keeps a zero count away from the division in Wrapped.
void QelChangeScreen::StepFace(int step) {
  QelNationCharInfo& edited = Edited();
  if (const int count = ChangeRules::FaceCount(edited.Race); count > 1)
    edited.Face = Wrapped(edited.Face + step, count);
  Paint();
}

// Only the low byte of Hair is stepped, and the result replaces the whole value.
void QelChangeScreen::StepHair(int step) {
  QelNationCharInfo& edited = Edited();
  if (const int count = ChangeRules::HairCount(edited.Race); count > 1)
    edited.Hair = Wrapped(uint8_t(edited.Hair) + step, count);
  Paint();
}

// The index comes from a swatch built from the same table and is not checked here.
void QelChangeScreen::PickColor(size_t index) {
  QelNationCharInfo& edited = Edited();
  edited.HairR = kHairColors[index].r;
  edited.HairG = kHairColors[index].g;
  edited.HairB = kHairColors[index].b;
  Paint();
}
