// A small world of things to wear, one of every kind of model, and bodies of race 12 to put them on.
#pragma once
#include "data/tovriks_cape_table.h"
#include "engine/render/renderer.h"
#include "engine/scene/lifecycle.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "support/game_tables.h"
#include "support/glb_maker.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/dress/player_equip_applier.h"

// The tables and files are set up with the object. A test then makes a body, fills equipped and
// cospre, and calls PutOn; changing the arrays alone does not touch a body.
class Wardrobe {
 public:
  // The part "el_rm" comes back in the skeleton's path and in the names of the face and hair files
  // below, so they have to change together.
  static constexpr std::string_view kAvatar = "el_rm_wa";
  static constexpr int kJoints = 23;
  // Each id but Unknown has a row in ItemRows, which ties it to a resource number. Unknown has
  // none, for tests of an item that the tables lack.
  enum : uint32_t {
    Mail = 120010000,
    Greaves = 120020000,
    Cap = 120030000,
    Gloves = 120040000,
    Boots = 120050000,  // from a part file
    Robe = 121010000,
    Sword = 110010000,
    Shield = 110020000,  // a plain mesh
    Bow = 110030000,     // asks for joint 7
    Staff = 110040000,   // from the catalog
    Unique = 110050000,
    Wings = 130010000,
    StillWings = 130020000,  // their row names no model, their resource does
    Fairy = 130030000,
    Coat = 130040000,  // has only an upper part
    Unknown = 999999000,
  };

  explicit Wardrobe(size_t trianglesOfAModel = 1) : _triangles(trianglesOfAModel) {}
  Wardrobe(const Wardrobe&) = delete;
  // This destroys every node there is, not just the bodies made here, so no reference to a node
  // may be used after it.
  ~Wardrobe() { Lifecycle::DestroyEverything(); }

  // Its skins count the joints backwards, so a part file's bones need reordering.
  static Node& MakeBody() {
    // The joints form one chain, each 0.05 above its parent. With the body at the origin, UPC_0
    // stands at 0.05 and UPC_22 at 1.15.
    Node& body = Node::Create("Body");
    body.Add<QelChrBodyMark>();
    Node* parent = &Node::Create("Bones", &body);
    std::vector<Ref<Node>> bones;
    std::vector<Mat4> poses;
    for (int i = 0; i < kJoints; ++i) {
      parent = &Node::Create(fmt::format("UPC_{}", i), parent);
      parent->SetPos({0, 0.05f, 0});
      // Inserting at the front turns the order round: bones[0] is UPC_22 and bones[22] is UPC_0.
      // That is why the root bone below is bones.back().
      bones.insert(bones.begin(), parent);
      // The pose is taken after SetPos, so it holds the joint's final place. It goes to the front
      // as well, because bones and poses must match index by index.
      poses.insert(poses.begin(), glm::inverse(parent->World()));
    }
    for (const char* name : {"upper", "lower", "face00", "hands", "feet", "hair00"}) {
      auto& skin = Node::Create(name, &body).Add<SkinnedRenderer>();
      // The name and the bind poses are written into the mesh, so each part needs a copy of its
      // own instead of the common cube.
      skin.mesh = Mesh::Cube()->Copy();
      skin.mesh->name = name;
      skin.mesh->bindPoses = poses;
      skin.bones = bones;
      skin.rootBone = bones.back();
      skin.shared = {Material::Make("Qel/Character")};
    }
    return body;
  }

  // Fills one item into each of these slots and leaves the others as they are. Robe, Bow, Staff,
  // Unique and the rest have to be set by the test itself.
  void WearEverything() {
    using namespace QelInventoryLayout;
    equipped[Upper].ItemId = Mail;
    equipped[EquipSlot::Lower].ItemId = Greaves;
    equipped[Head].ItemId = Cap;
    // Inside this class a bare Gloves is the item id from the enum above, which hides the slot of
    // that name; hence the qualified form.
    equipped[EquipSlot::Gloves].ItemId = Gloves;
    equipped[Shoes].ItemId = Boots;
    equipped[HandRight].ItemId = Sword;
    equipped[HandLeft].ItemId = Shield;
    cospre[0].ItemId = Wings;
  }

