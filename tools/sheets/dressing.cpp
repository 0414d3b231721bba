// What people wear: armour on every race, every weapon at rest and in a strike, capes, wings and costumes.
#include "boot/pack.h"
#include "boot/tuning/crowd_skin.h"
#include "net/records/character_records.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "sheets.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace {

using namespace QelPlayerEquipApplier;

// Armour covers the head, so PutOn passes this hair style with it. Without armour, the hair takes
// the same number as the face.
constexpr int kHairUnderHelmet = 9;
constexpr std::string_view kAvatars[] = {"el_ba", "el_rm", "el_rf", "ka_at", "ka_tu", "ka_wt", "ka_pu", "ka_pu_wiz"};

// `slot` indexes the costume array in PutOn, which isn't range-checked, so it must stay below
// CospMax. Two costumes with the same slot in one outfit would leave only the later one.
struct Costume {
  size_t slot;
  uint32_t itemId;
};
// Wings and fairy have different slots, 0 and 5, so ShowWings can put both on one body.
constexpr Costume kWings{.slot = 0, .itemId = 130010000};
constexpr Costume kFairy{.slot = 5, .itemId = 130030000};
constexpr Costume kCoat{.slot = 4, .itemId = 130040000};

// Zero means nothing throughout: an item id of 0 leaves its slot empty, and a cape of 0 skips the
// clan look. A default Outfit therefore gives a bare body with face and hair 0.
struct Outfit {
  bool armour = false;
  uint32_t right = 0;
  uint32_t left = 0;
  std::vector<Costume> costumes;
  int16_t cape = 0;
  int style = 0;  // of face and hair
};

struct Pose {
  std::string_view state = "ANI_BREATH";
  float time = 0;  // as a share of the clip
  float yaw = 0;
};

// Turns an Outfit into the same records a player has, an array of worn items and one of costumes,
// and hands them to the applier. Face and hair follow, and the clan look comes last, only for a
// cape.
void PutOn(Node& body, std::string_view id, const Outfit& outfit) {
  using namespace QelInventoryLayout;
  std::array<QelItemData, SlotMax> equipped;
  uint32_t piece = 120000000;
  // The order of this list decides the ids, because `piece` grows before it is used: Upper gets
  // 120010000, Lower 120020000, Head 120030000, Gloves 120040000 and Shoes 120050000. Moving a
  // slot gives it another slot's item.
  for (EquipSlot slot : {Upper, EquipSlot::Lower, Head, Gloves, Shoes})
    equipped[slot].ItemId = outfit.armour ? piece += 10000 : 0;
  equipped[HandRight].ItemId = outfit.right;
  equipped[HandLeft].ItemId = outfit.left;
  std::array<QelItemData, CospMax> cospre;
  for (const Costume& costume : outfit.costumes) cospre[costume.slot].ItemId = costume.itemId;
  ApplyFromPlayer(body, id, 0, equipped, false, cospre);
  ApplyFaceHair(body, id, outfit.style, outfit.armour ? kHairUnderHelmet : outfit.style);
  if (outfit.cape == 0) return;
  // The nation follows from the avatar's prefix: "el_rm" and also the older "el_rf_wa" give 2,
  // while "ka_tu" gives 1.
  const uint8_t nation = id.starts_with("el") ? 2 : 1;
  const ClanLook member{
      .clanId = 1, .clanName = "Tide", .nation = nation, .clanGrade = 1, .clanRank = 1, .capeId = outfit.cape};
  ApplyClanVisuals(body, id, member);
}

// Two rows of people.
class LineUp : public Sheet {
 public:
  // `columns` only centres and spaces the figures; nothing stops a caller from adding more than
  // two for each column, and those would stand beyond the last one.
  explicit LineUp(size_t columns) : _columns(float(columns)) { FilmFromAfar(); }

