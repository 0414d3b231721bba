/*
 * Plays sound clips through OpenAL. A background queue decodes them: short ones into memory, while
 * long ones are read from their file in pieces as they play. AudioSource::Play keeps the clip in
 * _next until it is loaded; then Begin builds a Voice, and Take hands it over and retires the last
 * one. The one Speaker owns the device and a thread that refills streamed voices, and its mutex
 * guards the lists shared with that thread. Without a device, sources still run and end by the
 * frame clock.
 */
#include "engine/media/audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/assets/decoding.h"
#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/threads.h"
#include "engine/media/media_stream.h"
#include "engine/media/video.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

constexpr double kStreamedFrom = 3;  // seconds; shorter clips are decoded when they are loaded
// At a quarter of a second each they hold about one second, against a refill every 50 ms, so a
// slow read has time before the music stops.
constexpr int kPieces = 4;           // of a stream, waiting to be played
constexpr auto kRefill = std::chrono::milliseconds(50);

// The device and its context, open from the first sound to the end of the program.
class Speaker {
 public:
  static Speaker& Get() {
    static Speaker& speaker = *new Speaker;
    return speaker;
  }

  bool Open() {
    // Tried once: after a failure later sounds get false at once and don't look for a device
    // again, until Close resets the flag.
    if (std::exchange(_tried, true)) return _context;
    _device = alcOpenDevice(nullptr);
    _context = _device ? alcCreateContext(_device, nullptr) : nullptr;
    if (!_context) {
      LogInfo("[Audio] There is no sound device.");
      return false;
    }
    alcMakeContextCurrent(_context);
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    alListenerf(AL_GAIN, volume);
    _refill = Worker("Audio", [this](std::stop_token stop) { Refill(stop); });
    return true;
  }

  // Looks to Open like an attempt that failed, so no device is touched.
  void Silence() { _tried = true; }

  void Close() {
    // The thread goes first, as the lists are cleared without the lock. Voices go before the
    // context because their destructors call OpenAL.
    _refill.Stop();
    for (auto* voices : {&streams, &fading, &silent}) voices->clear();
    if (_context) {
      alcMakeContextCurrent(nullptr);
      alcDestroyContext(_context);
    }
    if (_device) alcCloseDevice(_device);
    _context = nullptr;
    _device = nullptr;
    _tried = false;
  }

  void Pause(bool paused) {
    if (!_context || !alcIsExtensionPresent(_device, "ALC_SOFT_pause_device")) return;
    auto call = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
        alcGetProcAddress(_device, paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
    if (call) call(_device);
  }

  bool IsOpen() const { return _context; }

  float volume = 1;
  std::mutex mutex;  // guards these
  std::vector<std::shared_ptr<Voice>> streams;
  std::vector<std::shared_ptr<Voice>> fading, silent;  // stopped: the device needs a moment, or it clicks

 private:
  void Refill(std::stop_token stop);

  bool _tried = false;
  ALCdevice* _device = nullptr;
  ALCcontext* _context = nullptr;
  Worker _refill;
};

Vec3 ToAl(Vec3 v) { return {v.x, v.y, -v.z}; }  // its z points backwards

// With `single`, two channels become one: only that can come from a place.
void Fill(uint32_t buffer, const std::vector<int16_t>& samples, int channels, int rate, bool single) {
  // Left 1000 and right 3000 become 2000; the sum is made in int, so it can't overflow 16 bits.
  // Steps by two, so several channels must mean two. If nothing was mixed, `mixed` stays empty,
  // and that also chooses the format below.
  std::vector<int16_t> mixed;
  if (single && channels > 1)
    for (size_t i = 0; i + 1 < samples.size(); i += 2) mixed.push_back(int16_t((samples[i] + samples[i + 1]) / 2));
  auto& used = mixed.empty() ? samples : mixed;
  alBufferData(buffer, channels > 1 && mixed.empty() ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, used.data(),
               int(used.size() * 2), rate);
}

}  // namespace

