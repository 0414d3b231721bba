// Creatures and armed heroes in several moments of their clips.
#include "engine/render/skeleton.h"
#include "sheets.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace {

// A sheet seen from the front, divided into cells that are filled row by row.
class Grid {
 public:
  // The camera sees exactly Height(), so `cellHeight` is the room in metres that a figure gets.
  // Height() reads members that the initialiser list has already set.
  Grid(int columns, int rows, float cellHeight) : _columns(columns), _rows(rows), _cellHeight(cellHeight) {
    sheet.FilmFromAfar(Height());
  }

  // Puts the feet at 93 percent of the cell's height, which leaves a narrow strip below them. With
  // 8 columns and 4 rows of 2.1 the view is 8.4 high and 14.93 wide, so the first cell has x =
  // 14.93 * 0.4375 = 6.53 and y = 4.2 - 2.1 * 0.93 = 2.25.
  void Put(Node& figure, int column, int row, float yaw) const {
    // The width follows from this ratio and not from the real picture, so the columns fit only
    // when WIDTH and HEIGHT are given as 16 to 9.
    constexpr float kAspect = 16.f / 9;
    const float x = Height() * kAspect * (0.5f - (float(column) + 0.5f) / float(_columns));
    figure.SetPos({x, Height() / 2 - _cellHeight * (float(row) + 0.93f), 0});
    figure.SetRot(Yaw(yaw));
  }

  Sheet sheet;

 private:
  float Height() const { return _cellHeight * float(_rows); }

  int _columns;
  int _rows;
  float _cellHeight;
};

// Throws when the file can't be loaded, so a wrong path ends the run instead of leaving an empty
// cell. The new node hangs below `parent` and goes with it.
Node& Make(const std::string& path, Node& parent) {
  const auto model = QelChrBody::LoadGlb(path);
  if (!model) throw std::runtime_error(fmt::format("there is no model {}", path));
  return model->Make(&parent);
}

// `moment`: 0 at the clip's start, 1 at its end.
void PoseAt(Node& figure, const std::shared_ptr<Clip>& clip, float moment) {
  Skeleton skeleton(figure);
  // The share becomes a time within the clip: 0.5 of a clip of 1.2 seconds is 0.6. The clip is
  // added with the full weight of 1, so the pose is that of this clip alone, and Write then puts
  // it on the bones.
  skeleton.Add(clip, moment * clip->length, 1);
  skeleton.Write();
}

// One row for each clip.
void ShowLook(int look, float height) {
  // The last moment stays just short of the clip's end.
  constexpr std::array kMoments = {0.f, 0.15f, 0.3f, 0.43f, 0.54f, 0.7f, 0.85f, 0.999f};
  const std::string path = fmt::format("Assets/Nodes/Chr/{}.glb", look);
  const auto clips = QelChrBody::LoadGlbClips(path);
  // The width of the view grows with its height, so few rows would also squeeze the columns. One
  // row of 2.1 would leave eight figures 0.47 each; with at least four rows they have 1.87. Rows
  // without a clip stay empty.
  Grid grid(int(kMoments.size()), std::max(int(clips.size()), 4), height);
  for (size_t row = 0; row < clips.size(); ++row) {
    for (size_t column = 0; column < kMoments.size(); ++column) {
      // Each cell needs a figure of its own, as all of them are in the one picture and each holds
      // another pose.
      Node& figure = Make(path, grid.sheet.root);
      // The first row also turns the figure, by 45 degrees a column from 0 to 315, so it is seen
      // from all sides. The other rows keep one angle, in which the movement is easier to compare.
      grid.Put(figure, int(column), int(row), row == 0 ? 45.f * float(column) : -65);
      PoseAt(figure, clips[row], kMoments[column]);
    }
  }
  grid.sheet.Save(fmt::format("look_{}", look));
}

struct Look {
  int id;
  float height;  // of the room it needs
};
// The order here is that of the common sheet, five in a row.
constexpr Look kLooks[] = {{4001, 2.1f}, {4002, 2.1f}, {4106, 2.1f}, {4105, 2.1f}, {4007, 2.9f},
                           {4101, 1.3f}, {4102, 1.7f}, {4103, 1.7f}, {4104, 4.f},  {4003, 7.f}};

