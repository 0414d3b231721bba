/*
 * Runs the anvil window from its opening to the verdict. Taps and drags change _slots through
 * Edit(), a request packs those slots for the server, and the answer either fills the preview box
 * or starts the coroutine that plays the verdict. Busy() is the lock: while an upgrade is pending
 * or an animation runs, edits, repaints and further requests are turned away. Bind() must come
 * before Open(), which looks its layout up in the stored build. After Hide() a late verdict is
 * still told in chat but no longer touches the window.
 */
#include "ui/screens/craft/item_upgrade_screen.h"

#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/ui_groups.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/craft/anvil_animation.h"
#include "ui/screens/inventory/inv_slot_view.h"

namespace {

using namespace QelUiGroups;
using Kind = QelItemUpgradeOpcode;

// Sent with the request as a byte and compared with the UpgradeType that comes back.
enum UpgradeType : uint8_t { kNormal = 1, kPreview };
// Only these two codes get an animation. Any other is a refusal and merely ends the wait.
enum Verdict : uint8_t { kFailed, kSucceeded };

constexpr float kLargestAnvilScale = 1.05f;
constexpr int32_t kSuccessSound = 340105;
constexpr CodeText kRefusals[] = {
    {2, "Cannot upgrade now."},
    {3, "Not enough coins."},
    {4, "Upgrade recipe not found (wrong scroll, class, or materials)."},
    {5, "Sealed/rented item."},
};

std::string VerdictText(const QelItemUpgradePacket& answer) {
  if (answer.Result == kSucceeded) return "Upgrade succeeded!";
  if (answer.Result == kFailed)
    return answer.HasLogosRecover ? "Upgrade failed — Blessing Logos saved the item (degraded)."
                                  : "Upgrade failed (item burned).";
  // A code that the table lacks is shown raw: 9 becomes "Result=9".
  const std::string_view refusal = TextFor(kRefusals, answer.Result);
  return refusal.empty() ? fmt::format("Result={}", answer.Result) : std::string(refusal);
}

QelItemData OneOf(uint32_t itemId) { return {.ItemId = itemId, .Durability = 1, .Count = 1}; }

}  // namespace

// ---- Opening and closing

void QelItemUpgradeScreen::Bind(const QelUifBuilder::BuildResult& build) {
  _build = &build;
  // Hide() switches off only the active root, so every group that might be chosen later is
  // switched off here.
  for (std::string_view group : {ItemUpgrade, RingUpgrade, MagicAnvilNpc, MagicAnvilTaki})
    if (const auto root = FindRoot(group)) root->SetActive(false);
  Hide();
}

Ref<Node> QelItemUpgradeScreen::FindRoot(std::string_view groupId) const {
  return _build ? _build->Element(groupId) : nullptr;
}

// Tries the anvil skins first, then the plain groups. Accessories look for MagicAnvilTaki,
// MagicAnvilNpc, RingUpgrade and ItemUpgrade in that order, other kinds just for MagicAnvilNpc and
// ItemUpgrade. It also sets _anvilSkin, which Wire() and OnTap() read.
Ref<Node> QelItemUpgradeScreen::ChooseRoot(Kind kind) {
  const auto either = [&](std::string_view forAccessories, std::string_view forAll) {
    const auto special = kind == Kind::Accessories ? FindRoot(forAccessories) : nullptr;
    return special ? special : FindRoot(forAll);
  };
  const auto anvil = either(MagicAnvilTaki, MagicAnvilNpc);
  _anvilSkin = bool(anvil);
  return anvil ? anvil : either(RingUpgrade, ItemUpgrade);
}

void QelItemUpgradeScreen::Open(int16_t npcSid, Kind kind) {
  // Opening over an open window has to end the old animation and switch off the old root before
  // _active is overwritten.
  Hide();
  _npcSid = npcSid;
  _active = ChooseRoot(kind);
  if (!_active) return LogError("[Upgrade] Neither the layout MagicAnvilNpc nor the group {} is there", ItemUpgrade);
  Wire();
  // Comes after Wire(), because the number of material slots is asked of the layout that was just
  // wired.
  _slots = {kind, _layout.MaterialSlots()};
  SetPreview(0);
  SetResult(0);
  Refresh();
  QelPlayerState::Current().Changed.Set(*this, &QelItemUpgradeScreen::Refresh);
  _active->SetActive(true);
  QelMobilePanelLayout::RaisePanel(*_active->rect);
  if (kind == Kind::UpgradeRebirth) QelMsgBus::System("Reverse: High→Reverse scroll, or Reverse strengthen scroll.");
  LogInfo("[Upgrade] Open npc={} opcode={} ring={}", npcSid, int(kind), kind == Kind::Accessories);
}

AnvilAnimation& QelItemUpgradeScreen::Animation() { return node().Need<AnvilAnimation>(); }

