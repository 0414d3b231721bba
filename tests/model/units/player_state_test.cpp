/*
 * Drives a player's state with the server's messages and compares what is heard with what is
 * stored. Watched writes its events and the chat lines into one string, so their order is tested
 * along with their number. Each case starts from the full record made by Ada(), applies a few
 * messages and then inspects the fields. A second test follows a character from the selection hall
 * through its first record to the next character.
 */
#include "model/units/player_state.h"

#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"
#include "model/zones/enter_game_context.h"
#include "net/records/character_records.h"
#include "net/records/game_scope.h"
#include "net/records/item_change_records.h"
#include "net/records/my_info_packet.h"

namespace {

// The starting point for the numbers below: 100 of 100 health and mana, 500 coins and national
// points, every stat at 50, 9 free stat points, 2 free skill points, and 59 in skill category 3 at
// level 60.
QelMyInfoPacket Ada() {
  QelMyInfoPacket info{
      .SocketId = 7, .Name = "Ada", .Nation = 1, .ClassId = 108, .Level = 60, .BonusPoints = 9, .ExpNext = 1000};
  info.HpMax = info.Hp = info.MpMax = info.Mp = 100;
  info.Stat = {50, 50, 50, 50, 50};
  info.Skills = {2, 0, 0, 59};
  info.Gold = info.Loyalty = 500;
  info.Equipped[QelInventoryLayout::Head].ItemId = 1;
  return info;
}

QelHpMpChangePacket Points(int32_t current, int32_t damage = 0) {
  return {.Max = 100, .Current = current, .Damage = damage};
}

// A character and all that is heard of it: its events, and the lines for the player.
struct Watched : QelPlayerState {
  std::string heard;
  // The listeners write to this object, so their tokens are kept as members and end with it.
  std::vector<Token> tokens;
  Watched() {
    // The pairs hold references, so the listeners are added to the player's own events and not to
    // copies.
    const std::pair<Event<>&, const char*> events[] = {{Changed, "changed "},
                                                       {Died, "died "},
                                                       {Revived, "revived "},
                                                       {OnFullRecord, "full "},
                                                       {OnLevelUp, "levelup "}};
    for (const auto& [event, name] : events) tokens.push_back(event.Listen([this, name = name] { heard += name; }));
    tokens.push_back(
        QelMsgBus::OnMsgOutput.Listen([this](const QelMsgBus::Line& line) { heard += "'" + line.Text + "' "; }));
  }
};

}  // namespace

