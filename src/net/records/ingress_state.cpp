/*
 * Keeps the latest values from many small server messages in one shared state. The Apply methods
 * take a message's body, or values already read from it, and overwrite the fields concerned; where
 * a code leads the body, it picks the branch. Lengths are checked before fixed groups of fields,
 * so a short message leaves old values or falls back to defaults, depending on the branch. What
 * belongs to the player goes to QelPlayerState, whose Changed is raised after the values are set.
 */
#include "net/records/ingress_state.h"

#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"

namespace {

// As many values as have come, at most the whole table.
void Fill(QelByteBuffer& body, auto&& table) {
  for (auto& value : table) {
    // Values beyond the end of the message keep what they had, and half a value is not read.
    if (!body.Has(sizeof value)) return;
    body.Fields(value);
  }
}

std::vector<std::string> Names(QelByteBuffer& body, size_t count, size_t before = 0) {
  std::vector<std::string> names;
  // Even an empty name takes two bytes, so a row has at least these and the ones skipped before
  // it.
  body.Rows(count, before + 2, [&] {
    body.Skip(before);
    names.push_back(body.Get<std::string>());
  });
  return names;
}

}  // namespace

QelIngressState& QelIngressState::Current() {
  static QelIngressState state;
  return state;
}

void QelIngressState::ApplyVoice(QelByteBuffer& body) {
  const auto sub = body.Opt<uint8_t>();
  if (!body.Has(1)) return;
  if (sub == 1) VoiceStatus = body.Get<uint8_t>();
  if (sub != 3) return;
  const auto count = body.Get<uint8_t>();
  VoiceMutedCount = 0;
  body.Rows(std::min<size_t>(count, VoiceMuted.size()), 3, [&] {
    // Both arrays share the index, and the count grows with each row read, so it never exceeds
    // what has really come.
    body.Fields(VoiceMutedSid[VoiceMutedCount], VoiceMuted[VoiceMutedCount]);
    ++VoiceMutedCount;
  });
}

void QelIngressState::ApplySocial(QelByteBuffer& body) {
  // An entry has at least 3 bytes, two of a name and a flag. Links that aren't sent stay as they
  // are.
  for (size_t i = 0; i < SocialLink.size() && body.Has(3); ++i) {
    SocialLink[i] = body.Get<std::string>();
    SocialInApp[i] = body.Opt<bool>();
  }
}

void QelIngressState::ApplyFlash(QelByteBuffer& body) {
  if (!body.Has(9)) return;
  body.Fields(FlashType, FlashBonus, FlashTime);
  if (FlashType == FlashNone) Flashes.fill({});
  // A flash fills the slot of its own type and leaves the others running; FlashNone ends them all.
  // A type outside the range changes only the three latest values.
  if (FlashType >= FlashDc && FlashType <= FlashWar) Flashes[FlashType] = {true, FlashBonus, FlashTime};
  FlashChanged();
}

void QelIngressState::ClearFlashes() {
  FlashType = FlashNone;
  FlashBonus = FlashTime = 0;
  // Has to be asked before the slots are emptied. Without an active one, listeners aren't called.
  const bool any = std::ranges::any_of(Flashes, &QelFlashSlot::Active);
  Flashes.fill({});
  if (any) FlashChanged();
}

void QelIngressState::ApplyPremiumClan(QelByteBuffer& body) {
  if (!body.Has(1)) return;
  const auto kind = body.Get<uint8_t>();
  // -1 stands for no hours known: for another kind, or when the number is missing.
  ClanPremiumHours = kind == 4 ? body.Opt<int32_t>(-1) : -1;
}

void QelIngressState::ApplyPremiumSwitch(QelByteBuffer& body) {
  if (!body.Has(3)) return;
  const auto type = body.Get<uint8_t>();
  PremiumSwitchResult = body.Get<int16_t>();
  // Only a result of -1 brings a waiting time; any other resets it to 0.
  PremiumSwitchWaitSec = PremiumSwitchResult == -1 ? body.Opt<int16_t>() : 0;
  // The player's premium changes only on a result of 1; the other results are merely kept.
  if (PremiumSwitchResult != 1) return;
  auto& player = QelPlayerState::Current();
  player.PremiumInUse = type;
  player.Changed();
}

