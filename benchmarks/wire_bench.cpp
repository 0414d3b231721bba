/*
 * Measures the work on bytes between the socket and the handlers: checksums, unpacking,
 * scrambling, and the whole way of one received movement. Where zlib or liblzf does the same job,
 * a twin case runs it on the same sample, and the CRC limits are ratios to that twin. Run drives
 * the cases that are told in bytes per second. MovementToHandler stands apart and also reads
 * Heap::calls, so that its limits cover time and allocations.
 */
#include <benchmark/benchmark.h>
#include <zlib.h>

#include "benchmarks/heap.h"
#include "benchmarks/limits.h"
#include "boot/client_config.h"
#include "engine/base/random.h"
#include "net/wire/crc32.h"
#include "net/wire/lzf.h"
#include "net/wire/zarn_codec.h"
#if __has_include(<liblzf/lzf.h>)
#include <liblzf/lzf.h>
#endif

namespace {

using Bytes = std::vector<uint8_t>;

// Text-like data: what packs well, as server messages do.
Bytes Sample(size_t size) {
  // Fills up with runs of one repeated value below 40. The last run may go past the size and is
  // cut.
  engine::Random random(1);
  Bytes bytes;
  while (bytes.size() < size) bytes.insert(bytes.end(), random.Between(1, 12), static_cast<uint8_t>(random.Below(40)));
  bytes.resize(size);
  return bytes;
}

// Work must stand for state.range(0) bytes, as the rate is reckoned from that. For the Lzf cases
// this is the unpacked size.
template <class Fn>
void Run(benchmark::State& state, Fn work) {
  for (auto _ : state) work();
  state.SetBytesProcessed(state.iterations() * state.range(0));
}

void Crc32(benchmark::State& state) {
  const Bytes bytes = Sample(state.range(0));
  Run(state, [&] { benchmark::DoNotOptimize(QelCrc32::ComputeIeee(bytes)); });
}
void Crc32_zlib(benchmark::State& state) {
  const Bytes bytes = Sample(state.range(0));
  Run(state, [&] { benchmark::DoNotOptimize(crc32(0, bytes.data(), bytes.size())); });
}

Bytes Packed(const Bytes& bytes) {
  Bytes packed(bytes.size() * 2);
  // lzf_compress gives the length that it wrote, or 0 when the room is too small. Twice the input
  // leaves room to spare.
  packed.resize(lzf_compress(bytes.data(), bytes.size(), packed.data(), packed.size()));
  return packed;
}
void Lzf(benchmark::State& state) {
  const Bytes packed = Packed(Sample(state.range(0)));
  Run(state, [&] { benchmark::DoNotOptimize(QelLzf::Decompress(packed, state.range(0))); });
}
void Lzf_liblzf(benchmark::State& state) {
  const Bytes packed = Packed(Sample(state.range(0)));
  Run(state, [&] {
    // Made anew in each iteration, so getting and zeroing the output counts in the library's time.
    Bytes output(state.range(0));
    benchmark::DoNotOptimize(lzf_decompress(packed.data(), packed.size(), output.data(), output.size()));
  });
}

void Scramble(benchmark::State& state) {
  Bytes bytes = Sample(state.range(0));
  uint32_t key = 1;
  Run(state, [&] {
    QelZarnCodec::Pacs(bytes, ++key, 77, Config().sendTable);
    // Nothing reads the scrambled bytes, so this makes the compiler treat the writes as seen.
    benchmark::ClobberMemory();
  });
}

// What the server says when somebody walks.
struct Movement {
  int16_t Sid = 0;
  float X = 0, Y = 0, Z = 0;
  int16_t Speed = 0;
  uint8_t Echo = 0;
  // One list of fields, whose order both the packet built below and the one read back follow.
  void Fields(QelRecordIo& io) { io(Sid, X, Y, Z, Speed, Echo); }
};

// From the bytes that the socket wrote into the receive buffer to the handler of the event, with the queue between.
void MovementToHandler(benchmark::State& state) {
  const auto frame = QelZarnCodec::EncodeServerFrame(QelPacket(uint8_t{6}, Movement{7, 100, 0, 200, 45, 1}), {1, 2, 3});
  QelReceiveBuffer rx;
  std::vector<QelPacket> queue;
  float walked = 0;
  const std::function<void(const Movement&)> handler = [&](const Movement& move) { walked += move.X; };
  // One turn of the receiving side: bytes in, frame decoded, packet queued, used bytes dropped,
  // handler called. Dropping what was consumed leaves the buffer ready for the next turn.
  auto receive = [&] {
    std::memcpy(rx.Room().data(), frame.data(), frame.size());
    rx.Added(frame.size());
    const QelFrame decoded = QelZarnCodec::TryDecodeFrame(rx.Waiting());
    queue.push_back(QelPacket::FromBody(decoded.opcode, decoded.body));
    rx.Drop(decoded.consumed);
    handler(queue.back().Body.Get<Movement>());
    queue.clear();
  };
  // A first turn outside the count, as the queue takes its memory here. Clearing keeps that memory
  // for the later turns.
  receive();
  const int64_t before = Heap::calls;
  for (auto _ : state) receive();
  // The sum over all iterations, not a mean: a single allocation in a million turns gives 1 and
  // passes the limit of 0.
  state.counters["allocations"] = static_cast<double>(Heap::calls - before);
  benchmark::DoNotOptimize(walked);
}

BENCHMARK(MovementToHandler);
BENCHMARK(Crc32)->Arg(64)->Arg(1024)->Arg(32768);
BENCHMARK(Crc32_zlib)->Arg(64)->Arg(1024)->Arg(32768);
BENCHMARK(Lzf)->Arg(1024)->Arg(65536);
BENCHMARK(Lzf_liblzf)->Arg(1024)->Arg(65536);
BENCHMARK(Scramble)->Arg(32)->Arg(1024)->Arg(32768);

const Limits limits{{"MovementToHandler", 1us},
                    {"MovementToHandler.allocations", 0},
                    {"Crc32/64", 1, "Crc32_zlib/64"},
                    {"Crc32/1024", 1, "Crc32_zlib/1024"},
                    {"Crc32/32768", 1, "Crc32_zlib/32768"}};

}  // namespace
