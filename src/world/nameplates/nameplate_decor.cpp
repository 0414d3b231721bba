// What a nameplate shows beside the name: the rules, without any element of the interface.
#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/zone_rows.h"
#include "engine/base/log.h"
#include "model/social/king_title_registry.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "net/game_client/clan_mark_cache.h"
#include "net/session/net_session.h"
#include "world/avatar/remote/other_player.h"
#include "world/nameplates/name_symbols.h"
#include "world/nameplates/nameplate.h"

// The same of the own character and of another player. An NPC has none of it.
struct QelNameplate::Facts {
  int16_t clanId = 0;
  uint8_t duty = 0;
  uint8_t clanRank = 0;
  // 0 stands for an unknown version. ReadFacts sets it so for a unit without a clan, RequestMarks
  // may fill it from the cache, and AddClan asks for no sprite while it is 0.
  uint16_t clanMarkVersion = 0;
  int16_t clanSymbol = 0;
  int16_t personalSymbol = 0;
  uint8_t rank = 0;
  uint8_t level = 0;
  uint32_t playerId = 0;
  uint16_t userMarkVersion = 0;
  uint8_t capeType = 0;
  bool novice = false;
  // Set in ReadFacts alone, from the party's own list, since neither Of() knows it.
  bool inParty = false;
  bool partyLeader = false;
  QelNameplateContent::Line tag;

  static Facts Of(const QelPlayerState&);
  static Facts Of(const QelOtherPlayer&);
  int LoyaltySymbol() const;
};

namespace {

constexpr uint8_t kClanLeader = 1;
constexpr uint8_t kViceLeader = 2;

// An alpha of 0 counts as opaque, so a colour sent without alpha still shows: 0x00FF8000 gives
// full orange, while an alpha of 128 gives about 0.5.
Color TagColor(uint8_t r, uint8_t g, uint8_t b, uint8_t a) { return Rgb(r << 16 | g << 8 | b, a ? a / 255.f : 1); }

// Only a zone's row can forbid something. While the zone is 0, the database isn't there or it has
// no such row, the answer is yes.
bool ZoneShows(bool TABLE_ZONES::*flag) {
  const uint8_t zoneId = QelPlayerState::Current().Zone;
  const CGameDatabase* db = zoneId != 0 ? QelGameDatabaseLoader::Db() : nullptr;
  const TABLE_ZONES* zone = db ? db->m_ZonesArray.Find(zoneId) : nullptr;
  return !zone || zone->*flag;
}

void WarnOfMissingArt(int symbolId) {
  static std::set<int> checked;
  // insert() reports false for an id that is already in the set, so each symbol is looked up and
  // warned of once per run, however often the texts are refreshed.
  if (symbolId < 1 || !checked.insert(symbolId).second) return;
  if (const std::string source = QelNameSymbols::ArtSource(symbolId); source != "art")
    LogWarning("[Nameplate] loyalty symbol id={0} has no own art → {1} (add UI/NameSymbols/s_0_{0}_0 or an alias)",
               symbolId, source);
}

}  // namespace

QelNameplate::Facts QelNameplate::Facts::Of(const QelPlayerState& player) {
  // Each cast keeps the lowest byte after the shift: 0x80FF4020 is taken apart into alpha 0x80,
  // red 0xFF, green 0x40 and blue 0x20.
  const uint32_t argb = player.TagColorArgb;
  return {.clanId = player.TovriksId,
          .duty = player.Fame,
          .clanRank = player.TovriksRank,
          .clanMarkVersion = uint16_t(player.MarkVersion),
          .clanSymbol = player.TovriksSymbol,
          .personalSymbol = player.PersonalSymbol,
          .rank = player.Rank,
          .level = player.Level,
          .playerId = player.PlayerId,
          .userMarkVersion = player.UserMarkVersion,
          .capeType = player.CapeType,
          .novice = player.IsChicken,
          .tag = {player.Tag, TagColor(uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb), uint8_t(argb >> 24))}};
}

