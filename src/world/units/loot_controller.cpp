/*
 * Asks the server to open a bundle of loot and deals with the answer in one of two ways.
 * TryOpenSelected chooses a bundle in range and sends the request; TryCollectNearby does the same
 * with _autoCollect set, and OnBundleOpen reads that flag to either request the items or hand the
 * bundle to the window. Bundles dealt with go into _done for a while, so that the search that
 * Update repeats for pet loot doesn't ask for them again. Opening by hand passes over that list.
 */
#include "world/units/loot_controller.h"

#include "boot/settings.h"
#include "engine/platform/input.h"
#include "engine/ui/pointer.h"
#include "items/service/item_service.h"
#include "items/service/pet_loot.h"
#include "kit/pick.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/records/loot_records.h"
#include "net/session/net_session.h"
#include "world/units/loot_chest.h"

namespace {

// How long an automatic request waits for its answer, and how long a refused bundle is left alone.
constexpr double kAnswerSec = 2.5, kRefusedSec = 8;

// Returns what it has left, as the player's filter wants it.
std::vector<uint32_t> Collect(const QelBundleOpenPacket& bundle) {
  std::vector<uint32_t> left;
  auto* game = GameClient(Gate::Gameplay);
  if (!game || bundle.BundleId == 0) return left;
  for (const QelBundleItem& item : bundle.Items) {
    if (item.IsEmpty()) continue;
    if (QelSettings::AllowLoot(item.ItemId))
      game->SendItemGet(bundle.BundleId, item.ItemId, item.SlotId);
    else
      left.push_back(item.ItemId);
  }
  return left;
}

}  // namespace

void QelLootController::Update() {
  if (Input::Pressed(Key::F) && !ui::Typing()) TryOpenSelected();
  // Without this, a lost answer would block collecting for good, and the next bundle opened by
  // hand would be collected instead of shown.
  if (_autoCollect && Clock::Real() - _autoSentAt >= kAnswerSec) _autoCollect = false;
  if (_awaitsRoom && QelItemService::FindEmptyBagSlot() >= 0) {
    _awaitsRoom = false;
    // With room in the bag again, everything is worth another try, so all blocks go at once.
    _done.clear();
  }
  if (QelPetLoot::AutoLoot && _autoLoot.Due(Clock::Real())) TryCollectNearby(AutoLootRange);
}

bool QelLootController::TryOpenSelected(float range) {
  const Bundle bundle = Choose(range);
  if (bundle.id == 0) return false;
  auto* game = GameClient(Gate::Gameplay);
  // Choose may return the selected corpse however far away it is, so the distance is checked here.
  if (!game || glm::distance(bundle.at, node().WorldPos()) > range) return false;
  if (_autoCollect) {
    // Kept for answers that don't name their bundle: a refusal is blocked under this number.
    _autoBundle = bundle.id;
    _autoSentAt = Clock::Real();
  }
  game->SendBundleOpen(bundle.id);
  return true;
}

bool QelLootController::TryCollectNearby(float range) {
  if (_autoCollect) return true;  // a second answer would open the window
  // Set before the call, because the choice of the bundle depends on it. The result clears it
  // again if nothing was sent.
  _autoCollect = true;
  _autoCollect = TryOpenSelected(range);
  return _autoCollect;
}

QelLootController::Bundle QelLootController::Choose(float range) const {
  const QelTargetable* corpse = QelTargetable::Current.get();
  // By hand, a selected corpse with loot comes first. Otherwise the nearest unit with wanted loot
  // replaces it, and chests come last.
  if (_autoCollect || !corpse || corpse->BundleId == 0) {
    const auto units = QelTargetable::Live();
    const auto placeOfLoot = [this](const QelTargetable* unit) {
      return Wanted(unit->BundleId, _autoCollect) ? std::optional(unit->node().WorldPos()) : std::nullopt;
    };
    if (auto* nearest = Nearest(units, node().WorldPos(), {.limit = range}, placeOfLoot)) corpse = *nearest;
  }
  return corpse && Wanted(corpse->BundleId, _autoCollect) ? Bundle{corpse->BundleId, corpse->node().WorldPos()}
                                                          : NearestChest(range, _autoCollect);
}

// A chest stays for a while after it has been emptied, and others may lie behind it.
bool QelLootController::Wanted(uint32_t bundleId, bool toCollect) const {
  // By hand, any bundle but 0 will do; the rest matters to collecting only.
  if (bundleId == 0 || !toCollect) return bundleId != 0;
  const auto done = _done.find(bundleId);
  return done == _done.end() || Clock::Real() >= done->second.until ||
         std::ranges::any_of(done->second.left, QelSettings::AllowLoot);
}

QelLootController::Bundle QelLootController::NearestChest(float range, bool toCollect) const {
  Bundle nearest;
  All<QelLootChest>([&](const QelLootChest& chest) {
    const Vec3 at = chest.node().WorldPos();
    const float distance = glm::distance(at, node().WorldPos());
    if (!chest.Running() || !Wanted(chest.BundleId, toCollect) || !(distance < range)) return;
    // The range shrinks to the best so far. With 4.5 and chests at 6, 3 and 4, the first is too
    // far, the second is taken, and the third is no longer near enough.
    range = distance;
    nearest = {chest.BundleId, at};
  });
  return nearest;
}

void QelLootController::OnBundleOpen(const QelBundleOpenPacket& bundle) {
  // Cleared before anything else, so that the next request can start whatever this answer says.
  const bool automatic = std::exchange(_autoCollect, false);
  if (!bundle.Ok) {
    if (automatic && _autoBundle != 0) Block(_autoBundle, kRefusedSec);
    OnRefused();
  } else if (automatic) {
    const uint32_t id = bundle.BundleId != 0 ? bundle.BundleId : _autoBundle;
    // Blocked for as long as a chest lives, along with the items that the filter held back.
    Block(id, QelLootChest::LifetimeSec, Collect(bundle));
  } else {
    OnBundle(bundle);
  }
}

void QelLootController::OnDrop(const QelItemDropPacket& drop) { _done.erase(drop.BundleId); }

void QelLootController::OnEmptied(uint32_t bundleId) { Block(bundleId, QelLootChest::LifetimeSec); }

// What couldn't be carried still lies there.
void QelLootController::OnItemGet(const QelItemGetPacket& taken) {
  if (taken.BagWasFull()) _awaitsRoom = true;
  if (taken.WasHandedOut() || taken.BagWasFull()) return;
  // Shortens blocks but never extends them: one with 15 seconds left drops to 8, one with 3 keeps
  // its 3.
  for (auto& [id, done] : _done) done.until = std::min(done.until, Clock::Real() + kRefusedSec);
}

void QelLootController::Block(uint32_t bundleId, double seconds, std::vector<uint32_t> left) {
  // Clears out expired entries, so that the map doesn't grow with old numbers. A block that still
  // runs for this bundle is replaced below.
  std::erase_if(_done, [](const auto& done) { return Clock::Real() >= done.second.until; });
  _done[bundleId] = {Clock::Real() + seconds, std::move(left)};
}
