/*
 * Drives the character sheet of the exported layout, which has a frame for each nation. Bind wires
 * both frames and readies the export window, from which the quest list, the clan founding panel
 * and the stat point panel are copied when first needed. ShowOnTab picks the frame of the player's
 * nation, and ShowTab then sets pages, inserts and contents for the tab. The copies are shared by
 * the frames and move to the one in use. Refresh rewrites the texts from the player state and acts
 * only while the sheet is visible.
 */
#include "ui/screens/status/character_sheet_screen.h"

#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "model/quests/quest_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/sheet_lists.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/book/book_character_page.h"

namespace Lists = QelQelmExportSheetLists;

namespace {

using SheetTab = QelCharacterSheetScreen::SheetTab;

constexpr float kScale = 1.22f;
// Applied inside a frame that ShowOnTab has already scaled, so the panel ends at 1.22 x 0.72,
// about 0.88.
constexpr float kGivePointsScale = 0.72f;
constexpr Color kLabelColor{1, 0.92f, 0.55f};
constexpr std::string_view kToggle = "GivePointsToggle";

struct TabButton {
  std::string_view id;
  SheetTab tab;
  std::string_view label;
};
// Clan and friends are each listed under two ids, so a layout may use either; ids it lacks are
// passed over.
constexpr TabButton kTabButtons[] = {
    {"btn_state", SheetTab::State, "Character\nReport"}, {"btn_quest", SheetTab::Quest, "Quest"},
    {"btn_tovriks", SheetTab::Tovriks, "Clan"},          {"btn_clan", SheetTab::Tovriks, "Clan"},
    {"btn_friends", SheetTab::Friends, "Friend"},        {"btn_friend", SheetTab::Friends, "Friend"},
};

// These values are passed unchanged to SendPointChange, so neither the start at 1 nor the order
// may change.
enum Stat : uint8_t { Strength = 1, Stamina, Dexterity, Intelligence, MagicPower };

struct StatButton {
  std::string_view id;
  Stat stat;
};
constexpr StatButton kStatButtons[] = {
    {"btn_strength", Strength},         {"btn_stamina", Stamina},        {"btn_dexterity", Dexterity},
    {"btn_intelligence", Intelligence}, {"btn_MagicAttack", MagicPower}, {"btn_MagicAttak", MagicPower},
};

// The exported window names them so, blanks and all.
struct GiveButtons {
  std::string_view one;
  std::string_view ten;
  Stat stat;
};
constexpr GiveButtons kGiveButtons[] = {
    {"STRButton", "STRButton (+10)", Strength},   {"HPButton", "HPButton  (+10)", Stamina},
    {"DexButton", "DexButton  (+10)", Dexterity}, {"IntButton", "IntButton  (+10)", Intelligence},
    {"MPButton", "MPButton (+10)", MagicPower},
};

// It is all or nothing: with 7 points left, a request for 10 sends nothing. Otherwise each point
// goes out as a message of its own, so +10 means ten calls.
void SendStatPoint(Stat stat, int count = 1) {
  if (QelPlayerState::Current().BonusPoints < count) return;
  QelGameClient* game = Social::Client();
  if (!game && count == 1) LogWarning("[Sheet] No game client for PointChange");
  for (int sent = 0; game && sent < count; ++sent) game->SendPointChange(stat, 1);
}

// A caption already in the layout is kept; only a blank or missing one is filled in. The text
// takes no hits, so that a click on it reaches the button.
void EnsureLabel(Node& button, std::string_view label) {
  auto text = button.Below<Text>();
  if (!text) text = Panel(button, *button.rect).AddLabel("Label", Stretched(), "", {.text = kLabelColor, .size = 10});
  if (Blank(text->Get())) text->Set(label);
  text->align = Align::Center;
  text->hit = false;
  QelUifBuilder::EnsureTextOutline(*text);
}

// The first of the ids that the layout has a text for.
void SetTextAny(Node& root, std::initializer_list<std::string_view> ids, std::string_view value) {
  // Stops at the first id that could be written, so a layout that holds two of the spellings gets
  // the value in one only.
  for (std::string_view id : ids) {
    const auto text = WriteElement(root, id, value);
    if (!text) continue;
    text->color = QelUifBuilder::MakeReadableTextColor(text->color);
    return;
  }
}

// Takes text and numbers alike through fmt, and a field that the layout does not have is skipped,
// so one list serves both frames.
void WriteCharacter(Node& root, const QelPlayerState& player) {
  const auto write = [&](std::string_view id, const auto& value) { SetTextAny(root, {id}, fmt::to_string(value)); };
  // Lets a long name shrink to size 8 to fit its field.
  if (const auto name = FindElement<Text>(root, "Text_Id")) name->smallest = 8;
  write("Text_Id", player.Name);
  write("Text_Level", player.Level);
  write("Text_Class", player.ClassLabel());
  write("Text_Race", player.RaceLabel());
  write("Text_Nation", player.NationLabel());
  write("Text_HP", OutOf(player.Hp, player.HpMax));
  write("Text_MP", OutOf(player.Mp, player.MpMax));
  write("Text_Exp", OutOf(player.Exp, player.ExpNext));
  write("Text_AP", Grouped(player.Attack));
  write("Text_GP", Grouped(player.Guard));
  write("Text_Weight", OutOf(player.Weight, player.WeightMax));
  write("Text_BonusPoint", player.BonusPoints);
  write("Text_RealmPoint", Grouped(player.Loyalty));
  write("Text_Manner", Grouped(player.MannerPoint));
}

// The five stats show their own value and the part from items, formatted by the same StatText as
// the character book. Resistances are plain numbers.
void WriteStats(Node& root, const QelPlayerState& player) {
  const auto formatStat = BookCharacterPage::StatText;
  SetTextAny(root, {"Text_Strength"}, formatStat(player.Str, player.StrItem));
  SetTextAny(root, {"Text_Stamina"}, formatStat(player.Sta, player.StaItem));
  SetTextAny(root, {"Text_Dexterity"}, formatStat(player.Dex, player.DexItem));
  SetTextAny(root, {"Text_Intelligence"}, formatStat(player.Intel, player.IntelItem));
  // The magic stat is read from Cha and ChaItem, and its field may have either of two spellings.
  SetTextAny(root, {"Text_MagicAttack", "Text_MagicAttak"}, formatStat(player.Cha, player.ChaItem));
  SetTextAny(root, {"Text_RegistFire"}, std::to_string(player.ResistFire));
  SetTextAny(root, {"Text_RegistIce"}, std::to_string(player.ResistCold));
  SetTextAny(root, {"Text_RegistLight", "Text_RegistLightR"}, std::to_string(player.ResistLightning));
  SetTextAny(root, {"Text_RegistMagic"}, std::to_string(player.ResistMagic));
  SetTextAny(root, {"Text_RegistCurse"}, std::to_string(player.ResistDisease));
  SetTextAny(root, {"Text_RegistPoison"}, std::to_string(player.ResistPoison));
}

// Goes by the tab and not the id, so both ids of a tab are lit together.
void MarkTab(Node& frame, SheetTab chosen) {
  for (const TabButton& button : kTabButtons)
    if (const auto visual = FindElement<QelUiButtonVisual>(frame, button.id)) visual->SetOn(button.tab == chosen);
}

// Looks for an existing toggle in the frame, then in its state page, whose name may differ in
// case. Only when both fail is a new one made, so that a layout with its own toggle does not get a
// second.
Node& FindOrMakeToggle(Node& frame) {
  if (const auto toggle = QelSafeArea::Find(frame, kToggle)) return *toggle;
  auto page = FindElement(frame, "page_state");
  if (!page) page = frame.Find("page_state", Case::Ignore);
  if (const auto toggle = page ? QelSafeArea::Find(*page, kToggle) : nullptr) return *toggle;
  return Node::Create(kToggle, &frame);
}

// Runs each time a tab is shown, so it must bear repetition: components are fetched or added, and
// the label is made only once. With neither sprite at hand the button is a plain brown square.
void DrawToggle(Node& toggle) {
  auto& image = toggle.Need<Image>();
  image.sprite = QelPack::Load<Sprite>("UI/QelmExport/CharacterInfo/art/+10Button");
  if (!image.sprite) image.sprite = QelPack::Load<Sprite>("UI/QelmExport/CharacterInfo/art/+PresetButton");
  image.keepAspect = true;
  image.color = image.sprite ? kWhite : Color{0.35f, 0.22f, 0.1f, 0.94f};
  toggle.Need<Button>().target = image;
  if (toggle.Child("Label")) return;
  QelUiFonts::EnsureScope(&toggle, 11, 11);
  Panel(toggle, image).AddLabel("Label", Stretched(), "+10", {.text = kLabelColor, .size = 11});
}

// These pages belong to the game UI and not to the frame, so hiding the frame alone would leave
// them up.
void HidePages() {
  auto* ui = QelGameUi::Instance();
  if (!ui) return;
  ui->HideQuestPage();
  ui->HideTovriksPage();
  ui->HideFriendsPage();
}

}  // namespace

