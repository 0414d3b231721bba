#include "fx/audio_mgr.h"

#include "boot/settings.h"
#include "engine/render/camera.h"
#include "fx/npc_look_sound_db.h"
#include "fx/sound_db.h"
#include "fx/sound_ids.h"
#include "model/items/item_resolved.h"
#include "model/items/item_slot_map.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "world/world_bootstrap.h"

void QelAudioMgr::Created() {
  QelSoundDb::EnsureLoaded();
  QelNpcLookSoundDb::EnsureLoaded();
  _ears = Node::Create("Ears", &node()).Add<AudioListener>();
  _bgm = Node::Create("BGM", &node()).Add<AudioSource>();
  _bgm->loop = true;
  for (int i = 0; i < kMaxPool; ++i) {
    auto& source = Node::Create(fmt::format("SFX_{}", i), &node()).Add<AudioSource>();
    source.nearest = 3;
    source.farthest = kRangeToDrop;
    _pool.push_back({source});
  }
  EnsureSceneListener();
  ApplySettings();
}

void QelAudioMgr::LateUpdate() {
  if (auto camera = Camera::Main()) {
    node().SetWorldPos(camera->node().WorldPos());
    _ears->node().SetWorldRot(camera->node().WorldRot());
  }
  EnsureSceneListener();
}

void QelAudioMgr::EnsureSceneListener() {
  const bool heard = _ears->Running();
  _ears->SetEnabled(true);
  All<AudioListener>([this](AudioListener& other) {
    if (_ears != &other) other.SetEnabled(false);
  });
  if (!heard) ResumeBgm();
}

// ---- Sounds

bool QelAudioMgr::PlayOnce(int32_t soundId, std::optional<Vec3> at, bool force, float volumeScale) {
  const QelSoundRecord* sound = QelSoundDb::Find(soundId);
  if (!sound) return false;
  if (sound->Type == QelSoundRecord::Music) return PlayBgm(soundId);
  const float volume = force ? 1 : MasterVolume * SfxVolume;
  if (!force && (!SfxEnabled || MasterVolume <= 0.001f || SfxVolume <= 0.001f)) return false;

  const bool placed = at && sound->Type != QelSoundRecord::Flat;
  const float distance = placed ? glm::distance(*at, HearOrigin()) : 0;
  if (!(distance <= kRangeToDrop)) return false;  // also for a place that is no number
  auto clip = QelSoundDb::GetClip(soundId);
  if (!clip || clip->GetState() == SoundClip::State::Failed) return false;

  if (JustBegun(soundId, placed ? *at : HearOrigin())) return true;
  if (placed) MakeRoom(kMaxConcurrentWorld, [](const Voice& v) { return v.source->positional; });
  MakeRoom(sound->NumInst, [soundId](const Voice& v) { return v.soundId == soundId; });
  AudioSource& source = NextSource(soundId);
  source.clip = std::move(clip);
  source.positional = placed;
  if (placed) source.node().SetWorldPos(*at);
  const float fade = std::clamp((kRangeToDrop - distance) / (kRangeToDrop - kRangeToHear), 0.f, 1.f);
  source.volume = volume * std::clamp(volumeScale, 0.f, 1.f) * fade;
  source.Play();
  return true;
}

// Code and an effect often ask for the same sound in one frame. Twice at once it would only be louder.
bool QelAudioMgr::JustBegun(int32_t soundId, Vec3 place) const {
  return std::ranges::any_of(_pool, [&](const Voice& voice) {
    const AudioSource& source = *voice.source;
    if (voice.soundId != soundId || !source.Playing() || source.Played() > 0) return false;
    return glm::distance(source.positional ? source.node().WorldPos() : HearOrigin(), place) <= source.nearest;
  });
}

// Ends the one that has played longest among those that count, when there are as many as there may be.
template <class F>
void QelAudioMgr::MakeRoom(int most, F counts) {
  AudioSource* oldest = nullptr;
  int playing = 0;
  for (const Voice& voice : _pool) {
    if (!voice.source->Playing() || !counts(voice)) continue;
    ++playing;
    if (!oldest || voice.source->Played() > oldest->Played()) oldest = &*voice.source;
  }
  if (oldest && playing >= most) oldest->Stop();
}

