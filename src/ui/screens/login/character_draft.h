// CharacterDraft: what the player has chosen for a new character so far, and the rules for choosing.
//
//   CharacterDraft draft(1);                       // the nation's first race, with its first class
//   draft.SelectRace(CharacterDraft::RacesOf(1)[1]);
//   draft.AdjustStat(0, +1);
//   if (draft.Objection(name).empty()) Send(draft.Request(slot, name));
#pragma once
#include "net/records/character_records.h"

class CharacterDraft {
 public:
  enum Job { Warrior, Rogue, Mage, Priest, kJobs };
  static constexpr size_t kStats = 5;  // strength, stamina, dexterity, intelligence, charisma

  struct Description {
    int32_t textId;
    std::string_view fallback;
  };
  struct Race {
    uint8_t id;
    std::string_view button;
    std::string_view label;
    std::vector<Job> jobs;  // it starts with the first
    Description description;
  };
  static std::span<const Race> RacesOf(int nation);

  explicit CharacterDraft(int nation = 1);

  void SelectRace(const Race& race);
  bool SelectJob(Job job);  // false: not for this race. It takes back the points that were spent
  void AdjustStat(size_t stat, int delta);
  bool StepFace(int delta);  // false: there is no other
  bool StepHair(int delta);

  int Nation() const { return _nation; }
  const Race& SelectedRace() const { return *_race; }
  Job SelectedJob() const { return _job; }
  bool Allows(Job job) const;
  uint16_t ClassId() const;
  std::string_view AvatarId() const;
  Description JobDescription() const;
  int Stat(size_t stat) const { return _stats[stat]; }
  int Bonus() const { return _bonus; }
  int Face() const { return _face; }
  int Hair() const { return _hair; }

  std::string Objection(std::string_view name) const;  // why it can't be made yet; empty: it can
  QelNewCharRequest Request(int slot, std::string_view name) const;

 private:
  int _nation;
  const Race* _race = nullptr;
  Job _job = Warrior;
  std::array<int, kStats> _stats{};
  std::array<int, kStats> _baseStats{};
  int _bonus = 0;
  int _face = 0;
  int _hair = 0;
};
