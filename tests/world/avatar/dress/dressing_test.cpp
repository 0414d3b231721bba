/*
 * Dresses a test body in armour, hair, weapons, costumes and capes, reads back what it shows, and
 * gives odd or broken data to the readers of the files behind them. Most tests share the Dressing
 * fixture: they change the items in its slots, put them on and look up the result by node name.
 * Appearance turns the whole body into text for comparing before and after. The order of calls
 * matters there, because putting on the same look again keeps what is already worn.
 */
#include <doctest/doctest.h>

#include "engine/render/render.h"
#include "model/items/item_glb.h"
#include "model/items/item_weights.h"
#include "net/records/character_records.h"
#include "support/wardrobe.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/cape_cloth.h"
#include "world/avatar/dress/capes.h"
#include "world/avatar/dress/costume_items.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"
#include "world/avatar/dress/plug_effects.h"

using namespace QelPlayerEquipApplier;
using Slot = QelInventoryLayout::EquipSlot;
using Texts = std::vector<std::string>;

namespace {

struct Dressing : Wardrobe {
  Dressing() { RegisterScene3d(); }

  // The child must exist and carry a skinned renderer, as neither is checked before it is used.
  SkinnedRenderer& Skin(std::string_view name) const { return *body.Child(name)->Get<SkinnedRenderer>(); }
  std::string Shown(std::string_view name) const { return Skin(name).IsEnabled() ? Skin(name).mesh->name : "hidden"; }

  Node* Attached(std::string_view prefix) const {
    return FirstBelow(body, [&](const Node& node) { return node.Name().starts_with(prefix); });
  }

  // Every node, and all that its renderer shows.
  Texts Appearance() const {
    Texts lines;
    EachBelow(body, [&](Node& node) {
      lines.push_back(node.Name());
      // Mesh and material are compared by id, so an equal copy in their place would count as a
      // difference. Each skin needs a mesh, a material and a bone here.
      if (const auto skin = node.Get<SkinnedRenderer>())
        lines.push_back(fmt::format("{} {} {} {}", skin->mesh->Id(), skin->shared[0]->Id(), skin->bones[0]->Name(),
                                    skin->IsEnabled()));
    });
    return lines;
  }

