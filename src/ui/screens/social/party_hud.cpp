/*
 * Paints the party's members from the shared party state and turns taps into selection, promotion
 * or leaving. Bind wires each nation's layout once into a Variant of element references, and
 * Refresh then only writes into the variant of the shown root. Changes of party or player lead to
 * Refresh, which also opens the panel when a party exists and hides it when none does. LateUpdate
 * keeps scale and position within the screen on each frame, while the dragged position is kept in
 * the preferences.
 */
#include "ui/screens/social/party_hud.h"

#include "boot/settings.h"
#include "boot/ui_fonts.h"
#include "engine/platform/device.h"
#include "engine/platform/prefs.h"
#include "kit/amount_text.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/fit_text.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/mobile/hud_panel_drag.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/party_board_screen.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/target_bar_hud.h"

namespace {

constexpr const char* kSavedX = "PartyHud.x";
constexpr const char* kSavedY = "PartyHud.y";
constexpr int kAbovePrivateChats = 223;  // which lie where the menu opens
constexpr Color kSelected{0, 1, 0, 0.18f};
constexpr Look kUnseen{.color = kClear};
constexpr Place kDragStrip{.max = {1, 1}, .pivot = {0.5f, 1}, .pos = {0, -2}, .size = {-8, 26}};

void ShowAll(std::span<const Ref<Node>> elements, bool shown) {
  for (const Ref<Node>& element : elements)
    if (element) element->SetActive(shown);
}

// The panel lies between the state bar, the stick and the target's bar. Those two grow with the screen's height alone,
// so that a tablet or a long phone would have them cover a part of the panel.
float LargestPartyScale(const UiRect& panel) {
  constexpr float kStickTop = 356.f / 1080;  // of the screen's height
  constexpr float kMenuButton = 34;          // it sticks out at the right, as the last members do
  const UiRect& canvas = *panel.node().Parent()->rect;
  // The screen's height in pixels, divided by the canvas scale, gives canvas units, in which the
  // panel's size and home are measured.
  const float height = Device::ScreenSize().y / canvas.WorldScale().y;
  const Vec2 end(canvas.Local().size.x / 2 - QelTargetBarHud::kHalfWidth * height, kStickTop * height);
  // The room left from the panel's home to the limits, as a multiple of its size. At a height of
  // 1080 the stick's top is at 356; less the 110 of kHome, 246 remain, so a panel 300 high may
  // have a scale of 0.82 at most. The width is reckoned likewise, with the menu button added.
  const Vec2 share = (end - glm::abs(QelPartyHud::kHome)) / (panel.Size() + Vec2(kMenuButton, 0));
  return std::max(std::min(share.x, share.y), 0.5f);
}

// A layout may give a group no size, or that of a whole screen. Then it becomes as large as what is shown in it, which
// stays where it is.
void Enclose(UiRect& group) {
  group.node().SetActive(true);  // else nothing is shown
  const PixelBox shown = PixelBox::Around(group.node());
  const Vec2 unit = group.WorldScale(), size = (shown.max - shown.min) / unit, share = group.Local().size / size;
  // A group between half and twice the size of its content, in both directions, is kept: 400 units
  // around 300 give 1.33. One without a size gives 0 and is resized.
  const bool fits = std::min(share.x, share.y) > 0.5f && std::max(share.x, share.y) < 2;
  if (shown.Empty() || fits) return;
  // The children's places are noted before the group changes, since they move with it, and are put
  // back afterwards.
  std::vector<std::pair<UiRect*, Vec2>> places;
  for (const Node* child : group.node().Children())
    if (child->rect) places.emplace_back(child->rect, child->rect->WorldPos());
  group.SetSize(size).SetWorldPos(shown.min + group.Pivot() * size * unit);
  for (const auto& [part, place] : places) part->SetWorldPos(place);
}

Ref<Text> FindOutlinedText(Node& slot, std::string_view id) {
  const auto text = FindElement<Text>(slot, id);
  if (text) QelUifBuilder::EnsureTextOutline(*text);
  return text;
}

}  // namespace

QelPartyHud::Bar QelPartyHud::Bar::Find(Node& slot, std::string_view id) {
  if (const auto progress = FindElement<QelUiProgress>(slot, id)) return {.progress = progress};
  // Several elements may bear the id; the first with a filled image in it is taken. If there is
  // none, the bar stays empty and Set does nothing.
  for (const auto& element : FindElements(slot, id))
    if (const auto image = element->Below<Image>(); image && image->kind == Image::Kind::Filled)
      return {.filled = image};
  return {};
}

void QelPartyHud::Bar::Set(float share) const {
  if (progress) progress->SetAmount(share);
  if (filled) filled->fill = share;
}

