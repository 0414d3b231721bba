/*
 * Runs the skills panel: its tabs, slots, point buttons and reset confirmation. WireOnce connects
 * the layout's parts, and Show or a change of the player calls Rebuild, which reads the lists and
 * counts and hands on to RefreshSlots to fill the slots from _tab and _page. A tap on a slot comes
 * back to the panel as OnSlotSelected, and a press on a point button reaches SkillPoints through
 * GivePoint. The layout reaches fields and methods by the names listed in the Fields methods.
 */
#include "ui/screens/skills/ui_skills.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_row.h"
#include "model/units/player_state.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/rect_grab.h"
#include "ui/core/kit/window_frame.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/skills/skill_drag.h"
#include "ui/screens/skills/skill_icon_source.h"
#include "ui/screens/skills/skill_points.h"

namespace {

// The root itself, then level by level.
template <class Test>
Ref<Node> FindBreadthFirst(Node& root, Test test) {
  std::vector<Node*> queue{&root};
  for (size_t next = 0; next < queue.size(); ++next) {
    // The reference is to the node and not to the queue's element, so it outlives the insert
    // below, which may move the queue's memory.
    Node& candidate = *queue[next];
    if (test(candidate)) return candidate;
    queue.insert(queue.end(), candidate.Children().begin(), candidate.Children().end());
  }
  return nullptr;
}

Ref<Node> FindDeep(Node& root, std::string_view name) {
  return FindBreadthFirst(root, [&](Node& candidate) { return candidate.Named(name); });
}

void WireButton(Node& root, std::string_view name, Component& owner, std::function<void()> action) {
  const auto isIt = [&](Node& other) { return &other != &root && other.Named(name) && other.Get<Button>(); };
  if (const auto button = FindBreadthFirst(root, isIt)) OnClick(*button, owner, std::move(action));
}

// Makes it a button that doesn't show being pressed, unless it is one.
void WireAsButton(Node& element, Component& owner, std::function<void()> action) {
  if (!element.Get<Button>()) element.Add<Button>().look.kind = ButtonLook::Kind::None;
  OnClick(element, owner, std::move(action));
}

void WriteAt(const std::vector<Ref<Text>>& labels, size_t index, std::string_view text) {
  if (index < labels.size()) SetText(labels[index], text);
}

// "Toggle (3)" has the number 3.
std::optional<int> NumberInParentheses(std::string_view name) {
  // "Toggle (3)" has its parentheses at 7 and 9, so one character from 8 is parsed. Without an
  // opening one the second search starts at npos and finds nothing.
  const size_t open = name.find('('), close = name.find(')', open);
  return close == name.npos ? std::nullopt : Parse<int>(name.substr(open + 1, close - open - 1));
}

std::shared_ptr<Sprite> SpriteOf(const QelSkillRow& skill) {
  const auto icon = SkillIconSource::IconOf(skill, true);
  return icon ? Sprite::Make(icon) : nullptr;
}

}  // namespace

// ---- The panel

void UISkills::Created() {
  WireOnce();
  QelPlayerState::Current().Changed.Set(*this, [this] {
    // A hidden panel can skip the work, since Show rebuilds it.
    if (IsVisible()) Rebuild();
  });
}

void UISkills::WireOnce() {
  // panel is tested first: while it is missing, _wired stays false and the next Show tries again.
  if (!panel || std::exchange(_wired, true)) return;
  constexpr Vec2 kRightMiddle{1, 0.5f};
  if (panel->rect) panel->rect->PinTo(kRightMiddle).SetPos({-16, 0});
  WireSlots();
  WireTabs();
  WireButtons();
  if (const auto value = FindDeep(node(), "PointValue")) _pointValue = value->Get<Text>();
  for (const Ref<Node>& hidden : {newPointsAva, masterGO, skillUnlock, FindDeep(node(), "Templates")})
    SetActive(hidden, false);
}

void UISkills::WireSlots() {
  for (const Ref<UISkillSlot>& slot : skillbars) {
    if (!slot) continue;
    // A slot's place on the page is its node's name read as a number. With another name or a
    // number out of range it is still set up, but RefreshSlots won't fill it.
    const int number = Parse<int>(slot->node().Name()).value_or(-1);
    if (number >= 0 && number < SlotsPerPage) _orderedSlots[size_t(number)] = slot;
    slot->Setup(*this);
  }
}

