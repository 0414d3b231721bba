/*
 * A locked set of names already logged keeps repeats out, from several threads too.
 */
#include "kit/unbuilt.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"

void Unbuilt(std::string_view name) {
  static std::mutex mutex;
  static TextSet warned;
  std::lock_guard lock(mutex);
  if (warned.emplace(name).second) LogWarning("[Unbuilt] {}", name);
}