TEST_CASE("what the server's messages make of the character") {
  using P = Watched;
  // The heard text must match exactly, so a superfluous event fails a case just as a missing one
  // does.
  struct {
    const char* what;
    std::function<void(P&)> messages;
    std::string heard;
    std::function<bool(const P&)> then;
  } cases[] = {
      {"damage and healing",
       [](P& p) {
         p.ApplyHp(Points(60));
         // The stated damage of 30 is reported, though health fell by just 10. Without one the
         // difference counts: 100 to 60 gives 40, and 50 to 70 gives 20 recovered.
         p.ApplyHp(Points(50, 30));
         p.ApplyHp(Points(70));
       },
       "'40 HP Damage' changed '30 HP Damage' changed '20 HP Recovered' changed ",
       [](const P& p) { return p.HpRatio() == 0.7f; }},
      {"mana",
       [](P& p) {
         p.ApplyMp(Points(60));
         // Running out of mana must not count as death.
         p.ApplyMp(Points(0));
         p.ApplyMp(Points(1));
       },
       "'40 SP Used' changed '60 SP Used' changed '1 SP Recovered' changed ",
       [](const P& p) { return p.Mp == 1 && !p.IsDead; }},
      {"only a new maximum",
       [](P& p) {
         // A Current of -1 leaves the points alone. The maximum is cut to 32767, and lowering the
         // mana maximum to 80 pulls the 100 points down with it, without a chat line.
         p.ApplyHp({.Max = 40000, .Current = -1});
         p.ApplyMp({.Max = 80, .Current = -1});
       },
       "changed changed ", [](const P& p) { return p.HpMax == 32767 && p.Hp == 100 && p.Mp == 80; }},
      {"more than the maximum doesn't last",
       [](P& p) {
         p.Mp = 150;
         // Even a message about health brings excess mana back to its maximum: 150 becomes 100. A
         // Max of 0 carries no new value.
         p.ApplyHp({.Max = 0, .Current = -1});
       },
       "changed ", [](const P& p) { return p.MpMax == 100 && p.Mp == 100; }},
      {"death comes once",
       [](P& p) {
         // The fatal blow prints no damage line. The second zero is a change but no second death,
         // and MarkDead on a dead character is silent.
         p.ApplyHp(Points(0));
         p.ApplyHp(Points(0));
         p.MarkDead();
       },
       "changed died changed ", [](const P& p) { return p.IsDead; }},
      {"healed back to life",
       [](P& p) {
         p.ApplyHp(Points(0));
         p.ApplyHp(Points(5));
       },
       "changed died changed revived ", [](const P& p) { return !p.IsDead; }},
      {"who asked to live again waits for the answer",
       [](P& p) {
         p.ApplyHp(Points(0));
         // While the request is open, points above zero don't revive by themselves. ClearDead
         // brings the answer, which ends both the death and the request.
         p.Reviving.Begin();
         p.ApplyHp(Points(5));
         p.ClearDead();
       },
       "changed died changed changed revived ", [](const P& p) { return !p.IsDead && !p.Reviving.Busy(); }},
      {"who asked in vain lives with the points that came meanwhile",
       [](P& p) {
         p.ApplyHp(Points(0));
         p.Reviving.Begin();
         p.ApplyHp(Points(5));
         // Lets the open request run out. The 5 points that arrived in the meantime then revive
         // the character.
         OnRequestsWait(10);
       },
       "changed died changed changed revived ", [](const P& p) { return !p.IsDead; }},
      {"a full record ends a death, or confirms it",
       [](P& p) {
         p.MarkDead();
         auto info = Ada();
         // A record with no health keeps the character dead without a second "died"; the next one,
         // with 100, revives.
         info.Hp = 0;
         p.ApplyMyInfo(info);
         p.ApplyMyInfo(Ada());
       },
       "changed died full changed full changed revived ", [](const P& p) { return !p.IsDead; }},
      {"experience",
       [](P& p) {
         // The values need more than 32 signed bits, and so does the difference: 1 - 4,294,967,291
         // is a loss of 4,294,967,290. The jackpot message leaves the experience as it is and
         // raises no event.
         p.ApplyExp({QelExpChangeOpcode::Change, 4294967291});
         p.ApplyExp({QelExpChangeOpcode::Change, 1});
         p.ApplyExp({QelExpChangeOpcode::Jackpot, 5});
       },
       "changed 'Earned 4,294,967,291 Experience Points' changed 'Lost 4,294,967,290 Experience Points' ",
       [](const P& p) { return p.Exp == 1; }},
      {"levels of the own character",
       [](P& p) {
         // The same level again is a change but no level up, and the message for unit 8 is
         // ignored. In the third one 300 bonus points are cut to 255, the needed experience is
         // raised to at least 1, and the mana maximum, which isn't given, stays.
         p.ApplyLevelChange({.SocketId = 7, .Level = 60});
         p.ApplyLevelChange({.SocketId = 8, .Level = 70});
         p.ApplyLevelChange({.SocketId = 7,
                             .Level = 61,
                             .HasSelfBlock = true,
                             .BonusPoints = 300,
                             .ExpNext = 0,
                             .HpMax = 200,
                             .Hp = 200});
       },
       "changed changed 'Level up! You are now level 61.' levelup ",
       [](const P& p) {
         return p.Level == 61 && p.BonusPoints == 255 && p.ExpNext == 1 && p.Hp == 200 && p.MpMax == 100;
       }},
      {"national points, and what only looks like them",
       [](P& p) {
         p.ApplyLoyalty({.Type = QelLoyaltyChangePacket::NationalPoints, .Loyalty = 510});
         // The other two kinds raise a change but print no national points. The record's 512 is
         // then compared with 510, and its line comes before the record's events.
         p.ApplyLoyalty({.Type = QelLoyaltyChangePacket::MannerPoints, .Loyalty = 5});
         p.ApplyLoyalty({.Type = QelLoyaltyChangePacket::ClanRace, .ClanAmount = 5});
         auto info = Ada();
         info.Loyalty = 512;
         p.ApplyMyInfo(info);
       },
       "changed 'National Points gained: 10' changed changed 'National Points gained: 2' full changed ",
       [](const P& p) { return p.Loyalty == 512 && p.MannerPoint == 0; }},
      {"coins and balances",
       [](P& p) {
         p.ApplyGold(520);
         // Losing coins prints nothing.
         p.ApplyGold(20);
         p.ApplyCashChange(5, 0);
         // The arguments are new balances and not amounts: 5 to 1 is a loss of 4, and 0 to 2 a
         // gain.
         p.ApplyCashChange(1, 2);
       },
       "changed 'You gained 20 Coins.' changed changed 'Received 5 tovrik cash.' changed 'Lost 4 tovrik cash.' "
       "'Received 2 tl balance.' ",
       [](const P& p) { return p.Gold == 20; }},
      {"stat points",
       [](P& p) {
         // The first reply costs one point, 9 to 8, and its 300 is stored as 255. The second
         // raises two stats by 3 and 1, which costs 4 more and leaves 4. The refusal and the reply
         // without stats cost nothing.
         p.ApplyPointChange({.SetType = 1, .Result = 1, .Type = 3, .NewStat = 300});
         p.ApplyPointChange({.SetType = 2, .Result = 1, .HasAll = true, .AllStats = {53, 51, 255, 50, 50}});
         p.ApplyPointChange({.SetType = 1, .Result = 3});
         p.ApplyPointChange({.SetType = 2, .Result = 1});  // cut short
       },
       "changed changed 'No free stat points remaining!' changed changed ",
       [](const P& p) { return p.Str == 53 && p.Dex == 255 && p.Cha == 50 && p.BonusPoints == 4; }},
      {"a skill point is spent at once, and given back when refused",
       [](P& p) {
         // Category 3 goes from 59 to 60, which is the level, so the next attempt fails, as does a
         // category that doesn't exist. The refusal carries the old value 59, and the free point
         // comes back with it. A refusal without a category changes nothing.
         CHECK(p.TrySpendSkillPointLocal(3));
         CHECK_FALSE(p.TrySpendSkillPointLocal(3));  // as many as levels
         CHECK_FALSE(p.TrySpendSkillPointLocal(9));
         p.ApplySkillPtChangeFail({.SetType = 1, .Result = 3, .Type = 3, .HasCategory = true, .Value = 59});
         p.ApplySkillPtChangeFail({.SetType = 1, .Result = 1});
       },
       "changed changed ", [](const P& p) { return p.Skills[0] == 2 && p.Skills[3] == 59; }},
      {"all points back",
       [](P& p) {
         p.ApplyAllPointChange({.Result = 1, .Gold = 9, .HasAll = true, .Str = 300, .BonusPoints = 10});
         // The arguments are the result, the coins left and the free skill points. Success empties
         // the categories; a result of 0 leaves everything untouched.
         p.ApplyAllSkillPtChange(1, 8, 70);
         p.ApplyAllSkillPtChange(0, 0, 0);
       },
       "changed changed ",
       [](const P& p) {
         return p.Gold == 8 && p.Str == 255 && p.BonusPoints == 10 && p.Skills[0] == 70 && p.Skills[3] == 0;
       }},
      {"what a moved item changes",
       [](P& p) {
         // Values out of range are cut: attack to 32767, the stat bonus to 255, a negative
         // resistance to 0. The lower maximum pulls health down to 50, and a mana maximum that
         // isn't given leaves the old one.
         QelItemMoveResult stats{
             .HasStats = true, .HpMaxInt = 50, .AttackInt = 40000, .StatDelta = {300}, .Resistance = {-1, 2}};
         p.ApplyItemMoveStats(stats);
       },
       "changed ",
       [](const P& p) {
         return p.Hp == 50 && p.MpMax == 100 && p.Attack == 32767 && p.StrItem == 255 && p.ResistFire == 0 &&
                p.ResistCold == 2;
       }},
      {"a clan founded and left",
       [](P& p) {
         p.ApplyClanCreated(9, "KL", 5, 1);
         p.CapeId = 3;
         p.MarkVersion = 2;
         // Leaving clears all that belongs to the clan, cape and mark included, but not the coins,
         // which stay at the 1 set on founding.
         p.ApplyClanLeft();
       },
       "changed changed ",
       [](const P& p) {
         return p.TovriksId == 0 && p.TovriksName.empty() && p.Fame == 0 && p.CapeId == 0 && p.MarkVersion == 0 &&
                p.Gold == 1;
       }},
      {"the premium in use counts, else the first",
       [](P& p) {
         p.ApplyPremiumInfo({{3, 30}, {5, 50}}, 5);
         CHECK(p.PremiumTime == 50);
         // Type 0 names none in use, so the first entry counts, with its 30.
         p.ApplyPremiumInfo({{3, 30}, {5, 50}}, 0);
       },
       "changed changed ", [](const P& p) { return p.PremiumType == 3 && p.PremiumTime == 30; }},
  };
  for (const auto& [what, messages, heard, then] : cases) {
    CAPTURE(what);
    Watched player;
    player.ApplyMyInfo(Ada());
    // The record's own events don't belong to the case.
    player.heard.clear();
    messages(player);
    CHECK(player.heard == heard);
    CHECK(then(player));
  }
}

