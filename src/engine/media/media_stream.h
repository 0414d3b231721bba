// Decodes the frames or the sound of a media file, one piece after the other. Any thread, one at a time.
#pragma once
#include "engine/assets/asset.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVIOContext;
struct AVPacket;
struct SwrContext;
struct SwsContext;

namespace engine {

// A file in a pack, or else a file or an address.
struct MediaSource {
  std::shared_ptr<const Archive> archive;  // keeps the bytes
  std::span<const std::byte> bytes;
  std::string url;
};

// What both have in common. Everything throws with the reason.
class MediaStream {
 public:
  double Length() const;  // seconds; 0 = unknown
  void Rewind();

 protected:
  MediaStream(const MediaSource&, int type, std::stop_token);
  ~MediaStream();
  MediaStream(const MediaStream&) = delete;
  MediaStream& operator=(const MediaStream&) = delete;
  bool Next();  // the next one into _frame; false at the end
  double Time() const;

  AVCodecContext* _codec = nullptr;
  AVFrame* _frame = nullptr;

 private:
  void Open(int type);
  void Close();
  static int Read(void* self, uint8_t* into, int size);
  static int64_t Seek(void* self, int64_t offset, int whence);

  MediaSource _source;
  size_t _at = 0;  // in the bytes
  std::stop_token _stop;
  AVIOContext* _io = nullptr;
  AVFormatContext* _file = nullptr;
  AVPacket* _packet = nullptr;
  int _stream = -1;
};

class VideoStream : public MediaStream {
 public:
  explicit VideoStream(const MediaSource&, std::stop_token stop = {});
  ~VideoStream();

  // The next frame, scaled to that width, in the middle of a black one of that size; row 0 is the bottom row.
  // None at the end, else its time in seconds.
  std::optional<double> Next(int width, int height, std::vector<uint32_t>& rgba);

 private:
  SwsContext* _scaler = nullptr;
};

class SoundStream : public MediaStream {
 public:
  explicit SoundStream(const MediaSource&, std::stop_token stop = {});
  int Rate() const { return _rate; }          // per second
  int Channels() const { return _channels; }  // 1 or 2
  bool Next(std::vector<int16_t>& samples);   // adds some; false at the end

 private:
  struct FreeConverter {
    void operator()(SwrContext* converter) const;
  };

  std::unique_ptr<SwrContext, FreeConverter> _converter;
  int _rate, _channels, _format, _coded;  // coded: channels in the file
};

}  // namespace engine