QelNameplate::Facts QelNameplate::Facts::Of(const QelOtherPlayer& body) {
  return {.clanId = body.TovriksId,
          .duty = body.Fame,
          .clanRank = body.TovriksRank(),
          .clanMarkVersion = uint16_t(body.ClanMarkVersion),
          .clanSymbol = body.TovriksRankSymbol,
          .personalSymbol = body.PersonalRankSymbol,
          .rank = body.Rank,
          .level = body.Level,
          .playerId = body.PlayerId,
          .userMarkVersion = body.PlayerMarkVersion,
          .capeType = body.CapeType(),
          .novice = body.IsChicken,
          .partyLeader = body.PartyLeader,
          .tag = {body.Tag, TagColor(body.TagR, body.TagG, body.TagB, body.TagA)}};
}

// Works from the symbols as ReadFacts left them, so one that came from the party list counts too.
int QelNameplate::Facts::LoyaltySymbol() const {
  if (!ZoneShows(&TABLE_ZONES::bShowLoyaltySymbol)) return 0;
  return QelNameplateRenderFont::GetLoyaltySymbolRank(personalSymbol, clanSymbol);
}

// An NPC gets the defaults, which switch off all that depends on a clan, rank or mark. So does a
// player whose node has no QelOtherPlayer, but the party list may still add to those.
QelNameplate::Facts QelNameplate::ReadFacts() const {
  if (_kind == Kind::Npc) return {};
  Facts facts;
  if (_kind == Kind::LocalPlayer)
    facts = Facts::Of(QelPlayerState::Current());
  else if (const auto body = node().Get<QelOtherPlayer>())
    facts = Facts::Of(*body);
  if (facts.clanId < 1) facts.clanMarkVersion = 0;
  // Socket id 0 means that none is assigned, so it isn't looked up. For a member the list's word
  // on who leads replaces what the body says.
  if (const QelPartyMember* member = _socketId != 0 ? QelPartyState::Current().Find(_socketId) : nullptr) {
    facts.inParty = true;
    facts.partyLeader = member->IsLeader;
    // The list only fills a gap: a symbol of 1 or more that the unit brought itself stays.
    if (facts.personalSymbol < 1 && member->PersonalSymbol >= 1) facts.personalSymbol = member->PersonalSymbol;
  }
  return facts;
}

void QelNameplate::ApplyTexts() {
  Facts facts = ReadFacts();
  // Later rules win: a novice in the party gets ColorChicken, not ColorParty. The own character
  // starts from its stored colour, the others from ResolveBaseColor().
  Color color = _kind == Kind::LocalPlayer ? _color : ResolveBaseColor();
  if (facts.inParty) color = ColorParty;
  if (facts.novice) color = ColorChicken;
  // The whole content is replaced, so whatever isn't set again below disappears from the plate.
  // That is why the early returns need no clearing.
  _content = {.name = {_displayName, color}};
  _panelStale = true;
  // Must come before AddClan and AddSymbols, because it may fill in the clan mark's version in the
  // facts that they read. It also runs for the reduced tier, which shows no marks itself.
  RequestMarks(facts);
  if (_lodTier == TierReduced) return;
  _content.info = _info;
  if (_kind == Kind::Npc) return;
  _content.tag = facts.tag;
  if (ShowsClan(facts)) AddClan(facts);
  AddSymbols(facts);
  LogSignature(facts);
}

bool QelNameplate::ShowsClan(const Facts& facts) const { return facts.clanId >= 1 && !_clanName.empty(); }

void QelNameplate::RequestMarks(Facts& facts) const {
  auto& marks = QelClanMarkCache::Current();
  QelGameClient* client = GameClient(Gate::Connected);
  if (ShowsClan(facts)) {
    const auto* stored = marks.TryGetClan(uint16_t(facts.clanId));
    // With version 0 and a stored mark of version 7, both the request here and the sprite lookup
    // in AddClan use 7. Without a stored mark it stays 0.
    if (facts.clanMarkVersion == 0 && stored) facts.clanMarkVersion = stored->MarkVersion;
    marks.EnsureClan(client, uint16_t(facts.clanId), facts.clanMarkVersion);
  }
  // A user mark has no such fallback: without a version nothing is requested, and AddSymbols shows
  // none.
  if (facts.playerId != 0 && facts.userMarkVersion != 0)
    marks.EnsurePlayer(client, facts.playerId, facts.userMarkVersion);
}

