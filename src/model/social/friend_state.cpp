/*
 * Keeps the friend list and its shown page in step with the server's messages. Full reports
 * replace the list, while partial ones and single entries are merged by name, ignoring case.
 * Whatever can shrink the list puts the page back into range before Changed is raised, so
 * listeners don't see a page past the end.
 */
#include "model/social/friend_state.h"

#include "engine/base/text.h"

void QelFriendEntry::Fields(QelRecordIo& io) {
  uint32_t unused = 0;
  io(Name);
  io.Opt(SocketId, unused, Status);
}

QelFriendState& QelFriendState::Current() {
  static QelFriendState state;
  return state;
}

std::vector<std::string> QelFriendState::Names() const {
  std::vector<std::string> names;
  for (const QelFriendEntry& entry : Friends) names.push_back(entry.Name);
  return names;
}

// Rounds up: 21 friends give (21 + 9) / 10 = 3 pages, and an empty list's 0 is raised to 1.
int QelFriendState::PageCount() const {
  return std::max(1, (static_cast<int>(Friends.size()) + PageSize - 1) / PageSize);
}

void QelFriendState::SetPage(int page) {
  page = std::clamp(page, 1, PageCount());
  if (page == Page) return;
  Page = page;
  Changed();
}

void QelFriendState::Clear() {
  Friends.clear();
  Page = 1;
  Changed();
}

void QelFriendState::ApplyReport(QelByteBuffer& body, bool replace) {
  if (!body.Has(2)) return;
  std::vector<QelFriendEntry> report;  // read to its end first: a broken one changes nothing
  const auto count = body.Get<uint16_t>();
  body.Rows(count, 2, [&] { report.push_back(body.Get<QelFriendEntry>()); });
  // The name is the key for merging and removal, so entries without one are dropped.
  std::erase_if(report, [](const QelFriendEntry& entry) { return entry.Name.empty(); });
  if (replace)
    Friends = std::move(report);
  else
    for (const QelFriendEntry& entry : report) Put(entry);
  Page = std::clamp(Page, 1, PageCount());
  Changed();
}

void QelFriendState::Put(const QelFriendEntry& entry) {
  constexpr size_t kMostFriends = 1024;
  const auto known =
      std::ranges::find_if(Friends, [&](const QelFriendEntry& f) { return EqualFold(f.Name, entry.Name); });
  if (known == Friends.end()) {
    if (Friends.size() < kMostFriends) Friends.push_back(entry);
    return;
  }
  // A known friend keeps the place in the list and the stored spelling of the name.
  known->SocketId = entry.SocketId;
  known->Status = entry.Status;
}

void QelFriendState::Upsert(const QelFriendEntry& entry) {
  if (entry.Name.empty()) return;
  Put(entry);
  Changed();
}

void QelFriendState::Remove(std::string_view name) {
  if (name.empty()) return;
  std::erase_if(Friends, [name](const QelFriendEntry& entry) { return EqualFold(entry.Name, name); });
  Page = std::clamp(Page, 1, PageCount());
  Changed();
}