  Node& body = MakeBody();
  const ClanLook member{.clanId = 7, .clanName = "Tide", .nation = 2, .clanGrade = 3, .capeId = 212, .level = 60};
};

// Joins the raw memory of the values without padding, in the machine's own byte order. The type of
// an argument sets its width, so a plain 1 adds four bytes and uint16_t(3) adds two.
template <class... Values>
std::string Bytes(Values... values) {
  std::string bytes;
  (bytes.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
  return bytes;
}

}  // namespace

// ---- Stems

TEST_CASE("stems are made from resource ids, and have aliases") {
  // The id is split by decimal digits into 12, 3456, 78 and 9, and the second argument is added to
  // the 3456. A negative one adds nothing. The sum may grow past four digits, as 9999 + 14 = 10013
  // shows, and an id of 0 has no stem.
  CHECK(Dress::MakeResrcStem(123'456'789, 1) == "12_3457_78_9");
  CHECK(Dress::MakeResrcStem(123'456'789, -5) == "12_3456_78_9");
  CHECK(Dress::MakeResrcStem(9'999'000, 14) == "0_10013_00_0");
  CHECK(Dress::MakeResrcStem(0, 1).empty());
  const std::pair<const char*, const char*> aliases[] = {
      {"8_0800_10_0", "5_0801_10_0"}, {"8_0801_10_0", "5_0801_10_0"},       {"8_0847_10_0", "5_0848_10_0"},
      {"8_1800_10_0", "8_1801_10_0"}, {"01_2_0800_10_0", "01_2_0801_10_0"}, {"0800_10_0", "0800_10_0"}};
  for (const auto& [stem, alias] : aliases) CHECK(Dress::AliasOfficialPartStem(stem) == alias);
  CHECK(Dress::CostumeStemFitsRace("5_0812_10_0", 12));
  CHECK(!Dress::CostumeStemFitsRace("5_0812_10_0", 13));
  CHECK(Dress::CostumeStemFitsRace("5_0812_10_0", 5));
}

TEST_CASE("the order in which stems are tried") {
  Texts tried;
  // The stem just stored isn't empty, so this answers false each time. Every try is then a miss
  // and the search runs through to its last candidate.
  const auto note = [&](std::string_view stem) { return tried.emplace_back(stem).empty(); };
  CHECK(Dress::MatchPartStem("2_0800_10_0", 13, note).empty());
  // Two numbers, 0800 and 0801, are tried in 13 forms each: the bare stem, the one with the asked
  // race 13 in front, then other prefixes from 01 to 47. The second number therefore starts at
  // position 13.
  REQUIRE(tried.size() == 26);
  CHECK(Texts(tried.begin(), tried.begin() + 3) == Texts{"2_0800_10_0", "13_2_0800_10_0", "01_2_0800_10_0"});
  CHECK(Texts(tried.begin() + 12, tried.begin() + 14) == Texts{"47_2_0800_10_0", "2_0801_10_0"});

  tried.clear();
  Dress::FindExistingPartStem("9_1000_20_0", 0, note);
  std::erase_if(tried, [](const std::string& stem) { return !stem.starts_with("9_"); });
  CHECK(tried == Texts{"9_1000_20_0", "9_1000_20_1", "9_1000_10_0", "9_1000_30_0", "9_1000_40_0", "9_1000_50_0"});

  // Both stems exist here, so the result shows which is preferred when the part number is 00: 90
  // wins over 10.
  const auto two = [](std::string_view stem) { return stem == "5_0860_10_0" || stem == "5_0860_90_0"; };
  CHECK(Dress::FindExistingStem("5_0860_00_0", two) == "5_0860_90_0");
}

TEST_CASE_FIXTURE(Dressing, "a miss is searched for once and reported once for each race") {
  int warnings = 0;
  const LogListener listener(
      [&](LogLevel, std::string_view line) { warnings += line.starts_with("[Equip] Part res"); });
  CHECK(Dress::ResolvePartStemForRole(Unknown, 12, Dress::PartRole::Upper).empty());
  CHECK(Dress::ResolvePartStemForRole(Unknown, 12, Dress::PartRole::Lower).empty());
  // Upper and Lower ask for the same item and race, and together they give one warning.
  CHECK(warnings == 1);
  Dress::ForgetWarnings();  // so that another search would show
  CHECK(Dress::ResolvePartStemForRole(Unknown, 12, Dress::PartRole::Upper).empty());
  CHECK(warnings == 1);
  CHECK(Dress::ResolvePartStemForRole(Unknown, 13, Dress::PartRole::Upper).empty());
  CHECK(warnings == 2);
}

// ---- Armour

TEST_CASE_FIXTURE(Dressing, "armour goes on, is shared with other bodies, and rests where it was modelled") {
  WearEverything();
  PutOn(body);
  CHECK(Shown("upper") == "2_1012_10_0_glb");
  CHECK(Shown("hair00") == "2_1012_30_0_glb");
  CHECK(Shown("feet") == "2_1012_50_0_runtime");
  CHECK(Shown("face00") == "face00");
  CHECK(Skin("feet").bones[3]->Name() == "UPC_3");
  // Column 3 of the matrix is its translation. Close to zero means that the joint, at rest, leaves
  // the mesh where it was modelled.
  CHECK(glm::length(Vec3(Skin("feet").SkinMatrix(3)[3])) < 1e-5f);

  Node& other = MakeBody();
  PutOn(other);
  for (const char* part : {"upper", "feet"}) CHECK(other.Child(part)->Get<SkinnedRenderer>()->mesh == Skin(part).mesh);
}

TEST_CASE("a new part's box is where the body's own part is seen, however that was modelled") {
  const Box seen{{-0.3f, 0, -0.2f}, {0.3f, 0.9f, 0.2f}};
  struct {
    const char* body;
    Box vertices;
    bool keepsOwnBox;
  } const cases[] = {
      {"bound in another pose", {{-0.4f, 0, -0.1f}, {0.4f, 0.8f, 0.3f}}, true},
      {"lying down", {{-0.3f, -0.2f, 0}, {0.3f, 0.2f, 0.9f}}, false},
      {"in centimetres", {{-30, 0, -20}, {30, 90, 20}}, false},
  };
  for (const auto& each : cases) {
    CAPTURE(each.body);
    Mesh legs, greaves;
    // The two opposite corners are enough to span the box of the vertices, while bounds says where
    // the part is seen. In the first case the two differ by 0.1 at most and the new part keeps its
    // box. A swapped axis or a factor of 100 makes it take the seen one.
    legs.positions = std::vector{each.vertices.min, each.vertices.max};
    legs.bounds = seen;
    greaves.bounds = each.vertices;
    Dress::FitBounds(greaves, &legs);
    CHECK(greaves.bounds.max == (each.keepsOwnBox ? each.vertices : seen).max);
  }
}

TEST_CASE_FIXTURE(Dressing, "a robe hides the legs, and a coat without other parts leaves the armour there") {
  WearEverything();
  equipped[Slot::Upper].ItemId = Robe;
  PutOn(body);
  CHECK(Shown("lower") == "hidden");

  equipped[Slot::Upper].ItemId = Unknown;
  PutOn(body);
  CHECK(Shown("upper") == "upper");

  // The unknown item is still in the upper slot. The coat covers it, and the legs that the robe
  // had hidden show their armour again, since the coat has no mesh for legs or hands.
  cospre[4].ItemId = Coat;
  PutOn(body);
  CHECK(Shown("upper") == "3_1012_10_0_glb");
  CHECK(Shown("lower") == "2_1012_20_0_glb");
  CHECK(Shown("hands") == "2_1012_40_0_glb");
}

TEST_CASE_FIXTURE(Dressing, "hair takes the helmet's place when its style has a look, and a costume keeps its own") {
  WearEverything();
  PutOn(body);
  // This node is called "hair" too, but it belongs to a costume. Its mesh starts out null and must
  // still be null after the hair has been changed.
  auto& fairyHair = Node::Create("hair", &Node::Create("Plug_Cosp_Fairy_x", &body)).Add<SkinnedRenderer>();
  // Hair style 9 has no look of its own, so the helmet's mesh stays in hair00. Style 1, further
  // down, has one and replaces it.
  ApplyFaceHair(body, kAvatar, 1, 9);
  CHECK(Shown("face00") == "upc_el_rm_face01");
  CHECK(Shown("hair00") == "2_1012_30_0_glb");
  ApplyFaceHair(body, kAvatar, 1, 1);
  CHECK(Shown("hair00") == "upc_el_rm_hair01");
  CHECK(Skin("hair00").mesh->bindPoses.size() == kJoints);
  CHECK(!fairyHair.mesh);
}

TEST_CASE_FIXTURE(Dressing, "dressing again leaves nothing behind") {
  // Taken before anything is worn. The test starts afresh with a new fixture for each subcase, and
  // both must come back to this text at the end.
  const Texts bare = Appearance();
  WearEverything();
  cospre[5].ItemId = Fairy;
  PutOn(body);
  ApplyClanVisuals(body, kAvatar, member);
  REQUIRE(Attached("Cape_cloak_012"));
  REQUIRE(Attached("ClanAddon_clanaddon_011_3"));
  const size_t dressed = Appearance().size();

  SUBCASE("by other items") {
    equipped = {};
    cospre = {};
    PutOn(body);
    ApplyClanVisuals(body, kAvatar, ClanLook());
  }
  SUBCASE("for the next wearer") {
    equipped[Slot::Upper].ItemId = Robe;
    PutOn(body);
    ApplyClanVisuals(body, kAvatar, member);
    ApplyFaceHair(body, kAvatar, 1, 1);
    CHECK(Appearance().size() == dressed);
    ForceRestoreBaseMeshes(body, kAvatar);
    CHECK(Appearance() == bare);
    PutOn(body);  // the same look as before is no reason to stay bare
    CHECK(Shown("hands") == "2_1012_40_0_glb");
    // The armour was put on once more just above, so this call has to take it off again for the
    // last check to hold.
    InvalidateCache(body);
  }
  CHECK(Appearance() == bare);
}

TEST_CASE_FIXTURE(Dressing, "the same look is put on once, unless a costume was lost") {
  cospre[0].ItemId = Wings;
  PutOn(body);
  CHECK(body.Get<QelChrBodyMark>()->EquipVisualKey ==
        "el_rm_wa|12|0,0,0,0,0,0,0,0,0,0,0,0,0,0|130010000,0,0,0,0,0,0,0,0,0,0|000|0");
  // The handle is taken before the second PutOn and tested after it, which shows that the same
  // wings stayed on and weren't built anew.
  const Ref<Node> wings = Attached("Plug_Cosp_Wing_gull");
  PutOn(body);
  REQUIRE(wings);
  CHECK(wings->Parent()->Name() == "UPC_2");
  // Items and key are the same as before, so the wings can come back only if PutOn notices that
  // their node is gone.
  Destroy(*wings);
  PutOn(body);
  CHECK(Attached("Plug_Cosp_Wing"));
  ApplyFromPlayer(body, kAvatar, 12, equipped, false, cospre, {.wings = true});
  CHECK(!Attached("Plug_Cosp_Wing"));
}

TEST_CASE_FIXTURE(Dressing, "a passing look covers what is put on meanwhile, and ends without a trace") {
  const auto ghost = Material::Make("Qel/CharacterStealth");
  LookOverride::Set(body, LookOverride::Layer::Blink, [&](LookOverride::Edit& edit) {
    body.Each<Renderer>([&](Renderer& part) { edit.SetMaterials(part, {ghost}); });
  });
  LookOverride::Set(body, LookOverride::Layer::Stealth, [&](LookOverride::Edit& edit) {
    body.Each<Renderer>([&](Renderer& part) { edit.SetEnabled(part, false); });
  });
  WearEverything();
  equipped[Slot::Upper].ItemId = Robe;
  PutOn(body);
  // The extra parentheses are needed because doctest can't take apart an expression with && in it.
  body.Each<Renderer>([&](Renderer& part) { CHECK((part.shared[0] == ghost && !part.IsEnabled())); });

  LookOverride::Clear(body, LookOverride::Layer::Blink);
  LookOverride::Clear(body, LookOverride::Layer::Stealth);
  body.Each<Renderer>([&](Renderer& part) {
    CHECK(part.shared[0] != ghost);
    CHECK(part.IsEnabled() == !part.node().Named("lower"));
  });
  // The robe went on while both looks covered the body, so its own material must have been kept
  // beneath them until they were cleared.
  CHECK(Skin("upper").shared[0] == QelItemGlb::TryGetMesh("2_1112_10_0")->material);
}

// ---- Weapons, costumes, capes

TEST_CASE_FIXTURE(Dressing, "each kind of weapon model finds its joint and its size") {
  struct Case {
    uint32_t right, left;
    const char *node, *joint;
    float scale;
  };
  // The bow is given as the right-hand item but hangs on UPC_7, the joint of a sword in the left
  // hand. A shield has a joint of its own, UPC_5.
  const Case cases[] = {
      {Sword, Unknown, "Plug_RH_1_1001_00_0", "UPC_12", 1}, {0, Sword, "Plug_LH_1_1001_00_0", "UPC_7", 1},
      {0, Shield, "Plug_LH_1_1002_00_0", "UPC_5", 1.25f},   {Bow, 0, "Plug_RH_1_1003_00_0", "UPC_7", 1},
      {Staff, 0, "Plug_RH_1_1004_00_0", "UPC_12", 1.25f},   {Unique, 0, "Plug_RH_1_1005_90_0", "UPC_12", 2}};
  for (const Case& each : cases) {
    CAPTURE(each.node);
    ApplyWeaponPlugs(body, kAvatar, each.right, each.left, false);
    const auto plug = body.Find(each.node);
    REQUIRE(plug);
    // There is a holder between plug and joint, hence the two steps up.
    CHECK(plug->Parent()->Parent()->Name() == each.joint);
    CHECK(plug->Scale().x == each.scale);
  }
  // The last case of the loop, Unique, is still worn here, and the blade is part of its model.
  const Node& blade = *body.Find("blade");
  CHECK(glm::distance(blade.WorldPos(), body.Find("UPC_12")->WorldPos()) < 1e-5f);
  CHECK(glm::distance(blade.Forward(), Vec3(0, 0, 1)) < 1e-5f);
  CHECK(!body.Find("FrGlow01")->ActiveSelf());

  // In the select scene the same bow hangs on UPC_12 instead of UPC_7, and directly on the joint,
  // without a holder.
  body.Get<QelChrBodyMark>()->SelectScene = true;
  ApplyHandPlugs(body, kAvatar, std::array<QelEquipSlot, 4>{{{}, {}, {}, {Bow}}}, true);
  CHECK(Attached("Plug_1_1003")->Parent()->Name() == "UPC_12");
}

TEST_CASE_FIXTURE(Dressing, "a costume is what its kind says, else what its slot says") {
  cospre[0].ItemId = Fairy;
  cospre[6].ItemId = Unknown;
  cospre[9].ItemId = StillWings;
  cospre[10].ItemId = Wings;
  // Unknown has no kind, so its place at index 6 makes it a tattoo. Of the two pairs of wings the
  // one at the lower index, StillWings, is kept.
  const Dress::Costume costume = Dress::CollectCostume(cospre);
  CHECK(costume.fairy.itemId == Fairy);
  CHECK(costume.tattoo.itemId == Unknown);
  CHECK(costume.wing.itemId == StillWings);
  CHECK(costume.talisman.itemId == 0);
  PutOn(body);
  REQUIRE(Attached("Plug_Cosp_Wing_7_0002_00_0"));  // in a holder like a weapon's, which the weapons must leave alone
  CHECK(Attached("Plug_Cosp_Wing")->Parent()->Get<QelHandPlug>());
}

TEST_CASE_FIXTURE(Dressing, "which cape shows") {
  struct Case {
    ClanLook look;
    int zone;
    bool inClan;
    int16_t shown;
  };
  // The second and third rows differ in inClan alone: a clan of grade 0 hides cape 212, while
  // someone in no clan shows it. In zone 30 a clan of grade 1 shows 212 in place of 105, and one
  // of grade 5 keeps 105. Having no cape stays so in that zone.
  const Case cases[] = {
      {{.clanGrade = 3, .capeId = 212}, 0, true, 212},
      {{.clanGrade = 0, .capeId = 212}, 0, true, Dress::kNoCape},
      {{.clanGrade = 0, .capeId = 212}, 0, false, 212},
      {{.nation = 2, .capeId = 105, .level = 10}, 0, false, 2},
      {{.nation = 2, .capeId = 105, .capeType = 1, .level = 10}, 0, true, 105},
      {{.nation = 2, .capeId = Dress::kNoCape, .level = 10}, 30, false, Dress::kNoCape},
      {{.nation = 2, .clanGrade = 1, .capeId = 105}, 30, true, 212},
      {{.nation = 2, .clanGrade = 5, .capeId = 105}, 30, true, 105},
      {{.nation = 1, .capeId = 105}, 30, false, 105},
  };
  for (const Case& each : cases) {
    CAPTURE(&each - cases);
    CHECK(Dress::PickWornCapeId(each.look, each.zone, each.inClan) == each.shown);
  }
}

TEST_CASE_FIXTURE(Dressing, "a cape is pinned at its top and swings at its hem") {
  ApplyClanVisuals(body, kAvatar, member);
  const auto cloth = body.Below<Cloth>();
  REQUIRE(cloth);
  // A distance of 0 pins this vertex to the body, while vertex 2 may swing 0.32 away from it.
  CHECK(cloth->coefficients[0].maxDistance == 0);
  CHECK(cloth->coefficients[2].maxDistance == doctest::Approx(0.32));
  CHECK(cloth->capsules.size() == 3);
  CHECK(!cloth->node().Get<MeshRenderer>());
  CHECK(cloth->node().Get<SkinnedRenderer>()->shared[0]->Shader() == "Custom/QEL_Cloak");
}

TEST_CASE("effect lists and effect names") {
  // The 7 and the part without a bundle name are dropped. Numbers may come as text, a negative
  // scale becomes 1, and an offset too large for a float becomes 0.
  const auto parts = Dress::ReadCospreFxParts(
      R"({"parts": [7, {"bundle": ""}, {"bundle": "a", "refIndex": "3", "scale": -2, "offsetPos": [1, "2.5", 1e300]}]})");
  REQUIRE(parts.size() == 1);
  CHECK(parts[0].Index == 3);
  CHECK(parts[0].Scale == 1);
  CHECK(parts[0].Offset == Vec3(1, 2.5f, 0));
  CHECK(Dress::ReadCospreFxParts("[{").empty());
  // The "fx2" may stand where the stem has its last number, but "wing_1_fx" doesn't match
  // "wing_1". For the bone index the last FX number counts, in either case, and the letter after
  // it is ignored.
  CHECK(Dress::BundleMatchesStem("91_0330_90_fx2", "91_0330_90_1"));
  CHECK(!Dress::BundleMatchesStem("wing_1_fx", "wing_1"));
  CHECK(Dress::BoneIndexFromBundle("a_fx1_FX23b") == 23);
}

// ---- Files from outside

TEST_CASE("a part file that is no sound mesh is refused") {
  const auto read = [](std::string_view rest) {
    return Dress::ReadPartMesh(fmt::format(R"({{"verts":[0,0,0, 1,0,0, 0,1,0],{}}})", rest));
  };
  for (const char* rest : {R"("tris":[])", R"("tris":[0,1])", R"("tris":[0,1,3])", R"("tris":[0,1,-1])",
                           R"("tris":[0,1,2)", R"("tris":[0,1,2],"uvs":[1e300,0,0,0,0,0])",
                           R"("tris":[0,1,2],"boneIndices":[70000,0,0,0,0,0,0,0,0,0,0,0],
                              "boneWeights":[1,0,0,0,1,0,0,0,1,0,0,0])"}) {
    CAPTURE(rest);
    CHECK(!read(rest));
  }
  // Extra lists of the wrong length don't spoil the mesh, they are left out. Sizes can't be
  // negative, so a sum of 0 means that all three are empty.
  const auto mesh = read(R"("tris":[0,1,2],"norms":[0,1,0],"uvs":[0],"boneIndices":[1],"boneWeights":[1])");
  REQUIRE(mesh);
  CHECK(mesh->normals.size() + mesh->uvs.size() + mesh->weights.size() == 0);
}

TEST_CASE_FIXTURE(Dressing, "a skeleton file may name any parents") {
  Node& root = Node::Create("Bones");
  Node& first = Node::Create("finger", &root);
  Node& second = Node::Create("Finger", &root);
  Node& unnamed = Node::Create("Bone_2", &second);
  // Names match in any case, and a node is given out once: the first two entries get one finger
  // each, and the fourth finds none left. A parent out of range, or an entry that is its own
  // parent, does no harm. The entry without a name is found as Bone_2, after its index.
  const auto skeleton = Dress::ReadSkeleton(R"({"bones":[{"name":"Finger","parent":2000000000},
      {"name":"Finger","parent":1}, {"parent":1}, {"name":"Finger","parent":-7}]})");
  CHECK(Dress::ResolveBonesByParentWalk(root, skeleton) == Dress::Bones{first, second, unnamed, nullptr});
  CHECK(Dress::ReadSkeleton(R"({"bones":[{"name":)").empty());

  body.Find("UPC_17")->SetName("other");  // three quarters are just enough
  CHECK(Dress::MatchGameplayBones(body, kAvatar).size() == kJoints);
  // One joint more is missing now, which falls below three quarters. The boots are refused and the
  // body keeps its own feet.
  body.Find("UPC_16")->SetName("other");
  equipped[Slot::Shoes].ItemId = Boots;
  PutOn(body);
  CHECK(Shown("feet") == "feet");
}

