/*
 * Mounts overlays, windows and the flat HUD from small packs made in memory, and checks what a
 * repeated request does. Packed supplies the HUD canvas, and its Pack swaps the built-in pack for
 * the files a case names; calling the factories before and after it shows what they do without
 * their layout or images. Much of it concerns reuse: an intact node is kept and put in order, a
 * damaged one is replaced, and a Ref to the old node then turns empty. The remaining cases check
 * the popup scale, the path search and the hotkey positions.
 */
#include <doctest/doctest.h>

#include "support/pack_maker.h"
#include "support/ui_screen.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/npc_quest_layout.h"
#include "ui/core/ui_core.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/export_npc_dialogue.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/export_repair_menu.h"
#include "ui/mobile/export_warp_factory.h"
#include "ui/mobile/export_window.h"
#include "ui/mobile/invite_hud.h"
#include "ui/mobile/mobile_game_play_factory.h"
#include "ui/mobile/mobile_game_play_preview.h"
#include "ui/mobile/mobile_hud_factory.h"

namespace {

// The root's name is none that a window goes by, so a node found under its proper name got it from
// the mounting code.
constexpr const char* kPlain = R"({"name":"Any","rect":{"pivot":[0,0],"pos":[30,40]}})";

// A white image.
std::string Tga(uint8_t size) {
  const char header[18] = {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, char(size), 0, char(size), 0, 24, 0};
  // The header contains zeros, so its length must be given or the string would end at the first
  // one. Three bytes follow for each pixel: Tga(5) has 18 + 75 = 93 bytes.
  return std::string(header, sizeof(header)) + std::string(size * size * 3u, '\xFF');
}

Node& Element(Node& parent, std::string_view name) {
  Node& made = Node::Create(name, &parent);
  made.Add<UiRect>();
  return made;
}

struct Packed : Screen {
  Node& hud = AddLayer(scene, "HudCanvas", {.order = 100});

