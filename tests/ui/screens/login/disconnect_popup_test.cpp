/*
 * Drives the disconnect popup, built from a small layout pack, and checks its texts, button
 * visibility and positions. The pack is installed before Ensure so that the popup can find its
 * prefab there. One popup then goes through Show(true), Show(false) and Hide, so each check relies
 * on the state that the call before it left.
 */
#include "ui/screens/login/disconnect_popup.h"

#include <doctest/doctest.h>

#include "engine/platform/device.h"
#include "net/session/net_session.h"
#include "support/pack_maker.h"
#include "support/ui_stage.h"
#include "ui/core/kit/find_element.h"

TEST_CASE("a lost connection: quit, or connect again where that is possible") {
  RegisterUi();
  Stage stage;
  SetBuiltIn(OpenPack({{"UI/QelmExport/Disconnected/Disconnected.prefab",
                        R"({"name": "Disconnected", "rect": {"pos": [70, 0]}, "children": [
      {"name": "Frame", "children": [{"name": "Text", "components": [{"type": "Text"}]}]},
      {"name": "Text", "components": [{"type": "Text"}]},
      {"name": "Connect Again", "components": [{"type": "Button"}], "children": [{"name": "L", "components": [{"type": "Text"}]}]},
      {"name": "quitgame", "components": [{"type": "Button"}], "children": [{"name": "L", "components": [{"type": "Text"}]}]}]})"}}));
  auto& popup = QelDisconnectPopup::Ensure();
  const auto part = [&](const char* name) { return popup.node().Find("Disconnected")->Child(name); };
  popup.Show(true);
  // The prefab places its root at x 70, so a position of zero can only come from Show moving it.
  CHECK(popup.node().Find("Disconnected")->rect->Pos() == Vec2(0));
  CHECK((part("Text")->Get<Text>()->Get() == "Disconnected from server" && part("Connect Again")->Active()));
  CHECK((part("quitgame")->Below<Text>()->Get() == "Quit" && part("quitgame")->rect->Pos().x == 136));
  part("Connect Again")->Get<Button>()->Click();  // there is nothing to return to
  CHECK((part("Connect Again")->Below<Text>()->Get() == "Connect Again" && part("Text")->Active()));

  popup.Show(false);
  // Without the second button, quitgame moves from x 136 to the middle.
  CHECK((!part("Connect Again")->Active() && part("quitgame")->rect->Pos().x == 0));
  popup.Hide();
  CHECK_FALSE(part("Text")->Active());
  Device::QuitAsked();
  popup.Show(false);
  part("quitgame")->Get<Button>()->Click();
  CHECK(Device::QuitAsked());

  Destroy(popup.node());
  // Instance may return null, so the session is destroyed only if one was made.
  if (auto* session = QelNetSession::Instance()) Destroy(session->node());
  SetBuiltIn(nullptr);
}
