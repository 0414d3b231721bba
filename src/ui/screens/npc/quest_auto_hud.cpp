/*
 * Shows the progress of the quest held in the quest state's Auto fields on a small panel that the
 * player can move and resize, with a popup for its reward. Bind supplies the canvas, and Build
 * makes both windows and subscribes Refresh to quest changes; the methods that open something call
 * Build first. Refresh writes the texts and opens the popup once for each completion. Place and
 * size go to the preferences when a drag ends, and LateUpdate fits the panel again when the size
 * of its parent changes.
 */
#include "ui/screens/npc/quest_auto_hud.h"

#include "engine/platform/prefs.h"
#include "items/service/item_service.h"
#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/units/npc_names.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/status/target_bar_hud.h"

namespace {

constexpr Color kInk{0.95f, 0.9f, 0.7f};
constexpr Color kButton{0.24f, 0.19f, 0.13f};
constexpr Look kLines{.text = kInk, .size = 13, .align = Align::UpperLeft};
constexpr Vec2 kSmallest{180, 96}, kLargest{520, 420};
constexpr const char *kPrefX = "QuestAutoHud.x", *kPrefY = "QuestAutoHud.y";
constexpr const char *kPrefW = "QuestAutoHud.w", *kPrefH = "QuestAutoHud.h";
constexpr int kPanelOrder = 230;  // above the stick, over which it may be moved, and below the large windows
constexpr int kPopupOrder = 900;
constexpr size_t kMostRewards = 6;

// Across its parent, hanging from its top.
constexpr Place Band(float top, float height, float margin) {
  // The negative width is taken off the parent's. Band(8, 26, 12) in a panel 240 wide is 216 wide
  // and reaches from 8 to 34 below the top.
  return {.min = {0, 1}, .max = {1, 1}, .pivot = {0.5f, 1}, .pos = {0, -top}, .size = {-2 * margin, height}};
}

// The stored size is held to the limits that also apply to resizing, so 600 by 50 comes back as
// 520 by 96.
Place StoredPlace() {
  const Vec2 size(Prefs::Float(kPrefW, 240), Prefs::Float(kPrefH, 128));
  return {.pos = {Prefs::Float(kPrefX, 0), Prefs::Float(kPrefY, 0)}, .size = glm::clamp(size, kSmallest, kLargest)};
}

// Until the player moves it, it hangs between the target's bar and the notices, clear of the party and the stick. On a
// tablet it has no room between them, and hangs beside the bar and below the notices.
void PlaceAtFirst(UiRect& panel) {
  constexpr float kNotices = 180, kNoticesFoot = 146, kTop = 96;  // with the badge's line for premium
  const Vec2 room = panel.node().Parent()->rect->Local().size;
  // The target bar's half width is a share of the room's height, so a squarer screen leaves less
  // room beside it. With a room 1600 wide, a panel of 240 and a bar ending at 1000, the place left
  // of the notices is 1180 and wins, at 96 from the top. In a room 900 wide with the bar ending at
  // 600, that place would be 480, so the panel goes to 600 and down to 146.
  const float besideTarget = room.x / 2 + QelTargetBarHud::kHalfWidth * room.y;
  const float besideNotices = room.x - kNotices - panel.Size().x;
  panel.SetPos({std::max(besideTarget, besideNotices), besideTarget > besideNotices ? -kNoticesFoot : -kTop});
  KeepInParent(panel);
}

// An empty list has to be ruled out, as all_of is true for it. A unit with a goal of 0 does not
// count as done either.
bool IsComplete(const QelQuestState& quests) {
  const auto done = [](const QelQuestAutoUnit& unit) { return unit.Max >= 1 && unit.Count >= unit.Max; };
  return !quests.AutoUnits.empty() && std::ranges::all_of(quests.AutoUnits, done);
}

// Holds the goals but not the counts, so kills beyond the goal leave it unchanged. The title
// "Wolves" with units 101 and 102 and goals of 5 and 3 gives "Wolves|2:101=5:102=3".
std::string CompletionKey(const QelQuestState& quests) {
  std::string key = fmt::format("{}|{}", quests.AutoTitle, quests.AutoUnits.size());
  for (const QelQuestAutoUnit& unit : quests.AutoUnits) key += fmt::format(":{}={}", unit.UnitId, unit.Max);
  return key;
}

std::string FormatUnits(std::span<const QelQuestAutoUnit> units) {
  std::vector<std::string> lines;
  for (const QelQuestAutoUnit& unit : units) {
    const std::string name = QelNpcName(int32_t(unit.UnitId));
    lines.push_back(fmt::format("{}   {}/{}", name.empty() ? "Hunt" : name, Grouped(unit.Count), Grouped(unit.Max)));
  }
  return fmt::format("{}", fmt::join(lines, "\n"));
}

// As the server has announced them, else as the tables have them.
std::vector<QelQuestGiveItem> Rewards(const QelQuestState& quests) {
  std::vector<QelQuestGiveItem> items = quests.AutoRewardItems;
  if (items.empty())
    for (const auto& stack : QelQuestCatalog::CollectAutoRewards(quests.AutoTitle, quests.AutoUnits))
      items.push_back({stack.ItemId, uint32_t(stack.Count)});
  // Only ever shortens the list; without the minimum, resize would pad it with blank items.
  items.resize(std::min(items.size(), kMostRewards));
  return items;
}

std::string RewardName(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (item.Ok()) return item.DisplayName();
  return itemId == kCoinsItemId ? "Coins" : "Item";
}

// Passes the drag on to the panel, which changes size with each movement but is saved only when
// the drag ends.
class ResizeHandle : public PointerComponent {
 public:
  Ref<QelQuestAutoHud> Owner;

