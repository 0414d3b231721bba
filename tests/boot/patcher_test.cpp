/*
 * Checks two helpers of the download: the choice of pack names from a manifest, and the text for a
 * speed.
 */
#include <doctest/doctest.h>

#include "boot/file_download.h"
#include "boot/patcher_overlay.h"

TEST_CASE("a list of packs can't lead out of their folder") {
  QelPackManifest list;
  for (const char* id : {"b", "", "../x", "a/b", "a\\b", "..", "Manifest.json", "a", "b"})
    list.packs.push_back({.id = id});
  // Names that are empty, lead elsewhere or would hit the manifest are dropped. The second b is
  // dropped too, and the order stays.
  CHECK(PackNames(list) == std::vector<std::string>{"b", "a"});
  list.packs.resize(0);
  // An empty list means a fixed set of eight packs, not none.
  CHECK(PackNames(list).size() == 8);
}

TEST_CASE("speeds as the player reads them") {
  // Less than one byte per second reads as standstill. Units step by 1024: 3145728 / 1048576 =
  // 3.00.
  CHECK(FormatSpeed(0.5) == "0 KB/s");
  CHECK(FormatSpeed(900) == "900 B/s");
  CHECK(FormatSpeed(2048) == "2.0 KB/s");
  CHECK(FormatSpeed(3145728) == "3.00 MB/s");
}
