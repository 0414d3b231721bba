// The list of content packs, as the patch server publishes it and the client keeps it.
#pragma once
#include "engine/assets/fields.h"

struct QelPackEntry {
  std::string id;    // the pack's name and its file's
  std::string file;  // where the patch server has it; empty: "packs/" and the id
  int64_t bytes = 0;
  std::string sha256;  // without it no file is good enough
  static void Fields(engine::FieldList& f) {
    f("id", &QelPackEntry::id)("file", &QelPackEntry::file)("bytes", &QelPackEntry::bytes)("sha256",
                                                                                           &QelPackEntry::sha256);
  }
};

struct QelPackManifest {
  std::string remoteBaseUrl;  // what the server believes its address to be
  std::vector<QelPackEntry> packs;
  static void Fields(engine::FieldList& f) {
    f("remoteBaseUrl", &QelPackManifest::remoteBaseUrl)("packs", &QelPackManifest::packs);
  }
};
