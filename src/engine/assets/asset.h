// Asset: what is loaded from packs and shared: textures, meshes, sounds, texts, templates. Held by std::shared_ptr;
// releasing the last one frees it.
#pragma once
#include "engine/scene/object.h"

namespace engine {

class Archive;
class PackFile;

// The file that an asset is made from. Its bytes stay valid as long as its archive.
struct AssetSource {
  std::shared_ptr<const Archive> archive;
  std::string_view path;  // as stored: "UI/Login/kit.png"
  std::span<const std::byte> bytes;
  PackFile* pack = nullptr;  // while it is being loaded: other assets of the same file come from there

  std::string_view Text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
  std::string_view Stem() const;                                     // "kit"
  std::string_view Ending() const;                                   // ".png"
  std::optional<AssetSource> Beside(std::string_view ending) const;  // of the same stem: ".sprites.json"
};

// Each kind of asset has
//   static constexpr std::string_view kEndings = ".png .jpg";                     files it can be made from
//   static std::shared_ptr<T> Load(const AssetSource&);                           throws with the reason when it can't
// and, when one file holds several,
//   static std::vector<std::shared_ptr<T>> LoadAll(const AssetSource&);
class Asset {
 public:
  Asset() { ++_alive; }
  Asset(const Asset& other) : name(other.name) { ++_alive; }  // a copy has its own id
  virtual ~Asset() { --_alive; }
  static size_t Alive() { return _alive; }  // of all kinds
  uint32_t Id() const { return _id; }
  std::string name;  // the file's stem, or the name inside the file

 private:
  static inline std::atomic<size_t> _alive = 0;
  uint32_t _id = NewId();
};

using Assets = std::vector<std::shared_ptr<Asset>>;
template <class T>
std::vector<std::shared_ptr<T>> AllAs(const Assets& assets) {
  std::vector<std::shared_ptr<T>> typed;
  for (auto& asset : assets) typed.push_back(std::static_pointer_cast<T>(asset));
  return typed;
}

struct TextAsset : Asset {
  static constexpr std::string_view kEndings = ".json .txt .bytes";
  static std::shared_ptr<TextAsset> Load(const AssetSource&);
  std::string text;
};

// A kind of asset as a value, for look-ups that serve all kinds.
struct AssetKind {
  uint32_t endings;  // a bit for each of Archive::kEndings
  std::shared_ptr<Asset> (*load)(const AssetSource&);
  std::vector<std::shared_ptr<Asset>> (*loadAll)(const AssetSource&);  // none: a file holds just one
};
template <class T>
const AssetKind& KindOf();

// How fields of components and data assets find assets by path. The client's pack look-up takes its place; until then
// it searches the application package.
extern std::function<std::shared_ptr<Asset>(const AssetKind&, std::string_view path)> findAsset;

template <class T>
std::shared_ptr<T> LoadAsset(std::string_view path) {
  return std::static_pointer_cast<T>(findAsset(KindOf<T>(), path));
}

// A field that names an asset and loads it on first use. Catalogs name every model of the game.
template <class T>
struct AssetRef {
  std::string path;
  std::shared_ptr<T> Load() const { return LoadAsset<T>(path); }  // none when there is no such asset
};

uint32_t EndingBits(std::string_view endings);  // ".png .jpg"

template <class T>
const AssetKind& KindOf() {
  static const AssetKind kind = [] {
    AssetKind made{EndingBits(T::kEndings), [](const AssetSource& s) -> std::shared_ptr<Asset> { return T::Load(s); },
                   nullptr};
    if constexpr (requires(const AssetSource& s) { T::LoadAll(s); })
      made.loadAll = [](const AssetSource& s) {
        auto all = T::LoadAll(s);
        return std::vector<std::shared_ptr<Asset>>(all.begin(), all.end());
      };
    return made;
  }();
  return kind;
}

}  // namespace engine