void QelCharacterSheetScreen::Bind(const QelUifBuilder::BuildResult& ui) {
  using namespace QelUiGroups;
  // A nation without an outer frame uses its state page as the frame. ShowPages has to allow for
  // that.
  const auto frameOr = [&](std::string_view frame, std::string_view page) { return ui.ById[frame] ? frame : page; };
  _frames.Bind(ui, frameOr(VariousFrame.Ka, PageState.Ka), frameOr(VariousFrame.El, PageState.El));
  _frames.Each([this](Node& frame) { WireFrame(frame); });
  // The export goes under the canvas that holds the layout, or under this screen's own node if
  // there is none. It is kept hidden and serves as the source of the copies.
  const auto canvas = ui.Root ? ui.Root->node().Above<Canvas>() : nullptr;
  _export = QelQelmExportCharacterInfo::Ensure(canvas ? canvas->node() : node());
  SetActive(_export, false);
  QelQuestState::Current().Changed.Set(*this, &QelCharacterSheetScreen::OnExportListsChanged);
  QelTovriksState::Current().Changed.Set(*this, &QelCharacterSheetScreen::OnExportListsChanged);
}

void QelCharacterSheetScreen::WireFrame(Node& frame) {
  // Lets the sheet's ground catch clicks, so they do not pass to what lies behind it.
  if (const auto ground = frame.Get<Graphic>()) ground->hit = true;
  WireButtons(frame, "btn_close", *this, &QelCharacterSheetScreen::Hide);
  for (const TabButton& tab : kTabButtons) {
    EachElement(frame, tab.id, [&](Node& button) {
      if (!button.Get<Button>()) return;
      // The references outlive the click handler's setup: the frame owns the button, and the entry
      // is in a constant table.
      OnClick(button, *this, [this, &frame, &tab] { ShowTab(frame, tab.tab); });
      EnsureLabel(button, tab.label);
    });
  }
  // These buttons give a single point at a time; Refresh hides them when there are none to give.
  for (const StatButton& button : kStatButtons)
    WireButtons(frame, button.id, *this, [&button] { SendStatPoint(button.stat); });
}

