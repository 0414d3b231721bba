/*
 * Feeds BuildStallProp four versions of the mesh file and checks the name of the first child it
 * makes. Cut-off JSON, an empty file and a triangle that names vertex 9 of three all end in the
 * block; only the whole triangle becomes a mesh.
 */
#include "ui/screens/market/stall_prop.h"

#include <doctest/doctest.h>

#include "engine/scene/lifecycle.h"
#include "support/pack_maker.h"

TEST_CASE("a stall without a usable model is a counter from the mesh file, or a block") {
  struct Row {
    const char* mesh;
    const char* shape;
  };
  for (const auto& [mesh, shape] : {Row{R"({"verts":[0,0,0,)", "StallBlock"}, Row{"", "StallBlock"},
                                    Row{R"({"verts":[0,0,0,0,0,1,1,0,0],"tris":[0,1,9]})", "StallBlock"},
                                    Row{R"({"verts":[0,0,0,0,0,1,1,0,0],"tris":[0,1,2]})", "StallMesh"}}) {
    SetBuiltIn(OpenPack({{"Misc/Stall/mesh.json", mesh}}));
    Node& keeper = Node::Create("Keeper");
    CHECK(BuildStallProp(keeper, false, false).Children().front()->Name() == shape);
    Destroy(keeper);
    Lifecycle::FreeDestroyed();
  }
  SetBuiltIn(nullptr);
}
