// Makes small binary glTF files for tests.
#pragma once
#include "engine/assets/asset.h"

// Collects arrays in one binary buffer, writes the matching JSON beside them, and wraps both into
// a file held in a string. Add and AddView return the numbers by which the JSON given to Make
// refers to the data, so they come first.
class GlbMaker {
 public:
  // The accessor's number.
  template <class T>
  int Add(const std::vector<T>& values, const char* shape, int type = 5126) {
    int view = AddView(std::string_view(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T)));
    _accessors += fmt::format(R"({}{{"bufferView":{},"componentType":{},"count":{},"type":"{}"}})",
                              _accessors.empty() ? "" : ",", view, type, values.size(), shape);
    return _count++;
  }

  int AddView(std::string_view data) {
    // Zeros fill up to a multiple of 4, so after 5 bytes the next view starts at 8.
    _data.resize((_data.size() + 3) / 4 * 4);
    _views += fmt::format(R"({}{{"buffer":0,"byteOffset":{},"byteLength":{}}})", _views.empty() ? "" : ",",
                          _data.size(), data.size());
    _data += data;
    return _viewCount++;
  }

  // `rest`: the members beside the data: "nodes", "meshes"...
  std::string Make(const std::string& rest) const {
    std::string text = fmt::format(
        R"({{"asset":{{"version":"2.0"}},"buffers":[{{"byteLength":{}}}],"bufferViews":[{}],"accessors":[{}],{}}})",
        _data.size(), _views, _accessors, rest);
    std::string data = _data;
    text.resize((text.size() + 3) / 4 * 4, ' ');
    data.resize((data.size() + 3) / 4 * 4);
    auto word = [](size_t n) { return std::string{char(n), char(n >> 8), char(n >> 16), char(n >> 24)}; };
    // Little-endian words; 28 is the 12 bytes of the header plus 8 for each of the two chunk
    // headers. Both chunks are already padded, as their lengths must be multiples of 4.
    return "glTF" + word(2) + word(28 + text.size() + data.size()) + word(text.size()) + "JSON" + text +
           word(data.size()) + std::string("BIN\0", 4) + data;
  }

 private:
  std::string _data, _views, _accessors;
  int _viewCount = 0, _count = 0;
};

// The span points into the caller's string, so keep `file` alive and unchanged while the source is
// read.
inline engine::AssetSource SourceOf(const std::string& file, std::string_view path = "Models/arrow.glb") {
  engine::AssetSource source;
  source.path = path;
  source.bytes = std::as_bytes(std::span(file));
  return source;
}