// Stops when no frame is shown for the nation. The scale is set on the frame itself, so everything
// placed inside it grows with it.
void QelCharacterSheetScreen::ShowOnTab(SheetTab tab) {
  SetActive(_export, false);
  _frames.Show(QelPlayerState::Current().Nation);
  Node* frame = _frames.Root();
  if (!frame) return;
  ShowTab(*frame, tab);
  QelMobilePanelLayout::PinLeft(*frame->rect);
  frame->rect->SetScale(Vec2(kScale));
}

// The order matters. The tab is stored first because the later steps read it. The inserts must
// exist before they are switched on or filled, and EnsureGivePoints leaves its panel off, so
// ApplyGivePointsVisibility has to follow it.
void QelCharacterSheetScreen::ShowTab(Node& frame, SheetTab tab) {
  _tab = tab;
  MarkTab(frame, tab);
  ShowPages(frame);
  EnsureGivePoints(frame);
  EnsureGivePointsToggle(frame);
  EnsureInsert(_questsGraft, Lists::kQuestsPath, frame);
  EnsureInsert(_clanCreate, Lists::kCreatePath, frame);
  ApplyGivePointsVisibility();
  SetActive(_questsGraft, tab == SheetTab::Quest);
  // Must be settled before FillTab, whose Refresh calls ShowTab again if this panel is active for
  // a clan member. Left on, the two would call each other without end.
  SetActive(_clanCreate, tab == SheetTab::Tovriks && !Social::InClan());
  FillTab();
}

