// sources: src/model/items/item_glb.cpp src/model/items/item_wei*.cpp
// sources: src/boot/c*.cpp src/boot/pack*.cpp src/boot/r2*.cpp src/engine/**/*.cpp
// Any bytes as a model file, and as the entries of the weight table.
#include "model/items/item_glb.h"
#include "model/items/item_weights.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  const std::string_view input(bytes, size);
  QelItemGlb::ReadWeights(input);
  try {
    QelItemWeights::Read(std::string("QWTB\1\0\0\0\2\0\0\0", 12) + std::string(input));
  } catch (const std::runtime_error&) {
  }
  return 0;
}
