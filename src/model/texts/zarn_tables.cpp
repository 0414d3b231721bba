/*
 * Looks up texts, names and numbers in the game tables and prepares their markup and placeholders
 * for labels. Lookups by id go through the Row helpers, which give null without a database or a
 * row, and the callers turn that into an empty value. Lookups by words use an index that the cache
 * fills, so it may be read only after the cache reports ready. Rich text and remark lines both
 * come from the same tag walker and differ in what they do with each tag.
 */
#include "model/texts/zarn_tables.h"

#include "data/game_database.h"
#include "data/rows/character_rows.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "data/rows/zone_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "model/texts/style_tag.h"

namespace {

// The keys are views of the rows' own strings, not copies, so the index is good only as long as
// the database it was built from.
std::unordered_map<std::string_view, int32_t> exactIds;  // by text; 0 when several have it

TableCache cache([](const CGameDatabase& db) {
  exactIds.clear();
  for (const TABLE_TEXTS& row : db.m_TextsArray) {
    // Id 0 has to stay out because 0 marks words that are not unique.
    if (!row.sTextID || row.strText.empty()) continue;
    auto [known, isNew] = exactIds.try_emplace(row.strText, row.sTextID);
    // If ids 12 and 40 both say "OK", the entry turns to 0 and stays 0 for further repeats, so
    // neither id is preferred.
    if (!isNew) known->second = 0;
  }
  LogInfo("[ZarnTables] texts={} zones={} sets={} itemOp={} cmds={} levels={}", db.m_TextsArray.size(),
          db.m_ZonesArray.size(), db.m_SetItemArray.size(), db.m_ItemOpArray.size(), db.m_CommandListArray.size(),
          db.m_arLevelUpArray.size());
});

template <auto Table, class Key>
auto Row(Key key) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  return db ? (db->*Table).Find(key) : nullptr;
}

// Texts, zones and their looks are counted from 1.
template <auto Table>
auto RowFrom1(int32_t id) {
  // The sign is checked before the cast, which would turn -1 into 4294967295.
  return id > 0 ? Row<Table>(static_cast<uint32_t>(id)) : nullptr;
}

// How long the placeholder is that the text begins with; 0 for other text.
size_t PlaceholderSize(std::string_view text) {
  // A kind matches only when one of its letters follows directly: "%d" is 2 long and "%I64d" is 5.
  // Widths and precisions such as "%5d" are not placeholders and stay in the text.
  static constexpr std::pair<std::string_view, std::string_view> kKinds[] = {
      {"%", "difsu"}, {"%l", "du"}, {"%I", "diu"}, {"%I32", "diu"}, {"%I64", "diu"}};
  for (auto [start, letters] : kKinds)
    if (text.size() > start.size() && text.starts_with(start) && letters.find(text[start.size()]) != letters.npos)
      return start.size() + 1;
  return 0;
}

}  // namespace

std::string QelZarnTables::Format(int32_t textId, const Args& args) {
  // The markup is converted before the arguments go in, so a bracket in a player's name is never
  // read as a tag. Without arguments "%%" stays doubled as well.
  std::string text = ToRichText(GetText(textId));
  return args.empty() ? text : ReplacePrintf(text, args);
}

std::string QelZarnTables::GetText(int32_t textId) {
  auto row = RowFrom1<&CGameDatabase::m_TextsArray>(textId);
  return row ? row->strText : "";
}

std::string QelZarnTables::Prefer(std::string_view words) {
  // The words equal the table's text, so the row needn't be fetched; the match only decides
  // whether their markup is converted.
  return TryExactId(words) ? ToRichText(words) : std::string(words);
}

std::optional<int32_t> QelZarnTables::TryExactId(std::string_view words) {
  // Ready must run before the map is searched, since it is what fills it.
  auto found = cache.Ready() ? exactIds.find(words) : exactIds.end();
  return found != exactIds.end() && found->second ? std::optional(found->second) : std::nullopt;
}

std::string QelZarnTables::ToRichText(std::string_view text) {
  std::string rich;
  auto add = [&](const StyleTag& tag) {
    auto byte = [](float channel) { return std::lround(channel * 255); };
    // Bold and the like are copied unchanged, as is a colour tag whose value couldn't be read.
    if (tag.kind == StyleTag::Skip) rich += tag.source;
    // The named green, 0.40, 1.00 and 0.35, becomes 102, 255 and 89, written 66FF59. Alpha is left
    // out.
    if (tag.kind == StyleTag::OpenColor)
      rich += fmt::format("<color=#{:02X}{:02X}{:02X}>", byte(tag.color.r), byte(tag.color.g), byte(tag.color.b));
    if (tag.kind == StyleTag::CloseColor) rich += "</color>";
    if (tag.kind == StyleTag::LineBreak) rich += '\n';
    if (tag.kind == StyleTag::Literal) rich += tag.literal;
  };
  StyleTag::Walk(text, add, [&](char c) { rich += c; });
  return rich;
}

