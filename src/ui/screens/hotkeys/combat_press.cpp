/*
 * Ties the attack, target and party buttons of a controls panel to their actions, finding each by
 * name with case ignored and passing over those the panel lacks. Buttons wired with WirePress act
 * through QelCombatPress when the finger comes down, while those wired with WireClick wait for a
 * click. Either way nothing happens while QelHudLayout::Editing is set, so a control can be
 * dragged without firing.
 */
#include "ui/screens/hotkeys/combat_press.h"

#include "boot/settings.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "skills/skill_use.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/touch_claims.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/skills/skill_drag.h"
#include "world/avatar/anim/weapon_anim_resolve.h"
#include "world/units/local_player.h"

namespace {

bool FightsFromAfar() {
  const QelWeaponHands hands = QelWeaponAnimResolve::FromLocalEquipped();
  return hands.IsBow || hands.IsLauncher ||
         QelWeaponAnimResolve::EffectiveWeaponClass(hands) == QelWeaponAnimResolve::Staff;
}

// With ZKeyFix on, a living target is held: both target buttons do nothing until it dies or is
// cleared.
bool KeepsTarget() { return QelSettings::ZKeyFix && QelTargetable::Current && QelTargetable::Current->IsAlive(); }

void OnZTarget() {
  if (auto* player = QelLocalPlayer::Find(); player && !KeepsTarget()) player->SelectNearestPlayer();
}

void OnZMonster() {
  if (auto* player = QelLocalPlayer::Find(); player && !KeepsTarget()) player->SelectNextEnemy();
}

// The member after the selected one, round the list.
void OnChangeParty() {
  auto& party = QelPartyState::Current();
  // A selection that isn't in the list counts as index 0. With three members and the last one
  // selected, the loop tries 0, 1 and then 2; an empty list never reaches the modulo.
  const size_t start = size_t(std::max(party.FindIndex(party.SelectedSocketId), 0)), count = party.Members.size();
  for (size_t step = 1; step <= count; ++step) {
    const int16_t member = party.Members[(start + step) % count].SocketId;
    // The player's own entry is passed over, so a party of one leaves the selection as it was.
    if (member == QelPlayerState::Current().SocketId) continue;
    party.Select(member, false);
    if (auto* unit = QelTargetable::FindByServerId(member)) QelTargetable::Select(unit);
    return;
  }
}

void OnAreaCancel() {
  if (auto* caster = QelSkillUse::Instance()) caster->CancelRegionAim();
}

void WireClick(Node& button, void (*action)()) {
  const auto unlessEditing = [action] {
    if (!QelHudLayout::Editing) action();
  };
  OnClick(NeedControl(button).node(), button, unlessEditing);
}

}  // namespace

Button& NeedControl(Node& element) {
  if (auto button = element.Get<Button>()) return *button;
  if (auto image = element.Get<Graphic>()) image->SetEnabled(true);
  return NeedButton(element);
}

// Toggles the basic attack and, with ComboHelper on, also uses the first slot, except with a bow,
// a launcher or a staff in hand.
void CombatButtons::Attack() {
  if (QelHudLayout::Editing) return;
  if (auto* player = QelLocalPlayer::Find()) player->ToggleAttack();
  // With a picked skill the first slot would take that instead of firing.
  if (!QelSettings::ComboHelper || QelSkillDrag::HasPick() || FightsFromAfar()) return;
  if (auto* bar = QelHotkeyHud::Instance()) bar->UseSlot(0);
}

void QelCombatPress::OnPointerDown(PointerEvent&) {
  if (QelHudLayout::Editing) return;
  TouchClaims::SuppressLook();
  if (Action) Action();
}

void CombatButtons::WirePress(Node& button, std::function<void()> action) {
  // The click handlers go, or one touch would act twice: on the press and again on the lift.
  NeedControl(button).onClick.Clear();
  button.Each<Graphic>([&](Graphic& graphic) { graphic.hit = &graphic.node() == &button; });
  button.Need<QelCombatPress>().Action = std::move(action);
}

void CombatButtons::Wire(Node& controls) {
  const auto find = [&](std::string_view name) { return controls.Find(name, Case::Ignore); };
  if (auto button = find("R")) WirePress(*button, Attack);
  if (auto button = find("Z")) WirePress(*button, OnZTarget);
  if (auto button = find("ZMonster")) WirePress(*button, OnZMonster);
  for (std::string_view name : {"Z", "ZMonster"})
    if (auto button = find(name)) button->SetIndex(-1);
  if (auto button = find("ClearTarget")) WireClick(*button, QelTargetable::Clear);
  if (auto button = find("ChangeParty")) WireClick(*button, OnChangeParty);
  if (auto button = find("AreaSkillIptal")) {
    WireClick(*button, OnAreaCancel);
    button->SetActive(false);
  }
}
