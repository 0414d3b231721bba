/*
 * Chooses the colour of a server notice and, for some notices, the chat line, banner and markup
 * that go with it. Resolve asks the fixed routes first; only when none applies does it look for a
 * colour, first in the built-in table and then in the notice's own row. A colour of 0 ends up as
 * yellow. Item names get their colour from the item's type, which the routes for item notices use
 * as well.
 */
#include "model/texts/notice_colors.h"

#include "data/rows/achievement_rows.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "model/texts/notice_table.h"
#include "net/records/chat_packet.h"

namespace {

struct Ids {
  int32_t from, to;
  // Left implicit on purpose of the table below, where single ids such as 2712 stand beside pairs
  // such as {3007, 3008}.
  Ids(int32_t one) : from(one), to(one) {}
  Ids(int32_t first, int32_t last) : from(first), to(last) {}
};
// Searched from the top, so the first group that holds an id wins, and a group placed higher takes
// precedence over the ones below.
const struct {
  uint32_t color;
  std::vector<Ids> ids;
} kColors[] = {
    {0xFFFF00,
     {1101,           2101,           2712,           3001,           3004,           {3007, 3008}, 3411,
      3429,           4003,           {4005, 4013},   4331,           {4402, 4403},   {5001, 5030}, 5034,
      6003,           6065,           6094,           {6509, 6520},   6522,           6606,         {7606, 7609},
      7613,           7626,           7636,           7642,           {7645, 7646},   7650,         7658,
      7756,           10004,          {10232, 10234}, {13017, 13018}, {14000, 14001}, 14037,        16101,
      {16800, 16809}, {16811, 16812}, {18602, 18603}, 30035,          30040,          30830,        {31013, 31014},
      33356}},
    {0xFF0000,
     {1001,           1669,  1674,           1703,           1708,  1907,           2601,  2732,           {3019, 3025},
      3028,           4002,  4014,           4404,           6523,  {6701, 6704},   6708,  7111,           7116,
      7600,           7623,  7625,           {7692, 7693},   11409, {14012, 14015}, 15105, {15113, 15116}, 15131,
      {18100, 18101}, 18105, {18108, 18110}, {18112, 18116}, 18601, 19008,          19514, 30705,          30861,
      30982,          30989, 30993,          32150,          33200}},
    {0xFFFFFF,
     {{3015, 3016},
      {3404, 3409},
      3414,
      {3416, 3420},
      3430,
      3432,
      6071,
      13003,
      14006,
      {15708, 15709},
      {15721, 15722},
      {15727, 15728},
      37309}},
    {0x00FF00,
     {1003,
      {1801, 1802},
      {2801, 2802},
      6051,
      6064,
      {7602, 7603},
      7624,
      14031,
      14033,
      18102,
      18111,
      30080,
      31008,
      60055}},
    {0x9B9BFF, {2301, 3413, 3504, 6067, 6069, {6100, 6101}, {6103, 6105}, 15703, 19000}},
    {0xFF6600, {{7682, 7683}, 7703, {7706, 7707}, 7724}},
    {0xFF8080, {1002, 1914, 6116, 6707}},
    {0x6464FF, {{3010, 3011}, 3013, 14003, 14005}},
    {0xE67673, {{4902, 4903}, {4912, 4913}}},
    {0x6565FF, {3017, 4921, 14007}},
    {0xFFFF3B, {{7627, 7629}}},
    {0x00FFFF, {{3002, 3003}, 30500}},
    {0x8080FF, {13019, 19007}},
    {0xFF1A66, {4901}},
    {0x66C2FF, {4911}},
    {0xFF00FF, {3301}},
    {0xFF2222, {6305}},
    {0x008000, {6700}},
    {0xFF00F8, {6706}},
    {0xDA70D7, {19300}},
    {0xFFA500, {60056}},
    {0xFFFFE0, {60057}},
};

uint32_t ColorOf(int32_t textId) {
  for (const auto& [color, ids] : kColors)
    if (std::ranges::any_of(ids, [textId](const Ids& span) { return span.from <= textId && textId <= span.to; }))
      return color;
  const TABLE_NOTICE* row = QelNoticeTable::Row(textId);
  // A missing row gives 0, which FromArgb later turns into yellow.
  return row ? static_cast<uint32_t>(row->iColor) : 0;
}

// Notices that go their own way, whatever their row says.
std::optional<QelNoticeColors::Paint> TryRoute(int32_t textId, uint32_t serverColor, uint32_t itemId) {
  const auto line = [](uint32_t rgb, uint8_t chatType) {
    // The two flags are Top and Routed, so these lines stay out of the banner and override the
    // row. Rich keeps its default, false.
    return QelNoticeColors::Paint{Rgb(rgb), chatType, false, true};
  };
  constexpr int32_t kUpgraded = 30555;
  switch (textId) {
    case 2734:
    case 2735: return line(0x00FF00, QelChatType::Tovriks);
    case 6804:
    case 19312:
    // Here the first flag is true: these notices also run in the banner.
    case 19322: return QelNoticeColors::Paint{Rgb(0xFF69B4), QelChatType::General, true, true};
    case 10404: return line(0xFFFF00, QelChatType::General);
    case 30551:
    case 30552:
    case 30553:
    case 30554:
    case kUpgraded: {
      // Only kUpgraded accepts the colour that came with the notice, and only when it isn't 0. The
      // other four, and kUpgraded without a colour, are painted like the name of the item.
      const bool given = textId == kUpgraded && serverColor != 0;
      const Color color = given ? QelNoticeColors::FromArgb(serverColor)
                                : QelNoticeColors::ItemNameColor(QelItemDatabase::Resolve(itemId));
      return QelNoticeColors::Paint{color, QelChatType::Public, false, true};
    }
    case 30556: return line(0xFF0000, QelChatType::Public);
    case 30557:
    case 30559: return line(0xFFFFFF, QelChatType::Public);
    case 41001: return line(0xFFFF00, QelChatType::Public);
  }
  // Reached only by ids without a case above. An empty result sends Resolve on to the colour
  // tables.
  if (!QelNoticeColors::IsKillFragment(textId)) return std::nullopt;
  auto kill = line(0x00FF00, QelChatType::Public);
  // Kill fragments are the only routed lines whose text is markup.
  kill.Rich = true;
  return kill;
}

}  // namespace

