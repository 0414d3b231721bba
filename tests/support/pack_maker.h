/*
 * Builds a zip archive in memory, with the files' data stored uncompressed, and opens it as a pack
 * named "test".
 */
#pragma once
#include "engine/assets/assets.h"

/// The bytes of a pack file that holds these files.
inline std::string MakePack(const std::vector<std::pair<std::string, std::string>>& files) {
  std::string pack, names;
  // The type of each argument fixes its width: a plain 0 takes four bytes, uint16_t(0) two.
  auto put = [](std::string& to, auto... numbers) {
    (to.append(reinterpret_cast<const char*>(&numbers), sizeof(numbers)), ...);
  };
  for (auto& [name, data] : files) {
    auto length = uint16_t(name.size());
    // The offset is read before this file is appended, so it points at its header.
    auto size = uint32_t(data.size()), at = uint32_t(pack.size());
    put(names, 0x02014b50, 0, 0, uint64_t(0), size, size, length, uint64_t(0), uint16_t(0), uint16_t(0), at);
    names += name;
    put(pack, 0x04034b50, 0, uint16_t(0), uint64_t(0), size, size, length, uint16_t(0));
    pack += name + data;
  }
  // Likewise the directory starts where the file data ends.
  auto at = uint32_t(pack.size()), size = uint32_t(names.size());
  auto count = uint16_t(files.size());
  pack += names;
  put(pack, 0x06054b50, 0, count, count, size, at, uint16_t(0));
  return pack;
}

inline std::shared_ptr<engine::PackFile> OpenPack(const std::vector<std::pair<std::string, std::string>>& files) {
  return std::make_shared<engine::PackFile>(engine::Archive::FromBytes(MakePack(files)), "test");
}
