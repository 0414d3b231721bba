// Asset: what is loaded from packs and shared: pictures, meshes, sounds, texts, templates. Held by std::shared_ptr;
// releasing the last one frees it.
#pragma once
#include "engine/object.h"

namespace engine {

class PackFile;

// Where an asset comes from: its bytes stay valid as long as its pack.
struct AssetSource {
  std::shared_ptr<const PackFile> pack;
  std::string_view path;
  std::span<const std::byte> bytes;
  std::string_view Text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
};

// Each kind of asset has
//   static constexpr std::string_view kEndings = ".png .jpg";                     files it can be made from
//   static std::shared_ptr<T> Load(const AssetSource&);                           throws with the reason when it can't
// and, when one file holds several,
//   static std::vector<std::shared_ptr<T>> LoadAll(const AssetSource&);
class Asset {
 public:
  virtual ~Asset() = default;
  uint32_t Id() const { return _id; }
  std::string name;  // the file's stem, or the name inside the file

 private:
  uint32_t _id = NewId();
};

struct TextAsset : Asset {
  static constexpr std::string_view kEndings = ".json .txt .bytes .xml";
  static std::shared_ptr<TextAsset> Load(const AssetSource&);
  std::string text;
};

// A field that names an asset and loads it on first use. Catalogs name every model of the game.
template <class T>
struct AssetRef {
  std::string path;
  std::shared_ptr<T> Load() const;  // none when there is no such asset
};

}  // namespace engine
