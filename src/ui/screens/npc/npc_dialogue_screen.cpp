/*
 * Runs the talk window in two forms, service buttons or a list of choices, which share one root,
 * panel and welcome text. Bind builds it, and both openings do so themselves if it is still
 * missing. Open shows the buttons whose kind the NPC has; OpenList hides them all and adds rows,
 * which the next opening or Hide destroys. A pressed service hands over to the controller, asks
 * for a shop or searches the bag for an item to crack. FitWell measures the rows, so they have to
 * be in place before it runs.
 */
#include "ui/screens/npc/npc_dialogue_screen.h"

#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/item_upgrade_packet.h"
#include "net/session/net_session.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_npc_dialogue.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/npc/npc_menu.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "world/npc/npc_special.h"

namespace {

namespace Frame = QelQelmExportNpcDialogue;
using Kind = QelNpcServiceKind;
using Controller = QelNpcUiController;

// The part of the window's height that isn't the well: FitWell takes it off the screen's room,
// SizeWell adds it to the root.
constexpr float kAroundWell = Frame::FrameHeight + Frame::FooterHeight;

// The opcode is a template argument because leadsTo is a plain function pointer, which can't carry
// a captured value.
template <uint8_t upgradeOpcode>
void ToAnvil(Controller& npcs, int16_t npcSid) {
  npcs.OpenAnvilDirect(npcSid, upgradeOpcode);
}

// Gives a controller method without arguments the signature of leadsTo; the NPC's id is dropped.
template <void (Controller::*operation)()>
void To(Controller& npcs, int16_t) {
  (npcs.*operation)();
}

}  // namespace

// A service leads on to another window, cracks an item, or is one of those that Press knows by their kind.
struct QelNpcDialogueScreen::Service {
  // The name finds an exported button in the panel; the caption is used only where that button has
  // to be made.
  std::string_view name, caption;
  Kind kind;
  void (*leadsTo)(Controller&, int16_t npcSid) = nullptr;
  Words cracks{};
};

// The order matters: AddServiceButtons fills _buttons in it, and ApplyKind pairs the two by index.
// The table is static, so the buttons' actions can keep references to its entries.
std::span<const QelNpcDialogueScreen::Service> QelNpcDialogueScreen::Services() {
  using Anvil = QelItemUpgradePacket;
  static constexpr Service kServices[] = {
      {"ButtonTrading", "Buy/Sell Items", Kind::Shop},
      {"ButtonMagicAnvil", "Upgrade Items", Kind::AnvilItem, ToAnvil<Anvil::Upgrade>},
      {"ButtonMagicAnvil_taki", "Upgrade Jewellery", Kind::AnvilAccessory, ToAnvil<Anvil::UpgradeAccessory>},
      {"ButtonMagicAnvil_reverse", "Upgrade Reverse", Kind::AnvilReverse, ToAnvil<Anvil::UpgradeReverse>},
      {"Kirdir", "İtem Kırdır", Kind::Kirdir},
      {"stat", "Stat Point", Kind::StatReset, To<&Controller::AskForStatReset>},
      {"buyNationalPoinrs", "National Point", Kind::NationalPoints},
      {"crackGold", "Crack Gold Premium Item", Kind::CrackPremium, nullptr, {"gold premium", "gold"}},
      {"crackSilver", "Crack Silver Premium Item", Kind::CrackPremium, nullptr, {"silver premium", "silver"}},
      {"crackBronze", "Crack Bronze Premium Item", Kind::CrackPremium, nullptr, {"bronze premium", "bronze"}},
      {"crackExp", "Crack Exp Premium Item", Kind::CrackPremium, nullptr, {"exp premium", "experience premium"}},
      {"crackWar", "Crack War Premium Item", Kind::CrackPremium, nullptr, {"war premium"}},
      {"crackDc", "Crack DC Premium Item", Kind::CrackPremium, nullptr, {"dc premium", "discount premium"}},
      {"crackPathos", "Crack Pathos Gloves", Kind::CrackPremium | Kind::CrackPathos, nullptr, {"pathos"}},
      {"butonSkillReset", "Skill Point", Kind::SkillReset, To<&Controller::AskForSkillReset>},
      {"ChangeNation", "Nation Change", Kind::NationChange, To<&Controller::OpenNationChange>},
      {"NameChangeBtn", "Name Change", Kind::NameChange, To<&Controller::OpenNameChange>},
      {"ClassChangeBtn", "Class Change", Kind::ClassChange, To<&Controller::OpenClassChange>},
      {"Repair", "Repair Items", Kind::Repair},
      {"ButtonQuests", "Quests", Kind::Quests, To<&Controller::OpenStashedSelectMsg>},
  };
  return kServices;
}

