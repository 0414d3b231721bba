/*
 * Wraps FFmpeg to hand out the decoded pieces of one stream of a media file, read from bytes in
 * memory or from a url. The base class opens the file and its decoder and pulls the next frame
 * into _frame; the two derived classes turn that frame into upright RGBA pixels or interleaved
 * 16-bit samples. An FFmpeg error becomes an exception through Check, so a caller sees either a
 * piece, the end, or a throw. The members of one stream share its decoder, frame and read
 * position, so calls on it must not overlap.
 */
#include "engine/media/media_stream.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace engine {
namespace {

constexpr int kBlock = 32 * 1024;
constexpr int64_t kMostPixels = 4096 * 2304;  // a damaged film may claim frames that fill the memory
constexpr const char* kFormats = "mov,matroska,webm,ogg,wav,mp3,yuv4mpegpipe";  // others may name further files to open

// Codes below 0 are errors.
int Check(int code) {
  if (code >= 0) return code;
  char reason[AV_ERROR_MAX_STRING_SIZE] = "";
  av_strerror(code, reason, sizeof(reason));
  throw std::runtime_error(reason);
}

// Decodes the first frames where the file doesn't tell what they are.
void FindStreams(AVFormatContext* file) {
  // FFmpeg wants one dictionary per stream here. They are freed before Check, since it may throw.
  std::vector<AVDictionary*> options(file->nb_streams);
  for (AVDictionary*& option : options) av_dict_set_int(&option, "max_pixels", kMostPixels, 0);
  const int code = avformat_find_stream_info(file, options.data());
  for (AVDictionary*& option : options) av_dict_free(&option);
  Check(code);
}

template <class T>
T* Made(T* made) {
  if (!made) throw std::bad_alloc();
  return made;
}

}  // namespace

MediaStream::MediaStream(const MediaSource& source, int type, std::stop_token stop)
    : _source(source), _stop(std::move(stop)) {
  // The destructor doesn't run for an object whose constructor throws, so what Open has made until
  // then is released here.
  try {
    Open(type);
  } catch (...) {
    Close();
    throw;
  }
}

MediaStream::~MediaStream() { Close(); }

void MediaStream::Open(int type) {
  av_log_set_level(AV_LOG_FATAL);
  _frame = Made(av_frame_alloc());
  _packet = Made(av_packet_alloc());
  _file = Made(avformat_alloc_context());
  // FFmpeg asks this during blocking reads and gives up once it returns 1, so a stop request also
  // ends a wait for a slow address. It holds this object's address, as does the reader below.
  _file->interrupt_callback = {[](void* self) { return int(static_cast<MediaStream*>(self)->_stop.stop_requested()); },
                               this};
  // The context frees this string itself, hence a copy from FFmpeg's own allocator.
  _file->format_whitelist = Made(av_strdup(kFormats));
  if (!_source.bytes.empty()) {
    // The buffer belongs to the reader from here on. FFmpeg may replace it by another one, so
    // Close frees whatever the reader then points to.
    _io =
        Made(avio_alloc_context(static_cast<uint8_t*>(Made(av_malloc(kBlock))), kBlock, 0, this, Read, nullptr, Seek));
    _file->pb = _io;
  }
  // On failure this frees the context and sets _file to null, which Close can take.
  Check(avformat_open_input(&_file, _source.url.c_str(), nullptr, nullptr));
  FindStreams(_file);
  const AVCodec* codec = nullptr;
  _stream = Check(av_find_best_stream(_file, AVMediaType(type), -1, -1, &codec, 0));
  // The demuxer can then skip the packets of the other streams instead of handing them out.
  for (unsigned i = 0; i < _file->nb_streams; ++i)
    if (int(i) != _stream) _file->streams[i]->discard = AVDISCARD_ALL;
  _codec = Made(avcodec_alloc_context3(codec));
  Check(avcodec_parameters_to_context(_codec, _file->streams[_stream]->codecpar));
  _codec->max_pixels = kMostPixels;
  Check(avcodec_open2(_codec, codec, nullptr));
}

// Also runs on a half opened stream, as each of these calls accepts null. The file goes before the
// reader that it reads through.
void MediaStream::Close() {
  avcodec_free_context(&_codec);
  avformat_close_input(&_file);
  if (_io) av_freep(&_io->buffer);
  avio_context_free(&_io);
  av_frame_free(&_frame);
  av_packet_free(&_packet);
}

int MediaStream::Read(void* self, uint8_t* into, int size) {
  auto& stream = *static_cast<MediaStream*>(self);
  auto rest = stream._source.bytes.subspan(stream._at);
  size_t count = std::min(size_t(size), rest.size());
  // The end needs its own code, since a plain 0 doesn't mean the end to FFmpeg.
  if (!count) return AVERROR_EOF;
  std::memcpy(into, rest.data(), count);
  stream._at += count;
  return int(count);
}

int64_t MediaStream::Seek(void* self, int64_t offset, int whence) {
  auto& stream = *static_cast<MediaStream*>(self);
  auto size = int64_t(stream._source.bytes.size());
  // A question for the size only; the position stays.
  if (whence == AVSEEK_SIZE) return size;
  int64_t at = offset + (whence == SEEK_CUR ? int64_t(stream._at) : whence == SEEK_END ? size : 0);
  // The position just behind the last byte is allowed: the next Read then reports the end.
  if (at < 0 || at > size) return AVERROR(EINVAL);
  stream._at = size_t(at);
  return at;
}