TEST_CASE("the weight table") {
  // An entry is the length of the name, the name, the number of vertices, then eight bytes of
  // bones and four of weights for each. The lowest weight byte is 0xFF, which reads as 1. The name
  // is found with a slash for the backslash and in any case.
  const std::string entry = Bytes(uint16_t(3)) + "A\\b" + Bytes(1, uint64_t(9), 0x0000'00FF);
  const auto table = QelItemWeights::Read("QWTB" + Bytes(1, 3) + entry + Bytes(uint16_t(0), 0));
  REQUIRE(table.size() == 1);
  CHECK(table.at("a/B")[0].bone[0] == 9);
  CHECK(table.at("a/B")[0].weight[0] == 1);
  // Another leading number or too high a count gives an empty table, whereas an entry that is cut
  // short throws.
  CHECK(QelItemWeights::Read("QWTB" + Bytes(2, 1) + entry).empty());
  CHECK(QelItemWeights::Read("QWTB" + Bytes(1, 20'001) + entry).empty());
  for (size_t size = 0; size < entry.size(); ++size)
    CHECK_THROWS(QelItemWeights::Read("QWTB" + Bytes(1, 1) + entry.substr(0, size)));
}

TEST_CASE("the weights of a model file") {
  GlbMaker glb;
  glb.Add(std::vector<std::array<uint8_t, 4>>{{1, 2, 3, 4}, {5, 6, 7, 8}}, "VEC4", 5121);
  glb.Add(std::vector<Vec4>{{1, 0, 0, 0}, {0.25f, 0.75f, 0, 0}}, "VEC4");
  const std::string file = glb.Make(R"("meshes":[{"primitives":[{"attributes":{"JOINTS_0":0,"WEIGHTS_0": 1}}]}])");
  const auto weights = QelItemGlb::ReadWeights(file);
  REQUIRE(weights);
  CHECK(weights->back().bone[1] == 6);
  CHECK(weights->back().weight[1] == 0.75f);
  for (size_t size = 0; size < file.size(); ++size) CHECK(!QelItemGlb::ReadWeights(file.substr(0, size)));
  // The replacement is exactly as long as the text it replaces, so the lengths stored in the file
  // stay right and just the count is wrong.
  CHECK(!QelItemGlb::ReadWeights(Replace(file, R"("count":2,"type":"VEC4")", R"("count":2000000000     )")));
  // The weights start at 8, after two vertices with four joint bytes each. An offset of 9 is no
  // multiple of a float's four bytes.
  CHECK(!QelItemGlb::ReadWeights(Replace(file, R"("byteOffset":8)", R"("byteOffset":9)")));
}