void QelNameplate::AddClan(const Facts& facts) {
  // A name that brings its own bracket is left alone: "Wolves" becomes "<Wolves>", but "[Wolves]"
  // stays as it is.
  const bool bracketed = _clanName.starts_with('<') || _clanName.starts_with('[');
  _content.clan = {bracketed ? _clanName : "<" + _clanName + ">", ColorClan};
  if (facts.clanMarkVersion != 0)
    _content.clanMark = QelClanMarkCache::Current().TryGetClanSprite(uint16_t(facts.clanId), facts.clanMarkVersion);
  // Only the line under the name depends on this; the clan's name and mark are already set.
  if (QelSettings::HideLeaderMark || !ZoneShows(&TABLE_ZONES::bShowClanLeaderOrAssistanceLine)) return;
  if (facts.duty == kClanLeader) _content.leaderLine = LeaderLineColor;
  if (facts.duty == kViceLeader) _content.leaderLine = ViceLineColor;
}

void QelNameplate::AddSymbols(const Facts& facts) {
  _content.novice = facts.novice;
  _content.partyLeader = facts.partyLeader && !QelSettings::HideLeaderMark;
  if (QelNameplateRenderFont::IsGoldTovrik(facts.level, facts.userMarkVersion, facts.capeType))
    _content.dragonSymbol = QelNameSymbols::NoobDragonId(_nation);
  if (facts.rank > 0 && ZoneShows(&TABLE_ZONES::bShowLoyaltySymbol)) {
    _content.emblemNation = _nation;
    // Ranks count from 1 and frames from 0, and a rank beyond the last frame is held there: with 5
    // frames, rank 2 begins at frame 1 and rank 9 at frame 4.
    _content.emblemFrame = std::min<int>(QelNameSymbols::RaceFrameCount(_nation), facts.rank) - 1;
  }

  // Hides just what follows. The novice and party leader icons, the dragon and the nation's emblem
  // were set above and stay on a hostile player too.
  if (QelSettings::HideEnemyMark && _kind != Kind::LocalPlayer && IsHostileDisplay()) return;
  _content.loyaltySymbol = facts.LoyaltySymbol();
  if (facts.playerId != 0 && facts.userMarkVersion != 0)
    _content.userMark = QelClanMarkCache::Current().TryGetPlayerSprite(facts.playerId, facts.userMarkVersion);
  if (QelKingTitleRegistry::IsKing(_displayName, _nation))
    _content.kingSymbol = QelNameSymbols::NationEmblemId(_nation);
  if (QelNameplateRenderFont::IsCswOwner(facts.clanRank)) _content.castleSymbol = QelNameSymbols::CswOwnerId;
  WarnOfMissingArt(_content.loyaltySymbol);
  WarnOfMissingArt(_content.castleSymbol);
}

void QelNameplate::LogSignature(const Facts& facts) {
  // One byte each, so duty 1, rank 2, clan symbol 3 and personal symbol 4 give 0x01020304. A
  // change in other facts, such as the level, doesn't cause a new line.
  const uint32_t signature =
      uint32_t(facts.duty) << 24 | facts.rank << 16 | (facts.clanSymbol & 255) << 8 | (facts.personalSymbol & 255);
  // The new value is stored even when the next check keeps the line out of the log. As _loggedSig
  // begins at 0, a unit with four zeros isn't logged at first.
  if (std::exchange(_loggedSig, signature) == signature) return;
  if (_kind != Kind::LocalPlayer && !QelMobilePerf::VerboseLog) return;
  LogInfo(
      "[Nameplate] {} sid={} clan={} duty={} chief={} vice={} clanMarkVer={} clanMark={} level={} chicken={} gold={} "
      "rank={} userMark={} pid={} personal={} tovriks={} shown={} ({}) partyLeader={} lod={}",
      _displayName, _socketId, facts.clanId, facts.duty, _content.leaderLine == LeaderLineColor,
      _content.leaderLine == ViceLineColor, facts.clanMarkVersion, _content.clanMark ? 1 : 0, facts.level, facts.novice,
      _content.dragonSymbol, facts.rank, facts.userMarkVersion, facts.playerId, facts.personalSymbol, facts.clanSymbol,
      facts.LoyaltySymbol(), QelNameSymbols::ArtSource(facts.LoyaltySymbol()), facts.partyLeader, _lodTier);
}
