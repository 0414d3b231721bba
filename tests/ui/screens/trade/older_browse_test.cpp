// The older layout of a stall, which no pack of the sample world has.
#include <doctest/doctest.h>

#include "support/ui_screen.h"
#include "ui/core/kit/panel.h"
#include "ui/screens/market/pazar_goster_ui.h"
#include "ui/screens/market/pazar_satin_al.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/market/satis_item.h"

namespace {

Node& AddPart(Node& parent, std::string_view name) {
  Node& part = Node::Create(name, &parent);
  part.Add<UiRect>();
  return part;
}

// All three panels of the buy dialog share these child names, so a button has to be looked up
// inside its own panel.
Node& AddStep(Node& parent, std::string_view name) {
  Node& panel = AddPart(parent, name);
  AddPart(panel, "SatınAl").Add<Button>();
  AddPart(panel, "Cancel").Add<Button>();
  AddPart(panel, "FiyatGöstergesi").Add<Text>();
  return panel;
}

}  // namespace

TEST_CASE("the older stall layout has a row for each ware, named after its slot") {
  Screen screen;
  Node& root = AddPart(screen.scene, "Layout");
  AddPart(root, "PazarCancel").Add<Button>();
  auto& layout = root.Add<PazarGosterUI>();
  layout.MarketParent = AddPart(root, "Market");
  // The row that is copied sits beside Market and not in it, so that only copies are counted
  // there.
  layout.pazarItemOrginal = AddPart(root, "Row");
  layout.pazarItemOrginal->Add<SatisItem>().pazarFiyat = AddPart(*layout.pazarItemOrginal, "Price").Add<Text>();

  // Only slot 7 may give a row: slot 4 has a count but no item, slot 5 an item but no count, and
  // the others neither.
  std::vector<QelMerchantListItem> wares(8);
  wares[4] = {.ItemId = 0, .Count = 3};
  wares[5] = {.ItemId = 1001, .Count = 0};
  wares[7] = {.ItemId = 1002, .Count = 2, .Price = 1500000, .PriceType = 7};
  // The second call must replace the rows of the first, not add to them.
  for (int again = 0; again < 2; ++again) layout.Populate(wares);

  REQUIRE(layout.MarketParent->Children().size() == 1);
  // The row is named after slot 7, although it is the only one.
  CHECK(layout.MarketParent->Child("Satis_7/Price")->Get<Text>()->Get() == "1,500,000 Vuvi");
}

TEST_CASE("the older buy dialog goes from panel to panel, and stays at an amount that the stall doesn't have") {
  Screen screen;
  auto& dialog = AddPart(screen.scene, "Dialog").Add<PAZARSATINAL>();
  dialog.fiyatYeri = AddStep(dialog.node(), "Price");
  dialog.satinAlYeri = AddStep(dialog.node(), "Sure");
  dialog.amountPanel = AddStep(dialog.node(), "Amount");
  dialog.amountText = AddPart(*dialog.amountPanel, "Field").Add<InputField>();
  const auto press = [](Ref<Node> panel) { QelmPazarUtil::FindButton(panel, "SatınAl")->Click(); };
  // The panels are active when made, so they are closed before Prepare opens the first.
  dialog.CloseAll();

  // The 10 is the amount on offer, which the last panel proposes, and 250 the price that the
  // second panel shows.
  dialog.Prepare(1001, 10, 250, 3, 2);
  press(dialog.fiyatYeri);
  CHECK(!dialog.fiyatYeri->ActiveSelf());
  CHECK(dialog.satinAlYeri->Below<Text>()->Get() == "250 TC");
  press(dialog.satinAlYeri);
  CHECK(dialog.amountText->Value() == "10");

  // Letters drop out and the digits join: 1a2 is 12, more than the 10 on offer, while 1a0 is 10
  // and fits. The long number exceeds 32 bits. The accepted amount comes last because it closes
  // the panel that the others need open.
  for (const auto& [typed, accepted] : {std::pair{"1a2", false}, {"", false}, {"99999999999", false}, {"1a0", true}}) {
    CAPTURE(typed);
    dialog.amountText->Set(typed);
    press(dialog.amountPanel);
    CHECK(dialog.amountPanel->ActiveSelf() != accepted);
  }
}