  // Fills a column from the top.
  void Add(Node& body, float yaw) {
    constexpr float kWidth = 9;
    // Two figures share a column, since the count is halved without a remainder. With 8 columns
    // the first pair stands at x = 9 * (0.5 - 0.5 / 8) = 3.94 and the last at -3.94. Even counts
    // go to the top row at 0.05, odd ones to the bottom row at -2.5.
    const float column = float(_count / 2) + 0.5f;
    body.SetPos({kWidth * (0.5f - column / _columns), _count % 2 ? -2.5f : 0.05f, 0});
    body.SetRot(Yaw(yaw));
    ++_count;
  }

  // The animator gets its clip set before a state is played from it, and Hold then fixes the clip
  // at the share in `pose.time`, so the frames that Save runs don't carry the pose on. The body
  // belongs to the sheet's root; the reference is for further changes, as in ShowMerged.
  Node& Add(std::string_view id, const Outfit& outfit, Pose pose = {}) {
    Node& body = *QelChrBody::Instantiate(id, &root);
    Add(body, pose.yaw);
    const auto animator = body.Get<Animator>();
    QelChrAnimLoad::Apply(animator, body.Get<QelChrBodyMark>()->AnimSet);
    PutOn(body, id, outfit);
    QelChrClipBinder::Play(animator, pose.state);
    QelChrClipBinder::Hold(animator, pose.time);
    return body;
  }

 private:
  float _columns;
  int _count = 0;
};

// Adds the two outfits of a race directly after each other, because LineUp pairs figures by the
// order of adding. Only the upper outfit's cape is looked at when the number of frames is chosen.
void ShowRaces(std::string_view name, const Outfit& above, Pose abovePose, const Outfit& below, Pose belowPose) {
  // With the fixed step of 0.1 that main opens the loop with, 30 frames come to 3 seconds.
  constexpr int kFramesForClothToSettle = 30;
  LineUp sheet(std::size(kAvatars));
  for (std::string_view id : kAvatars) {
    sheet.Add(id, above, abovePose);
    sheet.Add(id, below, belowPose);
  }
  sheet.Save(name, above.cape ? kFramesForClothToSettle : 2);
}

// Above as they are from near, below with their parts merged, as in the distance.
void ShowMerged(const Outfit& outfit) {
  constexpr Pose kRunning{.state = "ANI_RUN", .time = 0.25f, .yaw = 30};
  LineUp sheet(std::size(kAvatars));
  for (std::string_view id : kAvatars) {
    sheet.Add(id, outfit, kRunning);
    Node& body = sheet.Add(id, outfit, kRunning);
    // The parts are collected before the merge, so the walk over the body is over when TryCombine
    // starts to change it. A failed merge throws, as the lower row would otherwise show an
    // ordinary body under a name that says merged.
    std::vector<Ref<SkinnedRenderer>> parts;
    body.Each<SkinnedRenderer>([&](SkinnedRenderer& part) { parts.push_back(part); });
    if (!body.Add<QelCrowdSkin>().TryCombine(parts)) throw std::runtime_error(fmt::format("{} isn't merged", id));
  }
  sheet.Save("dress_near_and_merged");
}

// One figure for each avatar in four columns of two. The yaw grows before it is used, so the first
// stands at 45 degrees and the eighth at 360, and together they show the wings from all round.
void ShowWings() {
  const Outfit winged{.costumes = {kWings, kFairy}, .style = 2};
  LineUp sheet(std::size(kAvatars) / 2);
  float yaw = 0;
  for (std::string_view id : kAvatars) sheet.Add(id, winged, {.yaw = yaw += 45});
  sheet.Save("dress_wings");
}