void ShowLooksTogether() {
  constexpr int kColumns = 5;
  Grid grid(kColumns, 2, 2);
  int cell = 0;
  for (const Look& look : kLooks) {
    Node& figure = Make(fmt::format("Assets/Nodes/Chr/{}.glb", look.id), grid.sheet.root);
    grid.Put(figure, cell % kColumns, cell / kColumns, -32);
    // Shrinks what is taller than the cell of 2 and leaves a little air around the rest. A height
    // of 7 gives a scale of 0.29 and 2.9 gives 0.69, while 1.3 would give 1.54 and is held at
    // 0.95. Small creatures are thus never enlarged.
    figure.SetScale(Vec3(std::min(2 / look.height, 0.95f)));
    ++cell;
  }
  grid.sheet.Save("looks");
}

// An item id of 0 leaves that hand empty, so a punch or a kick needs only its clip.
struct Movement {
  std::string_view clip;
  uint32_t rightHand = 0;
  uint32_t leftHand = 0;
};

Node& Armed(std::string_view avatarId, const Movement& movement, Node& parent) {
  Node& body = *QelChrBody::Instantiate(avatarId, &parent);
  QelPlayerEquipApplier::ApplyWeaponPlugs(body, avatarId, movement.rightHand, movement.leftHand, false);
  return body;
}

// Finds the clip by its exact name in the avatar's own model. A name that isn't there throws, so a
// misspelt one can't pass as a figure in its resting pose.
void Pose(Node& body, std::string_view avatarId, std::string_view clipName, float moment) {
  for (const auto& clip : QelChrBody::LoadGlbClips(QelChrBody::GlbPathForAvatar(avatarId)))
    if (clip->name == clipName) return PoseAt(body, clip, moment);
  throw std::runtime_error(fmt::format("there is no clip {}", clipName));
}

// One row for each movement and one column for each moment, with a newly armed body in every cell.
void ShowMovements(std::string_view name, std::string_view avatarId, std::initializer_list<Movement> movements) {
  constexpr std::array kMoments = {0.f, 0.14f, 0.27f, 0.36f, 0.43f, 0.51f, 0.6f, 0.72f, 0.86f, 0.999f};
  // Five rows of 2.3 make a view 11.5 high and 20.4 wide, which leaves about 2 metres for each of
  // the ten columns.
  Grid grid(int(kMoments.size()), int(movements.size()), 2.3f);
  int row = 0;
  for (const Movement& movement : movements) {
    for (size_t column = 0; column < kMoments.size(); ++column) {
      Node& body = Armed(avatarId, movement, grid.sheet.root);
      grid.Put(body, int(column), row, -60);
      Pose(body, avatarId, movement.clip, kMoments[column]);
    }
    ++row;
  }
  grid.sheet.Save(fmt::format("movement_{}", name));
}

}  // namespace

void ShowHeroMovements() {
  ShowMovements("sword", "el_rm",
                {{"33_cut", kSword, kShield},
                 {"34_backhand", kSword, kShield},
                 {"36_sweep", kSword, kShield},
                 {"131_leap", kUniqueSword},
                 {"99_bash", 0, kShield}});
  ShowMovements("two_hands", "el_ba",
                {{"51_cleave", kUniqueSword},
                 {"52_mow", kUniqueSword},
                 {"75_thrust", kStaff},
                 {"76_chop", kStaff},
                 {"45_scissors", kSword, kSword}});
  ShowMovements("bow_and_dagger", "el_rf",
                {{"26_draw", 0, kBow}, {"27_loose", 0, kBow}, {"39_stab", kDagger}, {"87_punch"}, {"88_kick"}});
  ShowMovements("going", "ka_tu",
                {{"1_walk", kSword},
                 {"2_run", kSword, kShield},
                 {"8_dead", kSword},
                 {"9_collapse", kSword},
                 {"11_sitdown", kSword}});
  ShowMovements(
      "magic", "ka_pu",
      {{"17_release", kStaff}, {"19_hurl", kStaff}, {"21_bring", kStaff}, {"23_bless", kStaff}, {"106_cheer", kSword}});
}

// First all creatures in one picture, scaled to fit, then a sheet of clips for each at its own
// height.
void ShowLooks() {
  ShowLooksTogether();
  for (const Look& look : kLooks) ShowLook(look.id, look.height);
}
