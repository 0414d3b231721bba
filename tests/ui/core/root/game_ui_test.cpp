/*
 * Checks when the game's windows are bound, shown and closed. The small windows here append to the
 * shared string told, so one comparison covers the calls, their order and their number. QelGameUi
 * works from the table in Screens(), which the case replaces and puts back at the end. The case
 * enters the game, ends a life and a zone, goes to character select and enters again.
 */
#include "ui/core/root/game_ui.h"

#include <doctest/doctest.h>

#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "net/records/character_records.h"
#include "support/pack_maker.h"
#include "support/ui_screen.h"
#include "ui/core/root/game_screen.h"
#include "ui/core/ui_core.h"

namespace {

std::string told;

struct Bag : Component, Singleton<Bag> {
  void Bind(const QelUifBuilder::BuildResult& hud) {
    told += hud.ById["Group_El_Inventory"] ? "bag bound, " : "no bag, ";
  }
  void Hide() { told += "bag closed, "; }
};
struct Shop : Component, Singleton<Shop> {
  void Hide() { told += "shop closed, "; }
};
struct Broken : Component, Singleton<Broken> {
  void Bind(Node&) { throw std::runtime_error("no such element"); }
};
struct Chat : Component, Singleton<Chat> {
  void Bind(Node& canvas) { told += canvas.Name() + ", "; }
  void ApplyNation(int nation) { told += fmt::format("nation {}, ", nation); }
};

std::string Element(std::string_view id) {
  // Doubled braces come out of fmt as single ones. {0} is used twice, so the id is also the name
  // of the node.
  return fmt::format(
      R"({{"name":"{0}","components":[{{"type":"UiRect"}},{{"type":"Image"}},{{"type":"QelUiElement","id":"{0}"}}]}})",
      id);
}

}  // namespace

TEST_CASE(
    "the game's windows are bound once and closed with what they belong to, and one that fails takes only its guard "
    "along") {
  Screen screen;
  RegisterUi();
  RegisterUiCore();
  SetBuiltIn(
      OpenPack({{"UI/HudCanvas.prefab",
                 fmt::format(R"({{"name":"Any","components":[{{"type":"Canvas"}}],"children":[{},{},{},{},{}]}})",
                             Element("Group_Ka_StateBar"), Element("Group_El_StateBar"), Element("Group_El_Inventory"),
                             Element("TargetBar"), Element("Logo"))}}));
  // This is a copy, because Screens() gives access to the shared table that the next statement
  // overwrites.
  const auto screens = QelGameUi::Screens();
  QelGameUi::Screens() = {WindowOf<Bag>("bag"),
                          LocalWindowOf<Shop>("shop"),
                          HudOf<Broken>("broken", Guard::NpcUi),
                          HudOf<Chat>("skipped", Guard::PartyHud),
                          StepOf("after", [](const Hud& hud) { told += fmt::format("for {}, ", hud.nation); }),
                          HudOf<Chat>("chat", Guard::Overlay)};
  auto& ui = QelGameUi::Ensure();

  const auto invite = [] { QelGameUi::OnceShown([] { told += "invited, "; }); };
  // Nothing is shown yet, so this call waits and its word comes last in the log.
  invite();
  QelEnterGameContext context;
  context.NationId = 2;
  ui.ShowForEnterGame(context, {});
  // Broken throws while it is bound, yet later entries still run. Chat stands in the table twice
  // but reports the canvas once, while the nation reaches it twice.
  CHECK(told == "bag bound, for 2, HudCanvas, bag closed, shop closed, nation 2, nation 2, invited, ");
  const auto shown = [&](const char* id) { return ui.Index().ById[id] && ui.Index().ById[id]->node().Active(); };
  CHECK((shown("Group_El_StateBar") && !shown("Group_Ka_StateBar") && !shown("Group_El_Inventory")));
  CHECK((hudCanvas && hudCanvas->Active()));

  told.clear();
  OnScopeEnded(GameScope::Life);
  OnScopeEnded(GameScope::Zone);
  invite();
  // The two scopes together close the shop once and leave the bag alone. With the game on screen,
  // OnceShown runs its function right away.
  CHECK(told == "shop closed, invited, ");
  told.clear();
  ui.HideForCharacterSelect();
  CHECK((told == "bag closed, shop closed, " && !hudCanvas && !shown("Group_El_StateBar")));
  // This one waits for the next showing and is dropped with the connection, so a single "invited"
  // follows below.
  invite();  // over the connection that ends now
  OnScopeEnded(GameScope::Connection);
  told.clear();
  invite();
  ui.ShowForEnterGame({}, {});
  // Neither "bag bound" nor "for 1" appears: the binding is not repeated on a second entry, only
  // the nation is applied anew.
  CHECK((told == "nation 1, nation 1, invited, " && shown("Group_El_StateBar")));

  QelGameUi::Screens() = screens;
  Destroy(ui.node());
}