std::string QelZarnTables::ReplacePrintf(std::string_view text, const Args& args) {
  std::string filled;
  // Arguments are used in order and are not scanned again, so a "%d" inside one stays.
  // Placeholders without an argument vanish: "%s has %d" with just "Ada" gives "Ada has ". Surplus
  // arguments are ignored.
  for (size_t next = 0; !text.empty();) {
    size_t taken = PlaceholderSize(text);
    if (taken) {
      if (next < args.size()) filled += args[next];
      ++next;
    } else {
      taken = text.starts_with("%%") ? 2 : 1;
      filled += text[0];
    }
    text.remove_prefix(taken);
  }
  return filled;
}

bool QelZarnTables::UsesEngineRichText(std::string_view text) {
  return ContainsFold(text, "<color=") || ContainsFold(text, "<b>") || text.find("</") != text.npos;
}

// A line has the colour that holds at its end.
std::vector<QelRemarkLine> QelZarnTables::CollectRemarkLines(std::string_view remark, Color fallback) {
  std::vector<QelRemarkLine> lines;
  // The fallback lies at the bottom and is never popped, so there is a colour to read even after
  // surplus closing tags. A colour left open carries on into the next lines.
  std::vector<Color> colors = {fallback};
  std::string line;
  auto endLine = [&] {
    if (!Blank(line)) lines.push_back({Trim(line), colors.back()});
    line.clear();
  };
  auto onTag = [&](const StyleTag& tag) {
    if (tag.kind == StyleTag::LineBreak) endLine();
    if (tag.kind == StyleTag::OpenColor) colors.push_back(tag.color);
    if (tag.kind == StyleTag::CloseColor && colors.size() > 1) colors.pop_back();
  };
  auto onChar = [&](char c) {
    // "\r\n" ends the line twice, but the second one is blank and dropped.
    if (std::string_view("\r\n*|").find(c) != std::string_view::npos)
      endLine();
    else
      line += c == '\t' ? ' ' : c;
  };
  StyleTag::Walk(remark, onTag, onChar);
  // The last line has no separator after it and would be lost without this.
  endLine();
  return lines;
}

std::vector<std::string> QelZarnTables::SplitItemRemarkParts(std::string_view remark) {
  std::vector<std::string> parts;
  // "A*B||C" gives A, B and C; the blank part between the two bars is dropped.
  for (const std::string& part : Split(Replace(Replace(remark, "*", "\n"), "|", "\n"), "\n"))
    if (!Blank(part)) parts.push_back(Trim(part));
  return parts;
}

std::string QelZarnTables::FormatItemRemarkPart(std::string_view part) {
  // Trimming comes before the conversion, so a line break that a tag produces at the end is kept.
  return ToRichText(TrimEnd(Trim(part), "| \r\n"));
}

std::string QelZarnTables::GetZoneName(int32_t zoneId) {
  auto zone = RowFrom1<&CGameDatabase::m_ZonesArray>(zoneId);
  return zone ? zone->strName : "";
}

int32_t QelZarnTables::GetZoneLookId(int32_t zoneId) {
  auto zone = RowFrom1<&CGameDatabase::m_ZonesArray>(zoneId);
  return zone ? static_cast<int32_t>(zone->iLookID) : 0;
}

std::optional<std::string> QelZarnTables::TryGetZoneLookMap(int32_t lookId) {
  auto look = RowFrom1<&CGameDatabase::m_ZoneLooksArray>(lookId);
  if (!look) return {};
  std::string_view file = look->strTerrainFileName;
  file.remove_prefix(file.find_last_of("/\\") + 1);  // npos + 1 is 0
  // "maps/Town.abc" ends as "town". A name without a dot stays whole, and so does one whose only
  // dot comes first.
  if (size_t dot = file.rfind('.'); dot != 0) file = file.substr(0, dot);
  return file.empty() ? std::nullopt : std::optional(Lower(file));
}

std::optional<std::string> QelZarnTables::TryGetSetName(uint32_t setIndex) {
  auto set = Row<&CGameDatabase::m_SetItemArray>(setIndex);
  return set && !set->SetName.empty() ? std::optional(set->SetName) : std::nullopt;
}

const TABLE_ITEM_ADD_OPTION* QelZarnTables::TryGetItemOp(uint32_t itemId) {
  // Item 123456 is tried as 123456 and then as 123000. A row without a skill doesn't end the
  // search.
  for (uint32_t id : {itemId, itemId / 1000 * 1000})
    if (auto row = Row<&CGameDatabase::m_ItemOpArray>(id); row && row->iSkillID) return row;
  return nullptr;
}

uint32_t QelZarnTables::TryGetItemOpSkill(uint32_t itemId) {
  auto option = TryGetItemOp(itemId);
  return option ? option->iSkillID : 0;
}

std::string QelZarnTables::GetCommand(int32_t index) {
  // The index isn't limited to numbers from 1 as text and zone ids are, so 0 is looked up too.
  auto command = Row<&CGameDatabase::m_CommandListArray>(index);
  return command ? command->Name : "";
}

uint64_t QelZarnTables::GetLevelExp(int32_t level) {
  // The key is a single byte, so without the upper bound level 257 would be read as level 1.
  auto row = level > 0 && level < 256 ? Row<&CGameDatabase::m_arLevelUpArray>(static_cast<uint8_t>(level)) : nullptr;
  return row ? row->nExp : 0;
}

void QelZarnTables::EnsureLoaded() { cache.Ready(); }
void QelZarnTables::Invalidate() { cache.Invalidate(); }