// Asks the decoder first and feeds it a packet only when it wants more, because one packet may
// give several frames or none. At the end of the file an empty packet makes it give out the frames
// it has held back, and only after those does it report its own end.
bool MediaStream::Next() {
  while (true) {
    int code = avcodec_receive_frame(_codec, _frame);
    if (code == AVERROR_EOF) return false;
    if (code != AVERROR(EAGAIN)) {
      Check(code);
      return true;
    }
    code = av_read_frame(_file, _packet);
    if (code != AVERROR_EOF) Check(code);
    if (code >= 0 && _packet->stream_index != _stream) {
      av_packet_unref(_packet);
      continue;
    }
    code = avcodec_send_packet(_codec, code < 0 ? nullptr : _packet);  // none: gives out what is left
    av_packet_unref(_packet);
    if (code != AVERROR_INVALIDDATA && code != AVERROR_EOF) Check(code);  // a damaged piece is left out
  }
}

// Counts from the stream's first timestamp, so a film that starts late still begins at 0. With a
// time base of 1/90000, a first timestamp of 9000 and one of 99000 now, it is 90000 / 90000 = 1
// second.
double MediaStream::Time() const {
  const AVStream& stream = *_file->streams[_stream];
  int64_t first = stream.start_time == AV_NOPTS_VALUE ? 0 : stream.start_time;
  return double(_frame->best_effort_timestamp - first) * av_q2d(stream.time_base);
}

double MediaStream::Length() const { return _file->duration > 0 ? double(_file->duration) / AV_TIME_BASE : 0; }

void MediaStream::Rewind() {
  Check(av_seek_frame(_file, -1, _file->start_time == AV_NOPTS_VALUE ? 0 : _file->start_time, AVSEEK_FLAG_BACKWARD));
  // Drops frames from before the jump. A decoder that has reached its end also takes no packets
  // until it is flushed.
  avcodec_flush_buffers(_codec);
}

VideoStream::VideoStream(const MediaSource& source, std::stop_token stop)
    : MediaStream(source, AVMEDIA_TYPE_VIDEO, std::move(stop)) {}
VideoStream::~VideoStream() { sws_freeContext(_scaler); }

std::optional<double> VideoStream::Next(int width, int height, std::vector<uint32_t>& rgba) {
  if (!MediaStream::Next()) return {};
  // The height that keeps the proportions: 1920x800 at a width of 1280 gives 533 rows. The upper
  // limit keeps a very narrow frame from asking for a huge picture.
  int scaled = std::clamp(int(std::lround(double(width) * _frame->height / std::max(_frame->width, 1))), 1, 4 * height);
  _scaler = sws_getCachedContext(_scaler, _frame->width, _frame->height, AVPixelFormat(_frame->format), width, scaled,
                                 AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
  if (!_scaler) throw std::runtime_error("its frames can't be converted");
  int rows = std::max(scaled, height), spare = (rows - scaled) / 2;
  rgba.assign(size_t(width) * size_t(rows), 0xFF000000);
  // Starts at the highest row of the picture and goes down by a negative stride, which turns it
  // over. For 533 rows in 720, spare is 93, so the first row goes to 93 + 533 - 1 = 625 and the
  // last to 93.
  auto* top = reinterpret_cast<uint8_t*>(&rgba[size_t(width) * size_t(spare + scaled - 1)]);
  int stride = -4 * width;
  sws_scale(_scaler, _frame->data, _frame->linesize, 0, _frame->height, &top, &stride);
  if (rows > height) {  // the middle of a higher one
    rgba.erase(rgba.begin(), rgba.begin() + int64_t(width) * ((rows - height) / 2));
    rgba.resize(size_t(width) * size_t(height));
  }
  return Time();
}

SoundStream::SoundStream(const MediaSource& source, std::stop_token stop)
    : MediaStream(source, AVMEDIA_TYPE_AUDIO, std::move(stop)),
      _rate(_codec->sample_rate),
      _channels(std::clamp(_codec->ch_layout.nb_channels, 1, 2)),
      _format(_codec->sample_fmt),
      _coded(_codec->ch_layout.nb_channels) {
  if (_rate <= 0) throw std::runtime_error("its sound has no rate");
  AVChannelLayout layout{};
  av_channel_layout_default(&layout, _channels);
  SwrContext* made = nullptr;
  Check(swr_alloc_set_opts2(&made, &layout, AV_SAMPLE_FMT_S16, _rate, &_codec->ch_layout, _codec->sample_fmt, _rate, 0,
                            nullptr));
  // Owned before swr_init, so that a failure there frees it.
  _converter.reset(made);
  Check(swr_init(made));
}

void SoundStream::FreeConverter::operator()(SwrContext* converter) const { swr_free(&converter); }

bool SoundStream::Next(std::vector<int16_t>& samples) {
  if (!MediaStream::Next()) return false;
  // The converter was set up for the first kind and would misread another one.
  if (_frame->format != _format || _frame->ch_layout.nb_channels != _coded)
    throw std::runtime_error("its sound changes its kind");
  // The 32 leave room for samples that the converter may have kept. 1024 stereo samples reserve
  // 1056 * 2 = 2112 values; if 1024 come out, 2048 stay.
  size_t before = samples.size(), room = size_t(_frame->nb_samples + 32) * size_t(_channels);
  samples.resize(before + room);
  auto* into = reinterpret_cast<uint8_t*>(&samples[before]);
  int made = Check(swr_convert(_converter.get(), &into, _frame->nb_samples + 32,
                               const_cast<const uint8_t**>(_frame->extended_data), _frame->nb_samples));
  samples.resize(before + size_t(made) * size_t(_channels));
  return true;
}

}  // namespace engine