void UISkills::WireTabs() {
  const auto strip = FindDeep(node(), "Buttons Group");
  if (!strip) return;
  auto& group = strip->Need<ToggleGroup>();
  group.allowNone = false;
  strip->Each<Toggle>([&](Toggle& toggle) {
    // "Toggle (1)" becomes tab 0. A toggle without a number counts as 0 and is left out of the
    // tabs.
    const int number = NumberInParentheses(toggle.node().Name()).value_or(0);
    if (number < 1 || number > kSkillTabs) return;
    _tabs[size_t(number - 1)] = toggle;
    // Set before the handler is added, so that wiring doesn't call SelectTree.
    toggle.SetSilently(number == 1);
    toggle.group = group;
    toggle.onChange.Add(*this, [=, this](bool on) {
      if (on) SelectTree(number - 1);
    });
  });
}

void UISkills::WireButtons() {
  _resetConfirm = FindDeep(node(), "Sifirla");
  WireButton(node(), "ButtonClose", *this, [this] { Hide(); });
  WireButton(node(), "ResetSkillsButton", *this, [this] { SetActive(_resetConfirm, true); });
  // Searched below the confirmation, so that a "no" elsewhere in the panel isn't wired instead.
  if (_resetConfirm) WireButton(*_resetConfirm, "no", *this, [this] { SetActive(_resetConfirm, false); });
  panel->Each<GiveStatsDuringTouch>([this](GiveStatsDuringTouch& button) { button.owner = *this; });
  for (std::string_view row : {"SkillPoint1", "SkillPoint2", "SkillPoint3", "SkillPointMaster"}) WirePointRow(row);
  if (newPointsAva) WireAsButton(*newPointsAva, *this, [this] { SetActive(newPointsAva, false); });
}

void UISkills::WirePointRow(std::string_view name) {
  const auto row = FindDeep(node(), name);
  if (!row) return;
  const auto button = row->Below<Button>();
  if (button && button->node().Get<GiveStatsDuringTouch>()) return;  // it spends points itself
  WireAsButton(button ? button->node() : *row, *this, [this] { ToggleGivePoints(); });
}

bool UISkills::IsVisible() const { return panel && panel->ActiveSelf(); }

void UISkills::Show() {
  WireOnce();
  SetActive(panel, true);
  _page = _tab = 0;
  Rebuild();
  SetActive(newPointsAva, SkillPoints::Free() > 0);
  if (panel) panel->Need<WindowFrame>();
}

void UISkills::Hide() {
  for (const Ref<Node>& part : {panel, _resetConfirm, newPointsAva, masterGO}) SetActive(part, false);
  QelSkillDrag::End();
}

void UISkills::TogglePanel() {
  if (WindowFrame::ComeBack(panel.get())) return;
  IsVisible() ? Hide() : Show();
}

void UISkills::ToggleGivePoints() {
  if (!newPointsAva) return;
  const bool opens = !newPointsAva->ActiveSelf();
  newPointsAva->SetActive(opens && SkillPoints::Free() > 0);
  if (opens && SkillPoints::Free() == 0) QelMsgBus::System("There's no remaining skill point.");
}

void UISkills::Rebuild() {
  const QelPlayerState& player = QelPlayerState::Current();
  _skills = ClassSkillList::ForPanel(player);
  const auto names = ClassSkillList::TreeNames(QelSkillClassGate::EventClassId(player.ClassId));
  for (size_t tab = 0; tab < _tabs.size(); ++tab) {
    if (!_tabs[tab]) continue;
    _tabs[tab]->node().SetActive(true);
    // Tab 0 has no tree behind it, so tab 1 takes names[0] and tab 4 takes names[3].
    SetText(_tabs[tab]->node().Below<Text>(), tab == 0 ? "Basic Skill" : names[tab - 1]);
  }
  for (const Ref<Text>& label : {_pointValue, skillExperienceText}) SetText(label, std::to_string(SkillPoints::Free()));
  for (size_t tree = 0; tree < names.size(); ++tree) {
    WriteAt(StatPoints, tree, std::to_string(SkillPoints::InTree(int(tree))));
    WriteAt(TreeNames, tree, names[tree]);
    WriteAt(TreeNamesPanel, tree, names[tree]);
    WriteAt(TreeNamesButons, tree, fmt::format("{} +", names[tree]));
  }
  // Spending the last point closes the hint. Rebuild doesn't open it; Show and ToggleGivePoints do
  // that.
  if (SkillPoints::Free() == 0) SetActive(newPointsAva, false);
  SetActive(masterGO, false);
  RefreshSlots();
}

