/*
 * Checks how a parsed layout becomes a tree of nodes and how its elements are found afterwards.
 * Text goes through QelUifJson into a QelUifFile, QelUifBuilder makes nodes from it under a stage,
 * and the BuildResult keeps tables by id for elements, texts, buttons and other kinds. The Layout
 * fixture does this in its constructor, so a case starts with a finished tree. Later cases replace
 * a group, drive a button's pictures and mount templates that name layouts.
 */
#include "ui/core/uif/uif_builder.h"

#include <doctest/doctest.h>

#include "engine/assets/template.h"
#include "engine/ui/controls.h"
#include "support/pack_maker.h"
#include "support/ui_stage.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/template_mount.h"
#include "ui/core/ui_core.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/core/uif/uif_elements.h"
#include "ui/core/uif/uif_json.h"

namespace {

// The argument is the inside of the root object, without its braces. Broken text throws out of
// ParseFile.
QelUifFile Parse(std::string root) { return *QelUifJson::ParseFile("{\"root\":{" + root + "}}"); }

struct Layout : Stage {
  QelUifBuilder::BuildResult ui;
  Layout(const std::string& root, std::string_view group = "") {
    // The texture has to be in the table before the group is built, because the builder looks
    // images up by name there. Its 100 by 50 pixels matter for the uv values checked below.
    ui.Textures["sheet"] = Texture::Make(100, 50);
    ui.Root = QelUifBuilder::AppendScreenGroup(Parse(root), Stage::root, ui, group, false);
  }
  Rect PlaceOf(std::string_view id) {
    // Position and size are relative to the parent, unlike the regions in the layout.
    auto& rect = *ui.ById[id];
    return {rect.Pos(), rect.Size()};
  }
  Rect ImageOf(std::string_view id) { return ui.ById[id]->node().Get<TexImage>()->uv; }
};

}  // namespace

TEST_CASE("elements lie where the design says") {
  Layout layout(R"("type":"base","id":"all","region":{"left":312,"top":234,"right":712,"bottom":534},"children":[
      {"type":"base","id":"a","region":{"left":332,"top":500,"width":30,"height":20},"children":[
        {"type":"base","id":"b","region":{"left":334,"top":501,"right":320,"bottom":511}}]},
      {"type":"base","id":"bare","children":[{"type":"base","id":"c","region":{"left":9,"width":3}}]}])");
  CHECK(layout.PlaceOf("all") == Rect{{0, 0}, {400, 300}});
  // Regions count from the corner of the whole design with y down, positions from the parent with
  // y up: 332 - 312 = 20 and 234 - 500 = -266.
  CHECK(layout.PlaceOf("a") == Rect{{20, -266}, {30, 20}});
  // The right edge lies left of the left one, 320 - 334 = -14, and the width becomes 0 instead of
  // negative.
  CHECK(layout.PlaceOf("b") == Rect{{2, -1}, {0, 10}});
  CHECK(layout.PlaceOf("bare") == Rect{{0, 0}, {0, 0}});
  // Its region has a width but no height and is not used: the element gets the full design of 1024
  // by 768. Without any region, as in "bare", the size is 0.
  CHECK(layout.PlaceOf("c") == Rect{{0, 0}, {1024, 768}});

  using Region = std::optional<QelUifRegion>;
  struct Row {
    Region region;
    Vec2 size;
    float scale;
  };
  // The scale is the smallest of 1024 / width, 768 / height and 1. So 2048 by 768 gives 0.5, while
  // 512 by 384 is not blown up to 2. A region with its edges swapped falls back to 1024 by 768.
  for (const Row& row : {Row{Region({.width = 2048, .height = 768}), {2048, 768}, 0.5f},
                         {Region({.right = 512, .bottom = 384}), {512, 384}, 1},
                         {Region({.left = 10, .right = 5}), {1024, 768}, 1},
                         {{}, {1024, 768}, 1},
                         {Region({.left = INT32_MIN, .top = INT32_MIN, .right = INT32_MAX, .bottom = INT32_MAX}),
                          Vec2(0x1p32f), 768 / 0x1p32f}}) {
    QelUifBuilder::CenterDesignRoot(*layout.ui.Root, row.region);
    CHECK((layout.ui.Root->Size() == row.size && layout.ui.Root->Scale() == Vec2(row.scale)));
  }
}

