// Pack files and the application's own package. Main thread only.
//
//   auto icon = pack->Find<Sprite>("Icons/sword");                         // any case, with or without the ending
//   auto wing = BuiltIn().Find<Sprite>("UI/Login/kit#wing");               // "#": by its name inside the file
//   // Everything in a file, or in a folder and below.
//   for (auto& texture : pack->All<Texture>("UI/LoadingBg")) ...
#pragma once
#include "engine/assets/archive.h"
#include "engine/assets/asset.h"

namespace engine {

class PackFile {
 public:
  static std::shared_ptr<PackFile> Open(const std::string& path);  // none, and one log line, when it can't be read
  PackFile(std::shared_ptr<const Archive>, std::string name);
  ~PackFile();
  PackFile(const PackFile&) = delete;
  PackFile& operator=(const PackFile&) = delete;

  // None when there is no such asset, or when it can't be read: then one log line names the file and the reason.
  // `folder` is put before the name: Find<Texture>(path, "Assets/Resources/"). What was found stays until
  // ReleaseUnused().
  template <class T>
  std::shared_ptr<T> Find(std::string_view name, std::string_view folder = "") {
    return std::static_pointer_cast<T>(Find(KindOf<T>(), name, folder));
  }
  template <class T>
  std::vector<std::shared_ptr<T>> All(std::string_view name, std::string_view folder = "") {
    return AllAs<T>(All(KindOf<T>(), name, folder));
  }
  std::shared_ptr<Asset> Find(const AssetKind&, std::string_view name, std::string_view folder = "");
  Assets All(const AssetKind&, std::string_view name, std::string_view folder = "");

  bool Has(std::string_view name, std::string_view folder = "") const;
  std::span<const std::string_view> Names() const { return _names; }    // as stored, sorted ignoring case
  std::span<const std::string_view> Scenes() const { return _scenes; }  // those that end in ".scene"
  void ReleaseUnused();                                                 // forgets assets that nobody else holds

 private:
  struct Loaded {         // what a file has given for one kind of asset
    uint32_t ending = 0;  // the file's
    const AssetKind* kind = nullptr;
    std::shared_ptr<Asset> one;
    std::unique_ptr<Loaded> next;  // for another kind
    bool tried = false, triedAll = false;
    Assets all;
  };
  bool Suits(size_t file, const AssetKind&, uint32_t askedEnding) const;
  Loaded& CacheOf(size_t file, const AssetKind&);
  const std::shared_ptr<Asset>& Load(size_t file, const AssetKind&);
  void AddAll(size_t file, const AssetKind&, Assets&);
  void Try(size_t file, const std::function<void(const AssetSource&)>& load);

  std::shared_ptr<const Archive> _archive;
  std::string _name;
  std::vector<std::string_view> _names, _scenes;
  std::vector<Loaded> _loaded;  // by file
};

PackFile& BuiltIn();  // the application package; empty until it is set
void SetBuiltIn(std::shared_ptr<PackFile>);
std::span<PackFile* const> OpenPacks();  // every pack there is, in the order in which they were opened

}  // namespace engine
