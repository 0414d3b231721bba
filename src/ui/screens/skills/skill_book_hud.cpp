/*
 * Lays out the skill window once in Build and afterwards changes just its texts, colours and
 * icons. Refresh reads the player's state into _skills and the tree labels, then PaintTabs and
 * PaintPage draw from _skills, _tab and _page. Opening the window refreshes it, and so does a
 * change of the player while it is open. Presses that concern points and profiles go out through
 * SkillPoints. The reset question and the profile list are children of the window that stay hidden
 * until asked for.
 */
#include "ui/screens/skills/skill_book_hud.h"

#include "boot/ui_fonts.h"
#include "model/skills/skill_row.h"
#include "model/units/player_state.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/skills/skill_icon_source.h"
#include "ui/screens/skills/skill_points.h"

namespace {

constexpr Color kCaptionColor{0.9f, 0.8f, 0.5f, 1};
constexpr Color kButtonColor{0.18f, 0.14f, 0.1f, 1};
constexpr Color kChosenTab{0.45f, 0.34f, 0.14f, 1}, kOtherTab{0.16f, 0.13f, 0.1f, 1};
constexpr Color kUsableName{0.92f, 0.9f, 0.82f, 1}, kLockedName{0.55f, 0.52f, 0.48f, 1};

constexpr Look kPrevious{.sprite = "left36_normal", .pressed = "left36_down"};
constexpr Look kNext{.sprite = "right36_normal", .pressed = "right36_down"};

// The caption also serves as the name of the node.
Button& AddTextButton(const Panel& panel, std::string_view caption, const Place& place, std::function<void()> action) {
  const Look look = look::Framed(kButtonColor, look::Bold(place.size.y > 24 ? 13 : 12, kCaptionColor));
  return panel.AddButton(caption, place, caption, look, std::move(action));
}

void AddCloseButton(const Panel& window, std::function<void()> action) {
  constexpr Place kPlace = At(400, 8, 28, 28);
  const auto art = QelDesktopInventory::SkinArt("btn_close");
  if (!art) {
    AddTextButton(window, "X", kPlace, std::move(action));
    return;
  }
  // A plain image takes no part in presses by itself here: it is given `hit` and a Button to act
  // like the text button above.
  TexImage& image = window.AddImage("Close", kPlace, art);
  image.hit = true;
  image.node().Add<Button>().onClick.Add(image, std::move(action));
}

// Grounds lie behind labels and buttons as decoration, so their image is taken out of hit testing.
void AddGround(const Panel& panel, std::string_view name, const Place& place, const Look& look) {
  panel.AddBox(name, place, look).node().Get<Image>()->hit = false;
}

void ShowOnTop(Node& dialog, bool shown) {
  dialog.SetActive(shown);
  if (shown) dialog.SetIndex(-1);
}

}  // namespace

QelSkillBookHud::QelSkillBookHud()
    : CodeWindow({.name = "SkillBook",
                  .place = Pinned({1, 1}, {-8, -8}, Width, Height),
                  .layer = {.order = 300},
                  .frame = {.color = look::kDarkGround},
                  .inHud = true}) {}

// ---- Building

void QelSkillBookHud::Build(Panel window) {
  QelUiFonts::EnsureScope(&window.node(), 11, 16);  // its captions are fitted to their buttons
  QelDesktopInventory::DrawFrame(window.node(), Width, Height);
  window.AddLabel("Title", At(36, 10, 368, 24), "SKILL", look::Bold(16, look::kGold));
  AddCloseButton(window, [this] { Hide(); });
  BuildPoints(window);
  BuildList(window);
  BuildConfirm(window);
  BuildProfiles(window);

  // A closed window skips the work and misses nothing, because Opened refreshes it.
  QelPlayerState::Current().Changed.Set(*this, [this] {
    if (IsOpen()) Refresh();
  });
}

