/*
 * Checks the filters that decide from the static settings what is drawn: effects by their id,
 * nameplates by who they belong to, and parts of a body by node name. Each setting that is changed
 * is put back for the tests that follow.
 */
#include "boot/settings.h"

#include <doctest/doctest.h>

#include "engine/scene/node.h"

TEST_CASE("which effects, names and parts of others the player wants to see") {
  using S = QelSettings;
  S::HideWeaponFX = S::HideNovaFX = true;
  // 10029 stays visible between refused ids, so the filter can't be one plain range.
  for (auto [id, allowed] : std::initializer_list<std::pair<int, bool>>{
           {10028, false}, {10029, true}, {10034, false}, {10100, false}, {10019, true}})
    CHECK(S::AllowFx(id) == allowed);
  S::GraphicEffects = false;
  CHECK(!S::AllowFx(30745));
  S::GraphicEffects = true;

  S::ShowFriendNames = false;
  CHECK(!S::AllowNameplate(false, false, false, false));
  CHECK(S::AllowNameplate(false, false, true, false));
  CHECK(S::AllowNameplate(false, true, false, false));
  S::ShowFriendNames = true;

  Node& body = Node::Create("Player_Darkwing");
  Node &wing = Node::Create("Sol_Kanat_glow_rh", &body), &glow = Node::Create("GLOW_RH", &wing),
       &arm = Node::Create("arm", &body);
  S::HideMyWings = true;
  S::HideNamedCosmetics(body, false);
  // Names match in capitals as well. The wing stays although its name holds glow_rh and
  // HideMyWings is on, because this body isn't passed as the player's own.
  CHECK((wing.ActiveSelf() && !glow.ActiveSelf() && arm.ActiveSelf()));
  S::HideWeaponFX = S::HideNovaFX = false;
  S::HideNamedCosmetics(body, true);
  // ActiveSelf asks for a node's own switch, so glow is on again under a hidden wing. The body
  // stays although its name ends in wing.
  CHECK((!wing.ActiveSelf() && glow.ActiveSelf() && body.ActiveSelf()));
  S::HideMyWings = false;
  Destroy(body);
}
