/*
 * Turns ids into resource names and names into textures. Load is the centre: it asks the cache,
 * then a loose file or the content, then the packs, and remembers the result. The Get functions
 * add fallbacks on top of it. Item icons are also fitted on loading, and the set of full-canvas
 * textures tells UvFor and CenterUv which part of a texture to show.
 */
#include "ui/core/ui_icons.h"

#include "boot/content.h"
#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/gpu/image_file.h"
#include "engine/platform/files.h"
#include "engine/ui/graphic.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "ui/core/icon_cleaner.h"

namespace QelUiIcons {
namespace {

constexpr std::string_view kItemFolder = "ItemIcon";
constexpr uint32_t kCoinIconId = 90001000;

// A name that wasn't found stays null here for the rest of the run, so a file added later isn't
// noticed.
FoldMap<Icon> cache;                  // with the misses
// Raw pointers serve as keys; they stay valid because the cache holds the textures and drops none.
std::set<const Texture*> fullCanvas;  // as large as a padded icon, but without padding

std::string NameOfFourNumbers(std::string_view prefix, uint32_t iconId) {
  // Splits the decimal digits into groups: 123456789 becomes 12, 3456, 78 and 9, so the name ends
  // in "_12_3456_78_9".
  const auto id = int32_t(iconId);
  return fmt::format("{}_{}_{:04}_{:02}_{}", prefix, id / 10000000, id / 1000 % 10000, id / 10 % 100, id % 10);
}

std::string_view NodeFolder(std::string_view name) {
  if (BeginsFold(name, "skillicon_")) return "SkillIcon";
  if (BeginsFold(name, "itemicon_")) return kItemFolder;
  // An empty folder means that the name isn't looked for among the nodes; Load goes straight to
  // the packs.
  return BeginsFold(name, "soulicon_") ? "SoulIcon" : "";
}

Icon ReadLooseFile(const std::string& path, std::string_view name) {
  const auto file = Files::Read(path);
  if (!file) {
    LogWarning("[Icons] Read failed {}: the file can't be read", name);
    return nullptr;
  }
  try {
    const auto bytes = std::as_bytes(std::span(*file));
    const glm::ivec2 size = ImageSize(bytes);
    Icon icon = Texture::Make(size.x, size.y, DecodeImage(bytes));
    icon->name = name;
    return icon;
  } catch (const ImageError&) {
    // An image that can't be decoded counts as not found, so Load still tries the packs.
    return nullptr;
  }
}

bool HasPaddedSize(const Icon& icon) {
  return icon && icon->Width() == IconCleaner::kPaddedSide && icon->Height() == IconCleaner::kPaddedSide;
}

bool IsPadded(const Icon& icon) { return HasPaddedSize(icon) && !fullCanvas.contains(icon.get()); }

Icon Cleaned(Icon icon, std::string_view name) {
  try {
    icon = IconCleaner::FitItemIcon(icon);
    // A fitted icon may have just the size of a padded one. Without this entry IsPadded would take
    // it for padded and show only a part of it.
    if (HasPaddedSize(icon)) fullCanvas.insert(icon.get());
  } catch (const std::exception& error) {
    // The icon is then used as it was loaded.
    LogWarning("[Icons] Fit failed {}: {}", name, error.what());
  }
  return icon;
}

Icon LoadFromNodes(std::string_view name) {
  const std::string_view folder = NodeFolder(name);
  if (folder.empty()) return nullptr;
  const std::string path = fmt::format("Nodes/UI/{}/{}.png", folder, name);
  const std::string loose = Files::Join(Files::ApplicationFolder(), path);
  // A loose file in the application's folder takes precedence over the content of the same path.
  Icon icon = Files::Exists(loose) ? ReadLooseFile(loose, name) : QelContent::Load<Texture>("Assets/" + path);
  return folder == kItemFolder ? Cleaned(icon, name) : icon;
}

}  // namespace

std::string ItemIconResourceName(uint32_t iconId) {
  return iconId ? NameOfFourNumbers("itemicon", iconId) : "itemicon_noimage";
}

std::string SoulIconResourceName(uint32_t iconId) { return iconId ? NameOfFourNumbers("soulicon", iconId) : ""; }

std::string SkillIconResourceName(uint32_t skillId) {
  const auto id = int32_t(skillId);
  // The last two digits come first: 101205 gives "skillicon_05_1012".
  return id ? fmt::format("skillicon_{:02}_{}", id % 100, id / 100) : "skillicon_noimage";
}

uint32_t SkillIconId(uint32_t skillId) {
  const QelSkillRow* skill = skillId ? QelSkillDatabase::Find(skillId) : nullptr;
  return skill ? skill->IconId() : skillId;
}

uint32_t ResolveSkillIconId(uint32_t iconId) {
  constexpr uint32_t kNationStep = 100000;
  // Only ids from 200000 to 299999 can be changed: 210005 becomes 110005 if "skillicon_05_2100"
  // isn't found.
  return iconId / kNationStep == 2 && !Load(SkillIconResourceName(iconId)) ? iconId - kNationStep : iconId;
}

Icon Load(std::string_view name) {
  if (name.empty()) return nullptr;
  if (const auto known = cache.find(name); known != cache.end()) return known->second;
  Icon icon = LoadFromNodes(name);
  if (!icon) icon = QelPack::Load<Texture>(fmt::format("Icons/{}", name));
  return cache[std::string(name)] = icon;
}

// Where the packs have no blank icon either, an item is unseen, but it can be dragged as any other.
Icon ItemFallback() {
  static const Icon unseen = Texture::Make(1, 1, std::array{Pixel{0, 0, 0, 0}});
  const Icon blank = Load(ItemIconResourceName(0));
  return blank ? blank : unseen;
}
Icon SkillFallback() { return Load(SkillIconResourceName(0)); }

Icon GetItemIcon(uint32_t iconId) {
  const Icon icon = Load(ItemIconResourceName(iconId));
  return icon ? icon : ItemFallback();
}

Icon GetSkillIcon(uint32_t iconId) {
  const Icon icon = Load(SkillIconResourceName(ResolveSkillIconId(iconId)));
  return icon ? icon : SkillFallback();
}

Icon OfItem(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // The variant's icon comes first, then the basic row's. With neither, the item's own id serves
  // as the icon id.
  if (item.Ok() && item.Ext && item.Ext->DwIDIcon) return GetItemIcon(item.Ext->DwIDIcon);
  return GetItemIcon(item.Ok() && item.Basic->DwIDIcon ? item.Basic->DwIDIcon : itemId);
}

// Has no fallback: the result is null for id 0, whose name is empty, and for an icon that isn't
// found.
Icon GetSoulIcon(uint32_t iconId) { return Load(SoulIconResourceName(iconId)); }

Icon CoinIcon(int64_t amount) {
  struct Pile {
    int64_t from;
    int number;
  };
  // Must stay in falling order, as the first pile that the amount reaches is taken. 250,000 gives
  // number 70, tried as "itemicon_9_0001_70_0" and then "itemicon_9_0000_70_0". Amounts below 100
  // go to the common coin icon.
  constexpr Pile kPiles[] = {{10'000'000, 90}, {1'000'000, 80}, {100'000, 70}, {10'000, 60}, {100, 10}};
  const Pile* pile = std::ranges::find_if(kPiles, [&](const Pile& each) { return amount >= each.from; });
  if (pile != std::end(kPiles)) {
    for (int group : {1, 0})
      if (Icon icon = Load(fmt::format("itemicon_9_{:04}_{:02}_0", group, pile->number))) return icon;
  }
  return GetItemIcon(kCoinIconId);
}

Rect UvFor(const Icon& icon) {
  // The cast comes before the division, which would otherwise be done in whole numbers and lose
  // the fraction.
  constexpr float kShare = float(IconCleaner::kImageSide) / IconCleaner::kPaddedSide;
  return IsPadded(icon) ? Rect{.pos = {0, 1 - kShare}, .size = Vec2(kShare)} : Rect{.size = Vec2(1)};
}

Rect CenterUv(const Icon& icon) {
  // Shares of the padded canvas, not of the image in it: about 0.055 to 0.656 across and 0.344 to
  // 0.945 along the other axis.
  if (IsPadded(icon)) return {.pos = {0.0546875f, 0.34375f}, .size = Vec2(0.6015625f)};
  return {.pos = Vec2(0.08f), .size = Vec2(0.84f)};
}

void Put(TexImage& image, Icon icon) {
  image.uv = UvFor(icon);
  image.color = kWhite;
  image.SetEnabled(bool(icon));
  // Moved last, since the lines above still read the icon.
  image.texture = std::move(icon);
}

}  // namespace QelUiIcons
