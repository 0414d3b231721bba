/*
 * Keeps one set of cells and labels attached to whichever root of the inventory is active, and
 * paints them from the player's state. Bind builds and wires the roots, and Show closes the others
 * and opens the desktop window. Rebind forgets the bound root and repaints; Refresh then has
 * EnsureSlots attach cells and labels again before anything is painted. Refresh does nothing while
 * no root is visible, so a root must be activated before Rebind is called.
 */
#include "ui/screens/inventory/inventory_screen.h"

#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "net/records/ingress_state.h"
#include "ui/core/kit/border.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/inventory/cosplay_hud.h"
#include "ui/screens/inventory/desktop_inventory.h"
#include "ui/screens/inventory/inventory_portrait.h"
#include "ui/screens/inventory/inventory_slots.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/shop/repair_menu_screen.h"
#include "ui/screens/shop/transaction_screen.h"

namespace {

constexpr int kDesktopOrder = 300;

Ref<Text> FindNamedText(Node& root, std::string_view name) {
  const auto found = FindNamed(root, name);
  return found ? found->Below<Text>() : nullptr;
}

template <class F>
void OnNamedClick(Node& root, std::string_view name, QelInventoryScreen& screen, F handler) {
  if (auto button = FindNamed(root, name)) OnClick(*button, screen, handler);
}

void SetAll(const std::vector<Ref<Text>>& labels, const std::string& text) {
  for (const auto& label : labels)
    if (label) label->Set(text);
}

Node* CostumePanel() { return QelCosplayHud::Instance() ? &QelCosplayHud::Instance()->Root() : nullptr; }

// Layouts come with copies of the tooltip.
void EnsureOnlyTooltip(Node& root) {
  // Every copy except the registered instance is removed, then hosts that have lost their
  // component, and only then is the one tooltip ensured under this root.
  root.Each<QelItemTooltipUi>([](QelItemTooltipUi& tooltip) {
    if (&tooltip != QelItemTooltipUi::Instance()) Destroy(tooltip.node());
  });
  if (auto host = root.Child("ItemTooltipHost"); host && !host->Get<QelItemTooltipUi>()) Destroy(*host);
  QelItemTooltipUi::Ensure(&root);
}

void OpenVipWarehouse() { QelVipWarehouseScreen::RequestOpenSmart(); }

// Repairing ends with the inventory, from which the items are picked.
void EndRepair() {
  if (auto* prompt = QelRepairMenuScreen::Instance()) prompt->Hide();
  // The shop is closed only in repair mode; an ordinary trade stays open.
  if (auto* shop = QelTransactionScreen::Instance(); shop && shop->IsRepairMode()) shop->Hide();
}

Ref<Node> FindPremiumPage(Node& premium, std::string_view grid) {
  const auto found = FindNamed(premium, grid);
  // A page is normally the parent of its grid. When the grid hangs directly under the panel, the
  // grid itself is the page, because switching off the parent would hide the whole panel.
  return found && found->Parent() != &premium ? found->Parent() : found.get();
}

// A layout may give a page's surroundings the name of its tab.
Ref<Node> FindPremiumTab(Node& premium, std::string_view name) {
  // A tab has a caption and contains neither grid; the first match of that kind is taken.
  for (const auto& tab : FindElements(premium, name, {.by = By::Name, .fold = Case::Exact}))
    if (tab->Below<Text>() && !FindNamed(*tab, "MagicInventory1") && !FindNamed(*tab, "MagicInventory2")) return tab;
  return nullptr;
}

}  // namespace

// Constructor and destructor are defined here because the header only declares InventorySlots, and
// a unique_ptr needs the complete type to create and delete it.
QelInventoryScreen::QelInventoryScreen() : _slots(std::make_unique<InventorySlots>()) {}
QelInventoryScreen::~QelInventoryScreen() = default;

// ---- Binding

void QelInventoryScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  QelItemDatabase::EnsureLoaded();
  _pages.Bind(hud, QelUiGroups::Inventory.Ka, QelUiGroups::Inventory.El);
  _pages.Each([this](Node& page) { WirePage(page); });
  // Cells and labels may still belong to the previous HUD, so the next refresh has to bind them
  // again.
  _boundRoot = nullptr;
  _selectedBag = -1;
  _hudRoot = hud.Root ? &hud.Root->node() : nullptr;
  const auto canvas = (_hudRoot ? *_hudRoot : node()).Above<Canvas>();
  // Has to be settled before the roots are made below: MountPoint is this canvas, or the screen's
  // own node when there is none.
  _canvas = canvas ? &canvas->node() : nullptr;
  if (_hudRoot) EnsureOnlyTooltip(*_hudRoot);

  _export = QelQelmExportInventory::Ensure(MountPoint());
  _desktop = QelDesktopInventory::Build(MountPoint());
  QelCosplayHud::Ensure(*_desktop);
  _premium = QelQelmExportPremiumCharacter::Ensure(MountPoint());
  // The exported panels are optional and are tested wherever they are used, whereas the desktop
  // window is taken for granted.
  if (_export) WireExport();
  WireDesktop();
  if (_premium) WirePremium();
}

// That skin's group is never shown.
void QelInventoryScreen::AdoptFlatRoots(Node& any) {
  // Only the buttons of that group are wired here. Clearing the bound root makes the next refresh
  // bind the active root's cells afresh.
  const auto canvas = any.Above<Canvas>();
  const auto group = QelSafeArea::Find(canvas ? canvas->node() : any, QelUiGroups::MobileInventory);
  if (!group) return;
  _boundRoot = nullptr;
  WirePage(*group);
}

// A page may hold several elements with the same id, and each of them gets the handler. The
// destroy dialog starts hidden, whatever state the layout gave it.
void QelInventoryScreen::WirePage(Node& page) {
  const auto wire = [&](std::string_view id, void (QelInventoryScreen::*handler)()) {
    EachElement(page, id, [&](Node& button) { OnClick(button, *this, handler); });
  };
  wire("btn_close", &QelInventoryScreen::Hide);
  wire("btn_Destroy_ok", &QelInventoryScreen::ConfirmDestroy);
  wire("btn_Destroy_cancel", &QelInventoryScreen::CancelDestroy);
  HideDestroyDialog(page);
  QelUiGoldLabels::Apply(page);
}

void QelInventoryScreen::WireExport() {
  WirePage(*_export);
  OnNamedClick(*_export, "Close", *this, &QelInventoryScreen::Hide);
  OnNamedClick(*_export, "acilirPencereButton", *this, &QelInventoryScreen::TogglePremium);
  AddVipButton();
}

void QelInventoryScreen::WireDesktop() {
  WirePage(*_desktop);
  OnNamedClick(*_desktop, "Close", *this, &QelInventoryScreen::Hide);
  OnNamedClick(*_desktop, "BtnCosp", *this, &QelInventoryScreen::ToggleCostumes);
  OnNamedClick(*_desktop, "BtnVip", *this, OpenVipWarehouse);
  OnNamedClick(*_desktop, "BtnArrange", *this, QelItemService::RequestArrange);
}

void QelInventoryScreen::WirePremium() {
  HidePremium();
  // Some layouts lack an element named Close; their closing button goes by the other name.
  const std::string_view close = FindNamed(*_premium, "Close") ? "Close" : "Button (Legacy)";
  OnNamedClick(*_premium, close, *this, &QelInventoryScreen::HidePremium);
}

void QelInventoryScreen::WirePremiumTabs() {
  const Ref<Node> first = FindPremiumPage(*_premium, "MagicInventory1");
  const Ref<Node> second = FindPremiumPage(*_premium, "MagicInventory2");
  // With only one page there is nothing to switch to, so the tabs stay without handlers and the
  // page is left as it is.
  if (!first || !second) return;
  // Captures references rather than plain pointers and tests them on each call, as the handler
  // outlives this function and a page may be gone by the time of the click.
  const auto show = [first, second](bool showFirst) {
    if (first) first->SetActive(showFirst);
    if (second) second->SetActive(!showFirst);
  };
  for (bool isFirst : {true, false})
    if (auto tab = FindPremiumTab(*_premium, isFirst ? "Bag1" : "Bag2"))
      OnClick(
          *tab, *this, [show, isFirst] { show(isFirst); }, Tap::Make);
  // Runs whenever the exported root is bound, so binding it returns the panel to the first bag.
  show(true);
}

