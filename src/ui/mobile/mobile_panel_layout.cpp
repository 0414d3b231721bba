/*
 * Places large windows in an upper corner and settles what is drawn above what. A docked window
 * first gets its own canvas order; then the open panels and the always-on-top elements of the same
 * HUD are raised again, so that a dialogue or tooltip ends above the window that has just opened.
 * Elements are looked up by name in the whole canvas tree, and those that aren't there are passed
 * over.
 */
#include "ui/mobile/mobile_panel_layout.h"

#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"

using namespace QelMobilePanelLayout;
using namespace QelUiGroups;

namespace {

using Ids = std::span<const std::string_view>;

constexpr std::string_view kChrome[] = {Cmd.Ka, Cmd.El, "TouchControls", "QelMobileTouch"};
constexpr std::string_view kPanels[] = {MobileInventory, Inventory.Ka, Inventory.El, VariousFrame.Ka, VariousFrame.El,
                                        MobileSkill,     SkillTree.Ka, SkillTree.El, CmdList.Ka,      CmdList.El};
constexpr std::string_view kAlwaysOnTop[] = {"NpcDialogue", "NpcTrading", "ItemTooltipHost", "PazarItemToolTip"};

bool SameId(std::string_view a, std::string_view b) { return a.size() == b.size() && EqualFold(a, b); }

// Answers many searches for one walk through the HUD, which has thousands of elements.
class Elements {
 public:
  explicit Elements(Node& root) { Add(root); }

  // The first match in tree order wins, parents before children, by node name or by UI id; null
  // when neither fits.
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

// Goes on to the topmost canvas instead of stopping at the nearest, since a raised window has a
// canvas of its own and the search would then see nothing but that window. Without a canvas it
// returns the element itself.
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

void Dock(UiRect& window, Vec2 corner, float x) {
  window.SetScale(Vec2(1)).PinTo(corner).SetPos({x, -TopReserve});
  RaisePanel(window);
  // Comes last, since RaisePanel has just made the window the last of its siblings, above the
  // dialogues and tooltips.
  RaiseOpenPanels(window.node());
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

void QelMobilePanelLayout::RaiseOverlay(UiRect& window, int sortingOrder) {
  auto& canvas = window.node().Need<Canvas>();
  canvas.ownOrder = canvas.takesHits = true;
  canvas.order = sortingOrder;
}

void QelMobilePanelLayout::RaiseInvitation(UiRect& box) {
  constexpr float kBelowTarget = 190;  // there it leaves the party, the chat and the hotkeys of a tablet free, too
  box.PinTo({0.5f, 1}).SetPos({0, -kBelowTarget});
  RaiseOverlay(box, kAboveWindows);
  box.node().Need<WindowFrame>().isQuestion = true;
}

void QelMobilePanelLayout::RaisePanel(UiRect& window) {
  RaiseOverlay(window, PanelSortAboveHud);
  window.node().SetIndex(-1);
  window.node().Need<WindowFrame>().FitToScreen();
  WindowFrame::ComeBack(&window.node());
}

float QelMobilePanelLayout::MeasureWidth(const UiRect* window) {
  if (!window) return 0;
  const float width = window->Local().size.x;
  // A measured width under 8 is too small to go by, so the set size is used: 0 measured, 300 set
  // and a scale of 0.5 give 150.
  return (width < 8 ? std::abs(window->Size().x) : width) * std::abs(window->Scale().x);
}