void QelItemUpgradeScreen::Wire() {
  _layout = AnvilLayout(*this, *this,
                        {.close = [this] { Hide(); },
                         .upgrade = [this] { SendUpgrade(false); },
                         .preview = [this] { RequestPreview(); },
                         .pointAt = [this](const SlotCell& cell) { ShowTip(cell); },
                         .pointAway = HideItemTip});
  if (_anvilSkin) {
    const Vec2 size = _active->rect->Size();
    QelQelmUiUtil::FitToCanvas(*_active, size.x, size.y, kLargestAnvilScale);
    _layout.WireAnvil(*_active);
    Animation().BindAnvil(*_active);
  } else {
    _layout.WireGroup(*_active);
    Animation().BindGroup(*_active);
  }
}

// Bind() and Open() call this with nothing open as well, so the state is cleared before the root
// is looked at.
void QelItemUpgradeScreen::Hide() {
  _animCo.Stop();
  Animation().HideAllFx();
  _pending = _awaitingPreview = false;
  _upgrade.Drop();
  _dragged = {};
  _slots.ClearAllSlots();
  QelPlayerState::Current().Changed.Drop(*this);
  const auto root = std::exchange(_active, nullptr);
  if (!root) return;
  root->SetActive(false);
  HideItemTip();
}

// While the anvil works the window keeps what it shows: the bag would give the verdict away.
void QelItemUpgradeScreen::Refresh() {
  if (Busy()) return;
  if (_slots.DropChanged()) {
    SetPreview(0);
    _layout.HideAreYouSure();  // it asked about something else
  }
  _layout.Paint(_slots);
}

// Keeps the box and the id behind its tooltip in step. RequestPreview() and OnPreviewResult() may
// write the id alone, to leave the box as it is until the animation ends.
void QelItemUpgradeScreen::SetPreview(uint32_t itemId) {
  _previewItemId = itemId;
  _layout.ShowPreview(itemId);
}

void QelItemUpgradeScreen::SetResult(uint32_t itemId) {
  _lastSuccessItemId = itemId;
  _layout.ShowResult(itemId);
}

// ---- Taps and drags

int QelItemUpgradeScreen::PlacedBagOf(const SlotCell& cell) const {
  switch (cell.kind) {
    case AnvilLayout::Bag: return cell.index;
    case AnvilLayout::Upgrade: return _slots.Item().Slot();
    case AnvilLayout::Mat: return _slots.Material(cell.index).Slot();
    default: return -1;
  }
}

// A preview holds for what lay there when it was asked for; a new item takes the last result's place.
void QelItemUpgradeScreen::Edit(const std::function<UpgradeSlots::Refusal()>& change) {
  if (Busy()) return;
  // The copy shows what the change took away. With bag slots 3 and 7 placed, taking out 7 clears
  // the preview; moving 7 to another anvil slot or adding 9 leaves it.
  const UpgradeSlots before = _slots;
  if (const auto refusal = change()) QelMsgBus::System(*refusal);
  for (int bag = 0; bag < kBagSlots; ++bag)
    if (before.IsPlaced(bag) && !_slots.IsPlaced(bag)) SetPreview(0);
  if (_slots.Item()) SetResult(0);
  Refresh();
}

void QelItemUpgradeScreen::TakeOut(int bag) {
  Edit([&] {
    _slots.TakeOut(bag);
    return std::nullopt;
  });
}

void QelItemUpgradeScreen::OnTap(SlotCell& cell, PointerEvent& event) {
  if (event.button == PointerButton::Right) {
    if (cell.kind != AnvilLayout::Bag) TakeOut(PlacedBagOf(cell));
    HideItemTip();
  } else if (cell.kind == AnvilLayout::Result) {
    SetResult(0);  // the box only shows what is in the bag already
    HideItemTip();
  } else if (cell.kind == AnvilLayout::Bag) {
    Edit([&] { return _slots.PlaceByTap(cell.index); });
    ShowTip(cell);
  } else if (_anvilSkin) {
    ShowTip(cell);
  }
}

std::shared_ptr<Texture> QelItemUpgradeScreen::IconOf(const SlotCell& cell) {
  const uint32_t itemId = ItemAtBag(PlacedBagOf(cell)).ItemId;
  // No picture for an empty cell or while the anvil is busy, when Edit() would turn the drop away
  // too.
  return itemId && !Busy() ? QelUiIcons::OfItem(itemId) : nullptr;
}

void QelItemUpgradeScreen::OnLift(SlotCell& cell) {
  _dragged = BagRef(PlacedBagOf(cell));
  HideItemTip();
}

void QelItemUpgradeScreen::OnPut(SlotCell&, SlotCell* to) {
  // Forgotten before the target is looked at, so a drop outside the slots leaves no stale drag
  // behind. The placed item then stays where it was.
  const int bag = std::exchange(_dragged, {}).Slot();
  if (!to || bag < 0) return;
  switch (to->kind) {
    case AnvilLayout::Bag: return TakeOut(bag);
    case AnvilLayout::Upgrade: return Edit([&] { return _slots.DropOnUpgrade(bag); });
    case AnvilLayout::Mat: return Edit([&] { return _slots.DropOnMat(to->index, bag); });
  }
}