AudioSource& QelAudioMgr::NextSource(int32_t soundId) {
  MakeRoom(kMaxPool, [](const Voice&) { return true; });
  do _cursor = (_cursor + 1) % _pool.size();
  while (_pool[_cursor].source->Playing());
  _pool[_cursor].soundId = soundId;
  return *_pool[_cursor].source;
}

// The player hears with the character's ears, not with the camera's.
Vec3 QelAudioMgr::HearOrigin() const {
  const Node* body = QelWorldBootstrap::OwnBody();
  return (body ? *body : node()).WorldPos();
}

void QelAudioMgr::PlayBlow(Vec3 at) { PlayOnce(QelSoundIds::Blow, at); }
void QelAudioMgr::PlayArrow() { PlayUi(QelSoundIds::SkillThrowArrow); }
void QelAudioMgr::PlayRepair() { PlayUi(QelSoundIds::ItemInRepair); }
void QelAudioMgr::PlayChrSelectRotate() { PlayUi(QelSoundIds::ChrSelectRotate); }

void QelAudioMgr::PlayInventoryForItem(const std::optional<QelItemBasic>& item, bool isGold) {
  using namespace QelItemSlotMap;
  using namespace QelSoundIds;
  if (isGold) return void(PlayUi(GoldInInventory));
  const uint8_t place = item ? item->ByAttachPoint : 0;
  if (item && (IsWeaponPlug(place) || IsWeaponClass(item->ByClass)))
    PlayUi(ItemWeaponInInventory);
  else
    PlayUi(place >= 1 && place <= 9 ? ItemArmorInInventory : ItemEtcInInventory);
}

// ---- Music

bool QelAudioMgr::PlayBgm(int32_t soundId) {
  if (soundId < 1) return false;
  if (!BgmEnabled) {
    _bgmId = soundId;  // it begins when the player switches the music on
    return false;
  }
  if (soundId == _bgmId && _bgm->Playing()) return true;
  auto clip = QelSoundDb::GetClip(soundId);
  if (!clip || clip->GetState() == SoundClip::State::Failed) return false;
  _bgmId = soundId;
  if (clip == _bgm->clip && _bgm->Playing()) return true;  // two zones may share a piece
  _bgm->clip = std::move(clip);
  _bgm->volume = BgmVolume * MasterVolume;
  _bgm->Play();
  return true;
}

void QelAudioMgr::StopBgm() {
  _bgm->Stop();
  _bgmId = 0;
}

void QelAudioMgr::ResumeBgm() {
  if (BgmEnabled && _bgmId && !_bgm->Playing()) PlayBgm(_bgmId);
}

void QelAudioMgr::RefreshMix() {
  _bgm->volume = BgmVolume * MasterVolume;
  if (BgmEnabled)
    ResumeBgm();
  else
    _bgm->Stop();  // its number stays, so that it comes back
}

void QelAudioMgr::ApplySettings() {
  BgmEnabled = QelSettings::Music;
  SfxEnabled = QelSettings::AllSounds;
  BgmVolume = BgmEnabled ? 0.45f : 0;
  SfxVolume = SfxEnabled ? 0.75f : 0;
  RefreshMix();
}

void QelAudioMgr::PlayLoginBgm() { PlayBgm(QelSoundIds::BgmLogin); }
void QelAudioMgr::PlayBattleBgm(uint8_t nation) {
  PlayBgm(nation == 2 ? QelSoundIds::BgmElBattle : QelSoundIds::BgmKaBattle);
}

void QelAudioMgr::PlayTownBgm() {
  const int32_t zone = QelPlayerState::Current().Zone;
  const auto& context = QelEnterGameContext::Current;
  PlayBgm(BgmIdForZone(zone || !context ? zone : context->ZoneId));
}

int32_t QelAudioMgr::BgmIdForZone(int32_t zone) {
  switch (zone) {
    case 1: return 95;
    case 2: return 94;
    case 21: return 93;
    case 71: return 96;
    case 75: return 92;
    case 85: return 91;
  }
  return QelSoundIds::BgmTown;
}
