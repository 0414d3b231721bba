/*
 * Lines up a state bar's feature buttons behind a toggle. Wire() adopts the buttons that a layout
 * has, makes most of those it lacks, connects their taps and ends in Arrange(), which gives out
 * slots from the quest button's first place. The drawer's state and the mail mark are shared by
 * all rows, so a tap on one bar's toggle goes through ArrangeAll() and folds the others too.
 * Update() compares the free room and arranges again when it has changed.
 */
#include "ui/screens/status/shortcut_row.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "engine/platform/prefs.h"
#include "kit/guarded.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "net/records/rank_records.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/cmd_actions.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/events/collection_race_hud.h"
#include "ui/screens/events/daily_quest_hud.h"
#include "ui/screens/events/daily_reward_hud.h"
#include "ui/screens/events/event_button_alert.h"
#include "ui/screens/events/event_list_hud.h"
#include "ui/screens/events/rankings_hud.h"
#include "ui/screens/npc/quest_auto_hud.h"

namespace {

constexpr std::string_view kQuest = "btn_quest", kPower = "btn_power", kDailyQuest = "btn_daily_quest",
                           kDailyReward = "btn_daily_reward", kEvent = "btn_event", kRace = "btn_daily",
                           kMail = "btn_mail", kCmdList = "btn_cmdlist", kRank = "btn_rank",
                           kToggle = "btn_shortcut_toggle";
// The order here is the order of the slots in the open row. The rank button is not in the list:
// the zone decides whether it shows, and it takes the last slot.
constexpr std::string_view kShortcutIds[] = {kQuest, kPower, kDailyQuest, kDailyReward, kEvent, kRace, kMail, kCmdList};
constexpr std::string_view kPrefsShortcuts = "QelHud.ShortcutsOpen";
constexpr std::string_view kCornerMark = "CornerMark";

// A step of 42 leaves 4 units between buttons of 38.
constexpr float kSize = 38, kStep = 42;
// With 1600 units of height the row counts as lying below the corner, so nothing is taken off its
// width.
constexpr Vec2 kRoomWithoutScreen{1600, 1600};
// The upper right one, with the hunt's bar, the badge with its line for premium, the notices and the camera.
constexpr Vec2 kCorner{288, 196};
constexpr Color kDark{0.18f, 0.16f, 0.12f, 0.94f}, kGlyphColor{0.96f, 0.90f, 0.62f}, kMailWaiting{1, 0.82f, 0.28f};
constexpr Look kGlyph{.text = kGlyphColor, .size = 16, .style = FontStyle::Bold};

// Both nations' bars share these for the whole run.
std::vector<Ref<ShortcutRow>> rows;
bool drawerOpen = true;
bool mailAlert = false;
// This goes through the setter and not the bare flag, so that rows already on screen lose the
// color as well.
const EndsWith character{GameScope::Character, [] { ShortcutRow::SetMailAlert(false); }};
const EndsWith account{GameScope::Account, [] { drawerOpen = true; }};

// ---- What the buttons open

void OpenAutoQuest() {
  if (auto* panel = QelQuestAutoHud::Instance()) panel->Toggle();
}
void OpenDailyQuests() { QelDailyQuestHud::Ensure().Toggle(); }
void OpenDailyReward() { QelDailyRewardHud::Show(); }
void OpenSchedule() { QelEventListHud::Toggle(); }
void OpenCollectionRace() { QelCollectionRaceHud::Ensure().Toggle(); }
void OpenLetters() {
  if (auto* letters = QelLetterHud::Instance()) letters->ToggleInbox();
}
void OpenRankings() { QelRankingsHud::Toggle(); }

// All rows are arranged, not just the one tapped, because both bars read the same flag.
void ToggleDrawer() {
  drawerOpen = !drawerOpen;
  Prefs::SetInt(kPrefsShortcuts, drawerOpen);
  Prefs::Save();
  ShortcutRow::ArrangeAll();
}

// ---- Making buttons

// Where the other lies, and as large, unless that has no size.
void PlaceLike(const UiRect& anchor, UiRect& button) {
  // The dot product is the squared diagonal, so anything up to 2 units across counts as having no
  // size and gives a button of 28 by 28.
  const bool sized = glm::dot(anchor.Size(), anchor.Size()) > 4;
  button.SetAnchors(anchor.AnchorMin(), anchor.AnchorMax()).SetPivot(anchor.Pivot());
  button.SetSize(sized ? anchor.Size() : Vec2(28));
}

// The new button becomes a sibling of the anchor and copies its anchors, pivot and size, but not
// its position. That comes later, from PlaceAfter() or PinLike().
UiRect& MakeBeside(const UiRect& anchor, std::string_view id, Color color = kWhite) {
  Node& made = Node::Create(id, anchor.node().Parent());
  auto& rect = made.Add<UiRect>();
  PlaceLike(anchor, rect);
  made.Add<Image>().color = color;
  return rect;
}

// The size is copied first because the shift uses it: an anchor at x 100 and 38 wide puts the
// button at 141, with a gap of 3.
void PlaceAfter(UiRect& button, const UiRect& anchor) {
  PlaceLike(anchor, button);
  button.SetPos(anchor.Pos() + Vec2(button.Size().x + 3, 0));
}

Text& AddGlyph(UiRect& button, std::string_view glyph) {
  return Panel(button.node(), button).AddLabel(glyph, Stretched(), glyph, kGlyph);
}

// The lines lie at y 5, 0 and -5. ShowIcon() finds them by the start of their names, "Line", and
// hides them under a loaded icon. They take no hits, so a tap reaches the button.
void AddHamburgerLines(UiRect& button) {
  for (int line = 0; line < 3; ++line) {
    const Place place = Centred(16, 2.4f, {0, float(5 - 5 * line)});
    const Panel bar = Panel(button.node(), button).AddBox(fmt::format("Line{}", line), place, {.color = kGlyphColor});
    bar.node().Get<Image>()->hit = false;
  }
}

// May be called again and again, since an existing mark is reused. The label gets its own name
// because ShowIcon() hides every other text child of a button.
void EnsureCornerMark(UiRect& button, std::string_view glyph) {
  auto mark = button.node().Child(kCornerMark);
  if (!mark) {
    mark = AddGlyph(button, glyph).node();
    mark->SetName(kCornerMark);
  }
  mark->SetActive(true);
  if (mark->rect) Pinned({1, 0}, {-2, 2}, 16, 16).Put(*mark->rect);
  if (auto text = mark->Get<Text>()) text->size = 11;
}

// ---- Icons

std::shared_ptr<Sprite> IconOf(std::string_view id) {
  // The map keeps each loaded sprite for later calls. A failed load leaves an empty entry, so the
  // next call tries again and logs again.
  static TextMap<std::shared_ptr<Sprite>> sprites;
  // The daily quests borrow the quest icon and the daily reward borrows the race's. The corner
  // mark "D" tells the daily quests from the quest button.
  const std::string_view resource = id == kDailyQuest ? kQuest : id == kDailyReward ? kRace : id;
  auto& sprite = sprites[std::string(resource)];
  if (sprite) return sprite;
  if (auto texture = QelPack::Load<Texture>(fmt::format("UI/HudShortcuts/{}", resource)))
    sprite = Sprite::Make(std::move(texture));
  else
    LogWarning("[StateBar] Icon missing: UI/HudShortcuts/{}", resource);
  return sprite;
}

// Without an icon the button stays as it was, so a drawn letter or the three lines remain as its
// face.
void ShowIcon(UiRect& button, std::string_view id) {
  const auto icon = IconOf(id);
  if (!icon) return;
  Node& node = button.node();
  if (auto image = node.Get<TexImage>()) {
    image->texture = icon->texture;
    image->uv = {{0, 0}, {1, 1}};
    image->color = kWhite;
  }
  if (auto image = node.Get<Image>()) {
    image->sprite = icon;
    image->kind = Image::Kind::Simple;
    image->color = kWhite;
  }
  if (auto visual = node.Get<QelUiButtonVisual>()) visual->SetEnabled(false);
  if (auto control = node.Get<Button>()) control->look.kind = ButtonLook::Kind::Tint;
  for (Node* child : node.Children())
    if (!child->Named(kCornerMark) && (child->Get<Text>() || child->Name().starts_with("Line")))
      child->SetActive(false);
}

// Also switches the button on. PlaceOpenRow() relies on this to bring back what the folded drawer
// had hidden.
void PinLike(const UiRect& quest, UiRect& button, Vec2 pos) {
  button.SetAnchors(quest.AnchorMin(), quest.AnchorMax()).SetPivot(quest.Pivot()).SetScale(Vec2(1));
  button.SetSize(Vec2(kSize)).SetPos(pos);
  button.node().Need<LayoutItem>().ignore = true;
  button.node().Need<HudPart>();
  button.node().SetActive(true);
}

}  // namespace

