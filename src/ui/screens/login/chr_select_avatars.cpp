/*
 * Seats the characters' bodies in the hall and lets the chosen one get up before the game is
 * entered. Both ways of showing them start with PrepareNation, which clears the former bodies, and
 * then call SpawnSlot for each seat that has an id; the Step spreads this over frames. Seat, id
 * and character belong together by index. _slots remembers the seated bodies for BeginEnterGame,
 * and Clear ends a running entry and removes them.
 */
#include "ui/screens/login/chr_select_avatars.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "kit/engine.h"
#include "ui/core/screen_fade.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/body/glb_albedo.h"
#include "world/avatar/dress/player_equip_applier.h"

QelChrSelectAvatars::Ids QelChrSelectAvatars::PlaceholderIds(int nation) {
  // The empty id in the middle leaves that seat free.
  return nation == 1 ? Ids{"ka_at_wa", "", "ka_tu_rog"} : Ids{"el_rm_wa", "", "el_rf_rog"};
}

bool QelChrSelectAvatars::PrepareNation(int nation, const Seats& seats, Ids& ids) {
  node().SetActive(true);
  // Comes before the test of the seats, so the former bodies go even when nothing new can be
  // shown.
  Clear();
  if (std::ranges::none_of(seats, [](const Ref<Node>& seat) { return bool(seat); })) {
    LogWarning("[ChrAvatar] No slot anchors — throne prefab missing Slots?");
    return false;
  }
  // Only a list without entries is replaced. Three empty ids mean an account without characters
  // and seat nobody.
  if (ids.empty()) ids = PlaceholderIds(nation);
  return true;
}

void QelChrSelectAvatars::ShowForNation(int nation, const Seats& seats, Ids ids,
                                        std::span<const QelCharSelectInfo> chars) {
  if (!PrepareNation(nation, seats, ids)) return;
  for (size_t i = 0; i < std::min(ids.size(), seats.size()); ++i)
    if (seats[i] && !ids[i].empty()) SpawnSlot(*seats[i], i, ids[i], i < chars.size() ? &chars[i] : nullptr);
}

// The lists are taken by value, since the Step runs on after the caller's own may have changed.
Step QelChrSelectAvatars::CoShowForNation(int nation, Seats seats, Ids ids, std::vector<QelCharSelectInfo> chars) {
  if (!PrepareNation(nation, seats, ids)) co_return;
  for (size_t i = 0; i < std::min(ids.size(), seats.size()); ++i) {
    if (ids[i].empty()) continue;
    co_await QelGlbAlbedo::CoReadTextures(std::string(QelChrBody::SelectStemForAvatar(ids[i])));
    // The seat is tested after the wait, because the hall may have gone while the textures were
    // read.
    if (seats[i]) SpawnSlot(*seats[i], i, ids[i], i < chars.size() ? &chars[i] : nullptr);
    co_await NextFrame();
  }
}

void QelChrSelectAvatars::SpawnSlot(Node& seat, size_t slot, const std::string& avatarId,
                                    const QelCharSelectInfo* character) {
  const auto body = QelChrBody::InstantiateSelect(avatarId, &seat);
  if (!body) return LogWarning("[ChrAvatar] Missing node character '{}'", avatarId);
  body->SetName(fmt::format("Avatar_{}_{}", slot, avatarId));
  body->SetPos(Vec3(0));
  body->SetRot(Quat(1, 0, 0, 0));
  body->SetScale(Vec3(1));

  QelPlayerEquipApplier::ApplyNativeRaceBase(*body, avatarId);
  // Without a character there is no equipment to show, and face and hair stay as the body has
  // them.
  if (character) {
    QelPlayerEquipApplier::ApplyHandPlugs(*body, avatarId, character->Equips, true);
    QelPlayerEquipApplier::ApplyFaceHair(*body, avatarId, character->Face, character->Hair);
  } else {
    QelPlayerEquipApplier::ApplyHandPlugs(*body, avatarId, {}, true);
  }

  auto& avatar = body->Need<QelChrSelectAvatar>();
  avatar.BindAvatarId(avatarId);
  avatar.ApplyRenderAlways();
  avatar.PlayDummy();
  _slots[slot] = avatar;
}

void QelChrSelectAvatars::BeginEnterGame(int slot, std::function<void()> onBlack) {
  if (_entered) return;
  const auto seat = size_t(std::clamp(slot, 0, 2));
  // With nobody in the seat there is nothing to wait for: the call comes at once, without a fade.
  // Slots outside 0 to 2 are moved to the nearest seat.
  if (!_slots[seat]) return onBlack();
  // Stays set after the call too, until Clear; a second entry needs the bodies to be shown anew.
  _entered = true;
  _entering = Start(*this, CoEnterGame(seat, std::move(onBlack)));
}

Step QelChrSelectAvatars::CoEnterGame(size_t slot, std::function<void()> onBlack) {
  auto& fade = QelScreenFade::Ensure();
  const double latest = Clock::Game() + 3.2;
  _slots[slot]->PlaySelected();
  fade.FadeToBlack(1.6f);
  // Waits for both the black screen and the end of the animation, but not past the limit: an
  // animation of length 5 is cut off at 3.2.
  while (Clock::Game() < latest && !(fade.IsBlack() && _slots[slot]->IsAnimationFinished("Selected")))
    co_await NextFrame();
  // The limit can pass before the fade is done. The extra frame lets the black appear before
  // onBlack runs.
  if (!fade.IsBlack()) {
    fade.SnapBlack();
    co_await NextFrame();
  }
  onBlack();
}

void QelChrSelectAvatars::Clear() {
  // Stopped before the bodies go, because CoEnterGame asks its body for the animation's state in
  // each frame.
  _entering.Stop();
  _entered = false;
  for (auto& avatar : _slots)
    if (avatar) Destroy(avatar->node());
}

void QelChrSelectAvatars::HideIfPresent() {
  auto* avatars = Instance();
  if (!avatars) return;
  avatars->Clear();
  avatars->node().SetActive(false);
}
