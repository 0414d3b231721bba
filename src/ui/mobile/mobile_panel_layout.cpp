#include "ui/mobile/mobile_panel_layout.h"

#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/status/character_hud.h"

using namespace QelMobilePanelLayout;

namespace {

using Ids = std::span<const std::string_view>;

constexpr std::string_view kChrome[] = {"Group_Ka_Cmd", "Group_El_Cmd", "TouchControls", "QelMobileTouch"};
constexpr std::string_view kPanels[] = {"Group_Mobile_Inventory", "Group_Ka_Inventory",    "Group_El_Inventory",
                                        "Group_Ka_VariousFrame",  "Group_El_VariousFrame", "Group_Mobile_Skill",
                                        "Group_Ka_SkillTree",     "Group_El_SkillTree",    "Group_Ka_CmdList",
                                        "Group_El_CmdList"};
constexpr std::string_view kAlwaysOnTop[] = {"NpcDialogue", "NpcTrading", "ItemTooltipHost", "PazarItemToolTip"};
constexpr std::string_view kLeftWindows[] = {"Group_Ka_VariousFrame", "Group_El_VariousFrame"};
constexpr std::string_view kRightWindows[] = {
    "Group_Mobile_Inventory", "Group_Ka_Inventory",   "Group_El_Inventory",     "Group_Mobile_Skill",
    "Group_Ka_SkillTree",     "Group_El_SkillTree",   "Group_Ka_Transaction",   "Group_El_Transaction",
    "Group_Ka_Warehouse",     "Group_El_Warehouse",   "Group_Co_NpcTrading",    "NpcTrading",
    "Group_Co_PieceChange",   "Group_Co_ItemUpgrade", "Group_Co_MagicAnvilNpc", "Group_Co_MagicAnvilTaki",
    "Group_Co_TradeInventory"};
constexpr int kStickUnderLetters = 10;

Ref<UiRect> hudFront;  // the left window that lies above the HUD

Ref<Node> FindByIdOrName(Node& root, std::string_view id) { return FindElement(root, id, {.by = By::IdOrName}); }
UiRect* IfOpen(Ref<Node> window) { return window && window->Active() ? window->rect : nullptr; }

bool SameId(std::string_view a, std::string_view b) { return a.size() == b.size() && EqualFold(a, b); }

// Answers many searches like FindByIdOrName's for one walk through the HUD, which has thousands of elements.
class Elements {
 public:
  explicit Elements(Node& root) { Add(root); }

  Ref<Node> Find(std::string_view key) const {
    for (const Entry& entry : _entries)
      if (SameId(entry.name, key) || SameId(entry.id, key)) return *entry.node;
    return nullptr;
  }

 private:
  struct Entry {
    Node* node;
    std::string_view name;
    std::string_view id;
  };

  void Add(Node& node) {
    const auto tag = node.Get<QelUiElement>();
    _entries.push_back({.node = &node, .name = node.Name(), .id = tag ? std::string_view(tag->id) : ""});
    for (Node* child : node.Children()) Add(*child);
  }