  void Pack(const std::vector<std::pair<std::string, std::string>>& files) {
    RegisterUi();
    RegisterUiCore();
    SetBuiltIn(OpenPack(files));
    // Without this a case that packs twice could still be served what was loaded from the earlier
    // pack.
    QelPack::ClearLoadCache();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Packed, "an overlay is mounted once, and anew only when it is damaged") {
  Pack({{"UI/QelmExport/Controls/Controls.prefab", kPlain},
        {"UI/QelmExport/Target/Target.prefab", kPlain},
        {"UI/QelmExport/CameraControls/CameraControls.prefab", kPlain},
        {"UI/QelmExport/ChatNew/ChatNew.prefab", kPlain},
        {"UI/QelmExport/Equipment/Equipment.prefab", kPlain}});
  // Each damage alters one thing the mounting code checks: the pivot, the name or the position. A
  // row without damage only tests reuse.
  const struct {
    Ref<Node> (*ensure)(Node&);
    int order;
    bool shown;
    void (*damage)(UiRect& panel);
  } rows[] = {
      {QelQelmExportControls::Ensure, 94, true, [](UiRect& panel) { panel.SetPivot(Vec2(0.5f)); }},
      {QelQelmExportTarget::Ensure, 190, false, [](UiRect& panel) { panel.node().SetName("Other"); }},
      {QelQelmExportCameraControls::Ensure, 226, true,
       [](UiRect& panel) {
         panel.SetPos({-250, 0});
       }},
      {QelQelmExportChatNew::Ensure, -20, false, nullptr},
      {QelQelmExportInventory::Ensure, 240, false, nullptr},
  };
  for (const auto& row : rows) {
    CAPTURE(row.order);
    const auto panel = row.ensure(hud);
    REQUIRE(panel);
    CHECK((panel->ActiveSelf() == row.shown && panel->Parent()->Parent() == &scene));
    panel->Above<Canvas>()->order = 1;
    // The order was spoilt on purpose. The same panel has to come back, with the canvas order set
    // right again.
    CHECK((row.ensure(hud) == panel && panel->Above<Canvas>()->order == row.order));
    if (!row.damage) continue;
    row.damage(*panel->rect);
    // The operands run from left to right, so the Ref is read after the new mount; being empty, it
    // proves that the damaged panel was destroyed.
    CHECK((row.ensure(hud) && !panel));
  }
  // The HUD canvas plus one layer for each row: a remount must not leave its old layer behind.
  CHECK(scene.Children().size() == 1 + std::size(rows));
  CHECK(scene.Find("CameraControls")->rect->Pos() == Vec2(-10, -248));
  // The pack has no such layout, so nothing is mounted.
  CHECK(!QelQelmExportPremiumCharacter::Ensure(hud));
}

TEST_CASE_FIXTURE(Packed, "a window that the canvas has already is put in order, not copied") {
  Pack({{"UI/QelmExport/MagicAnvilNpc/MagicAnvilNpc.prefab", kPlain},
        {"UI/QelmExport/NpcQuestOnlyLook/NpcQuestOnlyLook.prefab",
         R"({"name":"Any","rect":{"pos":[9,9]},"components":[{"type":"UINpcQuest"}]})"}});
  const auto anvil = QelQelmExportAnvil::Ensure(hud);
  CHECK((anvil->Get<QelUiElement>()->id == "Group_Co_MagicAnvilNpc" && anvil->rect->Pos() == Vec2(30, 40)));
  anvil->SetParent(&Element(hud, "SafeArea"));
  anvil->SetActive(true);
  anvil->rect->SetScale(Vec2(2));
  anvil->Get<QelUiElement>()->id = "Own";
  CHECK(QelQelmExportAnvil::Ensure(hud) == anvil);
  // Visibility and scale are set anew on each request, but an id that the element already carries
  // is kept.
  CHECK((!anvil->ActiveSelf() && anvil->rect->Scale() == Vec2(1.05f) && anvil->Get<QelUiElement>()->id == "Own"));

  Node& bank = Element(Element(hud, "Deep"), "bankui");
  bank.rect->SetPos({70, 70});
  // The pack holds no bank layout, so this can only succeed by finding the nested node, which is
  // then moved up to the canvas and centred.
  CHECK((QelQelmExportBankUi::Ensure(hud) == &bank && bank.Parent() == &hud && bank.rect->Pos() == Vec2(0)));

  // A node with the right name but without UINpcQuest is useless as this window, so it is
  // destroyed and the layout is loaded in its place.
  const Ref<Node> gutted = Element(hud, "NpcQuestOnlyLook");
  const auto look = QelQelmExportNpcQuestLook::Ensure(hud);
  CHECK((!gutted && look->Get<UINpcQuest>() && look->rect->Pos() == Vec2(0)));
  CHECK(!QelQelmExportTradeMessage::Ensure(hud));
}

TEST_CASE_FIXTURE(Packed, "a path prefers children, and else looks deeper") {
  Node& deep = Element(Element(Element(hud, "A"), "Between"), "B");
  CHECK(QelQelmExportHudWindow::FindPath(hud, "a/b") == &deep);
  Node& child = Element(*hud.Child("A"), "B");
  // The direct child wins although it was created after the deeper one.
  CHECK(QelQelmExportHudWindow::FindPath(hud, "a/b") == &child);
  // An empty path, an empty part in the middle or at the end, and a missing node all give null.
  for (const char* path : {"", "A//B", "A/", "A/C"}) CHECK(!QelQelmExportHudWindow::FindPath(hud, path));
}

TEST_CASE_FIXTURE(Packed, "a popup fits its canvas, and an invitation without its layout says so") {
  Pack({});
  CHECK(!QelQelmInviteHud::TryShowParty("Tove", nullptr));
  Node& panel = Element(hud, "Panel");
  // The wanted scale, 0.9, is also the largest. A height of 1987.2 fits at 0.5, which makes 993.6
  // units usable. 9000 would need about 0.11, but the scale doesn't go below 0.2.
  for (auto [height, scale] : {std::pair{196.f, 0.9f}, std::pair{1987.2f, 0.5f}, std::pair{9000.f, 0.2f}}) {
    QelQelmUiUtil::FitToCanvas(panel, 348, height, 0.9f);
    CHECK(panel.rect->Scale().x == doctest::Approx(scale));
  }
}

TEST_CASE_FIXTURE(Packed, "the code-built windows need their main images and do without the others") {
  Pack({});
  CHECK((!QelQelmExportNpcDialogue::Ensure(hud) && !QelQelmExportRepairMenu::Ensure(hud)));
  CHECK(!QelQelmExportWarpFactory::Build(hud));
  Pack({{"UI/QelmExport/NpcDialogue/art/ui_quest_us.tga", Tga(8)},
        {"UI/QelmExport/NpcDialogue/art/msgMenu.tga", Tga(40)},
        {"UI/QelmExport/NpcDialogue/sprites/ui_quest_us.DXT_4.tga", Tga(5)},
        {"UI/QelmExport/RepairMenu/art/ui_marketing_us.DXT.tga", Tga(8)},
        {"UI/QelmExport/TeleportGate/wh_header.tga", Tga(8)},
        {"UI/QelmExport/TeleportGate/ButtonNew.tga", Tga(8)}});
  for (auto build :
       {QelQelmExportNpcDialogue::Ensure, QelQelmExportRepairMenu::Ensure, QelQelmExportWarpFactory::Build}) {
    const auto first = build(hud);
    REQUIRE(first);
    const auto second = build(hud);
    // Unlike the overlays above, these windows are rebuilt on every call: the first one is gone
    // once the second exists, and the new one starts hidden.
    CHECK((!first && second && !second->ActiveSelf()));
  }
  // The images differ in size so that the size tells which one was picked: 5 is the separate
  // sprite, 40 the menu picture.
  CHECK(QelQelmExportNpcDialogue::Button()->rect.size == Vec2(5));
  CHECK(QelQelmExportNpcDialogue::MsgMenu()->rect.Max().x == doctest::Approx(40));
  // Pictures that the pack lacks leave no empty image node, while the buttons and texts are there
  // regardless.
  CHECK((!hud.Find("image") && FindElement<Button>(hud, "Btn_Ok") && FindElement<Text>(hud, "Text_Agreement")));
}

TEST_CASE("the plain hotkeys fan out round the attack button") {
  const struct {
    int index, visible;
    float scale;
    Vec2 pos;
  } rows[] = {
      {0, 5, 1, {-73.96f, 284.47f}},  {4, 5, 1, {-229.56f, 14.96f}},     {6, 5, 1, {-229.56f, 14.96f}},
      {-1, 5, 1, {-73.96f, 284.47f}}, {7, 12, 1, {-229.56f, 14.96f}},    {3, 1, 1, {-264.83f, 215}},
      {0, 0, 2, {-346.93f, 262.4f}},  {0, 0, 0.5f, {-216.94f, 187.35f}},
  };
  for (const auto& row : rows)
    CHECK(glm::distance(QelMobileHudFactory::DefaultSlotPos(row.index, row.visible, row.scale), row.pos) < 0.02f);
}

TEST_CASE_FIXTURE(Packed, "an authored flat HUD is completed once and stays hidden") {
  CHECK(!QelMobileGamePlayPreview::EnsurePanels(hud));
  // The layout has an older inventory group that must go, a skill group that makes a second skill
  // panel needless, and a Cap_HP that must not be doubled. Cap_MP is absent and has to be added.
  Pack({{"UI/Mobile/MobileGamePlayCanvas.prefab", R"({"name":"Any","components":[{"type":"Canvas"}],"children":[
      {"name":"Older","components":[{"type":"QelUiElement","id":"Group_Ka_Inventory"}]},
      {"name":"Skills","components":[{"type":"QelUiElement","id":"Group_Mobile_Skill"}]},
      {"name":"StatePanel","components":[{"type":"Image"}],"children":[
        {"name":"Mute","components":[{"type":"QelUiElement","id":"Cap_HP"}]}]},
      {"name":"StatePanel","components":[{"type":"Image"}]}]})"}});
  const auto flat = QelMobileGamePlayPreview::EnsurePanels(hud);
  REQUIRE(flat);
  CHECK((flat->Get<Canvas>()->order == 220 && !flat->Child("Older") && !flat->Child("SkillPanel")));
  CHECK((FindElements(*flat, "Cap_HP").size() == 1 && FindElements(*flat, "Cap_MP").size() == 2));
  CHECK(FindElement(*flat, "35")->rect->Pos() == Vec2(442, -116));

  // Enabling shows the panels. The next request must return the same canvas and hide them again,
  // not build another.
  QelMobileGamePlayPreview::Enable(hud);
  CHECK(flat->Child("InventoryPanel")->ActiveSelf());
  CHECK((QelMobileGamePlayPreview::EnsurePanels(hud) == flat && !flat->Child("InventoryPanel")->ActiveSelf()));
}

TEST_CASE_FIXTURE(Packed, "the flat HUD in code has what the screens look for") {
  Node& flat = QelMobileGamePlayFactory::Build();
  // Build takes no parent, so the result is hung under the scene here.
  flat.SetParent(&scene);
  CHECK(FindElement(flat, "btn_inventory")->rect->Pos().x == -368);
  CHECK(FindElement(flat, "btn_exit")->rect->Pos().x == 368);
  CHECK(FindElement(flat, "27")->rect->Pos() == Vec2(437, -628));
  // Both buttons share one place on purpose.
  CHECK(FindElement(flat, "btn_mage3")->rect->Pos() == FindElement(flat, "btn_mage2")->rect->Pos());
  CHECK(QelMobileGamePlayFactory::BuildFlatChat(scene).Child("ChatPanel/ChatFull/Scroll View/Viewport/Content"));
}