  void OnDrag(PointerEvent& event) {
    if (Owner) Owner->ResizeBy(event.delta);
  }
  void OnEndDrag(PointerEvent&) {
    if (Owner) Owner->SaveLayout();
  }
};

}  // namespace

void QelQuestAutoHud::Bind(Node& canvas) {
  _canvas = canvas;
  Build();
}

// Can be called at any time: it returns at once when the panel stands, and fails until Bind has
// given a canvas.
bool QelQuestAutoHud::Build() {
  if (_root) return true;
  if (!_canvas) return false;
  // The popup is a separate child of the canvas and can outlast the panel, so it is removed before
  // a second one is made.
  if (_reward) Destroy(*_reward);
  BuildPanel(Panel(*_canvas, *this));
  BuildRewardPopup(Panel(*_canvas, *this));
  QelQuestState::Current().Changed.Set(*this, &QelQuestAutoHud::Refresh);
  // Shows what the quest state already holds, without waiting for a change. _root is set by now,
  // so the Build inside ShowReward returns at once when this call opens the popup.
  Refresh();
  return true;
}

void QelQuestAutoHud::BuildPanel(const Panel& canvas) {
  const Panel panel = canvas.AddBox("QuestAutoHud", StoredPlace(), look::Framed(look::kDarkGround));
  _root = panel.node();
  // The stored place may come from a larger screen and lie partly outside this one.
  KeepInParent(*_root->rect);
  QelMobilePanelLayout::RaiseOverlay(*_root->rect, kPanelOrder);
  _root->Need<HudPart>();

  const Panel bar = panel.AddBox("TitleBar", Band(8, 26, 12), {.color = kClear});
  auto& drag = bar.node().Add<DragMove>();
  // The bar is the part one grips, but the whole panel moves.
  drag.target = *_root->rect;
  drag.onReleased.Add(*this, &QelQuestAutoHud::SaveLayout);
  _title = bar.AddLabel("Title", Stretched(), "Quest",
                        {.text = look::kGold, .style = FontStyle::Bold, .align = Align::Left});
  _body = panel.AddParagraph("Body", Stretched(14, 38, 14, 40), "", kLines);

  // The width leaves the corner to the resize grip. In a panel 240 wide the button spans 14 to 212
  // and the grip 214 to 236.
  const Place bottom{.min = {0, 0}, .max = {1, 0}, .pivot = {0, 0}, .pos = {14, 12}, .size = {-42, 22}};
  panel.AddButton("RewardBtn", bottom, "Reward", look::Framed(kButton, {.text = look::kGold, .size = 13}),
                  [this] { ShowReward(); });
  const Panel grip = panel.AddBox("Resize", Pinned({1, 0}, {-4, 4}, 22, 22), look::Framed({0.78f, 0.62f, 0.3f, 0.9f}));
  grip.AddLabel("Mark", Stretched(), "↘", {.text = {0.15f, 0.1f, 0.05f}, .size = 12});
  grip.node().Add<ResizeHandle>().Owner = *this;
  _root->SetActive(false);
}

void QelQuestAutoHud::BuildRewardPopup(const Panel& canvas) {
  const Panel popup = canvas.AddBox("QuestRewardPopup", Centred(340, 260), look::Framed(look::kDarkGround));
  _reward = popup.node();
  _reward->Need<WindowFrame>().dismiss = [this] { HideReward(); };
  popup.AddLabel("Title", Band(12, 24, 12), "Quest reward",
                 {.text = look::kGold, .size = 16, .style = FontStyle::Bold});
  _rewardStatus = popup.AddParagraph("Status", Band(38, 36, 12), "", {.text = kInk, .size = 13, .align = Align::Upper});
  _rewardRows = popup.AddGroup("Rows", Stretched(16, 78, 16, 52));
  popup.AddButton("Ok", Pinned({0.5f, 0}, {0, 14}, 120, 28), "OK", look::Framed(kButton, {.text = look::kGold}),
                  [this] { HideReward(); });
  _reward->SetActive(false);
}

