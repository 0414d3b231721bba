/*
 * Drives the premium warehouse's talk with the server: opening it, breaking a key and handling its
 * password. Requests go out through the game client and HandlePacket sends each answer to its
 * handler, which updates the stored cells, the expiry and the flags that the window paints. A key
 * can wait in _pendingKey while the storage is opened first; OnOpened then sends it and OnKeyUsed
 * clears it. An answer to an opening shows the window or the password prompt only if that opening
 * is still wanted.
 */
#include "ui/screens/inventory/vip_warehouse_screen.h"

#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/screens/inventory/stored_stacks.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_unit.h"
#include "world/units/local_player.h"

namespace {

constexpr float kNpcReach = 10.5f;
constexpr size_t kPasswordLength = 4;
constexpr std::string_view kNotFourDigits = "Password must be 4 digits.";

// Shared with OnKeyUsed, which also takes this result as a sign that the storage must be opened
// again.
constexpr uint8_t kNotOpened = 2;
constexpr CodeText kKeyFailTexts[] = {
    {kNotOpened, "VIP key failed. Open the warehouse at the NPC first."},
    {4, "That item is not a VIP key, or the bag slot is wrong."},
    {5, "VIP key time is already 30 days or more."},
};

// Returns the text to show, or an empty one when the password passes.
std::string_view WhatIsWrongWith(std::string_view password) {
  const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
  if (password.size() != kPasswordLength || !std::ranges::all_of(password, isDigit)) return kNotFourDigits;
  // Looks for the first neighbouring pair that breaks the step. Finding none means the whole
  // password keeps it: 7777 for step 0, 1234 for step 1.
  const auto stepsBy = [&](int step) {
    return std::ranges::adjacent_find(password, [=](char one, char next) { return next != one + step; }) ==
           password.end();
  };
  if (stepsBy(0)) return "Password cannot be four identical digits.";
  if (stepsBy(1)) return "Password cannot be a rising sequence like 1234.";
  // Reads two digits as a number. 1213 gives 12 and 13 and is refused, and so is 1920, with 19 and
  // 20.
  const auto pairAt = [&](size_t at) { return (password[at] - '0') * 10 + password[at + 1] - '0'; };
  return pairAt(2) == pairAt(0) + 1 ? "Password cannot be a sequence like 1213." : "";
}

}  // namespace

// ---- Opening

void QelVipWarehouseScreen::RequestOpen(int16_t npcSid, const std::string& password) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  Ensure()._npcSid = npcSid;
  // Begun before sending; OnOpened or OnPasswordAsked takes it back when the answer comes.
  Ensure()._opening.Begin();
  game->SendVipOpen(npcSid, password);
}

void QelVipWarehouseScreen::RequestOpenSmart(const std::string& password) {
  RequestOpen(ResolveWarehouseNpcSid(), password);
}

// A targeted warehouse NPC within reach wins, even if another one stands closer. Otherwise the
// nearest suitable one is taken.
int16_t QelVipWarehouseScreen::ResolveWarehouseNpcSid() {
  const QelLocalPlayer* player = QelLocalPlayer::Find();
  if (!player) return 0;
  const auto distanceTo = [&](const Node& unit) { return glm::distance(unit.WorldPos(), player->node().WorldPos()); };
  if (const auto target = QelTargetable::Current; target && target->IsNeutralNpc()) {
    const bool keepsWarehouse = QelNpcSpecial::IsWarehouse(target->node().Get<QelNpcUnit>().get());
    if (keepsWarehouse && distanceTo(target->node()) <= kNpcReach) return target->ServerId;
  }
  int16_t nearest = 0;
  // Starting at the reach makes `best` the range limit as well: of NPCs at 12, 9 and 7, the first
  // is skipped and the last wins.
  float best = kNpcReach;
  All<QelNpcUnit>([&](const QelNpcUnit& unit) {
    const float distance = distanceTo(unit.node());
    if (!(distance < best) || !unit.Running() || unit.IsHostile() || unit.IsDead) return;
    if (!QelNpcSpecial::IsWarehouse(&unit)) return;
    best = distance;
    nearest = unit.ServerId;
  });
  return nearest;
}

