// The data of all uniform blocks of one pass: written piece by piece, sent to the GPU once.
#pragma once
#include "engine/gpu/gpu.h"

namespace engine {

class UniformData {
 public:
  void Clear() { _size = 0; }

  // Room for `bytes` bytes; the memory moves with the next call, the place in the buffer stays.
  std::pair<size_t, std::byte*> Room(size_t bytes) {
    size_t place = _size;
    _size += (bytes + GpuBuffer::kAlign - 1) / GpuBuffer::kAlign * GpuBuffer::kAlign;
    if (_bytes.size() < _size) _bytes.resize(_size * 2);
    return {place, _bytes.data() + place};
  }
  template <class T>
  size_t Add(const T& block) {
    auto [place, memory] = Room(sizeof(T));
    std::memcpy(memory, &block, sizeof(T));
    return place;
  }

  // Blocks of changing length are read as if they had their full one, so the buffer ends with that much room.
  void Send(size_t longestBlock) {
    Room(longestBlock);
    _buffer.Set({_bytes.data(), _size});
  }
  void Bind(int binding, size_t place, size_t size) const { _buffer.Bind(binding, place, size); }

 private:
  std::vector<std::byte> _bytes;
  size_t _size = 0;
  GpuBuffer _buffer;
};

}  // namespace engine