void QelQuestAutoHud::Toggle() {
  if (!Build()) return;
  if (!_root->ActiveSelf()) return ShowProgress();
  // Keeps Refresh from opening the panel again at the next kill. Only ShowProgress takes it back.
  _userClosed = true;
  _root->SetActive(false);
  HideReward();
}

void QelQuestAutoHud::ShowProgress() {
  if (!Build()) return;
  _userClosed = false;
  _root->SetActive(true);
  _root->SetIndex(-1);
  Refresh();
}

// The screen may have changed since it was there last.
void QelQuestAutoHud::LateUpdate() {
  if (!_root || !_root->ActiveSelf()) return;
  const Vec2 room = _root->Parent()->rect->Local().size;
  // Stores the new size and compares it with the old in one step, so the work below is done only
  // after a change.
  if (std::exchange(_room, room) == room) return;
  // A stored position means that the player has moved or resized the panel, as SaveLayout writes
  // both together. Then it is only kept inside; otherwise the first place is worked out again for
  // the new room.
  Prefs::Has(kPrefX) ? KeepInParent(*_root->rect) : PlaceAtFirst(*_root->rect);
}

void QelQuestAutoHud::Refresh() {
  if (!_root) return;
  const QelQuestState& quests = QelQuestState::Current();
  const bool running = !quests.AutoUnits.empty() || !quests.AutoTitle.empty();
  // Opens the panel but does not close it: when the quest is over, it stays and says that none is
  // active.
  if (running && !_userClosed) _root->SetActive(true);
  _title->Set(quests.AutoTitle.empty() ? "Quest" : quests.AutoTitle);
  _body->Set(running ? FormatUnits(quests.AutoUnits) : "No active quest.");
  const std::string key = IsComplete(quests) ? CompletionKey(quests) : "";
  // The key is empty until the quest is complete, so the popup opens on the step from empty to a
  // key and not at later counts of the same quest. Falling back to empty lets the same quest be
  // announced again. A panel closed by the player does not hold the popup back.
  if (std::exchange(_announced, key) != key && !key.empty()) ShowReward();
}

void QelQuestAutoHud::ShowReward() {
  // Build answers true for the panel alone, so the popup is checked on its own.
  if (!Build() || !_reward) return;
  _rewardStatus->Set(IsComplete(QelQuestState::Current()) ? "Quest complete. Reward:" : "Reward for this quest:");
  FillRewardRows();
  _reward->SetActive(true);
  _reward->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*_reward->rect, kPopupOrder);
}

void QelQuestAutoHud::HideReward() {
  if (_reward) _reward->SetActive(false);
}

void QelQuestAutoHud::FillRewardRows() {
  const std::vector<QelQuestGiveItem> items = Rewards(QelQuestState::Current());
  _rewardRows.Fill(items, "", [](const Panel& rows, const QelQuestGiveItem& item, int index) {
    // Rows are 28 high and start 30 apart, so the third begins at 60.
    const Panel row = rows.AddGroup(fmt::format("Reward{}", index), Band(30.f * float(index), 28, 0));
    QelUiIcons::Put(row.AddImage("Icon", Pinned({0, 0.5f}, {0, 0}, 24, 24)), QelItemService::Icon(item.ItemId));
    row.AddLabel("Name", Stretched(30), fmt::format("{}  x{}", RewardName(item.ItemId), Grouped(item.Count)),
                 {.text = kInk, .size = 13, .align = Align::Left});
  });
  if (items.empty())
    _rewardRows.AddParagraph("Empty", Band(0, 48, 0), "Turn the quest in to receive the reward.", kLines);
}

// The panel hangs from its top, so dragging down makes it taller.
void QelQuestAutoHud::ResizeBy(Vec2 pixels) {
  constexpr float kSmallestScale = 0.01f;
  if (!_root) return;
  const auto canvas = _root->Above<Canvas>();
  // The drag comes in screen pixels and the size is in canvas units. At a scale of 2, dragging 40
  // right and 60 down adds 20 to the width and 30 to the height, the vertical sign being turned.
  // Without a canvas, or with a scale near 0, it counts as 1, which avoids dividing by zero.
  const float scale = canvas && canvas->Scale() > kSmallestScale ? canvas->Scale() : 1;
  UiRect& rect = *_root->rect;
  rect.SetSize(glm::clamp(rect.Size() + Vec2(pixels.x, -pixels.y) / scale, kSmallest, kLargest));
  KeepInParent(rect);
}

void QelQuestAutoHud::SaveLayout() {
  if (!_root) return;
  const UiRect& rect = *_root->rect;
  Prefs::SetFloat(kPrefX, rect.Pos().x);
  Prefs::SetFloat(kPrefY, rect.Pos().y);
  Prefs::SetFloat(kPrefW, rect.Size().x);
  Prefs::SetFloat(kPrefH, rect.Size().y);
  Prefs::Save();
}