// ---- Building

void QelNpcDialogueScreen::Bind(Node& canvas) {
  // A root without a well is built again on the next call, hence the clearing of what the last
  // build left.
  if (_root && _well) return;
  _buttons.clear();
  _root = Frame::Ensure(canvas);
  if (!_root) return;
  _well = _root->Find("WindowWell");
  _panel = _root->Find("PanelButtons");
  // Without a panel of their own the rows go straight into the root, and FitWell then leaves the
  // size alone.
  if (!_panel) _panel = _root;
  _welcome = nullptr;
  // The first of the two names that has a Text wins.
  for (const std::string_view name : {"welcomeText", "TextWelcome"})
    if (auto element = _root->Find(name); element && !_welcome) _welcome = element->Get<Text>();
  if (auto close = _root->Find("Button (Legacy)")) OnClick(*close, *this, &QelNpcDialogueScreen::Hide);
  _root->Need<WindowFrame>().dismiss = [this] { Hide(); };
  AddServiceButtons();
  BuildCrackMenu(canvas);
  Hide();
}

// False means that there is no window to show, and both openings then give up before they touch
// it.
bool QelNpcDialogueScreen::EnsureBuilt() {
  if (!_root) Bind(hudCanvas ? *hudCanvas : node());
  return bool(_root);
}

void QelNpcDialogueScreen::AddServiceButtons() {
  for (const Service& service : Services()) {
    Ref<Node> button = _panel->Find(service.name);
    if (!button) button = Frame::MakeNamedButton(*_panel, service.name, service.caption).node();
    OnClick(
        *button, *this, [this, &service] { Press(service); }, Tap::Make);
    button->SetActive(false);
    _buttons.push_back(button);
  }
}

// The menu hangs on the canvas and not in the window, so hiding the root doesn't hide it: Show and
// Hide close it themselves.
void QelNpcDialogueScreen::BuildCrackMenu(Node& canvas) {
  if (_crackMenu) Destroy(*_crackMenu);
  const Panel menu = Panel(canvas, *this).AddGroup("KirdirMenu", Stretched());
  _crackMenu = menu.node();
  menu.AddDimmer([this] { ShowCrackMenu(false); }).node().Get<Image>()->color = kBlack.WithAlpha(0.45f);
  const Panel frame = menu.AddBox("Panel", Centred(360, 280), {});
  frame.node().Get<Image>()->sprite = Frame::MsgMenu();
  Node& list = frame.AddGroup("List", Centred(Frame::ButtonWidth, 220)).node();
  auto& stack = list.Add<Stack>();
  stack.spacing = 2;
  stack.align = Vec2(0.5f);
  stack.controlWidth = stack.expandWidth = true;

  const auto add = [&](std::string_view caption, std::function<void()> action) {
    AddRow(list, Replace(caption, " ", ""), caption, std::move(action));
  };
  add("Walkrie / Valkyrie", [this] { TryCrack({"valkyr", "walkr", "walkrie"}); });
  add("Pathos Gloves", [this] { TryCrack({"pathos"}); });
  add("Gold Premium", [this] { TryCrack({"gold premium", "gold"}); });
  add("Silver Premium", [this] { TryCrack({"silver premium", "silver"}); });
  add("Chaotic / Radozoz", [this] {
    Hide();
    if (auto* npcs = Controller::Instance()) npcs->OpenChaoticDirect(_npcSid);
  });
  add("Cancel", [this] { ShowCrackMenu(false); });
}

