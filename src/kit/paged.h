// A list that is shown one page at a time.
//
//   Paged _pages{.size = 10};
//   _pages.Turn(+1, members.size());
//   for (const Member& member : _pages.Slice(members)) ...
#pragma once

struct Paged {
  size_t size = 1;  // rows on a page
  size_t page = 0;

  size_t Count(size_t rows) const { return std::max<size_t>((rows + size - 1) / size, 1); }
  size_t First() const { return page * size; }
  void Clamp(size_t rows) { page = std::min(page, Count(rows) - 1); }

  // False at either end.
  bool Turn(int step, size_t rows) {
    const auto wanted = size_t(std::clamp<int64_t>(int64_t(page) + step, 0, int64_t(Count(rows)) - 1));
    return std::exchange(page, wanted) != wanted;
  }

  // The rows of this page. A list that has shrunk takes the page back with it.
  template <class Rows>
  auto Slice(const Rows& rows) {
    Clamp(rows.size());
    return std::span(rows).subspan(First(), std::min(size, rows.size() - First()));
  }
};