// Below the gloves.
void QelInventoryScreen::AddVipButton() {
  constexpr Look kLook{
      .color = {0.2f, 0.16f, 0.1f, 0.95f}, .text = {1, 0.92f, 0.7f}, .size = 20, .style = FontStyle::Bold};
  const auto hand = FindNamed(*_export, "hand");
  // A button already present beside the gloves means that this has been done before; a second one
  // would lie exactly on top of it.
  if (!hand || !hand->rect || hand->Parent()->Child("Btn_Vip")) return;
  Place place = Place::Of(*hand->rect);
  place.pos.y -= 87.3f;
  Button& button = Panel(*hand->Parent(), *this).AddButton("Btn_Vip", place, "VIP", kLook, OpenVipWarehouse);
  QelUiPanel::AddBorder(button.node(), {0.72f, 0.58f, 0.28f, 0.95f}, 1.5f);
}

// ---- Opening and closing

bool QelInventoryScreen::IsVisible() const {
  return (_desktop && _desktop->ActiveSelf()) || (_export && _export->ActiveSelf()) || _pages.IsVisible();
}

// The order settles which root counts when several are active: the desktop window, then the
// exported panel. The pages' root is the answer for all other cases, even when it is hidden, and
// it may be none.
Node* QelInventoryScreen::ActiveRoot() const {
  if (_desktop && _desktop->Active()) return _desktop.get();
  return _export && _export->Active() ? _export.get() : _pages.Root();
}

// Drag and destroy prompt end first, since both refer to items in the roots being closed. The
// desktop window is left alone: Show is about to activate it and Hide switches it off itself.
void QelInventoryScreen::HideRoots() {
  CancelDrag();
  CancelDestroy();
  _pages.Hide();
  if (_export) _export->SetActive(false);
  if (auto* costumes = QelCosplayHud::Instance()) costumes->Hide();
  HidePremium();
}

void QelInventoryScreen::Show() {
  // Read before HideRoots, which may close the very root that was visible. Calling Show on an open
  // inventory thus plays no opening sound.
  const bool wasVisible = IsVisible();
  HideRoots();
  _desktop = QelDesktopInventory::Build(MountPoint());
  _desktop->SetActive(true);
  UiRect& window = *_desktop->rect;
  window.node().Need<WindowFrame>().annex = QelCosplayHud::Ensure(*_desktop).node().rect;
  WireDesktop();
  const float width = QelMobilePanelLayout::MeasureWidth(&window);
  // Needs the window to be active already, as the cells are bound to the active root.
  Rebind();
  if (auto* tooltip = QelItemTooltipUi::Instance()) tooltip->SetDockAnchor(TooltipDock());
  if (!_export) QelMobilePanelLayout::PinRight(window);
  QelMobilePanelLayout::RaiseOverlay(window, kDesktopOrder);
  if (auto* genie = QelGenieHud::Instance()) genie->SetShiftedForInventory(true, width);
  if (!wasVisible) QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiInventoryOpen);
}

void QelInventoryScreen::Hide() {
  const bool wasVisible = IsVisible();
  HideRoots();
  if (_desktop) _desktop->SetActive(false);
  // Otherwise the portrait's camera would go on rendering into an image that nobody sees.
  QelInventoryPortrait::HideActive();
  QelItemTooltipUi::HideAny();
  _selectedBag = -1;
  EndRepair();
  if (auto* genie = QelGenieHud::Instance()) genie->SetShiftedForInventory(false, 0);
  if (wasVisible) QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiInventoryClose);
}

// The screen may change while the window is open.
void QelInventoryScreen::LateUpdate() {
  if (!_desktop || !_desktop->ActiveSelf()) return;
  UiRect& window = *_desktop->rect;
  window.SetScale(Vec2(LargestScale(window, 1, {0, window.Pos().y})));
}

void QelInventoryScreen::ToggleCostumes() {
  QelCosplayHud::Ensure(*_desktop).Toggle();
  // The costume panel is among the surroundings handed to the cells, so they are bound again after
  // it opens or closes.
  Rebind();
}

void QelInventoryScreen::TogglePremium() {
  if (!_premium) return;
  if (_premium->ActiveSelf()) return HidePremium();
  // An active panel under an inactive parent would remain unseen.
  if (_premium->Parent()) _premium->Parent()->SetActive(true);
  _premium->SetActive(true);
  // Only the horizontal position is set; the layout's height is kept.
  if (UiRect* rect = _premium->rect) rect->SetPos({QelQelmExportPremiumCharacter::OpenX, rect->Pos().y});
  Rebind();
}