void UISkills::RefreshSlots() {
  // SelectTree stores its number unchecked, and the layout can call it, so the clamp keeps the
  // array accesses in range.
  const int tab = std::clamp(_tab, 0, kSkillTabs - 1);
  const std::vector<ListedSkill>& list = _skills[size_t(tab)];
  int index = _page * SlotsPerPage, slots = 0;
  for (const Ref<UISkillSlot>& slot : _orderedSlots) {
    // index advances before the check for a missing slot, so the others keep their entries: with
    // slot 2 missing, slot 3 of page 0 still shows entry 3.
    const ListedSkill listed = ClassSkillList::EntryAt(list, index++);
    if (!slot) continue;
    slot->SetSkill(listed, ogrenilmedi);
    ++slots;
  }
  // Needed when code chose the tab, as Show does; after a tap the toggle is on already.
  if (const auto toggle = _tabs[size_t(tab)]; toggle && !toggle->IsOn()) toggle->SetSilently(true);
  LogInfo("[Skill] tab={} skills={} slots={}", tab, list.size(), slots);
}

void UISkills::ShowPanel(int tab) {
  if (tab < 0 || tab >= kSkillTabs) return;
  // A toggle that is off doesn't choose its tab, so a call made as it is switched off changes
  // nothing. A tab without a toggle can still be chosen.
  if (const auto toggle = _tabs[size_t(tab)]; !toggle || toggle->IsOn()) SelectTree(tab);
}

void UISkills::SelectTree(int tab) {
  // Another tab starts at its first page; the same tab again keeps the page.
  if (std::exchange(_tab, tab) != tab) _page = 0;
  RefreshSlots();
}

void UISkills::ChangeSayfa(bool forward) {
  const int last = ClassSkillList::LastPage(_skills[size_t(std::clamp(_tab, 0, kSkillTabs - 1))], SlotsPerPage);
  const int page = std::clamp(_page + (forward ? 1 : -1), 0, last);
  if (std::exchange(_page, page) != page) RefreshSlots();
}

void UISkills::GivePoint(int tree) { SkillPoints::Give(tree); }

void UISkills::SkillReset() { SkillPoints::RequestReset(); }

void UISkills::ShowMasterReqs() { SetActive(masterGO, false); }

void UISkills::OnSlotSelected(const QelSkillRow& skill) {
  const std::string mana = skill.iExhaustMSP >= 1 ? fmt::format(", MP {}", skill.iExhaustMSP) : "";
  // A skill of level 10 with 50 mana begins "Name   (Lv 10, MP 50)"; below 1 the mana part drops
  // out. Item costs follow on lines of their own, and empty ones add no line.
  std::string text = fmt::format("{}   (Lv {}{})\n{}", skill.szName, skill.iNeedLevel, mana, skill.BuildInfoText());
  for (const std::string& cost : {QelSkillRow::ItemCostText(skill.dwExhaustItem, skill.iExhaustItemCount1),
                                  QelSkillRow::ItemCostText(skill.dwExhaustItem2, skill.iExhaustItemCount2),
                                  QelSkillRow::ItemCostText(skill.dwNeedItem, 1)})
    if (!cost.empty()) text += "\n" + cost;
  SetText(tooltipText, text);
}

void UISkills::Fields(FieldList& f) {
  // The strings are the names that the layout knows, so they must stay as they are even when a
  // member is renamed.
  f("panel", &UISkills::panel)("newPointsAva", &UISkills::newPointsAva);
  f("skillUnlock", &UISkills::skillUnlock)("masterGO", &UISkills::masterGO);
  f("skillbars", &UISkills::skillbars)("ogrenilmedi", &UISkills::ogrenilmedi);
  f("skillExperienceText", &UISkills::skillExperienceText)("tooltipText", &UISkills::tooltipText);
  f("TreeNames", &UISkills::TreeNames)("TreeNamesPanel", &UISkills::TreeNamesPanel);
  f("TreeNamesButons", &UISkills::TreeNamesButons)("StatPoints", &UISkills::StatPoints);
  f.Call<&UISkills::ShowPanel>("ShowPanel");
  f.Call<&UISkills::SelectTree>("SelectTree");
  f.Call<&UISkills::ChangeSayfa>("ChangeSayfa");
  f.Call<&UISkills::SkillReset>("SkillReset");
  f.Call<&UISkills::ShowMasterReqs>("ShowMasterReqs");
  f.Call<&UISkills::ShowUnlockSkill>("ShowUnlockSkill");
  f.Call<&UISkills::UnlockItem>("UnlockItem");
}

// ---- Its slots

