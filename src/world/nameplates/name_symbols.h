// The small images beside a player's name, and the rules that say which.
//
//   image.sprite = QelNameSymbols::Frame(QelNameplateRenderFont::GetLoyaltySymbolRank(personal, clan), frame);
//
// Whatever was looked for once is kept, and what was missed stays missing.
#pragma once
#include "engine/ui/graphic.h"
#include "kit/engine.h"

namespace QelNameSymbols {

using Frames = std::vector<std::shared_ptr<Sprite>>;

inline constexpr int NationRizadEmblemId = 1;
inline constexpr int NationVarevadEmblemId = 2;
inline constexpr int HelpId = 4;
inline constexpr int RedDragonId = 6;
inline constexpr int BlueDragonId = 7;
inline constexpr int CswOwnerId = 102;

const Frames& FramesOf(int symbolId);  // its own, else those of its alias; empty without any
Frames LoadFrames(int symbolId);       // its own, read anew
int AliasOf(int symbolId);
std::string ArtSource(int symbolId);                        // for the log: "none", "art", "alias:33" or "no-art"
std::shared_ptr<Sprite> FrameOf(const Frames&, int frame);  // counts round
inline std::shared_ptr<Sprite> Frame(int symbolId, int frame) { return FrameOf(FramesOf(symbolId), frame); }
inline int FrameCount(int symbolId) { return int(FramesOf(symbolId).size()); }

std::shared_ptr<Sprite> Chicken();  // of a novice
std::shared_ptr<Sprite> PartyLeader();

const Frames& RaceFrames(int nation);
inline std::shared_ptr<Sprite> RaceFrame(int nation, int frame) { return FrameOf(RaceFrames(nation), frame); }
inline int RaceFrameCount(int nation) { return int(RaceFrames(nation).size()); }

constexpr int NoobDragonId(int nation) { return nation == 1 ? BlueDragonId : nation == 2 ? RedDragonId : 0; }
constexpr int NationEmblemId(int nation) {
  return nation == 1 ? NationRizadEmblemId : nation == 2 ? NationVarevadEmblemId : 0;
}

std::shared_ptr<Sprite> LoadSprite(std::string_view path);

}  // namespace QelNameSymbols

namespace QelNameplateRenderFont {

int16_t GetLoyaltySymbolRank(int16_t personalRankSymbol, int16_t tovriksRankSymbol);  // the clan's comes first
int16_t ResolveRankToSymbolArt(int16_t rankOrArtId, bool personal);
bool IsGoldTovrik(uint8_t level, uint16_t userMarkVersion, uint8_t capeType);  // shows the novice's dragon
constexpr bool IsCswOwner(uint8_t tovriksRank) { return tovriksRank == 255; }

}  // namespace QelNameplateRenderFont
