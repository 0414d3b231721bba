#pragma once
#include <any>
#include <typeindex>

#include "engine/base/math.h"
#include "kit/engine.h"
#include "net/records/character_records.h"
#include "net/records/my_info_packet.h"
#include "net/records/user_info_packet.h"
#include "standin/world/stall.h"

class Connection;

// A character as the server keeps it: the record that its player gets, and what only the server knows. A bot is one
// without a connection.
struct Hero : QelMyInfoPacket {
  enum Stance : uint8_t { Stands = 1, Sits, Fallen };
  static constexpr uint8_t kStanceChange = 1;  // the change of state that carries one
  enum Attribute : uint8_t { Strength, Stamina, Dexterity, Intelligence, MagicPower };
  static constexpr int kStatPointsALevel = 3, kSkillPointsALevel = 2;
  static constexpr uint16_t kPremiumHours = 48;  // that every account begins with

  Connection* connection = nullptr;  // while somebody plays it
  bool isNew = false;                // in the game: its client hasn't loaded the first zone yet
  uint8_t zone = 0;
  uint32_t channel = 0;
  float yaw = 0;      // radians
  int teleports = 0;  // that its client hasn't followed yet: until then its steps are those of the place before
  bool sits = false, hideHelmet = false, hideCostume = false;
  bool outlaw = false;  // everybody's foe, also in town
  bool seeksParty = false;
  bool hunts = false;   // automatically
  bool hidden = false;  // by a skill
  struct Boost {
    int32_t attack = 0, armour = 0, hpMax = 0, mpMax = 0;
    int32_t speed = 100;  // in percent
    std::array<int32_t, 5> attributes{};
    std::array<int32_t, 6> resistances{};  // to fire, cold, lightning, magic, curses, poison
  } boost;                                 // by the skills that last
  std::optional<Stall> stall;
  bool away = false;  // its player has left the game, and only its stall is there
  struct Offer {
    uint8_t place = 0;
    QelItemData item;
  };
  std::vector<Offer> offers;  // in a trade: they are out of its bag, which keeps room for them
  uint16_t premiumHours = kPremiumHours;
  decltype(Stat) spent{};               // points on its attributes, which a reset gives back
  std::array<QelItemData, 4> petItems;  // what its familiar carries
  // What it wears again when it has to return lent gear. Until then none of that can be taken off.
  std::optional<decltype(Equipped)> ownGear;
  std::map<std::type_index, std::any> featureStates;

  // What a feature keeps for it, made at the first call.
  template <class T>
  T& State() {
    std::any& state = featureStates[typeid(T)];
    return state.has_value() ? std::any_cast<T&>(state) : state.emplace<T>();
  }

  Vec3 At() const { return {X, Y, Z}; }
  void PutAt(Vec3 place) {
    X = place.x;
    Y = place.y;
    Z = place.z;
  }
  bool Dead() const { return Hp == 0; }
  void TakeLevel(uint8_t level);  // with what follows from it, and in full health

  void CountMaxima();  // of hit points, mana and load

  // From its level, its attributes, its items and its boost.
  Boost Gear() const;                     // what it wears, with the sets that this makes
  int32_t Raised(Attribute which) const;  // how far it is above that of the weakest beginner
  int32_t Attack() const;
  int32_t Armour() const;
  decltype(Boost::resistances) Resistances() const;
  int32_t Load() const;
  std::optional<uint8_t> BagPlaceFor(uint32_t itemId, int32_t count = 1) const;  // its stack, or an empty one
  std::optional<decltype(Inventory)> BagWithOffers() const;                      // none: they have no room

  QelCharSelectInfo ForList() const;
  QelUserInfoPacket ForOthers(bool foe) const;
};

QelItemData NewItem(uint32_t itemId, int32_t count = 1);