TEST_CASE("every kind of element is made of its parts and found by its id") {
  Layout layout(R"("type":"base","id":"own","region":{"width":400,"height":300},"children":[
      {"type":"image","id":"seen","texture":"x/Sheet_us.png","uv":[0,0.5,1,0]},{"type":"image","id":"unseen","texture":"none"},
      {"type":"string","id":"word","text":"Hi","color":4278190080,"fontHeight":20,"fontFlags":1,"style":83886080},
      {"type":"edit","id":"Edit_PW","children":[{"type":"string","id":"lost"}]},{"type":"edit","id":"Edit_ID"},
      {"type":"area","id":"7"},{"type":"BUTTON","id":"CheckHelmet"},
      {"type":"button","id":"btn_ok","children":[
        {"type":"image","reserved":1,"texture":"sheet","uv":[0.5,0,1,1],"children":[{"type":"string","id":"pressed"}]},
        {"type":"string","id":"label","style":4194304}]},
      {"type":"progress","id":"hp","region":{"width":80,"height":9},"children":[{"type":"image"},{"type":"image","texture":"sheet"}]},
      {"type":"button","id":"BTN_OK"},{"type":"list","id":"Group_Notice_1"}])",
                "Group_Co_Test");
  auto& ui = layout.ui;
  // The name of the group takes the place of the root's own id, so "own" is not in the table.
  CHECK((ui.Root == ui.ById["group_co_test"] && !ui.ById["own"] &&
         ui.Root->node().Get<QelUiElement>()->uiType == "base"));
  // "x/Sheet_us.png" finds "sheet" without its folder, case, "_us" and extension. Each side is
  // drawn in by a quarter of a pixel, 0.25 / 100 = 0.0025 and 0.25 / 50 = 0.005. The v axis is
  // turned over, so 0 to 0.5 becomes 0.5 to 1.
  CHECK(layout.ImageOf("seen") == Rect{{0.0025f, 0.505f}, {0.995f, 0.49f}});
  // An image whose texture is unknown stays in the tree and in the table, but is fully
  // transparent.
  CHECK(ui.ById["unseen"]->node().Get<TexImage>()->color.a == 0);

  Text& word = *ui.Texts["WORD"];
  CHECK((word.Get() == "Hi" && word.size == 22 && word.style == FontStyle::Bold && word.align == Align::Left));
  // The layout asks for 4278190080, which is 0xFF000000 or opaque black, and gets this light
  // colour instead.
  CHECK(word.color == Color{0.92f, 0.9f, 0.78f, 1});
  // What an edit field is for follows from its id. Its children are not built, which is why "lost"
  // has no entry.
  CHECK((ui.Inputs["Edit_PW"]->content == InputField::Content::Password &&
         ui.Inputs["Edit_PW"]->placeholder->Get() == "Password"));
  CHECK((ui.Inputs["edit_id"]->placeholder->Get() == "Account" && !ui.ById["lost"]));
  // The type is read without regard to case, and the id makes this button a toggle, so it is
  // missing among the buttons.
  CHECK((ui.ById["7"]->node().Get<Image>()->hit && ui.Toggles["checkhelmet"] && !ui.Buttons["checkhelmet"]));

  CHECK(ui.Buttons["btn_ok"]->node().Name() == "button_BTN_OK");  // the later of two
  // Ids that differ only in case share one entry, but the earlier button is still in the tree. An
  // exact search finds it.
  Node& ok = *FindElement(ui.Root->node(), "btn_ok", {.fold = Case::Exact});
  // The image with reserved 1 is not the face of the button at rest, so its uv does not show up
  // here. The text inside that image is not built, while the one beside it is.
  CHECK((ok.Get<TexImage>()->uv == Rect{{0, 0}, {1, 1}} && ui.Texts["label"]->align == Align::Center &&
         !ui.Texts["pressed"]));
  CHECK(!ui.ById["Group_Notice_1"]->node().ActiveSelf());

  ui.Progresses["hp"]->SetAmount(0.5f);
  // Half of 80 is 40, and the uv shrinks by the same share, so the picture is cut off and not
  // squeezed.
  CHECK((ui.Progresses["hp"]->fill->node().rect->Local().size.x == 40 && ui.Progresses["hp"]->fill->uv.size.x == 0.5f));
  ui.Progresses["hp"]->SetAmount(-1);
  CHECK(ui.Progresses["hp"]->fill->uv.size.x == 0);

  // The tables can be made again from the nodes alone and then lead to the same objects.
  auto again = QelUifBuilder::CollectFromHierarchy(layout.root);
  CHECK((again.ById.Count() == ui.ById.Count() && again.Texts["word"] == ui.Texts["word"] &&
         again.Progresses["hp"] == ui.Progresses["hp"]));
}

