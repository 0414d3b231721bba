/*
 * Shows one page of the skill tree and handles its buttons, on one of three roots: the mobile one
 * or one of two chosen by nation. Bind and AdoptFlatRoot find and wire the roots. Show activates
 * one, and Refresh then loads the lists and counts and calls Select, which paints the page slot by
 * slot. The buttons change the shared tab and page through Select too. MakeRoom moves or hides the
 * HUD parts around the window while it is open.
 */
#include "ui/screens/skills/skill_tree_screen.h"

#include "engine/base/log.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/ui_groups.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/mobile_game_play_preview.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/mobile/mobile_touch_controls.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/skills/skill_drag.h"
#include "ui/screens/skills/skill_icon_source.h"
#include "ui/screens/skills/skill_points.h"
#include "ui/screens/skills/skill_tree_elements.h"

namespace {

namespace Elements = SkillTreeElements;

constexpr int kCategories = 8, kClassTabs = 3, kMasterTab = 4;

bool IsShown(const Ref<Node>& group) { return group && group->ActiveSelf(); }

uint16_t ShownClass() { return QelSkillClassGate::EventClassId(QelPlayerState::Current().ClassId); }

void ShowPoints(Node& root) {
  const auto& points = QelPlayerState::Current().Skills;
  Elements::SetText(root, "string_skillpoint", std::to_string(points[0]));
  // points[0] is the free count, so string_0 shows points[1] and string_7 shows points[8]. The
  // buttons follow the same shift: btn_0 gives to category 1.
  for (size_t digit = 0; digit < kCategories; ++digit)
    Elements::SetText(root, fmt::format("string_{}", digit), std::to_string(points[digit + 1]));
}

// One icon serves its area on all pages, so that a drag outlasts a refresh.
SkillIconSource& IconIn(Node& area, Node& root) {
  if (const auto there = area.Below<SkillIconSource>()) return *there;
  auto& source = Panel(area, *area.rect).AddImage("SkillIcon", Stretched()).node().Add<SkillIconSource>();
  // The handler keeps a reference to root. The icon sits below that root and must not be moved
  // under another.
  source.onHover = [&root](const QelSkillRow* skill) { Elements::ShowTooltip(root, skill); };
  return source;
}

}  // namespace

void QelSkillTreeScreen::Bind(const QelUifBuilder::BuildResult& index) {
  const auto adopt = [&](std::string_view id) {
    const auto group = index.Element(id);
    if (group) WireRoot(*group);
    return group;
  };
  _kaRoot = adopt(QelUiGroups::SkillTree.Ka);
  _elRoot = adopt(QelUiGroups::SkillTree.El);
}

void QelSkillTreeScreen::AdoptFlatRoot(Node& canvas) {
  const auto flat = QelMobileGamePlayPreview::FindCanvas(canvas);
  const auto group = flat ? FindElement(*flat, "Group_Mobile_Skill", {.fold = Case::Exact}) : nullptr;
  if (!group) return;
  _mobile = group;
  _mobile->SetActive(false);
  WireRoot(*_mobile);
}

void QelSkillTreeScreen::WireRoot(Node& root) {
  if (!root.Get<Graphic>()) root.Add<Image>().color = kClear;  // taps stop here, short of the buttons behind it
  const auto wire = [&](std::string_view id, auto action) {
    EachElement(root, id, [&](Node& button) { OnClick(button, *this, action); });
  };
  wire("btn_close", [this] { Hide(); });
  // Select ignores a page out of range, so the two arrows need no check of their own.
  wire("btn_left", [this] { Select(_tab, _page - 1); });
  wire("btn_right", [this] { Select(_tab, _page + 1); });
  wire("btn_public", [this] { Select(0, 0); });
  wire("btn_master", [this] { Select(kMasterTab, 0); });
  // Digits 0, 1 and 2 choose tabs 1, 2 and 3; the min makes digit 3 choose tab 3 as well.
  for (std::string_view key : Elements::kClassKeys)
    for (int digit = 0; digit <= kClassTabs; ++digit)
      wire(fmt::format("btn_{}{}", key, digit), [=, this] { Select(std::min(digit + 1, kClassTabs), 0); });
  for (int digit = 0; digit < kCategories; ++digit)
    wire(fmt::format("btn_{}", digit), [digit] { SkillPoints::GiveToCategory(digit + 1); });
}

bool QelSkillTreeScreen::HasMobile() const { return QelUiSkin::PreviewMobile && _mobile; }

bool QelSkillTreeScreen::IsVisible() const {
  return (HasMobile() && IsShown(_mobile)) || IsShown(_kaRoot) || IsShown(_elRoot);
}