void ShortcutRow::Wire() {
  // Every run begins with the drawer open, whatever was stored.
  if (rows.empty()) Prefs::SetInt(kPrefsShortcuts, drawerOpen);
  // Wiring the same row twice must not list it twice, so its earlier entry goes together with
  // those of rows that no longer exist.
  std::erase_if(rows, [this](const Ref<ShortcutRow>& row) { return !row || row == this; });
  rows.emplace_back(*this);

  // This comes before any button is made, because MakeBeside() puts a new one under its anchor's
  // parent, which must be the row by then.
  for (std::string_view id : kShortcutIds) TakeOut(id);
  TakeOut(kRank);
  EachElement(node(), kPower, [this](Node& button) { OnClick(button, *this, QelCmdActions::ToggleZur); });
  EachElement(node(), kQuest, [this](Node& button) { OnClick(button, *this, OpenAutoQuest); });
  // The order matters: the event button stands after the command list, and the rank button after
  // the event button, so each anchor has to exist first. The guarded steps stand alone, so that
  // one failing does not cost the others or Arrange().
  EnsureDailyCluster();
  EnsureCmdListButton();
  Guarded("[StateBar] Event button skipped", [this] { EnsureEventButton(); });
  Guarded("[StateBar] Mail button skipped", [this] { EnsureBesideQuest(kMail, OpenLetters); });
  Guarded("[StateBar] Daily button skipped", [this] { EnsureBesideQuest(kRace, OpenCollectionRace); });
  Guarded("[StateBar] Rank button skipped", [this] { EnsureRankButton(); });
  Arrange();
}