void QelSkillBookHud::BuildPoints(const Panel& window) {
  // _confirm and _profiles are not built yet at this point. The actions read them when pressed, by
  // which time Build has set both.
  AddTextButton(window, "Reset", At(14, 40, 86, 26), [this] { ShowOnTop(*_confirm, true); });
  AddTextButton(window, "Profile", At(106, 40, 86, 26), [this] { ShowOnTop(*_profiles, !_profiles->ActiveSelf()); });
  // Tab 0 holds the common skills and has no tree, so it counts as the first tree. Tabs 1 to 4
  // stand for trees 0 to 3.
  AddTextButton(window, "Set All", At(198, 40, 86, 26), [this] { SkillPoints::AskToGiveAll(std::max(_tab - 1, 0)); });
  window.AddLabel("Label", At(281, 40, 90, 26), "Skill Point", look::Bold(13, {0.9f, 0.78f, 0.45f, 1}, Align::Right));
  _points = window.AddLabel("Points", At(380, 40, 48, 26), "0", look::Bold(16, {0.95f, 0.35f, 0.28f, 1}, Align::Left));

  AddGround(window, "Trees", At(11, 71, 418, 90), look::kList);
  for (int tree = 0; tree < SkillPoints::kTrees; ++tree) {
    // Two columns, filled row by row: tree 3 lands at x = 20 + 210 = 230 and y = 76 + 43 = 119.
    const Place place = At(float(20 + 210 * (tree % 2)), float(76 + 43 * (tree / 2)), 200, 36);
    const Panel group = window.AddGroup(fmt::format("Tree{}", tree + 1), place);
    _trees[size_t(tree)] = {
        .name = group.AddLabel("Name", At(0, 0, 96, 36), "", look::Bold(13, {0.82f, 0.78f, 0.68f, 1}, Align::Left)),
        .points = group.AddLabel("Value", At(90, 0, 52, 36), "0", look::Bold(14, kWhite, Align::Right))};
    AddTextButton(group, "P", At(152, 0, 48, 36), [tree] { SkillPoints::Give(tree); });
  }
}

void QelSkillBookHud::BuildList(const Panel& window) {
  // "Basic" remains the caption of tab 0. Refresh writes the names of the trees over it on the
  // other four.
  for (int tab = 0; tab < kSkillTabs; ++tab)
    _tabs[size_t(tab)] =
        window
            .AddButton(fmt::format("Tab{}", tab), At(14 + 82.4f * float(tab), 166, 78.4f, 26), "Basic",
                       look::Framed(kOtherTab, look::Bold(11, kCaptionColor)), [=, this] { SelectTab(tab); })
            .node();
  AddGround(window, "Skills", At(11, 196, 418, 266), look::kList);
  for (int row = 0; row < PageSize; ++row) {
    // Ten rows in two columns: the last, row 9, lies at x = 226 and y = 201 + 52 * 4 = 409 and
    // ends at 457, inside the ground, which ends at 462. A larger PageSize would need more height.
    const Place place = At(float(20 + 206 * (row % 2)), float(201 + 52 * (row / 2)), 198, 48);
    _rows[size_t(row)] = BuildRow(window.AddGroup("SkillRow", place));
  }
  _info = window.AddLabel("Info", At(24, 466, 392, 28), "", look::Bold(12, {0.78f, 0.74f, 0.64f, 1}, Align::Left));
  window.AddButton("<", At(162, 499, 36, 36), "", kPrevious, [this] { ChangePage(-1); });
  _pageLabel = window.AddLabel("Page", At(198, 504, 44, 26), "1", look::Bold(14, kWhite));
  window.AddButton(">", At(242, 499, 36, 36), "", kNext, [this] { ChangePage(1); });
}

QelSkillBookHud::Row QelSkillBookHud::BuildRow(const Panel& row) {
  Image& well = *row.AddBox("Well", At(-4, 0, 48, 48), look::kSlot).node().Get<Image>();
  // The well is larger than the icon and just a backdrop, so the icon alone answers to the finger.
  well.hit = false;
  TexImage& icon = row.AddImage("Icon", At(0, 4, 40, 40));
  icon.hit = true;
  auto& source = icon.node().Add<SkillIconSource>();
  source.eager = false;
  source.onClick = [this](const QelSkillRow& skill) { ShowInfo(skill); };
  Text& name = row.AddLabel("Name", At(48, 4, 146, 40), "", look::Bold(14, kUsableName, Align::Left));
  return {.well = well, .icon = icon, .name = name, .source = source};
}

void QelSkillBookHud::BuildConfirm(const Panel& window) {
  const Panel box = window.AddBox("ResetAsk", Centred(280, 110), look::kFrame);
  box.AddLabel("Label", At(12, 12, 256, 40), "Reset skill points?", look::Bold(14, kWhite));
  // The question is put away before the request goes out, so it doesn't wait for an answer.
  AddTextButton(box, "Yes", At(24, 62, 108, 32), [this] {
    _confirm->SetActive(false);
    SkillPoints::RequestReset();
  });
  AddTextButton(box, "No", At(148, 62, 108, 32), [this] { _confirm->SetActive(false); });
  _confirm = box.node();
  _confirm->SetActive(false);
  MarkQuestion(*_confirm, [this] { _confirm->SetActive(false); });
}

