/*
 * Spends skill points, asks for their reset and keeps profiles of them in the device's
 * preferences. Single points, batches and profiles go through GiveToCategory, which checks the
 * rules, spends the point locally and then tells the server. The counts live in the current player
 * state, which the checks read again for each point. Between RequestReset and EndReset giving is
 * refused.
 */
#include "ui/screens/skills/skill_points.h"

#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_class_gate.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/in_flight.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/screens/skills/class_skill_list.h"

namespace SkillPoints {
namespace {

using Profile = std::array<int, kTrees>;

// An index into Player().Skills, whose element 0 holds the free points: trees 0 to 3 are elements
// 5 to 8.
constexpr int kFirstTreeCategory = 5;
constexpr int kMostInOnePress = 80;

InFlight<> reset;

QelPlayerState& Player() { return QelPlayerState::Current(); }

QelGameClient* Client() { return QelNetSession::Instance() ? QelNetSession::Instance()->Game() : nullptr; }

// An empty answer means that the point may be given. The category indexes Skills, so callers must
// keep it below 9; a negative one is refused before it gets that far.
std::string_view WhyNotInCategory(int category) {
  if (reset.Busy()) return "Your skill points are being reset.";
  if (QelSkillClassGate::EventClassId(0) != 0) return "Your skill points are for your own class.";
  if (Free() == 0) return "There's no remaining skill point.";
  if (category < kFirstTreeCategory) return "This skill is not available.";
  if (Player().Skills[size_t(category)] >= Player().Level)
    return "The value of a Skill Point cannot be greater than your level.";
  return "";
}

std::string ProfileKey(int slot) {
  return fmt::format("QelSkillPt_{}_{}_{}", Player().ClassId, Player().Name.empty() ? "char" : Player().Name, slot);
}

std::optional<Profile> ReadProfile(int slot) {
  const std::vector<std::string> parts = Split(Prefs::Text(ProfileKey(slot)), ",");
  Profile profile{};
  if (parts.size() < profile.size()) return std::nullopt;
  for (size_t tree = 0; tree < profile.size(); ++tree) {
    // Text that is no number becomes -1 and is refused like a negative count, so "10,0,x,5" gives
    // no profile.
    profile[tree] = Parse<int32_t>(parts[tree]).value_or(-1);
    if (profile[tree] < 0) return std::nullopt;
  }
  return profile;
}

// Checks the whole profile before the first point is spent. With 15, 10, 0, 0 in the trees, a
// profile of 20, 10, 0, 0 needs 5 free points; one of 10, 10, 0, 0 is refused, because its first
// tree wants fewer than are there.
std::string_view WhyNotProfile(const Profile& profile) {
  int missing = 0;
  for (int tree = 0; tree < kTrees; ++tree) {
    const int wanted = profile[size_t(tree)];
    if (wanted > Player().Level) return "This profile is above your level.";
    if (wanted < InTree(tree)) return "Reset skills before loading this profile.";
    missing += wanted - InTree(tree);
  }
  if (missing == 0) return "Skill points already match this profile.";
  return missing > Free() ? "Not enough skill points to load this profile." : "";
}

}  // namespace

int Free() { return Player().Skills[0]; }

int InTree(int tree) { return Player().Skills[size_t(kFirstTreeCategory + tree)]; }

bool Give(int tree) { return tree >= 0 && tree < kTrees && GiveToCategory(kFirstTreeCategory + tree); }

bool GiveToCategory(int category) {
  if (category >= kFirstTreeCategory + kTrees) return false;
  if (const std::string_view why = WhyNotInCategory(category); !why.empty()) {
    QelMsgBus::System(why);
    return false;
  }
  QelGameClient* game = Client();
  if (!game || !Player().TrySpendSkillPointLocal(uint8_t(category))) return false;
  game->SendSkillPtChange(uint8_t(category));
  return true;
}

// Another class has other trees.
void AskToGiveAll(int tree) {
  // With 100 free points, level 60 and 45 in the tree, this offers 15. The tree must be 0 to 3, as
  // it isn't checked here.
  const int points = std::min({Free(), Player().Level - InTree(tree), kMostInOnePress});
  if (points < 1) return;
  if (const std::string_view why = WhyNotInCategory(kFirstTreeCategory + tree); !why.empty())
    return QelMsgBus::System(why);
  const std::string_view name = ClassSkillList::TreeNames(Player().ClassId)[size_t(tree)];
  QelQuestion::Ask(fmt::format("Put {} skill {} into {}?", points, points == 1 ? "point" : "points", name),
                   [=, classId = Player().ClassId] {
                     // The answer may come later, so the class is compared and Give checks again
                     // for each point. The first refusal ends the loop, and what was spent stays
                     // spent.
                     for (int given = 0; given < points && Player().ClassId == classId; ++given)
                       if (!Give(tree)) return;
                   });
}

void RequestReset() {
  QelGameClient* game = Client();
  if (!game || reset.Busy()) return;
  reset.Begin();
  game->SendAllSkillPtChange();
}

void EndReset() { reset.Take(); }

void SaveProfile(int slot) {
  Prefs::SetText(ProfileKey(slot), fmt::format("{},{},{},{}", InTree(0), InTree(1), InTree(2), InTree(3)));
  Prefs::Save();
  QelMsgBus::System(fmt::format("Profile {} saved.", slot + 1));
}

void LoadProfile(int slot) {
  const std::optional<Profile> profile = ReadProfile(slot);
  if (!profile) return QelMsgBus::System("This profile is empty.");
  if (const std::string_view why = WhyNotProfile(*profile); !why.empty()) return QelMsgBus::System(why);
  // The number missing in a tree is taken once, so it doesn't shift as InTree grows. A refusal
  // ends the loading half way, and the points given so far stay.
  for (int tree = 0; tree < kTrees; ++tree)
    for (int missing = (*profile)[size_t(tree)] - InTree(tree); missing > 0; --missing)
      if (!Give(tree)) return;
}

}  // namespace SkillPoints
