// Any bytes as a sound and as a film: refused with a reason, or decoded, rewound and decoded again.
#include <SDL_log.h>

#include "engine/media/audio.h"
#include "engine/media/media_stream.h"

using namespace engine;

namespace {

constexpr int kMostPieces = 40;

void Listen(const MediaSource& file) {
  SoundStream stream(file);
  stream.Length();
  for (const bool again : {false, true}) {
    if (again) stream.Rewind();
    std::vector<int16_t> samples;
    for (int i = 0; i < kMostPieces && stream.Next(samples); ++i) {
    }
    if (samples.size() % size_t(stream.Channels())) __builtin_trap();
  }
}

void Watch(const MediaSource& file) {
  VideoStream stream(file);
  for (const bool again : {false, true}) {
    if (again) stream.Rewind();
    std::vector<uint32_t> frame;
    for (int i = 0; i < kMostPieces && stream.Next(32, 18, frame); ++i)
      if (frame.size() != 32 * 18) __builtin_trap();
  }
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  const auto file = std::as_bytes(std::span(bytes, size));
  const auto unless = [](auto read) {
    try {
      read();
    } catch (const std::runtime_error&) {
    }
  };
  SoundClip::Load({.path = "fuzz.ogg", .bytes = file})->Length();  // waits for the decoder, which reads these bytes
  unless([&] { Listen({nullptr, file, ""}); });
  unless([&] { Watch({nullptr, file, ""}); });
  return 0;
}