// With the same minimum and preferred height a row isn't squeezed when there are many; the well
// scrolls instead.
Node& QelNpcDialogueScreen::AddRow(Node& parent, std::string_view name, std::string_view caption,
                                   std::function<void()> action) {
  Node& row = Frame::MakeNamedButton(parent, name, caption).node();
  OnClick(row, *this, std::move(action));
  auto& item = row.Need<LayoutItem>();
  item.minimum.y = item.preferred.y = Frame::ButtonHeight;
  row.SetActive(true);
  return row;
}

// ---- The two views

void QelNpcDialogueScreen::Open(int16_t npcSid, Kind kind, uint32_t sellingGroup) {
  if (!EnsureBuilt()) return;
  _npcSid = npcSid;
  _sellingGroup = sellingGroup;
  // A shop list still awaited belongs to the talk before this one.
  ShopRequest.Drop();
  DestroyAll(_listRows);
  SetTalk("");
  // In a closed window this only switches the buttons, as ApplyKind fits an active one alone; Show
  // does the fitting.
  ApplyKind(kind);
  Show();
  QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiNpcMenu);
}

void QelNpcDialogueScreen::OpenList(std::string_view npcName, std::string_view header,
                                    const std::vector<std::string>& options, std::function<void(uint8_t)> onSelect,
                                    bool hideOnSelect) {
  if (!EnsureBuilt()) return;
  DestroyAll(_listRows);
  for (const Ref<Node>& button : _buttons)
    if (button) button->SetActive(false);
  SetTalk(header.empty() ? npcName : header);
  // This row only closes the window; onSelect isn't called.
  if (options.empty()) _listRows.push_back(AddRow(*_panel, "List_0", "OK", [this] { Hide(); }));
  for (size_t row = 0; row < options.size(); ++row)
    _listRows.push_back(AddRow(*_panel, fmt::format("List_{}", row), options[row], [=, this] {
      // Hidden first, so that a list which onSelect opens in this same window isn't closed again.
      // The row goes out as uint8_t, which limits a list to 256 options.
      if (hideOnSelect) Hide();
      if (onSelect) onSelect(uint8_t(row));
    }));
  Show();
}

void QelNpcDialogueScreen::Show() {
  ShowCrackMenu(false);
  _root->SetActive(true);
  _root->SetIndex(-1);
  QelMobilePanelLayout::RaisePanel(*_root->rect);  // else the target's panel covers the close button
  FitWell();
}

void QelNpcDialogueScreen::Hide() {
  ShopRequest.Drop();
  ShowCrackMenu(false);
  DestroyAll(_listRows);
  if (!_root) return;
  // Back to the plain height, so that the next talk doesn't start from the size of this one.
  SizeWell(Frame::WellHeight, false);
  _root->SetActive(false);
}

void QelNpcDialogueScreen::SetTalk(std::string_view text) {
  if (!_welcome) return;
  const std::string talk = QelQuestTexts::CleanQuestText(text);
  _welcome->Set(talk.empty() ? "Welcome" : talk);
  if (auto scroll = _welcome->node().Above<ScrollView>()) scroll->SetPosition(1);
}

void QelNpcDialogueScreen::ApplyKind(Kind kind) {
  _kind = kind;
  // Services that share a kind, such as the premium cracks, appear together.
  for (size_t i = 0; i < _buttons.size(); ++i)
    if (_buttons[i]) _buttons[i]->SetActive(Has(kind, Services()[i].kind));
  if (_root && _root->Active()) FitWell();
}

// Only adds to what is known: a group of 0 keeps the earlier one, and no kind is taken away.
// Quests with repair set becomes Quests, Shop and Repair.
void QelNpcDialogueScreen::RememberTrade(uint32_t sellingGroup, bool repair) {
  if (sellingGroup != 0) _sellingGroup = sellingGroup;
  ApplyKind(_kind | Kind::Shop | (repair ? Kind::Repair : Kind::None));
}

