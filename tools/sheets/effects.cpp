// Every effect beside a figure, as the game's camera would see it: each row is one effect, at several moments.
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/render/render.h"
#include "fx/fx_mgr.h"
#include "fx/genie_fx.h"
#include "fx/genie_range_decal.h"
#include "model/zones/physics_layers.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "sheets.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace {

// The step by which Run moves effects on, independent of the loop's own fixed step.
constexpr float kFrame = 1.f / 60;
constexpr int kTile = 320;
constexpr Color kGrass = Rgb(0x5E7442);
constexpr Color kSand = Rgb(0xC2B088);

// One figure on a patch of ground, and an image that is filled tile by tile.
class Stage : public Sheet {
 public:
  // Builds the light, the ground, the camera and a first bare figure below the sheet's root, so
  // they all go with the sheet. The camera draws into a texture of one tile, while `_pixels` has
  // room for columns * rows of them. `_camera` and `_ground` have their initialisers at the
  // members and exist before this body runs.
  Stage(int columns, int rows) : _columns(columns), _rows(rows), _pixels(size_t(columns * rows * kTile * kTile)) {
    Node& sun = Node::Create("Sun", &root);
    sun.SetEuler({40, 30, 0});
    sun.Add<Light>();
    Node& ground = Node::Create("Ground", &root);
    ground.layer = QelPhysicsLayers::Map;
    ground.SetScale(Vec3(20));
    auto& renderer = ground.Add<MeshRenderer>();
    renderer.mesh = ground.Add<MeshCollider>().mesh = Mesh::Plane();
    renderer.shared = {_ground};
    _camera.target = RenderTexture::Make(kTile, kTile);
    _camera.fov = 40;
    _camera.background = Rgb(0x9AA8A8);
    // Effects are to look to this camera, as the stage has no game camera.
    QelFxActor::CameraOverride = _camera;
    NewFigure();
  }

  // Replaces the figure by a fresh one, so nothing worn by or attached to the last one is carried
  // over. References taken from `figure` before the call are no longer valid. Zero for weapon or
  // gloves leaves that slot empty.
  void NewFigure(uint32_t weapon = 0, uint32_t gloves = 0) {
    constexpr std::string_view kAvatar = "el_rm";
    if (figure) Destroy(*figure);
    figure = QelChrBody::Instantiate(kAvatar, &root);
    figure->SetRot(Yaw(150));
    const auto animator = figure->Get<Animator>();
    QelChrAnimLoad::Apply(animator, figure->Get<QelChrBodyMark>()->AnimSet);
    std::array<QelItemData, QelInventoryLayout::SlotMax> equipped;
    std::array<QelItemData, QelInventoryLayout::CospMax> costumes;
    equipped[QelInventoryLayout::HandRight].ItemId = weapon;
    // The gloves are a costume, so they go into the costume array and not among the worn items.
    costumes[2].ItemId = gloves;
    QelPlayerEquipApplier::ApplyFromPlayer(*figure, kAvatar, 0, equipped, true, costumes);
    QelChrClipBinder::Play(animator, "ANI_BREATH");
    // Held at the start of the clip, the figure stands alike in all tiles and only the effect
    // changes.
    QelChrClipBinder::Hold(animator, 0);
    Scene3d::Animate();
  }

  // Aims at the point `height` above the origin: the eye is turned first, then moved back from
  // that point along its own forward direction. The order matters, as Forward() depends on the
  // rotation just set. Beyond a distance of 12 the view is steeper, 32 degrees instead of 20,
  // which suits effects that lie on the ground.
  void Look(float distance, float height, bool onSand) {
    Node& eye = _camera.node();
    eye.SetEuler({distance > 12 ? 32 : 20, 0, 0});
    eye.SetPos(Vec3(0, height, 0) - eye.Forward() * distance);
    _ground->Set("_Color", onSand ? kSand : kGrass);
  }