void QelPartyHud::Slot::Show(const QelPartyMember& member, bool selected) const {
  if (name) {
    name->Set(member.Name);
    CutToFit(*name);
  }
  if (health) health->Set(OutOf(member.Hp, member.HpMax));
  if (highlight) highlight->color = selected ? kSelected : kClear;
  hp.Set(member.HpRatio());
  mp.Set(member.MpRatio());
  ShowAll(poisoned, member.SufferDownHp);
  // The poison bar gets the health's share, not one of its own, so that it ends where the health
  // bar ends.
  if (member.SufferDownHp) poison.Set(member.HpRatio());
}

void QelPartyHud::Bind(const QelUifBuilder::BuildResult& ui) {
  _panel.Bind(ui, QelUiGroups::Party.Ka, QelUiGroups::Party.El);
  // The map's keys are node addresses, so those of an earlier layout must go before new roots are
  // entered.
  _variants.clear();
  _panel.Each([this](Node& root) {
    _variants[&root] = WireRoot(root);
    EnsureDrag(root);
    root.Need<HudPart>();
  });
  Hide();
  QelPartyState::Current().Changed.Set(*this, &QelPartyHud::Refresh);
  QelPlayerState::Current().Changed.Set(*this, &QelPartyHud::OnPlayerChanged);
  Refresh();  // the party may have been told already
}

QelPartyHud::Variant QelPartyHud::WireRoot(Node& root) {
  Variant variant{.menu = FindElements(root, "Base_menu"),
                  .promote = FindElements(root, "btn_chief"),
                  .out = FindElements(root, "btn_out")};
  for (const Ref<Node>& menu : variant.menu) QelMobilePanelLayout::RaiseOverlay(*menu->rect, kAbovePrivateChats);
  ShowAll(variant.menu, false);  // the panel is as large as without it
  // Enclose may shift the root to fit its content. Setting the old position again brings the
  // panel, content included, back to where the layout wants it.
  const Vec2 home = root.rect->Pos();
  Enclose(*root.rect);
  root.rect->SetPos(home);
  std::ranges::copy(FindElements(root, "group_chief"), std::back_inserter(variant.promote));
  // A layout may lack some slots. An empty Slot is still stored for them, so that an index into
  // slots is also the index into the party's Members.
  for (size_t i = 0; i < QelPartyState::MaxMembers; ++i) variant.slots.push_back(WireSlot(root, i));
  const auto wire = [&](std::string_view id, void (QelPartyHud::*action)()) {
    EachElement(root, id, [&](Node& button) { MakeClickable(button, *this, action); });
  };
  wire("btn_party", &QelPartyHud::OnPartyButton);
  wire("btn_out", &QelPartyHud::OnOut);
  wire("btn_chief", &QelPartyHud::OnPromote);
  ShowElements(root, "btn_commander", false);
  ShowElements(root, "group_commander", false);
  return variant;
}

QelPartyHud::Slot QelPartyHud::WireSlot(Node& root, size_t index) {
  // The tap keeps the index, not the member, so it selects whoever holds that slot at the time of
  // the tap.
  const auto select = [this, index] { SelectSlot(index); };
  EachElement(root, fmt::format("a0{}", index), [&](Node& element) { MakeClickable(element, *this, select); });
  const auto slot = FindElement(root, fmt::format("Base_Party{}", index));
  if (!slot) return {};
  Enclose(*slot->rect);

  // A second Bind on the same slot finds the box and doesn't stack another. The box is invisible
  // but takes the taps, and its image later serves as the highlight that Slot::Show colours.
  auto hit = slot->Child("_partyHit");
  if (!hit) hit = Panel(*slot, *this).AddBox("_partyHit", Stretched(), kUnseen).node();
  MakeClickable(*hit, *this, select);

  const auto health = FindOutlinedText(*slot, "str_hp");
  if (health) QelUiFonts::EnsureScope(&health->node(), 10, 13);  // twice five digits have to fit

  const std::string hp = fmt::format("progress_hp_{}", index);
  for (const char* ailment : {"_slow", "_drop", "_lasting", "_undead"}) ShowElements(*slot, hp + ailment, false);
  ShowElements(*slot, fmt::format("img_num{}", index), true);
  return {.root = slot,
          .highlight = hit->Get<Image>(),
          .name = FindOutlinedText(*slot, fmt::format("str_name{}", index)),
          .health = health,
          .hp = Bar::Find(*slot, hp),
          .mp = Bar::Find(*slot, fmt::format("progress_mp_{}_curse", index)),
          .poison = Bar::Find(*slot, hp + "_poison"),
          .poisoned = FindElements(*slot, hp + "_poison")};
}

void QelPartyHud::EnsureDrag(Node& root) {
  // One strip for each root is enough; another would also register the panel and its listener
  // again.
  if (QelSafeArea::Find(root, "_partyDrag")) return;
  Node& strip = Panel(root, *this).AddBox("_partyDrag", kDragStrip, kUnseen).node();
  auto& drag = strip.Add<QelHudPanelDrag>();
  drag.Target = *root.rect;
  drag.Released.Add(*this, &QelPartyHud::SavePosition);
  QelHudPanelDrag::Register(*root.rect);
  if (const auto button = FindElement(root, "btn_party")) button->SetIndex(-1);  // it may lie in the heading
}