// Runs when the connection scope ends. The cells and the password flag stay as they are, since the
// next successful opening overwrites them.
void QelVipWarehouseScreen::ResetSession() {
  _storageOpen = false;
  _pendingKey.reset();
  _npcSid = 0;
  _expiration = 0;
  Hide();
}

void QelVipWarehouseScreen::Update() {
  if (IsVisible() && _move.DueForCheck()) RequestOpen(_npcSid);
}

// ---- The server's answers

void QelVipWarehouseScreen::HandlePacket(const QelVipWarehousePacket& packet) {
  switch (packet.Opcode) {
    case Sub::Open: return OnOpened(packet);
    case Sub::InvenToStorage:
    case Sub::StorageToInven:
    case Sub::StorageToStorage:
    case Sub::InvenToInven: return ApplyMoveAck(packet);
    case Sub::UseKey: return OnKeyUsed(packet);
    case Sub::Expired: return OnExpired();
    case Sub::SetPassword:
    case Sub::ChangePassword: return OnPasswordSaved(packet);
    case Sub::CheckPassword: return OnPasswordAsked(packet);
    case Sub::CancelPassword:
      if (packet.Ok()) {
        _passwordSet = false;
        QelMsgBus::System("VIP warehouse password removed.");
      }
      return RefreshHeader();
  }
}

void QelVipWarehouseScreen::OnOpened(const QelVipWarehousePacket& packet) {
  constexpr uint8_t kNoKey = 21;
  _move.OnContents();
  // Taken before the result is looked at, so a refusal settles the request too.
  const bool wanted = _opening.TakeUnlessDropped();
  if (!packet.Ok()) {
    // A key waiting for this opening has nothing left to wait for.
    _pendingKey.reset();
    return QelMsgBus::System(packet.Result == kNoKey
                                 ? "No active VIP key. Stand at a warehouse NPC and break a VIP key first."
                                 : "VIP warehouse access denied.");
  }
  _storageOpen = true;
  _passwordSet = packet.PasswordSet;
  _expiration = packet.Expiration;
  // Cells beyond the packet's list are emptied, so no item from an earlier opening lingers.
  for (size_t slot = 0; slot < _items.size(); ++slot)
    _items[slot] = slot < packet.Items.size() ? StoredStacks::AsItem(packet.Items[slot]) : QelItemData();
  if (wanted) Present();
  // The flag is cleared before sending, so a second opening answer does not send the same key
  // again. The key itself stays until OnKeyUsed.
  if (_pendingKey && std::exchange(_pendingKey->breakAfterOpen, false)) SendPendingKey();
}

void QelVipWarehouseScreen::OnKeyUsed(const QelVipWarehousePacket& packet) {
  _pendingKey.reset();
  if (!packet.Ok()) {
    // Makes the next ConfirmBreakKey open the storage before it sends the key.
    if (packet.Result == kNotOpened) _storageOpen = false;
    return QelMsgBus::System(TextFor(kKeyFailTexts, packet.Result, "VIP key could not be used."));
  }
  _expiration = packet.Expiration;
  QelMsgBus::System(fmt::format("VIP key used. Access until {}.", ExpiryText()));
  Refresh();
}

void QelVipWarehouseScreen::OnExpired() {
  _expiration = 0;
  QelMsgBus::System("Your VIP warehouse key has expired.");
  Hide();
}

// The server wants to hear the new password once, so the storage is opened again.
void QelVipWarehouseScreen::OnPasswordSaved(const QelVipWarehousePacket& packet) {
  // Taken on success and refusal alike, because SubmitPassword does nothing while a save is in
  // flight.
  _savingPassword.Take();
  if (packet.Ok()) {
    _storageOpen = false;
    _passwordSet = true;
    QelMsgBus::System("VIP warehouse password saved. Enter it to open again.");
    HidePasswordPrompt();
    RequestOpen(_npcSid);
  } else {
    QelMsgBus::System("Password was rejected. Use 4 different digits, not a sequence.");
  }
  RefreshHeader();
}

