// Pack files and the application's own package.
#pragma once
#include "engine/asset.h"

namespace engine {

// A ZIP file with uncompressed entries, mapped into memory. A look-up is one hash probe without an allocation, hit or miss.
// Names: any case, with or without the ending; without one the endings are tried in a fixed order.
class PackFile : public std::enable_shared_from_this<PackFile> {
 public:
  static std::shared_ptr<PackFile> Open(const std::string& path);  // none (and one log line) when it can't be read

  // None when there is no such asset or it can't be read (then one log line names the file and the reason).
  template <class T>
  std::shared_ptr<T> Find(std::string_view name);
  template <class T>
  std::vector<std::shared_ptr<T>> All(std::string_view nameOrFolder);  // sorted by name
  bool Has(std::string_view name) const;
  std::span<const std::string> Names() const;   // as stored
  std::span<const std::string> Scenes() const;  // names of the scenes inside
  void ReleaseUnused();                         // forgets assets nobody else holds
};

PackFile& BuiltIn();  // the application package
void SetBuiltIn(std::shared_ptr<PackFile>);

// How templates and data assets find assets by path. The client's pack look-up installs its own; the default is BuiltIn().
struct AssetResolver {
  std::function<std::shared_ptr<PackFile>(std::string_view path, std::string& name)> find;
};
extern AssetResolver assetResolver;
template <class T>
std::shared_ptr<T> LoadAsset(std::string_view path);

}  // namespace engine