// The window grows with its rows as far as the screen allows; the rest comes by scrolling.
void QelNpcDialogueScreen::FitWell() {
  constexpr float kPadding = 8, kScreenMargin = 96, kRoomWithoutScreen = 418;
  if (!_well || _panel == _root) return;
  // The rows have just changed; without the rebuild the panel would still report its former size.
  ui::Rebuild(*_panel->rect);
  float rows = _panel->rect->Local().size.y;
  // Where the layout gives no usable height, it is estimated from the number of active rows,
  // without their spacing.
  if (rows < kPadding) rows = Frame::ButtonHeight * float(std::ranges::count_if(_panel->Children(), &Node::ActiveSelf));
  const UiRect* screen = _root->Parent() ? _root->Parent()->rect : nullptr;
  const float room = screen ? screen->Local().size.y - kAroundWell - kScreenMargin : kRoomWithoutScreen;
  const float limit = std::max(room, Frame::WellHeight);
  const float content = std::max(rows, Frame::ButtonHeight) + kPadding;
  // With a limit of 418, rows 300 high make a well of 308 that doesn't scroll; rows 500 high need
  // 508, so the well stops at 418 and scrolls. The half unit keeps a rounding error from turning
  // scrolling on.
  SizeWell(std::min(content, limit), content > limit + 0.5f);
}

void QelNpcDialogueScreen::SizeWell(float height, bool scrolls) {
  if (!_well) return;
  _well->rect->SetLength(Axis::Y, height);
  _root->rect->SetSize({Frame::WindowWidth, height + kAroundWell});
  if (auto clip = _well->Get<ClipRect>()) clip->SetEnabled(scrolls);
  if (auto scroll = _well->Get<ScrollView>()) {
    scroll->SetEnabled(scrolls);
    scroll->SetPosition(1);
  }
}

// ---- What the buttons do

void QelNpcDialogueScreen::Press(const Service& service) {
  if (service.leadsTo) {
    // Closed before the controller acts, so that this can't close what it opens. The shop requests
    // below leave the talk open, since Hide would drop ShopRequest.
    Hide();
    if (auto* npcs = Controller::Instance()) service.leadsTo(*npcs, _npcSid);
    return;
  }
  switch (service.kind) {
    case Kind::Shop: return AskForShop(_sellingGroup, false);
    case Kind::Repair: return AskForShop(_sellingGroup, true);
    case Kind::NationalPoints:
      // An NPC that has named no group of its own gets the common national point shop.
      return AskForShop(_sellingGroup ? _sellingGroup : QelNpcServiceFlags::NationalPointShop, false);
    case Kind::Kirdir: return ShowCrackMenu(true);
    // Here come the crack services. The one for Pathos carries two flags at once, so its kind
    // equals no single case above.
    default: TryCrack(service.cracks);
  }
}

void QelNpcDialogueScreen::AskForShop(uint32_t sellingGroup, bool repair) {
  if (auto* npcs = Controller::Instance()) npcs->OpenDialogueShop(sellingGroup, _npcSid, repair, true);
}

void QelNpcDialogueScreen::ShowCrackMenu(bool shown) {
  if (!_crackMenu) return;
  _crackMenu->SetActive(shown);
  if (!shown) return;
  _crackMenu->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*_crackMenu->rect, QelMobilePanelLayout::PanelSortAboveHud + 1);
}

// Takes the first item of the bag that is so named.
void QelNpcDialogueScreen::TryCrack(const Words& words) {
  ShowCrackMenu(false);
  auto* game = GameClient(Gate::Gameplay);
  const auto& bag = QelPlayerState::Current().Inventory;
  // The slots are the outer loop, so the place in the bag decides and not the order of the words:
  // for "gold premium" and "gold", a name with just "gold" in slot 2 is taken before a gold
  // premium in slot 5.
  for (size_t slot = 0; game && slot < bag.size(); ++slot) {
    const std::string name = Controller::CraftItemName(bag[slot].ItemId);
    // Unused places in Words are empty, and an empty word would be found in every name.
    const auto inName = [&](std::string_view word) { return !word.empty() && ContainsFold(name, word); };
    if (std::ranges::none_of(words, inName)) continue;
    Hide();
    game->SendRadozozExchange(_npcSid, bag[slot].ItemId, int(slot));
    return QelMsgBus::System(fmt::format("Cracking {}…", name));
  }
  QelMsgBus::System("No matching item in your inventory.");
}
