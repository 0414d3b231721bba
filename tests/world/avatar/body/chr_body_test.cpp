/*
 * Checks the lookups that turn avatar ids, node names and mesh names into body files, joints,
 * visible parts and textures. The lookups by id and by mesh name work on text alone, while those
 * for joints and parts search a small tree under one root. That tree is torn down after each case,
 * so names added in one can't be found in the next.
 */
#include "world/avatar/body/chr_body.h"

#include <doctest/doctest.h>

#include "engine/render/renderer.h"
#include "engine/scene/lifecycle.h"
#include "world/avatar/body/glb_albedo.h"

namespace {

struct Scene {
  Node& root = Node::Create("Body");
  ~Scene() { Lifecycle::DestroyEverything(); }
  Node& Add(const char* name) { return Node::Create(name, &root); }
};

// Turns a missing node into an empty name, so that a failed lookup can be compared like a found
// one.
std::string NameOf(Ref<Node> node) { return node ? node->Name() : ""; }

}  // namespace

TEST_CASE("which body an avatar id means") {
  // The wizard has joints of his own but shares the selection body. Case doesn't matter, and an
  // unknown or empty id falls back to upc_el_rm.
  const std::array<const char*, 3> cases[] = {{"KA_PU_WIZ_01", "upc_ka_rf_wiz", "upc_ka_rf"},
                                              {"ka_pt_ma", "upc_ka_rf_wiz", "upc_ka_rf"},
                                              {"ka_pu", "upc_ka_rf", "upc_ka_rf"},
                                              {"el_ba_wiz", "upc_el_ba", "upc_el_ba"},
                                              {"xx", "upc_el_rm", "upc_el_rm"},
                                              {"", "upc_el_rm", "upc_el_rm"}};
  for (const auto& [id, joints, select] : cases) {
    CAPTURE(id);
    CHECK(QelChrBody::JointStemForAvatar(id) == joints);
    CHECK(QelChrBody::SelectStemForAvatar(id) == select);
  }
  // The result starts after Assets/Nodes/ and loses its extension in either case; a path in the
  // Item folder gives nothing.
  CHECK(QelChrBody::ZuroruResource("Assets/Nodes/Chr/upc_el_ba.glb") == "Chr/upc_el_ba");
  CHECK(QelChrBody::ZuroruResource("Assets/Nodes/ChrSelect/Zuroru/upc_ka_rf.GLB") == "ChrSelect/Zuroru/upc_ka_rf");
  CHECK(QelChrBody::ZuroruResource("Assets/Nodes/Item/sword.glb").empty());
}

TEST_CASE_FIXTURE(Scene, "joints are found by name, or by their place in the skin of a body that names none") {
  auto& skin = Add("Skin").Add<SkinnedRenderer>();
  // None of these names has the form of a numbered joint, so the place in this list decides.
  skin.bones = {Add("hips_0"), Add("WING_1"), Add("hand")};
  CHECK(NameOf(QelChrBody::FindJoint(root, 2)) == "hand");
  CHECK(NameOf(QelChrBody::FindJoint(root, 0)) == "hips_0");
  CHECK(NameOf(QelChrBody::FindPlugBone(root, 1)) == "WING_1");
  // From here on the body has numbered joints, which turns off the lookup by place for all of it.
  Add("NPC_4");
  Add("UPC_4");
  // UPC_4 wins although NPC_4 was added first.
  CHECK(NameOf(QelChrBody::FindJoint(root, 4)) == "UPC_4");
  CHECK(NameOf(QelChrBody::FindJoint(root, 2)) == "");  // others have names, so this one doesn't exist
  CHECK(NameOf(QelChrBody::FindJoint(root, -1)) == "");
}

TEST_CASE_FIXTURE(Scene, "a body with every variant of its parts shows one of each") {
  // The lowest leading number wins, not the first in the tree, so 1_UPPER_0 gives way. FEET has
  // only variant 1 and shows it, and FACE_1 shows because FACE_0 is marked to be skipped. A helmet
  // stays hidden even when it is the only one, and a name without a known part is left visible.
  const std::pair<const char*, bool> parts[] = {
      {"1_UPPER_0", false}, {"0_UPPER_0", true},   {"'FACE_1'", true}, {"FACE_0 [skip]", false},
      {"1_FEET_0", true},   {"0_HELMET_0", false}, {"cape", true}};
  std::vector<MeshRenderer*> made;
  // Kept in the order of the parts, so that one index serves both lists below.
  for (const auto& part : parts) made.push_back(&Add(part.first).Add<MeshRenderer>());
  QelChrBody::ShowDefaultParts(root);
  for (size_t i = 0; i < made.size(); ++i) {
    CAPTURE(parts[i].first);
    CHECK(made[i]->IsEnabled() == parts[i].second);
  }
}

TEST_CASE("the textures of halls and bodies") {
  // Halls choose by the number of the part and bodies by the part's name, except upc_portu, whose
  // feet use a file without a part in its name. An empty path means that no texture is known.
  const std::array<const char*, 3> cases[] = {{"KA_chairs", "PART_12", "Assets/Nodes/ChrSelect/Chairs/rock22l.png"},
                                              {"el_chairs", "part_5", "Assets/Nodes/ChrSelect/Chairs/sil.png"},
                                              {"upc_el_rm", "lower", "Assets/Nodes/Item/upc_el_rm_lower.png"},
                                              {"upc_portu", "feet", "Assets/Nodes/Item/upc_el_vozezu.png"},
                                              {"upc_ka_wt", "lower", ""},
                                              {"upc_xx", "upper", ""}};
  for (const auto& [model, mesh, path] : cases) CHECK(QelGlbAlbedo::TexturePath(model, mesh) == path);
}