  std::vector<Entry> _entries;
};

Node& CanvasRoot(Node& any) {
  Node* root = &any;
  for (Node* node = &any; node; node = node->Parent())
    if (node->Get<Canvas>()) root = node;
  return *root;
}

void RaiseNamed(const Elements& hud, Ids ids) {
  for (std::string_view id : ids)
    if (auto found = hud.Find(id)) found->SetIndex(-1);
}

UiRect* FirstActive(const Elements& hud, Ids ids) {
  for (std::string_view id : ids)
    if (UiRect* window = IfOpen(hud.Find(id))) return window;
  return nullptr;
}

UiRect* AsActiveId(Node& window, Ids ids) {
  const auto tag = window.Get<QelUiElement>();
  const auto fits = [&](std::string_view id) { return SameId(window.Name(), id) || (tag && SameId(tag->id, id)); };
  const bool listed = std::ranges::any_of(ids, fits);
  return listed ? IfOpen(window) : nullptr;
}

UiRect* FindOverlayPanel(std::string_view rootName, std::string_view panelName) {
  UiRect* found = nullptr;
  All<Canvas>([&](Canvas& canvas) {
    if (found || !canvas.node().Named(rootName)) return;
    auto panel = QelSafeArea::Find(canvas.node(), panelName);
    found = IfOpen(panel ? panel : FindByIdOrName(canvas.node(), panelName));
  });
  return found;
}

UiRect* LeftWindow(const Elements& hud, Node& asker) {
  if (UiRect* window = FirstActive(hud, kLeftWindows)) return window;
  if (UiRect* window = AsActiveId(asker, kLeftWindows)) return window;
  return FindOverlayPanel("CharacterInfo", "CharacterInfoPanel");
}

UiRect* RightWindow(const Elements& hud) {
  if (UiRect* window = FirstActive(hud, kRightWindows)) return window;
  if (UiRect* bag = IfOpen(hud.Find("DesktopInventory"))) return bag;
  return FindOverlayPanel("Equipment", "EquipmentPanel");
}

// The mail and the character book move the chat themselves, and still need the room when another window comes or goes.
void DodgeChat(const UiRect* left) {
  if (auto* chat = QelChatHud::Instance()) chat->SetShiftedForLeftPanel(left != nullptr, MeasureWidth(left));
  if (auto* letters = QelLetterHud::Instance()) letters->HoldChat();
  if (auto* book = QelCharacterHud::Instance()) book->HoldChat();
}

void DodgeHotkeys(const Elements& hud) {
  auto* bar = QelHotkeyHud::Instance();
  if (!bar) return;
  if (const UiRect* right = RightWindow(hud)) return bar->SetShiftedForRightPanel(true, MeasureWidth(right));
  bar->ClearForWindow(IfOpen(hud.Find("SkillBook")));
}

void SetHudFront(UiRect* window) {
  if (hudFront && hudFront != window) ApplyPanelSort(*hudFront, false);
  hudFront = window;
  if (window) RaisePanel(*window);
}

void Dock(UiRect& window, Vec2 corner, float x) {
  window.SetScale(Vec2(1)).PinTo(corner).SetPos({x, -TopReserve});
  window.node().SetIndex(-1);
  RaiseOpenPanels(window.node());
  RefreshHudDodge(window.node());
}

}  // namespace

void QelMobilePanelLayout::PinLeft(UiRect& window) { Dock(window, {0, 1}, SidePad); }
void QelMobilePanelLayout::PinRight(UiRect& window) { Dock(window, {1, 1}, -SidePad); }

void QelMobilePanelLayout::RaiseChrome(Node& any) { RaiseNamed(Elements(CanvasRoot(any)), kChrome); }

void QelMobilePanelLayout::RaiseOpenPanels(Node& any) {
  const Elements hud(CanvasRoot(any));
  for (std::string_view id : kPanels)
    if (auto panel = hud.Find(id); panel && panel->Active()) panel->SetIndex(-1);
  RaiseNamed(hud, kAlwaysOnTop);
}

void QelMobilePanelLayout::RefreshHudDodge(Node& any) {
  const Elements hud(CanvasRoot(any));
  UiRect* left = LeftWindow(hud, any);
  DodgeChat(left);
  if (auto* letters = QelLetterHud::Instance(); letters && letters->IsOpen())
    QelQelmExportMoveController::SetSortOrder(kStickUnderLetters);
  else
    QelQelmExportMoveController::SetSortUnderHud(left != nullptr);
  QelQelmExportChatNew::SetSortUnderHud(left != nullptr);
  SetHudFront(left);
  DodgeHotkeys(hud);
}

void QelMobilePanelLayout::RaiseOverlay(UiRect& window, int sortingOrder) {
  auto& canvas = window.node().Need<Canvas>();
  canvas.SetEnabled(true);  // the dodge may have switched it off
  canvas.ownOrder = canvas.takesHits = true;
  canvas.order = sortingOrder;
}

void QelMobilePanelLayout::RaisePanel(UiRect& window) {
  ApplyPanelSort(window, true);
  window.node().SetIndex(-1);
}

void QelMobilePanelLayout::ApplyPanelSort(UiRect& window, bool front) {
  if (front) return RaiseOverlay(window, PanelSortAboveHud);
  if (auto canvas = window.node().Get<Canvas>()) {
    canvas->ownOrder = false;
    canvas->SetEnabled(false);
  }
}

float QelMobilePanelLayout::MeasureWidth(const UiRect* window) {
  if (!window) return 0;
  const float width = window->Local().size.x;
  return (width < 8 ? std::abs(window->Size().x) : width) * std::abs(window->Scale().x);
}