// What a clip is made of: all its samples, or the file that they are read from.
struct SoundData {
  int rate = 0, channels = 0;
  std::vector<int16_t> samples;
  MediaSource source;
  std::array<uint32_t, 2> buffers{};  // as it is, and with one channel

  // Made at first use and shared by all voices of the clip. A clip with one channel uses the first
  // slot either way.
  uint32_t Buffer(bool single) {
    uint32_t& buffer = buffers[single && channels > 1];
    if (buffer) return buffer;
    alGenBuffers(1, &buffer);
    Fill(buffer, samples, channels, rate, single);
    return buffer;
  }
  ~SoundData() {
    const bool used = buffers[0] || buffers[1];  // else it may be the decoder's thread that is here
    if (used && Speaker::Get().IsOpen()) alDeleteBuffers(2, buffers.data());
  }
};

// One sound that is being played on the device.
struct Voice {
  uint32_t source = 0;
  // Keeps the clip's buffer alive until the destructor below has taken it off the source: members
  // go after the destructor's body.
  std::shared_ptr<SoundData> data;
  std::unique_ptr<SoundStream> stream;  // of music
  // `pieces` are all buffers this voice owns, `idle` those not queued on the source.
  std::vector<uint32_t> pieces, idle;
  bool loop = false, ended = false;
  bool single = false;  // one channel, also if it loses its place: all pieces must be of one kind

  Voice() { alGenSources(1, &source); }
  ~Voice() {
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    alDeleteSources(1, &source);
    alDeleteBuffers(int(pieces.size()), pieces.data());
  }

  // A clip held in memory needs nothing here; its buffer is attached by AudioSource::Begin. For a
  // stream one piece is filled at once so that it can start, and the thread adds the others.
  void Begin() {
    if (!data->samples.empty()) return;
    stream = std::make_unique<SoundStream>(data->source);
    pieces.resize(kPieces);
    alGenBuffers(kPieces, pieces.data());
    idle = pieces;
    FillNext();
  }

  // Queues the next quarter of a second; at the end of a looping one its start.
  void FillNext() {
    std::vector<int16_t> samples;
    bool rewound = false;
    // Samples count all channels: at 44100 Hz in stereo it reads on until there are at least
    // 22050, a quarter of a second.
    while (!ended && samples.size() * 4 < size_t(stream->Rate()) * size_t(stream->Channels())) {
      if (stream->Next(samples)) continue;
      // A looping clip shorter than a piece is rewound several times. One that gives nothing even
      // after a rewind ends, or this would go round forever.
      ended = !loop || (rewound && samples.empty());
      if (!ended) {
        stream->Rewind();
        rewound = true;
      }
    }
    if (samples.empty()) return;
    Fill(idle.back(), samples, stream->Channels(), stream->Rate(), single);
    alSourceQueueBuffers(source, 1, &idle.back());
    idle.pop_back();
  }

  void Refill() {
    int played = 0;
    const int state = State();  // first, or the last piece could end in between and would be played again
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) alSourceUnqueueBuffers(source, 1, &idle.emplace_back());
    while (!idle.empty() && !ended) FillNext();
    // With every piece idle the music is over and stays stopped. A voice not yet started is in the
    // initial state, not stopped, so the thread doesn't start it before it has been placed.
    if (state == AL_STOPPED && idle.size() < pieces.size()) alSourcePlay(source);  // it ran dry
  }

  int State() const {
    int state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state;
  }
};

void Speaker::Refill(std::stop_token stop) {
  std::condition_variable_any never;
  std::unique_lock lock(mutex);
  while (!stop.stop_requested()) {
    for (auto& voice : streams) try {
        voice->Refill();
      } catch (const std::exception& e) {
        LogWarning("[Audio] Music ends early: {}", e.what());
        // Nothing more is read, so the warning comes once; pieces already queued still play out.
        voice->ended = true;
      }
    // A stopped voice moves from `fading` to `silent` in one pass and is freed in the next, so it
    // stays muted on the device for at least one whole interval.
    silent = std::exchange(fading, {});
    // The condition is never true: this sleeps for 50 ms with the mutex released, and a stop
    // request ends it early.
    never.wait_for(lock, stop, kRefill, [] { return false; });
  }
}

