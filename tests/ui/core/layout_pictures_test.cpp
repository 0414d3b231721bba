// Shows the layouts of a sample world: SAMPLE=its folder, PICTURES=where to put them, and ONLY=a part of one's name if need be.
#include <doctest/doctest.h>

#include "engine/assets.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/ui/stage.h"
#include "ui/core/ui_element.h"
#include "ui/core/uif_builder.h"
#include "ui/core/uif_json.h"

namespace {

struct Sample {
  Sample(const std::string& folder)
      : packs{PackFile::Open(folder + "/app/application.pack"), PackFile::Open(folder + "/packs/gamedata_ui")} {
    SetBuiltIn(packs[0]);
  }
  ~Sample() { SetBuiltIn(nullptr); }
  std::array<std::shared_ptr<PackFile>, 2> packs;
};

// Groups that the client opens by itself are shown one after the other.
std::vector<Node*> HiddenGroups(Node& root) {
  std::vector<Node*> groups;
  root.Each<QelUiElement>([&](QelUiElement& e) {
    if (!e.node().ActiveSelf()) groups.push_back(&e.node());
  });
  return groups;
}

}  // namespace

TEST_CASE("the layouts of the sample world") {
  const char *folder = getenv("SAMPLE"), *pictures = getenv("PICTURES"), *only = getenv("ONLY");
  if (!folder || !pictures) return;
  Sample sample(folder);
  for (std::string_view name : sample.packs[1]->Names()) {
    auto text = sample.packs[1]->Find<TextAsset>(name);
    if (!text || !name.ends_with(".json") || (only && !ContainsFold(name, only))) continue;
    auto file = QelUifJson::ParseFile(text->text);
    if (!file || !file->root) continue;
    for (Vec2 size : {Vec2(1920, 1080), Vec2(2340, 1080), Vec2(1280, 720)}) {
      Stage stage(size);
      Node& scene = Node::Create("Login");
      QelUifBuilder::Build(*file, scene);
      auto picture = [&](std::string_view part) {
        Clock::NextFrame();
        Lifecycle::RunLateUpdates();
        ui::UpdateNow();
        auto path = fmt::format("{}/{}{}_{}x{}.png", pictures, text->name, part, size.x, size.y);
        CHECK(WritePng(path, int(size.x), int(size.y), stage.Picture()));
      };
      picture("");
      for (Node* group : HiddenGroups(scene)) {
        group->SetActive(true);
        picture("_" + group->Get<QelUiElement>()->id);
        group->SetActive(false);
      }
      Destroy(scene);
    }
  }
}
