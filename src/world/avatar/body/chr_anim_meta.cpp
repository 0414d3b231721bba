/*
 * Turns a set's JSON manifest from the packs into facts about its clips that are looked up by
 * name. Load keeps one entry for each set name and hands the parsed rows to Fill, which converts
 * frames to seconds through QelAnimTiming. Fill also lists each kept name with its number, and
 * QelChrClipBinder uses that list to name a body's own clips.
 */
#include "world/avatar/body/chr_anim_meta.h"

#include "boot/pack.h"
#include "engine/base/json.h"
#include "kit/guarded.h"

void QelChrManifest::ClipRow::Fields(FieldList& f) {
  f("name", &ClipRow::name)("index", &ClipRow::index)("start", &ClipRow::start)("end", &ClipRow::end)("fps",
                                                                                                      &ClipRow::fps);
  f("blend", &ClipRow::blend)("strike0", &ClipRow::strike0)("strike1", &ClipRow::strike1)("loop", &ClipRow::loop);
}

void QelChrManifest::Fields(FieldList& f) { f("clips", &QelChrManifest::clips); }

const QelChrAnimMeta& QelChrAnimMeta::Load(std::string_view animSet) {
  static TextMap<QelChrAnimMeta> cache;
  if (auto known = cache.find(animSet); known != cache.end()) return known->second;
  // The entry enters the cache before anything is read, so a set whose manifest is missing or
  // broken stays empty and isn't read again.
  QelChrAnimMeta& made = cache[std::string(animSet)];
  made._animSet = animSet;
  if (animSet.empty()) return made;
  Guarded(fmt::format("[Anim] manifest parse failed for '{}'", animSet), [&] {
    const auto text = QelPack::Load<TextAsset>(fmt::format("Chr/Anims/{}/manifest", animSet));
    if (const auto manifest = Json::Read<QelChrManifest>(text ? text->text : "")) made.Fill(*manifest);
  });
  return made;
}

void QelChrAnimMeta::Fill(const QelChrManifest& manifest) {
  int withStrike = 0;
  for (const auto& c : manifest.clips) {
    // A nameless or repeated row is left out of both collections, so _byName and _indexes hold the
    // same names.
    if (c.name.empty() || _byName.contains(c.name)) continue;
    const QelClipMeta meta{QelAnimTiming::ClipLength(c.start, c.end, c.fps),
                           QelAnimTiming::StrikeSeconds(c.strike0, c.start, c.fps),
                           QelAnimTiming::StrikeSeconds(c.strike1, c.start, c.fps), std::max(c.blend, 0.f), c.loop};
    _byName.emplace(c.name, meta);
    _indexes.push_back({c.name, c.index});
    withStrike += meta.HasStrike0();
  }
  LogInfo("[Anim] manifest '{}' clips={} withStrike0={}", _animSet, Count(), withStrike);
}

std::optional<QelClipMeta> QelChrAnimMeta::TryGet(std::string_view state) const {
  const auto known = _byName.find(state);
  return known == _byName.end() ? std::nullopt : std::optional(known->second);
}