class SoundDecoding : public Decoding {
 public:
  using Decoding::Decoding;
  std::shared_ptr<SoundData> data = std::make_shared<SoundData>();
  double length = 0;

 private:
  void Decode() override {
    const MediaSource media{source.archive, source.bytes, ""};
    SoundStream stream(media);
    data->rate = stream.Rate();
    data->channels = stream.Channels();
    length = stream.Length();
    if (length >= kStreamedFrom) {
      data->source = media;
      return;
    }
    while (stream.Next(data->samples)) {
    }
    // Counted from what was really decoded: 88200 samples in two channels at 44100 Hz are 1
    // second.
    length = double(data->samples.size()) / (double(data->channels) * data->rate);
  }
};

std::shared_ptr<SoundClip> SoundClip::Load(const AssetSource& source) {
  static DecodingQueue queue("sounds");
  auto made = std::make_shared<SoundClip>();
  made->_state = State::Loading;
  made->_decoding = std::make_shared<SoundDecoding>(source);
  queue.Add(made->_decoding);
  return made;
}

// Runs on the thread that asks, so the decoder doesn't write to the clip itself. The decoding is
// let go first, so this happens once, whether it fails or not.
void SoundClip::TakeDecoded() {
  const auto decoding = std::exchange(_decoding, nullptr);
  try {
    decoding->Finish();
    _length = float(decoding->length);
    _data = std::move(decoding->data);
    _state = State::Loaded;
  } catch (const std::exception& e) {
    LogWarning("[Audio] {}: {}", name, e.what());
    _state = State::Failed;
  }
}

SoundClip::State SoundClip::GetState() {
  if (_decoding && _decoding->Done()) TakeDecoded();
  return _state;
}

float SoundClip::Length() {
  if (_decoding) TakeDecoded();
  return _length;
}

// Stays in memory whatever its length, as only decoding chooses streaming. Rate and channels must
// not be 0.
std::shared_ptr<SoundClip> SoundClip::Make(int rate, int channels, std::vector<int16_t> samples) {
  auto made = std::make_shared<SoundClip>();
  made->_state = State::Loaded;
  made->_length = float(samples.size()) / float(channels * rate);
  made->_data = std::make_shared<SoundData>(SoundData{rate, channels, std::move(samples), {}, {}});
  return made;
}

void AudioSource::Play() {
  if (!clip || !Running()) return Stop();
  _playing = true;
  _played = 0;
  _next = clip;
  Begin();
}

void AudioSource::Begin() {
  // _next stays set, and LateUpdate tries again in the next frame.
  if (_next->GetState() == SoundClip::State::Loading) return;
  const auto sound = std::exchange(_next, nullptr);
  // Also keeps a clip without samples from Voice::Begin, which would take it for a stream.
  if (sound->_length <= 0) return Stop();
  // _played has run on while the clip was loading: a 2 second clip ready after 0.5 ends at 2.5.
  _end = _played + double(sound->_length);
  if (!Speaker::Get().Open()) return;
  try {
    auto voice = std::make_shared<Voice>();
    voice->data = sound->_data;
    voice->loop = loop;
    voice->single = positional;
    voice->Begin();
    if (!voice->stream) alSourcei(voice->source, AL_BUFFER, int(sound->_data->Buffer(positional)));
    Take(voice);
    Place();
    alSourcePlay(voice->source);
  } catch (const std::exception& e) {
    LogWarning("[Audio] {}: {}", sound->name, e.what());
    // _playing stays true, so the sound ends by time, as without a device.
    Take(nullptr);
  }
}

