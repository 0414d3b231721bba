#include "net/wire/byte_buffer.h"

#include "net/wire/cp1254.h"

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

bool QelRecordIo::Has(size_t bytes) const { return !Reading() || _body.Has(bytes); }

void QelRecordIo::Skip(size_t bytes) {
  if (Reading()) return _body.Skip(bytes);
  _body.Append(std::vector<uint8_t>(bytes));
}

void QelRecordIo::Raw(void* value, size_t bytes) {
  if (Reading()) {
    std::memcpy(value, _body.GetBytes(bytes).data(), bytes);
  } else {
    _body.Append({static_cast<const uint8_t*>(value), bytes});
  }
}

void QelRecordIo::Text(std::string& text) {
  if (!Reading()) return _body.PutText(text);
  const auto bytes = _body.GetBytes(_body.Get<uint16_t>());
  text = QelCp1254::DecodeWire({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void QelByteBuffer::Ensure(size_t bytes) const {
  if (!Has(bytes)) throw QelBufferUnderrun(fmt::format("Buffer underrun need={} remain={}", bytes, Remaining()));
}

std::span<const uint8_t> QelByteBuffer::GetBytes(size_t count) {
  Ensure(count);
  const auto bytes = Bytes().subspan(_readPos, count);
  _readPos += count;
  return bytes;
}

uint8_t QelByteBuffer::PeekByte() const {
  Ensure(1);
  return Bytes()[_readPos];
}

void QelByteBuffer::PutText(std::string_view text) {
  const std::string bytes = QelCp1254::Encode(text);
  if (bytes.size() > 0xFFFF) throw std::invalid_argument("string too long");
  Put(static_cast<uint16_t>(bytes.size()));
  Append({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

void QelByteBuffer::Append(std::span<const uint8_t> bytes) {
  if (_many.empty() && _fewSize + bytes.size() <= _few.size()) {
    std::copy(bytes.begin(), bytes.end(), _few.begin() + _fewSize);
    _fewSize += bytes.size();
    return;
  }
  if (_many.empty()) {
    _many.reserve(std::max<size_t>(256, _fewSize + bytes.size()));
    _many.assign(_few.begin(), _few.begin() + _fewSize);
    _fewSize = 0;
  }
  _many.insert(_many.end(), bytes.begin(), bytes.end());
}

void QelByteBuffer::Clear() {
  _many.clear();
  _fewSize = _readPos = 0;
}
