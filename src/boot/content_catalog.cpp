/*
 * Lists the runtime catalog's paths with a given ending; an empty ending gives none.
 */
#include "boot/content_catalog.h"

std::vector<std::string> QelRuntimeCatalog::PathsEndingWith(std::string_view suffix) {
  auto catalog = Inst();
  if (!catalog || suffix.empty()) return {};
  return catalog->Paths([&](std::string_view path) { return engine::EndsFold(path, suffix); });
}