// The device goes on with this one, and ends the last one.
void AudioSource::Take(std::shared_ptr<Voice> voice) {
  const auto last = std::exchange(_voice, std::move(voice));
  if (!last && !_voice) return;
  Speaker& speaker = Speaker::Get();
  std::lock_guard lock(speaker.mutex);
  std::erase(speaker.streams, last);
  if (_voice && _voice->stream) speaker.streams.push_back(_voice);
  if (!last || !speaker.IsOpen()) return;
  // Muted, not stopped, and left to the speaker to free.
  alSourcef(last->source, AL_GAIN, 0);
  speaker.fading.push_back(last);
}

void AudioSource::Stop() {
  _playing = false;
  _next.reset();
  Take(nullptr);
}

void AudioSource::LateUpdate() {
  if (!_playing) return;
  // In seconds of the clip: a frame of 0.02 at pitch 2 counts 0.04.
  _played += Clock::Delta() * double(pitch);
  if (_next)
    Begin();
  else if (!loop && Over())
    Stop();
  else if (_voice)
    Place();
}

// The device knows best: it begins later than this frame, and its clock goes on while a frame takes long.
bool AudioSource::Over() const {
  if (!_voice) return _played >= _end;
  if (_voice->State() == AL_PLAYING) return false;
  if (!_voice->stream) return true;
  std::lock_guard lock(Speaker::Get().mutex);  // it may only have run dry
  // Asked again under the lock, as the thread may have refilled and restarted it since the first
  // look.
  return _voice->ended && _voice->State() != AL_PLAYING;
}

void AudioSource::Place() {
  uint32_t source = _voice->source;
  Vec3 at = positional ? ToAl(node().WorldPos()) : Vec3(0);
  alSourcef(source, AL_GAIN, std::max(volume, 0.f));
  alSourcef(source, AL_PITCH, std::max(pitch, 0.01f));
  // A stream looped by the device would repeat just its queued pieces; FillNext rewinds the file
  // instead.
  alSourcei(source, AL_LOOPING, loop && !_voice->stream);
  alSourcei(source, AL_SOURCE_RELATIVE, !positional);
  alSourcef(source, AL_ROLLOFF_FACTOR, positional ? 1 : 0);
  alSourcef(source, AL_REFERENCE_DISTANCE, nearest);
  // Kept above `nearest`, because the linear model divides by the difference. With 1 and 11, a
  // sound 6 away has half its gain.
  alSourcef(source, AL_MAX_DISTANCE, std::max(farthest, nearest + 0.01f));
  alSource3f(source, AL_POSITION, at.x, at.y, at.z);
}

void AudioSource::Disabled() { Stop(); }
void AudioSource::Destroyed() { Stop(); }

void AudioSource::Fields(FieldList& f) {
  f("clip", &AudioSource::clip)("loop", &AudioSource::loop)("volume", &AudioSource::volume)("pitch",
                                                                                            &AudioSource::pitch);
  f("positional", &AudioSource::positional)("nearest", &AudioSource::nearest)("farthest", &AudioSource::farthest);
}

void AudioListener::LateUpdate() {
  if (!Speaker::Get().IsOpen()) return;
  Vec3 at = ToAl(node().WorldPos()), ahead = ToAl(node().Forward()), up = ToAl(node().WorldRot() * Vec3(0, 1, 0));
  // OpenAL takes the direction ahead first, then up, in one array of six.
  float facing[] = {ahead.x, ahead.y, ahead.z, up.x, up.y, up.z};
  alListener3f(AL_POSITION, at.x, at.y, at.z);
  alListenerfv(AL_ORIENTATION, facing);
}

void Audio::SetVolume(float volume) {
  // Kept even without a device; Open applies it later.
  Speaker::Get().volume = std::max(volume, 0.f);
  if (Speaker::Get().IsOpen()) alListenerf(AL_GAIN, Speaker::Get().volume);
}
float Audio::Volume() { return Speaker::Get().volume; }
void Audio::Silence() { Speaker::Get().Silence(); }
void Audio::Pause(bool paused) { Speaker::Get().Pause(paused); }
void Audio::Close() { Speaker::Get().Close(); }

void RegisterMedia() { Register<AudioSource, AudioListener, VideoPlayer>(); }

}  // namespace engine
