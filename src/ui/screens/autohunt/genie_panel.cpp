/*
 * Builds the hunt's options window in code and ties its rows directly to the options shared with
 * the bar. The rows hold references into the options' Wire, so a tap changes it at once, and
 * Refresh makes them show values that were changed elsewhere. Slots go through the owner instead,
 * which checks and saves an assignment and then calls PaintSlot. The window's place comes from
 * where the player dragged it, from its neighbours and from its scale, all brought together in
 * ApplyPlace.
 */
#include "ui/screens/autohunt/genie_panel.h"

#include "boot/settings.h"
#include "model/autohunt/genie_options.h"
#include "ui/core/kit/text_look.h"
#include "ui/mobile/mobile_touch_controls.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/autohunt/genie_runtime.h"
#include "ui/screens/autohunt/genie_slot_view.h"

namespace {

using Options = QelGenieOptions;

constexpr float kWidth = 700, kHeight = 880, kMargin = 8;
constexpr float kGapToNeighbour = 12;
constexpr float kMostMetres = 50, kMostPercent = 100;
constexpr float kSlotSize = 84, kSlotPitch = 94;
constexpr int kSlotColumns = 4;

constexpr Look kTitle{.color = kClear, .text = look::kCaptionColor, .size = 22, .style = FontStyle::Bold};
constexpr Look kHeading = look::Bold(18, look::kCaptionColor, Align::Left);
constexpr Look kCard{.sprite = "row_normal"};

// Indexed by a flag's position in Wire.Other, so the order here has to match that of the flags.
constexpr std::string_view kOtherCaptions[QelGenieWire::OtherFlags] = {
    "HP potions left before town",
    "MP potions left before town",
    "Town when arrows run out (rogue only).",
    "Town when the party breaks up.",
    "Attack when the party leader attacks.",
    "Town when weapon durability reaches 0.",
    "Use Magic Hammer below durability 100.",
    "Use a Zever Spirit when 1 hour is left.",
    "Feed the familiar when hunger reaches 5.",
    "Basic attack off.",
    "Town if you are the last one left alive.",
    "Saved option",
};

// The strip at the top, by which the window slides sideways.
class QelGeniePanelDrag : public PointerComponent {
 public:
  Ref<QelGeniePanel> panel;

  // Keeps the distance from the finger to the window, measured where the press began, so that the
  // window doesn't jump by the way the finger went before the drag was recognised. With the press
  // at 500 and the window at -8 the grab is 508, and a finger at 450 then gives a home of -58.
  void OnBeginDrag(PointerEvent& event) { _grab = FingerX(event.pressPos) - Frame().rect->Pos().x; }
  void OnDrag(PointerEvent& event) { panel->SetHomeX(FingerX(event.pos) - _grab); }

 private:
  Node& Frame() const { return *node().Parent(); }
  float FingerX(Vec2 screen) const { return Frame().Parent()->rect->ToLocal(screen).x; }
  float _grab = 0;
};

// The leftmost edge of the windows that open at the right, in the units of `canvas`.
std::optional<float> NeighboursEdge(const UiRect& canvas) {
  std::optional<float> edge;
  for (std::string_view name : {"DesktopInventory", "SkillBook", "Group_Ka_SkillTree", "Group_El_SkillTree"}) {
    const auto window = Node::FindActive(name);
    if (!window || !window->rect) continue;
    const auto corners = window->rect->Corners();
    const float left = canvas.ToLocal({std::min(corners[0].x, corners[1].x), 0}).x;
    edge = std::min(edge.value_or(left), left);
  }
  return edge;
}

// The page starts with no height; the fitter lets it grow with the rows that are stacked in it.
Panel AddPage(const Panel& content, std::string_view name) {
  const Panel page = content.AddGroup(name, Tall(0));
  auto& stack = page.node().Add<Stack>();
  stack.spacing = 4;
  stack.controlWidth = stack.expandWidth = true;
  page.node().Add<Fitter>().height = true;
  return page;
}

}  // namespace

QelGeniePanel::QelGeniePanel()
    : CodeWindow({.name = "GenieWindow",
                  .place = Pinned({1, 1}, Vec2(-kMargin), kWidth, kHeight),
                  .layer = {.order = 880},
                  .frame = look::kWindow}),
      _homeX(-kMargin) {}