void QelCharacterSheetScreen::ShowPages(Node& frame) const {
  using namespace QelUiGroups;
  const auto show = [&](const OfNation& page, std::string_view plainId, bool shown) {
    // The frame itself is left out of the search, since it may be the state page: hiding it on
    // another tab would take the whole sheet away.
    for (std::string_view id : {page.Ka, page.El, plainId})
      for (const auto& element : FindElements(frame, id, {.self = false})) element->SetActive(shown);
  };
  show(PageState, "page_state", _tab == SheetTab::State);
  // The layout's own quest page stays hidden; the copied quest list stands in its place.
  show(PageQuest, "page_quest", false);
  show(PageTovriks, "page_tovriks", _tab == SheetTab::Tovriks && Social::InClan());
  show(PageFriends, "page_friend", _tab == SheetTab::Friends);
}

// Starts with all the outside pages hidden, so that the last tab's page does not stay up over the
// new one. A missing game UI or insert just leaves the tab empty.
void QelCharacterSheetScreen::FillTab() {
  HidePages();
  Refresh();  // the character's name stands above every tab
  auto* ui = QelGameUi::Instance();
  if (_tab == SheetTab::State) {
    Lists::ClearSpawned();
  } else if (_tab == SheetTab::Quest) {
    if (_questsGraft) Lists::ShowQuests(*_questsGraft);
  } else if (_tab == SheetTab::Friends) {
    if (ui) ui->ShowFriendsPageInSheet();
  } else if (Social::InClan()) {
    if (ui) ui->ShowTovriksPageInSheet();
    // The member list is asked for after the page is up.
    Lists::RequestClan();
  } else if (_clanCreate) {
    Lists::WireCreateOn(*_clanCreate);
  }
}

// The point panel is also marked as closed, so the sheet does not reopen with it spread out.
void QelCharacterSheetScreen::Hide() {
  _frames.Hide();
  _givePointsOpen = false;
  for (const auto& insert : {_export, _givePoints, _questsGraft, _clanCreate}) SetActive(insert, false);
  Lists::ClearSpawned();
  HidePages();
}

// The frame is taken without a check, relying on a visible sheet having one.
void QelCharacterSheetScreen::Refresh() {
  if (!IsVisible()) return;
  Node& frame = *_frames.Root();
  const auto& player = QelPlayerState::Current();
  WriteCharacter(frame, player);
  WriteStats(frame, player);
  for (const StatButton& button : kStatButtons) ShowElements(frame, button.id, player.BonusPoints != 0);
  // Needed here as well as on a tab change, because spending the last point must take the toggle
  // and panel away while the tab stays the same.
  ApplyGivePointsVisibility();
  // A clan that was just founded takes the place of the panel that founded it.
  if (_clanCreate && _clanCreate->Active() && Social::InClan()) ShowTab(frame, SheetTab::Tovriks);
}

// Only a quest list on view is filled again. A change that comes while it is hidden is picked up
// when FillTab next shows the Quest tab.
void QelCharacterSheetScreen::OnExportListsChanged() {
  if (IsVisible() && _questsGraft && _questsGraft->Active()) Lists::ShowQuests(*_questsGraft);
}

// Gives null when the export or the block is not there. The copy starts inactive, so the caller
// decides when it is seen. It is named after the last part of the path:
// "CharacterInfoPanel/Stats/GivePoints" becomes "GivePoints", and a path without a slash is kept
// whole, as npos + 1 wraps to 0.
Ref<Node> QelCharacterSheetScreen::CopyFromExport(std::string_view path, Node& frame) const {
  const auto block = _export ? QelQelmExportHudWindow::FindPath(*_export, path) : nullptr;
  if (!block || !block->rect) return nullptr;
  Node& copy = Copy(*block, &frame, CopyAs::Inactive);
  copy.SetName(path.substr(path.rfind('/') + 1));
  return copy;
}