void QelVipWarehouseScreen::OnPasswordAsked(const QelVipWarehousePacket& packet) {
  constexpr uint8_t kWrong = 2, kTries = 3;
  _move.OnContents();
  if (!_opening.TakeUnlessDropped()) return;
  // Counts up to 3 are shown as tries, such as 2/3; from 4 on the text says locked. A good result
  // brings the prompt with no message.
  if (packet.Result == kWrong && packet.PasswordFailCount <= kTries)
    QelMsgBus::System(fmt::format("Wrong VIP warehouse password ({}/{}).", packet.PasswordFailCount, kTries));
  else if (packet.Result == kWrong)
    QelMsgBus::System("VIP warehouse password is locked for this session.");
  else if (!packet.Ok())
    QelMsgBus::System("VIP warehouse password failed.");
  ShowPasswordPrompt(Sub::CheckPassword);
}

// ---- The key

bool QelVipWarehouseScreen::TryUseKeyFromBag(int bagIndex, uint32_t itemId) {
  // Any VIP key is claimed here, even one of the wrong kind or with a bad bag index, so no later
  // item check sees it.
  if (!QelVipKeys::IsVipKey(itemId) || !GameClient(Gate::Gameplay)) return false;
  if (itemId != QelVipKeys::Vault30Day)
    QelMsgBus::System("Only the VIP key can be used here.");
  else if (bagIndex >= 0 && bagIndex < QelInventoryLayout::HaveMax)
    Ensure().PromptBreakKey(bagIndex, itemId);
  return true;
}

void QelVipWarehouseScreen::BreakKeyFromWindow() {
  const auto& bag = QelPlayerState::Current().Inventory;
  const auto key = std::ranges::find_if(
      bag, [](const QelItemData& item) { return item.ItemId == QelVipKeys::Vault30Day && item.Count > 0; });
  if (key == bag.end()) return QelMsgBus::System("No VIP key in your inventory.");
  PromptBreakKey(int(key - bag.begin()), key->ItemId);
}

void QelVipWarehouseScreen::ConfirmBreakKey() {
  // Hides the prompt but keeps _pendingKey, which the steps below need; CancelBreakKey clears
  // both.
  HideKeyPrompt();
  if (!GameClient(Gate::Gameplay) || !_pendingKey) return;
  // Looked up again here, as the player may have walked since the prompt appeared.
  const int16_t npcSid = ResolveWarehouseNpcSid();
  if (npcSid == 0) {
    _pendingKey.reset();
    return QelMsgBus::System("Go to a warehouse NPC to break the VIP key.");
  }
  _npcSid = npcSid;
  if (_storageOpen) return SendPendingKey();
  _pendingKey->breakAfterOpen = true;
  RequestOpen(npcSid);
}

void QelVipWarehouseScreen::CancelBreakKey() {
  _pendingKey.reset();
  HideKeyPrompt();
}

void QelVipWarehouseScreen::SendPendingKey() {
  auto* game = GameClient(Gate::Gameplay);
  // _pendingKey survives the send, and OnKeyUsed drops it whatever the answer.
  if (game && _pendingKey && _npcSid != 0)
    return game->SendVipUseVault(_npcSid, _pendingKey->itemId, uint8_t(_pendingKey->bagIndex));
  _pendingKey.reset();
  QelMsgBus::System("Go to a warehouse NPC and open the VIP warehouse first.");
}

// ---- The password

bool QelVipWarehouseScreen::AcceptNewPassword(std::string_view password, std::string_view& error) {
  error = WhatIsWrongWith(password);
  return error.empty();
}

void QelVipWarehouseScreen::SubmitPassword() {
  const std::string password = _pwInput->Value();
  // An existing password is checked for length alone and the server judges the rest. A new one
  // must pass every rule in WhatIsWrongWith.
  const bool entering = _pwOpcode == Sub::CheckPassword;
  std::string_view error = kNotFourDigits;
  if (entering ? password.size() != kPasswordLength : !AcceptNewPassword(password, error))
    return QelMsgBus::System(error);
  auto* game = GameClient(Gate::Gameplay);
  if (!game || _savingPassword.Busy()) return;
  (entering ? _opening : _savingPassword).Begin();
  game->SendVipPassword(_pwOpcode, password);
  // When saving, the prompt stays up until OnPasswordSaved accepts, so a rejected password can be
  // typed again.
  if (entering) HidePasswordPrompt();
}

void QelVipWarehouseScreen::CancelPasswordPrompt() {
  // Without the password the storage stays shut, so a key waiting for it is dropped. Cancelling a
  // set or change leaves the key alone.
  if (_pwOpcode == Sub::CheckPassword) _pendingKey.reset();
  HidePasswordPrompt();
}
