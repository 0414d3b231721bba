/*
 * Binds the death prompt and the target bar to a bare canvas and checks the parts that they make
 * there. The bar is then driven by selecting a unit, by a reported health packet and by clearing
 * the selection.
 */
#include <doctest/doctest.h>

#include "engine/ui/text.h"
#include "model/units/targetable.h"
#include "net/records/target_hp_packet.h"
#include "support/pack_maker.h"
#include "support/ui_screen.h"
#include "ui/core/kit/panel.h"
#include "ui/screens/status/dead_hud.h"
#include "ui/screens/status/target_bar_hud.h"

TEST_CASE("without their layouts the death prompt and the target bar build themselves") {
  Screen screen;
  Node& root = Node::Create("Root");
  Node& canvas = AddLayer(root, "HudCanvas", {});

  // A leftover box under the old name, which Bind must remove.
  Node::Create("Old_MESSAGEBOX", &canvas);
  auto& dead = QelDeadHud::Ensure(&root);
  dead.Bind(canvas);
  REQUIRE(canvas.Child("Group_Co_Dead/btn_ok"));
  CHECK(!canvas.Child("Old_MESSAGEBOX"));
  CHECK(!dead.IsVisible());

  auto& bar = QelTargetBarHud::Ensure(&root);
  bar.Bind(canvas);
  const auto frame = canvas.Child("TargetBar");
  REQUIRE(frame);
  auto& player = Node::Create("Tove", &root).Add<QelTargetable>();
  player.ServerId = 7;
  player.IsPlayer = true;
  player.Hp = 50;
  player.HpMax = 100;
  QelTargetable::Select(&player);
  CHECK(frame->ActiveSelf());
  CHECK(frame->rect->Size().y == 78);
  // This is the fill's width at half health, 50 of 100.
  CHECK(frame->Find("HpFill")->rect->Size().x == 137);

  // TargetId matches the player's ServerId. The colour's top byte is zero, yet the name must come
  // out opaque.
  bar.ShowReportedHp({.TargetId = 7, .HpMax = 100, .Hp = 50, .NameColor = 0x00FF0000});
  CHECK(frame->Find("Name")->Get<Text>()->color == Color{1, 0, 0, 1});
  QelTargetable::Clear();
  CHECK(!frame->ActiveSelf());
  Destroy(root);
}
