/*
 * Keeps a costume model moving in step with the body that wears it. Begin gathers the model's
 * clips, from the prepared QelPlugClips data or else from the model file, reveals its renderers
 * and starts an idle clip. From then on LateUpdate compares the wearer's state with the last one
 * and, when it has changed, picks a clip by pieces of its name and loops it.
 */
#include "world/avatar/dress/cospre_plug_anim.h"

#include "engine/assets/assets.h"
#include "engine/render/particle_system.h"
#include "kit/pick.h"
#include "model/items/item_weights.h"
#include "model/units/player_state.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/avatar/dress/attachment_basics.h"

// ---- QelPlugClips

void QelPlugClips::Entry::Fields(FieldList& f) { f("path", &Entry::path)("clips", &Entry::clips); }

void QelPlugClips::Fields(FieldList& f) { f("entries", &QelPlugClips::_entries); }

void QelPlugClips::SetEntries(std::vector<Entry> entries) {
  _entries = std::move(entries);
  // The index points into the old entries, so it has to go with them. The next call of For builds
  // it again.
  _byPath.clear();
}

std::vector<std::shared_ptr<Clip>> QelPlugClips::For(std::string_view assetPath) {
  const auto set = BuiltIn().Find<QelPlugClips>("QelPlugClips");
  if (!set) return {};
  // Both the stored and the requested path pass through Norm, so they meet in the same spelling.
  // If two entries share a path, the later one wins.
  if (set->_byPath.empty())
    for (const Entry& entry : set->_entries)
      if (!entry.path.empty()) set->_byPath[QelItemWeights::Norm(entry.path)] = &entry;
  const auto found = set->_byPath.find(QelItemWeights::Norm(assetPath));
  if (found == set->_byPath.end()) return {};
  std::vector<std::shared_ptr<Clip>> clips;
  for (const auto& reference : found->second->clips)
    if (auto clip = reference.Load()) clips.push_back(std::move(clip));
  return clips;
}

// ---- QelCosprePlugAnim

std::string QelCosprePlugAnim::Begin(std::string_view assetPath) {
  // Shared by all instances, so a path is reported once however many bodies wear the model.
  static FoldSet warnedPaths;
  _clips = QelPlugClips::For(assetPath);
  if (_clips.empty()) {
    _clips = QelChrBody::LoadGlbClips(assetPath);
    if (!_clips.empty() && warnedPaths.emplace(assetPath).second)
      LogWarning("[Cospre] Plug clip bake yok: {}", assetPath);
  }
  if (const auto animator = node().Get<Animator>()) animator->SetEnabled(false);
  Reveal();
  Play(Choose("", false));
  return _current ? _current->name : "";
}

void QelCosprePlugAnim::Reveal() {
  // Renderers named after collision shapes stay off. Whoever wants to hide others must do so after
  // Begin, because this shows them again.
  node().Each<Renderer>([](Renderer& renderer) {
    if (ContainsFold(renderer.node().Name(), "collision"))
      renderer.SetEnabled(false);
    else
      Dress::SetShown(renderer, true);
  });
  node().Each<ParticleSystem>([](ParticleSystem& particles) { particles.Play(); });
}

std::shared_ptr<Clip> QelCosprePlugAnim::Choose(std::string_view state, bool dead) const {
  const auto fitting = [&] {
    if (dead) return Find({"_di"});
    if (ContainsAny(state, {"ATTACK", "SPELL", "CAST"})) return Find({"attac", "_hi"});
    if (ContainsFold(state, "RUN")) return Find({"run", "_ru"});
    if (ContainsFold(state, "WALK")) return Find({"wal"});
    if (ContainsFold(state, "SIT")) return Find({"_si"});
    return Find({"breat", "bweat"});
  };
  if (auto clip = fitting()) return clip;
  // A state without a clip of its own keeps the current one: a model that has only a breathing
  // clip goes on breathing while its wearer runs. Before anything has played, the first clip
  // serves.
  return _current || _clips.empty() ? _current : _clips.front();
}

std::shared_ptr<Clip> QelCosprePlugAnim::Find(std::initializer_list<std::string_view> tokens) const {
  // The order of tokens outranks that of clips: for {"attac", "_hi"} a clip "x_attack" is chosen
  // even if "x_hi" stands before it.
  for (std::string_view token : tokens)
    for (const auto& clip : _clips)
      if (ContainsFold(clip->name, token) && clip->name.find("__preview__") == std::string::npos) return clip;
  return nullptr;
}

bool QelCosprePlugAnim::IsDead(std::string_view state) const {
  // The player state speaks only for the local player, so a model on another body goes by its
  // wearer's state name alone.
  if (QelPlayerState::Current().IsDead)
    if (const auto driver = node().Above<QelPlayerAnimDriver>(); driver && driver->IsLocal()) return true;
  return ContainsAny(state, {"DIE", "DEAD"});
}

void QelCosprePlugAnim::Play(const std::shared_ptr<Clip>& clip) {
  // Two states that lead to the same clip do not restart it, so the motion runs on without a jump.
  if (!clip || clip == _current) return;
  auto& player = node().Need<ClipPlayer>();
  player.SetEnabled(true);
  player.playOnStart.clear();
  player.loop = true;
  player.clips = {clip};
  player.Play(clip->name);
  _current = clip;
}

void QelCosprePlugAnim::LateUpdate() {
  if (_clips.empty()) return;
  if (!_wearer) _wearer = node().Above<QelChrClipBinder>();  // a body may be dressed before its clips are bound
  const std::string_view state = _wearer ? _wearer->Current() : std::string_view();
  const bool dead = IsDead(state);
  if (dead != _lastDead || state != _lastState) {
    _lastDead = dead;
    _lastState = state;
    Play(Choose(state, dead));
  }
  // Wakes a player that has stopped. _current is set by now, since clips that are not empty gave
  // Begin at least the first of them.
  if (const auto player = node().Get<ClipPlayer>(); player && !player->Playing()) player->Play(_current->name);
}