void QelGeniePanel::Open(QelGenieHud& owner, std::shared_ptr<QelGenieOptions> options) {
  // Owner and options have to be set before the base class opens the window, since Build and
  // Opened use them.
  _owner = owner;
  _opt = std::move(options);
  CodeWindow::Open();
}

void QelGeniePanel::Dismiss() {
  // Closing by the button saves just as closing by the bar's TogglePanel does.
  Close();
  _owner->SaveOptionsIfNeeded();
}

void QelGeniePanel::Opened() {
  // The options may have changed while the window was closed.
  Refresh();
  ApplyVisualScale();
}

// Wherever it is dragged, the player can walk meanwhile.
void QelGeniePanel::Update() {
  if (Window()) QelMobileTouchControls::NudgeClearOf(Window().node().rect);
}

// ---- Building

void QelGeniePanel::Build(Panel window) {
  BuildHeader(window);
  // ShowPage uses the tab's number as an index into _pages, so the captions and the pages below
  // have to keep the same order.
  _tabs.Build(
      window, At(16, 122, 668, 34), {"Attack", "Recovery", "Support", "Other"}, [this](int page) { ShowPage(page); }, 8,
      look::Sized(look::kTab, kTextSize));
  _content = window.AddList("Scroll", Stretched(16, 168, 16, 16), 8, 10);
  BuildAttack(_pages.emplace_back(AddPage(_content, "AttackPage")));
  BuildRecovery(_pages.emplace_back(AddPage(_content, "RecoveryPage")));
  BuildSupport(_pages.emplace_back(AddPage(_content, "SupportPage")));
  BuildOther(_pages.emplace_back(AddPage(_content, "OtherPage")));
  ShowPage(0);
}

void QelGeniePanel::BuildHeader(const Panel& window) {
  window.AddLabel("Title", At(0, 14, kWidth, 32), "GENIE", kTitle);
  // The strip has to be a direct child of the window, because it takes its parent for the frame
  // that it moves.
  window.AddBox("Drag", At(10, 10, kWidth - 20, 36), {.color = kClear}).node().Add<QelGeniePanelDrag>().panel = *this;
  window.AddButton("Close", Pinned({1, 1}, {-16, -12}, 36, 36), "", look::kClose, [this] { Dismiss(); });
  constexpr Look kAction = look::Sized(look::kButton, kTextSize);
  _time = window.AddLabel("Time", At(24, 50, 400, 24), TimeText(0), look::Sized(look::kLabel, kTextSize));
  window.AddButton("Start", At(16, 78, 216, 36), "Start", look::Sized(look::kMainButton, kTextSize),
                   [this] { _owner->SendStart(); });
  window.AddButton("Stop", At(242, 78, 216, 36), "Stop", kAction, [this] { _owner->SendStop(); });
  window.AddButton("Spirit", At(468, 78, 216, 36), "Spirit", kAction, [this] { _owner->UiSpirit(); });
}

void QelGeniePanel::BuildAttack(const Panel& page) {
  QelGenieWire& wire = _opt->Wire;
  AddToggle(page, "Auto attack", wire.AttackMode);
  // This one goes through the options' own getter and setter, as it isn't tied to a single flag
  // here.
  AddToggle(
      page, Tall(44), "Basic attack", [this] { return _opt->AutoRAttack(); },
      [this](bool on) { _opt->SetAutoRAttack(on); });
  AddToggle(page, "Basic attack off", wire.Other[Options::BasicAttackOff]);
  AddToggle(page, kOtherCaptions[Options::PartyLeader], wire.Other[Options::PartyLeader]);
  AddSlider(page, "Attack range", kMostMetres, wire.AttackRange);
  AddSlider(page, "Activity range", kMostMetres, wire.ActivityRange);
  AddSlots(page, "Attack skills", Options::SlotAttack, QelGenieWire::AttackSkills);
}

void QelGeniePanel::BuildRecovery(const Panel& page) {
  QelGenieWire& wire = _opt->Wire;
  AddToggle(page, "Recovery skills", wire.RecoveryMode);
  AddSlider(page, "Skill below %", kMostPercent, wire.RecoveryRate);
  AddSlots(page, "Recovery skills", Options::SlotRecovery, QelGenieWire::RecoverySkills);
  // The kind is the index of the mode and the rate, and also the offset of the slot, so these
  // three have to share one order.
  for (const auto& [kind, name] : {std::pair(Options::Hp, "HP"), {Options::Mp, "MP"}, {Options::Pet, "Pet"}}) {
    const std::string potion = fmt::format("{} potion", name);
    AddToggle(page, potion, wire.VitalMode[kind]);
    AddSlider(page, fmt::format("{} below %", name), kMostPercent, wire.VitalRate[kind]);
    AddSlots(page, potion, Options::SlotVital + int(kind), 1);
  }
}