// Tries the row's own node, then the layout's elements, then direct children by name. Returns null
// when nothing fits, and callers count on that.
UiRect* ShortcutRow::Find(std::string_view id) const {
  if (node().Named(id, Case::Ignore)) return node().rect;
  if (auto element = FindElement(node(), id)) return element->rect;
  for (const Node* child : node().Children())
    if (child->Named(id, Case::Ignore)) return child->rect;
  return nullptr;
}

// A layout may have the buttons in groups of their own. The row measures from the bar, and all of it lies there.
void ShortcutRow::TakeOut(std::string_view id) {
  UiRect* button = Find(id);
  if (!button || button->node().Parent() == &node()) return;
  // The world position is read before the change of parent and put back after it, so the button
  // does not jump on screen.
  const Vec2 place = button->WorldPos();
  button->node().SetParent(&node());
  button->SetWorldPos(place);
}

UiRect* ShortcutRow::FindFirst(std::initializer_list<std::string_view> ids) const {
  for (std::string_view id : ids)
    if (UiRect* found = Find(id)) return found;
  return nullptr;
}

// A layout without a power button gets neither of the two daily buttons.
void ShortcutRow::EnsureDailyCluster() {
  const UiRect* power = Find(kPower);
  if (!power) return;
  const auto ensure = [&](std::string_view id, void (*open)()) -> UiRect& {
    UiRect* found = Find(id);
    UiRect& button = found ? *found : MakeBeside(*power, id);
    OnClick(button.node(), *this, open, Tap::Make);
    ShowIcon(button, id);
    return button;
  };
  EnsureCornerMark(ensure(kDailyQuest, OpenDailyQuests), "D");
  ensure(kDailyReward, OpenDailyReward);
}

