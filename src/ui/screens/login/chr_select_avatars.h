// QelChrSelectAvatars: the account's characters on the seats of the hall.
#pragma once
#include "engine/scene/step.h"
#include "kit/singleton.h"
#include "net/records/character_records.h"

class QelChrSelectAvatar;

class QelChrSelectAvatars : public engine::Component, public Singleton<QelChrSelectAvatars> {
 public:
  using Seats = std::array<engine::Ref<engine::Node>, 3>;
  using Ids = std::vector<std::string>;  // an avatar's for each seat; empty: nobody sits there

  static Ids PlaceholderIds(int nation);  // without an account

  engine::Step CoShowForNation(int nation, Seats, Ids, std::vector<QelCharSelectInfo>);   // one a frame
  void ShowForNation(int nation, const Seats&, Ids, std::span<const QelCharSelectInfo>);  // all at once
  // The character steps forward while the screen turns black; then it calls. A second entry meanwhile does nothing.
  void BeginEnterGame(int slot, std::function<void()> onBlack);
  void Clear();
  static void HideIfPresent();

 private:
  bool PrepareNation(int nation, const Seats&, Ids&);
  void SpawnSlot(engine::Node& seat, size_t slot, const std::string& avatarId, const QelCharSelectInfo*);
  engine::Step CoEnterGame(size_t slot, std::function<void()> onBlack);

  std::array<engine::Ref<QelChrSelectAvatar>, 3> _slots;
  engine::StepHandle _entering;
  bool _entered = false;
};
