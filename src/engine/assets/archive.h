// Archive: a ZIP file with uncompressed entries, mapped into memory, and an index of its names. It never changes, so
// any thread may read it; a file that is replaced meanwhile stays readable through the old mapping.
#pragma once

namespace engine {

class Archive {
 public:
  // A name asked for with one of these endings means that file alone; without one, the first in this order that fits.
  static constexpr std::string_view kEndings[] = {
      ".prefab", ".glb", ".json",  ".ogg", ".wav",   ".mp3", ".png",        ".jpg",
      ".jpeg",   ".tga", ".bytes", ".txt", ".asset", ".mat", ".controller", ".overrideController",
      ".ttf",    ".mp4", ".scene"};

  struct File {
    std::string_view path;  // as stored
    std::span<const std::byte> bytes;
    uint32_t ending = 0;  // its bit of kEndings; 0 = another one
  };
  // What one name means, as places in Files(): the files that differ in their ending only, and all that lie in the
  // folder of that name and below.
  struct Found {
    uint32_t first = 0, count = 0, firstBelow = 0, countBelow = 0;
    uint32_t ending = 0;  // asked for
  };

  static std::shared_ptr<const Archive> Open(const std::string& path);  // throws with the reason
  static std::shared_ptr<const Archive> FromBytes(std::string bytes);
  static std::shared_ptr<const Archive> Empty();
  ~Archive();

  // Any case, "/" or "\"; one hash probe, no allocation. `folder` is put before the name: "Assets/Resources/".
  Found Find(std::string_view name, std::string_view folder = "") const;
  std::span<const File> Files() const { return _files; }  // sorted by name, ignoring case

 private:
  struct Name;
  struct Known {
    Found found;
    uint32_t key = 0, length = 0;  // the name's place in _keys
  };

  Archive() = default;
  void ReadDirectory();
  void MakeIndex();
  Found& Take(std::string_view key);
  size_t Look(const Name&) const;

  std::string _owned;
  std::span<const std::byte> _bytes;
  void* _mapping = nullptr;
  std::vector<File> _files;
  // Open addressing, a power of two; 0 = free. Apart from the rest, so that a miss stays in the cache.
  std::vector<uint32_t> _hashes;
  std::vector<Known> _known;
  std::string _keys;
};

}  // namespace engine
