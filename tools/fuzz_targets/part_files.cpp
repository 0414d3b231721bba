// sources: src/[b-z]*/**/*.cpp src/app/routes/*.cpp
// Any text as the file of an armour part, a skeleton and a costume's effects.
#include "engine/scene/lifecycle.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/plug_effects.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  const std::string_view text(bytes, size);
  if (const auto mesh = Dress::ReadPartMesh(text)) {
    Dress::ApplyBindposes(*mesh, {Mat4(1)});
    for (uint32_t corner : mesh->triangles.at(0))
      if (corner >= mesh->positions.size()) __builtin_trap();
  }
  Node& bones = Lifecycle::MakeLoose("Bones");
  Lifecycle::MakeLoose("Bone_1", &Lifecycle::MakeLoose("Hips", &bones));
  Dress::ResolveBonesByParentWalk(bones, Dress::ReadSkeleton(text));
  Lifecycle::Discard(bones);
  Dress::ReadCospreFxParts(text);
  return 0;
}