TEST_CASE("a character takes over the model") {
  Watched player;
  // The own number isn't known yet, so this death can only be noted. The record with SocketId 7
  // settles it below, and "died" follows its events.
  player.NoteUnresolvedDeath(7);  // whoever that is
  QelEnterGameContext context{.NationId = 2, .CharacterName = "Bo", .SpawnX = 5};
  QelCharSelectInfo selected{.Name = "Ada", .Race = 1, .ClassId = 108, .Level = 60, .Zone = 1};
  // The hall numbers its equipment in its own way: place 0 is the head and place 7 the shoes.
  selected.Equips[0] = {11, 500};
  selected.Equips[7] = {12, 600};
  // With nothing selected, name and nation come from the context; a selected character goes before
  // it.
  player.SeedFromEnterGame(context, {});
  CHECK(player.Name == "Bo");
  CHECK(player.NationLabel() == "Varevad");
  player.SeedFromEnterGame(context, selected);
  CHECK(player.Name == "Ada");
  CHECK(player.NationLabel() == "Rizad");
  CHECK(player.ClassLabel() == "Penetrator");
  CHECK(player.Equipped[QelInventoryLayout::Shoes].ItemId == 12);
  // Hiding the helmet changes what is shown, not what is worn.
  player.HideHelmet = true;
  CHECK(player.VisualEquipped()[QelInventoryLayout::Head].IsEmpty());
  CHECK(player.Equipped[QelInventoryLayout::Head].ItemId == 11);

  player.heard.clear();
  player.ApplyGold(100);  // the first amount is nothing gained
  player.ApplyMyInfo(Ada());
  CHECK(player.heard == "changed full changed died ");

  // What the hall knows is older than that record.
  const auto level = player.Level;
  selected.Level = 3;
  player.SeedFromEnterGame(context, selected);
  CHECK(player.Level == level);
  CHECK(player.Equipped[QelInventoryLayout::Shoes].ItemId != 12);

  // The next one dies before it is known, too, but that was another unit.
  OnScopeEnded(GameScope::Character);
  player.SocketId = QelSocketId::None;
  player.NoteUnresolvedDeath(8);
  player.heard.clear();
  player.ApplyGold(1000);
  player.ApplyMyInfo(Ada());
  CHECK(player.heard == "changed full changed revived ");
}
