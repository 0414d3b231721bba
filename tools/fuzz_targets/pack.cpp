// Any bytes as a pack: refused with a reason, or every file in it is found and readable.
#include "engine/assets/assets.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  using namespace engine;
  std::shared_ptr<const Archive> archive;
  try {
    archive = Archive::FromBytes({bytes, size});
  } catch (const std::runtime_error&) {
    return 0;
  }
  PackFile pack(archive, "fuzz");
  volatile uint8_t sum = 0;
  for (const Archive::File& file : archive->Files()) {
    for (std::byte byte : file.bytes) sum = sum ^ uint8_t(byte);
    if (!pack.Has(file.path)) __builtin_trap();
    pack.Find<TextAsset>(file.path);
    pack.All<TextAsset>(file.path.substr(0, file.path.rfind('/')));
  }
  pack.Find<TextAsset>({bytes, std::min<size_t>(size, 600)}, "Assets/");
  pack.ReleaseUnused();
  return 0;
}
