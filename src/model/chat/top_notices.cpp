/*
 * Tells whether a chat line only repeats a notice. Notices come from two lists: needles,
 * remembered one by one until the server's scope ends, and shown, replaced as a whole by SetShown.
 * Both hold keys made by NoticeKey, and lines go through it too, so marks, an outer tag and
 * closing colons don't matter.
 */
#include "model/chat/top_notices.h"

#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "net/records/game_scope.h"

namespace {

constexpr size_t kMostNeedles = 48;
constexpr int kShortest = 4, kShortestBeginning = 8;

std::vector<std::string> needles, shown;
const EndsWith server{GameScope::Server, [] { needles.clear(); }};

// "<b>Hi</b>" gives "Hi". One layer goes at most, and a text that is nothing but a tag stays.
std::string WithoutOuterTag(std::string text) {
  const size_t close = text.find('>');
  if (!text.starts_with('<') || close == std::string::npos || close + 1 == text.size()) return text;
  text.erase(0, close + 1);
  return text.substr(0, text.rfind("</"));
}

std::string WithoutColonsAtTheEnd(std::string text) {
  size_t end = 0;
  for (std::string_view rest = text; !rest.empty();) {
    const char32_t c = TakeChar(rest);
    // The end moves up to the last character that counts: "Sale: 5 ::" keeps 7 bytes, "Sale: 5".
    if (!IsSpace(c) && c != U':' && c != U'：') end = text.size() - rest.size();
  }
  text.resize(end);
  return text;
}

// What is left of a notice or a chat line for comparing.
std::string NoticeKey(std::string_view value) {
  std::string key = Trim(value);
  if (key.starts_with(QelMsgBus::kRich)) key = Trim(key.substr(1));
  return WithoutColonsAtTheEnd(Trim(WithoutOuterTag(std::move(key))));
}

// A notice of 4 to 7 units needs an equal line; from 8 on, the line may go on after it.
bool NoticeHits(std::string_view line, std::string_view notice) {
  const int length = Units(notice);
  return length >= kShortest && (EqualFold(line, notice) || (length >= kShortestBeginning && BeginsFold(line, notice)));
}

}  // namespace

void QelTopNotices::RememberNeedle(std::string_view notice) {
  std::string key = NoticeKey(notice);
  const auto same = [&](const std::string& needle) { return EqualFold(needle, key); };
  // A repeat keeps its old place, so it is not renewed when the oldest goes.
  if (Units(key) < kShortest || std::ranges::any_of(needles, same)) return;
  needles.push_back(std::move(key));
  if (needles.size() > kMostNeedles) needles.erase(needles.begin());
}

void QelTopNotices::ForgetNeedle(std::string_view notice) {
  const std::string key = NoticeKey(notice);
  std::erase_if(needles, [&](const std::string& needle) { return EqualFold(needle, key); });
}

void QelTopNotices::SetShown(std::span<const std::string> notices) {
  shown.clear();
  std::ranges::transform(notices, std::back_inserter(shown), NoticeKey);
}

bool QelTopNotices::IsRightTopLine(std::string_view text) {
  // Spares making a key when there is nothing to compare with.
  if (needles.empty() && shown.empty()) return false;
  const std::string key = NoticeKey(text);
  const auto hits = [&](const std::string& notice) { return NoticeHits(key, notice); };
  return Units(key) >= kShortest && (std::ranges::any_of(needles, hits) || std::ranges::any_of(shown, hits));
}
