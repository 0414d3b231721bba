/*
 * Looks up notice texts by id and fills in their arguments, with fallbacks so that Format returns
 * a readable line even for an unknown notice. It also recognises bonus notices by their wording,
 * ignoring case.
 */
#include "model/texts/notice_table.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/achievement_rows.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "kit/engine.h"

namespace {

std::string NumberBraces(std::string_view text) {
  std::string numbered;
  int places = 0;
  // Numbers the empty places from left to right: "{} hits {}" becomes "{0} hits {1}".
  // FillPlaceholders depends on these numbers to find its places.
  for (size_t at; (at = text.find("{}")) != text.npos; text.remove_prefix(at + 2))
    numbered += fmt::format("{}{{{}}}", text.substr(0, at), places++);
  return numbered.append(text);
}

// For words that don't fit the arguments: what is there goes in, the other places stay.
std::string FillPlaceholders(std::string text, const std::vector<std::string>& args) {
  for (size_t i = 0; i < args.size(); ++i) text = Replace(text, fmt::format("{{{}}}", i), args[i]);
  return text;
}

}  // namespace

const TABLE_NOTICE* QelNoticeTable::Row(int32_t noticeId) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  return db ? db->m_arNoticeArray.Find(noticeId) : nullptr;
}

std::optional<std::string> QelNoticeTable::TryTemplate(int32_t noticeId) {
  // Ids of 0 or less aren't looked up, and a row with empty text counts as no template.
  const TABLE_NOTICE* row = noticeId > 0 ? Row(noticeId) : nullptr;
  return row && !row->strText.empty() ? std::optional(NumberBraces(row->strText)) : std::nullopt;
}

std::string QelNoticeTable::Format(int32_t noticeId, const std::vector<std::string>& args) {
  if (const auto words = TryTemplate(noticeId)) {
    const std::vector<Arg> values(args.begin(), args.end());
    const auto text = engine::Format(*words, values);
    return text ? *text : FillPlaceholders(*words, args);
  }
  const std::string number = fmt::format("[Notice #{}]", noticeId);
  // Arguments are kept even without words: notice 7 with "a" and "b" gives "[Notice #7] a b".
  return args.empty() ? number : fmt::format("{} {}", number, fmt::join(args, " "));
}

bool QelNoticeTable::IsAreaBonus(std::string_view text) { return ContainsFold(text, "area bonus"); }

bool QelNoticeTable::IsChatSuppressed(std::string_view text) {
  // Area bonuses are included, so whatever IsAreaBonus accepts is suppressed too.
  return IsAreaBonus(text) || ContainsFold(text, "rank bonus") || ContainsFold(text, "drop increase bonus");
}
