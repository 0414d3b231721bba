// Shows every layout of a sample world; ONLY=a part of one's name picks some.
#include <doctest/doctest.h>

#include "engine/assets.h"
#include "ui/core/safe_area.h"
#include "ui/core/screen.h"
#include "ui/core/ui_element.h"
#include "ui/core/uif_builder.h"
#include "ui/core/uif_json.h"

namespace {

// Groups that the client opens by itself are shown one after the other.
std::vector<Node*> HiddenGroups(Node& root) {
  std::vector<Node*> groups;
  root.Each<QelUiElement>([&](QelUiElement& e) {
    // ActiveSelf is the node's own switch, so a shown element inside a hidden group is not listed.
    if (!e.node().ActiveSelf()) groups.push_back(&e.node());
  });
  return groups;
}

// What the client will write into them.
void FillTexts(Node& root) {
  root.Each<Text>([](Text& text) {
    auto tag = text.node().Get<QelUiElement>();
    if (!tag || !text.Get().empty()) return;
    // The box decides the sample: 100 by 60 wraps but still gets "255", 300 by 60 gets the long
    // text, and 300 by 20 gets the name on one line.
    Vec2 size = text.node().rect->Size();
    text.wrap = size.y > 40;
    text.Set(size.x < 110 ? "255"
             : text.wrap  ? "Ships of both nations meet in the harbour. Whoever comes by sea pays no toll until the lamps are lit."
                          : "Brann Oakenhand");
  });
}

void Show(const TextAsset& text, Vec2 size, float notch) {
  auto file = QelUifJson::ParseFile(text.text);
  if (!file || !file->root) return;
  Screen screen(size);
  // The notch is taken off both sides: a width of 2340 with 90 leaves 2160, starting at x = 90.
  Device::Edit().safeArea = {{notch, 0}, {size.x - 2 * notch, size.y}};
  QelUifBuilder::Build(*file, screen.scene);
  FillTexts(screen.scene);
  QelSafeArea::RefreshLoose(true);
  screen.Save(text.name);
  // The list is complete before any group is switched on. Each group goes off again after its
  // picture, so that it does not cover the next one.
  for (Node* group : HiddenGroups(screen.scene)) {
    group->SetActive(true);
    screen.Save(text.name + "_" + group->Get<QelUiElement>()->id);
    group->SetActive(false);
  }
}

}  // namespace

TEST_CASE("the layouts of the sample world") {
  const char *folder = getenv("SAMPLE"), *only = getenv("ONLY");
  // Without SAMPLE the case passes and draws nothing, while a folder whose pack does not open
  // fails it.
  if (!folder) return;
  auto pack = PackFile::Open(fmt::format("{}/packs/{}", folder, QelPack::kUiBundleName));
  REQUIRE(pack);
  for (std::string_view name : pack->Names()) {
    auto text = name.ends_with(".json") ? pack->Find<TextAsset>(name) : nullptr;
    if (!text || (only && !ContainsFold(name, only))) continue;
    Show(*text, {1920, 1080}, 0);
    Show(*text, {2340, 1080}, 90);
    Show(*text, {1280, 720}, 0);
  }
}