void QelIngressState::ApplyCharacterBonus(QelByteBuffer& body) {
  if (!body.Has(1)) return;
  const auto table = [&](uint8_t type) -> std::span<uint16_t> {
    switch (type) {
      case 1: return ServerBonus;
      case 2: return KingBonus;
      case 3: return ClanCapeBonus;
      case 4: return PersonalCapeBonus;
      case 5: return RebirthBonus;
      case 6: return RankBonus;
      case 8: return ItemBonus;
      case 9: return ZoneBonus;
      case 10: return SoulBonus;
      // For a type without a table, such as 7, the empty span makes Fill read nothing.
      default: return {};
    }
  };
  Fill(body, table(body.Get<uint8_t>()));
  QelPlayerState::Current().Changed();
}

void QelIngressState::ApplyExpSeal(QelByteBuffer& body) {
  const auto sub = body.Opt<uint8_t>();
  if (sub == 1) ExpSealActive = body.Opt<uint8_t>() == 1;
  if (sub == 2) ExpSealActive = false;
  // An ended seal needs 2 skipped bytes and 8 for the amount, 10 in all. A started one has the
  // amount first, and the rest of its 16 bytes isn't read. A shorter message changes nothing.
  const bool ended = sub == 3 && body.Has(10), started = sub == 4 && body.Has(16);
  if (!ended && !started) return;
  if (ended) body.Skip(2);
  auto& player = QelPlayerState::Current();
  player.ExpSeal = body.Get<int64_t>();
  // Of the two only one can be true here, so an ended seal also switches the flag off.
  ExpSealActive = started;
  player.Changed();
}

void QelIngressState::ApplyRadozoz(uint8_t type, uint16_t remain) {
  if (type == 2) RadozozRemain = remain;
  if (type == 5) StoneOrChaosTime.Start(remain);
}

void QelIngressState::ApplyMapEvent(QelByteBuffer& body) {
  const auto sub = body.Opt<uint8_t>();
  if (!body.Has(1)) return;
  switch (sub) {
    case 0: {
      const auto count = body.Get<uint8_t>();
      // The count comes from the message, and first() must not be asked for more than the table
      // has.
      return Fill(body, std::span(MonumentNation).first(std::min<size_t>(count, MonumentNation.size())));
    }
    case 9: return body.Fields(BattleSuit);
    case 12: {
      const auto kind = body.Get<uint8_t>();
      if (kind == 1 && body.Has(5)) {
        body.Fields(WarScoreOpen, WarScoreRemain);
        // The raw number is stored as well as the countdown that starts from it.
        WarScoreTime.Start(WarScoreRemain);
      }
      if (kind == 2 && body.Has(8)) body.Fields(WarRizadScore, WarVarevadScore);
      return;
    }
    case 13: {
      uint16_t unused;
      // The unused value is read only to get to the clan behind it.
      if (body.Has(9)) body.Fields(ZozudeServer, ZozudeRizadClan, unused, ZozudeVarevadClan);
      return;
    }
    case 14: {
      const auto kind = body.Get<uint8_t>();
      // If the byte is missing, the old status stays.
      if (kind == 1) WarMapStatus = body.Opt(WarMapStatus);
      if (kind == 2) Fill(body, WarMapPercent);
      return;
    }
    // The byte checked for above hasn't been read yet, so ApplyMadClass starts right behind the
    // sub code.
    case 15: return ApplyMadClass(body);
  }
}

void QelIngressState::ApplySiege(QelByteBuffer& body) {
  if (body.Opt<uint8_t>() != 2 || !body.Has(11)) return;
  uint16_t unused;
  // The order is that of the message; the name has a varying length, so the remaining time can
  // only be reached by reading through it.
  body.Fields(SiegeWarStatus, SiegeClanId, SiegeClanName, unused);
  SiegeRemain = body.Opt<int32_t>();
}

void QelIngressState::ApplyMiningPanel(QelByteBuffer& body) {
  if (body.Opt<uint8_t>() != 17 || !body.Has(1)) return;
  const auto kind = body.Get<uint8_t>();
  if (kind == 1 && body.Has(1)) {
    MiningPanelVisible = body.Get<bool>();
    // Hiding the panel also clears the name, so the next showing can't start with an old one.
    MiningItemName = MiningPanelVisible ? body.Opt<std::string>() : "";
  }
  if (kind == 2 && body.Has(5)) body.Fields(MiningFoundItem, MiningFoundType);
}

void QelIngressState::ApplyLootOptions(QelByteBuffer& body) {
  Fill(body, LootFilter);
  LootGoldMin = body.Opt<int32_t>();
  // The list is replaced, not extended: a message that ends before the count leaves it empty. At
  // most 64 entries are taken, whatever the count says.
  LootBlacklist.clear();
  const auto count = body.Opt<uint32_t>();
  body.Rows(std::min(count, 64u), 4, [&] { LootBlacklist.push_back(body.Get<uint32_t>()); });
}