// When no root is shown this still answers one that could be, _kaRoot before _elRoot. It is null
// when both of these are missing and the mobile one isn't shown, so callers check it unless
// IsVisible has held.
Node* QelSkillTreeScreen::ActiveRoot() const {
  if (HasMobile() && IsShown(_mobile)) return _mobile.get();
  if (IsShown(_kaRoot)) return _kaRoot.get();
  return IsShown(_elRoot) || !_kaRoot ? _elRoot.get() : _kaRoot.get();
}

void QelSkillTreeScreen::Show() {
  const QelPlayerState& player = QelPlayerState::Current();
  LogInfo("[SkillTree] Show class={} nation={} level={}", player.ClassId, player.Nation, player.Level);
  // The mobile root goes first. Otherwise nation 2 gets _elRoot and the others _kaRoot, and a
  // missing one is replaced by the other: nation 1 without _kaRoot opens _elRoot.
  SetActive(_mobile, HasMobile());
  SetActive(_kaRoot, !HasMobile() && (player.Nation != 2 || !_elRoot));
  SetActive(_elRoot, !HasMobile() && (player.Nation == 2 || !_kaRoot));
  _tab = _page = 0;
  // Refresh does nothing while no root is shown, so the roots are switched before it.
  Refresh();
  Node* root = ActiveRoot();
  if (root) Elements::ShowTooltip(*root, nullptr);
  if (root && root != _mobile.get()) QelMobilePanelLayout::PinRight(*root->rect);
  if (root) QelMobilePanelLayout::RaisePanel(*root->rect);
  // The width is measured in here, so it comes after the root has been activated and pinned.
  MakeRoom(true);
}

void QelSkillTreeScreen::Hide() {
  for (const Ref<Node>& group : {_mobile, _kaRoot, _elRoot}) SetActive(group, false);
  MakeRoom(false);
  QelSkillDrag::End();
}

void QelSkillTreeScreen::MakeRoom(bool open) {
  constexpr float kNarrowest = 8, kUsualWidth = 440;
  const float occupied = open && ActiveRoot() ? QelMobilePanelLayout::MeasureWidth(ActiveRoot()->rect) : 0;
  // An open window that measures 8 or less is taken to be 440 wide, so that the genie window still
  // gets a usable width. A closed one passes 0.
  const float openWidth = open && occupied <= kNarrowest ? kUsualWidth : occupied;
  if (auto* bar = QelHotkeyHud::Instance()) bar->SetAttackVisible(!open);
  if (auto* genie = QelGenieHud::Instance()) genie->SetShiftedForSkill(open, openWidth);
  if (auto* touch = QelMobileTouchControls::Instance()) touch->SetCombatButtonsVisible(!open);
}

void QelSkillTreeScreen::Refresh() {
  if (!IsVisible()) return;
  _skills = ClassSkillList::ForTree(QelPlayerState::Current());
  Elements::ShowHeaders(*ActiveRoot(), ShownClass());
  ShowPoints(*ActiveRoot());
  Select(_tab, _page);
}

void QelSkillTreeScreen::Select(int tab, int page) {
  Node* root = ActiveRoot();
  if (!root || page < 0 || page >= QelSkillDatabase::MaxPageNum) return;
  _tab = tab;
  _page = page;
  // Entries are counted across pages: with six to a page, slot 2 of page 1 is entry 8.
  for (int slot = 0; slot < QelSkillDatabase::MaxInPage; ++slot)
    PaintSlot(*root, slot, ClassSkillList::EntryAt(_skills[size_t(tab)], page * QelSkillDatabase::MaxInPage + slot));
  Elements::SetText(*root, "string_page", std::to_string(page + 1));
  Elements::ShowTabButtons(*root, ShownClass(), tab);
}

void QelSkillTreeScreen::PaintSlot(Node& root, int slot, const ListedSkill& listed) {
  constexpr float kLockedAlpha = 0.55f;
  Node* area = Elements::PrepareSlotArea(root, slot);
  const QelSkillRow* skill = area ? listed.skill : nullptr;
  const std::string name = fmt::format("string_list_{}", slot);
  Elements::SetText(root, name, skill ? skill->szName : "");
  Elements::SetVisible(root, name, skill != nullptr);
  if (!area) return;
  SkillIconSource& source = IconIn(*area, root);
  // Done for an empty slot too, because its icon stays from page to page and must forget the skill
  // it held before.
  source.Hold(skill, listed.usable);
  source.node().SetName(fmt::format("SkillIcon_{}", skill ? skill->dwID : 0));
  TexImage& icon = *source.node().Get<TexImage>();
  QelUiIcons::Put(icon, skill ? SkillIconSource::IconOf(*skill, listed.usable) : nullptr);
  icon.color = kWhite.WithAlpha(listed.usable ? 1 : kLockedAlpha);
  // PrepareSlotArea has cleared this flag along with those of the other graphics in the area, and
  // without it the icon would get no touches.
  icon.hit = true;
}
