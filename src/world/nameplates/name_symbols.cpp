/*
 * Finds and caches the sprite frames of symbols by number, and turns ranks into those numbers. A
 * rank goes through ResolveRankToSymbolArt to a symbol id, FramesOf loads and keeps that id's
 * frames or those of its alias, and FrameOf picks one for a running frame counter. The race
 * emblems are cut from one sheet instead of being loaded frame by frame. The caches are function
 * statics, filled at first use and kept from then on.
 */
#include "world/nameplates/name_symbols.h"

#include "boot/pack.h"
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "engine/base/json.h"
#include "engine/gpu/texture.h"
#include "kit/guarded.h"

using QelNameSymbols::Frames;

namespace {

constexpr int kMostFrames = 10;

struct AliasFile {
  struct Entry {
    int32_t id = 0;
    int32_t art = 0;
    static void Fields(FieldList& f) { f("id", &Entry::id)("art", &Entry::art); }
  };
  std::vector<Entry> map;
  static void Fields(FieldList& f) { f("map", &AliasFile::map); }
};

// Entries without two positive numbers are dropped, and a repeated id keeps its last art. If
// reading yields no value, the list is empty and no symbol has an alias.
std::map<int, int> ReadAliases() {
  std::map<int, int> aliases;
  const auto file = QelPack::Load<TextAsset>("UI/NameSymbols/symbol_aliases");
  Guarded("[Nameplate] symbol_aliases.json parse failed", [&] {
    const AliasFile read = Json::Read<AliasFile>(file ? file->text : "").value_or(AliasFile());
    for (const auto& entry : read.map)
      if (entry.id > 0 && entry.art > 0) aliases[entry.id] = entry.art;
  });
  return aliases;
}

// Changes the texture itself, so it affects whatever else draws from the same object.
void Sharpen(Texture& texture) {
  texture.filter = Filter::Nearest;
  texture.mipmaps = false;
}

// Frames side by side, measured as if the texture were 512 pixels square.
Frames Cut(const std::shared_ptr<Texture>& texture, int count, Rect first) {
  // On a texture 1024 pixels square the scale is 2: a first frame at (0, 80) of 128 by 160 puts
  // the second at (256, 160) with a size of 256 by 320.
  const Vec2 scale = Vec2(texture->Width(), texture->Height()) / 512.f;
  Frames frames;
  for (int i = 0; i < count; ++i)
    frames.push_back(Sprite::Make(texture, Rect{(first.pos + Vec2(first.size.x * i, 0)) * scale, first.size * scale}));
  return frames;
}

std::array<Frames, 3> ReadEmblems() {
  constexpr std::string_view kPath = "UI/NameSymbols/el_ka_symbol_us";
  const auto texture = QelPack::Load<Texture>(kPath);
  if (!texture) {
    LogWarning("[Nameplate] Race symbol texture missing: {}", kPath);
    return {};
  }
  Sharpen(*texture);
  // Indexed by nation. Place 0 stays empty for any other nation, and RaceFrames relies on that.
  return {Frames(), Cut(texture, 4, {.pos = {0, 80}, .size = {128, 160}}),
          Cut(texture, 3, {.pos = {0, 240}, .size = {140, 272}})};
}

// The path is loaded only when there is no sprite yet.
std::shared_ptr<Sprite> OrElse(std::shared_ptr<Sprite> sprite, std::string_view path) {
  return sprite ? sprite : QelNameSymbols::LoadSprite(path);
}

}  // namespace

std::shared_ptr<Sprite> QelNameSymbols::LoadSprite(std::string_view path) {
  const auto sprite = QelPack::Load<Sprite>(path);  // of any texture too
  if (sprite && sprite->texture) Sharpen(*sprite->texture);
  return sprite;
}

// Counts up from s_0_7_0, s_0_7_1 and so on for symbol 7, and stops at the first gap. A set
// without its frame 0 therefore counts as empty.
Frames QelNameSymbols::LoadFrames(int symbolId) {
  Frames frames;
  while (frames.size() < kMostFrames) {
    const auto frame = LoadSprite(fmt::format("UI/NameSymbols/s_0_{}_{}", symbolId, frames.size()));
    if (!frame) break;
    frames.push_back(frame);
  }
  return frames;
}

