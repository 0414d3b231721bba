// Every layout as its file has it, and the boxes by which the game speaks to the player.
#include "sheets.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/notify.h"
#include "ui/core/safe_area.h"
#include "ui/core/text_prompt.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"

namespace {

// Groups that the client opens by itself are shown one after the other.
std::vector<Node*> HiddenGroups(Node& root) {
  // The groups are collected before any is opened, so Show can switch them on and off without
  // disturbing the walk through the tree.
  std::vector<Node*> groups;
  root.Each<QelUiElement>([&](QelUiElement& e) {
    if (!e.node().ActiveSelf()) groups.push_back(&e.node());
  });
  return groups;
}

// What the client will write into them.
void FillTexts(Node& root) {
  root.Each<Text>([](Text& text) {
    auto tag = text.node().Get<QelUiElement>();
    // Only empty texts of layout elements are filled; words that the layout brings along stay as
    // they are.
    if (!tag || !text.Get().empty()) return;
    Vec2 size = text.node().rect->Size();
    // The element's size decides the sample. Less than 110 wide gets a number, otherwise more than
    // 80 high gets a wrapped paragraph, and the rest get a name. A text of 100 by 90 wraps but
    // still gets the number, as the width is asked first.
    text.wrap = size.y > 80;
    text.Set(
        size.x < 110 ? "255"
        : text.wrap
            ? "Ships of both nations meet in the harbour. Whoever comes by sea pays no toll until the lamps are lit."
            : "Brann Oakenhand");
  });
}

// A message box never shows these together with "Yes" and "No".
void KeepOnlyYesAndNo(Node& box) {
  for (const char* id : {"Btn_Ok", "btn_cancel", "Edit_Common"})
    if (const auto element = FindElement(box, id)) Destroy(*element);
}

// Builds one layout, completes it as the client would and saves it, then saves it again for each
// group that starts hidden. A file that can't be parsed or has no root is passed over without a
// picture.
void Show(const TextAsset& text) {
  const auto file = QelUifJson::ParseFile(text.text);
  if (!file || !file->root) return;
  Sheet sheet;
  QelUifBuilder::Build(*file, sheet.root);
  FillTexts(sheet.root);
  // A button "btn_yes" is what marks a layout as a message box.
  if (FindElement(sheet.root, "btn_yes")) KeepOnlyYesAndNo(sheet.root);
  QelSafeArea::RefreshLoose(true);
  const std::string name = "layout_" + text.name;
  sheet.Save(name);
  for (Node* group : HiddenGroups(sheet.root)) {
    group->SetActive(true);
    sheet.Save(name + "_" + group->Get<QelUiElement>()->id);
    // Hidden again before the next one opens, so each picture has only its own group added.
    group->SetActive(false);
  }
}

}  // namespace

// Takes every name in the pack that ends in ".json" for a layout. The pack stays open until all of
// them have been shown.
void ShowLayouts() {
  const auto pack = OpenUiPack();
  for (const std::string_view name : pack->Names())
    if (name.ends_with(".json")) Show(*pack->Find<TextAsset>(name));
}

// Shows the boxes one after the other on one layer, so each has to be replaced or hidden before
// the next picture.
void ShowNotices() {
  Sheet sheet;
  Node& layer = AddLayer(sheet.root, "Hud", {.reference = {1024, 768}, .match = 0.5f});
  Panel(layer, *layer.rect).AddBox("Ground", Stretched(), {.color = Rgb(0x59626B)});
  const std::pair<const char*, void (*)()> notices[] = {
      {"info", [] { QelNotify::Info("The harbour closes at dusk."); }},
      {"warning", [] { QelNotify::Warn("The server doesn't answer. Please try again in a few minutes."); }},
      {"error", [] { QelNotify::Error("This name is taken."); }},
      {"critical", [] { QelNotify::Critical("The game's data are damaged."); }},
      {"ok", [] { QelNotify::Ok("Clan", "You have joined the Harbour Watch."); }},
      {"busy", [] { QelNotify::Busy("Trade", "Osk is still deciding."); }},
      {"wait", [] { QelNotify::Wait("Entering..."); }}};
  for (const auto& [name, show] : notices) {
    show();
    sheet.Save(fmt::format("notice_{}", name));
  }
  // The last notice, "wait", would otherwise still stand there when the prompt is saved.
  QelNotify::Instance()->Hide();

  QelTextPrompt::Ensure(&layer)->Show("Whisper", "Name", [](const std::string&) {});
  sheet.Save("notice_prompt");

  QelLoadingOverlay::Show("", 0);
  // No frames are run before this picture, so it has the overlay as it first appears. The next two
  // wait ten frames, one second at the loop's step of 0.1, after the progress has changed.
  sheet.Save("notice_loading_1", 0);
  QelLoadingOverlay::SetProgress(0.45f, "Loading terrain...");
  sheet.Save("notice_loading_2", 10);
  QelLoadingOverlay::SetProgress(1);
  sheet.Save("notice_loading_3", 10);
}
