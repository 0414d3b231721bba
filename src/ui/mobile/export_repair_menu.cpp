/*
 * Builds the repair prompt in code from exported sprites: a dim layer over the whole canvas, and
 * on it a scaled panel with title, price and two answers. `Ensure` removes an older prompt, checks
 * the art it can't do without and hands over to `Build`. The sprites are shared by the whole file.
 */
#include "ui/mobile/export_repair_menu.h"

#include "engine/base/log.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_art.h"

using namespace ExportArt;

namespace {

constexpr std::string_view kSpriteFolder = "UI/QelmExport/RepairMenu/sprites";
constexpr std::string_view kCoin = "ui_el_inven_us.DXT_3";

// A sprite of its own is preferred. Otherwise the same picture is cut out of the atlas at `slice`.
std::shared_ptr<Sprite> LoadMarketing(std::string_view name, Rect slice) {
  const auto named = Named(kSpriteFolder, name);
  return named ? named : PartOfAtlas("UI/QelmExport/RepairMenu/art/ui_marketing_us", slice);
}

ExportSprite panelSprite([] { return LoadMarketing("ui_marketing_us.DXT_1", {{1, 15}, {257, 106}}); });
ExportSprite buttonSprite([] { return LoadMarketing("ui_marketing_us.DXT_2", {{366, 484}, {73, 25}}); });
// Has no atlas to fall back on, and `Ensure` doesn't ask for it, so the prompt may be built
// without it.
ExportSprite pressedSprite([] { return Named(kSpriteFolder, "ui_marketing_us.DXT_3"); });
ExportSprite coinSprite([] {
  const auto own = Named(kSpriteFolder, kCoin);
  return own ? own : Named("UI/QelmExport/MagicAnvilNpc/art", kCoin);
});

void AddDim(const Panel& root) {
  Image& dim = AddColor(root, "Dim", Stretched(), kBlack.WithAlpha(0.35f));
  dim.hit = false;
  Button& button = MakeButton(dim);
  button.look.kind = ButtonLook::Kind::None;
  button.SetEnabled(false);
}

void AddPrice(const Panel& panel) {
  // Texts don't grow to fill their boxes, so they are given the sizes that do.
  constexpr Look kTitle{.text = Rgb(0x8080FF), .size = 29};
  constexpr Look kPrice{.text = Rgb(0xABABAB), .size = 26};
  panel.AddLabel("Text (Legacy)", Centred(298.9f, 33.79f, {0, 50.2f}), "Repair Cost", kTitle);
  Text& price = panel.AddLabel("Text (Legacy) (1)", Centred(298.9f, 30, {0, 13}), "0", kPrice);
  // The coin is optional. It hangs inside the price's label, so it moves along with it.
  if (!coinSprite.Get()) return;
  Image& coin = AddImage(Inside(price), "image", Centred(55, 55, {-64.3f, 0}), coinSprite.Get());
  coin.keepAspect = true;
  coin.hit = false;
}

void AddAnswer(const Panel& panel, std::string_view name, std::string_view label, float x) {
  Image& face = AddImage(panel, name, Centred(124.3839f, 39.9425f, {x, -51.6287f}), buttonSprite.Get());
  MakeButton(face, pressedSprite.Get());
  Inside(face).AddLabel("Text (Legacy)", Stretched(), label, {.text = kWhite, .size = 21});
}

Node& Build(Node& canvas) {
  const Panel root = AddRoot(canvas, QelQelmExportRepairMenu::RootName, Stretched());
  AddDim(root);
  // The panel has the same name as the root, so the result of a search for "RepairMenu" depends on
  // where it starts.
  const Panel panel = Inside(AddImage(root, "RepairMenu", Centred(443.7073f, 183.0077f), panelSprite.Get()));
  // Scales the contents too: the panel appears about 310.6 by 128.1, while the places inside it
  // are still given in unscaled units.
  panel.node().rect->SetScale(Vec2(0.7f));
  AddPrice(panel);
  AddAnswer(panel, "Repair", "O K", -129.9081f);
  AddAnswer(panel, "Cancel", "Cancel", 137);
  return root.node();
}

}  // namespace

Ref<Node> QelQelmExportRepairMenu::Ensure(Node& canvas) {
  // The older prompt goes before the art is checked, so references to it are void even when none
  // is answered.
  if (const auto older = QelSafeArea::Find(canvas, RootName)) Destroy(*older);
  if (panelSprite.Get() && buttonSprite.Get()) return Build(canvas);
  LogError("[RepairMenu] Missing ui_marketing_us.DXT_1 / DXT_2 sprites");
  return nullptr;
}