void UISkillSlot::Setup(UISkills& panel) {
  if (!button) button = node().Get<Button>();
  if (!image) image = node().Get<Image>();
  if (!dragAndDropable) dragAndDropable = node().Get<UIDragAndDropable>();
  if (!button) return;
  OnClick(button->node(), panel, [this, &panel] {
    // _skill is read at the tap, so the handler wired once serves whatever skill the slot holds by
    // then.
    if (_skill) panel.OnSlotSelected(*_skill);
  });
}

void UISkillSlot::SetSkill(const ListedSkill& listed, const std::shared_ptr<Sprite>& locked) {
  constexpr float kLockedAlpha = 0.55f;
  _skill = listed.skill;
  if (_skill) node().SetActive(true);
  if (image) {
    // No skill means no picture. One that isn't usable gets the locked picture, or its own when
    // there is no locked one, and is dimmed to 0.55.
    image->sprite = !_skill ? nullptr : listed.usable || !locked ? SpriteOf(*_skill) : locked;
    image->color = kWhite.WithAlpha(listed.usable ? 1 : kLockedAlpha);
    image->SetEnabled(bool(image->sprite));
  }
  SetText(descriptionText, _skill ? _skill->szName : "");
  if (descriptionText && _skill) descriptionText->SetEnabled(true);
  SetActive(SkillLocked, false);
  // The dragable flag can keep even a usable skill from being picked here.
  if (dragAndDropable)
    dragAndDropable->node().Need<SkillIconSource>().Hold(_skill, listed.usable && dragAndDropable->dragable);
}

void UISkillSlot::Fields(FieldList& f) {
  f("image", &UISkillSlot::image)("button", &UISkillSlot::button);
  f("descriptionText", &UISkillSlot::descriptionText)("SkillLocked", &UISkillSlot::SkillLocked);
  f("dragAndDropable", &UISkillSlot::dragAndDropable);
}

void UIDragAndDropable::Fields(FieldList& f) { f("dragable", &UIDragAndDropable::dragable); }

// ---- Its point buttons and companions

void GiveStatsDuringTouch::OnPointerDown(PointerEvent&) {
  _touchedAt = Clock::Real();
  // Zero makes the first repeat come as soon as 0.45 s have passed.
  _untilRepeat = 0;
  Give();
}

void GiveStatsDuringTouch::OnPointerUp(PointerEvent&) { _touchedAt.reset(); }

// Without this, a button hidden under the finger would go on spending when it is shown again.
void GiveStatsDuringTouch::Disabled() { _touchedAt.reset(); }

// A finger that was lifted in a long frame has been heard of by now.
void GiveStatsDuringTouch::LateUpdate() {
  constexpr double kFirstRepeat = 0.45, kBetweenRepeats = 0.12;
  if (!_touchedAt || Clock::Real() - *_touchedAt < kFirstRepeat) return;
  _untilRepeat -= Clock::RealDelta();
  if (_untilRepeat > 0) return;
  // Set anew rather than added to, so overshot time is dropped and a frame gives at most one
  // point. At 0.05 s a frame the repeats come on the third frame: 0.12 falls to 0.07, to 0.02,
  // then below zero.
  _untilRepeat = kBetweenRepeats;
  Give();
}

void GiveStatsDuringTouch::Give() {
  // attributeType is the tree, 0 to 3; SkillPoints::Give refuses other numbers.
  if (isSkill && owner) owner->GivePoint(attributeType);
}

void GiveStatsDuringTouch::Fields(FieldList& f) {
  f("isSkill", &GiveStatsDuringTouch::isSkill)("attributeType", &GiveStatsDuringTouch::attributeType);
}

void UIKeepInScreen::Update() {
  UiRect* rect = node().rect;
  const UiRect* parent = rect ? ParentRect(*rect) : nullptr;
  if (!parent) return;
  const Vec2 size = rect->Local().size * rect->Scale(), room = parent->Local().size;
  // A rectangle larger than its parent can't fit and is left alone: 400 wide at scale 1.5 takes
  // 600 and isn't moved in a room of 500.
  if (size.x <= room.x && size.y <= room.y) KeepInParent(*rect);
}

void SkillsTemplates::Fields(FieldList& f) {
  f.Call<&SkillsTemplates::Ignore>("selectTemplate");
  f.Call<&SkillsTemplates::Ignore>("saveTemplate");
}

void TranslateMyText::Fields(FieldList& f) {
  f("key", &TranslateMyText::key);
  f.Call<&TranslateMyText::Translate>("Translate");
}