void ShowWeapons() {
  struct Row {
    std::string_view id;
    Outfit outfit;
    std::string_view rest;
    std::string_view strike;
  };
  // Each row becomes one column, at rest above and in the strike below. The states have to fit the
  // hands: a bow is held in the left one, and daggers fill both.
  const Row rows[] = {
      {"el_rm", {.right = kSword, .left = kShield}, "ANI_SWORD_BREATH_A", "ANI_SWORD_ATTACK_A0"},
      {"ka_at", {.right = kUniqueSword}, "ANI_SWORD_BREATH_A", "ANI_SWORD_ATTACK_A1"},
      {"ka_tu", {.left = kBow}, "ANI_BOW_BREATH", "ANI_SHOOT_ARROW_A"},
      {"el_rf", {.right = kStaff}, "ANI_BREATH", "ANI_POLEARM_ATTACK_A0"},
      {"ka_pu", {.right = kDagger, .left = kDagger}, "ANI_DUAL_BREATH_A", "ANI_DUAL_ATTACK_A0"},
  };
  LineUp sheet(std::size(rows));
  for (const Row& row : rows) {
    sheet.Add(row.id, row.outfit, {.state = row.rest, .yaw = -35});
    sheet.Add(row.id, row.outfit, {.state = row.strike, .time = 0.45f, .yaw = -60});
  }
  sheet.Save("dress_weapons");
}

// An older avatar carries its parts under their own names instead of a marker: bare, armed, and with a cape.
void ShowOlderAvatar() {
  constexpr std::string_view kAvatar = "el_rf_wa";
  // Four outfits make two columns: the avatar as loaded above one with style 2, then the armed one
  // above the one with a cape.
  const Outfit outfits[] = {{}, {.style = 2}, {.armour = true, .right = kSword, .left = kShield}, {.cape = 105}};
  LineUp sheet(std::size(outfits) / 2);
  for (const Outfit& outfit : outfits) {
    Node& body = QelPack::Load<Template>(fmt::format("ChrSelect/Avatars/{}/Avatar", kAvatar))->Make(&sheet.root);
    sheet.Add(body, outfit.cape ? 160 : 0);
    // The address tells the first outfit from the others. That avatar is left exactly as its
    // template made it, without even the default face and hair.
    if (&outfit != outfits) PutOn(body, kAvatar, outfit);
  }
  sheet.Save("dress_older_avatar");
}

// Shows each avatar of the hall twice, first with sword and shield, then with a staff or a bow.
// `style` counts figures, and the list of pairs is built once for each avatar, when it is even: at
// 0 the second weapon is a bow, at 2 a staff, at 4 a bow again.
void ShowHall() {
  LineUp sheet(QelChrBody::GameplayAvatarIds.size());
  int style = 0;
  for (std::string_view id : QelChrBody::GameplayAvatarIds)
    for (const auto& [right, left] :
         {std::pair(kSword, kShield), style % 4 ? std::pair(kStaff, 0u) : std::pair(0u, kBow)}) {
      Node& body = *QelChrBody::InstantiateSelect(id, &sheet.root);
      sheet.Add(body, 0);
      // The plugs are read by position here: index 3 is the right hand and index 4 the left, and
      // the first three stay empty.
      ApplyHandPlugs(body, id, std::array<QelEquipSlot, 5>{{{}, {}, {}, {right}, {left}}}, true);
      ApplyFaceHair(body, id, style % 3, style % 3);
      ++style;
      auto& avatar = body.Need<QelChrSelectAvatar>();
      avatar.BindAvatarId(id);
      avatar.PlayDummy();
    }
  sheet.Save("dress_armed_in_the_hall");
}

}  // namespace

void ShowDressing() {
  const Outfit armed{.armour = true, .right = kSword, .left = kShield};
  const Outfit festive{.costumes = {kCoat}, .style = 1};
  ShowRaces("dress_bare_and_dressed", {.style = 1}, {}, armed, {});
  ShowRaces("dress_armour_in_motion", armed, {"ANI_RUN", 0.25f, 70}, armed, {"ANI_SWORD_ATTACK_A0", 0.45f, 200});
  // Both rows are turned so that the capes are seen, from behind above and from the side below.
  ShowRaces("dress_capes", {.cape = 105}, {.yaw = 215}, {.armour = true, .cape = 212}, {.yaw = 90});
  ShowRaces("dress_costume", festive, {}, festive, {"ANI_RUN", 0.25f, 110});
  ShowMerged(armed);
  ShowWings();
  ShowWeapons();
  ShowOlderAvatar();
  ShowHall();
}