void QelGeniePanel::BuildSupport(const Panel& page) {
  QelGenieWire& wire = _opt->Wire;
  AddToggle(page, "Assist", wire.AssistMode);
  for (int i = 0; i < QelGenieWire::AssistSkills; ++i) {
    const Panel row = page.AddGroup("Assist", Tall(68));
    // The lambdas below capture what this reference stands for, the array's element, and so remain
    // valid after this turn of the loop.
    bool& onParty = wire.AssistParty[size_t(i)];
    AddSlot(row, At(0, 0, 68, 68), Options::SlotAssist + i);
    AddToggle(
        row, Stretched(78, 12, 0, 12), "Use on party", [&onParty] { return onParty; },
        [&onParty](bool on) { onParty = on; });
  }
  AddSlots(page, "Transformation", Options::SlotTransform, 1);
  AddNumber(page, "Party password", wire.PartyPassword);
}

void QelGeniePanel::BuildOther(const Panel& page) {
  QelGenieWire& wire = _opt->Wire;
  for (size_t flag = 0; flag < wire.Other.size(); ++flag) {
    AddToggle(page, kOtherCaptions[flag], wire.Other[flag]);
    // The counts come right below the flag they belong to.
    if (flag == Options::TownWithoutHp) AddNumber(page, "HP count", wire.HpItemCount);
    if (flag == Options::TownWithoutMp) AddNumber(page, "MP count", wire.MpItemCount);
  }
}

// ---- Rows

void QelGeniePanel::AddToggle(const Panel& page, std::string_view caption, bool& flag) {
  // The reference is kept by both lambdas, so the flag has to outlive the row.
  AddToggle(
      page, Tall(44), caption, [&flag] { return flag; }, [&flag](bool on) { flag = on; });
}

// The whole row takes the tap. All are repainted, since some flags have a row on two pages.
void QelGeniePanel::AddToggle(const Panel& parent, const Place& place, std::string_view caption,
                              std::function<bool()> get, std::function<void(bool)> set) {
  // Takes a copy of get, since the original is moved into the checkbox below. The row and the
  // checkbox share this one action, which turns the stored value round and doesn't need the
  // checkbox's own.
  const auto flip = [this, get, set = std::move(set)] {
    set(!get());
    _rows.Refresh();
  };
  const Panel row(parent.AddButton("Row", place, "", look::kRow, flip).node(), *this);
  _rows.AddCheckbox(row, Stretched(10, 6, 10, 6), caption, std::move(get), [flip](bool) { flip(); });
}

void QelGeniePanel::AddSlider(const Panel& page, std::string_view caption, float max, uint8_t& value) {
  // Limits what is shown, not what is stored: a saved 0 appears as 1, and 80 metres as 50, until
  // the player moves the slider.
  const auto get = [&value, max] { return std::clamp(float(value), 1.f, max); };
  const auto set = [&value](float chosen) {
    // Fractions are cut off, so 37.9 is stored as 37.
    value = uint8_t(chosen);
    if (auto* runtime = QelGenieRuntime::Instance()) runtime->RefreshRangeDecal();
  };
  _rows.AddSlider(page.AddBox("Card", Tall(72), kCard), Stretched(14, 6, 14, 6), caption, {1, max}, get, set);
}

void QelGeniePanel::AddNumber(const Panel& page, std::string_view caption, uint16_t& value) {
  // A number that doesn't fit becomes 0 rather than the nearest limit: 70000 is stored as 0.
  const auto set = [&value](int typed) { value = typed >= 0 && typed <= UINT16_MAX ? uint16_t(typed) : 0; };
  _rows.AddNumber(
      page.AddBox("Row", Tall(44), kCard), Stretched(48, 6, 10, 6), caption, [&value] { return int(value); }, set);
}