void ShortcutRow::EnsureCmdListButton() {
  UiRect* button = Find(kCmdList);
  if (!button) {
    const UiRect* anchor = FindFirst({kPower, kQuest});
    if (!anchor) return;
    button = &MakeBeside(*anchor, kCmdList, kDark);
    // Arrange() moves the buttons only if there is a quest button. In a layout without one, this
    // place is final.
    PlaceAfter(*button, *anchor);
    AddHamburgerLines(*button);
  }
  OnClick(button->node(), *this, QelCmdActions::ToggleCmdList, Tap::Make);
}

void ShortcutRow::EnsureEventButton() {
  const UiRect* anchor = FindFirst({kCmdList, kPower});
  if (!anchor) return;
  UiRect* button = Find(kEvent);
  if (!button) {
    button = &MakeBeside(*anchor, kEvent, kDark);
    AddGlyph(*button, "E");
  }
  PlaceAfter(*button, *anchor);
  OnClick(button->node(), *this, OpenSchedule, Tap::Make);
  ShowIcon(*button, kEvent);  // before the alert, which comes back to the color that it finds
  QelEventButtonAlert::Attach(button->node());
  QelEventListHud::Preload();
}

// A button from the layout is used as it is. Without it and without a quest button to copy,
// nothing is made.
void ShortcutRow::EnsureBesideQuest(std::string_view id, void (*open)()) {
  UiRect* button = Find(id);
  if (const UiRect* quest = Find(kQuest); !button && quest) button = &MakeBeside(*quest, id);
  if (button) OnClick(button->node(), *this, open, Tap::Make);
}

void ShortcutRow::EnsureRankButton() {
  const UiRect* anchor = FindFirst({kEvent, kCmdList, kPower});
  if (!anchor) return;
  UiRect* button = Find(kRank);
  if (!button) {
    button = &MakeBeside(*anchor, kRank, kDark);
    AddGlyph(*button, "R");
  }
  PlaceAfter(*button, *anchor);
  OnClick(button->node(), *this, OpenRankings, Tap::Make);
}

UiRect& ShortcutRow::EnsureToggle(UiRect& quest) {
  UiRect* found = Find(kToggle);
  UiRect& toggle = found ? *found : MakeBeside(quest, kToggle);
  OnClick(toggle.node(), *this, ToggleDrawer, Tap::Make);
  return toggle;
}

void ShortcutRow::ArrangeAll() {
  for (const auto& row : rows)
    if (row) row->Arrange();
}

// The player may have moved the bar, unfolded the phone or turned it.
void ShortcutRow::Update() {
  if (Room() != _room) Arrange();
}

// The room is stored first, so that the next Update() finds it unchanged and does not arrange
// again.
void ShortcutRow::Arrange() {
  _room = Room();
  // Settled before the slots are given out, because PlaceOpenRow() skips a rank button that is
  // switched off.
  if (UiRect* rank = Find(kRank))
    rank->node().SetActive(drawerOpen && QelRankZones::ShowsShortcut(QelPlayerState::Current().Zone));
  if (UiRect* quest = Find(kQuest)) {
    if (UiRect* help = Find("btn_help")) help->node().SetActive(false);
    // Taken only once. The quest button itself moves one step right, so reading it again would
    // push the row on by 42 at each call: from 10 to 52, then to 94.
    if (!_origin) _origin = quest->Pos();
    UiRect& toggle = EnsureToggle(*quest);
    PinLike(*quest, toggle, *_origin);
    ShowIcon(toggle, drawerOpen ? "btn_shortcuts_hide" : "btn_shortcuts_show");
    const Vec2 start = *_origin + Vec2(kStep, 0);
    drawerOpen ? PlaceOpenRow(*quest, start) : PlaceDailyCluster(*quest, start);
    if (UiRect* daily = Find(kDailyQuest)) EnsureCornerMark(*daily, "D");
  }
  ShowMailAlert();  // last, because an icon comes in white
}