  // The wardrobe is not changed, so the same outfit can be put on several bodies.
  void PutOn(Node& body) const { QelPlayerEquipApplier::ApplyFromPlayer(body, kAvatar, 0, equipped, false, cospre); }

  std::array<QelItemData, QelInventoryLayout::SlotMax> equipped;
  std::array<QelItemData, QelInventoryLayout::CospMax> cospre;

 private:
  // A banner of 1 m that hangs from the origin.
  std::string Model(std::string_view nodeName) const {
    std::vector<Vec3> corners;
    // The triangles all lie on top of each other: a larger count makes the model heavier but
    // leaves its shape alone. With 1000 triangles there are 3000 corners.
    for (size_t i = 0; i < _triangles; ++i) corners.insert(corners.end(), {{0, 0, 0}, {0.2f, 0, 0}, {0, -1, 0}});
    // The attributes in the JSON refer to these arrays by the order they are added in: 0
    // positions, 1 joints, 2 weights. Joint indices are all zero and the first weight is 1, so
    // every corner follows the first joint alone.
    GlbMaker glb;
    glb.Add(corners, "VEC3");
    glb.Add(std::vector<std::array<uint8_t, 4>>(corners.size()), "VEC4", 5121);
    glb.Add(std::vector<Vec4>(corners.size(), {1, 0, 0, 0}), "VEC4");
    return glb.Make(fmt::format(R"("scenes":[{{"nodes":[0]}}],"nodes":[{{"name":"{}","mesh":0}}],)", nodeName) +
                    R"("meshes":[{"primitives":[{"attributes":{"POSITION":0,"JOINTS_0":1,"WEIGHTS_0":2}}]}])");
  }

  // The length is given because the data begins with zero bytes, at which a plain C string would
  // end.
  static std::string OnePixelImage() { return {"\0\0\2\0\0\0\0\0\0\0\0\0\1\0\1\0\30\0rgb", 21}; }

  static std::string ItemRows() {
    struct Row {
      uint32_t id, resource;
      int kind, slot;
    };
    // Resource numbers must agree with the file names in Files. Mail's 21000100 splits into 2,
    // 1000, 10 and 0; with race 12 added to the second part, that is the stem 2_1012_10_0. The
    // sword's 11001000 gets no race and is 1_1001_00_0.
    constexpr Row kRows[] = {{Mail, 21000100, 210, 5},    {Greaves, 21000200, 210, 6},      {Cap, 21000300, 210, 7},
                             {Gloves, 21000400, 210, 8},  {Boots, 21000500, 210, 9},        {Robe, 21100100, 210, 5},
                             {Sword, 11001000, 21, 0},    {Shield, 11002000, 60, 2},        {Bow, 11003000, 70, 4},
                             {Staff, 11004000, 110, 3},   {Unique, 11005000, 11, 0},        {Wings, 70001000, 252, 110},
                             {Fairy, 70003000, 252, 111}, {StillWings, 70002000, 252, 110}, {Coat, 31000100, 252, 105}};
    std::string rows;
    for (const Row& row : kRows)
      rows += fmt::format(R"(,{{"ItemID":{},"ItemResource":{},"Kind":{},"Slot":{},"IsRobeType":{:d}}})", row.id,
                          row.resource, row.kind, row.slot, row.id == Robe);
    // Each row starts with a comma, so the first one is cut off.
    return "[" + rows.substr(1) + "]";
  }

  static std::string Skeleton() {
    std::string bones;
    // Joint 0 gets the parent -1, which makes it the root of the chain. The joints are listed
    // forwards here, against the order in MakeBody.
    for (int i = 0; i < kJoints; ++i) bones += fmt::format(R"(,{{"name":"upc_{}","parent":{}}})", i, i - 1);
    return R"({"bones":[)" + bones.substr(1) + "]}";
  }

