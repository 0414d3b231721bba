/*
 * Fits the elements of a skill tree layout to a class and fills its tooltip. Elements are found by
 * ids built from class keys, so the key arrays and the ids in the layouts must agree. KeyOf turns
 * a class id into a place in both arrays; ShowHeaders and ShowTabButtons show what belongs to that
 * place and hide the rest. ShowTooltip switches its lines on or off, then fills them, then sets
 * the soul icons below the info text.
 */
#include "ui/screens/skills/skill_tree_elements.h"

#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_row.h"
#include "model/skills/skill_soul.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/ui_icons.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/uif_builder.h"

namespace SkillTreeElements {
namespace {

// In the same order as kClassKeys, since KeyOf indexes both.
constexpr std::string_view kMasterKeys[] = {"Berserker Hero", "Shadow Bane", "Elemental Lord", "Shadow Tovrik",
                                            "Blade Master",   "kasar hood",  "Arc Mage",       "Paladin"};
constexpr std::string_view kInfo = "string_info", kSoulRow = "SkillSoulIcons";
constexpr size_t kFamilies = 4;
constexpr int kClassTabs = 3, kMasterTab = 4;

// The place of a novice or a master in the two lists of keys.
size_t KeyOf(uint16_t classId) {
  // A class id of 200 or more in family 2 gives 2 - 1 + 4 = 5, the keys "ranger" and "kasar hood".
  // The family must be 1 to 4: with 0 the subtraction would wrap round, so callers test the job
  // first.
  return size_t(QelSkillClassGate::GetJobFamily(classId)) - 1 + (classId < 200 ? 0 : kFamilies);
}

bool HasOwnHeader(int job) { return job >= 5 && job <= 12; }

void MakeReadable(Text& text) {
  text.SetEnabled(true);
  text.color = QelUifBuilder::MakeReadableTextColor(text.color);
}

void ShowWithTexts(Node& root, std::string_view id, bool visible) {
  const auto element = FindElement(root, id);
  if (!element) return;
  element->SetActive(visible);
  if (!visible) return;
  // Texts inside may be switched off on their own, and activating the element alone would not
  // bring them back. For hiding, the element is enough.
  element->Each<Text>([](Text& text) {
    text.node().SetActive(true);
    MakeReadable(text);
  });
}

void ShowTabHeaders(Node& root, std::string_view key, bool visible) {
  for (int tab = 0; tab < kClassTabs; ++tab) ShowWithTexts(root, fmt::format("img_{}_{}", key, tab), visible);
}

void ShowTabButton(Node& root, std::string_view id, bool pressed) {
  ShowWithTexts(root, id, true);
  if (const auto button = FindElement<Button>(root, id)) {
    button->interactable = true;
    button->look.normal = pressed ? Color{0.75f, 0.75f, 0.75f, 1} : kWhite;
  }
}

void ShowLine(Node& root, std::string_view id, std::string_view text) {
  SetText(root, id, text);
  SetVisible(root, id, !text.empty());
}

std::string ManaText(const QelSkillRow& skill) {
  // A negative bonus counts as none, and the division rounds down: 50 mana with 15 percent saved
  // shows 42. A cost below 1 leaves the text empty.
  const int64_t saved = std::max(QelSkillSoul::Bonus(skill).MpPercent, 0);
  const int64_t cost = skill.iExhaustMSP * (100 - saved) / 100;
  return cost < 1 ? "" : std::to_string(cost);
}

// Answers the height that the text takes.
float GrowInfo(Node& info) {
  constexpr float kWithoutText = 46;
  const auto text = info.Get<Text>();
  if (!text) return kWithoutText;
  text->wrap = true;
  text->cut = false;
  const Vec2 size = info.rect->Local().size;
  const float wanted = text->Preferred(size.x).y;
  // The rectangle grows but doesn't shrink: a text that needs 60 raises a height of 46 to 60, and
  // a shorter one later leaves it there. The text's own need is what is returned, so the soul
  // icons sit right under the text.
  info.rect->SetLength(Axis::Y, std::max(size.y, wanted));
  return wanted;
}

void ShowSoulIcons(Node& info, const QelSkillRow& skill, float below) {
  constexpr float kIconSize = 16, kPitch = 18;
  // This is the row of the skill shown before; left in place, it would lie under the new one.
  if (const auto old = info.Child(kSoulRow)) Destroy(*old);
  Panel row;
  for (const QelSkillSoulGem& gem : QelSkillSoul::CopySocketGems(skill)) {
    const auto icon = QelUiIcons::GetSoulIcon(gem.Icon);
    if (!icon) continue;
    if (!row) row = Panel(info, *info.rect).AddGroup(kSoulRow, At(0, below + 2, 200, kIconSize));
    // Placed by the number of icons already in the row, 18 apart, so a gem without a picture
    // leaves no gap.
    row.AddImage("icon", At(kPitch * float(row.node().Children().size()), 0, kIconSize, kIconSize), icon);
  }
}

void SwitchOff(Graphic& graphic) {
  graphic.hit = false;
  graphic.SetEnabled(false);
}

}  // namespace

void SetVisible(Node& root, std::string_view id, bool visible) {
  const auto element = FindElement(root, id);
  if (!element) return;
  element->SetActive(visible);
  if (const auto text = element->Get<Text>(); text && visible) MakeReadable(*text);
}

void SetText(Node& root, std::string_view id, std::string_view text) {
  const auto label = FindElement<Text>(root, id);
  if (!label) return;
  label->Set(text);
  QelUifBuilder::EnsureTextOutline(*label);
  label->color = QelUifBuilder::MakeReadableTextColor(label->color);
}

void ShowHeaders(Node& root, uint16_t classId) {
  const int job = classId % 100;
  const bool master = HasOwnHeader(job) && QelSkillClassGate::IsMasterJob(job);
  const std::string_view classKey = HasOwnHeader(job) ? kClassKeys[KeyOf(classId)] : "public";
  const std::string_view headerKey = master ? kMasterKeys[KeyOf(classId)] : classKey;
  // A master shows a title image of its own but the tab headers of its class key, so the two keys
  // are compared separately. A job outside 5 to 12 has "public" for both.
  const auto show = [&](std::string_view key) {
    ShowWithTexts(root, fmt::format("img_{}", key), key == headerKey);
    ShowTabHeaders(root, key, key == classKey);
  };
  std::ranges::for_each(kClassKeys, show);
  std::ranges::for_each(kMasterKeys, show);
  show("public");
  ShowWithTexts(root, "img_master", master);
}

void ShowTabButtons(Node& root, uint16_t classId, int chosenTab) {
  const int job = classId % 100;
  const bool hasTabs = HasOwnHeader(job) || QelSkillClassGate::IsMasterJob(job);
  for (size_t key = 0; key < std::size(kClassKeys); ++key) {
    for (int tab = 0; tab < kClassTabs; ++tab) {
      const std::string id = fmt::format("btn_{}{}", kClassKeys[key], tab);
      // hasTabs is tested first, because KeyOf needs a job that belongs to a family.
      if (hasTabs && key == KeyOf(classId))
        ShowTabButton(root, id, chosenTab == tab + 1);
      else
        SetVisible(root, id, false);
    }
    if (key < kFamilies) SetVisible(root, fmt::format("btn_{}{}", kClassKeys[key], kClassTabs), false);
  }
  ShowTabButton(root, "btn_public", chosenTab == 0);
  ShowTabButton(root, "btn_master", chosenTab == kMasterTab);
}

void ShowTooltip(Node& root, const QelSkillRow* skill) {
  // This comes before the filling, since ShowLine hides again the item lines that turn out empty.
  // The soul icons are children of string_info and vanish with it.
  for (std::string_view id : {"string_info", "caption_level", "string_skill_point", "caption_mp", "string_skill_mp",
                              "string_skill_item0", "string_skill_item1", "string_skill_item2"})
    SetVisible(root, id, skill != nullptr);
  if (!skill) return;
  SetText(root, kInfo, skill->BuildInfoText());
  SetText(root, "string_skill_mp", ManaText(*skill));
  SetText(root, "string_skill_point", std::to_string(skill->iNeedLevel));
  ShowLine(root, "string_skill_item0", QelSkillRow::ItemCostText(skill->dwExhaustItem, skill->iExhaustItemCount1));
  ShowLine(root, "string_skill_item1", QelSkillRow::ItemCostText(skill->dwExhaustItem2, skill->iExhaustItemCount2));
  ShowLine(root, "string_skill_item2", QelSkillRow::ItemCostText(skill->dwNeedItem, 1));
  if (const auto info = FindElement(root, kInfo); info && info->rect) ShowSoulIcons(*info, *skill, GrowInfo(*info));
}

// Layouts may have several areas of one number: the largest is the slot.
Node* PrepareSlotArea(Node& root, int slot) {
  auto areas = FindElements(root, std::to_string(slot), {.fold = Case::Exact});
  std::erase_if(
      areas, [](auto& area) { return !area->rect || !EqualFold(area->template Get<QelUiElement>()->uiType, "area"); });
  if (areas.empty()) return nullptr;
  const auto surface = [](const Ref<Node>& area) { return area->rect->Local().size.x * area->rect->Local().size.y; };
  // The graphics of the smaller areas go too, and so does an icon put into the slot earlier, which
  // the caller has to switch on again.
  for (const Ref<Node>& area : areas) area->Each<Graphic>(SwitchOff);
  Node& largest = **std::ranges::max_element(areas, {}, surface);
  largest.SetIndex(-1);
  return &largest;
}

}  // namespace SkillTreeElements