  void Run(float seconds) {
    // Starting half a frame in rounds to the nearest number of steps and keeps float error from
    // adding or losing one. Run(1) makes 60 steps; Run(0.04), which is 2.4 frames, makes 2. A time
    // of zero or less makes none.
    for (float time = kFrame / 2; time < seconds; time += kFrame) {
      // The loop doesn't run between tiles, so both the effect manager and the particle systems
      // must be moved on here, by the same step.
      QelFxMgr::Ensure().Tick(kFrame);
      All<ParticleSystem>([](ParticleSystem& system) { system.Advance(kFrame); });
    }
  }

  // Draws the scene and copies it into the next free place, from left to right and from the top
  // row down. It takes no more than columns * rows tiles; one more would give a negative row and
  // write outside the image.
  void TakeTile() {
    Scene3d::Draw();
    const std::vector<Pixel> tile = _camera.target->Read();
    const int left = _taken % _columns * kTile;
    // The rows of pixels count from the bottom, so the first tiles get the highest ones. With 6
    // columns and 4 rows, tile 7 is in column 1 of the second row: left is 320 and bottom is (4 -
    // 1 - 1) * 320 = 640.
    const int bottom = (_rows - 1 - _taken / _columns) * kTile;
    for (int y = 0; y < kTile; ++y)
      std::copy_n(tile.begin() + y * kTile, kTile, _pixels.begin() + (bottom + y) * _columns * kTile + left);
    ++_taken;
  }

  // Saves the collected pixels directly, without Sheet::Save and its screenshot of the loop.
  // Places for which no tile was taken keep their initial value.
  void Write(std::string_view name) const {
    WritePng(fmt::format("{}/{}.png", folder, name), _columns * kTile, _rows * kTile, _pixels);
  }

  Ref<Node> figure;

 private:
  Camera& _camera = Node::Create("Camera", &root).Add<Camera>();
  std::shared_ptr<Material> _ground = Material::Make("Qel/MobileDiffuse");
  int _columns;
  int _rows;
  int _taken = 0;
  std::vector<Pixel> _pixels;
};

// The lists in ShowEffects fill this by position, as file, height and distance, so a new field
// belongs at the end.
struct Shot {
  std::string_view file;
  float height = 0;    // of its place above the figure's feet
  float distance = 7;  // of the camera
  bool flies = false;
};

// A flying effect gets a start and a far goal, 34 apart along x, and passes the figure on its way.
// Any other follows the figure at `height` above its feet and turns with it.
QelFxBundle* Play(const Shot& shot, Node& figure) {
  const Vec3 place(0, shot.height, 0);
  if (shot.flies)
    return QelFxMgr::Ensure().TriggerFile(shot.file, {.WorldPos = Vec3(-4, 1.2f, -1), .DestPos = Vec3(30, 1.2f, -1)});
  return QelFxMgr::Ensure().TriggerFile(
      shot.file,
      {.MoveType = QelFxBundle::MoveNone, .Follow = figure, .FollowOffset = place, .InheritFollowRotation = true});
}

// Takes one tile for each shot at each moment, all on one stage. `moments` are seconds since the
// effect began and must rise, because time only runs forward.
void ShowInTime(std::string_view name, const std::vector<Shot>& shots, const std::vector<float>& moments) {
  constexpr int kColumns = 6;
  // Rounds the number of rows up: 8 shots at 3 moments are 24 tiles, and (24 + 5) / 6 gives 4
  // rows; 18 tiles give 23 / 6 = 3.
  Stage stage(kColumns, int(shots.size() * moments.size() + kColumns - 1) / kColumns);
  for (size_t i = 0; i < shots.size(); ++i) {
    // The camera never aims lower than 1.2, so the figure stays in view for effects at its feet.
    // The second shot of every three stands on sand, which shows the effects on a brighter ground
    // too.
    stage.Look(shots[i].distance, std::max(1.2f, shots[i].height), i % 3 == 1);
    const Ref<QelFxBundle> bundle = Play(shots[i], *stage.figure);
    float time = 0;
    for (const float moment : moments) {
      // Runs only what is missing since the last tile, as exchange returns the old time while it
      // stores the new one. For 0.04, 0.15 and 0.3 the runs are 0.04, 0.11 and 0.15.
      stage.Run(moment - std::exchange(time, moment));
      stage.TakeTile();
    }
    // The next shot uses the same stage and figure, so this effect is stopped before it begins.
    if (bundle) bundle->Stop(true);
  }
  stage.Write(name);
}

