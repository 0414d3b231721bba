// What the skill windows do with the character's points. A point is spent at once; the session gives it back when the
// server refuses. The player is told why a point can't be spent.
//
//   window.AddButton("P", place, "P", [tree] { SkillPoints::Give(tree); });
//
// Trees count from 0 to 3; the last is the master's.
#pragma once

namespace SkillPoints {

inline constexpr int kTrees = 4, kProfiles = 5;

int Free();
int InTree(int tree);

bool Give(int tree);                // false when nothing was spent
bool GiveToCategory(int category);  // 1 to 8, of which the last four are the trees
void AskToGiveAll(int tree);        // as many as it takes, without a word when it takes none
void RequestReset();                // until its answer no point is given
void EndReset();

// Profiles are kept on the device, by class and character. Loading one only ever adds points.
void SaveProfile(int slot);
void LoadProfile(int slot);

}  // namespace SkillPoints
