// The client's own texts. The game's text table may have another wording for each:
//
//   QelNotify::Ok(QelText::ConnectFail(), QelText::ForAuthCode(code));
//   QelMsgBus::HpLost(QelText::Line(QelText::IdHpDamage, "{0} HP Damage", 25));
#pragma once
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "kit/amount_text.h"
#include "model/texts/zarn_tables.h"

namespace QelText {

/// Words of the code, or the table's version of exactly these.
inline std::string L(std::string_view words) { return QelZarnTables::Prefer(words); }

struct Words {
  std::string_view english;
  std::string operator()() const { return L(english); }
};

// Signing in.
inline constexpr Words ConnectFail{"Connection failed."}, LoggingIn{"Logging in..."},
    ConnectionPleaseWait{"Connection Please Wait..."};
inline constexpr Words LoginFailed{"Log in failed.  Please contact customer service."},
    NoAccount{"No such registered ID"};
inline constexpr Words WrongPassword{"Invalid password."}, AlreadyConnected{"Log in failed.  Please try again."};
inline constexpr Words AccountBlocked{"Your account is currently blocked. Please contact customer support."};
inline constexpr Words ServerError{"There is an error in the selected server."},
    ConnectionClosed{"Disconnected from server"};
std::string ForAuthCode(uint8_t code);  // what the login server's answer means

// Skills.
inline constexpr Words SkillFailTooFar{"Skill Failed - Too far"}, SkillFailCasting{"Casting failed"},
    SkillFailNoEffect{"Skill failed"};
inline constexpr Words SkillFailMiss{"Skill missed"}, SkillFailEndCombo{"Cannot use that skill right now."};
inline constexpr Words SkillFailWrongClass{"That skill does not match your job class."},
    SkillFailMp{"Skill Failed - Not enough MP"};
inline constexpr Words SkillFailNoArrow{"Skill Failed - Not enough arrows"},
    SkillFailSit{"You cannot use skills while sitting."};
inline constexpr Words SelectTargetFirst{"Select a target first."};

// The way into the world.
inline constexpr Words LoadingData{"Loading data..."}, LoadingCharacter{"Loading Character Data..."};
inline constexpr Words LoadingTerrain{"Loading Terrain Patch Data..."}, LoadingLightmap{"Loading Lightmap Data..."};
inline constexpr Words LoadingRiver{"Loading River Data..."}, LoadingTile{"Loading Terrain Tile Data..."};

// Founding a clan.
inline constexpr int32_t ClanCost = 500000, ClanLevelLimit = 20;
inline constexpr Words ClanDenyLowLevel{"Sorry.  A weakling like you are not fit to become a leader!!"};
inline constexpr Words ClanDenyLowGold{"Sorry.  You need {0} Coins in order to create a clan."};  // {0}: ClanCost
inline constexpr Words ClanDenyAlreadyJoined{"You can't create a clan because you're already in another clan."};
inline constexpr Words ClanInputName{
    "Oh~ho~.. Welcome my brave friend.. Tell me, what would you like to name your clan?"};

void AuditOnce();  // tells the log, once, which of these the text table knows

// Numbered lines.
inline constexpr int32_t IdBeginAttack = 3002, IdStopAttack = 3003, IdExpGain = 3007, IdExpLoss = 3008;
inline constexpr int32_t IdHpDamage = 3009, IdHpRecovered = 3010, IdSpRecovered = 3013, IdSpUsed = 3014,
                         IdMissed = 3015;
inline constexpr int32_t IdReceivedDamage = 3016, IdReceivedHp = 4202, IdUsing = 4402;

inline std::string Shown(std::string_view words) { return engine::EscapeTags(words); }  // players choose their names
inline std::string Shown(std::integral auto amount) { return Grouped(amount); }

/// The table's line with its arguments, whose numbers are amounts; the pattern counts when the table has none.
template <class... A>
std::string Line(int32_t textId, std::string_view pattern, const A&... args) {
  std::string text = QelZarnTables::Format(textId, {Shown(args)...});
  if (!text.empty()) return text;
  return sizeof...(args) ? Fill(pattern, Shown(args)...) : std::string(pattern);
}

}  // namespace QelText