void QelSkillBookHud::BuildProfiles(const Panel& window) {
  static constexpr std::string_view kOrdinals[SkillPoints::kProfiles] = {"1st", "2nd", "3rd", "4th", "5th"};
  const Panel box = window.AddBox("ProfileList", Centred(340, 248, {0, -20}), look::kFrame);
  box.AddLabel("Title", At(36, 10, 250, 24), "PROFILE LIST", look::Bold(14, look::kGold));
  box.AddButton("X", At(300, 8, 28, 28), "", look::kClose, [this] { _profiles->SetActive(false); });
  for (int slot = 0; slot < SkillPoints::kProfiles; ++slot) {
    // The fifth slot starts at 44 + 38 * 4 = 196 and ends at 226, within the box's height of 248.
    const float y = float(44 + 38 * slot);
    box.AddLabel("Label", At(28, y, 128, 30), fmt::format("{} Profile", kOrdinals[slot]),
                 look::Bold(14, {0.9f, 0.86f, 0.74f, 1}, Align::Left));
    AddTextButton(box, "Load", At(168, y, 72, 30), [slot] { SkillPoints::LoadProfile(slot); });
    AddTextButton(box, "Save", At(248, y, 72, 30), [slot] { SkillPoints::SaveProfile(slot); });
  }
  _profiles = box.node();
  _profiles->SetActive(false);
  MarkQuestion(*_profiles, [this] { _profiles->SetActive(false); });
}

// ---- Opening and closing

void QelSkillBookHud::Opened() {
  Window().node().SetIndex(-1);
  // The genie's panel is told to make way by the width of this window. Closed must undo this, or
  // it would stay shifted.
  if (auto* genie = QelGenieHud::Instance()) genie->SetShiftedForSkill(true, Width);
  Refresh();
}

void QelSkillBookHud::Closed() {
  // Both dialogs are hidden so that the window doesn't open again with an old question on it. The
  // checks cover a close before Build has made them.
  if (_confirm) _confirm->SetActive(false);
  if (_profiles) _profiles->SetActive(false);
  if (auto* genie = QelGenieHud::Instance()) genie->SetShiftedForSkill(false, 0);
}

// ---- What it shows

void QelSkillBookHud::Refresh() {
  // Refresh is public and can be called before the window has been built, when none of the labels
  // exist.
  if (!Window()) return;
  const QelPlayerState& player = QelPlayerState::Current();
  _skills = ClassSkillList::ForBook(player);
  const auto names = ClassSkillList::TreeNames(player.ClassId);
  for (size_t tree = 0; tree < _trees.size(); ++tree) {
    _trees[tree].name->Set(names[tree]);
    _trees[tree].points->Set(std::to_string(SkillPoints::InTree(int(tree))));
    // Tab 0 is the common one, so the name of tree 0 belongs on tab 1.
    _tabs[tree + 1]->Below<Text>()->Set(names[tree]);
  }
  _points->Set(std::to_string(SkillPoints::Free()));
  PaintTabs();
  PaintPage();
}

void QelSkillBookHud::SelectTab(int tab) {
  // Choosing the tab that is already shown keeps its page and the info line.
  if (std::exchange(_tab, tab) == tab) return;
  _page = 0;
  _info->Set("");  // it told of a skill on the other tab
  PaintTabs();
  PaintPage();
}

void QelSkillBookHud::ChangePage(int step) {
  // Just the lower end is held here. PaintPage holds the upper one, since it knows the length of
  // the list.
  _page = std::max(_page + step, 0);
  PaintPage();
}

void QelSkillBookHud::PaintTabs() {
  for (int tab = 0; tab < kSkillTabs; ++tab)
    _tabs[size_t(tab)]->Get<Image>()->color = tab == _tab ? kChosenTab : kOtherTab;
}

void QelSkillBookHud::PaintPage() {
  constexpr float kEmptyWell = 0.3f;
  const std::vector<ListedSkill>& list = _skills[size_t(_tab)];
  // The list may have become shorter since the page was chosen, so the page is limited before the
  // index is worked out. With 12 skills a page of 2 becomes 1, the index starts at 10, and two
  // rows are filled and eight left empty.
  _page = std::min(_page, ClassSkillList::LastPage(list, PageSize));
  int index = _page * PageSize;
  for (const Row& row : _rows) {
    const auto [skill, usable] = ClassSkillList::EntryAt(list, index++);
    row.well->color = kWhite.WithAlpha(skill ? 1 : kEmptyWell);
    row.name->Set(skill ? skill->szName : "");
    row.name->color = usable ? kUsableName : kLockedName;
    QelUiIcons::Put(*row.icon, skill ? SkillIconSource::IconOf(*skill, usable) : nullptr);
    // Empty rows are passed on too, with no skill, so that the source is told when its row has
    // lost the one it had.
    row.source->Hold(skill, usable);
  }
  _pageLabel->Set(std::to_string(_page + 1));
}

void QelSkillBookHud::ShowInfo(const QelSkillRow& skill) {
  // A skill that costs no mana leaves the MP part out: "Name  Lv 10" as against "Name  Lv 10   MP
  // 20".
  const std::string mana = skill.iExhaustMSP >= 1 ? fmt::format("   MP {}", skill.iExhaustMSP) : "";
  _info->Set(fmt::format("{}  Lv {}{}", skill.szName, skill.iNeedLevel, mana));
}