void QelInventoryScreen::HidePremium() {
  if (_premium) _premium->SetActive(false);
}

// Beside the costumes while they are open: the tooltip would cover them.
UiRect* QelInventoryScreen::TooltipDock() const {
  constexpr float kLeastSide = 40;
  if (Node* costumes = CostumePanel(); costumes && costumes->Active()) return costumes->rect;
  Node* root = ActiveRoot();
  if (!root) return nullptr;
  const auto inner = FindNamed(*root, "EquipmentPanel");
  // A panel that is missing, not laid out yet or too narrow is no use as an anchor: 30 by 200
  // fails on its width, and the whole root is taken instead.
  const bool usable = inner && inner->rect && glm::all(glm::greaterThan(inner->rect->Local().size, Vec2(kLeastSide)));
  return usable ? inner->rect : root->rect;
}

// ---- Painting

void QelInventoryScreen::Rebind() {
  _boundRoot = nullptr;
  Repaint();
}

// Paints whatever is bound, and binds anew only if the active root has changed.
void QelInventoryScreen::Repaint() { Refresh(QelPlayerState::Current()); }

void QelInventoryScreen::EnsureSlots() {
  Node* root = ActiveRoot();
  // Refresh comes through here on every change of the player, so the lookups below are skipped
  // while the root stays the same.
  if (!root || _boundRoot == root) return;
  _boundRoot = root;
  const InventorySlots::Surroundings around{
      .premium = _premium,
      .exported = _export,
      .canvas = _canvas,
      .hudRoot = _hudRoot,
      .costumePanel = CostumePanel(),
  };
  if (_desktop == root) {
    _slots->BindDesktop(*root, around);
  } else if (_export == root) {
    _slots->BindExport(*root, around);
    // The tabs of the premium panel are wired only together with the exported root.
    if (_premium) WirePremiumTabs();
  } else {
    _slots->BindPage(*root, around);
  }
  FindLabels(*root);
}

void QelInventoryScreen::FindLabels(Node& root) {
  // Assigning a fresh set drops the labels, portrait and blocks of the former root. Lookups that
  // fail leave empty references, which are skipped when painting.
  _labels = {.gold = {FindElement<Text>(root, "text_gold")}, .weight = {FindElement<Text>(root, "text_weight")}};
  if (_export) {
    _labels.gold.push_back(FindNamedText(*_export, "PanelGold"));
    _labels.weight.push_back(FindNamedText(*_export, "PanelWeight"));
  }
  if (_desktop == &root) {
    _labels.gold.push_back(FindNamedText(root, "PanelGold"));
    _labels.weight.push_back(FindNamedText(root, "PanelWeight"));
    // Only the desktop window has a portrait, so Refresh leaves the portrait alone for the other
    // roots.
    _labels.portrait = FindElement<TexImage>(root, "PReview", {.by = By::Name});
  }
  for (Node* panel : {_premium.get(), CostumePanel()}) {
    if (!panel) continue;
    // The number is the first slot of the bag that the block covers: 0 for the first magic bag and
    // MbagMax for the second.
    _labels.blocks.emplace_back(FindNamed(*panel, "Block1"), 0);
    _labels.blocks.emplace_back(FindNamed(*panel, "Block2"), QelInventoryLayout::MbagMax);
  }
}

void QelInventoryScreen::Refresh(const QelPlayerState& state) {
  // Changes that arrive while the inventory is closed are dropped here; Show repaints everything
  // from the current state.
  if (!IsVisible()) return;
  EnsureSlots();
  const bool locked = QelIngressState::Current().MadClassGearLocked;
  _slots->Each([locked](InventorySlotView& view) { view.Paint(locked); });
  SetAll(_labels.gold, Grouped(state.Gold));
  SetAll(_labels.weight, OutOf(state.Weight, state.WeightMax));
  for (const auto& [block, firstSlot] : _labels.blocks)
    if (block) block->SetActive(!QelItemService::HasMagicBagFor(firstSlot));
  // Cheap to repeat: the body is dressed again only when the look differs from the last one.
  if (_labels.portrait) QelInventoryPortrait::Ensure().Show(*_labels.portrait, state);
  // The boxes mean shown while the state stores hidden, hence the negation.
  if (auto* costumes = QelCosplayHud::Instance()) costumes->SetChecks(!state.HideHelmet, !state.HideMinerva);
}