const Frames& QelNameSymbols::FramesOf(int symbolId) {
  static std::map<int, Frames> cache;
  // All ids below 1 share the empty entry 0. References into a std::map survive later insertions,
  // so callers may hold on to the result.
  const auto [entry, isNew] = cache.try_emplace(std::max(symbolId, 0));
  Frames& frames = entry->second;
  if (!isNew || symbolId < 1) return frames;
  frames = LoadFrames(symbolId);
  // An alias is followed one step only: its frames are loaded directly, without looking for an
  // alias of the alias. If that fails too, the empty result stays cached.
  if (const int alias = frames.empty() ? AliasOf(symbolId) : 0) frames = LoadFrames(alias);
  return frames;
}

// 0 stands for no alias, which is unambiguous because ReadAliases keeps positive numbers only.
int QelNameSymbols::AliasOf(int symbolId) {
  static const std::map<int, int> aliases = ReadAliases();
  const auto alias = aliases.find(symbolId);
  return alias == aliases.end() ? 0 : alias->second;
}

std::string QelNameSymbols::ArtSource(int symbolId) {
  if (symbolId < 1) return "none";
  // Asks LoadFrames and not the cache, because the frames from FramesOf don't tell whether they
  // are the symbol's own or its alias's.
  if (!LoadFrames(symbolId).empty()) return "art";
  return FramesOf(symbolId).empty() ? "no-art" : fmt::format("alias:{}", AliasOf(symbolId));
}

std::shared_ptr<Sprite> QelNameSymbols::FrameOf(const Frames& frames, int frame) {
  // With 4 frames, frame 5 gives frame 1; a negative number gives frame 0.
  return frames.empty() ? nullptr : frames[size_t(std::max(frame, 0)) % frames.size()];
}

std::shared_ptr<Sprite> QelNameSymbols::Chicken() {
  static const auto sprite = OrElse(Frame(HelpId, 0), "UI/QelmExport/NameSlot/art/civciv");
  return sprite;
}

std::shared_ptr<Sprite> QelNameSymbols::PartyLeader() {
  // Loaded by path, because FramesOf gives nothing for symbol 0.
  static const auto sprite = OrElse(LoadSprite("UI/NameSymbols/s_0_0_1"), "UI/QelmExport/NameSlot/art/s_0_0_1");
  return sprite;
}

const Frames& QelNameSymbols::RaceFrames(int nation) {
  static const std::array<Frames, 3> byNation = ReadEmblems();
  return byNation[nation == 1 || nation == 2 ? nation : 0];
}

int16_t QelNameplateRenderFont::GetLoyaltySymbolRank(int16_t personalRankSymbol, int16_t tovriksRankSymbol) {
  // The personal rank is used whenever the clan's resolves to 0, which covers ranks above 200 as
  // well as those below 1.
  const int16_t ofClan = ResolveRankToSymbolArt(tovriksRankSymbol, false);
  return ofClan > 0 ? ofClan : ResolveRankToSymbolArt(personalRankSymbol, true);
}

int16_t QelNameplateRenderFont::ResolveRankToSymbolArt(int16_t rankOrArtId, bool personal) {
  const int16_t firstArt = personal ? 30 : 20;
  const int16_t lastArt = personal ? 36 : 25;
  if (rankOrArtId < 1) return 0;
  // Numbers that already name art pass through unchanged, and this comes before the brackets. So
  // 22 stays 22 for a clan, while a personal 22 is a rank and becomes 33.
  if ((rankOrArtId >= firstArt && rankOrArtId <= lastArt) || (rankOrArtId >= 100 && rankOrArtId <= 102))
    return rankOrArtId;
  static constexpr std::array<int16_t, 6> kLastRankOfBracket = {1, 4, 10, 40, 99, 200};
  // Finds the first bracket whose last rank isn't below this one. Rank 5 falls in the third, up to
  // 10, and gives 32 as personal and 22 as clan art. Ranks above 200 have none.
  const auto bracket = std::ranges::lower_bound(kLastRankOfBracket, rankOrArtId);
  return bracket == kLastRankOfBracket.end() ? 0 : int16_t(firstArt + (bracket - kLastRankOfBracket.begin()));
}

bool QelNameplateRenderFont::IsGoldTovrik(uint8_t level, uint16_t userMarkVersion, uint8_t capeType) {
  if (level == 0 || userMarkVersion != 0 || capeType != 0) return false;
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  const GAME_SETTINGS* settings = db ? db->m_pGameSettings.get() : nullptr;
  // Without a loaded database or its settings the answer is no. The level set there is itself
  // included.
  return settings && settings->bNoobTovrikSymbolVisible && settings->m_bVuviTovrikLevel >= level;
}
