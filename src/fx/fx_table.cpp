/*
 * Keeps the game's effect rows by id and finds the template that belongs to a row's file name. The
 * cache callback refills the rows from the database, while templates live in a map of their own
 * that invalidation doesn't touch. A file name is split into variant and name, cleaned, and turned
 * into pack paths that are tried in order.
 */
#include "fx/fx_table.h"

#include "boot/pack.h"
#include "data/game_database.h"
#include "data/rows/character_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

constexpr size_t kExpectedRows = 1200;

std::unordered_map<int32_t, QelFxEffectRow> rows;
int32_t uiVersion = 0;

// The row keeps a pointer to its source in the database, so `Table` is valid only as long as that
// array stays in place.
QelFxEffectRow RowOf(const TABLE_EFFECT& row) {
  return {.Id = int32_t(row.nEffectID),
          .File = row.strFileName,
          .SoundId = int32_t(row.nSoundID),
          .CameraShake = row.bCameraShake,
          .Duplicate = row.bDuplicate,
          .Visible = {true, row.bVisibleParticle, row.bVisibleBoard, row.bVisibleMesh, row.bVisibleBottomBoard},
          .EarthquakeStart = row.fEarthquakeStartTime,
          .EarthquakeType = row.iEarthquakeType,
          .MyEarthquake = row.bMyEarthquake,
          .Table = &row};
}

// Clearing the rows ends the life of each pointer that Find gave out before. Ids below 1 are left
// out, and of two rows with one id the later stays.
TableCache cache([](const CGameDatabase& db) {
  rows.clear();
  rows.reserve(kExpectedRows);
  uiVersion = int32_t(CGameBase::s_eUIVersion.load());
  for (const TABLE_EFFECT& row : db.m_EffectArray)
    if (const auto id = int32_t(row.nEffectID); id >= 1) rows[id] = RowOf(row);
});

std::shared_ptr<Template> LoadFromPacks(std::string_view fileName) {
  for (const std::string& path : QelFxPaths::ResourceCandidates(fileName))
    if (auto found = QelPack::Load<Template>(path)) return found;
  LogWarning("[Fx] No bundle for '{}'. Was it baked with the content?", fileName);
  return nullptr;
}

bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }

// Outside ASCII everything counts but the blocks of punctuation and symbols.
bool IsLetterOrDigit(char32_t c) {
  // isalnum is defined only for values that fit an unsigned char, so larger characters must not
  // reach it.
  if (c < 0x80) return std::isalnum(int(c));
  const bool latinSymbol = c < 0xC0 || c == 0xD7 || c == 0xF7;
  const bool punctuation = (c >= 0x2000 && c < 0x2C00) || (c >= 0x3000 && c < 0x3040);
  return !latinSymbol && !punctuation && c < 0xFFF0;
}

}  // namespace

const QelFxEffectRow* QelFxTable::Find(int32_t fxId) {
  // While the cache isn't ready, every id counts as unknown, even if old rows are still there.
  const auto found = cache.Ready() ? rows.find(fxId) : rows.end();
  return found == rows.end() ? nullptr : &found->second;
}

const Template* QelFxTable::LoadPrefab(std::string_view fileName) {
  static auto& templates = *new TextMap<std::shared_ptr<Template>>;  // never freed: they would outlive the engine
  if (fileName.empty()) return nullptr;
  auto known = templates.find(fileName);
  // The key is the name as given, before it is split, so "fx\a.fxb" and "a" are loaded separately.
  if (known == templates.end()) known = templates.emplace(fileName, LoadFromPacks(fileName)).first;
  return known->second.get();
}

const Template* QelFxTable::LoadPrefab(int32_t fxId) {
  const QelFxEffectRow* row = Find(fxId);
  return row ? LoadPrefab(row->File) : nullptr;
}

int32_t QelFxTable::UiVersion() { return uiVersion; }
void QelFxTable::EnsureLoaded() { cache.Ready(); }
void QelFxTable::Invalidate() { cache.Invalidate(); }

// Case and slashes are evened out first, since the tests below know only "fx/" and small letters.
// "FX\1\Sword Fire.fxb" becomes "fx/1/sword fire.fxb", then "1/sword fire". The views point into
// the local `path`, so the result copies them.
std::optional<QelFxPaths::Name> QelFxPaths::TrySplitRaw(std::string_view fileName) {
  const std::string path = TrimStart(Lower(Replace(Trim(fileName), "\\", "/")), "/");
  std::string_view rest = path;
  std::string_view variant = RootVariant;
  if (rest.starts_with("fx/")) rest.remove_prefix(3);
  if (rest.ends_with(".xml") || rest.ends_with(".fxb")) rest.remove_suffix(4);
  // Only a single digit before the slash is a variant: "12/a" stays a name under root, and so does
  // a bare "1/".
  if (rest.size() > 2 && IsDigit(char32_t(rest[0])) && rest[1] == '/') {
    variant = rest.substr(0, 1);
    rest.remove_prefix(2);
  }
  if (rest.empty()) return std::nullopt;
  return Name{std::string(variant), std::string(rest)};
}

std::string QelFxPaths::Sanitize(std::string_view name) {
  std::string clean;
  // Goes by characters, not bytes, so a rejected one of several bytes leaves a single underscore.
  // Slashes stay, which keeps subfolders intact.
  while (!name.empty()) {
    const char32_t c = TakeChar(name);
    const bool kept = c == '/' || c == '+' || c == '-' || IsLetterOrDigit(c);
    AppendChar(clean, kept ? c : '_');
  }
  return clean;
}

std::optional<QelFxPaths::Name> QelFxPaths::TrySplit(std::string_view fileName) {
  auto split = TrySplitRaw(fileName);
  if (split) split->name = Sanitize(split->name);
  return split;
}

// "fx\1\Sword Fire.fxb" gives "Fx/Bundles/root/sword_fire", then "Fx/Bundles/1/sword_fire", so the
// root copy wins when both exist. A name with nothing left after splitting gives no candidates.
std::vector<std::string> QelFxPaths::ResourceCandidates(std::string_view fileName) {
  const auto split = TrySplit(fileName);
  if (!split) return {};
  const auto in = [&](std::string_view folder) { return fmt::format("{}{}/{}", ResourceFolder, folder, split->name); };
  if (split->variant == RootVariant) return {in(RootVariant)};
  return {in(RootVariant), in(split->variant)};
}