TEST_CASE("a group takes the place of those with its name") {
  Layout layout(R"("type":"base")", "Group_Co_Inn");
  auto first = layout.ui.Root;
  QelUifFile file = Parse(R"("type":"base","id":"inn")");
  auto second = QelUifBuilder::ReplaceScreenGroup(file, layout.root, layout.ui, "group_co_inn", true);
  // The reference first turns empty because its node was destroyed. The names match without regard
  // to case, and the last argument makes the new group start hidden.
  CHECK((!first && second && layout.ui.ById["Group_Co_Inn"] == second && !second->node().ActiveSelf()));
  CHECK(layout.root.Children().size() == 1);
  // A file without a root gives no group.
  CHECK(!QelUifBuilder::ReplaceScreenGroup({}, layout.root, layout.ui, "other", true));
}

TEST_CASE("a button shows its state") {
  Stage stage;
  auto& image = stage.Add<TexImage>({0, 0}, {10, 10});
  auto& button = image.node().Add<Button>();
  auto& visual = image.node().Add<QelUiButtonVisual>();
  QelUiButtonVisual::Frames frames;
  // The x of each frame is its own number, so the state on show can be read back from the image's
  // uv.
  for (size_t i = 0; i < 4; ++i) frames[i] = {{float(i), 0}, {1, 1}};
  visual.Setup(image, Texture::Make(4, 4), frames, false);

  PointerEvent event;
  auto shown = [&] {
    visual.Refresh();
    return QelUiButtonVisual::Frame(image.uv.pos.x);
  };
  CHECK(shown() == QelUiButtonVisual::Normal);
  visual.OnPointerEnter(event);
  CHECK(shown() == QelUiButtonVisual::On);
  visual.OnPointerDown(event);
  CHECK(shown() == QelUiButtonVisual::Down);
  button.interactable = false;
  // Being disabled goes before being pressed, as the pointer is still down here.
  CHECK(shown() == QelUiButtonVisual::Disable);
  button.interactable = true;
  visual.SetEnabled(false);
  visual.SetEnabled(true);
  CHECK(shown() == QelUiButtonVisual::Normal);  // hidden while it was pressed
  visual.SetOn(true);
  // SetOn shows the Down frame on a plain button and the On frame once it is used as a toggle.
  CHECK(shown() == QelUiButtonVisual::Down);
  visual.UseAsToggle();
  CHECK(shown() == QelUiButtonVisual::On);
}

TEST_CASE("a template may name a layout as one of its groups") {
  RegisterUi();
  RegisterUiCore();
  SetBuiltIn(
      OpenPack({{"UI/Hud.prefab", R"({"name":"Hud","components":[{"type":"Canvas"}],"children":[
      {"layout":"UI/CoInn/co_inn","group":"Group_Co_Inn"},{"layout":"UI/CoInn/broken","group":"Group_Co_Broken"}]})"},
                {"UI/CoInn/co_inn.json", R"({"root":{"type":"base","children":[{"type":"button","id":"btn_close"}]}})"},
                {"UI/CoInn/broken.json", "{\"root\":"}}));
  {
    // The stage ends with this block, while the pack that its template came from is still set.
    Stage stage;
    auto hud = QelUifBuilder::CollectFromHierarchy(LoadAsset<Template>("UI/Hud")->Make(&stage.root));
    // The second layout is cut off in the middle. It costs its own group and leaves the rest of
    // the template usable.
    CHECK((hud.ById["Group_Co_Inn"] && hud.Buttons["btn_close"]->Running() && !hud.ById["Group_Co_Broken"]));

    Mount mount{"UI/Hud", "HudLayer", "Hud", {190}};
    auto window = MountTemplate(stage.root, mount);
    // A mounted window starts hidden, and mounting it again returns the same one instead of a
    // second copy.
    CHECK((window && !window->ActiveSelf() && window->Above<Canvas>() && MountTemplate(stage.root, mount) == window));
    CHECK((stage.root.Child("HudLayer")->Get<Canvas>()->order == 190 &&
           !MountTemplate(stage.root, {"UI/None", "NoLayer", "None"})));
  }
  SetBuiltIn(nullptr);
}
