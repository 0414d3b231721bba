// Pack files and the application's own package. Main thread only.
//
//   auto icon = pack->Find<Sprite>("Icons/sword");                         // any case, with or without the ending
//   auto wing = BuiltIn().Find<Sprite>("UI/Login/kit#wing");               // "#": by its name inside the file
//   for (auto& picture : pack->All<Texture>("UI/LoadingBg")) ...           // everything in a file, or in a folder and below
#pragma once
#include <forward_list>

#include "engine/archive.h"
#include "engine/asset.h"

namespace engine {

class PackFile {
 public:
  static std::shared_ptr<PackFile> Open(const std::string& path);  // none, and one log line, when it can't be read
  PackFile(std::shared_ptr<const Archive>, std::string name);
  ~PackFile();
  PackFile(const PackFile&) = delete;
  PackFile& operator=(const PackFile&) = delete;

  // None when there is no such asset, or when it can't be read: then one log line names the file and the reason.
  // `folder` is put before the name: Find<Texture>(path, "Assets/Resources/"). What was found stays until ReleaseUnused().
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
  struct Loaded {
    const AssetKind* kind;
    bool tried = false, triedAll = false;
    std::shared_ptr<Asset> one;
    Assets all;
  };
  Loaded& CacheOf(const Archive::File&, const AssetKind&);
  const std::shared_ptr<Asset>& Load(const Archive::File&, const AssetKind&);
  void AddAll(const Archive::File&, const AssetKind&, Assets&);
  void Try(const Archive::File&, const std::function<void(const AssetSource&)>& load);

  std::shared_ptr<const Archive> _archive;
  std::string _name;
  std::vector<std::string_view> _names, _scenes;
  std::vector<std::forward_list<Loaded>> _loaded;  // by file: one entry for each kind that was asked for
};

PackFile& BuiltIn();  // the application package; empty until it is set
void SetBuiltIn(std::shared_ptr<PackFile>);
std::span<PackFile* const> OpenPacks();  // every pack there is, in the order in which they were opened

}  // namespace engine