void ShortcutRow::PlaceOpenRow(const UiRect& quest, Vec2 start) {
  Vec2 at = start;
  // Finds the next place that fits. With a room of {500, 100} and a start of {52, 0}, rows beside
  // the corner end at 212: slots at 52, 94 and 136 fit, but 178 + 38 is 216, so the fourth button
  // opens a row at y -42. Below the corner a row's first button is placed even if it is too wide,
  // which ends the loop.
  const auto takeSlot = [&](UiRect& button) {
    while (at.x + kSize > RowEnd(at.y) && (at.x > start.x || IsBesideCorner(at.y))) at = {start.x, at.y - kStep};
    PinLike(quest, button, at);
    at.x += kStep;
  };
  for (std::string_view id : kShortcutIds) {
    UiRect* button = Find(id);
    if (!button) continue;
    takeSlot(*button);
    ShowIcon(*button, id);
  }
  // PinLike() would switch a hidden rank button on, hence the look at its state first.
  if (UiRect* rank = Find(kRank); rank && rank->node().ActiveSelf()) takeSlot(*rank);
}

// Hides the whole list, then PinLike() shows three of it again. A missing button leaves no gap,
// since the start moves on only after one is placed.
void ShortcutRow::PlaceDailyCluster(const UiRect& quest, Vec2 start) {
  for (std::string_view id : kShortcutIds)
    if (UiRect* button = Find(id)) button->node().SetActive(false);
  for (std::string_view id : {kDailyQuest, kDailyReward, kPower}) {
    UiRect* button = Find(id);
    if (!button) continue;
    PinLike(quest, *button, start);
    ShowIcon(*button, id);
    start.x += kStep;
  }
}

// In the group's own units: the screen's density has no part in it.
Vec2 ShortcutRow::Room() const {
  // A screen narrower than 64 is taken as not laid out yet. Otherwise, for a width of 1280, a
  // group at {20, -10} and a scale of 0.5, the room is (1280 - 8 - 20) / 0.5 = 2504 by 10 / 0.5 =
  // 20. The floor of 0.01 keeps a scale of zero from dividing.
  constexpr float kMargin = 8;
  const UiRect* group = node().rect;
  const UiRect* screen = node().Parent() ? node().Parent()->rect : nullptr;
  if (!group || !screen || screen->Local().size.x < 64) return kRoomWithoutScreen;
  const Vec2 room(screen->Local().size.x - kMargin - group->Pos().x, -group->Pos().y);
  return room / std::max(std::abs(group->Scale().x), 0.01f);
}

// y falls as rows go down, so _room.y - y is the depth below the screen's top. With _room.y at
// 100, rows at 0, -42 and -84 are beside the corner, and -126 is past it.
bool ShortcutRow::IsBesideCorner(float y) const { return _room.y - y < kCorner.y; }
float ShortcutRow::RowEnd(float y) const { return _room.x - (IsBesideCorner(y) ? kCorner.x : 0); }

// The flag is kept even when there is no row yet; Arrange() applies it once one is wired.
void ShortcutRow::SetMailAlert(bool on) {
  mailAlert = on;
  for (const auto& row : rows)
    if (row) row->ShowMailAlert();
}

void ShortcutRow::ShowMailAlert() const {
  const UiRect* mail = Find(kMail);
  if (auto image = mail ? mail->node().Get<Graphic>() : nullptr) image->color = mailAlert ? kMailWaiting : kWhite;
}
