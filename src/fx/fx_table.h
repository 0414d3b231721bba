// The effects of the game's tables, and the templates that their files name.
//
//   if (const QelFxEffectRow* row = QelFxTable::Find(fxId))
//     if (const Template* bundle = QelFxTable::LoadPrefab(row->File)) bundle->Make();
#pragma once
#include "engine/assets/template.h"
#include "kit/engine.h"

struct TABLE_EFFECT;

struct QelFxEffectRow {
  int32_t Id = 0;
  std::string File;     // as the table has it: "fx\1\Sword Fire.fxb"
  int32_t SoundId = 0;  // played when the effect starts
  bool CameraShake = false;
  bool Duplicate = false;         // started again on the same target, it restarts instead of showing twice
  std::array<bool, 5> Visible{};  // by QelFxPartType
  float EarthquakeStart = 0;      // seconds until the camera shakes
  int32_t EarthquakeType = 0;     // below 1: it doesn't
  bool MyEarthquake = false;
  const TABLE_EFFECT* Table = nullptr;
};

namespace QelFxTable {

const QelFxEffectRow* Find(int32_t fxId);

// Templates stay for the whole run. One that is missing or broken is reported once and never looked for again.
const Template* LoadPrefab(std::string_view fileName);
const Template* LoadPrefab(int32_t fxId);

int32_t UiVersion();  // as it was when the rows were made
void EnsureLoaded();
void Invalidate();

}  // namespace QelFxTable

// From an effect's file name to its places in the packs.
namespace QelFxPaths {

inline constexpr std::string_view RootVariant = "root";
inline constexpr std::string_view ResourceFolder = "Fx/Bundles/";

struct Name {
  std::string variant;  // a digit, or "root"
  std::string name;
};

std::optional<Name> TrySplitRaw(std::string_view fileName);  // "FX\1\Sword Fire.fxb" gives "1" and "sword fire"
std::string Sanitize(std::string_view name);                 // "sword_fire"
std::optional<Name> TrySplit(std::string_view fileName);
std::vector<std::string> ResourceCandidates(std::string_view fileName);  // in the order in which they are tried

}  // namespace QelFxPaths