// The next character may be of the other nation, so an insert moves to whichever frame is shown.
void QelCharacterSheetScreen::EnsureInsert(Ref<Node>& insert, std::string_view path, Node& frame) const {
  // Copied once and then reused. If the copy fails, the next tab change tries again.
  if (!insert) insert = CopyFromExport(path, frame);
  if (!insert) return;
  insert->SetParent(&frame);
  insert->SetIndex(-1);
  Stretched(6, 68, 6, 8).Put(insert->rect->SetScale(Vec2(1)));
}

// The buttons are wired only when the copy is made; later calls just move the panel. It always
// comes out inactive, so ApplyGivePointsVisibility must be called afterwards to show it.
void QelCharacterSheetScreen::EnsureGivePoints(Node& frame) {
  if (!_givePoints) {
    _givePoints = CopyFromExport("CharacterInfoPanel/Stats/GivePoints", frame);
    if (!_givePoints) return;
    WireGivePoints();
  }
  _givePoints->SetParent(&frame);
  _givePoints->SetIndex(-1);
  _givePoints->SetActive(false);
  UiRect& place = *_givePoints->rect;
  // Anchored to the middle of the frame's right edge with its own left edge as pivot, so it stands
  // outside the frame, 10 away from it.
  place.SetAnchors({1, 0.5f}, {1, 0.5f}).SetPivot({0, 0.5f}).SetPos({10, 0}).SetScale(Vec2(kGivePointsScale));
}

// Needs _givePoints to be set. Names are matched without regard to case but with their blanks, and
// a button that is not found is skipped.
void QelCharacterSheetScreen::WireGivePoints() {
  const auto wire = [this](std::string_view name, Stat stat, int count) {
    if (const auto button = _givePoints->Find(name, Case::Ignore))
      OnClick(*button, *this, [=] { SendStatPoint(stat, count); });
  };
  for (const GiveButtons& buttons : kGiveButtons) {
    wire(buttons.one, buttons.stat, 1);
    wire(buttons.ten, buttons.stat, 10);
  }
}

// Moves the one toggle to the frame in use and sets its place, art and click again. Unlike the
// inserts it can always be had, since FindOrMakeToggle makes one if need be.
void QelCharacterSheetScreen::EnsureGivePointsToggle(Node& frame) {
  if (!_givePointsToggle) _givePointsToggle = FindOrMakeToggle(frame);
  Node& toggle = *_givePointsToggle;
  toggle.SetParent(&frame);
  toggle.SetIndex(-1);
  // Hangs from the frame's upper right corner, offset by 4 to the right and 56 down.
  Place{.min = {1, 1}, .max = {1, 1}, .pos = {4, -56}, .size = {32, 32}}.Put(toggle.Need<UiRect>().SetScale(Vec2(1)));
  DrawToggle(toggle);
  OnClick(toggle, *this, &QelCharacterSheetScreen::ToggleGivePoints, Tap::Make);
}

// Opening ensures the panel again, which retries a copy that failed before. That switches it off,
// so the visibility is applied last.
void QelCharacterSheetScreen::ToggleGivePoints() {
  _givePointsOpen = !_givePointsOpen;
  if (Node* frame = _frames.Root(); frame && _givePointsOpen) EnsureGivePoints(*frame);
  ApplyGivePointsVisibility();
}

// Leaving the State tab hides the panel but keeps _givePointsOpen, so it is back on return.
// Running out of points clears the flag: points gained later bring back the toggle, but the panel
// stays closed until it is clicked.
void QelCharacterSheetScreen::ApplyGivePointsVisibility() {
  const bool hasPoints = QelPlayerState::Current().BonusPoints != 0;
  const bool offered = hasPoints && _tab == SheetTab::State;
  if (!hasPoints) _givePointsOpen = false;
  SetActive(_givePointsToggle, offered);
  SetActive(_givePoints, offered && _givePointsOpen);
}