void QelGeniePanel::AddSlots(const Panel& page, std::string_view heading, int first, int count) {
  page.AddLabel("Heading", Tall(26), heading, kHeading);
  // Rounded up so that a partly filled row gets its height: 5 slots need 2 rows, 188 in all. The
  // last of them, with i at 4, lies at column 0 of row 1, at (0, 94).
  const int rows = (count + kSlotColumns - 1) / kSlotColumns;
  const Panel grid = page.AddGroup("Slots", Tall(float(rows) * kSlotPitch));
  for (int i = 0; i < count; ++i) {
    const Vec2 corner = Vec2(i % kSlotColumns, i / kSlotColumns) * kSlotPitch;
    AddSlot(grid, At(corner.x, corner.y, kSlotSize, kSlotSize), first + i);
  }
}

void QelGeniePanel::AddSlot(const Panel& parent, const Place& place, int slot) {
  auto& view = parent.AddBox("Slot", place, look::kSlot).node().Add<QelGenieSlotView>();
  view.Bind(slot, *_owner);
  // Refresh, PaintSlot and HitSlot find the slots of all pages through this list.
  _slots.emplace_back(view);
}

// ---- Contents

void QelGeniePanel::Refresh() {
  for (const auto& view : _slots) view->SetId(_opt->ReadSlot(view->UiSlot));
  _rows.Refresh();
}

void QelGeniePanel::ShowPage(int page) {
  _tabs.Show(page);
  for (size_t i = 0; i < _pages.size(); ++i) _pages[i].node().SetActive(int(i) == page);
  // The pages differ in height, so the list has to be measured again after the change.
  if (_content) ui::Rebuild(*_content.node().rect);
}

std::string QelGeniePanel::TimeText(int hours) { return fmt::format("Time Left : {} Hour(s)", std::max(hours, 0)); }

void QelGeniePanel::SetTime(int hours) {
  // The bar may pass on the time before the window has been built.
  if (_time) _time->Set(TimeText(hours));
}

void QelGeniePanel::PaintSlot(int slot, uint32_t id) {
  // Goes through the whole list, so each view of that slot is painted.
  for (const auto& view : _slots)
    if (view->UiSlot == slot) view->SetId(id);
}

// A slot that is scrolled out of sight takes nothing.
int QelGeniePanel::HitSlot(Vec2 screen) const {
  // The content is looked at just while the window is open. Its parent is the area that shows the
  // list, so a slot that has been scrolled beyond it can't be hit.
  if (!IsOpen() || !_content.node().Parent()->rect->Contains(screen)) return -1;
  for (const auto& view : _slots)
    if (view->node().Active() && view->node().rect->Contains(screen)) return view->UiSlot;
  return -1;
}

// ---- Its place

void QelGeniePanel::SetHomeX(float x) {
  // Stored as it comes; ApplyPlace limits the place, not the home, so the window returns there
  // when a neighbour closes.
  _homeX = x;
  ApplyPlace();
}

void QelGeniePanel::SetRightInset(float inset) {
  _blockWidth = std::max(inset, 0.f);
  ApplyPlace();
}

void QelGeniePanel::ApplyVisualScale() {
  // The scale goes first, since the left limit in ApplyPlace depends on it.
  SetScale(QelSettings::GeniePanelScale);
  ApplyPlace();
}

// Whatever its home and its scale, the window stays where a finger can drag it back.
void QelGeniePanel::ApplyPlace() {
  if (!Window()) return;
  UiRect& frame = *Window().node().rect;
  const UiRect& canvas = *Window().node().Parent()->rect;
  const Rect bounds = canvas.Local();
  // The window hangs from the canvas's right edge, so x is negative further left. A home beyond
  // that edge counts as 0.
  float x = std::min(_homeX, 0.f);
  // A neighbour that is found counts before the reported width. In a canvas 1600 wide whose local
  // right edge is 800, a neighbour at 300 gives 300 - 12 - 800 = -512. With none found, a reported
  // width of 400 gives -408.
  if (const auto edge = NeighboursEdge(canvas))
    x = std::min(x, *edge - kGapToNeighbour - bounds.Max().x);
  else if (_blockWidth > kMargin)
    x = std::min(x, -kMargin - _blockWidth);
  // The left limit comes last and so wins over the gap to the neighbour. At scale 1 in a canvas
  // 1600 wide it is 700 + 8 - 1600 = -892, which leaves a margin of 8 at the left.
  frame.SetPos({std::max(x, kWidth * frame.Scale().x + kMargin - bounds.size.x), -kMargin});
}
