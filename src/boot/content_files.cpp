/*
 * Finds, reads and lists loose files in two root folders, the application folder and the streaming
 * folder. Each request is first cut down to the part below "Assets/" and then joined to the roots
 * in turn.
 */
#include "boot/content_files.h"

#include <fnmatch.h>

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "kit/engine.h"

namespace {

std::string BelowAssets(std::string_view path) {
  std::string below = TrimStart(Replace(path, "\\", "/"), "/");
  // "/Assets/UI/a.txt" and "UI/a.txt" both become "UI/a.txt". The prefix is compared with exact
  // case.
  return below.starts_with("Assets/") ? below.substr(7) : below;
}

std::array<std::string, 2> Roots() { return {Files::ApplicationFolder(), Files::StreamingFolder()}; }

}  // namespace

std::optional<std::string> QelContentFiles::Find(std::string_view relativeToAssets) {
  // The order of Roots decides: a file in the application folder hides one of the same path in the
  // streaming folder.
  for (const std::string& root : Roots())
    if (auto file = Files::Inside(root, BelowAssets(relativeToAssets)); !root.empty() && file && Files::Exists(*file))
      return file;
  return {};
}

std::optional<std::string> QelContentFiles::Read(std::string_view relativeToAssets) {
  auto file = Find(relativeToAssets);
  return file ? Files::Read(*file) : std::nullopt;
}

// The pattern is held against the file name alone, not its folders. What follows the folder keeps
// its slash: for "UI", a file "<root>/UI/a/b.txt" is given as "Assets/UI/a/b.txt". A file present
// under both roots is listed twice.
std::vector<std::string> QelContentFiles::CollectFiles(std::string_view assetFolder, const std::string& searchPattern) {
  if (assetFolder.empty()) return {};
  std::vector<std::string> found;
  std::string below = TrimEnd(BelowAssets(assetFolder), "/");
  for (const std::string& root : Roots())
    if (auto folder = Files::Inside(root, below); !root.empty() && folder)
      for (const std::string& file : Files::List(*folder, ""))
        if (fnmatch(searchPattern.c_str(), file.c_str() + file.rfind('/') + 1, 0) == 0)
          found.push_back("Assets/" + below + file.substr(folder->size()));
  return found;
}