QelNoticeColors::Paint QelNoticeColors::Resolve(int32_t textId, uint32_t serverColor, uint32_t itemId) {
  if (const auto routed = TryRoute(textId, serverColor, itemId)) return *routed;
  // Only the tint is set. Routed stays false and the chat type 0, so the notice's row still
  // decides where it goes.
  return {.Tint = FromArgb(ColorOf(textId))};
}

// Ten ids in a row, both ends included.
bool QelNoticeColors::IsKillFragment(int32_t textId) { return textId >= 44042 && textId <= 44051; }

// Zero stands for "no colour given", so a plain 0 can't be used to ask for black.
Color QelNoticeColors::FromArgb(uint32_t argb) { return Rgb(argb ? argb : 0xFFFF00); }

Color QelNoticeColors::ItemTypeColor(uint8_t itemType, uint8_t needRace) {
  switch (itemType) {
    case 1: return Rgb(0x8080FF);
    case 2: return Rgb(0xFFFF00);
    case 3: return Rgb(0x80FF00);
    case 4: return Rgb(0xDCC77C);
    // Here the race matters: 101 and above turn red, while 100 still gets the violet of type 7.
    case 5: return Rgb(needRace > 100 ? 0xFF3C3C : 0xC87CC7);
    case 6: return Rgb(0x17FFFF);
    case 7: return Rgb(0xC87CC7);
    case 8: return Rgb(0x00FFCC);
    case 10:
    case 14: return Rgb(0x00FFFF);
    case 11: return Rgb(0xFF83A6);
    case 12: return Rgb(0xE99A55);
    case 13: return Rgb(0xFF1A66);
    case 15: return Rgb(0x3AFCDF);
  }
  // Types without a case, such as 0 and 9, are white.
  return kWhite;
}

Color QelNoticeColors::ItemNameColor(const QelItemResolved& item) {
  // Ok() has to be asked before Basic is dereferenced. An item without an extension counts as type
  // 0 and so comes out white.
  return item.Ok() ? ItemTypeColor(item.Ext ? item.Ext->ByMagicOrRare : 0, item.Basic->ByNeedRace) : kWhite;
}

std::string QelNoticeColors::ItemName(uint32_t itemId) { return ItemLabel(itemId).name; }

QelNoticeColors::Line QelNoticeColors::Unwrap(std::string_view text) {
  const bool rich = text.starts_with(QelMsgBus::kRich);
  // The flag doubles as the number of characters to cut: 1 drops the leading mark, 0 leaves the
  // text whole. The result is a view into the caller's text, which must outlive it.
  return {text.substr(rich), rich};
}