// Fills exactly the six tiles of its stage: three weapons, the gloves, and the genie from near and
// from afar.
void ShowWorn() {
  constexpr uint32_t kUpgradedSword = 110010008;
  constexpr uint32_t kReverseSword = 110010211;
  constexpr uint32_t kEmberGloves = 130020000;
  Stage stage(6, 1);
  stage.Look(4, 1, false);
  // The zero at the end stands for no weapon, and it is for that figure that the gloves are put
  // on.
  for (const uint32_t weapon : {kUniqueSword, kUpgradedSword, kReverseSword, 0u}) {
    stage.NewFigure(weapon, weapon ? 0 : kEmberGloves);
    stage.Run(1);
    stage.TakeTile();
  }
  // A bare figure again, so that no glow of gloves or weapon mixes with the genie's.
  stage.NewFigure();
  QelGenieFx::Show(*stage.figure);
  QelGenieRangeDecal::ShowAt(Vec3(0), 6);
  // The two distances lie on either side of the 12 in Look, so the range on the ground is also
  // seen from the steeper angle.
  for (const float distance : {6.f, 20.f}) {
    stage.Look(distance, 1.8f, false);
    stage.Run(1);
    stage.TakeTile();
  }
  // The decal was placed at a point and not on the figure, so it is taken away by its own call.
  QelGenieRangeDecal::Hide();
  stage.Write("effects_worn");
}

}  // namespace

// The number of moments decides how a sheet of six columns reads: three moments put two effects in
// each row, six give each effect a row of its own, and a single one puts six effects side by side.
void ShowEffects() {
  ShowInTime("effects_hits",
             {{"hit", 1},
              {"hit_back", 1},
              {"burst_fire", 1},
              {"burst_frost", 1},
              {"burst_bolt", 1},
              {"burst_dark", 1},
              {.file = "fly_bolt", .distance = 10, .flies = true},
              {.file = "fly_arrow", .distance = 10, .flies = true}},
             {0.04f, 0.15f, 0.3f});
  ShowInTime("effects_body",
             {{"cast", 0.95f},
              {"cast_holy", 0.95f},
              {"heal"},
              {"aura"},
              {"aura_shell"},
              {"aura_wind"},
              {"anvil_ok"},
              {"anvil_fail"}},
             {0.15f, 0.45f, 0.9f});
  ShowInTime("effects_events", {{"level_up", 0, 10}, {"promote", 0, 10}, {"warp", 0, 10}, {"revive", 0, 10}},
             {0.2f, 0.8f, 1.6f});
  // These effects cover much ground, and with distances from 18 to 26 all of them get the steeper
  // view.
  ShowInTime(
      "effects_areas",
      {{"ground_ring", 0, 18}, {"fire_rain", 0, 20}, {"quake", 0, 18}, {"falling_star", 0, 24}, {"sanctuary", 0, 26}},
      {0.1f, 0.25f, 0.4f, 0.65f, 1, 1.5f});
  ShowInTime("effects_marks",
             {{"quest_first", 2.05f},
              {"quest_second", 2.05f},
              {"quest_third", 2.05f},
              {"shop_mark", 2.05f},
              {"shop_mark_inn", 2.05f},
              {"shop_mark_weapon", 2.05f},
              {"shop_mark_armor", 2.05f},
              {"shop_mark_potion", 2.05f},
              {"shop_mark_jewel", 2.05f},
              {"aim"},
              {"pointer"},
              {"embers", 1.6f},
              {"z_spread_my_wings_j", 1.4f},
              {"70302_new_myne_allg", 2},
              {"70302_new_myne_allx", 2},
              {"70302_new_myne_allv", 2},
              {"70302_new_myne_allpluss", 2},
              {"clan_rank_1", 2}},
             {1});
  ShowWorn();
}
