/*
 * Lays an extra image over a slot's icon, with a texture chosen by the item's class and the race
 * it needs. Apply takes the cover that the area already has, or makes one, so a slot can be filled
 * again and again. It then sets the texture, moves the cover directly in front of the icon and
 * brings the labels in front of both.
 */
#include "ui/core/item_cover.h"

#include "boot/content.h"
#include "engine/ui/graphic.h"
#include "kit/code_text.h"
#include "model/items/item_database.h"
#include "ui/core/safe_area.h"

namespace {

constexpr std::string_view kName = "ItemCover";
constexpr uint8_t kLastPlainRace = 100;  // higher ones number the armour sets

constexpr CodeText kFiles[] = {
    {1, "magic.png"},           {2, "lair.png"},           {3, "craft.png"},   {4, "unique.png"},  {5, "upgrade.png"},
    {6, "event.png"},           {7, "familar.png"},        {8, "cosplay.png"}, {9, "cosplay.png"}, {10, "soul.png"},
    {11, "upgraderebirth.png"}, {12, "uniquerebirth.png"}, {13, "store.png"},  {14, "soul.png"},
};

std::shared_ptr<Texture> Load(std::string_view file) {
  // A failed load stays as null and isn't tried again. The keys are views, so their text must live
  // as long as the cache, as the literal file names here do.
  static std::map<std::string_view, std::shared_ptr<Texture>> cache;  // with the misses
  const auto [entry, isNew] = cache.try_emplace(file);
  if (isNew) entry->second = QelContent::Load<Texture>(fmt::format("Assets/Nodes/Misc/Cover/{}", file));
  return entry->second;
}

TexImage& Ensure(Node& area) {
  const auto found = area.Find(kName);
  return (found ? *found : Node::Create(kName, &area)).Need<TexImage>();
}

// The image that is called so, else the first one, which may be a frame.
Node* FindIcon(Node& area) {
  Node* named = nullptr;
  Node* first = nullptr;
  area.Each<TexImage>([&](TexImage& image) {
    // Otherwise a cover from an earlier call could be taken for the icon.
    if (image.node().Named(kName)) return;
    if (!first) first = &image.node();
    if (!named && image.node().Named("Icon")) named = &image.node();
  });
  return named ? named : first;
}

void PlaceOverIcon(Node& area, Node& cover) {
  Node* icon = FindIcon(area);
  // When the area itself shows the icon, the cover becomes its child and not its sibling.
  if (icon == &area) icon = nullptr;
  Node& container = icon ? *icon->Parent() : area;
  if (cover.Parent() != &container) cover.SetParent(&container);
  cover.rect->Stretch().SetScale(Vec2(1));
  // Going last first takes the cover out from before the icon, whose index is then final. With the
  // cover at 0 and the icon at 1, the icon drops to 0 and the cover lands at 1.
  cover.SetIndex(-1);
  if (icon) cover.SetIndex(icon->Index() + 1);
  QelItemCover::RaiseLabels(container);
  // The labels may lie beside the icon or elsewhere in the area, so both places are searched.
  if (&container != &area) QelItemCover::RaiseLabels(area);
}

}  // namespace

void QelItemCover::Apply(Node& area, uint32_t itemId) {
  TexImage& cover = Ensure(area);
  cover.texture = itemId ? TextureFor(itemId) : nullptr;
  cover.color = kWhite;
  cover.hit = false;
  // Without a texture the image is switched off, but its node stays for the next item.
  cover.SetEnabled(bool(cover.texture));
  PlaceOverIcon(area, cover.node());
}

std::shared_ptr<Texture> QelItemCover::TextureFor(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok() || !item.Ext) return nullptr;
  const std::string_view file = FileFor(item.Ext->ByMagicOrRare, item.Basic->ByNeedRace);
  // A class without a cover stops here, so no empty name gets into the cache.
  return file.empty() ? nullptr : Load(file);
}

std::string_view QelItemCover::FileFor(uint8_t attrib, uint8_t needRace) {
  // Race 101 gets the picture for sets, while 100 still goes through the table.
  if (attrib == QelItemAttrib::Upgrade && needRace > kLastPlainRace) return "upgradeset.png";
  return TextFor(kFiles, attrib);
}

void QelItemCover::RaiseLabels(Node& area) {
  // Each one found goes to the front in turn, so among siblings QelPlus ends up foremost.
  for (std::string_view name : {"Count", "QelStack", "QelPlus"})
    if (auto label = QelSafeArea::Find(area, name)) label->SetIndex(-1);
}