void QelIngressState::ApplyGamble(QelByteBuffer& body) {
  constexpr size_t kMostUsers = 4096;
  const auto sub = body.Opt<uint8_t>();
  if (sub == 1) {
    // Both the start and the end of a round empty the list of users. The remaining time is touched
    // only by a start, and only if it was sent.
    GambleUsers.clear();
    GambleActive = body.Opt<bool>();
    GambleName = GambleActive ? body.Opt<std::string>() : "";
    if (GambleActive) GambleRemain = body.Opt(GambleRemain);
    return;
  }
  if (sub < 2 || sub > 4 || !body.Has(2)) return;
  const auto takeName = [&] {
    auto name = body.Get<std::string>();
    // Three bytes follow a name except in a removal (4). They must be skipped, or the next name of
    // a full list (2) would start in the wrong place.
    if (sub != 4 && body.Has(3)) body.Skip(3);
    return name;
  };
  if (sub == 2) {
    GambleUsers.clear();
    body.Rows(body.Get<uint16_t>(), 2, [&] { GambleUsers.push_back(takeName()); });
    // Empty names are removed afterwards, since their rows still had to be read to reach the next.
    std::erase(GambleUsers, "");
  } else if (const auto name = takeName(); !name.empty()) {
    const auto there = std::ranges::find(GambleUsers, name);
    // An addition is ignored if the name is there already or the list has 4096 users.
    if (sub == 3 && there == GambleUsers.end() && GambleUsers.size() < kMostUsers) GambleUsers.push_back(name);
    if (sub == 4 && there != GambleUsers.end()) GambleUsers.erase(there);
  }
}

void QelIngressState::ApplyVanguard(QelByteBuffer& body) {
  const auto sub = body.Opt<uint8_t>();
  if (!body.Has(1)) return;
  if (sub == 1) VanguardInvite = body.Get<uint8_t>() == 1;
  if (sub != 2) return;
  // Cleared before the kind is known, so a kind other than 1 or 2 leaves no names.
  VanguardNames.clear();
  const auto kind = body.Get<uint8_t>();
  if (kind == 2) VanguardNames = Names(body, body.Opt<uint16_t>(), 12);  // each behind its place
  if (kind == 1) VanguardNames = Names(body, body.Opt<uint8_t>());
}

void QelIngressState::ApplyPoll(QelByteBuffer& body) {
  const auto sub = body.Opt<uint8_t>();
  if (sub == 1 && body.Has(4)) {
    PollIndex = body.Get<uint32_t>();
    PollQuestion = body.Opt<std::string>();
    PollAnswers.clear();
    body.Rows(body.Opt<uint8_t>(), 3, [&] {
      PollAnswers.push_back(body.Get<std::string>());
      // The byte behind each answer isn't kept, but has to be passed to reach the next answer.
      body.Opt<uint8_t>();
    });
    if (!PollQuestion.empty()) QelMsgBus::System(PollQuestion);
  }
  // Closing takes a 1 behind the code. PollIndex stays at the last poll.
  if (sub == 2 && body.Opt<uint8_t>() == 1) {
    PollQuestion.clear();
    PollAnswers.clear();
  }
}

void QelIngressState::ApplyAchieve(QelByteBuffer& body) {
  switch (body.Opt<uint8_t>()) {
    case 1:
    case 5:
    case 8: TimedQuestId = body.Opt(TimedQuestId); return;
    case 6:
    case 7:
      if (body.Has(4)) body.Fields(TimedQuestId);
      return;
    case 4:
      if (body.Has(20))
        body.Fields(AchievePlayTime, AchieveMonsterKills, AchieveUserKills, AchieveDeaths, AchievePoints);
      return;
    case 9:
      if (!body.Has(7)) return;
      // The 3 skipped bytes and the two counts make up the 7 checked for.
      body.Skip(3);
      body.Fields(TimedCount1, TimedCount2);
  }
}

bool QelIngressState::ApplyAuthority(int16_t sid, uint8_t authority) {
  auto& player = QelPlayerState::Current();
  // The message can be about another unit; false tells the caller that it wasn't the player, and
  // nothing has changed.
  if (sid != player.SocketId) return false;
  player.Authority = authority;
  player.Changed();
  return true;
}
