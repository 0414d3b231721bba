// Where layouts find their textures.
#include "boot/pack.h"
#include "engine/gpu/image_file.h"
#include "engine/platform/files.h"
#include "ui/core/uif/uif_builder.h"

namespace {

// The folders of all layouts. For a name that several have, the last one counts.
constexpr std::string_view kDefaultFolders[] = {"Login",
                                                "NationSelect",
                                                "KaCharacterSelect",
                                                "ElCharacterSelect",
                                                "KaCharacterCreate",
                                                "ElCharacterCreate",
                                                "KaStateBar",
                                                "ElStateBar",
                                                "KaCmd",
                                                "ElCmd",
                                                "KaInventory",
                                                "ElInventory",
                                                "KaPageState",
                                                "ElPageState",
                                                "KaVariousFrame",
                                                "ElVariousFrame",
                                                "KaSkillTree",
                                                "ElSkillTree",
                                                "CoItemInfo",
                                                "CoDead",
                                                "KaChat",
                                                "ElChat",
                                                "KaMsgOutput",
                                                "ElMsgOutput",
                                                "KaMessageBox",
                                                "ElMessageBox",
                                                "CoMessageBox",
                                                "KaTransaction",
                                                "ElTransaction",
                                                "KaWarehouse",
                                                "ElWarehouse",
                                                "CoInn",
                                                "CoCreatClan",
                                                "CoNpcMenu",
                                                "CoQuestNpcMenu",
                                                "CoQuestNpcTalk",
                                                "CoQuestMenu",
                                                "CoQuestTalk",
                                                "KaPageQuest",
                                                "ElPageQuest",
                                                "KaPageTovriks",
                                                "ElPageTovriks",
                                                "KaPageFriends",
                                                "ElPageFriends",
                                                "KaCmdList",
                                                "ElCmdList",
                                                "KaParty",
                                                "ElParty",
                                                "CoPartyAccess",
                                                "KaPartyBoard",
                                                "ElPartyBoard",
                                                "CoPartyBoard",
                                                "KaPersonalTradeEdit",
                                                "ElPersonalTradeEdit",
                                                "KaPersonalTrade",
                                                "ElPersonalTrade",
                                                "CoItemUpgrade",
                                                "CoUpgradeSelect",
                                                "CoRingUpgrade",
                                                "CoPieceChange",
                                                "KaWarp",
                                                "ElWarp",
                                                "CoLoading",
                                                "ElLoading",
                                                "KaLoading",
                                                "KaGenieSub",
                                                "ElGenieSub",
                                                "KaGenie",
                                                "ElGenie",
                                                "KaMaintopNotice",
                                                "ElMaintopNotice",
                                                "CoDroppedItem",
                                                "CoTradeMessage",
                                                "CoTradeInventory",
                                                "CoTradeItemDisplay",
                                                "CoTradePrice",
                                                "CoWhisperOpen",
                                                "CoWhisperClose"};

// insert_or_assign lets a later folder replace a texture of the same name, which makes the order
// of the folder list matter. A plain insert would keep the first one instead.
void Add(QelUifBuilder::TextureMap& map, std::string_view folder) {
  for (auto& texture : QelPack::LoadAll<Texture>(folder)) map.insert_or_assign(texture->name, texture);
}

// Cuts a path to the bare file name: "a/b\bg.v2.png" gives "bg.v2", as just the last ending goes.
// The result is a view into the path, so the path's characters must outlive it.
std::string_view NameIn(std::string_view path) {
  // Without a separator the search yields npos, and npos + 1 wraps to 0, so nothing is cut off.
  path.remove_prefix(path.find_last_of("/\\") + 1);
  // Without a dot rfind yields npos, and substr then keeps the whole name.
  return path.substr(0, path.rfind('.'));
}

}  // namespace

// Adds to what the map already holds: entries under other names stay, those under the same name
// are replaced.
void QelUifBuilder::EnsureDefaultTextures(TextureMap& map) {
  for (auto folder : kDefaultFolders) Add(map, fmt::format("UI/{}/textures", folder));
  // Loaded last, so these win over a layout's texture of the same name.
  Add(map, "NpcImg");
}

void QelUifBuilder::LoadTextures(const std::string& folder, TextureMap& map) {
  // An existing folder takes the place of the usual textures and is not mixed with them. Names
  // missing from it stay unresolved unless the map had them before.
  if (!Files::FolderExists(folder)) return EnsureDefaultTextures(map);
  for (const std::string& file : Files::List(folder, ".png")) {
    auto bytes = Files::Read(file);
    // An unreadable file is passed over, so the rest of the folder still loads.
    if (!bytes) continue;
    try {
      auto image = std::as_bytes(std::span(*bytes));
      auto size = ImageSize(image);
      // The right side of an assignment is evaluated first, so when decoding throws, no entry
      // without a texture is left in the map.
      map[std::string(NameIn(file))] = Texture::Make(size.x, size.y, DecodeImage(image));
    } catch (const ImageError&) {  // no image: nothing shows it
    }
  }
}

// Old layouts name an image with or without the ending of its language.
std::shared_ptr<Texture> QelUifBuilder::TryResolveTexture(std::string_view reference, const TextureMap& map) {
  // Folder and ending are dropped, so "UI\Login\Bg_US.tga" looks for "bg_us". Lower case is needed
  // for the test of "_us" below, which does compare case.
  std::string name = Lower(NameIn(reference));
  if (name.empty()) return nullptr;
  auto found = map.find(name);
  // The exact name goes first, then one second try: "bg_us" falls back to "bg", and "bg" to
  // "bg_us".
  if (found == map.end()) found = map.find(name.ends_with("_us") ? name.substr(0, name.size() - 3) : name + "_us");
  if (found == map.end() || !found->second) return nullptr;
  // These settings belong to the shared texture, so they hold for everything else that shows it as
  // well.
  found->second->filter = Filter::Bilinear;
  found->second->wrap = Wrap::Clamp;
  found->second->mipmaps = false;
  return found->second;
}

// From the upper left to the engine's lower left, and a quarter of a texel inwards, so that no neighbour shines in.
Rect QelUifBuilder::ToEngineUv(std::span<const float> uv, const Texture* texture) {
  // With fewer than four values there is no part to cut out, so the whole texture is meant.
  if (uv.size() < 4) return {{0, 0}, {1, 1}};
  // The values run left, top, right, bottom, with the vertical ones counted from above. {0.25,
  // 0.1, 0.5, 0.3} gives lower 0.3 and upper 0.1, hence position (0.25, 0.7) and size (0.25, 0.2).
  // The two vertical values may come in either order.
  float lower = std::max(uv[1], uv[3]), upper = std::min(uv[1], uv[3]);
  // The least size of 0.0001 keeps a part from becoming empty or negative, for instance when left
  // and right are equal.
  Rect part{{uv[0], 1 - lower}, {std::max(uv[2] - uv[0], 0.0001f), std::max(lower - upper, 0.0001f)}};
  // The inset needs a texture's size, and one a single texel wide or high has no room for it; the
  // part then stays as it is.
  if (!texture || texture->Width() <= 1 || texture->Height() <= 1) return part;
  Vec2 inset = 0.25f / Vec2(texture->Width(), texture->Height());
  // Each axis is judged alone. Four insets are one texel, so a part no larger than that is left
  // whole; a larger one loses half a texel and keeps more than half. In a texture 256 wide, a part
  // 64 texels wide shrinks to 63.5.
  for (int i : {0, 1})
    if (part.size[i] > 4 * inset[i]) {
      part.pos[i] += inset[i];
      part.size[i] -= 2 * inset[i];
    }
  return part;
}
