// QelLootController: opens the loot that lies near the own character, to look at it or to take all of it.
//
//   if (!loot.TryCollectNearby()) QelMsgBus::System("No loot nearby.");
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "kit/timing.h"

struct QelBundleOpenPacket;
struct QelItemDropPacket;
struct QelItemGetPacket;

class QelLootController : public Component {
 public:
  static constexpr float AutoLootRange = 12;
  float openRange = 4.5f;

  // For the loot window: show this bundle; close.
  static inline Event<const QelBundleOpenPacket&> OnBundle;
  static inline Event<> OnRefused;

  // True when a request has gone out.
  bool TryOpenSelected() { return TryOpenSelected(openRange); }
  bool TryOpenSelected(float range);
  bool TryCollectNearby() { return TryCollectNearby(openRange); }
  bool TryCollectNearby(float range);

  // Something that TryCollectNearby would take.
  bool HasNearbyLoot() const { return NearestChest(openRange, true).id != 0; }
  bool HasNearbyOwnLoot() const { return HasNearbyLoot(); }

  void OnDrop(const QelItemDropPacket& drop);  // a new chest, whose number an emptied one may have had
  void OnBundleOpen(const QelBundleOpenPacket& bundle);
  void OnItemGet(const QelItemGetPacket& taken);
  void OnEmptied(uint32_t bundleId);

  void Update();

 private:
  struct Bundle {
    uint32_t id = 0;
    Vec3 at{0};
  };
  struct Done {
    double until = 0;
    std::vector<uint32_t> left;  // what the player's filter didn't let through
  };
  Bundle Choose(float range) const;
  Bundle NearestChest(float range, bool toCollect) const;
  bool Wanted(uint32_t bundleId, bool toCollect) const;
  void Block(uint32_t bundleId, double seconds, std::vector<uint32_t> left = {});

  bool _autoCollect = false;  // the request that is under way takes everything
  Every _autoLoot{0.5};
  double _autoSentAt = 0;
  uint32_t _autoBundle = 0;
  std::map<uint32_t, Done> _done;  // bundles that aren't asked for again by themselves
  bool _awaitsRoom = false;        // the full bag had none for something that lay in one of them
};