  GameTables::Files Files() const {
    // These files get no group in the content catalog built below. The boots' corners all hang on
    // bone 3, which is upc_3 in the skeleton's order but stands at index 19 in a body's list.
    GameTables::Files files = {
        {"Chr/Anims/upc_el_rm/skeleton.json", Skeleton()},
        {"Chr/Parts/2_1012_50_0/mesh.glb", Model("boots")},
        {"Chr/Parts/2_1012_50_0/r5cpart.json", R"({"verts":[0,0,0, 1,0,0, 0,1,0], "tris":[0,1,2],
            "boneIndices":[3,0,0,0, 3,0,0,0, 3,0,0,0], "boneWeights":[1,0,0,0, 1,0,0,0, 1,0,0,0]})"},
        {"Chr/Plugs/1_1002_00_0/mesh.glb", Model("shield")},
        {"Items/staff.glb", Model("staff")},
        {"Data/Items/QelPlugCatalog.asset",
         R"({"type":"QelPlugCatalog","entries":[{"stem":"1_1004_00_0","prefab":"Items/staff"}]})"},
        {"Items/Unique/1_1005_90_0.prefab", R"({"name":"unique","scale":[2,2,2],"children":[{"name":"FrGlow01"},
            {"name":"grip","pos":[0,0.5,0],"rot":[90,0,0],"children":[{"name":"blade","pos":[0.1,0,0],
             "components":[{"type":"MeshRenderer","mesh":"Items/staff"}]}]}]})"}};
    // The second name goes to the node inside the model. The bow's node carries its joint number,
    // and "gull" is the file that the wings' row in ITEM_CHRPARTS asks for.
    const std::pair<const char*, const char*> models[] = {
        {"2_1012_10_0", "mail"},     {"2_1012_20_0", "greaves"},    {"2_1012_30_0", "cap"},
        {"2_1012_40_0", "gloves"},   {"2_1112_10_0", "robe"},       {"3_1012_10_0", "coat"},
        {"1_1001_00_0", "sword"},    {"1_1003_00_0", "CHRPLUG_7"},  {"gull", "wing"},
        {"7_0002_00_0", "wing"},     {"7_0003_00_0", "fairy_hair"}, {"cloak_012", "cloak"},
        {"clanaddon_011_3", "band"}, {"upc_el_rm_face01", "face"},  {"upc_el_rm_hair01", "hair"}};
    std::string groups;
    // Adds a file and its catalog group together, so that neither can be forgotten.
    const auto list = [&](const std::string& name, std::string content) {
      const std::string path = "Assets/Nodes/Item/" + name;
      files.emplace_back(path, std::move(content));
      groups += fmt::format(R"(,{{"path":"{0}","assets":["{0}"]}})", path);
    };
    for (const auto& [stem, node] : models) list(fmt::format("{}.glb", stem), Model(node));
    for (const char* image : {"upc_el_rm_face01.png", "upc_el_rm_hair01.png", "Cloak/Texture/cloak_c_12.png"})
      list(image, OnePixelImage());
    // The catalog comes last, when all groups have been gathered.
    files.emplace_back("QelContentCatalog.asset",
                       R"({"type":"QelContentCatalog","groups":[)" + groups.substr(1) + "]}");
    return files;
  }

  // Must stay declared before _tables, whose initializer calls Files and through it Model, which
  // reads this count.
  size_t _triangles;
  // The rows refer to each other: zone 30 names cape 212, which has a row in TOVRIKS_CAPE, while
  // capes 1 and 2 from the settings have none there.
  GameTables _tables{
      {{"ITEM_ORG", ItemRows()},
       {"ITEM_CHRPARTS", R"([{"ItemID":130010000,"JointIndex":2,"NewFileName":"gull.glb"},
                             {"ItemID":130020000,"JointIndex":-1,"NewFileName":""}])"},
       {"CLIENT_SETTINGS", R"([{"VuviTovrikLevel":10,"VuviTovrikRizadCapeID":1,"VuviTovrikVaRevadCapeID":2}])"},
       {"ZONES", R"([{"ZoneID":30,"CustomVaRevadCapeID":212}])"},
       {"TOVRIKS_CAPE", R"([{"CapeID":105,"CapeType":1},{"CapeID":212,"CapeType":1,"ClanGrade":3}])"}},
      {QelItemDatabase::Invalidate, QelItemCraftTables::Invalidate, QelTovriksCapeTable::Invalidate,
       QelPlayerEquipApplier::Reset},
      Files()};
};
