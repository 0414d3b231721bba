/*
 * Decodes a film on a worker thread and shows its frames in a texture on the thread that calls
 * Update. Prepare starts a decoder, which reads the whole sound first and then keeps a few frames
 * ready in a queue. Update reports when the first frame is there, shows the frame due at the
 * player's own clock, and reports the end or an error once the queue has run dry. The two sides
 * meet only in the decoder's members below its mutex.
 */
#include "engine/media/video.h"

#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/base/threads.h"
#include "engine/gpu/texture.h"
#include "engine/media/audio.h"
#include "engine/media/media_stream.h"

namespace engine {

namespace {

constexpr size_t kAhead = 4;  // decoded frames that wait to be shown

}  // namespace

// Decodes on a thread of its own, so that no frame waits for it.
struct VideoDecoder {
  struct VideoFrame {
    std::vector<uint32_t> rgba;
    double time = 0;
    int64_t number = 0;
  };

  VideoDecoder(MediaSource media, int newWidth, int newHeight, bool again)
      : source(std::move(media)), width(newWidth), height(newHeight), loop(again) {
    // Started last, when all that Run uses has been built.
    worker = Worker("Video", [this](std::stop_token stop) { Run(stop); });
  }

  void Run(std::stop_token stop) {
    std::string reason;
    try {
      ReadSound(stop);
      ReadFrames(stop);
    } catch (const std::exception& e) {
      reason = e.what();
    }
    // The reason and the end appear together, so Update can't take a failure for a normal end.
    std::lock_guard lock(mutex);
    error = reason;
    ended = true;
  }

  // All of it: a film's sound is small beside its frames.
  void ReadSound(std::stop_token stop) try {
    SoundStream stream(source, stop);
    std::vector<int16_t> all;
    while (!stop.stop_requested() && stream.Next(all)) {
    }
    std::lock_guard lock(mutex);
    samples = std::move(all);
    rate = stream.Rate();
    channels = stream.Channels();
  } catch (const std::exception&) {  // a silent film
  }

  void ReadFrames(std::stop_token stop) {
    VideoStream stream(source, stop);
    double start = 0, last = 0;
    for (int64_t number = 0; !stop.stop_requested(); ++number) {
      VideoFrame next{{}, 0, number};
      auto time = stream.Next(width, height, next.rgba);
      if (!time && loop && number) {
        // Times go on rising over the rounds, as FrameAt expects: after a last frame at 10 s the
        // next round starts at 10.033 s. Without a first frame there is no new round, or an empty
        // film would loop forever.
        start = last + 1 / 30.;
        stream.Rewind();
        time = stream.Next(width, height, next.rgba);
      }
      if (!time) return;
      next.time = last = start + *time;
      std::unique_lock lock(mutex);
      // Waits while the queue is full. A stop request ends the wait too, so a player that has
      // stopped showing frames can't hold the thread here.
      room.wait(lock, stop, [&] { return ready.size() < kAhead; });
      ready.push_back(std::move(next));
    }
  }

  // The frame for that time, when it is another one than before.
  std::optional<VideoFrame> FrameAt(double time) {
    std::optional<VideoFrame> due;
    std::lock_guard lock(mutex);
    // Frames that are late are skipped: with 0, 0.033 and 0.066 waiting and a time of 0.05, the
    // second is returned, the first dropped, and the third stays.
    while (!ready.empty() && ready.front().time <= time) {
      due = std::move(ready.front());
      ready.pop_front();
    }
    room.notify_one();
    return due;
  }

  const MediaSource source;
  const int width, height;
  const bool loop;
  std::mutex mutex;  // guards all below
  std::condition_variable_any room;
  std::deque<VideoFrame> ready;
  std::vector<int16_t> samples;
  int rate = 0, channels = 0;
  bool ended = false;  // no more frames will come
  std::string error;
  // Declared last and so destroyed first, while the queue and the mutex still exist.
  Worker worker;
};

std::shared_ptr<VideoClip> VideoClip::Load(const AssetSource& source) {
  auto made = std::make_shared<VideoClip>();
  made->source = source;
  return made;
}

void VideoPlayer::Prepare() {
  Stop();
  if (!target) return;
  MediaSource media = clip ? MediaSource{clip->source.archive, clip->source.bytes, ""} : MediaSource{nullptr, {}, url};
  _decoder = std::make_shared<VideoDecoder>(std::move(media), target->Width(), target->Height(), loop);
}

void VideoPlayer::Play() {
  // A second call while it plays changes nothing. The sound is complete by now, as being prepared
  // takes a frame and those come after it.
  if (!_prepared || std::exchange(_playing, true)) return;
  std::unique_lock lock(_decoder->mutex);
  if (!sound || _decoder->samples.empty()) return;
  sound->clip = SoundClip::Make(_decoder->rate, _decoder->channels, std::move(_decoder->samples));
  sound->loop = loop;
  lock.unlock();
  sound->Play();
}

void VideoPlayer::Stop() {
  _prepared = _playing = false;
  _time = 0;
  // Without a decoder the source isn't playing for this player, so it is left alone.
  if (sound && _decoder) sound->Stop();
  _decoder.reset();
}

void VideoPlayer::Update() {
  auto decoder = _decoder;  // a handler may stop or replace it
  if (!decoder) return;
  bool any, over;
  std::string error;
  {
    std::lock_guard lock(decoder->mutex);
    any = !decoder->ready.empty();
    // Taken before a frame is shown, so the last frame gets at least one Update before the end is
    // reported.
    over = !any && decoder->ended;
    error = decoder->error;
  }
  if (over && (!error.empty() || !_prepared)) {
    Stop();
    return Error(error.empty() ? "it has no frames" : error);
  }
  if (any && !std::exchange(_prepared, true)) Prepared();
  // The handler may have called Play, which takes effect at once, or Stop or Prepare, after which
  // this decoder no longer counts.
  if (!_playing || _decoder != decoder) return;
  if (auto frame = decoder->FrameAt(_time)) {
    target->SetPart(0, 0, target->Width(), target->Height(),
                    {reinterpret_cast<const Pixel*>(frame->rgba.data()), frame->rgba.size()});
    FrameReady(frame->number);
  }
  _time += Clock::Delta();
  if (over && _decoder == decoder) {
    Stop();
    Ended();
  }
}

void VideoPlayer::Destroyed() { Stop(); }

void VideoPlayer::Fields(FieldList& f) {
  f("clip", &VideoPlayer::clip)("url", &VideoPlayer::url)("loop", &VideoPlayer::loop)("sound", &VideoPlayer::sound);
}

}  // namespace engine