void QelPartyHud::Show() {
  _panel.Show(QelPlayerState::Current().Nation);
  // Refresh calls Show for a hidden panel and Show calls Refresh for a visible one. Without this
  // return they would call each other without end when no panel can be shown.
  if (!IsVisible()) return;  // the layout has no such panel
  Refresh();
  // The scale comes first, so that the saved position is clamped with the size the panel will
  // really have.
  ApplyScale();
  ApplySavedPosition();
}

void QelPartyHud::Refresh() {
  const auto& party = QelPartyState::Current();
  if (!party.IsInParty()) return Hide();
  if (!IsVisible()) return Show();

  const Variant& variant = _variants[_panel.Root()];
  const int16_t selected = party.SelectedSocketId;
  for (size_t i = 0; i < variant.slots.size(); ++i) {
    const Slot& slot = variant.slots[i];
    if (!slot.root) continue;
    slot.root->SetActive(i < party.Members.size());
    if (i < party.Members.size()) slot.Show(party.Members[i], party.Members[i].SocketId == selected);
  }
  ShowAll(variant.menu, _menuOpen);
  // Promotion is offered only to a leader who has selected somebody else; a selected id of 0 or
  // less is nobody.
  ShowAll(variant.promote, party.IsLeader() && selected > 0 && selected != QelPlayerState::Current().SocketId);
  ShowAll(variant.out, true);
}

// The screen and the setting may change at any time.
void QelPartyHud::LateUpdate() {
  if (!IsVisible()) return;
  ApplyScale();
  QelHudPanelDrag::ClampInside(*_panel.Root()->rect);
}

void QelPartyHud::ApplyScale() {
  constexpr float kSmallest = 0.3f;
  const float scale = std::max(QelSettings::PartyScale, kSmallest);
  // The setting is at least 0.3 and yields to the room there is: 1.5 becomes 0.82 where no more
  // fits. LargestPartyScale never gives less than 0.5, so a smaller setting is kept as it is.
  _panel.Each([=](Node& root) { root.rect->SetScale(Vec2(std::min(scale, LargestPartyScale(*root.rect)))); });
}

void QelPartyHud::SelectSlot(size_t index) {
  auto& party = QelPartyState::Current();
  if (index >= party.Members.size()) return;
  // Set before Select, so that a repaint brought about by the selection already shows the menu.
  _menuOpen = true;
  party.Select(party.Members[index].SocketId, true);
}

void QelPartyHud::OnPartyButton() {
  if (QelPartyState::Current().IsInParty()) {
    _menuOpen = !_menuOpen;
    Refresh();
  } else if (auto* board = QelPartyBoardScreen::Instance()) {
    board->Toggle();
  }
}

void QelPartyHud::OnOut() {
  if (auto* game = Social::Client()) QelPartyActions::DisbandOrLeave(*game);
}

PixelBox QelPartyHud::Members() const {
  PixelBox members;
  // A hidden panel takes the end iterator and so yields an empty box, as does a root that was
  // never wired.
  const auto shown = IsVisible() ? _variants.find(_panel.Root()) : _variants.end();
  if (shown == _variants.end()) return members;
  for (const Slot& slot : shown->second.slots)
    if (slot.root && slot.root->Active()) members.Include(PixelBox::Of(*slot.root->rect));
  return members;
}

void QelPartyHud::OnPromote() {
  auto& party = QelPartyState::Current();
  const QelPartyMember* member = party.SelectedMember();
  if (member && party.IsLeader()) Social::Request(&QelGameClient::SendPartyPromote, member->SocketId);
}

void QelPartyHud::OnPlayerChanged() {
  // Refresh would open a hidden panel while there is a party, and a change of the player alone
  // shall not do that.
  if (IsVisible()) Refresh();
}

void QelPartyHud::SavePosition() {
  const Node* shown = _panel.Root();
  if (!shown) return;
  const Vec2 position = shown->rect->Pos();
  Prefs::SetFloat(kSavedX, position.x);
  Prefs::SetFloat(kSavedY, position.y);
  // The other nation's layout gets the position too, so the panel doesn't jump when that one is
  // shown.
  _panel.Each([=](Node& root) { root.rect->SetPos(position); });
}

void QelPartyHud::ApplySavedPosition() {
  // SavePosition writes both values together, so one key is proof enough. Without it the layout's
  // own position stays.
  if (!Prefs::Has(kSavedX)) return;
  _panel.Each([](Node& root) {
    root.rect->SetPos({Prefs::Float(kSavedX, 0), Prefs::Float(kSavedY, 0)});
    QelHudPanelDrag::ClampInside(*root.rect);
  });
}