void QelItemUpgradeScreen::ShowTip(const SlotCell& cell) const {
  if (!_active) return;
  QelItemData item = ItemAtBag(PlacedBagOf(cell));
  if (cell.kind == AnvilLayout::Preview) item = OneOf(_previewItemId);
  if (cell.kind == AnvilLayout::Result) item = OneOf(_lastSuccessItemId);
  QelInvSlotView::ShowTip(item, _active->rect);
}

// ---- Requests and answers

bool QelItemUpgradeScreen::SendUpgrade(bool preview) {
  // True is returned only when a packet went out. A closed window, a running request, no game
  // client or a refusal by the slots gives false.
  auto* game = GameClient(Gate::Gameplay);
  if (!IsVisible() || Busy() || !game) return false;
  const UpgradeSlots::Request request = _slots.Pack();
  if (request.materialsAtFault) SetPreview(0);
  if (request.refusal) {
    // A refused preview stays silent, as RequestPreview() plays its animation regardless and then
    // shows the id that is left.
    if (!preview) QelMsgBus::System(*request.refusal);
    return false;
  }
  // Set before the packet leaves, so that the answer finds the flags in place. A preview leaves
  // _pending false and is held busy by its coroutine instead.
  _pending = !preview;
  if (_pending) _upgrade.Begin();
  _awaitingPreview = preview;
  Animation().SetCoverVisible(_pending);
  std::vector<QelItemPick> picks;
  for (const auto& pair : request.pairs) picks.push_back({pair.ItemId, pair.BagPos});
  game->SendItemUpgrade(uint8_t(_slots.Kind()), preview ? kPreview : kNormal, _npcSid, picks);
  return true;
}

// The anvil doesn't wait for a verdict that never comes.
void QelItemUpgradeScreen::Update() {
  // Once the answer is taken _upgrade is idle too, so the running animation tells a verdict being
  // played from a request that got none.
  if (_pending && !_upgrade.Busy() && !_animCo.Running()) StopWaiting();
}

void QelItemUpgradeScreen::StopWaiting() {
  // Must come before Refresh(), which returns at once while the window is busy.
  _pending = false;
  Animation().SetCoverVisible(false);
  Refresh();
}

void QelItemUpgradeScreen::RequestPreview() {
  if (Busy()) return;
  SetPreview(0);
  _awaitingPreview = false;
  if (!_slots.Item() || !_slots.HasMaterial()) return;
  // The local guess stands in until the server answers. SendUpgrade() resets it to 0 when the
  // materials are at fault.
  _previewItemId = _slots.GuessNextUpgradeId();
  // Sent before the coroutine starts, since a running animation makes Busy() true and the request
  // would be turned away.
  SendUpgrade(true);
  _animCo = Start(*this, CoPreview());
}

Step QelItemUpgradeScreen::CoPreview() {
  co_await Animation().CoUpgradeAnim(true);
  // The coroutine is still running here. Without emptying its handle, Busy() would hold and
  // Refresh() would do nothing.
  _animCo = {};
  SetPreview(_previewItemId);
  Refresh();
}

void QelItemUpgradeScreen::OnUpgradeResult(const QelItemUpgradePacket& answer) {
  const bool success = answer.Result == kSucceeded;
  const uint32_t newItemId = success && !answer.Items.empty() ? answer.Items.front().ItemId : 0;
  // The exchange stands first so that the flag is used up in either case. Preview answers stop
  // here and reach neither sound, chat nor the verdict.
  if (std::exchange(_awaitingPreview, false) || answer.UpgradeType == kPreview) return OnPreviewResult(newItemId);
  if (success) QelAudioMgr::Ensure().PlayUi(kSuccessSound);
  QelMsgBus::System(VerdictText(answer));
  // The checks come after the message, so a player who has closed the window still reads how it
  // ended.
  if (!_upgrade.TakeUnlessDropped() || !IsVisible()) return;
  if (success || answer.Result == kFailed) return PlayVerdict(success, newItemId);
  StopWaiting();
}

void QelItemUpgradeScreen::OnPreviewResult(uint32_t itemId) {
  // The server's id wins over the guess. If the animation is still running the id is only noted
  // and CoPreview() shows it at the end; a later answer is shown at once.
  _previewItemId = itemId && _slots.Item() ? itemId : _slots.GuessNextUpgradeId();
  if (!_animCo.Running()) SetPreview(_previewItemId);
}

void QelItemUpgradeScreen::PlayVerdict(bool success, uint32_t newItemId) {
  _animCo.Stop();
  _animCo = Start(*this, CoVerdict(success, newItemId));
}

Step QelItemUpgradeScreen::CoVerdict(bool success, uint32_t newItemId) {
  co_await Animation().CoUpgradeAnim(success);
  _animCo = {};
  _pending = false;
  // The slots are emptied only now, after the animation, so the window doesn't betray the outcome
  // early. A failure passes 0 and leaves the result box empty.
  _slots.ClearAllSlots();
  SetPreview(0);
  SetResult(newItemId);
  Refresh();
}
