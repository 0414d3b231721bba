// sources: src/[b-z]*/**/*.cpp src/app/routes/*.cpp
// The body of a message: the first byte chooses the record that reads it. What was read can also be written.
#include "net/records/character_records.h"
#include "net/records/chat_packet.h"
#include "net/records/clan_mark_decoder.h"
#include "net/records/clan_records.h"
#include "net/records/cr_event_data.h"
#include "net/records/daily_reward_packet.h"
#include "net/records/genie_wire.h"
#include "net/records/ingress_state.h"
#include "net/records/item_change_records.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/king_packet.h"
#include "net/records/letter_message.h"
#include "net/records/loot_records.h"
#include "net/records/my_info_packet.h"
#include "net/records/nation_transfer_packet.h"
#include "net/records/npc_info_packet.h"
#include "net/records/npc_trade_records.h"
#include "net/records/own_character_records.h"
#include "net/records/party_records.h"
#include "net/records/quest_packet.h"
#include "net/records/rank_records.h"
#include "net/records/select_msg_packet.h"
#include "net/records/skill_hotkey_message.h"
#include "net/records/target_hp_packet.h"
#include "net/records/user_info_packet.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"
#include "net/records/zone_records.h"

namespace {

using Reader = void (*)(QelByteBuffer&);

// Reads a record and writes it to a buffer of its own. If Get throws, Put is never reached and the
// entry point catches the error. What was written is dropped without a comparison: writing only
// has to get through whatever reading let pass.
template <class Record>
void Both(QelByteBuffer& body) {
  QelByteBuffer out;
  out.Put(body.Get<Record>());
}

// The method is a template argument, not a parameter, so that each instance is a plain function
// that fits Reader. All of them work on the one current state, and nothing here resets it: an
// input may find what earlier ones applied.
template <void (QelIngressState::*apply)(QelByteBuffer&)>
void State(QelByteBuffer& body) {
  (QelIngressState::Current().*apply)(body);
}

using namespace QelTovriksPackets;
using namespace QelRankBoardPackets;

// The place in this table is what the first byte chooses, so a reader put in the middle gives
// stored inputs another record. One added at the end leaves the bytes below the old count as they
// were. The lambdas capture nothing, which lets them turn into function pointers; they serve the
// types that are read by a static function instead of Get.
constexpr Reader kReaders[] = {
    Both<QelAllPointChangePacket>,
    Both<QelAttackPacket>,
    Both<QelCharSelectInfo>,
    Both<QelChatPacket>,
    Both<QelCrEventData>,
    Both<QelExpChangePacket>,
    Both<QelGenderResult>,
    Both<QelGenieWire>,
    Both<QelGoldChangePacket>,
    Both<QelHpMpChangePacket>,
    Both<QelItemDropPacket>,
    Both<QelItemGetPacket>,
    Both<QelItemMoveResult>,
    Both<QelItemTradeResultPacket>,
    Both<QelItemUpgradePacket>,
    Both<QelLetterMessage>,
    Both<QelLevelChangePacket>,
    Both<QelLoyaltyChangePacket>,
    Both<QelMyInfoPacket>,
    Both<QelNationTransferPacket>,
    Both<QelNpcInfoPacket>,
    Both<QelNpcMovePacket>,
    Both<QelPartyBbsList>,
    Both<QelPartyHpChangePacket>,
    Both<QelPartyHpTextPacket>,
    Both<QelPartyListedMember>,
    Both<QelPartyMemberPacket>,
    Both<QelPartyPermitPacket>,
    Both<QelPartyStatusPacket>,
    Both<QelPointChangePacket>,
    Both<QelQuestPacket>,
    Both<QelRankList>,
    Both<QelRegenePacket>,
    Both<QelSelCharResult>,
    Both<QelSelectMsgPacket>,
    Both<QelSkillHotkeyMessage>,
    Both<QelSkillPtChangePacket>,
    Both<QelTargetHpMessage>,
    Both<QelTovriksMemberListPacket>,
    Both<QelTradeNpcPacket>,
    Both<QelUserInfoPacket>,
    Both<QelVipWarehousePacket>,
    Both<QelWarehousePacket>,
    Both<QelWeightChangePacket>,
    Both<QelZoneChangeTeleportPacket>,
    Both<GradeChangeAll>,
    Both<MarkResult>,
    Both<MarkBlob>,
    Both<CapeNpc>,
    Both<AllianceList>,
    Both<Points>,
    Both<Donate>,
    Both<PointsList>,
    Both<HandoverList>,
    Both<Handover>,
    Both<Top10>,
    Both<Memo>,
    Both<WarBoard>,
    Both<Bulletin>,
    Both<ClanRanking>,
    Both<ClanRace>,
    Both<UserRanking>,
    [](QelByteBuffer& body) { QelBundleOpenPacket::Read(body); },
    [](QelByteBuffer& body) { QelClanMarkDecoder::Pixels(body.Bytes()); },
    [](QelByteBuffer& body) { QelDailyRewardPacket::TryRead(body); },
    [](QelByteBuffer& body) {
      // The answer hangs on the index alone: true for 0, 2 and 4, false for 1, 3 and 5. One body
      // can thus take the reader through both cases.
      QelItemCountChangeEntry::Read(body, [](uint8_t, uint8_t index) { return index % 2 == 0; });
    },
    [](QelByteBuffer& body) { QelKingPacket::TryRead(body); },
    State<&QelIngressState::ApplyVoice>,
    State<&QelIngressState::ApplySocial>,
    State<&QelIngressState::ApplyFlash>,
    State<&QelIngressState::ApplyPremiumClan>,
    State<&QelIngressState::ApplyPremiumSwitch>,
    State<&QelIngressState::ApplyCharacterBonus>,
    State<&QelIngressState::ApplyExpSeal>,
    State<&QelIngressState::ApplyMapEvent>,
    State<&QelIngressState::ApplySiege>,
    State<&QelIngressState::ApplyMiningPanel>,
    State<&QelIngressState::ApplyLootOptions>,
    State<&QelIngressState::ApplyGamble>,
    State<&QelIngressState::ApplyVanguard>,
    State<&QelIngressState::ApplyPoll>,
    State<&QelIngressState::ApplyAchieve>,
    State<&QelIngressState::ApplySlave>,
};

}  // namespace

// An empty input has no byte to choose a reader with. One of a single byte does, and its reader
// gets an empty body.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  // Stands in for the item tables and has to be set before a reader asks for a class. The id
  // modulo 3 decides, so all three answers are easy to hit: item 6 gives 151, item 7 gives 160 and
  // item 8 gives 0.
  ItemClassOf = [](uint32_t item) { return uint8_t(item % 3 == 0 ? 151 : item % 3 == 1 ? 160 : 0); };
  QelByteBuffer body({bytes + 1, size - 1});
  try {
    // The remainder keeps any byte inside the table. With 83 readers, the bytes 0, 83, 166 and 249
    // all choose the first one.
    kReaders[bytes[0] % std::size(kReaders)](body);
  } catch (const std::runtime_error&) {
  }
  return 0;
}
